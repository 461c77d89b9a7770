#include "mcdu/routes/airways.h"

#include <algorithm>
#include <string>
#include <utility>

#include "mcdu/common/files/airway_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"

namespace {

using Ident = decltype(AwyFixRec::Ident);

// All points of the airway. None when one of them cannot be read: the way would be flown with a fix left out.
List<AwyFixRec> ReadAirway(AirwayFiles& files, const decltype(AwyIndexRec::Name)& name) {
  int32_t airway = 1;
  while (airway <= files.names.Count() && files.names.At(airway).value_or(AwyIndexRec{}).Name != name) ++airway;
  if (airway > files.names.Count()) return {};

  List<AwyFixRec> fixes;
  const AirwayFiles::Run run = files.RunOf(airway);
  for (int32_t record = run.first; record <= run.last; ++record) {
    const auto point = files.points.At(record);
    const auto fix = point ? files.fixes.Fix(point->Fix) : std::nullopt;
    if (!fix) return {};
    fixes.Add(*fix);
  }
  return fixes;
}

// The first place of the ident behind the given one; 0: none.
int PlaceOf(const List<AwyFixRec>& fixes, const Ident& ident, int behind) {
  for (int place = behind + 1; place <= fixes.Last(); ++place) {
    if (fixes[place].Ident == ident) return place;
  }
  return 0;
}

// First and last place of the stretch; {0, 0}: none. An airway that can be flown both ways lists its points a second
// time, back to front.
std::pair<int, int> Stretch(const List<AwyFixRec>& fixes, const Ident& from, const Ident& to) {
  const int from1 = PlaceOf(fixes, from, 0), to1 = PlaceOf(fixes, to, 0);
  if (from1 == 0 || to1 == 0) return {};
  if (to1 > from1) return {from1, to1};
  const int from2 = PlaceOf(fixes, from, from1), to2 = PlaceOf(fixes, to, to1);
  if (to1 == from1) return {from1, to2 > 0 ? to2 : std::min(from1 + 1, fixes.Last())};
  if (from2 != 0 && to1 == from1 - 1) return {to1, from1};
  const int start = from2 != 0 ? from2 : from1;
  return to2 > start ? std::pair(start, to2) : std::pair(0, 0);
}

}  // namespace

void FindAirway(std::string_view airway, std::string_view fromIdent, std::string_view toIdent) {
  AirwayFiles files;
  FindAirway(files, airway, fromIdent, toIdent);
}

void FindAirway(AirwayFiles& files, std::string_view airway, std::string_view fromIdent, std::string_view toIdent) {
  List<AwyFixRec> segment;
  if (!TrimEnd(airway).empty() && !TrimEnd(fromIdent).empty() && !TrimEnd(toIdent).empty()) {
    const List<AwyFixRec> fixes = ReadAirway(files, airway);
    const auto [first, last] = Stretch(fixes, fromIdent, toIdent);
    for (int place = std::max(first, 1); place <= last; ++place) segment.Add(fixes[place]);
    // One step against the order of the list.
    if (segment.Has(2) && segment[1].Ident == Ident(toIdent)) std::swap(segment[1], segment[2]);
  }
  routes.AwySegment = std::move(segment);
}

LegRec AirwayLeg(const AwyFixRec& fix, std::string_view airway) {
  LegRec leg = ClearedLeg();
  leg.Type = fix.Kind == "N" ? "NDB" : fix.Kind == "V" ? "VOR" : "FIX";
  leg.Name = std::string(kAirwayMark).append(airway);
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
  routes.AirwayFromFix = row > 1 ? plan.FlightLegs[RowOfFix(row - 1)].Ident.Str() : "";
  routes.AirwayToFix = toIdent;
  if (Ident(routes.AirwayFromFix) == Ident(toIdent)) return 0;  // that would be to the airway's end and back
  FindAirway(airway, routes.AirwayFromFix, routes.AirwayToFix);
  return InsertAirwayLegs(row, airway, 2, kind);
}
