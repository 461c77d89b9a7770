// DEPARTURES FROM: every choice goes into the plan at once.
#include "mcdu/common/unit.h"
#include "mcdu/editing/departure.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/runways.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/plan/procedure_keys.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/pages/plan/procedure_lists.h"
#include "mcdu/pages/state.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/setup/position.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// A modification stays pending: the plan of before it comes back with ERASE on LEGS.
void EraseDeparture(int key) {
  RemoveSid();
  // In the runway view the runway goes with the SID; in the SID view it stays in the plan.
  if (side.SidRwyView) SetData.OrigRwy = "";
  PreloadSID();
  // L6 leaves for LRORIG, as does an erase in the runway view; a row key in the SID view stays on
  // SID.
  ShowPage(key == L6 || side.SidRwyView ? "LRORIG" : "SID");
}

void ClearRunway() {
  exec(Exec::confirm);
  // Read before RemoveSid, because the last line still has to know whether there was a SID.
  const bool withSid = HasSid();
  if (withSid) RemoveSid();
  SetData.OrigRwy = "";
  SetData.SidTrans = "";
  routes.ProcList.Resize(0);
  withSid ? PreloadSID() : ShowPage("SID");
}

// For the question whether the aircraft shall be put there.
void AimAt(const RunwayRec& runway) {
  // A reference into placement, so the lines below fill the shared target itself, wiped first of
  // what an earlier runway left.
  LegRec& target = placement.QsetTarget = ClearedLeg();
  target.Lat = runway.Lat;
  target.Lon = runway.Lon;
  target.Heading = runway.Course;
  target.AltCstr = runway.Elevation;
}

void ChooseRunway(int line) {
  const bool offersPlacing = aircraft.StandAloneMode && !plan.SecondaryShown;
  // The runway is found by the text shown on the line, not by a list index; without a match
  // nothing changes.
  const RunwayRec* runway = FindRunwayNamedIn(ShownText(&ScreenFields::tl, line), SetData.OrigIcao);
  if (!runway) return;
  exec(Exec::begin);
  if (offersPlacing) AimAt(*runway);
  SetDepartureRunway(*runway);
  UpdateGuidance();
  side.ProcScroll = 0;
  PreloadSID();
  side.SidRwyView = false;
  if (offersPlacing) pages.QsetReturnPage = "SID";
  ShowPage(offersPlacing ? "QSETPOS" : "SID");
}

void ChooseSid(int entry) {
  if (!routes.ProcList.Has(entry)) return;
  exec(Exec::begin);
  // Inserts a copy, which stays valid even if ProcList changes meanwhile.
  InsertSid(ProcRec(routes.ProcList[entry]));
  NarrowSidTransitions();
  side.ProcScroll = 0;  // for its transitions
  ShowPage("SID");
}

}  // namespace

bool SidKeys(int key) {
  plan.ProcIsDeparture = true;
  const bool sidChosen = SetData.ProcFlags & kSidBit;
  const bool sidNamed = !SetData.SidName.Blank();  // a saved route has the legs of its departure alone
  const bool leftRow = key >= L2 && key <= L5, rightRow = key >= R2 && key <= R5;
  const int entry = EntryOfRow(key - (rightRow ? R1 : L1));
  // When the lists belong to another origin, a row key only reloads them: its row would pick from
  // the wrong list.
  if ((leftRow || rightRow) && ListsAreForAnother(SetData.OrigIcao)) {
    PreloadSID();
  } else if (key == L6) {
    ifexec() ? EraseDeparture(key) : ShowPage("LRORIG");
  } else if (key == L1) {
    ClearRunway();
  } else if (leftRow && side.SidRwyView) {
    // Must come before the SID branch, since L2 to L5 serve both views.
    ChooseRunway(key);
  } else if (rightRow && sidChosen && routes.ProcTransList.Has(entry)) {
    InsertSidTransition(ProcRec(routes.ProcTransList[entry]));
    ShowPage("SID");
  } else if (key == R6) {
    SettleInitialClimb();
    InsertProcedures(side.SidRwyView);
  } else if (leftRow && !(sidChosen && sidNamed)) {
    // Flag without name, as after a saved route, still lets a SID be chosen; with both, L2 to L5
    // fall through to the erase below.
    ChooseSid(entry);
  } else if (sidChosen && IsLineKey(key)) {
    EraseDeparture(key);
  } else {
    return false;
  }
  return true;
}
