/*
 * Turns an ident or a frequency into records of the navigation database. SearchNavs collects
 * candidates from the database, the stored waypoints, the runways and the plan, filters them by
 * kind and sorts them by distance, without changing shared state. FindNavs and FindProcNavs choose
 * the position to sort from and replace plan.FoundNavs with the result. LookAroundProcAirport
 * leaves its reference position in the plan, where a later FindNavs uses it while AutoPickNearest
 * is set.
 */
#include "mcdu/flightplan/lookup.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kSameFrequency = 0.005;  // MHz or kHz; half a step of what the receivers can be tuned to
constexpr double kStationRange = 200;     // NM; a station beyond is not the one that is received

using Records = std::vector<NavaidRec>;

// The record's kind is searched for within the text. A blank kind trims to an empty text, which is
// found in whatever is asked for, so such a record passes.
bool Matches(const NavaidRec& record, std::string_view kinds) {
  return kinds.empty() || kinds.find(record.Kind.Trim()) != std::string_view::npos;
}

Records OnFrequency(double frequency, double latitude, double longitude) {
  Records found;
  // Without this, a call with neither ident nor frequency would match navaids whose Freq is 0.
  if (frequency <= 0) return found;
  for (const int32_t i : navdata.NavaidIndex) {
    const NavaidRec& navaid = navdata.Navaids[i];
    if (std::abs(navaid.Freq - frequency) < kSameFrequency &&
        GCDistance(latitude, longitude, navaid.Lat, navaid.Lon) <= kStationRange) {
      found.push_back(navaid);
    }
  }
  return found;
}

// Where the database has records with the ident, whatever their kind.
std::vector<int32_t> IndexesOf(std::string_view ident) {
  std::vector<int32_t> found;
  constexpr size_t kLength = PackedSize<decltype(NavaidRec::Ident)>;
  if (ident.size() > kLength) return found;
  // The index is sorted by all characters of the field, and a short ident may be filled with code 0 or with blanks.
  std::string lowest(ident), highest(ident);
  // For Q1 the range runs from Q1 filled with code 0 to Q1 filled with blanks, so both fillings
  // lie within it. Q10 lies beyond, because '0' sorts after the blank. The comparison in the loop
  // drops what falls between the two without being equal.
  lowest.resize(kLength, '\0');
  highest.resize(kLength, ' ');
  const auto full = [](int32_t i) { return std::as_const(navdata.Navaids)[i].Ident.Full(); };
  const auto end = navdata.IdentIndex.end();
  // The search by halves relies on IdentIndex being in the order of the full idents. The records
  // themselves may lie in another order.
  auto at = std::partition_point(navdata.IdentIndex.begin(), end, [&](int32_t i) { return full(i) < lowest; });
  for (; at != end && full(*at) <= highest; ++at) {
    if (navdata.Navaids[*at].Ident == ident) found.push_back(*at);
  }
  return found;
}

Records WithIdent(std::string_view ident) {
  Records found;
  for (const int32_t i : IndexesOf(ident)) found.push_back(navdata.Navaids[i]);
  return found;
}

std::optional<NavaidRec> FindRunway(std::string_view airport, std::string_view designator) {
  for (const RunwayRec& runway : navdata.Runways) {
    // The designator is looked for in the first three characters of the name: two digits and
    // perhaps a letter.
    if (runway.Airport != airport || Trim(runway.Name.Full().substr(0, 3)) != designator) continue;
    NavaidRec record;
    // The record is put together here and is not part of Navaids. For EXXB and 27 its Name is
    // EXXB27, but its Ident is RW27, without the airport.
    record.Kind = "WPT";
    record.Name = std::string(airport).append(designator);
    record.Ident = std::string("RW").append(designator);
    record.Lat = runway.Lat;
    record.Lon = runway.Lon;
    record.Elevation = runway.Elevation;
    return record;
  }
  return {};
}

// An airport code followed by a runway designator, such as EXXB27.
std::optional<NavaidRec> FindRunwayOfAirport(std::string_view text) {
  // EXXB27 splits into EXXB and 27. With a code of three letters the rest would be B27, which does
  // not begin with a digit. One to three characters may follow the code.
  for (const size_t codeLength : {4u, 3u}) {
    if (text.size() <= codeLength || text.size() > codeLength + 3) continue;
    const std::string_view airport = text.substr(0, codeLength);
    // Both tests keep the walk through all runways away from the other idents: many fixes begin with a navaid's ident.
    const bool number = text[codeLength] >= '0' && text[codeLength] <= '9';
    if (!number || WithIdent(airport).empty()) continue;
    if (auto runway = FindRunway(airport, text.substr(codeLength))) return runway;
  }
  return {};
}

