/*
 * Advances the flight by one time step per Pass. Fly settles speed and course first, then the
 * altitude target, and only then climbs or descends, moves and turns, since the later steps use
 * what the earlier ones set.
 */
#include "mcdu/predictions/run/run.h"

#include <cmath>

#include "mcdu/flightplan/legs.h"

bool PredictionRun::Pass() {
  if (!TakeLeg()) return false;
  ConvertDmeLeg();
  PredTime += TimeStep;
  ChooseTimeStep();

  Flow flow = Fly();
  while (flow == Flow::reenter) {
    ConvertDmeLeg();
    // The new leg begins where the last one ended, so its distance is measured again before Fly
    // uses it.
    if (To().Lat != 0) DistToFix = DistanceTo(LegIdx);
    flow = Fly();
  }
  if (flow == Flow::end || !DrawPath()) return false;

  // Puts the clock back onto a multiple of the step: 1003 s with a step of 5 becomes 1000.
  PredTime = std::floor(PredTime / TimeStep) * TimeStep;
  return true;
}

PredictionRun::Flow PredictionRun::Fly() {
  if (PredTime > TimeLimit) {
    constexpr double kOutOfTime = 100100;  // ft; tells the next run that this one did not see its highest altitude
    PeakAlt = kOutOfTime;
    return Flow::end;
  }
  SetTargetSpeed();
  ChangeSpeed();
  ChooseCourse();

  FindAltitudeTarget();
  PlaceTopOfDescent();
  PlaceEqualTimePoint();
  Climb();
  PlaceSpeedLimits();
  PlaceDeceleration();
  Descend();

  Move();
  Turn();
  AnticipateTurn();
  CountFuel(TimeStep);
  EndSpecialLeg();
  PlaceLevelOffs();

  return To().Code & kLegHold ? Hold() : Passage();
}

bool PredictionRun::OnRadial() const {
  const LegRec& leg = To();
  if (leg.Code & kLegHold) return false;  // it has the name of its fix
  return LegIdx == ActiveLeg() && IsRadialInOrOut(leg);
}

double PredictionRun::DistanceTo(int leg) const {
  return Here().DistanceTo(At(leg));
}

const GeoPosition& PredictionRun::Here() const {
  if (!here_.Is(PosLat, PosLon)) here_ = GeoPosition(PosLat, PosLon);
  return here_;
}

const GeoPosition& PredictionRun::At(int leg) const {
  const LegRec& fix = PredLegs[leg];
  GeoPosition& place = places_[static_cast<size_t>(leg)];
  // A leg can get new coordinates during the run, so its kept position is rebuilt when they
  // differ.
  if (!place.Is(fix.Lat, fix.Lon)) place = GeoPosition(fix.Lat, fix.Lon);
  return place;
}

double PredictionRun::CourseFrom(const LegRec& from, const LegRec& to) const {
  return CourseTo(from.Lat, from.Lon, to.Lat, to.Lon);
}
