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

PredictionRun::PredictionRun(RunInputs inputs) : in(std::move(inputs)), path(in.OutRec) {
  PredLegs = in.FlightLegs;
  LegFuel = List<int32_t>(PredLegs.Last());
  places_.resize(static_cast<size_t>(PredLegs.Last()) + 1);
  aircraft_ = GeoPosition(in.aircraft.AcLat, in.aircraft.AcLon);
  destination_ = GeoPosition(in.SetData.DestLat, in.SetData.DestLon);
  in.SetData.ActiveLeg = std::max<int16_t>(in.SetData.ActiveLeg, 0);

  ChooseSpeeds();
  MeasurePlan();
  PlanForUpperLimits();
  FindTargets();
  EstimateTopOfDescent();
  ChooseFirstLeg();
  MarkClimbLegs();
  PlaceAircraft();
  StartOnPlan();
  StartClock();
}

void PredictionRun::ChooseSpeeds() {
  constexpr int kUsualLimit = 250;                                   // kt
  constexpr double kSlowestLiftOff = 100;                            // kt
  constexpr double kSlowestFlight = 150.0 / 3600, kShortest = 5000;  // NM per second, s
  const CduDataRec& type = in.CduData;
  ClbSpd = type.ClbSpeed;
  ClbMach = type.ClbMach;
  CrzSpd = type.CrzSpeed;
  CrzMach = type.CrzMach;
  DesSpd = type.DesSpeed;
  DesMach = type.DesMach;
  const auto take = [](const std::string& entry, double& speed, double& mach) {
    const double value = Val(entry);
    if (value > 0) (value < 1 ? mach : speed) = value;
  };
  take(in.ClbSpeedEntry, ClbSpd, ClbMach);
  take(in.CrzSpeedEntry, CrzSpd, CrzMach);
  take(in.DesSpeedEntry, DesSpd, DesMach);

  CruiseAlt = CruiseAltOf(in.SetData);
  const double cruiseEntry = Val(in.CrzSpeedEntry);
  if (cruiseEntry > 0 && cruiseEntry < 1) CrzSpd = MachIas(CrzMach, CruiseAlt);
  TgtIas = in.SetData.SpdLimSpeed != 0 ? in.SetData.SpdLimSpeed : kUsualLimit;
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

void PredictionRun::ChooseFirstLeg() {
  const bool past = in.flight.FlightPhase >= kDescentPhase || in.flight.GoAroundMode;
  const bool direct = in.FlightLegs[ActiveLeg()].Code == kLegDirectTo;
  LegIdx = direct || ActiveLeg() > 1 || past || in.flight.MissedAppActive ? ActiveLeg() : 1;
  if (past) PreDescentRun = kDescentBegun;
}

// Legs far before the descent that a run made in another phase has marked for it.
void PredictionRun::MarkClimbLegs() {
  constexpr double kNearDestination = 70;  // NM
  if (in.flight.FlightPhase >= kCruisePhase) return;
  for (LegRec& leg : PredLegs) {
    if (leg.CumDist > TodDist && leg.CumDist > kNearDestination && leg.Phase >= kDescentPhase) leg.Phase = kClimbPhase;
  }
}

// On the departure runway, or where the aircraft is: in flight, and from the descent on also when it is low or has
// landed. The first record is written twice.
void PredictionRun::PlaceAircraft() {
  const SetDataRec& data = in.SetData;
  PosLat = data.OrigLat;
  PosLon = data.OrigLon;
  PosAlt = data.OrigElevation;
  PosTrack = Norm360(data.OrigRwyCourse);
  if (PosTrack == 360) PosTrack = in.aircraft.AcMagHdg;

  if (ActiveLeg() > PredLegs.Last()) return;
  const int code = PredLegs[ActiveLeg()].Code;
  if (code & kLegDirectTo && !(code & kLegHeading)) {
    StartDirect();
  } else {
    StartOnRunway();
  }
  if (ActiveLeg() == PredLegs.Last()) return;
  path.Append();
  path.Append();
}

void PredictionRun::StartDirect() {
  constexpr double kAirborne = 50;  // ft
  LegRec& record = path.OutRec;
  record.Lat = in.aircraft.AcLat;
  record.Lon = in.aircraft.AcLon;
  record.Dme = in.SetData.OrigRwyLength;
  record.Heading = in.aircraft.AcMagHdg;
  record.Ident = "";
  if (in.aircraft.AcRadarAlt > kAirborne || Descending()) StartAtAircraft(in.aircraft.AcMagHdg);
}

void PredictionRun::StartOnRunway() {
  constexpr double kDeparted = 1000;  // ft
  const SetDataRec& data = in.SetData;
  LegRec& record = path.OutRec;
  record.Lat = data.OrigLat;
  record.Lon = data.OrigLon;
  record.Dme = data.OrigRwyLength;
  record.Heading = data.OrigRwyCourse;
  record.AltCstr = static_cast<float>(data.OrigElevation);
  record.Ident = " RWY" + std::string(data.OrigRwy.Full());
  record.Name = std::string(data.OrigIcao.Full()) + std::string(data.OrigRwy.Full());
  if (data.OrigLat == 0) {  // no origin
    PosLat = in.aircraft.AcLat;
    PosLon = in.aircraft.AcLon;
  }
  if (in.aircraft.AcRadarAlt > kDeparted || Descending()) {
    const LegRec& fix = PredLegs[ActiveLeg()];
    StartAtAircraft(CourseTo(in.aircraft.AcLat, in.aircraft.AcLon, fix.Lat, fix.Lon));
  }
}

void PredictionRun::StartAtAircraft(double track) {
  constexpr double kSlow = 100, kUsual = 180;  // kt
  PosLat = in.aircraft.AcLat;
  PosLon = in.aircraft.AcLon;
  PosAlt = in.aircraft.AcAlt;
  PosTrack = track;
  PredIas = in.aircraft.AcTAS < kSlow ? kUsual : in.aircraft.AcTAS;
}

// Begins at a fix instead where the plan asks for it.
void PredictionRun::StartOnPlan() {
  const LegRec& active = PredLegs[ActiveLeg()];
  const bool intercept = active.Name == kRadialIn || active.Name == kRadialOut;

  if (LegIdx > 1 && in.SetData.OrigLat != 0) {
    DistFlown = GCDistance(in.aircraft.AcLat, in.aircraft.AcLon, in.SetData.OrigLat, in.SetData.OrigLon);
  }
  LegCourse = PosTrack;
  if (!in.aircraft.OnGround) PosTrack = in.aircraft.AcMagHdg;
  if (intercept) PosTrack = CourseFrom(active, PredLegs[ActiveLeg() + 1]);
  if (in.flight.HoldData.Active) {
    PosLat = in.flight.HoldData.FixLat;
    PosLon = in.flight.HoldData.FixLon;
  }
  if (intercept) {
    StartAt(active);
  } else {
    StartOnShortPlan();
  }
  LastAltTarget = PosAlt;
}

// A plan of less than four legs is drawn from the fix before the active leg on. The second leg of two is flown from
// the aircraft, as the last leg of a longer plan is.
void PredictionRun::StartOnShortPlan() {
  constexpr int kShort = 3;
  const int before = ActiveLeg() - 1;
  const LegRec& from = PredLegs[before];
  if (PredLegs.Last() > kShort || before < 0 || before > 1 || from.Ident.Blank() || !HasPosition(from)) return;
  if (before == 1 && PredLegs.Last() == 2) return;
  StartAt(from);
  if (before == 1) PosTrack = CourseFrom(from, PredLegs[2]);
}

void PredictionRun::StartAt(const LegRec& leg) {
  path.OutRec = Unshared(leg);
  path.Append();
  if (leg.Lat == 0) return;
  PosLat = leg.Lat;
  PosLon = leg.Lon;
}

void PredictionRun::StartClock() {
  constexpr double kWellBelow = 1000, kWellSlower = 10;  // ft, kt
  if (in.flight.HoldData.Active) {
    AcTime = -in.flight.ActiveFixTtg;  // the run begins at the fix of the hold
    return;
  }
  const AircraftState& own = in.aircraft;
  const bool slow = own.SpdManaged && own.AcIAS < SpeedOf(in.flight.CmdSpeed) - kWellSlower;
  AcGaining = !Descending() && (in.flight.FlightPhase < kCruisePhase || own.AcAlt < CruiseAlt - kWellBelow || slow);
}
