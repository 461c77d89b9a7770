// The return to the state of a new flight.
#include <random>

#include "mcdu/common/messages.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/flightplan/flight_data.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/resumption.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/files.h"

namespace {

constexpr int16_t kNewFlight = 125;  // reason for new predictions

void FlushGuidance() {
  flight.HoldData.LegTime = 1.0;
  flight.FlightPhase = 1;
  flight.GoAroundMode = false;
  flight.MissedAppActive = false;
  flight.ApprPhaseActivated = false;
  CduData.PreselSpeed = 0;
  entries.ClbSpeedEntry.clear();
  entries.CrzSpeedEntry.clear();
  entries.DesSpeedEntry.clear();
}

void FlushPlans() {
  FlushRoute();
  plan.DirToLeg = {};
  predictions.LegFuel.Clear();
  predictions.FlightOver = false;
  SetData.FlightNumber = "";
  SetData.LastWaypoint = "";
  otherSide.SelectedLeg = 0;
  otherSide.LegsPage = 1;
  side.LegsScroll = otherSide.LegsScroll = 0;
}

void FlushProcedures() {
  for (List<ProcRec>* list : {&routes.ProcList, &routes.ProcTransList, &routes.ProcListAll, &routes.ProcTransAll,
                              &routes.ApprListAll, &routes.ApprListRaw, &routes.ApprViaList}) {
    list->Clear();
  }
  otherSide.Choices = {};
}

void FlushAlternate() {
  SetData.AltnIcao = "----";
  SetData.AltnText = "--------";
  SetData.AltnIndex = 0;
  plan.AltnLegs.Clear();
  plan.PrevAlternate.clear();
}

void ForgetTakeoffSpeeds(int16_t value) {
  CduData.V1Entry = CduData.V2Entry = CduData.VrEntry = CduData.VappEntry = value;
}

void FlushSpares() {
  SetData.Spare12 = SetData.Spare13 = 0;
  SetData.Spare18 = 0;
  SetData.Spare19 = "";
}

// Any other value than the last one makes the display programs load the plan again.
int NewPlanCounter() {
  static std::minstd_rand random(static_cast<std::minstd_rand::result_type>(platform::Ticks()));
  return std::uniform_int_distribution(5, 6)(random);
}

}  // namespace

void FlushAllData(bool silent) {
  BackToPrimaryPlan();  // or the flown plan would keep its legs and lose its phase, and the wrong record would be
                        // stored
  if (ifexec()) exec(Exec::confirm);  // ERASE must not bring the old plan back
  if (SetData.Preflight) {
    LoadType();
    ApplyModelMode();
  }
  const std::string publishedPlan = settings.DataDir + "pfd.pln";
  if (FileExists(publishedPlan)) platform::Delete(publishedPlan);

  ForgetProgress();
  FlushGuidance();
  FlushPlans();
  FlushProcedures();
  FlushAlternate();
  radios.IlsEntry.clear();  // or it would keep the ILS of the next arrival away
  ForgetPerformance();
  FlushSpares();
  CopyToSecondary();
  predictions.RecalcRequest = kNewFlight;

  SaveType();
  KeepTypeRecord();
  WritePlanCounter(NewPlanCounter());
  fsRequest();
  if (!silent) ShowError(kDataFlushed);
}

void ApplyModelMode() {
  if (!SetData.Preflight) {
    ForgetTakeoffSpeeds(0);
    KeepTypeRecord();
    CduData.ZeroFuelWeight = 0;
    return;
  }
  SetData.Preflight = true;  // any other word than 0 counts, one is stored
  CduData.RteRsvFuel = kNotEntered;
  ForgetTakeoffSpeeds(kNotEntered);
  CduData.ZeroFuelWeight = kNotEntered;
  CduData.ThrustWord = 0;
  CduData.GoAroundWord = 0;
  SetData.CruiseTemp = SetData.IsaDev = SetData.N1TempEntry = 0;
  SetData.CruiseWindDir = SetData.CruiseWindSpeed = 0;
  KeepTypeRecord();
}
