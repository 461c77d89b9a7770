/*
 * Separates a prediction run from the plan that the pilot can edit while it flies. Begin copies
 * the globals into the run's inputs and remembers the plan; during the run SharePassedLegs writes
 * back legs already flown; Take stores the results of a finished run, and Apply puts the predicted
 * legs into the plan. A leg counts as untouched while its entered fields equal those in known_, so
 * whatever writes to the plan here must keep known_ in step.
 */
#include "mcdu/predictions/hand_back.h"

#include <algorithm>
#include <cstdlib>
#include <tuple>
#include <utility>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/speeds.h"
#include "mcdu/predictions/state.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"

namespace {

// What the pilot and the editors set. The guidance keeps the other fields current, and a run predicts them.
auto Entered(const LegRec& leg) {
  // Decides what counts as an edit. A field that the guidance updates in flight must stay out of
  // this list, or its changes would block the results.
  return std::tie(leg.Type, leg.Name, leg.Offset, leg.Ident, leg.Lat, leg.Lon, leg.Heading, leg.Dme, leg.AltCstr,
                  leg.Spare, leg.Kind, leg.Code, leg.Speed);
}

void CompleteTypeRecord(CduDataRec& type) {
  constexpr int32_t kClimbRate = 2000, kLowestDescentRate = 1200;  // ft/min
  const auto complete = [&](int phase, int16_t& knots, float& mach) {
    const PhaseSpeeds usual = UsualSpeeds(phase, type);
    Assign(knots, usual.Knots);
    Assign(mach, usual.Mach);
  };
  complete(kClimbPhase, type.ClbSpeed, type.ClbMach);
  complete(kCruisePhase, type.CrzSpeed, type.CrzMach);
  complete(kDescentPhase, type.DesSpeed, type.DesMach);
  // A floor, not a fixed value: 900 becomes 1200, while 1500 stays. The climb rate below is
  // overwritten whatever it was.
  type.DesRate = std::max(type.DesRate, kLowestDescentRate);
  type.ClbRate = kClimbRate;
}

// A gap in the plan stands where the leg before it does, so that the straight line across it counts.
void PlaceDiscontinuities(List<LegRec>& legs) {
  // Runs upwards so that a second gap in a row takes the position that the first has just
  // received.
  for (int i = SetData.ActiveLeg + 1; i <= legs.Last(); ++i) {
    if (!IsDiscontinuity(legs[i])) continue;
    legs[i].Lat = legs[i - 1].Lat;
    legs[i].Lon = legs[i - 1].Lon;
  }
}

// The run limits rates of the type record as it uses them, sets the fuel flows and gives a hold without speed one.
void TakeTypeData(const PredictionRun& run) {
  const CduDataRec& type = run.in.CduData;
  CduData.FuelFlowClimb = type.FuelFlowClimb;
  CduData.FuelFlowCruise = type.FuelFlowCruise;
  CduData.FuelFlowDescent = type.FuelFlowDescent;
  for (size_t band = 0; band < type.VsLearnTable[0].size(); ++band) {
    for (size_t speed = 0; speed < type.VsLearnTable[0][band].size(); ++speed) {
      int16_t& rate = CduData.VsLearnTable[0][band][speed];
      // Replaces just those entries whose size exceeds the limit, and leaves other learned rates
      // as they are now, even if they changed during the run.
      if (std::abs(rate) > kHighestRate) rate = type.VsLearnTable[0][band][speed];
    }
  }
  if (run.HoldFlown && flight.HoldData.Speed == 0) flight.HoldData.Speed = run.in.flight.HoldData.Speed;
}

}  // namespace

