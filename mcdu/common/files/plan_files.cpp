/*
 * Turns the plan in use into one sequence of leg records and back. The order is the legs, the
 * origin, the destination, then the ROUTE rows. For writing, the trailers are put into
 * plan.FlightLegs itself for a moment and cut off again once packed. For reading, the whole file
 * becomes FlightLegs first; LoadSavedRoute then hands the trailers out to SetData and
 * plan.RouteExtra and shortens the list.
 */
#include "mcdu/common/files/plan_files.h"

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// The fields of a leg are borrowed: Name carries the runway, Heading its course, AltCstr the
// elevation. TakeOrigin and TakeDestination undo exactly this, so a change here needs the same
// there.
LegRec AirportTrailer(int16_t code, const Text<4>& icao, const Text<4>& runway, double lat, double lon, double course,
                      double elevation) {
  LegRec leg;
  leg.Code = code;
  leg.Ident = icao.Full();
  leg.Name = runway.Full();
  leg.Lat = lat;
  leg.Lon = lon;
  leg.Heading = course;
  leg.AltCstr = static_cast<float>(elevation);
  return leg;
}

void TakeOrigin(const LegRec& leg) {
  SetData.OrigIcao = leg.Ident.Full();
  SetData.OrigRwy = leg.Name.Full();
  SetData.OrigLat = leg.Lat;
  SetData.OrigLon = leg.Lon;
  SetData.OrigRwyCourse = leg.Heading;
  SetData.OrigElevation = leg.AltCstr;
}

void TakeDestination(const LegRec& leg) {
  SetData.DestIcao = leg.Ident.Full();
  SetData.DestRwy = leg.Name.Full();
  SetData.DestLat = leg.Lat;
  SetData.DestLon = leg.Lon;
  SetData.DestRwyCourse = leg.Heading;
  SetData.DestElevation = leg.AltCstr;
}

// Runs over element 0 and the trailers as well, since it comes before LoadSavedRoute; the
// airports' latitudes pass through it too.
List<LegRec> KeepOffEquator(List<LegRec> legs) {
  for (int i = 0; i <= legs.Last(); ++i) legs[i].Lat = OffEquator(legs[i].Lat, legs[i].Lon);
  return legs;
}

}  // namespace

bool WritePlan(const std::string& path) {
  return WriteBytes(path, PackPlan());
}

std::string PackPlan() {
  const int last = plan.FlightLegs.Last();
  DumpCompleteRoute(last);
  std::string bytes = PackAll(plan.FlightLegs);
  // Takes the trailers off again, so that the plan in use is as before.
  plan.FlightLegs.Resize(last);
  return bytes;
}

void ReadPlan(const std::string& path) {
  plan.FlightLegs = ReadLegs(path);
  LoadSavedRoute();
}

bool WriteLegs(const std::string& path, const List<LegRec>& legs, int first) {
  return WriteBytes(path, PackAll(legs, first));
}

List<LegRec> ReadLegs(const std::string& path) {
  return KeepOffEquator(ReadRecords<LegRec>(path));
}

List<LegRec> UnpackLegs(std::string_view bytes) {
  return KeepOffEquator(UnpackAll<LegRec>(bytes));
}

void DumpCompleteRoute(int last) {
  List<LegRec>& legs = plan.FlightLegs;
  // Cuts whatever stands behind the last leg, so that trailers cannot pile up.
  legs.Resize(last);

  legs.Add(AirportTrailer(kTrailerOrigin, SetData.OrigIcao, SetData.OrigRwy, SetData.OrigLat, SetData.OrigLon,
                          SetData.OrigRwyCourse, SetData.OrigElevation));
  legs.Add(AirportTrailer(kTrailerDestination, SetData.DestIcao, SetData.DestRwy, SetData.DestLat, SetData.DestLon,
                          SetData.DestRwyCourse, SetData.DestElevation));

  // The loop starts at element 1 of the list, so the unused element 0 is not written: two rows add
  // two legs.
  for (const RouteExtraRec& row : plan.RouteExtra) legs.Add(RowTrailer(row));
}

void LoadSavedRoute() {
  List<LegRec>& legs = plan.FlightLegs;
  // 0 means not found; the search starts at 1, so no trailer can have that number.
  int origin = 0, destination = 0, row = 1;
  for (; row <= legs.Last() && legs[row].Code != kTrailerRouteRow; ++row) {
    if (legs[row].Code == kTrailerOrigin) origin = row;
    if (legs[row].Code == kTrailerDestination) destination = row;
  }
  // Without airport trailers SetData keeps the airports it had.
  if (origin != 0) TakeOrigin(legs[origin]);
  if (destination != 0) TakeDestination(legs[destination]);
  // The rows of the plan before would not fit these legs.
  plan.RouteExtra.Clear();
  // Goes on where the search stopped, at the first row trailer, and takes everything behind it as
  // rows.
  for (; row <= legs.Last(); ++row) plan.RouteExtra.Add(RowOf(legs[row]));
  side.RoutePage = 1;
  // Comes last, because the airports and rows are read from the part cut off. With three legs the
  // origin is at 4, and 3 stays the last.
  if (origin != 0) legs.Resize(origin - 1);
}

LegRec RowTrailer(const RouteExtraRec& row) {
  LegRec leg;
  leg.Code = kTrailerRouteRow;
  leg.Name = row.Via.Full();
  leg.Ident = row.To.Full();
  leg.AltCstr = row.RowFlag;
  leg.Extra = row.RowWord2;
  leg.Kind = row.RowTag;
  // A float holds whole numbers exactly up to 16777216, so record numbers below that come back
  // unchanged.
  leg.DistToGo = static_cast<float>(row.FixRecNo);
  leg.Lat = row.Lat;
  leg.Lon = row.Lon;
  return leg;
}

// The mirror of RowTrailer, field for field; the two must change together.
RouteExtraRec RowOf(const LegRec& leg) {
  RouteExtraRec row;
  row.Via = leg.Name.Full();
  row.To = leg.Ident.Full();
  Assign(row.RowFlag, leg.AltCstr);
  row.RowWord2 = leg.Extra;
  row.RowTag = leg.Kind;
  Assign(row.FixRecNo, leg.DistToGo);
  row.Lat = leg.Lat;
  row.Lon = leg.Lon;
  return row;
}