// Here the kinds decide just whether holdings are admitted; SearchNavs applies the filter
// afterwards. A fallback is therefore not tried when something was found that the filter will
// reject.
Records Named(std::string_view ident, std::string_view kinds) {
  Records found, unnamedKind;
  const bool holdings = kinds.find("HLD") != std::string_view::npos;
  for (const NavaidRec& navaid : WithIdent(ident)) {
    if (navaid.Kind == "CYC" || (navaid.Kind == "HLD" && !holdings)) continue;
    (navaid.Kind.Blank() ? unnamedKind : found).push_back(navaid);
  }
  for (const NavaidRec& stored : navdata.SupNavaids) {
    if (stored.Ident != ident) continue;  // a deleted one begins with code 0 and so equals nothing
    found.push_back(stored);
    // This changes the copy in the result; the stored record keeps its blank kind.
    if (stored.Kind.Blank()) found.back().Kind = "WPT";
  }
  if (const auto runway = FindRunwayOfAirport(ident)) found.push_back(*runway);
  // User runways store their airport's ident once more, without a kind.
  if (found.empty()) found = std::move(unnamedKind);
  if (!found.empty()) return found;

  // A point that an earlier entry made can be entered again.
  for (const LegRec& leg : plan.FlightLegs) {
    if (leg.Ident != ident || !HasPosition(leg)) continue;
    found.push_back(RecordOf(leg));
    // With this kind the point passes the filter of SearchNavs if the kinds are empty or include
    // WPD.
    found.back().Kind = "WPD";
    break;
  }
  return found;
}

// Each distance is computed once and sorted together with the index of its record. At equal
// distances the lower index wins, so those records keep the order in which they were found.
void SortByDistance(Records& records, double latitude, double longitude) {
  std::vector<std::pair<double, size_t>> order;
  for (const NavaidRec& record : records) {
    order.emplace_back(GCDistance(latitude, longitude, record.Lat, record.Lon), order.size());
  }
  std::sort(order.begin(), order.end());
  Records sorted;
  for (const auto& [distance, i] : order) sorted.push_back(records[i]);
  records = std::move(sorted);
}

const Text<4>& ProcAirport() {
  return plan.ProcIsDeparture ? SetData.OrigIcao : SetData.DestIcao;
}

}  // namespace

List<NavaidRec> SearchNavs(std::string_view ident, int mode, std::string_view kinds, double frequency, double latitude,
                           double longitude) {
  ident = Trim(ident);
  Records found = ident.empty() ? OnFrequency(frequency, latitude, longitude) : Named(ident, kinds);
  // The filter has to come before the cut to one candidate, or the nearest record could be of a
  // kind that was not asked for and hide a matching one farther away.
  std::erase_if(found, [&](const NavaidRec& record) { return !Matches(record, kinds); });
  if (found.size() > 1) SortByDistance(found, latitude, longitude);
  if (mode != 0 && found.size() > 1) found.resize(1);

  List<NavaidRec> result;
  for (const NavaidRec& record : found) result.Add(record);
  return result;
}

std::optional<NavaidRec> FindNearest(std::string_view ident, std::string_view kinds, double frequency) {
  FindNavs(ident, 1, kinds, frequency);
  if (plan.FoundNavs.Empty()) return std::nullopt;
  return plan.FoundNavs[1];
}

void FindNavs(std::string_view ident, int mode, std::string_view kinds, double frequency) {
  double latitude = aircraft.AcLat, longitude = aircraft.AcLon;
  // A position of 0, 0 counts as not known, and the origin takes its place.
  if (latitude == 0 && longitude == 0) {
    latitude = SetData.OrigLat;
    longitude = SetData.OrigLon;
  }
  // This overrides the caller's mode. If no reference position is set, distances still count from
  // the aircraft or the origin.
  if (plan.AutoPickNearest) {
    mode = 1;
    if (plan.LookupRefLat != 0 || plan.LookupRefLon != 0) {
      latitude = plan.LookupRefLat;
      longitude = plan.LookupRefLon;
    }
  }
  plan.FoundNavs = SearchNavs(ident, mode, kinds, frequency, latitude, longitude);
}

