// LEGS: the plan is edited beside its rows.
#include "mcdu/pages/plan/legs.h"

#include <algorithm>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/direct_to.h"
#include "mcdu/editing/entry.h"
#include "mcdu/editing/holds.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/leg_list.h"
#include "mcdu/flightplan/leg_text.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/lateral/sequencing.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/keys/modification.h"
#include "mcdu/labels/markup.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kLowestNumberIdent = 100;  // an ident that reads as a higher number is no waypoint to revise

LegRec& Leg(int row) {
  return plan.FlightLegs[row];
}

// The first row of the plan that fits; 0: none. Legs that have been flown come last, since the page shows them no more.
int FindRow(const std::function<bool(const LegRec&)>& fits) {
  const int last = plan.FlightLegs.Last(), active = std::clamp<int>(SetData.ActiveLeg, 1, std::max(last, 1));
  for (int row = active; row <= last; ++row)
    if (fits(Leg(row))) return row;
  for (int row = 1; row < active; ++row)
    if (fits(Leg(row))) return row;
  return 0;
}

bool Reads(const LegRec& leg, const std::string& text) {
  return FromPlainText(LegsRowText(leg)) == text;
}

// Of the entries of the list only those of the way ahead can be edited: not the waypoint passed last, the missed
// approach and the way to the alternate, whose fixes may come again in the plan.
bool IsAhead(int line) {
  const int shown = EntryOn(line);
  int end = 1;
  while (end <= screen.PlanLegs.Last() && screen.PlanLegs[end].Ident != kEndOfPlan) ++end;
  return shown > 1 && shown < end - plan.MissedLegs.Last();
}

// The row of the plan that a line shows; 0: nothing that can be edited. Several may read alike, so the line's place in
// the list counts too.
int RowOnLine(int line, const std::string& text) {
  if (!IsAhead(line) || text.empty()) return 0;
  const auto reads = [&](int row) { return Reads(Leg(row), text); };
  const int row = RowOfEntry(plan.FlightLegs, screen.PlanLegs[EntryOn(line)], reads);
  const int fix = Leg(row).Code & kLegHold ? RowOfFix(row) : row;
  return fix < SetData.ActiveLeg ? row : fix;  // until the fix is passed, its hold has what is entered there
}

// The waypoint passed last has its revisions too: the nearest that reads so behind the aircraft.
int RowToRevise(int line, const std::string& text) {
  if (EntryOn(line) != 1) return RowOnLine(line, text);
  int row = SetData.ActiveLeg - 1;
  while (row > 0 && !Reads(Leg(row), text)) --row;
  return std::max(row, 0);
}

void Select(int row) {
  SetData.SelectedLeg = static_cast<int16_t>(row);
}

void ToggleOverfly(int line, const std::string& text) {
  const int row = RowOnLine(line, text);
  if (row == 0 || IsDiscontinuity(Leg(row))) return Refuse();
  Select(row);
  LegRec& leg = Leg(row);
  std::string name = leg.Name.Str();
  // What a procedure overflies bears no mark, so the key does not go by the bit.
  if (const size_t mark = name.find(kOverflyMark); mark != std::string::npos) {
    name.replace(mark, kOverflyMark.size(), "   ");
    leg.Code &= ~kLegOverfly;
  } else {
    name.resize(std::min(name.size(), PackedSize<decltype(leg.Name)> - kOverflyMark.size()));
    name += kOverflyMark;
    leg.Code |= kLegOverfly;
  }
  leg.Name = name;
  side.ScratchText.clear();
  predictions.PredictionsDue = true;
  ShowIfStillOnDisplay("LEGS");
}

// A hold has a line for its pattern and lines for its fix, which read like that of the leg before it.
int RowToDelete(int line, const std::string& text) {
  const auto isHold = [](const LegRec& leg) { return leg.Code & kLegHold; };
  return IsAhead(line) && isHold(screen.PlanLegs[EntryOn(line)]) ? FindRow(isHold) : RowOnLine(line, text);
}

