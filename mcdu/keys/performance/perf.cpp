// PERF: the way through its six pages, and the keys of CLB, CRZ and DES. No key draws the page; its next refresh does.
//
// Selected speeds and the flight phase exist only once. On the pages of the secondary plan their keys are refused, or
// they would change the flight under way.
#include "mcdu/keys/performance/perf.h"

#include <string>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/guidance/go_around.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/type_entry.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

void PredictAgain() {
  constexpr int16_t kSpeedsChanged = 8;
  predictions.RecalcRequest = kSpeedsChanged;
}

void Step(PerfPage page, int by) {
  ChoosePerfPage(static_cast<PerfPage>(static_cast<int>(page) + by));
}

// The first press asks, the second one acts.
bool ApproachKey(PerfPage page) {
  const bool again = page == PerfPage::goAround;
  if (side.ShowSecondary || (again && flight.ApprPlanLegs.Empty())) return false;
  if (!side.ApprConfirmPending) {
    side.ApprConfirmPending = true;
    return true;
  }
  if (again || page == PerfPage::cruise) side.ApprConfirmPending = false;
  ChoosePerfPage(PerfPage::approach);
  if (again) exec(Exec::confirm);  // ERASE must not bring the missed approach back
  again ? ReturnToApproach() : ActivateApproachPhase();
  KeepTypeRecord();
  return true;
}

bool PreviousKey(PerfPage page) {
  if (ApproachOffered(page)) return ApproachKey(page);
  const bool first = page == PerfPage::takeOff || (page == PerfPage::approach && flight.FlightPhase >= kApproachPhase);
  if (!first) Step(page, -1);
  return true;
}

bool EnterCostIndex() {
  if (side.ScratchText.empty()) return true;
  const double stored = ClrKey() ? 0 : Val(side.ScratchText) + 1;  // the record holds one more, 0 is none
  if (!EnterTypeValue(CduData.CostIndex, stored)) return false;
  PredictAgain();
  return true;
}

bool IsSpeed(double entry) {
  constexpr double kSlowest = 100, kFastest = 500;  // kt
  return entry > kSlowest && entry < kFastest;
}

bool IsCruiseMach(double entry) {
  constexpr double kSlowest = 0.40, kFastest = 0.86;
  return entry >= kSlowest && entry <= kFastest;
}

// L3 of CLB and DES returns to the managed speed, and so does CLR at L4. Any other entry that is no speed stays in the
// scratchpad. true: the selection has been set anew.
bool SelectSpeed(int key, std::string& selection) {
  const bool managed = key == L3 || ClrKey();
  if (!managed && !IsSpeed(Val(side.ScratchText))) return false;
  const std::string entry = TakeEntry();
  selection = managed ? "" : entry;
  return true;
}

bool ClimbKeys(int key) {
  constexpr double kHighestCostIndex = 100;
  if (key == L2) return Val(side.ScratchText) <= kHighestCostIndex && EnterCostIndex();
  if (key != L3 && key != L4) return true;
  if (side.ShowSecondary) return false;
  if (SelectSpeed(key, entries.ClbSpeedEntry)) {
    Assign(CduData.PreselSpeed, Val(entries.ClbSpeedEntry));
    KeepTypeRecord();
  }
  PredictAgain();
  return true;
}

bool CruiseKeys(int key) {
  if (key == L2) return EnterCostIndex();
  if (key != L4) return true;
  if (side.ShowSecondary) return false;
  if (side.ScratchText.empty() || IsCruiseMach(Val(side.ScratchText))) {
    entries.CrzSpeedEntry = TakeEntry();
  } else {
    SelectSpeed(key, entries.CrzSpeedEntry);
  }
  PredictAgain();
  return true;
}

bool DescentKeys(int key) {
  if (key == L2) return EnterCostIndex();
  if (key != L3 && key != L4) return true;
  if (side.ShowSecondary) return false;
  if (SelectSpeed(key, entries.DesSpeedEntry)) KeepTypeRecord();
  PredictAgain();
  return true;
}

}  // namespace

bool PerfKeys(int key) {
  const PerfPage page = ShownPerfPage();
  ChoosePerfPage(page);
  if (key == L6) return PreviousKey(page);
  if (key == R6) {
    if (page < PerfPage::goAround) Step(page, 1);
    return true;
  }
  switch (page) {
    case PerfPage::takeOff:
      return PerfTakeOffKeys(key);
    case PerfPage::climb:
      return ClimbKeys(key);
    case PerfPage::cruise:
      return CruiseKeys(key);
    case PerfPage::descent:
      return DescentKeys(key);
    case PerfPage::approach:
      return PerfApproachKeys(key);
    case PerfPage::goAround:
      return PerfGoAroundKeys(key);
  }
  return true;
}
