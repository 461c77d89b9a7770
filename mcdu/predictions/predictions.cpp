#include "mcdu/predictions/predictions.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "mcdu/common/messages.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/predictions/flight_log.h"
#include "mcdu/predictions/hand_back.h"
#include "mcdu/predictions/plan_publication.h"
#include "mcdu/predictions/route_table.h"
#include "mcdu/predictions/route_texts.h"
#include "mcdu/predictions/route_xml.h"
#include "mcdu/predictions/run/run.h"
#include "mcdu/predictions/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/loop.h"

namespace {

// A key, a route or a procedure is changing the plan.
bool RouteBusy() {
  return plan.RouteLoading || routes.CoRouteLoading;
}

// One call of CalcPredictions.
class Calculation {
 public:
  Calculation() {
    runs.PredBusy = true;
    predictions.RerunCount = 0;  // a run that stops early gives no reason for another one
  }
  ~Calculation();  // whatever has failed, the next call can start, and the pilot's plan is back
  void Run();

 private:
  void TakeOwnPlan();
  bool Calculate();
  void FlyPlan(const LegRec& lastRecord);
  bool FlyPasses(PredictionRun& run);
  void PublishFlight();
  void Report(bool filesChanged);
  void ShowStart();
  void ShowEnd();

  const float start_ = platform::SecondsOfDay();
  int64_t lastPause_ = platform::Ticks();
  std::optional<platform::EventsHeld> held_;
  FlightLog log_;
  HandBack results_;
};

Calculation::~Calculation() {
  SetSecondary();
  predictions.CalcIng = false;
  predictions.PredPublishing = false;
  runs.PredBusy = false;
}

void Calculation::Run() {
  TakeOwnPlan();
  Report(Calculate());
  ShowEnd();
}

// The secondary plan is out of the working stores until Report, and events wait: a key would edit another plan than the
// one on the screen.
void Calculation::TakeOwnPlan() {
  if (!side.ShowSecondary) return;
  if (!held_) held_.emplace();
  ReSetSecondary();
}

// false: no plan file has changed.
bool Calculation::Calculate() {
  if (RouteBusy()) return true;
  WriteRouteXml(0);
  WriteRouteXml(1);
  if (ifexec()) {
    PublishTemporaryPlan();
    return true;
  }
  RemoveTemporaryPlan();
  const LegRec lastRecord = PublishSecondaryPlan();
  ShowStart();

  const List<LegRec>& legs = plan.FlightLegs;
  if (std::any_of(legs.begin(), legs.end(), [](const LegRec& leg) { return leg.Lat == kNoLatitude; })) return false;
  if (legs.Empty()) RemoveRouteTexts();
  if (legs.Empty() || predictions.FlightOver) {
    results_.TakeEmptyPlan();
    ++predictions.PlanCounter;  // the next plan file brings it back into its range
    PublishEmptyPath();
  } else {
    FlyPlan(lastRecord);
  }
  return true;
}

void Calculation::FlyPlan(const LegRec& lastRecord) {
  predictions.RecalcRequest = 0;
  if (!aircraft.LinkActive) {
    aircraft.AcLat = SetData.OrigLat;
    aircraft.AcLon = SetData.OrigLon;
  }
  RemovePathFile();
  if (settings.FlightPathLog) log_.Begin();

  PredictionRun run(results_.Begin(lastRecord));
  const bool flown = FlyPasses(run);
  for (const LogPoint& point : run.LogPoints) log_.Add(point);
  if (!flown) return;
  run.Finish();
  WritePathFile(run.path.Bytes());
  results_.Take(run);
  PublishFlight();
}

// false: the plan is being changed, and the flight was given up.
bool Calculation::FlyPasses(PredictionRun& run) {
  constexpr int64_t kLongestSilence = 200'000'000;  // nanoseconds
  while (!RouteBusy()) {
    if (!run.Pass() || plan.FlightLegs.Empty()) return true;
    results_.SharePassedLegs(run);
    if (platform::Ticks() - lastPause_ <= kLongestSilence) continue;
    if (!screen.SecondSide) ShowScratchpad();
    platform::RunPending();
    lastPause_ = platform::Ticks();
  }
  return false;
}

void Calculation::PublishFlight() {
  runs.PredTimeBase = aircraft.SimTime;
  NotePublication();
  RemoveTemporaryPlan();
  platform::RunPending();

  const Published published = PublishPath();
  if (published == Published::failed) {
    AddMsg(msg::kNetworkError, 1);
    return;
  }
  if (published == Published::tooLarge) {
    settings.FlightPathLog = true;  // to find out why
    return;
  }
  RemoveMsg(msg::kNetworkError);
  platform::RunPending();
  log_.End(std::abs(platform::SecondsOfDay() - start_));
  TakeOwnPlan();  // the pilot may have opened the secondary plan in a pause
  DumpPlan();
  WriteRouteTexts();
}

void Calculation::Report(bool filesChanged) {
  if (filesChanged) {
    WritePlanCounter(predictions.PlanCounter + 2);
    fsRequest();
    platform::RunPending();
  }
  predictions.PredPublishing = true;
  if (!predictions.RouteJustLoaded && !ifexec()) results_.Apply();
  if (side.ShowSecondary) SetSecondary();
  predictions.RouteJustLoaded = false;
  predictions.RecalcRequest = 0;
  predictions.PredPublishing = false;
  if (side.CurrentPage == "DATA") ShowPage("DATA");
}

void Calculation::ShowStart() {
  predictions.CalcIng = true;
  ShowLamp(Lamp::CalcIng, screen.ShowActivity);
  if (screen.ShowActivity) {
    ShowRunTime("---");
    platform::RunPending();
  } else {
    ShowLamp(Lamp::PosIng, false);
    ShowLamp(Lamp::RoutIng, false);
    ShowRunTime("");
  }
}

void Calculation::ShowEnd() {
  ShowLamp(Lamp::CalcIng, false);
  predictions.CalcIng = false;
  if (!screen.ShowActivity) return;
  ShowRunTime(Format(std::abs(platform::SecondsOfDay() - start_), "0.0"));
  platform::RunPending();
}

}  // namespace

void CalcPredictions() {
  if (runs.PredBusy) return;
  Calculation().Run();
}
