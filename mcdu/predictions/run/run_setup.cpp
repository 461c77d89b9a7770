// What a run needs before its first pass: speeds, the plan's length, and where the simulated flight begins.
#include <algorithm>
#include <cmath>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/run/run.h"

namespace {

constexpr double kAirborne = 50;  // ft above the ground

}  // namespace

PredictionRun::PredictionRun(RunInputs inputs) : in(std::move(inputs)), path(in.OutRec) {
  PredLegs = in.FlightLegs;
  LegFuel = List<int32_t>(PredLegs.Last());
  places_.resize(static_cast<size_t>(PredLegs.Last()) + 1);
  aircraft_ = GeoPosition(in.aircraft.AcLat, in.aircraft.AcLon);
  destination_ = GeoPosition(in.SetData.DestLat, in.SetData.DestLon);
  in.SetData.ActiveLeg = std::max<int16_t>(in.SetData.ActiveLeg, 1);
  LegIdx = ActiveLeg();
  if (in.flight.FlightPhase >= kDescentPhase || in.flight.GoAroundMode) PreDescentRun = kDescentBegun;
  BeginWhereItStands();

  ChooseSpeeds();
  MeasurePlan();
  PlanForUpperLimits();
  FindTargets();
  EstimateTopOfDescent();
  MarkClimbLegs();
  PlaceAircraft();
  StartFuelCount();
  DrawStart();
  DrawFirstFix();
}

// After a landing the pilot has typed another approach, or another destination: for this run the origin lies where the
// aircraft stands.
void PredictionRun::BeginWhereItStands() {
  SetDataRec& data = in.SetData;
  const AircraftState& own = in.aircraft;
  const bool departs = own.LinkActive && own.AcRadarAlt <= kAirborne && in.flight.FlightPhase < kCruisePhase;
  if (data.FlightBegun == 0 || !departs) return;
  const bool atDestination = aircraft_.DistanceTo(destination_) < kAirport;
  data.OrigIcao = atDestination ? data.DestIcao.Str() : "";
  data.OrigRwy = atDestination ? data.DestRwy.Str() : "";
  data.OrigLat = PredLegs[0].Lat = own.AcLat;
  data.OrigLon = PredLegs[0].Lon = own.AcLon;
  data.OrigElevation = own.AcAlt;
  data.OrigRwyCourse = own.AcMagHdg;
}

void PredictionRun::ChooseSpeeds() {
  constexpr double kSlowestLiftOff = 100;                            // kt
  constexpr double kSlowestFlight = 150.0 / 3600, kShortest = 5000;  // NM per second, s
  const std::string* const entries[] = {nullptr, &in.ClbSpeedEntry, &in.CrzSpeedEntry, &in.DesSpeedEntry};
  for (const int phase : {kClimbPhase, kCruisePhase, kDescentPhase}) {
    Speeds[static_cast<size_t>(phase)] = SpeedsOfPhase(phase, in.CduData, *entries[phase], in.MaxMach);
  }
  CruiseAlt = CruiseAltOf(in.SetData, in.flight);
  RefSpd = std::max(static_cast<double>(in.VrSpeed), kSlowestLiftOff);
  DescentSine = SinD(in.DescentAngle);
  TimeLimit = std::max(in.memory.PrevRunDist / kSlowestFlight, kShortest);
}

void PredictionRun::MeasurePlan() {
  RestDist.assign(static_cast<size_t>(PredLegs.Last()) + 1, 0);
  LastFix = PredLegs.Last();
  while (LastFix > 0 && !HasPosition(PredLegs[LastFix])) --LastFix;
  for (int i = PredLegs.Last(); i >= 0; --i) MeasureLeg(i);

  int next = ActiveLeg();
  while (next < PredLegs.Last() && !HasPosition(PredLegs[next])) ++next;
  const LegRec& fix = PredLegs[next];
  if (HasPosition(fix)) {
    PlanRemain = GCDistance(in.aircraft.AcLat, in.aircraft.AcLon, fix.Lat, fix.Lon) + RestDist[next];
  }
  const SetDataRec& data = in.SetData;
  if (data.OrigLat != 0 && data.DestLat != 0 && !(data.OrigIcao == data.DestIcao.Full())) {
    HalfTrip = GCDistance(data.OrigLat, data.OrigLon, data.DestLat, data.DestLon) / 2;
  }
}

