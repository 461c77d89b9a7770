// The program's main beat: ten times a second it reads the simulator and does everything that hangs on it.
#pragma once

#include "mcdu/guidance/cycle/polling.h"
#include "platform/loop.h"

class DataCycle {
 public:
  DataCycle();  // the first tick comes after half a second

 private:
  void Data_Timer();
  void Run();
  void KeepVariations();
  void KeepDataLock();
  void WatchAlignment();
  void SupplyCostIndex();

  Polling polling;
  bool linkWasActive = false;  // at the last tick
  platform::Timer timer{[this] { Data_Timer(); }};
};

void StartDataCycle();
void StopDataCycle();
