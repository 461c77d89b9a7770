/*
 * Composes the fields of one row from an entry of screen.PlanLegs. LegsRows::Row sorts out the
 * marks and gaps first, since they carry no leg data, and then wraps the leg in an Entry, which
 * settles colours and states once and formats track, altitude, speed and time from them. Holds
 * branch off to HoldRow. Pending changes and missing predictions turn values into dashes or
 * blanks. The LegsRows object carries state from row to row, so a page needs a fresh one.
 */
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <string>
#include <string_view>

#include "mcdu/common/geometry.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/leg_list.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/speeds.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/plan/legs.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int kFrom = 1, kTo = 2;  // entries of the list

// Of the entries of a hold the one that stands for the pattern; the others bear the ident of its fix, whatever that is.
bool IsPattern(const LegRec& leg) {
  // "HOLD R" passes the first test. A fix whose own ident began with "HOLD " would pass it too,
  // which is why the fix of the hold is excluded.
  return leg.Ident.Full().starts_with("HOLD ") && leg.Ident.Trim() != flight.HoldData.Fix.Trim();
}

// The predictions list these points by the altitude or speed that belongs to them.
bool IsLimit(const LegRec& leg) {
  return Contains(leg.Ident, "(LIM)") || Contains(leg.Ident, "(DECEL)");
}

std::string Elevation(double feet) {
  return SignedText(Whole(feet / 10) * 10);
}

LegsRow Separator(const char* left, const char* right) {
  LegsRow row;
  row.left = left;
  row.right = right;
  return row;
}

LegsRow GapRow() {
  return Separator("&wh---F-PLN DISCONTINUITY", "--");
}

LegsRow AirportRow(const Text<4>& icao, const std::string& elevation) {
  LegsRow row;
  row.left = "&lb" + icao.Str();
  row.centre = "|sm----";
  row.inner = "|sm---/";
  row.right = "&lb" + elevation;
  return row;
}

// An empty result means that the ident is no mark and the entry is a real leg.
std::optional<LegsRow> MarkRow(const Text<8>& ident) {
  if (ident == kEndOfPlan) return Separator("----- END OF F-PLN", "-----");
  if (ident == kNoAlternate) return Separator("----- NO ALTN F-PLN", "-----");
  if (ident == kEndOfAlternate) return Separator("-- END OF ALTN F-PLN", " ---");
  if (ident == kAlternateGap) return GapRow();
  // The alternate plan starts where the main one ends, so the destination serves as its first
  // airport.
  if (ident == kAlternateStart) return AirportRow(SetData.DestIcao, Elevation(SetData.DestElevation));
  if (ident != kAlternate) return {};
  const int airport = AlternateAirport();
  // Index 0 means that the airport was not found; its elevation then stays blank.
  return AirportRow(SetData.AltnIcao, airport != 0 ? Elevation(navdata.Navaids[airport].Elevation) : " ");
}

// The airway of the leg, or how the aircraft flies to it.
std::string Path(const LegRec& leg) {
  constexpr double kTrueNorth = 73, kTrueSouth = -60;  // deg; beyond them courses are true
  if (Contains(leg.Name, kAirwayMark) || Contains(leg.Name, kProcedureMark)) {
    // The marks are three characters long, and a semicolon ends the name: "/awUL612;ov" gives
    // "UL612".
    const std::string_view name = leg.Name.Full().substr(3, 8);
    return "&wh " + PlainText(std::string(TrimEnd(name.substr(0, name.find(';')))));
  }
  std::string text = " &wh";
  if (leg.Code & kLegCourse) {
    const double opposite = Contains(leg.Name.Full(), kRadialOut) ? 0 : 180;  // InbdCourse is that radial itself
    // InbdCourse is in tenths of a degree: 900 with a variation of -2 makes 88, and the half turn
    // makes it "R268".
    text += "R" + NumText(Norm360(RoundEven(leg.InbdCourse / 10.0 + leg.MagVar) + opposite)) + screen.DegreeMark;
  } else if (leg.Code & kLegHeading) {
    // Course is in whole degrees, unlike InbdCourse: 92.4 with a variation of -2 gives 90.
    text = "_3_" + SignedText(Norm360(RoundEven(leg.Course + leg.MagVar))) + screen.DegreeMark + " HDG";
  }
  if (leg.Lat > kTrueNorth || leg.Lat < kTrueSouth) text += " TRUE";
  return text;
}

// Feet are shown in whole tens.
std::string Feet(double altitude) {
  // Constraints are stored as negative numbers, so the sign goes first and the rounding is towards
  // zero: -5008 gives "5000".
  return NumText(std::floor(std::abs(altitude) / 10) * 10);
}

