// Where the aircraft is and where it shall be put: POS, SET SIM POSITION, SELECT RUNWAY and SET NEW LOCATION.
#include "mcdu/setup/position.h"

#include <algorithm>
#include <string>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/flightplan/runway_ends.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/screen.h"

namespace {

// Walks through the whole airport index, whose element 0 holds the count and whose other elements
// are places in navdata.Navaids. With an empty index the result is record 0.
const NavaidRec& NearestAirport() {
  const GeoPosition here(aircraft.AcLat, aircraft.AcLon);
  double least = 20000;  // NM; farther than any place
  int nearest = 0;
  for (int i = 1; i <= navdata.AirportIndex[0]; ++i) {
    const NavaidRec& airport = navdata.Navaids[navdata.AirportIndex[i]];
    const double distance = GeoPosition(airport.Lat, airport.Lon).DistanceTo(here);
    // Of two airports at the same distance, the one earlier in the index stays.
    if (distance >= least) continue;
    least = distance;
    nearest = navdata.AirportIndex[i];
  }
  return navdata.Navaids[nearest];
}

// Entry boxes until it is chosen.
std::string Chosen(std::string_view name) {
  // A value that starts with kBox goes out unchanged; other text passes through PlainText.
  return name.starts_with(kBox) ? std::string(name) : PlainText(std::string(name));
}

}  // namespace

void BuildPos() {
  const NavaidRec& airport = NearestAirport();
  // Each build of POS overwrites the shared target with the nearest airport, so a target chosen
  // before is lost. SET SIM POSITION and SELECT RUNWAY read the same record. Altitude and heading
  // are not touched here.
  LegRec& target = placement.QsetTarget;
  target.Lat = airport.Lat;
  target.Lon = airport.Lon;
  target.Ident = airport.Ident.Full();
  target.Name = airport.Name.Full();

  std::string& text = screen.PageText;
  text = "[clr][tit]POS[sr1]LAST POS[tr1]" + LatTextPlain(aircraft.AcLat) + " " + LonTextPlain(aircraft.AcLon);
  text += "[sl2]REF AIRPORT[sl5]GMT[tl5]" + HoursMinutes(aircraft.SimTime);
  text += "[tl2]" + Plain(target.Ident) + "[tc2]" + Plain(target.Name);
  text += "[sl3]LATITUDE[sr3]LONGITUDE[tl3]" + LatTextPlain(target.Lat) + "[tr3]" + LonTextPlain(target.Lon);
  text += "[tr5]&blSET POS>";
}

void BuildSetPos() {
  constexpr double kHighestRunwayChoice = 500;  // ft above the ground
  // The present height of the aircraft decides which fields appear, not the altitude of the
  // target.
  const double height = aircraft.AcRadarAlt;
  const LegRec& target = placement.QsetTarget;
  std::string& text = screen.PageText;
  text = "[clr][tit]SET SIM POSITION";
  text += height < kAirportsOnlyHeight ? "[sl1]AIRPORT[sl2]LATITUDE[sr2]LONGITUDE_3_"
                                       : "[sl1]AIRPORT/WAYPOINT[sl2]LATITUDE[sr2]LONGITUDE";
  text +=
      height > kHighestRunwayChoice ? "[sl4]ALTITUDE[sr4]HEADING_3_" : "[sl3]RUNWAY[sr3]GATE[sl4]ALTITUDE[sr4]HEADING";
  text += "[tl1]&bl" + Chosen(target.Ident.Full());
  text += "[tl2]&bl" + LatTextPlain(target.Lat) + "[tr2]&bl" + LonTextPlain(target.Lon);
  if (height < kHighestRunwayChoice) text += "[tl3]&bl" + Chosen(pages.SetPosRunway) + "[tr3]" + pages.SetPosGate;
  // The heading is brought into the circle before it is formatted with three digits and a decimal.
  text += "[tl4]&bl" + AltText(target.AltCstr) + "[tr4]&bl" + Format(Norm360(target.Heading), "000.0");
  text += "[tl6]<POS[tr6]EXECUTE>";
}

void BuildSetPosRunway() {
  constexpr int kLines = 6;
  // The runways are those of the target's ident, so the target must be set before this page is
  // built.
  const std::vector<RunwayEnd> ends = RunwayEnds(placement.QsetTarget.Ident.Trim());
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_SELECT RUNWAY";
  // Two columns of six lines give room for twelve ends; further ones are not shown.
  for (int place = 1; place <= std::min<int>(2 * kLines, static_cast<int>(ends.size())); ++place) {
    // Places count from 1, the vector from 0.
    const RunwayEnd& end = ends[static_cast<size_t>(place - 1)];
    const std::string size = Format(end.Length, "0") + "x" + Format(end.Width, "0");
    if (place <= kLines) {
      text += Tag("sl", place) + "_3_" + size + Tag("tl", place) + "< " + Plain(Text<5>(end.Designator));
    } else {
      text += Tag("sr", place - kLines) + size + "_3_" + Tag("tr", place - kLines) + PlainText(end.Designator) + " >";
    }
  }
  text += "[pag]1/1";
}

void BuildSetPositionQuestion() {
  screen.PageText = "[clr][tit]_5_SET NEW LOCATION[pag] [tl1]<YES[tr1]NO>";
}