void Delete(int line, const std::string& text) {
  const int row = RowToDelete(line, text);
  Select(row);
  if (row == 0) return Refuse();
  if (Leg(row).Code & kLegHold) {
    if (!plan.SecondaryShown) {
      flight.HoldData.Active = false;
      flight.HoldData.Armed = 0;
    }
    RemoveHoldGap(row);
  }
  SetData.RouteModified = true;
  screen.LastScratchKey = kKeyClr;
  WptInput("CLR");
  RemoveEmptyRouteExtra(-1);
  CleanUpRouteExtra();
  UpdateGuidance();
  ShowIfStillOnDisplay("LEGS");
}

void Insert(int line, const std::string& text) {
  const Text<8>& entry = screen.PlanLegs[EntryOn(line)].Ident;
  // Beside the marks at the end of the plan it goes where the route is still open.
  const bool atEnd = entry == kEndOfPlan || entry == kNoAlternate;
  const auto isOpen = [](const LegRec& leg) { return IsDiscontinuity(leg) && !IsHoldGap(leg); };
  const int row = atEnd ? FindRow(isOpen) : RowOnLine(line, text);
  if (row == 0) return Refuse();
  ModifyByEntry(row);
  ShowIfStillOnDisplay("LEGS");
}

// Legs that end at an altitude, pseudo-waypoints and gaps can't be revised, nor can a plan that begins with one.
bool CanRevise(const std::string& text) {
  const LegRec& start = Leg(0);
  const std::string ident = start.Ident.Str();
  const bool startIsNumber = !ident.empty() && NumText(Val(ident)) == ident;
  return !text.starts_with("(") && !Contains(text, "DISCON") && Val(text) <= kLowestNumberIdent &&
         start.Code != kLegAltitude && !startIsNumber;
}

// No row behind the plan has revisions but that of the destination, where the way to the alternate begins.
bool IsOfPlan(int line, const std::string& text) {
  const bool atDestination = screen.PlanLegs[EntryOn(line)].Ident == kAlternateStart;
  return EntryOn(line) == 1 || atDestination || RowToRevise(line, text) != 0;
}

std::string RevisionPage(int key, const std::string& text) {
  const std::string_view origin = SetData.OrigIcao.Full(), destination = SetData.DestIcao.Full();
  if (key == L1 && origin == destination) return "LRORIG";
  if (Contains(text, destination)) return "LRDEST";
  if (Contains(text, origin)) return "LRORIG";
  return SetData.SelectedLeg != 0 ? "LRWPT" : "LRPPOS";
}

void Revise(int key, const std::string& text) {
  Select(0);
  if (!CanRevise(text) || !IsOfPlan(key, text)) {
    Refuse();
    return;
  }
  Select(RowToRevise(key, text));
  if (screen.SecondSide) {
    WriteLog("lat rev: " + text + " orig:" + std::string(SetData.OrigIcao.Full()) +
             ": dest:" + std::string(SetData.DestIcao.Full()) + ":");
  }
  side.ProcScroll = 0;
  ShowPage(RevisionPage(key, text));
}

// There is one pattern, which is that of the plan being flown.
void ShowHold(const std::string& text) {
  if (plan.SecondaryShown || (Contains(text, "HOLD AT") && !TakeMissedApproachHold())) return Refuse();
  ShowPage("HOLD");
}

void LeftKey(int key) {
  const std::string text = ShownText(&ScreenFields::tl, key), entry = side.ScratchText;
  if (entry == "CLR") {
    Delete(key, text);
  } else if (Contains(text, "HOLD ") && RowOnLine(key, text) == 0) {
    ShowHold(text);
  } else if (entry == "OVFY") {
    ToggleOverfly(key, text);
  } else if (entry.empty()) {
    Revise(key, text);
  } else {
    Insert(key, text);
  }
}

