/*
 * Reads "userdata.txt" line by line and adds what it finds to the navigation data in memory.
 * LoadUserData tells a waypoint from a runway by the number of fields, has Angle turn both
 * coordinates into signed degrees and hands them to AddWaypoint or AddRunway. A line without a
 * readable position is logged and the next one is read. Waypoints give way to idents already in
 * SupNavaids, which is why the database has to be there first.
 */
#include "mcdu/lifecycle/user_waypoints.h"

#include <algorithm>
#include <optional>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/navdata.h"
#include "platform/files.h"
#include "platform/text.h"

namespace {

// Hemisphere, degrees, then minutes with tenths (N47275 or, with a blank, N47 27.5), minutes and seconds (N472730) or
// seconds with a decimal (N472730.5). Nothing for a text of another length.
std::optional<double> Angle(const std::string& entry, size_t degreeDigits, char negative) {
  const std::string text = NoSpace(entry);
  const size_t rest = 1 + degreeDigits;
  // A shorter text would make the subtraction below wrap round and the substrings start behind the
  // end.
  if (text.size() < rest) return {};
  const auto number = [&](size_t from, size_t length) { return Val(std::string_view(text).substr(from, length)); };
  double degrees = number(1, degreeDigits);
  // The number of characters after the degrees selects the form. Three are minutes in tenths:
  // "275" is 27.5 minutes, so 275 / 600 = 0.458 degrees.
  switch (text.size() - rest) {
    case 3:
      degrees += number(rest, 3) / 600;
      break;
    case 4:
    case 6:
      // The substring for the seconds stops at the end of the text, so asking for four characters
      // serves both "30" and "30.5".
      degrees += number(rest, 2) / 60 + number(rest + 2, 4) / 3600;
      break;
    default:
      return {};
  }
  return text.front() == negative ? -degrees : degrees;
}

// "9/27" is held as "09 /27 ".
std::string Designators(const std::string& entry) {
  const std::string text = NoSpace(entry);
  const size_t slash = text.find('/');
  if (slash == std::string::npos) return text;
  // Brings each end to exactly three characters, so that "9", "27" and "27L" take the same room
  // and the slash is always the fourth character.
  const auto end = [](std::string designator) {
    if (designator.size() == 1) designator.insert(0, "0");
    designator.resize(3, ' ');
    return designator;
  };
  return end(text.substr(0, slash)) + "/" + end(text.substr(slash + 1));
}

void AddWaypoint(const std::string& ident, double lat, double lon) {
  NavaidRec waypoint;
  waypoint.Ident = ident;
  waypoint.Name = ident;
  waypoint.Lat = lat;
  waypoint.Lon = lon;
  // Compares the ident as the record holds it. A long one is cut there, so two names that differ
  // only behind the cut count as the same, and the first stays.
  const auto same = [&waypoint](const NavaidRec& other) { return other.Ident == waypoint.Ident; };
  if (std::none_of(navdata.SupNavaids.begin(), navdata.SupNavaids.end(), same)) navdata.SupNavaids.Add(waypoint);
}

void AddRunway(const std::string& line, double lat, double lon) {
  const auto number = [&line](int field) {
    std::string text = ExtractColon(line, field);
    // Blanks go out even between digits: "8 200.0" is read as 8200.
    std::erase(text, ' ');
    return Val(text);
  };
  RunwayRec runway;
  runway.Lat = lat;
  runway.Lon = lon;
  runway.Airport = NoSpace(ExtractColon(line, 1));
  Assign(runway.Elevation, number(5));
  // The magnetic variation at the runway's position is taken off the course in the file, and the
  // result is brought back into the circle.
  runway.Course = Norm360(number(6) - GetMagVar(lat, lon));
  Assign(runway.Length, number(7));
  Assign(runway.Width, number(8));
  runway.Name = Designators(ExtractColon(line, 2));
  navdata.Runways.Add(runway);

  // Each runway line also adds its airport to Navaids, with the position and elevation of the
  // runway, without a search for an earlier entry.
  NavaidRec airport;
  airport.Ident = runway.Airport.Full();
  airport.Lat = lat;
  airport.Lon = lon;
  airport.Elevation = runway.Elevation;
  navdata.Navaids.Add(airport);
}

}  // namespace

void LoadUserData() {
  const std::string path = navdata.NavDir + "userdata.txt";
  platform::TextIn file;
  if (!FileExists(path) || !file.Open(path)) return;
  for (std::string line; file.Line(line);) {
    // Done before anything else, so that idents and the letters S and W are recognised in either
    // case.
    line = platform::Upper(line);
    // A semicolon anywhere drops the whole line, not just the part behind it.
    if (line.empty() || line.find(';') != std::string::npos) continue;
    const bool waypoint = ExtractColon(line, 3) == ExtractColon(line, 4);  // a line of three fields
    // A waypoint has its position after the ident, a runway after airport and designators.
    const int first = waypoint ? 2 : 3;
    const std::optional<double> lat = Angle(ExtractColon(line, first), 2, 'S');
    const std::optional<double> lon = Angle(ExtractColon(line, first + 1), 3, 'W');
    if (!lat || !lon) {
      WriteLog("userdata.txt: no position in " + line);
    } else if (waypoint) {
      AddWaypoint(ExtractColon(line, 1), *lat, *lon);
    } else {
      AddRunway(line, *lat, *lon);
    }
  }
}
