/*
 * Does the unit's periodic work on a timer. A pass brings the magnetic variations, the VOR 1
 * frequency, the alignment messages and the scratchpad up to date, marks predictions as due, reads
 * the simulator's data and ends with the macros. StartDataCycle creates the object, whose
 * constructor starts the timer, and StopDataCycle destroys it. The steps share global state such
 * as the plan, the aircraft and the type record.
 */
#include "mcdu/guidance/cycle/data_cycle.h"

#include <memory>
#include <string>

#include "mcdu/common/magvar.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/timer_off.h"
#include "mcdu/common/times.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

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
  if (session.Exiting || predictions.CalcIng) return;  // the next tick looks again
  // Lives until Run has returned, so that it covers the whole pass.
  const TimerOff off(timer);
  timer.Interval(cockpit.SlowPoll ? kServingInterval : kInterval);
  Run();
}

void DataCycle::Run() {
  KeepVariations();
  KeepDataLock();
  if (Older(screen.MsgCheckTime, kMessageInterval)) WatchAlignment();
  RestoreScratchpad();
  // During publishing the request is left standing here, for a later pass to take up.
  if (predictions.RecalcRequest != 0 && !predictions.PredPublishing) predictions.PredictionsDue = true;
  ElanProc();
  polling.ReadData();
  if (aircraft.LinkActive && !aircraft.OnGround) WithOwnPlan([this] { SupplyCostIndex(); });
  MacroCommand(0);
}

void DataCycle::KeepVariations() {
  constexpr float kNone = 0.001f;             // deg; 0 means that nobody has looked yet
  GetMagVar(aircraft.AcLat, aircraft.AcLon);  // here the grid learns
  for (LegRec& leg : plan.FlightLegs) {
    leg.MagVar = GetMagVar(leg.Lat, leg.Lon);
    // A true variation of 0 is stored as 0.001, or it would look like one not yet fetched.
    if (leg.MagVar == 0) leg.MagVar = kNone;
  }
}

// VOR 1 always has a frequency, which a simulator that has just been found must learn.
void DataCycle::KeepDataLock() {
  constexpr double kDefault = 0x1240;  // 112.40 MHz
  // The link counts as found only in the pass in which it has come up, so this must be worked out
  // before linkWasActive is overwritten.
  const bool none = radios.Vor1FreqBcd == 0, found = aircraft.LinkActive && !linkWasActive;
  linkWasActive = aircraft.LinkActive;
  if (none) radios.Vor1FreqBcd = kDefault;
  if (none || found) WriteOffsetI(offset::kVor1Frequency, radios.Vor1FreqBcd);
}

void DataCycle::WatchAlignment() {
  screen.MsgCheckTime = Now();
  // On the ground, unaligned and without a link, neither branch applies and the messages stay as
  // they are.
  if (flight.IrsAligned || !aircraft.OnGround) {
    Withdraw(kAlignIrs);
    Withdraw(kPositionInvalid);
  } else if (aircraft.LinkActive) {
    Stand(AirportSet(SetData.OrigIcao) || AirportSet(SetData.DestIcao) ? kAlignIrs : kPositionInvalid);
  }
}

void DataCycle::SupplyCostIndex() {
  if (CduData.CostIndex != 0) return;
  screen.LateAnswer = "USING COST INDEX 000";
  // As this is no longer 0, the next pass returns at once and does not repeat the message.
  CduData.CostIndex = 1;  // index 0: the record holds one more
  KeepTypeRecord();
}