std::string PredictedAltitude(const LegRec& leg) {
  // For a leg with kLegAboveToo the altitude expected there is shown in place of the constraint.
  const double altitude = leg.Code & kLegAboveToo ? leg.Alt : leg.AltCstr;
  // Not 0 when the constraint will be missed; it is then the altitude reached instead, so 2410
  // gives "FL241" and 480 gives "4800".
  const int missed = std::abs(leg.PredAlt);  // 10 ft
  if (std::abs(altitude) > std::abs(SetData.TransAlt))
    return "FL" + NumText(RoundEven(missed != 0 ? missed / 10.0 : std::abs(altitude) / 100));
  // Small negative values are altitudes below sea level and not constraints: -12 gives "M10".
  if (altitude > -50 && altitude < 0) return "M" + Feet(altitude);
  if (leg.AltCstr == 0) return "---";
  return missed != 0 ? NumText(missed * 10) : Feet(altitude);
}

}  // namespace

bool PredictionsShown() {
  // A weight of -1 means that none has been entered. The secondary plan keeps its predictions
  // after the flight is over.
  return CduData.ZeroFuelWeight != -1 && (!predictions.FlightOver || plan.SecondaryShown);
}

std::string LegTime(int eta) {
  // A negative time lies in the past and is a clock time even on the ground. An eta of 540 is 5400
  // s: "1130" in flight at 10:00, "0130" on the ground.
  const bool clock = !aircraft.OnGround || eta < 0;
  return HoursMinutes((clock ? aircraft.SimTime : 0) + 10.0 * eta);
}

struct LegsRows::Entry {
  // The member initialisers below have run before this body, so pending is already known when the
  // colour is chosen. The leg is held by reference: screen.PlanLegs must not change while an Entry
  // lives.
  Entry(int line, int number) : leg(screen.PlanLegs[number]), line(line), number(number) {
    missed = leg.Kind >= kKindMissedApproach;
    alternate = Contains(leg.Name, kAlternateMark);
    const LegRec& to = screen.PlanLegs[kTo];
    // Extra falls by one from leg to leg, so a difference of up to 1 takes in the hold behind its
    // fix. The same ident two legs further on is another passage and keeps the normal colour.
    const bool next = number != kFrom && leg.Ident == to.Ident && to.Extra - leg.Extra <= 1;  // with a hold at it
    // The order matters: missed approach and alternate keep their colour even while a change is
    // pending.
    colour = missed || alternate ? "&lb" : pending ? "&ye" : next ? "&wh" : "&lg";
    valueColour = alternate ? "&wh" : colour;
  }

  std::string Left() const {
    const bool ownCourse = (leg.Code & kLegCourse) && !(leg.Code & kLegDme);
    return (ownCourse ? "&lb" : colour) + LegsRowText(leg);
  }
  bool FlownTo() const { return number == kTo && !plan.SecondaryShown; }
  std::string Track() const;
  std::string Altitude() const;
  std::string Speed() const;
  std::string Time() const;

  const LegRec& leg;
  int line, number;
  bool pending = ifexec();
  bool predicted = PredictionsShown();
  bool missed = false, alternate = false;
  std::string colour, valueColour;
};

std::string LegsRows::Entry::Track() const {
  if (!predicted || alternate) return " ";
  // The leg being flown shows the present bearing instead of the planned track, and nothing while
  // a change is pending.
  if (FlownTo()) return pending ? " " : colour + "BRG" + Degrees(flight.ActiveBearing);
  if (leg.InbdCourse == 0) return " ";  // not worked out, or nothing to measure from
  // CourseBack looks back from the waypoint, so half a turn gives the direction of flight: 270
  // becomes "TRK090".
  return colour + "TRK" + Degrees(Norm360(CourseBack(leg) + 180));
}

std::string LegsRows::Entry::Altitude() const {
  // Negative means a constraint. With either "above" flag the row gets no star.
  const bool constraint = leg.AltCstr < 0 && !(leg.Code & (kLegAboveToo | kLegAbove));
  // A star in one colour when the constraint will be missed, in another when it will be met.
  std::string text = !constraint ? valueColour : leg.PredAlt != 0 ? "&am*" : "&ma*";
  if (leg.Code & kLegAboveToo) text += "|sm";
  if (pending || alternate) return text + "-----";
  // Without predictions a constraint is still known and shown; the rest is dashes.
  if (!predicted || SetData.CruiseAlt == 0) return text + (leg.AltCstr < 0 ? Feet(leg.AltCstr) : "-----");
  // Constraints and the FROM row keep the normal size. Predicted values and the limit points get
  // the small one.
  if (HasConstraint(leg) ? IsLimit(leg) : number != kFrom) text += "|sm";
  return text + PredictedAltitude(leg);
}

