#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/setup/sim_plan_file.h"
#include "platform/files.h"
#include "platform/text.h"

namespace {

constexpr size_t npos = std::string_view::npos;

LegRec Waypoint(std::string_view ident, double lat, double lon) {
  LegRec leg = ClearedLeg();
  leg.Ident = ident;
  leg.Lat = OffEquator(lat, lon);
  leg.Lon = lon;
  return leg;
}

// Takes the text up to the mark off the front, and the mark with it. None: there is no such mark.
std::optional<std::string_view> TakeUpTo(std::string_view& text, char mark) {
  const size_t at = text.find(mark);
  if (at == npos) return std::nullopt;
  const std::string_view taken = text.substr(0, at);
  text.remove_prefix(at + 1);
  return taken;
}

// Takes the letter of the hemisphere off the front.
int TakeSign(std::string_view& angle) {
  angle = Trim(angle);
  const bool negative = angle.starts_with('S') || angle.starts_with('W');
  if (negative || angle.starts_with('N') || angle.starts_with('E')) angle.remove_prefix(1);
  return negative ? -1 : 1;
}

// N47* 26.94'
std::optional<double> IniAngle(std::string_view text) {
  const int sign = TakeSign(text);
  const auto degrees = TakeUpTo(text, '*'), minutes = TakeUpTo(text, '\'');
  if (!degrees || !minutes) return std::nullopt;
  return sign * (Val(*degrees) + Val(*minutes) / 60);
}

// N47, the degree sign, then 26' 56.40". In UTF-8 another byte stands before the sign; it ends the number just as well.
std::optional<double> XmlAngle(std::string_view text) {
  constexpr char kDegreeSign = '\xB0';
  const int sign = TakeSign(text);
  const auto degrees = TakeUpTo(text, kDegreeSign), minutes = TakeUpTo(text, '\''), seconds = TakeUpTo(text, '"');
  if (!degrees || !minutes || !seconds) return std::nullopt;
  return sign * (Val(*degrees) + Val(*minutes) / 60 + Val(*seconds) / 3600);
}

using Lines = std::vector<std::string>;

struct IniWaypoint {
  LegRec leg;
  bool isAirport = false;
};

// "region, ident, , ident, kind, latitude, longitude, altitude", or in the old form "ident, kind, latitude, ...".
std::optional<IniWaypoint> ParseIniWaypoint(std::string_view fields) {
  constexpr int kFieldsOfNewForm = 8;
  const bool old = FieldCount(fields, ',') < kFieldsOfNewForm;
  const auto field = [&](int fromIdent) { return ExtractComma(fields, (old ? 1 : 4) + fromIdent); };
  std::string ident(Trim(field(0)));
  if (old && ident.starts_with("AA") && Contains(field(1), "+LOCWAY")) ident.erase(0, 2);
  const auto lat = IniAngle(field(2)), lon = IniAngle(field(3));
  if (!lat || !lon) return std::nullopt;
  return IniWaypoint{Waypoint(ident, *lat, *lon), Trim(field(1)) == "A"};
}

// The form has no mark at its end. A whole plan ends at the destination that its head names, or else at an airport.
std::optional<SimPlan> ParseIniPlan(const Lines& lines) {
  SimPlan read;
  std::string destination;
  IniWaypoint last;
  for (const std::string& line : lines) {
    const std::string upper = platform::Upper(line);
    std::string_view value = upper;
    const std::string_view key = TakeUpTo(value, '=').value_or(upper);
    if (Contains(key, "CRUISING_ALTITUDE")) read.CruiseAlt = Whole<int32_t>(Val(ExtractComma(value, 1)));
    if (Contains(key, "DESTINATION_ID")) destination = Trim(ExtractComma(value, 1));
    if (!Contains(key, "WAYPOINT.")) continue;
    const std::optional<IniWaypoint> waypoint = ParseIniWaypoint(value);
    if (!waypoint) return std::nullopt;
    last = *waypoint;
    read.Waypoints.push_back(last.leg);
  }
  const bool whole = destination.empty() ? last.isAirport : last.leg.Ident == destination;
  if (!whole) return std::nullopt;
  return read;
}

// The first element holds all others, so a file that is cut off lacks its end tag.
bool IsWholeXml(const Lines& lines) {
  std::string text;
  for (const std::string& line : lines) text += platform::Lower(line) + " ";
  std::string_view rest = text;
  while (TakeUpTo(rest, '<')) {
    if (rest.starts_with("!--")) {
      rest.remove_prefix(std::min(rest.find("-->"), rest.size()));
    } else if (!rest.starts_with('?') && !rest.starts_with('!')) {
      const std::string endTag = "</" + std::string(rest.substr(0, rest.find_first_of(" \t>")));
      return Contains(rest, endTag + ">") || Contains(rest, endTag + " >");
    }
  }
  return false;
}

// The text begins with the element's name.
std::optional<LegRec> XmlWaypoint(std::string_view ident, std::string_view position) {
  if (!TakeUpTo(position, '>')) return std::nullopt;
  const auto lat = XmlAngle(ExtractComma(position, 1)), lon = XmlAngle(ExtractComma(position, 2));
  if (!lat || !lon) return std::nullopt;
  return Waypoint(ident, *lat, *lon);
}

// A scanner of lines: it takes what a parser would refuse for a bare "&" in a title or a wrong encoding. A waypoint
// without a position is left out, but no other one may take the place of an airport.
std::optional<SimPlan> ParseXmlPlan(const Lines& lines) {
  constexpr std::string_view kNaming = "ATCWaypoint id=";
  SimPlan read;
  std::string ident;
  bool unplaced = false;  // the waypoint named last
  for (const std::string& line : lines) {
    const size_t naming = line.find(kNaming), position = platform::Lower(line).find("worldposition");
    if (naming != npos) {
      const bool crowded = naming != line.rfind(kNaming) || position < naming;
      if (crowded || (unplaced && read.Waypoints.empty())) return std::nullopt;
      std::string_view rest = std::string_view(line).substr(naming);
      ident = TakeUpTo(rest, '"') ? TakeUpTo(rest, '"').value_or("") : "";
      unplaced = true;
    }
    if (position == npos) continue;
    if (const auto waypoint = XmlWaypoint(ident, std::string_view(line).substr(position))) {
      read.Waypoints.push_back(*waypoint);
      unplaced = false;
    }
  }
  if (unplaced || !IsWholeXml(lines)) return std::nullopt;
  return read;
}

}  // namespace

std::optional<SimPlan> ReadSimPlan(const std::string& path) {
  platform::TextIn file;
  if (!file.Open(path)) return std::nullopt;
  Lines lines;
  for (std::string line; file.Line(line);) lines.push_back(line);
  const bool xml = std::ranges::any_of(lines, [](const std::string& line) { return Contains(line, "<?xml"); });
  std::optional<SimPlan> read = xml ? ParseXmlPlan(lines) : ParseIniPlan(lines);
  const auto sound = [](const LegRec& leg) { return !leg.Ident.Blank() && IsOnGlobe(leg.Lat, leg.Lon); };
  if (!read || read->Waypoints.size() < 2 || !std::ranges::all_of(read->Waypoints, sound)) return std::nullopt;
  return read;
}
