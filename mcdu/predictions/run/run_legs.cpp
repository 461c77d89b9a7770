// Which leg the predicted aircraft flies, how far one pass takes it, and how legs without a fix end.
#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/turns.h"
#include "mcdu/predictions/run/run.h"

namespace {

// A leg that the pilot ends by hand, or any other without a fix, an altitude or a course that would end it.
bool EndsNowhere(const LegRec& leg) {
  if (leg.Ident == "(MANUAL)") return true;
  return leg.Lat == 0 && !IsDiscontinuity(leg) && !(leg.Code & (kLegAltitude | kLegHeading));
}

}  // namespace

bool PredictionRun::TakeLeg() {
  SkipManual();
  if (LegIdx <= PredLegs.Last() && IsDiscontinuity(To())) ++LegIdx;
  SkipManual();
  return LegIdx <= PredLegs.Last();
}

bool PredictionRun::SkipManual() {
  const int first = LegIdx;
  while (LegIdx <= PredLegs.Last() && EndsNowhere(To())) ++LegIdx;
  if (LegIdx > first) ManualGap = true;
  return LegIdx > first;
}

// Goes on to the next leg that can be flown. Behind a discontinuity the aircraft stays where it is or, with jump,
// begins again at the next fix.
PredictionRun::Flow PredictionRun::NextLeg(bool jump) {
  ++LegIdx;
  if (!SkipManual() && LegIdx <= PredLegs.Last() && !IsDiscontinuity(To())) ManualGap = false;

  if (LegIdx <= PredLegs.Last() && IsDiscontinuity(To())) {
    path.AppendPair("DIS/CO");
    ++LegIdx;
    SkipManual();
    if (jump && LegIdx < PredLegs.Last() - 1 && HasPosition(To())) {
      PosLat = To().Lat;
      PosLon = To().Lon;
      PosTrack = CourseFrom(To(), PredLegs[LegIdx + 1]);
    }
  }
  return LegIdx <= PredLegs.Last() ? Flow::reenter : Flow::goOn;
}

// A leg that ends at a distance from a DME station gets the point ahead whose distance comes nearest to it. On its way
// towards the station the aircraft crosses that circle twice, and the leg ends at the first crossing.
void PredictionRun::ConvertDmeLeg() {
  constexpr int kTenths = 2000;        // 200 NM ahead
  constexpr double kWorstError = 400;  // NM
  constexpr double kCrossed = 0.1;     // NM; no crossing lies farther from the nearest of the points
  LegRec& leg = To();
  if (!(leg.Code & kLegDme) || !(leg.Dme < 0)) return;

  leg.Dme = -leg.Dme;
  const LegRec station = leg;
  double error = kWorstError;
  for (int tenths = 1; tenths <= kTenths; ++tenths) {
    double lat = PosLat, lon = PosLon;
    PlaceBrgDist(lat, lon, PosTrack, tenths / 10.0);
    const double miss = std::abs(GCDistance(lat, lon, station.Lat, station.Lon) - leg.Dme);
    if (miss >= error && error < kCrossed) break;
    if (miss >= error) continue;
    error = miss;
    leg.Lat = lat;
    leg.Lon = lon;
  }
  leg.Ident = "(" + leg.Ident.Str() + "-" + Format(leg.Dme, "00") + ")";
  if (!(leg.Code & kLegCourse)) Assign(leg.InbdCourse, 10 * Norm360(PosTrack + 180));  // it has kept its track
  MeasureLeg(LegIdx);
}

// Long steps are for the way between fixes, high up and straight ahead: everything else needs one second.
void PredictionRun::ChooseTimeStep() {
  constexpr double kLowest = 7000;         // ft
  constexpr double kNearEnd = 100;         // NM
  constexpr double kFirstLegBehind = 200;  // NM; there is no fix behind the first one
  LongStepOk = PosAlt > kLowest && DistanceTo(LastFix) >= kNearEnd;
  if (To().Lat != 0) DistToFix = PassFixDist = DistanceTo(LegIdx);

  TimeStep = 1;
  const double ahead = PassFixDist;
  if (!LongStepOk || std::abs(LastTrackError) >= 1 || ahead <= 5) return;
  const double behind = LegIdx > 1 ? DistanceTo(LegIdx - 1) : kFirstLegBehind;
  if (behind <= 5) return;
  if (ahead <= 100) {
    TimeStep = 5;
  } else {
    TimeStep = behind > 20 ? 15 : 10;
  }
}

void PredictionRun::ChooseCourse() {
  LegRec& leg = To();
  if (leg.Code == kLegDestinationEnd) leg.Code |= kLegFromDatabase;
  if (leg.Code == 0) leg.Code = kLegDirectTo;

  if (leg.Code & kLegAltitude) {
    leg.Code &= ~kLegDirectTo;
    DistToFix = kFar;  // no distance ends it
    LegCourse = PosTrack;
  } else if (leg.Code & kLegDirectTo) {
    LegCourse = CourseTo(PosLat, PosLon, leg.Lat, leg.Lon);
  }
  if (leg.Code & kLegHeading) LegCourse = leg.Course;
}

// Legs that do not end where the turn to the next one begins.
void PredictionRun::EndSpecialLeg() {
  LegRec& leg = To();
  const std::string_view ident = leg.Ident.Full();
  const bool arcOrIntercept = ident.starts_with("CI") || ident.starts_with("CD") || Contains(ident, kArcMark);
  if (leg.Code & kLegOverfly && !(leg.Code & kLegHold) && !arcOrIntercept) TurnAnticipation = kOverflyAnticipation;

  if (leg.Code & kLegAltitude) {
    TurnAnticipation = kHere;
    // Once the descent has begun, as in a go-around, the run climbs no more and would never get there.
    if (Descending() || PosAlt >= std::abs(leg.AltCstr)) {
      DistToFix = kHere;
      TurnAnticipation = kFar;
      leg.Lat = PosLat;
      leg.Lon = PosLon;
      MeasureLeg(LegIdx);
    }
  }
  if (IsRadialIn(leg) && !RadialJoined) {  // on its way out the aircraft may fly past the fix
    DistToFix = kFar;
    TurnAnticipation = kHere;
  }
  if (leg.Code & kLegHeading && !(leg.Code & kLegAltitude)) {
    const bool established = std::abs(AngleDiff(PosTrack, LegCourse)) < 1;
    DistToFix = established ? kHere : kFar;
    TurnAnticipation = established ? kFar : kHere;
  }
}
