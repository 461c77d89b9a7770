#include "mcdu/routes/airways.h"

#include <algorithm>
#include <optional>
#include <string>
#include <utility>

#include "mcdu/common/files/airway_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/flightplan/airway_point.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"

namespace {

using Ident = decltype(AwyFixRec::Ident);

struct Point {
  AwyFixRec Fix;
  bool EndsStretch = false;
};

// All points of the airway. None when one of them cannot be read: the way would be flown with a fix left out.
List<Point> ReadAirway(AirwayFiles& files, const decltype(AwyIndexRec::Name)& name) {
  if (name.Blank()) return {};
  // A route asks for each of its words among thousands of names, so only the likely records are unpacked.
  const auto named = [&, letters = name.Trim()](int32_t record) {
    return files.names.Bytes(record).starts_with(letters) && files.names.At(record)->Name == name;
  };
  int32_t airway = 1;
  while (airway <= files.names.Count() && !named(airway)) ++airway;
  if (airway > files.names.Count()) return {};

  List<Point> points;
  const AirwayFiles::Run run = files.RunOf(airway);
  for (int32_t record = run.first; record <= run.last; ++record) {
    const auto point = files.points.At(record);
    const auto fix = point ? files.fixes.Fix(point->Fix) : std::nullopt;
    if (!fix) return {};
    points.Add({*fix, point->EndMark == "X"});
  }
  return points;
}

// The fixes from a place of the run to the ident, within its stretch; empty: it does not lead there.
List<AwyFixRec> WayAhead(const List<Point>& points, int place, const Ident& to) {
  List<AwyFixRec> way;
  for (; points.Has(place); ++place) {
    way.Add(points[place].Fix);
    if (points[place].Fix.Ident == to) return way;
    if (points[place].EndsStretch) break;
  }
  return {};
}

// An airway that can be flown both ways lists its points a second time, back to front. From a fix that it lists twice,
// one step may also go against the order of the list.
List<AwyFixRec> WayFrom(const List<Point>& points, const AwyFixRec& from, const Ident& to) {
  if (to.Blank()) return {};
  List<AwyFixRec> shortest, back;
  int listed = 0;
  for (int place = 1; place <= points.Last(); ++place) {
    if (!IsSameFix(points[place].Fix, from)) continue;
    List<AwyFixRec> way = WayAhead(points, place, to);
    if (!way.Empty() && (shortest.Empty() || way.Last() < shortest.Last())) shortest = std::move(way);
    if (const Point& before = points[place - 1]; ++listed == 1 && before.Fix.Ident == to && !before.EndsStretch) {
      back.Add(from);
      back.Add(before.Fix);
    }
  }
  return shortest.Empty() && listed > 1 ? back : shortest;
}

// The airway's record of the start. None: it passes only namesakes, or not even those.
std::optional<AwyFixRec> OwnFix(const List<Point>& points, const AirwayStart& start) {
  std::optional<AwyFixRec> own;
  double least = kSameFixWithin;
  for (const Point& point : points) {
    if (start.Ident.Blank() || point.Fix.Ident != start.Ident) continue;
    if (const double distance = GCDistance(start.Lat, start.Lon, point.Fix.Lat, point.Fix.Lon); distance < least) {
      least = distance;
      own = point.Fix;
    }
  }
  return own;
}

}  // namespace

AirwayStart StartAt(const LegRec& leg) {
  return {leg.Ident.Trim(), leg.Lat, leg.Lon};
}

AirwayStart StartAt(const AwyFixRec& fix) {
  return {fix.Ident, fix.Lat, fix.Lon};
}

AirwayStart StartAt(const RouteExtraRec& row) {
  return {row.To, row.Lat, row.Lon};
}

void FindAirway(std::string_view airway, const AirwayStart& from, std::string_view toIdent) {
  AirwayFiles files;
  FindAirway(files, airway, from, toIdent);
}

void FindAirway(AirwayFiles& files, std::string_view airway, const AirwayStart& from, std::string_view toIdent) {
  const List<Point> points = ReadAirway(files, airway);
  const std::optional<AwyFixRec> own = OwnFix(points, from);
  routes.AwySegment = own ? WayFrom(points, *own, toIdent) : List<AwyFixRec>();
}

std::vector<AwyFixRec> AirwayStarts(std::string_view airway, std::string_view fromWord, std::string_view toWord) {
  const Ident from = ExtractSlash(fromWord, 1), to = ExtractSlash(toWord, 1);
  if (from.Blank() || to.Blank()) return {};
  AirwayFiles files;
  const List<Point> points = ReadAirway(files, airway);
  std::vector<AwyFixRec> starts;
  for (const Point& point : points) {
    if (point.Fix.Ident == from && !WayFrom(points, point.Fix, to).Empty()) starts.push_back(point.Fix);
  }
  return starts;
}

LegRec AirwayLeg(const AwyFixRec& fix, std::string_view airway) {
  LegRec leg = ClearedLeg();
  leg.Type = fix.Kind == "N" ? "NDB" : fix.Kind == "V" ? "VOR" : "FIX";
  if (!airway.empty()) leg.Name = std::string(kAirwayMark).append(airway);
  leg.Ident = fix.Ident.Trim();
  leg.Lat = OffEquator(fix.Lat, fix.Lon);
  leg.Lon = fix.Lon;
  leg.MagVar = GetMagVar(fix.Lat, fix.Lon);
  return leg;
}

int InsertAirwayLegs(int row, std::string_view airway, int firstFix, int16_t kind) {
  const int count = std::max(routes.AwySegment.Last() + 1 - firstFix, 0);
  if (count > 0 && firstFix > 1) ShareFix(row - 1, Part::route);
  if (count > 0) InsertLegs(row, count);
  for (int i = 0; i < count; ++i) {
    plan.FlightLegs[row + i] = AirwayLeg(routes.AwySegment[firstFix + i], airway);
    plan.FlightLegs[row + i].Kind = kind;
  }
  return count;
}

int JoinAirway(int row, std::string_view airway, std::string_view toIdent, int16_t kind) {
  const AirwayStart from = row > 1 ? StartAt(plan.FlightLegs[RowOfFix(row - 1)]) : AirwayStart{};
  FindAirway(airway, from, toIdent);
  return InsertAirwayLegs(row, airway, 2, kind);
}
