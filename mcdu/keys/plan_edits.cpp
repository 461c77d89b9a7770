/*
 * Takes back pending plan changes, empties the plan for a new flight and writes the track command
 * to the panel. Both erase functions restore through RestorePlan.
 */
#include "mcdu/keys/plan_edits.h"

#include "mcdu/common/offsets.h"
#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/destination.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"

void RestorePlan() {
  exec(2);
  if (!side.ShowSecondary) SetData = keys.SavedSetData;
}

void EraseModification() {
  RestorePlan();
  side.ScratchText.clear();
  ShowPage("CLEAR");
  ShowPage("LEGS");
  keyEXEC_Click();  // nothing is left to confirm: it has the predictions run again
}

void EraseDirectTo() {
  if (ifexec()) RestorePlan();
  // Without a direct-to leg, the mode and the scratchpad stay as they are.
  if (keys.DirToLeg.Ident.First() == 0) return;
  keys.DirToLeg = {};
  panel.DirToMode = false;
  side.ScratchText.clear();
}

void BeginFlight() {
  // The secondary plan loses only its route and the flight's own entries below, not everything.
  if (!flightplan.SecondaryShown) return FlushAllData();
  FlushRoute();
  SetData.FlightNumber = "";
  SetData.CruiseAlt = 0;
  SetData.AltnIcao = "----";
  SetData.AltnText = "--------";
  SetData.AltnIndex = 0;
}

void FollowPlan() {
  constexpr int32_t kPanelCommand = 0x04F2;
  constexpr int kManagedTrack = 27;
  // The command is written only while PanelBit64 is clear.
  if (!guidance.PanelBit64) WriteOffsetI(kPanelCommand, kManagedTrack);
}
