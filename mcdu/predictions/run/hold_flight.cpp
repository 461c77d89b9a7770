/*
 * Steers the run's shared position and track through a hold, one Steer for each step that the
 * caller then moves. A parallel or teardrop entry goes through FlyEntry and ends on the fix; any
 * other begins at once with the outbound turn. The circuit is a turn and a timed straight part,
 * twice over, and the end of the inbound time sets done.
 */
#include "mcdu/predictions/run/hold_flight.h"

#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/turns.h"

HoldFlight::HoldFlight(RunState& flown, const HoldRec& pattern, const LegRec& fix, double bank, double magVar)
    : flown(flown),
      pattern(pattern),
      fixLat(fix.Lat),
      fixLon(fix.Lon),
      inbound(pattern.InboundCourse),
      side(pattern.Turn == "R" ? 1 : -1),
      turnStep(flown.TimeStep * TurnRate(bank, flown.PredTas)),
      magVar(magVar) {
  // An aircraft that is in the hold already has its entry behind it.
  const char letter = pattern.Active ? 'D' : pattern.Entry.First();
  if (letter == 'P') {
    stage = Stage::parallel;
    BeginStraight(1.2, 1.2);
  } else if (letter == 'T') {
    stage = Stage::teardrop;
    BeginStraight(1.5, 1);
  } else {
    flown.PosTrack = inbound;
  }
}

void HoldFlight::Steer() {
  if (stage == Stage::parallel || stage == Stage::teardrop) {
    FlyEntry();
    return;
  }
  // A turn that ends in this step falls through, so the step already counts for the straight part.
  if (stage == Stage::turnOutbound) TurnCircuit(inbound + 180, Stage::outbound);
  if (stage == Stage::turnInbound) TurnCircuit(inbound, Stage::inbound);
  if (stage != Stage::outbound && stage != Stage::inbound) return;

  segTime += flown.TimeStep;
  const bool over = segTime > segLimit;
  if (stage == Stage::inbound) {
    ReturnToFix();
    done = over;
  } else if (over) {
    stage = Stage::turnInbound;
  }
}

void HoldFlight::TurnCircuit(double aim, Stage next) {
  constexpr double kReached = 5;  // degrees
  flown.PosTrack = Norm360(flown.PosTrack + side * turnStep);
  if (std::abs(AngleDiff(flown.PosTrack, aim)) >= kReached) return;
  // The last degrees are snapped, so the straight part starts exactly on its course. Steps of 10
  // degrees or more could leap over the window.
  flown.PosTrack = Norm360(aim);
  stage = next;
  BeginStraight(1.2, 1);
}

// Away from the fix, a turn back towards the inbound course, and straight to the fix.
void HoldFlight::FlyEntry() {
  constexpr double kOverFix = 1;  // NM
  segTime += flown.TimeStep;
  // Comes before the switch, because it zeroes segTime while it turns and so keeps the outbound
  // part from ending.
  if (turnTarget != 0) TurnEntry();
  switch (entry) {
    case Entry::begin:
      entry = Entry::outbound;
      // With inbound 100 and right turns a parallel entry aims at 280, a teardrop at 250.
      turnTarget = Norm360(inbound + 180 - (stage == Stage::teardrop ? side * 30 : 0));
      break;
    case Entry::outbound:
      if (segTime <= segLimit) break;
      entry = Entry::turnBack;
      turnTarget = Norm360(inbound + side * (stage == Stage::teardrop ? -90 : 90));
      break;
    case Entry::turnBack:
      break;
    case Entry::toFix:
      // Aimed anew at each step, with the variation added because the track is magnetic here.
      turnTarget = Norm360(CourseTo(flown.PosLat, flown.PosLon, fixLat, fixLon) + magVar);
      if (GCDistance(flown.PosLat, flown.PosLon, fixLat, fixLon) >= kOverFix) break;
      ReturnToFix();
      stage = Stage::turnOutbound;
      break;
  }
}

// The shorter way round. Only straight flight counts for the time.
void HoldFlight::TurnEntry() {
  constexpr double kReached = 2;  // degrees
  const double way = AngleDiff(flown.PosTrack, turnTarget) < 0 ? 1 : -1;
  flown.PosTrack = Norm360(flown.PosTrack + way * turnStep);
  segTime = 0;
  if (std::abs(AngleDiff(flown.PosTrack, turnTarget)) >= kReached) return;
  turnTarget = 0;
  if (entry == Entry::turnBack) entry = Entry::toFix;
}

// A leg time counts before a leg distance.
void HoldFlight::BeginStraight(double distanceFactor, double timeFactor) {
  segTime = 0;
  if (pattern.LegDistance > 0) {
    // The distance becomes seconds: 5 NM at 0.0625 NM a second is 80 s, and a factor of 1.2 makes
    // it 96.
    segLimit = pattern.LegDistance / flown.StepDist * flown.TimeStep * distanceFactor;
  }
  if (pattern.LegTime > 0) segLimit = pattern.LegTime * 60 * timeFactor;
}

void HoldFlight::ReturnToFix() {
  flown.PosLat = fixLat;
  flown.PosLon = fixLon;
  flown.PosTrack = inbound;
}
