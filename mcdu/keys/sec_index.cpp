// SEC INDEX: the secondary plan is begun, opened, deleted and made the active one.
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/plan_edits.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"

namespace {

const std::string kNotSet(4, kBox);  // an airport that the pilot has not entered

void Refuse() {
  side.ScratchText = "NOT ALLOWED";
}

// All pages work on the secondary plan from now on, until a page key leads back.
void Open(const char* page) {
  side.ShowSecondary = true;
  SetSecondary();
  ShowPage(page);
}

void OpenPlan() {
  panel.DirToMode = false;
  Open("LEGS");
}

void CopyActive() {
  flightplan.SecLegs = flightplan.FlightLegs;
  flightplan.SecMissedLegs = flightplan.MissedLegs;
  flightplan.SecCduData = CduData;
  flightplan.SecSetData = SetData;
  keys.SecArrIlsFreq = keys.ArrIlsFreq;
  keys.SecArrIlsCourse = keys.ArrIlsCourse;
  OpenPlan();
}

void Delete() {
  flightplan.SecLegs.Clear();
  flightplan.SecSetData.OrigIcao = kNotSet;
  side.ShowSecondary = false;
  ShowPage("SINDEX");
}

// The unit's own settings stand in the same records, so a new plan begins with those in use.
void BeginPlan() {
  flightplan.SecSetData = SetData;
  if (flightplan.SecCduData.TypeTag.First() == 0) flightplan.SecCduData = CduData;  // never copied yet
  side.ShowSecondary = true;
  SetSecondary();
  BeginFlight();
}

void OpenInit() {
  const char origin = flightplan.SecSetData.OrigIcao.First();
  const bool exists = !flightplan.SecLegs.Empty() || (origin != kBox && origin != 0);
  if (!exists) BeginPlan();
  Open("INIT");
}

// In flight the plan begins with the leg nearest to the aircraft.
void DropLegsBehind() {
  constexpr double kFarthest = 10000;  // NM
  List<LegRec>& legs = flightplan.FlightLegs;
  int nearest = 0;
  double shortest = kFarthest;
  for (int i = 1; i <= legs.Last(); ++i) {
    if (!HasPosition(legs[i])) continue;
    const double distance = GCDistance(guidance.AcLat, guidance.AcLon, legs[i].Lat, legs[i].Lon);
    if (distance >= shortest) continue;
    shortest = distance;
    nearest = i;
  }
  for (int i = 1; i < nearest; ++i) legs[i].Ident = "";
}

void Activate() {
  if (flightplan.SecLegs.Empty()) return Refuse();
  exec(0);  // ERASE must not bring the old plan back into the new one
  SetData = flightplan.SecSetData;
  CduData = flightplan.SecCduData;
  flightplan.FlightLegs = flightplan.SecLegs;
  flightplan.MissedLegs = flightplan.SecMissedLegs;
  flightplan.SecLegs.Clear();
  flightplan.SecMissedLegs.Clear();
  flightplan.SecSetData.OrigIcao = kNotSet;
  keys.ArrIlsFreq = keys.SecArrIlsFreq;
  keys.ArrIlsCourse = keys.SecArrIlsCourse;
  keys.ArrIlsTuned = false;

  if (!guidance.OnGround) DropLegsBehind();
  RemoveEmptyRouteExtra(-1);
  CleanUpRouteExtra();
  SaveType();  // the next load would bring the old plan's record back
  LoadType();
  guidance.PredictionsDue = true;
  ShowPage("LEGS");
}

}  // namespace

bool SecIndexKeys(int key) {
  const bool exists = !flightplan.SecLegs.Empty();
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
      guidance.PredictionsDue = true;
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
