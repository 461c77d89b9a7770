// Between a prediction run and the rest of the program: its inputs are taken at one moment, and its results are applied
// only where nobody has changed the plan meanwhile.
#pragma once

#include "mcdu/predictions/run/run.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

class HandBack {
 public:
  // The inputs of a run over the plan in use. Completes the speeds and rates of the type record first.
  RunInputs Begin(const LegRec& lastRecord);

  void SharePassedLegs(const PredictionRun& run);  // gives the plan the values of fixes that the run has passed
  void Take(PredictionRun& run);                   // publishes what a finished run has found out
  void TakeEmptyPlan();                            // there was nothing to fly

  void Apply();  // the whole plan and the pseudo-waypoints; nothing when there was no run

 private:
  bool Unchanged(int leg) const;
  void ShareLeg(int leg, const LegRec& flown);

  List<LegRec> known_;           // the plan in use as the run knows it
  List<LegRec> flown_, points_;  // its legs and pseudo-waypoints as the run has predicted them
  int shared_ = 0;               // last leg that was shared
  bool hasLegs_ = false, hasPoints_ = false;
};
