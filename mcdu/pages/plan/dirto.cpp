// DIR TO: the waypoint to fly to, how to get there, and the waypoints of the plan to choose from.
#include "mcdu/pages/plan/dirto.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/editing/direct_to.h"
#include "mcdu/flightplan/leg_list.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

std::string NoRadial() {
  return std::string("&bl` ]") + screen.DegreeMark;
}

std::string RadialIn(const std::string& text) {
  return "[tr4]" + text;
}

std::string RadialOut(const std::string& text) {
  return "[tr5]" + text;
}

std::string WithoutTarget() {
  return "[tl1]&bl `    ][tr1]&bl----  --- [tr3]ABEAM PTS [tr2]&blDIRECT TO " + RadialIn(NoRadial()) +
         RadialOut(NoRadial());
}

// The radial chosen, or else the one on which the aircraft stands.
std::string Radials(const LegRec& target) {
  if (target.Course >= 0) return RadialIn("|sm&bl" + Degrees(PresentRadial(target)) + "}") + RadialOut(NoRadial());
  const std::string radial = "&bl" + Degrees(Norm360(std::abs(target.Course)));
  return Contains(target.Name.Full(), kRadialIn) ? RadialIn(radial) + RadialOut(NoRadial())
                                                 : RadialOut(radial) + RadialIn(NoRadial());
}

std::string WithTarget(const LegRec& target, bool nothingBypassed) {
  const double distance = GCDistance(aircraft.AcLat, aircraft.AcLon, target.Lat, target.Lon);
  const double time = aircraft.AcGroundSpeed != 0 ? distance / aircraft.AcGroundSpeed * 3600 : 0;  // s
  std::string text = "[tl1]&ye" + Plain(target.Ident);
  text += nothingBypassed || IsMovedAbeam(target) ? "[tr3]ABEAM PTS " : "[tr3]&blABEAM PTS}";
  text +=
      "[tr2]&yeDIRECT TO [tr1]|sm&ye" + HoursMinutes(aircraft.SimTime + time) + "  " + Format(distance, "000") + " ";
  text += "[sr6]DIR TO [tl6]&am{ERASE[tr6]&amINSERT*[sl6] DIR TO";
  return text + Radials(target);
}

// The waypoints ahead. While a direct-to waits, those that it bypasses can still be chosen: they come from the plan as
// it was. Moved abeam they are in the plan itself.
void ListWaypoints() {
  screen.PlanLegs.Clear();
  const bool asBefore = plan.DirectToWaits && !IsMovedAbeam(plan.DirToLeg);
  const List<LegRec>& legs = asBefore ? plan.SavedLegs : plan.FlightLegs;
  const int active = asBefore ? plan.SavedSetData.ActiveLeg : SetData.ActiveLeg;
  for (int i = std::max(active, 1); i <= legs.Last(); ++i) {
    const std::string_view ident = legs[i].Ident.Full();
    if (IsDiscontinuity(legs[i]) || (!asBefore && (Contains(ident, kArcMark) || Contains(ident, "(INT")))) continue;
    screen.PlanLegs.Add(EntryOf(legs, i));
  }
  for (LegRec& leg : screen.PlanLegs)
    if (Contains(leg.Ident.Full(), "(INTC")) leg.Ident = "INTCPT";
}

// The row of a hold leads to its fix, which is the leg before it.
bool IsTarget(const LegRec& entry) {
  const int behind = entry.Code & kLegHold ? entry.Extra + 1 : entry.Extra;
  return entry.Ident == plan.DirToLeg.Ident && behind == plan.DirToLeg.Extra;
}

std::string Row(int entry) {
  if (!screen.PlanLegs.Has(entry)) return " ";
  const LegRec& leg = screen.PlanLegs[entry];
  return (IsTarget(leg) ? "&bl " : "&bl{") + PlainText(DirToRowText(leg));
}

}  // namespace

std::string DirToRowText(const LegRec& leg) {
  const std::string ident(leg.Ident.Full());
  return IsMovedAbeam(leg) && !Contains(ident, "(") ? "AB" + ident : ident;
}

int DirToEntryOn(int line) {
  return line - 1 + side.LegsScroll;
}

double PresentRadial(const LegRec& target) {
  const double radial = GCCourse(target.Lat, target.Lon, aircraft.AcLat, aircraft.AcLon);
  return Norm360(RoundAway(radial + GetMagVar(target.Lat, target.Lon)));
}

void BuildDirTo() {
  side.LegsScroll = std::max<int16_t>(side.LegsScroll, 0);
  const LegRec& target = plan.DirToLeg;
  // The list of the last build: the plan may meanwhile begin with the target.
  const bool isFirst = screen.PlanLegs.Has(1) && IsTarget(screen.PlanLegs[1]);

  std::string& text = screen.PageText;
  text =
      "[clr][tit]DIR TO[pag] [sl1]WAYPOINT[sr1]UTC  DIST [sl2]F-PLN WPTS"
      "[sr3]WITH      [sr4]RADIAL IN[sr5]RADIAL OUT";
  text += target.Ident.First() == 0 ? WithoutTarget() : WithTarget(target, isFirst);
  ListWaypoints();
  for (int line = 2; line <= 5; ++line) text += Tag("tl", line) + Row(DirToEntryOn(line));
  text += "[udt]&wh^$";
}
