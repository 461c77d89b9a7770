
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/number_fields.h"
#include "mcdu/keys/table.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/modMacro.h"
#include "mcdu/state/side.h"

namespace {

// What every press does before its page sees it.
void Prologue(int index) {
  // Only messages hold a blank: the press removes them, and the page finds an empty scratchpad.
  if (side.ScratchText.find(' ') != std::string::npos) side.ScratchText.clear();
  MacroRecordLsk(index);
  if (index != L6) side.ApprConfirmPending = false;
  // The changing thousands digit tells the reader of the command word two presses of one key apart.
  pages.LskPressCount = static_cast<int16_t>((pages.LskPressCount + 1) % 10);
  pages.EfisCommandBase = static_cast<int16_t>(pages.EfisCommandBase % 1000 + pages.LskPressCount * 1000);
  if (index == kSecondWindowKey) ShowSecondWindow();
}

// A page without keys of its own: the last user-defined page may have named a page for the key.
void WithoutHandler(int index) {
  const bool known = index >= 0 && index < static_cast<int>(side.LskActions.size());
  const std::string action = known ? side.LskActions[static_cast<size_t>(index)] : "";
  ShowPage(action.empty() ? side.CurrentPage : action);
}

}  // namespace

void bl_Click(int index) {
  const PlanEdit edit;
  Prologue(index);
  if (side.CurrentPage.empty()) {
    side.CurrentPage = "MENU";
    return WithoutHandler(index);
  }
  const PageKeys* const keys = FindKeys(side.CurrentPage);
  if (!keys) return WithoutHandler(index);
  if (IsSlip(side.CurrentPage, index, side.ScratchText) || !keys->press(index)) Refuse();
}