// "250/12000", ".78/FL120": speed and altitude. An empty field leaves the leg as it is. CLR takes both away, but where
// the leg ends at an altitude only the speed.
void Constrain(LegRec& leg, const std::string& entry) {
  const std::string speedField = ExtractSlash(entry, 1);
  const std::string altitudeField = entry.substr(std::min(speedField.size() + 1, entry.size()));
  const bool cleared = speedField == "CLR";
  const auto constraint = ReadConstraint(speedField, altitudeField);
  const bool endsThere = leg.Code & kLegAltitude;
  const bool allowed = cleared ? !endsThere || leg.Speed < 0 : constraint && constraint->Fits(leg);
  if (!allowed) return Refuse();
  predictions.PredictionsDue = true;
  if (!cleared) return constraint->PutOn(leg);
  leg.Speed = 0;
  if (!endsThere) leg.AltCstr = 0;
}

void RightKey(int line) {
  constexpr int16_t kStayInHold = 0, kLeaveAtOnce = 2;
  const std::string prompt = ShownText(&ScreenFields::tr, line), text = ShownText(&ScreenFields::tl, line);
  if (Contains(prompt, "HOLD*") || Contains(prompt, "EXIT*")) {
    flight.HoldExit = Contains(prompt, "HOLD*") ? kStayInHold : kLeaveAtOnce;
    return;
  }
  const std::string entry = TakeEntry();
  const int row = entry.empty() ? RowToRevise(line, text) : RowOnLine(line, text);
  const bool gap = IsDiscontinuity(Leg(row));
  Select(row);
  if (!entry.empty()) {
    row == 0 || gap ? Refuse() : Constrain(Leg(row), entry);
  } else if (gap) {
    return;
  } else if (Val(text) > kLowestNumberIdent) {
    Refuse();
  } else if (row != 0) {
    SetData.RouteModified = true;
    ShowPage("VREV");
  }
}

void DirectToEntry(const std::string& entry) {
  Modify([&] {
    const auto held = std::exchange(flight.HoldData.Active, false);  // or the new leg would go behind the hold
    Select(SetData.ActiveLeg);
    WptInput(entry);
    const bool accepted = side.ScratchText.empty() || !plan.FoundNavs.Empty();
    accepted ? StartFromAircraft("T-P") : void(flight.HoldData.Active = held);
    return accepted;
  });
  if (plan.FoundNavs.Last() != 1) return;  // the pilot chooses among several on another page
  SetDirectLeg(Leg(SetData.SelectedLeg));
  side.DirToMode = false;
  keyLEGS_Click();
  FollowPlan();
}

// The leg that a direct-to beside the row leads to; 0: none. Beside a gap it is the leg before the gap. The last leg
// and a fix with a hold are for the DIR TO page.
int DirectToRow(int line) {
  const int row = RowOnLine(line, ShownText(&ScreenFields::tl, line));
  if (row == 0) return 0;
  if (IsDiscontinuity(Leg(row))) return row - 1;
  return row < plan.FlightLegs.Last() && !(Leg(row + 1).Code & kLegHold) ? row : 0;
}

void FlyDirectTo(int row) {
  exec(Exec::begin);
  Select(row);
  RemoveEmptyRouteExtra(-1);  // the selected leg moves along
  SetData.RouteModified = true;
  SetData.ActiveLeg = SetData.SelectedLeg;
  SetDirectLeg(Leg(SetData.ActiveLeg));
  side.DirToMode = false;
  side.LegsScroll = 0;
  predictions.PredictionsDue = true;
  FollowPlan();
}

void DirectToKey(int key) {
  const std::string entry = side.ScratchText;
  if (key > L6 || (!entry.empty() && key != L1)) return;
  if (!entry.empty()) return DirectToEntry(entry);
  const int row = DirectToRow(key);
  if (row == 0) return;
  FlyDirectTo(row);
  flight.HoldData.Active = false;
  StartFromAircraft("T-P");
  ShowIfStillOnDisplay("LEGS");
}

}  // namespace

bool LegsKeys(int key) {
  if (key == L6 && ifexec()) {
    EraseModification();
  } else if (side.DirToMode) {
    DirectToKey(key);
  } else if (key >= L1 && key < L6) {
    LeftKey(key);
  } else if (key == L6) {
    Select(0);
    ShowPage("LRDEST");
  } else if (key >= R1 && key < R6) {
    RightKey(LineOf(key));
  } else if (key == R6) {
    exec(Exec::confirm);
    if (!side.ShowSecondary) keyLEGS_Click();
  }
  return true;
}
