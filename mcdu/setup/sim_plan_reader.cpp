#include <algorithm>
#include <string_view>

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
  leg.Lat = lat;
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

// "region, ident, , ident, kind, latitude, longitude, altitude", or in the old form "ident, kind, latitude, ...".
std::optional<LegRec> IniWaypoint(std::string_view fields) {
  constexpr int kFieldsOfNewForm = 8;
  const bool old = std::ranges::count(fields, ',') + 1 < kFieldsOfNewForm;
  std::string ident(Trim(ExtractComma(fields, old ? 1 : 4)));
  if (old && ident.starts_with("AA") && Contains(ExtractComma(fields, 2), "+LOCWAY")) ident.erase(0, 2);
  const auto lat = IniAngle(ExtractComma(fields, old ? 3 : 6)), lon = IniAngle(ExtractComma(fields, old ? 4 : 7));
  if (!lat || !lon) return std::nullopt;
  return Waypoint(ident, *lat, *lon);
}

// false: it is a waypoint's line, and cannot be read.
bool ParseIniPlan(const std::string& line, SimPlan& read) {
  const std::string upper = platform::Upper(line);
  std::string_view value = upper;
  const std::string_view key = TakeUpTo(value, '=').value_or(upper);
  if (Contains(key, "CRUISING_ALTITUDE")) read.CruiseAlt = Whole<int32_t>(Val(ExtractComma(value, 1)));
  if (!Contains(key, "WAYPOINT.")) return true;
  const std::optional<LegRec> waypoint = IniWaypoint(value);
  if (waypoint) read.Waypoints.push_back(*waypoint);
  return waypoint.has_value();
}

// A scanner of lines: it takes what a parser would refuse for a bare "&" in a title or a wrong encoding. ident is the
// one that the lines before have named.
void ParseXmlPlan(const std::string& line, std::string& ident, SimPlan& read) {
  if (std::string_view rest = line; Contains(line, "ATCWaypoint id=") && TakeUpTo(rest, '"')) {
    if (const auto id = TakeUpTo(rest, '"')) ident = *id;
  }
  const size_t element = platform::Lower(line).find("worldposition");
  if (element == npos) return;
  std::string_view position = std::string_view(line).substr(element);
  if (!TakeUpTo(position, '>')) return;
  const auto lat = XmlAngle(ExtractComma(position, 1)), lon = XmlAngle(ExtractComma(position, 2));
  if (lat && lon) read.Waypoints.push_back(Waypoint(ident, *lat, *lon));
}

}  // namespace

std::optional<SimPlan> ReadSimPlan(const std::string& path) {
  platform::TextIn file;
  if (!file.Open(path)) return std::nullopt;
  SimPlan read;
  bool xml = false;
  std::string xmlIdent;
  for (std::string line; file.Line(line);) {
    xml = xml || Contains(line, "<?xml");
    if (xml) {
      ParseXmlPlan(line, xmlIdent, read);
    } else if (!ParseIniPlan(line, read)) {
      return std::nullopt;
    }
  }
  const auto sound = [](const LegRec& leg) { return !leg.Ident.Blank() && IsOnGlobe(leg.Lat, leg.Lon); };
  if (read.Waypoints.empty() || !std::ranges::all_of(read.Waypoints, sound)) return std::nullopt;
  return read;
}
