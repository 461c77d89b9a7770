// How a holding pattern is steered: its entry and one circuit.
#pragma once

#include "mcdu/predictions/run/run_state.h"
#include "mcdu/state/records.h"

// Steers the predicted aircraft of a run, which stands on the fix with StepDist and PredTas of the holding speed.
// Inside the hold its track is a magnetic heading.
class HoldFlight {
 public:
  HoldFlight(RunState& flown, const HoldRec& pattern, const LegRec& fix, double bank, double magVar);

  // Turns the aircraft for one step, or puts it back on the fix; the caller moves it. After the circuit Done is true.
  void Steer();
  bool Done() const { return done; }

 private:
  enum class Stage { parallel, teardrop, turnOutbound, outbound, turnInbound, inbound };
  enum class Entry { begin, outbound, turnBack, toFix };  // of a parallel or teardrop entry

  void TurnCircuit(double aim, Stage next);
  void FlyEntry();
  void TurnEntry();
  void BeginStraight(double distanceFactor, double timeFactor);
  void ReturnToFix();

  RunState& flown;
  const HoldRec& pattern;
  const double fixLat, fixLon;
  const double inbound;   // course to the fix
  const double side;      // 1 right turns, -1 left turns
  const double turnStep;  // degrees in one step
  const double magVar;
  Stage stage = Stage::turnOutbound;
  Entry entry = Entry::begin;
  double segTime = 0, segLimit = 0;  // s; flown straight, and when the straight part ends
  double turnTarget = 0;             // heading that an entry turn aims at; 0 = none
  bool done = false;
};
