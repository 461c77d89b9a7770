// LAT REV FROM PPOS: what comes next from where the aircraft is.
#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/entry.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/lifecycle/state.h"

bool LatRevPposKeys(int key) {
  if (key == L6) {
    ShowPage("LEGS");
    return true;
  }
  if (key != R3) return false;
  exec(1);
  SetData.RouteModified = true;
  SetData.SelectedLeg = SetData.ActiveLeg;  // inserted before it, so flown next
  WptInput(side.ScratchText, SetData.SelectedLeg, SetData.ActiveLeg, 0);
  if (!side.ScratchText.starts_with('*')) side.ScratchText.clear();  // a refusal stays
  return true;
}
