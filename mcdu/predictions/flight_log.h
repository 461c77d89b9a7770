// The flight log "CduLog.Txt": what a run starts from, a line for every point of the path, and how long it took.
#pragma once

#include "mcdu/predictions/run/run_state.h"
#include "platform/files.h"

// Written anew by every run while settings.FlightPathLog is on. A log that cannot be written hinders nothing.
class FlightLog {
 public:
  void Begin();
  void Add(const LogPoint& point);
  void End(double seconds);

 private:
  platform::TextOut file_;
  bool open_ = false;
};
