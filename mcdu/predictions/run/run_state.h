// What one prediction run reads, carries from pass to pass and leaves behind. Distances are in NM, altitudes in feet,
// speeds in knots, times in seconds, angles in degrees where nothing else stands beside the field.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "mcdu/flightplan/flown_way.h"
#include "mcdu/flightplan/speeds.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"
#include "mcdu/state/stored.h"

// Values that a run begins with as the run before left them.
struct RunMemory {
  double LastStepAlt = 0;                  // altitude of the last pass
  double PredMaxAlt = 0, PrevRunDist = 0;  // highest altitude and length
};

// The rest of the program as it was when the run began. Whatever events change meanwhile, the run agrees with itself,
// and its driver decides what becomes of the results.
struct RunInputs {
  List<LegRec> FlightLegs, MissedLegs, PathLegs;
  SetDataRec SetData;
  CduDataRec CduData;
  AircraftState aircraft;
  FlightState flight;
  std::string ClbSpeedEntry, CrzSpeedEntry, DesSpeedEntry;
  double DescentAngle = 0, MaxMach = 0, TurnBank = 25;
  int VrefSpeed = 0, VrSpeed = 0;
  bool MissedAppShown = false;
  bool FlightPathLog = false;  // keep LogPoints
  LegRec OutRec;               // the record written last, from which the first path record goes on
  RunMemory memory;
};

// One line of the flight log.
struct LogPoint {
  double PredTime = 0, DistFlown = 0, DistToGo = 0, Lat = 0, Lon = 0, TgtIas = 0, PredIas = 0, Alt = 0, Track = 0;
  Text<8> Ident;             // next waypoint
  bool destination = false;  // there is no next waypoint any more
};

constexpr int kHighestRate = 600;        // 10 ft/min; a learnt climb rate beyond it is a false one
constexpr double kDescentBegun = -9999;  // PreDescentRun; no plan is long enough to bring it back above 0

// Distances that decide whether a leg ends, whatever the real ones are: the first is smaller than the second.
constexpr double kHere = 999, kFar = 1000;

// A leg of a STAR or an approach. It is flown in the descent whatever its phase: a new leg has none until a run has
// passed it.
inline bool IsArrival(const LegRec& leg) {
  return leg.Kind & kStarBit || leg.Kind == kKindApproach;
}

struct RunState {
  List<LegRec> PredLegs;    // the plan that is flown; takes the predicted values
  List<LegRec> PseudoLegs;  // points of the flight without a fix
  List<int32_t> LegFuel;    // on board at each leg

  // Where the predicted aircraft is
  int LegIdx = 1;       // leg being flown
  double PredTime = 0;  // counts from the present moment
  int TimeStep = 1;     // of this pass
  double PosLat = 0, PosLon = 0, PosAlt = 0, PosTrack = 0;
  double PredIas = 0, TgtIas = 0, PredTas = 0;
  double StepDist = 0;       // flown in the last pass
  double DistFlown = 0;      // along the predicted path
  double PreDescentRun = 0;  // the same from where the run began, before the descent; negative from its beginning on

  // Limits
  double CruiseAlt = 0;
  double TimeLimit = 0;

  std::array<PhaseSpeeds, kDescentPhase + 1> Speeds;  // of climb, cruise and descent
  double RefSpd = 0;                                  // lift-off

  // The leg being flown
  double LegCourse = 0;                   // course to establish
  double PassFixDist = 0, DistToFix = 0;  // to its fix, at the beginning of the pass and now
  double TurnAnticipation = 0;            // distance before the fix at which the next leg begins
  int TurnLeg = 0;                        // for which the turn at its end has been looked up last
  double TurnAhead = 0;                   // that turn
  int JoinedLeg = 0;                      // for which the next two have been looked up last
  double JoinCourse = 0, JoinBack = 0;    // of the leg where it begins, and back along it from its fix
  double Detour = 0;                      // flown to the fix beyond the distance to it, as in a turn
  bool RadialJoined = false;              // the one that leads to the active leg's fix
  double LastTrackError = -5;             // the first pass counts as turning
  bool LongStepOk = false;

  // The vertical profile
  double AltTarget = 0, LastAltTarget = 0;  // of this pass, and as confirmed last
  double PrevAlt = 0, PeakAlt = 0;
  double PeakAltCand = 0;  // highest altitude at which the descent was held level
  bool DescentDue = false;
  double DescentSine = 0;  // of the descent path angle

  // The plan
  double PlanRemain = 0;         // from the aircraft to its end
  double TodDist = 0;            // from the aircraft to the top of descent, as estimated before the run
  double HalfTrip = 0;           // half the way from origin to destination; 0 = not both are known
  std::vector<double> RestDist;  // from each leg to the last one, along the plan
  std::vector<int> NextTarget;   // from each leg on the first one with an altitude to be met; last + 1 = none
  std::vector<int> NextLimit;    // the same, but also one above the way down to the target behind it
  std::vector<double> Ceiling;   // on each leg: the cruise altitude, or the lowest limit ahead that holds the climb
  std::vector<char> OffPath;     // for each leg: it has an upper limit that asks for no descent
  FlownWay Way;                  // past the turns
  int LastFix = 0;               // last leg with a position

  // Points that a run places once
  bool TodPassed = false, EtpPassed = false, AcpWritten = false, DecelShown = false;
  bool ClbLimShown = false, DesLimShown = false;
  double TodLat = -1, TodLon = 0, TodDistDone = 0;  // latitude -1 = none
  double TocLat = -1;      // of the top of climb; -1 = the aircraft will not climb from here, 0 = wanted
  bool ManualGap = false;  // the path is interrupted: behind a manual leg its points are not drawn

  bool AsNow = true;      // until now the run has flown as high and as fast as the aircraft flies at present
  double FuelRemain = 0;  // lb
  bool HoldFlown = false;

  int RecCount = 0;         // passes since the run began
  double LastLogTrack = 0;  // 0.1 deg; at the last path point

  std::vector<LogPoint> LogPoints;
  int PassedLeg = 0;  // last leg whose values are final
};
