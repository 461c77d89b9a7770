/*
 * Turns the plan in use into plain text: a line that names the route, then a row of fixed columns
 * for each waypoint. Both are made from the global plan and SetData, which stay unchanged. The
 * route line grows in one pass that remembers the kind of leg last named, so that an airway or
 * arrival shared by several legs appears once.
 */
#include "mcdu/predictions/route_table.h"

#include <cmath>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/remove_str.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"

namespace {

constexpr char kLineEnd[] = "\r\n";
constexpr char kHeader[] = "ID             CRS   HDG   INBD   NM    SPD ALT   LAT    LON ";
constexpr int16_t kDepartureBits = 3, kFirstAirwayKind = 13;  // of LegRec.Kind

bool IsNamed(const LegRec& leg) {
  // Blanks and entry boxes do not count as a name. The cast keeps characters above 127 from
  // comparing as negative where char is signed.
  return static_cast<unsigned char>(leg.Ident.First()) > ' ';
}

std::string Angle(double value, const char* hemispheres, const char* pattern) {
  // Cuts off instead of rounding: -0.4614 gives W, 0 degrees and floor(46.14) = 46, so "W000.46".
  const double degrees = std::floor(std::abs(value));
  return hemispheres[value < 0] + FormatNum(degrees, pattern) + "." +
         FormatNum(std::floor((std::abs(value) - degrees) * 100), "00");
}

std::string LegLine(const LegRec& leg) {
  constexpr double kLowestFrequency = 90;  // MHz
  std::string line(leg.Ident.Full());
  line += leg.Freq > kLowestFrequency ? FormatNum(leg.Freq, "000.00") : "      ";
  line += " " + FormatNum(leg.Course, "000.0");
  line += " " + FormatNum(IsRadialInOrOut(leg) ? leg.Heading / 10 : leg.Heading, "000.0");  // in 0.1 deg
  line += " " + FormatNum(leg.InbdCourse / 10.0, "000.0");
  line += " " + FormatNum(leg.DistToGo, "   0.0");
  line += " " + FormatNum(leg.Speed, "  0");
  line += " " + FormatNum(leg.Alt, "    0");
  return line + " " + FormatLatLon(leg.Lat, leg.Lon);
}

// The procedure or airway of the leg, behind its marker "tr" or "aw" and without the overfly mark.
std::string WayOf(const LegRec& leg) {
  // From "/awUL9;ov" the second field is "awUL9;ov", and the cut at the semicolon leaves "awUL9".
  const std::string field = ExtractSlash(leg.Name.Trim(), 2);
  return std::string(TrimEnd(field.substr(0, field.find(';'))));
}

}  // namespace

void DumpPlan() {
  if (settings.DataDir.empty()) return;
  std::string text = BuildRouteString() + kLineEnd + kHeader + kLineEnd;
  // Idents that begin with '(' or '-' get no row, though BuildRouteString still names them in the
  // first line.
  for (const LegRec& leg : plan.FlightLegs) {
    if (IsDiscontinuity(leg)) {
      text.append("[DISCONTINUITY]").append(kLineEnd);
    } else if (IsNamed(leg) && leg.Ident.First() != '(' && leg.Ident.First() != '-') {
      text += LegLine(leg) + kLineEnd;
    }
  }
  WriteBytes(settings.DataDir + "plan.bin", text, platform::Lasts::thisRun);
}

std::string BuildRouteString() {
  const std::string origin(SetData.OrigIcao.Full());
  std::string route;
  int16_t lastKind = 0;
  for (const LegRec& leg : plan.FlightLegs) {
    if (!IsNamed(leg)) continue;
    const std::string fix = leg.Ident.Str() + " ";
    if (leg.Kind & kDepartureBits) {
      // Starts the route afresh at each departure leg, so only the last one stays: ABC, then DEF,
      // end as "EGLL SID1A.DEF ".
      route = RemoveStr(RemoveStr(origin + " " + WayOf(leg) + "." + fix, "/tr", ""), "tr", "");
      lastKind = kSidBit;
    }
    if (leg.Kind == 0) route += fix;
    // Legs of the same kind in a row belong to one airway, and only the first of them adds its
    // name and fix.
    if (leg.Kind >= kFirstAirwayKind && leg.Kind < kKindApproach && leg.Kind != lastKind) {
      if (route.empty()) route = origin + " DCT " + fix;
      if (Contains(leg.Name, "/")) route = RemoveStr(route + WayOf(leg) + " " + fix, "aw", "");
      lastKind = leg.Kind;
    }
    if ((leg.Kind & kStarBit) && lastKind != kStarBit) {
      route = RemoveStr(route + SetData.StarTrans.Str() + "." + SetData.StarName.Str() + " ", "tr", "");
      lastKind = kStarBit;
    }
  }
  return route;
}

std::string FormatLatLon(double lat, double lon) {
  const std::string none = std::string(3, kBox) + " " + std::string(2, kBox);
  return (lat == kNoLatitude ? none : Angle(lat, "NS", "00")) + " " +
         (lon == kNoLongitude ? none : Angle(lon, "EW", "000"));
}