RunInputs HandBack::Begin(const LegRec& lastRecord) {
  CompleteTypeRecord(CduData);
  PlaceDiscontinuities(plan.FlightLegs);
  // Copied after the gaps have been placed, because positions are among the compared fields.
  known_ = plan.FlightLegs;

  RunInputs in;
  in.FlightLegs = plan.FlightLegs;
  in.MissedLegs = plan.MissedLegs;
  in.PathLegs = predictions.PathLegs;
  in.SetData = SetData;
  in.CduData = CduData;
  in.aircraft = aircraft;
  in.flight = flight;
  in.ClbSpeedEntry = entries.ClbSpeedEntry;
  in.CrzSpeedEntry = entries.CrzSpeedEntry;
  in.DesSpeedEntry = entries.DesSpeedEntry;
  in.DescentAngle = aircraftType.DescentAngle;
  in.MaxMach = aircraftType.MaxMach;
  in.TurnBank = aircraftType.TurnBank;
  in.VrefSpeed = aircraftType.VrefSpeed;
  in.VrSpeed = aircraftType.VrSpeed;
  in.MissedAppShown = screen.MissedAppShown;
  in.FlightPathLog = settings.FlightPathLog;
  in.OutRec = lastRecord;
  in.memory = runs.Memory;
  // The distance in runs.Memory is the one its run began with; Take keeps the newer total in
  // predictions.
  in.memory.PrevRunDist = predictions.PrevRunDist;
  return in;
}

void HandBack::SharePassedLegs(const PredictionRun& run) {
  // A different number of legs means that indices no longer name the same legs, so nothing is
  // shared.
  if (shared_ >= run.PassedLeg || predictions.RouteJustLoaded || ifexec() || screen.SecondSide ||
      plan.FlightLegs.Last() != known_.Last()) {
    return;
  }
  while (shared_ < run.PassedLeg) {
    ++shared_;
    // An edited leg is skipped for good, since shared_ has already moved past it.
    if (Unchanged(shared_)) ShareLeg(shared_, run.PredLegs[shared_]);
  }
}

bool HandBack::Unchanged(int leg) const {
  return Entered(plan.FlightLegs[leg]) == Entered(known_[leg]);
}

// The code stays that of the editors: the run's own says how it flies the leg.
void HandBack::ShareLeg(int leg, const LegRec& flown) {
  LegRec& planned = plan.FlightLegs[leg];
  const int16_t code = planned.Code;
  planned = flown;
  planned.Code = code;
  // The run may have changed compared fields, such as the speed. Without this copy Apply would
  // take the leg for an edited one and give up the whole plan.
  known_[leg] = planned;
}

void HandBack::Take(PredictionRun& run) {
  TakeTypeData(run);
  runs.Memory = run.in.memory;

  // A plan that has never been flown to a top of descent is worth another run at once.
  predictions.RerunCount = 0;
  if (plan.FlightLegs.Last() >= 2) {
    // Counts 0 to 2: a first run that finds no top of descent gives 2, a later one that finds it
    // gives 0. Must stand before PrevRunDist is overwritten below.
    predictions.RerunCount = static_cast<int16_t>((predictions.PrevRunDist == 0) + (run.TodDistDone == 0));
  }
  predictions.PrevRunDist = run.DistFlown;
  predictions.PubTodLat = run.TodLat;
  predictions.PubTodLon = run.TodLon;
  predictions.LegFuel = std::move(run.LegFuel);
  predictions.TripFuel = run.in.aircraft.FuelOnBoard - run.FuelRemain;
  // The legs are moved out, so the run can no longer be used for sharing after this.
  flown_ = std::move(run.PredLegs);
  points_ = std::move(run.PseudoLegs);
  hasLegs_ = hasPoints_ = true;

  List<LegRec>& missed = plan.MissedLegs;
  // Only the distance is taken over, and only while the missed approach has as many legs as when
  // the run began.
  for (int i = 1; i <= missed.Last() && missed.Last() == run.in.MissedLegs.Last(); ++i) {
    missed[i].DistToGo = run.in.MissedLegs[i].DistToGo;
  }
}

void HandBack::TakeEmptyPlan() {
  predictions.LegFuel.Clear();
  if (predictions.FlightOver) predictions.PubTodLat = -1;
  // The points are still empty, so Apply clears the published ones; hasLegs_ stays false, and the
  // plan is left alone.
  hasPoints_ = true;
}

void HandBack::Apply() {
  // Published even if the plan has been edited; the checks below guard the legs alone.
  if (hasPoints_) predictions.PublishedPseudoLegs = points_;
  const int last = plan.FlightLegs.Last();
  if (!hasLegs_ || last != known_.Last()) return;
  for (int i = 1; i <= last; ++i) {
    // All legs are checked before the first is written: with 12 legs and an edit in leg 7, Apply
    // changes none of the 12.
    if (!Unchanged(i)) return;
  }
  for (int i = 1; i <= last; ++i) ShareLeg(i, flown_[i]);
}
