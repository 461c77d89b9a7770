// What this folder remembers from one prediction run to the next.
#pragma once

#include "mcdu/predictions/run/run_state.h"

struct RunsState {
  bool PredBusy = false;    // a run is under way
  double PredTimeBase = 0;  // s; time of day that LegRec.Eta counts from
  RunMemory Memory;         // as the last run left it
};
extern RunsState runs;
