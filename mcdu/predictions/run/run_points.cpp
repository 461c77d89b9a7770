// Points of the flight that have no fix: as pseudo-waypoints for the pages and the guidance, and as labelled pairs in
// the path file.
#include <algorithm>
#include <cmath>

#include "mcdu/common/text/numbers.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/run/run.h"

LegRec& PredictionRun::AddPoint(std::string_view ident, double altitude) {
  PseudoLegs.Add({});
  return ReplacePoint(PseudoLegs.Last(), ident, altitude);
}

// An only point with the same ident is replaced: the speed limit of the descent takes the place of that of the climb.
LegRec& PredictionRun::ReusePoint(std::string_view ident, double altitude) {
  if (PseudoLegs.Last() == 1 && PseudoLegs[1].Ident == ident) return ReplacePoint(1, ident, altitude);
  return AddPoint(ident, altitude);
}

LegRec& PredictionRun::ReplacePoint(int row, std::string_view ident, double altitude) {
  LegRec& point = PseudoLegs[row];
  point.Ident = ident;
  point.Lat = PosLat;
  point.Lon = PosLon;
  point.AltCstr = static_cast<float>(altitude);
  Assign(point.Eta, PredTime / 10);
  Assign(point.Code, LegIdx);  // the leg on which it lies
  AsNow = false;               // at each of them the aircraft begins or ends a climb, a descent or another speed
  return point;
}

void PredictionRun::FillRecord(double altitude) {
  path.OutRec.Lat = PosLat;
  path.OutRec.Lon = PosLon;
  path.OutRec.AltCstr = static_cast<float>(altitude);
  path.OutRec.Extra = 0;
}

void PredictionRun::DrawPoint(std::string_view ident, double altitude) {
  FillRecord(altitude);
  path.OutRec.LegDist = static_cast<float>(DistFlown);
  if (!ManualGap) path.AppendPair(ident);
}

// Half the way between origin and destination, as the crow flies.
void PredictionRun::PlaceEqualTimePoint() {
  constexpr double kNear = 15;  // NM; a run that begins farther behind it places none
  if (EtpPassed || HalfTrip == 0 || in.flight.ApprPhaseActivated) return;
  const double toDestination = Here().DistanceTo(destination_);
  if (toDestination >= HalfTrip || HalfTrip - toDestination >= kNear) return;
  EtpPassed = true;
  FillRecord(PosAlt);
  path.AppendPair("ETP/");
}

void PredictionRun::PlaceSpeedLimits() {
  constexpr double kClimbBand = 1000;      // ft above the limit altitude
  constexpr double kLowestDescent = 7000;  // ft
  const double climbAlt = in.SetData.SpdLimAlt, descentAlt = in.CduData.SpeedLimitAlt;

  // The first pass knows no altitude before: an aircraft that is held at the limit may be a few feet above it. One that
  // climbs through it in a hold is far above it behind that.
  const bool climbs = PrevAlt != 0 && PrevAlt < PosAlt;
  if (climbs && PosAlt > climbAlt && PrevAlt - climbAlt < kClimbBand && in.SetData.SpdLimSpeed != 0 &&
      !in.flight.ClbLimPassed && !ClbLimShown) {
    ClbLimShown = true;
    DrawPoint("LIM/", PosAlt);
    Assign(ReusePoint("(LIM)", climbAlt).Speed, -in.SetData.SpdLimSpeed);
  }
  if (PrevAlt > PosAlt && PosAlt > kLowestDescent && PosAlt < descentAlt && PredIas > in.CduData.SpeedLimit &&
      in.CduData.SpeedLimit != 0 && !in.flight.DesLimPassed && !DesLimShown) {
    DesLimShown = true;
    DrawPoint("LIM/", descentAlt);
    Assign(ReusePoint("(LIM)", -descentAlt).Speed, -in.CduData.SpeedLimit);
  }
}

void PredictionRun::PlaceDeceleration() {
  constexpr double kLowest = 7000, kHighest = 7200;  // ft above the destination
  const double height = PosAlt - in.SetData.DestElevation;
  const int phase = in.flight.FlightPhase;
  if (DecelShown || in.flight.DecelPassed || phase == kClimbPhase || phase > kDescentPhase) return;
  if (PrevAlt <= PosAlt || height <= kLowest || height >= kHighest) return;
  DecelShown = true;
  DrawPoint("DCL/", PosAlt);
  Assign(ReusePoint("(DECEL)", PosAlt).Speed, -PredIas);
}

// Where the descent reaches the altitude set on the autopilot, and where a constraint that was missed last time holds
// it level.
void PredictionRun::PlaceLevelOffs() {
  const double autopilotAlt = in.aircraft.ApAlt;
  if (!TodPassed && in.flight.CmdAlt * 10 != autopilotAlt && in.memory.LastStepAlt > autopilotAlt &&
      PosAlt < autopilotAlt) {
    FillRecord(PosAlt);
    path.AppendPair("LDF/");
  }
  in.memory.LastStepAlt = PosAlt;

  const LegRec& leg = To();
  if (TodPassed || AcpWritten || !HasConstraint(leg) || leg.Phase < kDescentPhase || leg.PredAlt == 0 ||
      PosAlt != -leg.AltCstr) {
    return;
  }
  AcpWritten = true;
  FillRecord(PosAlt);
  path.AppendPair("ACP/");
}
