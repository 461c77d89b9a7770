// The predicted path between the fixes, and the records that close it.
#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/flightplan/turns.h"
#include "mcdu/predictions/run/run.h"

// Ends every pass. false: the flight is over.
bool PredictionRun::DrawPath() {
  constexpr double kLongestFlight = 12000;  // NM; farther than from any airport to another
  path.OutRec.Ident = "";
  if (LegIdx >= 1 && LegIdx <= PredLegs.Last()) AimAlongLeg();
  if (DistFlown > kLongestFlight) return false;

  // A point every few passes, and one for each tenth of a degree in a turn.
  ++RecCount;
  const int every = PassFixDist > 200 ? 50 : PassFixDist > 100 ? 10 : PassFixDist > 10 ? 5 : 2;
  const double track = std::floor(PosTrack * 10);
  if (track == LastLogTrack && RecCount % every != 0) return true;
  if (LegIdx <= PredLegs.Last()) {
    if (IsDiscontinuity(To())) return false;
    path.OutRec.Lat = PosLat;
    path.OutRec.Lon = PosLon;
    path.OutRec.AltCstr = static_cast<float>(PosAlt);
    path.OutRec.DistToGo = static_cast<float>(DistFlown);
    Assign(path.OutRec.Speed, PredIas);
    if (ActiveLeg() != in.FlightLegs.Last() && !OnRadial()) path.Append();
  }
  LastLogTrack = track;
  if (in.FlightPathLog) LogPass();
  return true;
}

// Steers onto the stored course of a short leg: the aim lies on it, a little ahead of the aircraft.
void PredictionRun::AimAlongLeg() {
  constexpr double kLongest = 80, kNear = 10, kLead = 3, kFarthest = 1000;  // NM
  const LegRec& leg = To();
  if (IsRadialIn(leg)) return AimAlongRadial();
  double lat = leg.Lat, lon = leg.Lon;
  const bool noCourse = (leg.Code & kLegAtDestination && leg.InbdCourse == 0) ||
                        (leg.Code & kLegCourse && ComesFromAside(leg, CourseFrom(leg, StartOfLeg())));
  if (LegIdx != 1 && !noCourse && !(leg.Code & (kLegDirectTo | kLegDestinationEnd)) && DistToFix >= kNear &&
      At(LegIdx - 1).DistanceTo(At(LegIdx)) <= kLongest) {
    const double ahead = std::floor((std::min(DistToFix, kFarthest) - kLead) / kLead) * kLead;
    PlaceBrgDist(lat, lon, CourseBack(leg), ahead);
  }
  LegCourse = CourseTo(PosLat, PosLon, lat, lon);
}

void PredictionRun::LogPass() {
  LogPoint point{PredTime, DistFlown, PassFixDist, PosLat, PosLon, TgtIas, PredIas, PosAlt, PosTrack, {}, false};
  point.destination = LegIdx > PredLegs.Last();
  point.Ident = To().Ident;
  LogPoints.push_back(point);
}

void PredictionRun::Finish() {
  in.memory.PredMaxAlt = std::max(PeakAlt, PeakAltCand);
  EndFuelCount();

  LegRec& record = path.OutRec;
  record.Lat = in.SetData.DestLat;
  record.Lon = in.SetData.DestLon;
  record.DistToGo = static_cast<float>(DistFlown);
  record.Ident = "";
  if (!ManualGap) {
    path.Append();
    DrawDestinationRunway();
    DrawFixInformation();
  }
  if (in.flight.FlightPhase >= kDescentPhase || in.MissedAppShown) DrawMissedApproach();
}

void PredictionRun::DrawDestinationRunway() {
  LegRec& record = path.OutRec;
  std::string_view runway = in.SetData.DestRwy.Full();
  runway.remove_prefix(std::min(runway.find_first_not_of(' '), runway.size()));
  record.Name = std::string(in.SetData.DestIcao.Full()) + std::string(runway);
  record.AltCstr = static_cast<float>(in.SetData.DestElevation);
  record.Ident = " RWY";
  record.Dme = in.SetData.DestRwyLength;
  record.Heading = in.SetData.DestRwyCourse;
  path.Append();
}

// Entries around the reference fix in element 0: a circle, a radial, or the points where the path crosses them.
void PredictionRun::DrawFixInformation() {
  LegRec& record = path.OutRec;
  const LegRec& reference = in.PathLegs[0];
  for (int i = 0; i <= in.PathLegs.Last(); ++i) {
    const LegRec& entry = in.PathLegs[i];
    if (entry.Lat == 0) continue;
    const LegRec& centre = reference.Lat != 0 ? reference : entry;
    record.Lat = centre.Lat;
    record.Lon = centre.Lon;
    record.Ident = " FX" + entry.Ident.Str();
    if (i == 0) {
      record.Dme = 0;
    } else {
      record.Dme = entry.Dme != 0 ? entry.Dme : entry.CumDist;
      record.Course = entry.Dme != 0 && entry.Course == 0 ? static_cast<float>(entry.Heading) : entry.Course;
    }
    record.DistToGo = static_cast<float>(DistFlown);
    path.Append();
  }
}

// Its distances go on from the end of the plan. A leg without a position adds none.
void PredictionRun::DrawMissedApproach() {
  double lat = in.SetData.DestLat, lon = in.SetData.DestLon;
  double distance = PredLegs[PredLegs.Last()].DistToGo;
  for (LegRec& leg : in.MissedLegs) {
    if (HasPosition(leg)) {
      distance += GCDistance(lat, lon, leg.Lat, leg.Lon);
      lat = leg.Lat;
      lon = leg.Lon;
    }
    leg.DistToGo = static_cast<float>(distance);
    if (leg.Code & kLegHold) continue;
    path.OutRec = Unshared(leg);
    path.Append();
    path.AppendUnnamed();
  }
}