// Roughly, in steps of 4 NM, and only for MarkClimbLegs. Where the predicted descent begins is decided by Due.
void PredictionRun::EstimateTopOfDescent() {
  constexpr double kWellBelow = 1000;                    // ft
  constexpr double kAtOrigin = 10, kShortestClimb = 30;  // NM
  const double lastHighest = in.memory.PredMaxAlt;
  double highest = CruiseAlt;
  if (lastHighest != CruiseAlt && in.aircraft.AcAlt < CruiseAlt - kWellBelow &&
      in.aircraft.AcAlt > lastHighest - kWellBelow) {
    highest = in.aircraft.AcAlt;
  }
  if (DescentSine > 0) {
    TodDist = PlanRemain - (highest - in.SetData.DestElevation) / DescentSine / kFeetPerMile;
    TodDist = std::floor(std::floor(TodDist) / 4) * 4;
  }
  const double fromOrigin = GCDistance(in.aircraft.AcLat, in.aircraft.AcLon, in.SetData.OrigLat, in.SetData.OrigLon);
  if (in.aircraft.OnGround && fromOrigin < kAtOrigin) TodDist = std::max(TodDist, kShortestClimb);
}

// Legs far before the descent that a run made in another phase has marked for it.
void PredictionRun::MarkClimbLegs() {
  constexpr double kNearDestination = 70;  // NM
  if (in.flight.FlightPhase >= kCruisePhase) return;
  for (LegRec& leg : PredLegs) {
    if (leg.CumDist > TodDist && leg.CumDist > kNearDestination && leg.Phase >= kDescentPhase) leg.Phase = kClimbPhase;
  }
}

// The run begins at the present moment with the aircraft itself: on the departure runway, or where it flies. What lies
// behind it is drawn at most, and takes neither time nor fuel.
void PredictionRun::PlaceAircraft() {
  constexpr double kSlow = 100, kUsual = 180;  // kt
  constexpr double kNear = 5;                  // NM
  const SetDataRec& data = in.SetData;
  const AircraftState& own = in.aircraft;
  const bool flying = own.AcRadarAlt > kAirborne || Descending();
  const bool onRunway = !flying && data.OrigLat != 0;
  PosLat = onRunway ? data.OrigLat : own.AcLat;
  PosLon = onRunway ? data.OrigLon : own.AcLon;
  PosAlt = flying ? own.AcAlt : data.OrigElevation;
  PosTrack = Norm360(data.OrigRwyCourse);
  if (flying || PosTrack == 360) PosTrack = own.AcMagHdg;
  PredIas = own.AcIAS > kSlow ? own.AcIAS : flying ? kUsual : 0;
  LegCourse = PosTrack;
  RadialJoined = IsRadialIn(To()) && in.flight.JoinedRadial == CourseBack(To());
  LastAltTarget = PosAlt;
  if (in.flight.FlightPhase < kCruisePhase && Here().DistanceTo(aircraft_) < kNear) TocLat = 0;
  if (LegIdx > 1 && data.OrigLat != 0) DistFlown = GCDistance(own.AcLat, own.AcLon, data.OrigLat, data.OrigLon);
}

// The path begins at the departure runway, or at the aircraft that flies direct, with a record that is written twice.
void PredictionRun::DrawStart() {
  const SetDataRec& data = in.SetData;
  const LegRec& active = To();
  if (LegIdx > PredLegs.Last()) return;
  LegRec& record = path.OutRec;
  record.Dme = data.OrigRwyLength;
  if (active.Code & kLegDirectTo && !(active.Code & kLegHeading)) {
    record.Lat = in.aircraft.AcLat;
    record.Lon = in.aircraft.AcLon;
    record.Heading = in.aircraft.AcMagHdg;
    record.Ident = "";
  } else {
    record.Lat = data.OrigLat;
    record.Lon = data.OrigLon;
    record.Heading = data.OrigRwyCourse;
    record.AltCstr = static_cast<float>(data.OrigElevation);
    record.Ident = " RWY" + std::string(data.OrigRwy.Full());
    record.Name = std::string(data.OrigIcao.Full()) + std::string(data.OrigRwy.Full());
  }
  if (LegIdx == PredLegs.Last()) return;
  path.Append();
  path.Append();
}

// A radial and a hold that is being flown are drawn from their fix on, a plan of less than four legs from the fix
// before the active leg on.
void PredictionRun::DrawFirstFix() {
  constexpr int kShort = 3;
  const LegRec& before = PredLegs[LegIdx - 1];
  if (OnRadial()) return DrawFix(To());
  if (in.flight.HoldData.Active) JumpTo(in.flight.HoldData.FixLat, in.flight.HoldData.FixLon);
  if (PredLegs.Last() <= kShort && LegIdx < kShort && !before.Ident.Blank() && HasPosition(before)) DrawFix(before);
}

void PredictionRun::DrawFix(const LegRec& leg) {
  path.OutRec = Unshared(leg);
  path.Append();
}
