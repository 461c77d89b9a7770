// SEC INDEX: the secondary plan is begun, opened, deleted and made the active one.
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/arrival.h"
#include "mcdu/editing/joining.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/go_around.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// All pages work on the secondary plan from now on, until a page key leads back.
void Open(const char* page) {
  side.ShowSecondary = true;
  SetSecondary();
  ShowPage(page);
}

void OpenPlan() {
  side.DirToMode = false;
  Open("LEGS");
}

void CopyActive() {
  CopyToSecondary();
  OpenPlan();
}

// The other side may still be looking at it, and the guidance gives a plan with a destination its last leg back.
void Forget() {
  plan.SecLegs.Clear();
  plan.SecMissedLegs.Clear();
  plan.SecSetData.OrigIcao = plan.SecSetData.DestIcao = kNoAirport;
}

void Delete() {
  Forget();
  side.ShowSecondary = false;
  ShowPage("SINDEX");
}

// The transition altitude begins as the one in use.
void BeginPlan() {
  if (plan.SecCduData.TypeTag.First() == 0) CopyToSecondary();  // never copied yet
  plan.SecSetData = SetData;
  side.ShowSecondary = true;
  SetSecondary();
  BeginFlight();
}

void OpenInit() {
  if (plan.SecLegs.Empty() && !SecondaryHasOrigin()) BeginPlan();
  Open("INIT");
}

void Activate() {
  if (plan.SecLegs.Empty()) return Refuse();
  exec(Exec::confirm);  // ERASE must not bring the old plan back into the new one
  if (plan.SecSetData.DestIcao != SetData.DestIcao) {
    EndGoAroundByDiversion();
    ReconsiderPhase();
  }
  if (plan.SecSetData.CruiseAlt != SetData.CruiseAlt) LeaveEarlyDescent();
  const List<LegRec> before = plan.FlightLegs;
  const int active = SetData.ActiveLeg;
  // A go-around still needs its way back to the approach, unless the new plan has another.
  const bool sameApproach = plan.SecSetData.DestRwy == SetData.DestRwy && plan.SecSetData.ApprName == SetData.ApprName;
  if (!flight.GoAroundMode || !sameApproach) flight.ApprPlanLegs.Clear();
  CopyFromSecondary();
  plan.DirToLeg = {};
  Forget();
  LookUpArrivalIls();

  aircraft.OnGround ? BeginAtOrigin() : JoinPlan(before, active);
  KeepTypeRecord();  // or the next load would bring the old plan's record back
  predictions.PredictionsDue = true;
  ShowPage("LEGS");
}

}  // namespace

bool SecIndexKeys(int key) {
  BackToPrimaryPlan();  // a remote unit can ask for this page by its name
  const bool exists = !plan.SecLegs.Empty();
  switch (key) {
    case L1:
      CopyActive();
      break;
    case L2:
      if (!exists) {
        Refuse();
        break;
      }
      OpenPlan();
      predictions.PredictionsDue = true;
      break;
    case L3:
      Delete();
      break;
    case L4:
      Activate();
      break;
    case R1:
      OpenInit();
      break;
    case R2:
      if (exists) Open("PERF");
      break;
  }
  return true;
}
