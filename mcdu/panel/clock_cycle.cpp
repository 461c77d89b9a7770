#include "mcdu/panel/clock_cycle.h"

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/side.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/state.h"
#include "mcdu/predictions/state.h"
#include "platform/files.h"

namespace {

constexpr int kInterval = 1000;  // ms
constexpr char kSimIoFile[] = "c:\\simio.txt";

}  // namespace

ClockCycle::ClockCycle() {
  timer.Interval(kInterval);
  timer.Enable(true);
}

void ClockCycle::Seconds_Timer() {
  if (predictions.CalcIng == "1") return;
  const TimerOff off(timer);
  if (side.CurrentPage == "MONITOR") ShowPage("MONITOR");
  if (savedFlapIndex != lifecycle.FlapIndex) {
    SaveType();
    savedFlapIndex = lifecycle.FlapIndex;
  }
  int32_t clock = 0;
  fsReadTime(clock);
  const int hours = clock & 0xFF, minutes = clock >> 8 & 0xFF;
  panel.SimTime = hours * 3600 + minutes * 60 + SetData.ClockOffset;
}

bool SimIoExec() {
  platform::TextOut file;
  if (file.Open(kSimIoFile)) {
    for (size_t i = 1; i < SetData.SimIoSwitches.size(); ++i) file.Line(SetData.SimIoSwitches[i] ? "-1 " : " 0 ");
    if (file.Close()) return true;
  }
  WriteLog(std::string(kSimIoFile) + " cannot be written");
  return false;
}
