#include "mcdu/editing/plan_edits.h"

#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/flightplan/flight_data.h"
#include "mcdu/guidance/resumption.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/loop.h"

void EraseModification() {
  do exec(Exec::erase);  // a direct-to alone the first time
  while (ifexec());
  if (!plan.SecondaryShown) plan.DirToLeg = {};  // or DIR TO would go on offering it
  side.ScratchText.clear();
  ShowPage("CLEAR");
  ShowPage("LEGS");
  keyEXEC_Click();  // nothing is left to confirm: it has the predictions run again
}

void EraseDirectTo() {
  if (plan.DirectToWaits) exec(Exec::erase);
  if (plan.DirToLeg.Ident.First() == 0) return;
  plan.DirToLeg = {};
  side.DirToMode = false;
  side.ScratchText.clear();
}

void BeginFlight(bool silent) {
  if (!plan.SecondaryShown) return FlushAllData(silent);
  FlushRoute();
  SetData.FlightNumber = "";
  ForgetPerformance();
  SetAlternate(0);
  SetData.AltnText = "--------";
  plan.PrevAlternate.clear();
}

bool FlightIsOver() {
  constexpr double kSlow = 40;  // kt; faster it may take off again
  const bool stands = aircraft.OnGround && aircraft.AcGroundSpeed < kSlow;
  return SetData.FlightBegun != 0 && (stands || ProgressWaits());
}

void BeginFlightAfterLast() {
  if (!plan.SecondaryShown) flight.PresetFix.reset();
  if (!FlightIsOver()) return;
  const platform::EventsHeld held;  // or a key could bring the other plan on display, which would get the airports
  const SetDataRec last = SetData;
  const auto airport = [](const Text<4>& ident, double latitude, double longitude, double elevation) {
    NavaidRec record;
    record.Ident = ident.Trim();
    record.Lat = latitude;
    record.Lon = longitude;
    Assign(record.Elevation, elevation);
    return record;
  };
  BeginFlight();
  if (IdentSet(last.OrigIcao)) SetOriginFrom(airport(last.OrigIcao, last.OrigLat, last.OrigLon, last.OrigElevation));
  if (IdentSet(last.DestIcao))
    SetDestinationFrom(airport(last.DestIcao, last.DestLat, last.DestLon, last.DestElevation));
}

void FollowPlan() {
  constexpr int kManagedTrack = 27;
  if (!aircraft.PanelBit64) WriteOffsetI(offset::kPanelCommand, kManagedTrack);
}
