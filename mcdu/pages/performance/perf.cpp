// PERF: the frame of its six pages, and CLB, CRZ and DES.
#include "mcdu/pages/performance/perf.h"

#include <array>
#include <string>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/weights.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/predictions/predicted_fuel.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

void CompleteHeights() {
  constexpr int kLowest = 400;  // ft
  // A height below 400 ft counts as not entered. The defaults are stored in CduData itself, so
  // they outlast this page.
  if (CduData.ThrRedAlt < kLowest) CduData.ThrRedAlt = kUsualHeight;
  if (CduData.AccAlt < kLowest) CduData.AccAlt = settings.DefAccAlt;
  if (CduData.AccAlt1Eng < kLowest) CduData.AccAlt1Eng = kUsualHeight;
}

bool PreviousOffered(PerfPage page) {
  // Phases are compared by their order. Once the approach phase has begun, its page offers no way
  // back.
  if (page == PerfPage::approach) return flight.FlightPhase < kApproachPhase;
  // The way back from go-around closes only when go-around thrust is set in the descent phase or
  // later.
  if (page == PerfPage::goAround) return !GoAroundThrust() || flight.FlightPhase < kDescentPhase;
  return page != PerfPage::takeOff;
}

std::string Prompts(PerfPage page) {
  // Go-around is the last page, so it has no next one.
  const std::string next = page == PerfPage::goAround ? "" : "[sr6]NEXT [tr6]PHASE>";
  if (!ApproachOffered(page)) return (PreviousOffered(page) ? "[sl6] PREV[tl6]<PHASE" : "") + next;
  if (side.ApprConfirmPending) return "[sl6]&am CONFIRM[tl6]&am*APPR PHASE" + next;
  return "[sl6]&lb ACTIVATE[tl6]&lb{APPR PHASE" + next;
}

std::string SpeedAndMach(int speed, float mach) {
  const std::string digits = Format(mach, "0.00");
  // Keeps the last three characters to drop the zero before the point: 280 and 0.78 become
  // "280/.78".
  return NumText(speed) + "/" + digits.substr(digits.size() - 3);
}

// Lines 1 to 3 on the left. A star marks economy speeds that an entry has put out of use.
std::string ModeAndEconomy(const std::string& mode, const std::string& speeds, bool starred) {
  const std::string text = "[sl1]ACT MODE[tl1]&lg" + mode + "[sl2] CI[sl3] ECON";
  // Without a cost index there are no economy speeds, so dashes stand there even if speeds are
  // stored.
  if (CduData.CostIndex <= 0) return text + "[tl2]&am" + Boxes(3) + "[tl3] ---/---";
  // The record holds the cost index plus one, so 36 shows as 35.
  return text + "[tl2]&bl" + Format(CduData.CostIndex - 1, "0") + "[tl3]&gr|sm" + (starred ? "*" : " ") + speeds;
}

std::string SelectedSpeed(const std::string& entry) {
  // No entry leaves the open bracket for the pilot to fill.
  return "[tl4]&bl" + (entry.empty() ? "*`  ]" : PlainText(entry));
}

std::string EnteredMode(const std::string& entry) {
  return entry.empty() ? "MANAGED" : "SPD " + PlainText(entry);
}

// Fuel at the destination and the flying time to it.
std::string Destination(const std::string& codes, const std::string& withoutFuel) {
  // The codes are markup put before both the fuel and the time, so that they look alike.
  const std::string text = "[sr1]DEST EFOB[si1]TIME[tr1]" + codes;
  // Without a prediction the caller's text stands in for the fuel, and the time is left out.
  if (!FuelPredicted()) return text + withoutFuel;
  const List<LegRec>& legs = plan.FlightLegs;
  // Eta counts in tens of seconds, hence the factor.
  return text + WeightText(FuelAtDestination()) + "[ti1]" + codes + HoursMinutes(legs[legs.Last()].Eta * 10.0);
}

std::string ClimbMode() {
  constexpr double kAirborne = 80;  // ft
  const bool entered = !entries.ClbSpeedEntry.empty();
  if (aircraft.AcRadarAlt < kAirborne) return entered ? "SPD " : "MANAGED";
  // Once airborne, either an entered climb speed or a speed not managed by the aircraft makes the
  // mode SELECTED.
  return entered || !aircraft.SpdManaged ? "SELECTED" : "MANAGED";
}

