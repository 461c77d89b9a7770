/*
 * Keeps the aircraft data fresh with a timer that works as a chain of single shots: a tick
 * switches it off, goes through one round of work and has it switched on again as the round is
 * left. Within a round, the legs' magnetic variation, the VOR 1 frequency and the alignment
 * message are seen to before new data is read. The one instance lives from the start function to
 * the stop function, and its rounds work on the shared guidance, plan and panel state.
 */
#include "mcdu/guidance/data_cycle.h"

#include <memory>
#include <string>

#include "mcdu/common/magvar.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/times.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/state.h"
#include "mcdu/predictions/state.h"

namespace {

constexpr int kFirstInterval = 500, kInterval = 100, kServingInterval = 250;  // ms
constexpr double kMessageInterval = 20;                                       // s
constexpr char kPositionInvalid[] = "&amA/C POS INVALID", kAlignIrs[] = "&amALIGN IRS";

std::unique_ptr<DataCycle> cycle;

bool AirportSet(const Text<4>& icao) {
  return icao.First() != 0 && icao.First() != kBox && icao.First() != ' ';
}

}  // namespace

void StartDataCycle() {
  cycle = std::make_unique<DataCycle>();
}

void StopDataCycle() {
  cycle.reset();
}

DataCycle::DataCycle() {
  timer.Interval(kFirstInterval);
  timer.Enable(true);
}

void DataCycle::Data_Timer() {
  // The timer is still on here, so leaving early costs one tick and does not break the chain.
  if (lifecycle.Exiting || predictions.CalcIng == "1") return;  // the next tick looks again
  timer.Enable(false);
  timer.Interval(guidance.SlowPoll ? kServingInterval : kInterval);
  // Whatever fails in a cycle, the next one must come.
  struct Restart {
    // A destructor also runs while an exception unwinds Run. With HaltCycles set the timer stays
    // off and the chain ends.
    ~Restart() {
      if (!lifecycle.HaltCycles) timer.Enable(true);
    }
    platform::Timer& timer;
  } restart{timer};
  Run();
}

void DataCycle::Run() {
  KeepVariations();
  KeepDataLock();
  if (Older(guidance.MsgCheckTime, kMessageInterval)) WatchAlignment();
  RestoreScratchpad();
  if (guidance.RecalcRequest != 0 && !predictions.PredPublishing) guidance.PredictionsDue = true;
  polling.ReadData();
  if (guidance.LinkActive && !guidance.OnGround) WithOwnPlan([this] { SupplyCostIndex(); });
  MacroCommand(0);
}

void DataCycle::KeepVariations() {
  constexpr float kNone = 0.001f;             // deg; 0 means that nobody has looked yet
  GetMagVar(guidance.AcLat, guidance.AcLon);  // here the grid learns
  for (LegRec& leg : flightplan.FlightLegs) {
    leg.MagVar = GetMagVar(leg.Lat, leg.Lon);
    if (leg.MagVar == 0) leg.MagVar = kNone;
  }
}

// VOR 1 always has a frequency, which a simulator that has just been found must learn.
void DataCycle::KeepDataLock() {
  constexpr double kDefault = 0x1240;  // 112.40 MHz
  // found holds for the single round in which the link comes up, because linkWasActive is brought
  // up to date right after it.
  const bool none = guidance.Vor1FreqBcd == 0, found = guidance.LinkActive && !linkWasActive;
  linkWasActive = guidance.LinkActive;
  if (none) guidance.Vor1FreqBcd = kDefault;
  if (none || found) WriteOffsetI(0x5494, guidance.Vor1FreqBcd);
}

void DataCycle::WatchAlignment() {
  guidance.MsgCheckTime = Now();
  std::string& message = panel.MessageText;
  if (!pages.IrsAligned && guidance.OnGround) {
    message = AirportSet(SetData.OrigIcao) || AirportSet(SetData.DestIcao) ? kAlignIrs : kPositionInvalid;
  } else if (message == kAlignIrs || message == kPositionInvalid) {
    message.clear();
  }
}

void DataCycle::SupplyCostIndex() {
  if (CduData.CostIndex != 0) return;
  side.ScratchText = "USING COST INDEX 000";
  CduData.CostIndex = 1;  // index 0: the record holds one more
  SaveType();
  LoadType();
}
