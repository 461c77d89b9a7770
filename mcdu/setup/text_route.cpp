/*
 * Reads and writes a route as lines of fields parted by colons. Reading turns each usable line
 * after the first into a leg, and gives up the whole file at a fix off the globe or an end within
 * a line. Writing takes the airports from SetData and the fixes from the plan, and builds the
 * whole text before it touches the file.
 */
#include "mcdu/setup/text_route.h"

#include <utility>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"

namespace {

// Empty beyond the last one, which ExtractColon would repeat.
std::string Field(const std::string& line, int n) {
  // Without this, field 4 of "I:ABC" would come back as "ABC" and be read as a longitude.
  return n > FieldCount(line, ':') ? "" : ExtractColon(line, n);
}

// A file from an editor may lack its last line end too, but its last line is then no shorter than the one before.
bool EndsWithinLine(const std::string& path, const std::string& lineBefore, const std::string& lastLine) {
  // After a line of 7 fields, a last line "I:DEF:47" has 3 and counts as cut off, provided no line
  // end follows it in the file. The file is read again only if the first two tests hold.
  return Contains(lastLine, ":") && FieldCount(lastLine, ':') < FieldCount(lineBefore, ':') &&
         ReadBytes(path).ends_with(lastLine);
}

std::string FixLine(const std::string& ident, double lat, double lon) {
  return "I:" + ident + ":" + Format(lat, "0.000000") + ":" + Format(lon, "0.000000") + ":0:0:0\r\n";
}

}  // namespace

std::optional<TextRouteFile> ReadTextRoute(const std::string& path) {
  platform::TextIn file;
  std::string line;
  if (!file.Open(path) || !file.Line(line)) return std::nullopt;
  TextRouteFile route;
  std::string lineBefore;
  for (std::string next; file.Line(next);) {
    // The first line, with the airports, is never parsed as a fix, but serves as the line before
    // the first one.
    lineBefore = std::exchange(line, next);
    LegRec leg = ClearedLeg();
    leg.Ident = Field(line, 2);
    if (leg.Ident.Blank() || leg.Ident.First() == 0) continue;
    leg.Type = Field(line, 1);
    leg.Lon = Val(Field(line, 4));
    // OffEquator needs the longitude too, so that is set first.
    leg.Lat = OffEquator(Val(Field(line, 3)), leg.Lon);
    if (!IsOnGlobe(leg.Lat, leg.Lon)) return std::nullopt;
    leg.MagVar = GetMagVar(leg.Lat, leg.Lon);
    leg.Code = kLegFromDatabase;
    // Stands before the position test, so a line that gives no fix can still set the altitude.
    if (const double altitude = Val(Field(line, 6)); altitude > 0) Assign(route.CruiseAlt, altitude);
    if (HasPosition(leg)) route.Fixes.push_back(leg);
  }
  if (route.Fixes.empty() || EndsWithinLine(path, lineBefore, line)) return std::nullopt;
  return route;
}

bool WriteTextRoute(const std::string& path) {
  const std::string origin = SetData.OrigIcao.Str(), destination = SetData.DestIcao.Str();
  std::string last = FixLine(origin, SetData.OrigLat, SetData.OrigLon);
  std::string text = origin + ":" + destination + ":400\r\n" + last;
  for (const LegRec& leg : plan.FlightLegs) {
    if (!HasPosition(leg)) continue;
    last = FixLine(leg.Ident.Str(), leg.Lat, leg.Lon);
    text += last;
  }
  const std::string end = FixLine(destination, SetData.DestLat, SetData.DestLon);
  // If the last leg already is the destination, with the same ident and the same six decimals, it
  // isn't written twice.
  return WriteBytes(path, end == last ? text : text + end);
}