std::string Climb() {
  const bool limited = aircraft.AcAlt < SetData.SpdLimAlt;
  // Below the speed limit altitude the limit itself is shown in place of the economy speed and
  // Mach.
  const std::string speeds = limited ? NumText(SetData.SpdLimSpeed) : SpeedAndMach(CduData.ClbSpeed, CduData.ClbMach);
  const std::string preselected = CduData.PreselSpeed != 0 ? SignedText(CduData.PreselSpeed) : "";
  return ModeAndEconomy(ClimbMode(), speeds, limited && !entries.ClbSpeedEntry.empty()) + "[sl4] SPD CLB" +
         SelectedSpeed(AboveAcceleration(SetData.OrigElevation) ? preselected : entries.ClbSpeedEntry) +
         Destination("&gr", "--.-");
}

std::string CruiseMode() {
  constexpr double kLeastKnots = 100;  // below it the panel shows a Mach number
  const std::string& entry = entries.CrzSpeedEntry;
  // Before and after cruise only the entry decides; the autopilot panel matters just in the cruise
  // phase itself.
  if (flight.FlightPhase != kCruisePhase) return EnteredMode(entry);
  // A speed selected on the panel goes before the entry, which is looked at only while speed is
  // managed.
  if (!aircraft.SpdManaged) {
    const double speed = aircraft.McpModeValues[kMcpSpeed], mach = aircraft.McpModeValues[kMcpMach];
    return speed < kLeastKnots ? "MACH ." + NumText(mach) : "SPD" + SignedText(speed);
  }
  if (entry.empty()) return "ECON";
  // An entry below 1 can only be a Mach number: ".78" gives MACH, "280" gives SPD.
  return (Val(entry) < 1 ? "MACH " : "SPD ") + PlainText(entry);
}

std::string Cruise() {
  const std::string& entry = entries.CrzSpeedEntry;
  // Any entry stars the economy speeds. Once cruise is over, the entry line is left out.
  return ModeAndEconomy(CruiseMode(), SpeedAndMach(CduData.CrzSpeed, CduData.CrzMach), !entry.empty()) +
         "[sr4]CABIN RATE[sl4] SPD/MACH" + (flight.FlightPhase <= kCruisePhase ? SelectedSpeed(entry) : "") +
         Destination("|sm", "");
}

std::string Descent() {
  // Tested before the entry, so a speed selected during the descent hides an entered one in the
  // mode line.
  const bool selected = flight.FlightPhase == kDescentPhase && !aircraft.SpdManaged;
  const std::string mode = selected ? "SELECTED" : EnteredMode(entries.DesSpeedEntry);
  return ModeAndEconomy(mode, SpeedAndMach(CduData.DesSpeed, CduData.DesMach), false) + "[sl4] SPD DES" +
         SelectedSpeed(entries.DesSpeedEntry) + Destination("|sm", "");
}

// Each function returns only its page's own lines; BuildPerf adds the title in front and the
// prompts behind.
struct PhasePage {
  const char* title;
  std::string (*lines)();
};
// The order must follow PerfPage from takeOff to goAround, as BuildPerf finds the row by the
// page's number less one.
constexpr std::array<PhasePage, 6> kPhasePages{{{"TAKE OFF", PerfTakeOff},
                                                {"CLB", Climb},
                                                {"CRZ", Cruise},
                                                {"DES", Descent},
                                                {"APPR", PerfApproach},
                                                {"GO AROUND", PerfGoAround}}};

}  // namespace

void BuildPerf() {
  // Runs before the lines are built, so that they find all three heights filled in.
  CompleteHeights();
  const PerfPage page = ShownPerfPage();
  // The table ends at go-around; for a page beyond it the old screen text stays untouched.
  if (page > PerfPage::goAround) return;
  const PhasePage& phase = kPhasePages[static_cast<size_t>(page) - 1];
  const std::string colour = PhaseActive(page) ? "&gr" : "&wh";
  screen.PageText = "[cls][tit]" + colour + phase.title + "[pag] " + phase.lines() + Prompts(page);
}
