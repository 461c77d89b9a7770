// HOLD: course, turn and length of the pattern, and the ways out of it.
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/modification.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"

namespace {

constexpr int16_t kHoldChanged = 14;  // predictions.RecalcRequest
constexpr int16_t kLeaveAtFix = 1;    // flight.HoldExit

// Each of the three returns whether the pattern has changed.

bool EnterCourse(HoldRec& hold) {
  const double course = Val(TakeEntry());
  return course > 0 && course < 361 && Assign(hold.InboundCourse, course);
}

bool ToggleTurn(HoldRec& hold) {
  hold.Turn = hold.Turn == "R" ? "L" : "R";
  return true;
}

// "1.5" is minutes, "/4" miles.
bool EnterLength(HoldRec& hold) {
  constexpr double kShortestTime = 0.5, kLongestTime = 5;  // min
  constexpr double kShortestLeg = 1, kLongestLeg = 30;     // NM
  const std::string entry = TakeEntry();
  const size_t slash = entry.find('/');
  const double minutes = Val(entry), miles = slash == std::string::npos ? 0 : Val(entry.substr(slash + 1));
  const bool byTime = minutes > kShortestTime && minutes < kLongestTime;
  if (!byTime && !(miles > kShortestLeg && miles < kLongestLeg)) return false;
  hold.LegTime = byTime ? minutes : 0;
  hold.LegDistance = byTime ? 0 : miles;
  return true;
}

void ChangePattern(bool (*change)(HoldRec&)) {
  Modify([change] {
    if (!change(flight.HoldData)) return false;
    flight.HoldData.Entry = "";  // the guidance works it out again
    predictions.RecalcRequest = kHoldChanged;
    predictions.PredictionsDue = true;
    return true;
  });
  ShowPage("HOLD");
}

void LeaveWithoutHold() {
  UpdateGuidance();
  HoldRec& hold = flight.HoldData;
  hold.HoldKeyToggle = hold.Active = false;
  hold.Armed = 0;
  hold.Phase = 0;
  predictions.PredictionsDue = true;
  ShowAfresh("LEGS");
}

void EraseHold() {
  RemoveHolds(1);
  flight.HoldData.Entry = "";
  TakeEntry();
  LeaveWithoutHold();
}

// The hold becomes an ordinary leg, which is merged with its fix unless the aircraft is flying to it.
void ModifyHold() {
  for (int row = plan.FlightLegs.Last(); row >= 1; --row) {
    if (!(plan.FlightLegs[row].Code & kLegHold)) continue;
    RemoveHoldGap(row);
    plan.FlightLegs[row].Code = kLegFromDatabase;
  }
  LeaveWithoutHold();
}

void BackToLegs() {
  predictions.PredictionsDue = true;
  ShowPage("LEGS");
}

// The fix may be passed, or the other side change the plan, while the page still offers what it did: the key does what
// the pilot has read.
void LastLine(const std::string& prompt) {
  if (prompt == "{F-PLN") {
    BackToLegs();
  } else if (prompt == "{ERASE") {
    EraseHold();
  } else if (prompt == "INSERT*") {
    exec(Exec::confirm);
    BackToLegs();
  } else if (prompt == "EXIT*" && flight.HoldData.Active) {
    flight.HoldExit = kLeaveAtFix;
  } else if (prompt == "MODIFY*") {
    flight.HoldData.Armed != 0 ? ModifyHold() : ShowPage("LEGS");
  }
}

}  // namespace

bool HoldKeys(int key) {
  switch (key) {
    case L1:
      ChangePattern(EnterCourse);
      return true;
    case L2:
      ChangePattern(ToggleTurn);
      return true;
    case L3:
      ChangePattern(EnterLength);
      return true;
    case L6:
      LastLine(ShownText(&ScreenFields::tl, 6));
      return true;
    case R6:
      LastLine(ShownText(&ScreenFields::tr, 6));
      return true;
  }
  return false;
}