std::string LegsRows::Entry::Speed() const {
  if (missed) return "|sm&wh---/";
  // A negative speed is a constraint, unless the ident reads as a number.
  const bool constraint = leg.Speed < 0 && Val(leg.Ident.Trim()) == 0;
  std::string text = "|in" + (constraint ? "&ma" : valueColour);
  if (!constraint || IsLimit(leg)) text += "|sm";
  if (pending || !predicted || alternate) return text + "---/";
  const int speed = std::abs(leg.Speed);
  // Speed 0 is unknown: the codes go out without any text behind them.
  if (speed == 0) return text;
  if (IsMach(speed)) return text + Format(speed / 1000.0, ".00") + "/";
  // A constraint is hidden by screen line, a predicted speed by list entry, so the two differ once
  // the page is scrolled. Mach numbers have returned above and are not hidden.
  const bool hidden = leg.Speed < 0 ? line == 1 : number == kFrom;
  return text + (hidden ? "   " : NumText(speed) + "/");
}

std::string LegsRows::Entry::Time() const {
  const std::string size = number == kFrom ? "" : "|sm";
  if (pending) return size + "----";
  if (!predicted) return "|sm----";
  // The missed approach gets no times.
  return size + (missed ? "&wh----" : valueColour + LegTime(leg.Eta));
}

std::string LegsRows::Distance(const Entry& entry) {
  constexpr size_t kColumn = 15;  // with the colour code; the blanks keep the column beside the altitudes
  const LegRec& leg = entry.leg;
  if (!(CduData.ZeroFuelWeight > 1) || !HasPosition(leg)) return " ";
  const bool next = entry.FlownTo();
  // The leg being flown is measured from the aircraft, the others by their planned length.
  const double distance = next ? GCDistance(aircraft.AcLat, aircraft.AcLon, leg.Lat, leg.Lon) : leg.LegDist;
  std::string text = (entry.pending ? "&ye" : next ? "&wh" : "&gr") + Format(distance, "0");
  if (!unitShown) text += " NM";
  unitShown = true;
  // Pads and never cuts: "&gr48 NM" has 8 characters and gets 7 blanks, while a longer text keeps
  // its length.
  text.resize(std::max(text.size(), kColumn), ' ');
  return text;
}

LegsRow LegsRows::HoldRow(const Entry& entry) {
  const HoldRec& hold = flight.HoldData;
  const bool flown = ShownHoldIsFlown();
  LegsRow row;
  row.left = entry.Left();
  // Counted before the pattern returns, so that the fix below a pattern on the screen is at least
  // the second hold row.
  ++holdRows;
  if (IsPattern(entry.leg)) {
    row.smallCentre = "&whHOLD";
    const int speed = HoldSpeed(entry.leg, hold);
    row.centre = flown ? "|sm&wh SPD " : "&gr SPD ";
    row.centre += IsMach(speed) ? Format(speed / 1000.0, ".00") : Format(speed, "000");
    row.inner = "|in";
    // While the hold is flown, its pattern row also offers to leave it, or to resume it once the
    // exit has been chosen.
    if (!flown) return row;
    row.smallRight = flight.HoldExit != 0 ? "&amRESUME " : "&amIMM  ";
    row.right = flight.HoldExit != 0 ? "&amHOLD*" : "&amEXIT*";
    return row;
  }
  row.smallLeft = "&gr C" + Degrees(hold.InboundCourse);
  if (flown && holdRows == 1) return row;  // the fix above the pattern, which the aircraft has passed
  row.smallCentre = flown ? " " : entry.Track();
  if (flown) row.smallRight = Distance(entry);
  row.right = entry.Altitude();
  row.inner = entry.Speed();
  return row;
}

LegsRow LegsRows::Row(int line, int number) {
  constexpr double kRolling = 80;  // kt; below it the flight has not begun
  const LegRec& leg = screen.PlanLegs[number];
  // Marks and gaps have to leave before an Entry is made of them, as its values would mean nothing
  // there.
  if (const auto mark = MarkRow(leg.Ident)) return *mark;
  if (IsDiscontinuity(leg)) return plan.FlightLegs.Empty() ? LegsRow() : GapRow();

  const Entry entry(line, number);
  // Stands before the branch for holds, so that a hold in the missed approach counts too.
  if (entry.missed) MissedAppShown = true;
  if (leg.Code & kLegHold) return HoldRow(entry);
  LegsRow row;
  row.left = entry.Left();
  // A leg ended by hand has no fix; it shows the heading selected on the panel, and its other
  // fields stay blank.
  if (leg.Ident == "(MANUAL)") {
    row.smallLeft = "_3_" + SignedText(aircraft.McpModeValues[kMcpHeading]) + screen.DegreeMark;
    return row;
  }
  row.smallLeft = Path(leg);
  // The FROM row carries the column headings in its small line in place of track and distance.
  row.smallCentre = number != kFrom ? entry.Track() : aircraft.AcIAS < kRolling ? "TIME" : " UTC";
  row.smallRight = number != kFrom ? Distance(entry) : "SPD/ALT ";
  row.centre = entry.Time();
  row.inner = entry.Speed();
  row.right = entry.Altitude();
  return row;
}
