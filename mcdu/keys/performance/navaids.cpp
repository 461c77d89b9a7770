// SELECTED NAVAIDS: the stations that the automatic tuning must pass over.
#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/side.h"

namespace {

// With two idents listed only row 3 takes a new one; a filled row must be cleared first.
void EnterDeselected(int row, const std::string& entry) {
  List<std::string>& idents = radios.DeselectedNavaids;
  if (entry == "CLR") {
    idents.Remove(row);
  } else if (row == idents.Last() + 1) {
    idents.Add(entry);
  }
}

}  // namespace

// The left keys above L6 are refused. The scratchpad is emptied even if the entry changed nothing.
bool SelNavKeys(int key) {
  if (key == L6) {
    ShowPage("POSMON");
    return true;
  }
  if (key < L6) return false;
  if (!side.ScratchText.empty()) EnterDeselected(LineOf(key), side.ScratchText);
  side.ScratchText.clear();
  ShowPage("SELNAV");
  return true;
}
