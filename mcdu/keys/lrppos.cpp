// LAT REV FROM PPOS: what comes next from where the aircraft is.
#include "mcdu/common/unit.h"
#include "mcdu/editing/entry.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

bool LatRevPposKeys(int key) {
  if (key == L6) {
    ShowPage("LEGS");
    return true;
  }
  if (key != R3) return false;
  exec(Exec::begin);
  SetData.RouteModified = true;
  SetData.SelectedLeg = SetData.ActiveLeg;  // inserted before it, so flown next
  WptInput(side.ScratchText, SetData.SelectedLeg, SetData.ActiveLeg, 0);
  if (!side.ScratchText.starts_with('*')) side.ScratchText.clear();  // a refusal stays
  return true;
}
