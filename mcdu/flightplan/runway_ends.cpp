/*
 * Turns the runway records of an airport into ends, up to two for each record. FirstEnd copies the
 * values of the record, and OppositeEnd starts from that copy and moves it to the far threshold.
 * Both searches go through all records and build the ends anew, so nothing is kept between calls.
 */
#include "mcdu/flightplan/runway_ends.h"

#include <algorithm>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/runways.h"
#include "mcdu/state/navdata.h"

namespace {

std::string Designator(const RunwayRec& runway, size_t at) {
  return Text<3>(runway.Name.Full().substr(at)).Str();
}

RunwayEnd FirstEnd(const RunwayRec& runway) {
  return {Designator(runway, 0), runway.Lat, runway.Lon, runway.Course, runway.Elevation, runway.Length, runway.Width};
}

// Without a designator when the record names none.
RunwayEnd OppositeEnd(const RunwayRec& runway) {
  // Three characters of the first designator, then the slash.
  constexpr size_t kBehindSlash = 4;
  RunwayEnd end = FirstEnd(runway);
  end.Designator = Designator(runway, kBehindSlash);
  GCRadialPoint(end.Lat, end.Lon, runway.Course, PlannedLength(runway));
  end.Course = Norm360(runway.Course + 180);
  return end;
}

// By exchanges, which decide the order of equally long ends.
void SortByLength(std::vector<RunwayEnd>& ends) {
  // Equal lengths can change places: A 5, B 5, C 9 becomes C, B, A, where a stable sort would give
  // C, A, B.
  for (size_t i = 0; i < ends.size(); ++i) {
    for (size_t j = i + 1; j < ends.size(); ++j)
      if (ends[i].Length < ends[j].Length) std::swap(ends[i], ends[j]);
  }
}

}  // namespace

std::vector<RunwayEnd> RunwayEnds(std::string_view airport) {
  std::vector<RunwayEnd> ends;
  const auto listed = [&ends](const RunwayEnd& end) {
    return std::ranges::count(ends, end.Designator, &RunwayEnd::Designator) > 0;
  };
  for (const RunwayRec& runway : navdata.Runways) {
    if (runway.Airport.Full() != airport) continue;
    const RunwayEnd first = FirstEnd(runway), opposite = OppositeEnd(runway);
    if (first.Designator == opposite.Designator) {
      ends.push_back(first);
    } else if (!listed(first) && !listed(opposite)) {
      // One designator that is already listed keeps the whole record out, its other end included.
      ends.push_back(first);
      if (!opposite.Designator.empty()) ends.push_back(opposite);
    }
  }
  SortByLength(ends);
  return ends;
}

std::optional<RunwayEnd> FindRunwayEnd(std::string_view airport, std::string_view designator) {
  std::optional<RunwayEnd> first, opposite;
  bool namedFirst = false;
  for (const RunwayRec& runway : navdata.Runways) {
    if (runway.Airport.Full() != airport || designator.empty()) continue;
    if (runway.Name.Full().starts_with(designator)) first = FirstEnd(runway);
    namedFirst = namedFirst || FirstEnd(runway).Designator == designator;
    if (const RunwayEnd end = OppositeEnd(runway); end.Designator == designator) opposite = end;
  }
  // The first name needs only to begin with the designator, the opposite one must equal it. For
  // "09", a record "09L/27R" sets first, but "27 /09" sets opposite, which wins as no record names
  // exactly "09" first.
  return opposite && !namedFirst ? opposite : first;
}
