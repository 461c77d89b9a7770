// What this folder remembers from one prediction run to the next.
#pragma once

#include "mcdu/predictions/run/run_state.h"

struct RunsState {
  bool PredBusy = false;    // a run is under way
  double PredTimeBase = 0;  // s; time of day that LegRec.Eta counts from
  float IsaTemp = 0;        // deg C at the altitude of the last AirData call, without deviation
  RunMemory Memory;         // as the last run left it
};
extern RunsState runs;