void LookAroundProcAirport() {
  plan.LookupRefLat = plan.ProcIsDeparture ? SetData.OrigLat : SetData.DestLat;
  plan.LookupRefLon = plan.ProcIsDeparture ? SetData.OrigLon : SetData.DestLon;
  // The database is asked only if SetData has no position for the airport. If it has no ICA record
  // either, the reference stays at 0, 0.
  if (plan.LookupRefLat != 0 || plan.LookupRefLon != 0) return;
  for (const NavaidRec& record : WithIdent(ProcAirport().Trim())) {
    if (record.Kind != "ICA") continue;
    plan.LookupRefLat = record.Lat;
    plan.LookupRefLon = record.Lon;
    return;
  }
}

void FindProcNavs(std::string_view ident, int mode, std::string_view kinds) {
  LookAroundProcAirport();
  ident = Trim(ident);
  // Runway idents such as RW27 recur from airport to airport, so this one is taken from the
  // procedure's airport directly. Mode and kinds play no part in it.
  if (IsRunwayIdent(ident)) {
    const auto runway = FindRunway(ProcAirport().Trim(), ident.substr(2));
    plan.FoundNavs.Clear();
    if (runway) plan.FoundNavs.Add(*runway);
    return;
  }
  plan.FoundNavs = SearchNavs(ident, mode, kinds, 0, plan.LookupRefLat, plan.LookupRefLon);
}

int LookupNav(std::string_view ident) {
  plan.FoundNavs.Clear();
  ident = TrimEnd(ident);
  if (ident.empty()) return 0;
  int first = 0;
  for (const int32_t i : IndexesOf(ident)) {
    // Passed over before first is set, so that the returned index does not belong to a holding
    // either.
    if (navdata.Navaids[i].Kind == "HLD") continue;
    plan.FoundNavs.Add(navdata.Navaids[i]);
    if (first == 0) first = i;
  }
  return first;
}

void NavsNear(double latitude, double longitude, double limit) {
  plan.FoundNavs.Clear();
  // Both indexes are walked in full, so the time needed grows with the database and not with the
  // limit.
  for (const List<int32_t>* index : {&navdata.NavaidIndex, &navdata.FixIndex}) {
    for (const int32_t i : *index) {
      const NavaidRec& navaid = navdata.Navaids[i];
      if (GCDistance(latitude, longitude, navaid.Lat, navaid.Lon) < limit) plan.FoundNavs.Add(navaid);
    }
  }
}

PublishedHold ReadHold(const NavaidRec& record) {
  PublishedHold hold;
  const std::string_view name = record.Name.Full();
  const double field2 = Val(ExtractSlash(name, 2));
  // Two forms are in use: a record with a frequency holds the course there, and the speed in the name.
  if (record.Freq != 0) {
    // BRAVO/220/T15 L with 300 in Freq gives course 300 and speed 220. Without a frequency the
    // same 220 would be the course.
    hold.course = record.Freq;
    hold.speed = Whole(field2);
  } else {
    hold.course = field2;
  }
  const std::string field3 = ExtractSlash(name, 3);
  // The number counts tenths: T10 gives 1 minute and D45 gives 4.5 NM. A first letter other than T
  // is read as a distance.
  if (const std::string_view leg = Trim(field3); !leg.empty()) {
    (leg[0] == 'T' ? hold.minutes : hold.distance) = Val(leg.substr(1)) / 10;
  }
  // The blanks on both sides keep an L inside an ident from being taken for the turn. Without a
  // match the default R stays.
  if (name.find(" L ") != std::string_view::npos) hold.turn = 'L';
  return hold;
}

int FindAirport(std::string_view icao) {
  for (const int32_t i : navdata.AirportIndex)
    if (navdata.Navaids[i].Ident == icao) return i;
  return 0;
}

int FindFirstRecord(std::string_view ident) {
  // Walks the records in their own order, so the lowest index wins. IdentIndex is ordered by ident
  // and does not promise that among equal ones.
  for (int i = 1; i <= navdata.Navaids.Last(); ++i)
    if (navdata.Navaids[i].Ident == ident) return i;
  return 0;
}
