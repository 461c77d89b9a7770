/*
 * Finds, reads and writes route files and puts what they hold into the plan on display. A typed
 * name or a list entry is first resolved to a file. The file is then read and checked, and both
 * airports are located, before SetData or the plan is touched, so that a refusal leaves the flight
 * as it was. Only then is the origin taken, the old route removed and the new legs put in. The
 * exact load by the name in SetData.CoRouteName locates no airports for a text file. Every load
 * holds the setup turn until it returns.
 */
#include "mcdu/setup/saved_routes.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "mcdu/common/files/file_names.h"
#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/arrival.h"
#include "mcdu/editing/destination.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/setup/setup_turn.h"
#include "mcdu/setup/stored_flight.h"
#include "mcdu/setup/text_route.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/text.h"

namespace {

constexpr char kFolder[] = "routes", kPlanEnding[] = ".cfp", kTextEnding[] = ".sbp";
constexpr int32_t kCruiseStep = 1000;  // ft

// The inner brackets are needed: two character arrays cannot be added, so one operand has to be a
// std::string first.
std::string PathOf(const std::string& file) {
  return kFolder + ("\\" + file);
}

// Cuts at the first dot, not the last; a name without a dot comes back whole.
std::string Stem(const std::string& file) {
  return file.substr(0, file.find('.'));
}

// "EDDFLSZH" becomes "EDDF-LSZH". The minimum keeps the position inside a shorter name, where
// insert would throw.
std::string Dashed(std::string name) {
  return name.insert(std::min(kIcaoLength, name.size()), "-");
}

// Empty: the route has no file of exactly its name.
std::string FileNamed(const std::string& name) {
  for (const std::string& file : {name + kPlanEnding, Dashed(name) + kTextEnding}) {
    if (FileExists(PathOf(file))) return file;
  }
  return "";
}

// The file of that name, else the first one between the same airports. Empty: there is none.
std::string FindFile(const std::string& name) {
  if (std::string file = FileNamed(name); !file.empty()) return file;
  // With no file for "EDDFLSZH7" this looks for "EDDFLSZH*.cfp", then "EDDF-LSZH.sbp", then
  // "EDDF-LSZH*.sbp". Callers refuse names under eight characters beforehand, as a shorter one
  // would make the patterns match other airports.
  const std::string airports = name.substr(0, kShortestRouteName), dashed = Dashed(airports);
  for (const std::string& pattern : {airports + "*" + kPlanEnding, dashed + kTextEnding, dashed + "*" + kTextEnding}) {
    const std::vector<platform::Found> files = platform::List(PathOf(pattern));
    if (!files.empty()) return files.front().name;
  }
  return "";
}

// The list

struct SavedRoute {
  // Name is what the pilot sees in the list, and several files may share it. File keeps the ending
  // and is what gets opened.
  std::string Name, File;
  bool IsText = false;
};

// Takes the dash out, so that "EDDF-LSZH.sbp" is listed as "EDDFLSZH", the same name as
// "EDDFLSZH.cfp" has.
std::string ListedName(const std::string& file) {
  const std::string name = Stem(file);
  const bool dashed = name.size() > kShortestRouteName && Contains(name, "-");
  return dashed ? name.substr(0, kIcaoLength) + name.substr(name.size() - kIcaoLength) : name;
}

// By name; of equal names the plan files first.
std::vector<SavedRoute> AllSavedRoutes() {
  std::vector<SavedRoute> all;
  for (const bool text : {false, true}) {
    for (const platform::Found& file : platform::List(PathOf("*") + (text ? kTextEnding : kPlanEnding))) {
      const std::string name = ListedName(file.name);
      if (name.size() >= kShortestRouteName) all.push_back({name, file.name, text});
    }
  }
  // The sort has to be stable: the loop above collects plan files first, and that order must
  // survive among equal names, because LoadListedRoute counts on it.
  std::ranges::stable_sort(all, {}, &SavedRoute::Name);
  return all;
}

// The position matters, not just the presence: LSZH must stand at 4 in "EDDFLSZH1.CFP" and at 5,
// behind the dash, in "EDDF-LSZH.SBP". Once a destination is set the origin is not compared. With
// neither set, every route fits.
bool FitsAirports(const SavedRoute& route) {
  const std::string file = platform::Upper(route.File);
  if (IdentSet(SetData.DestIcao))
    return file.find(SetData.DestIcao.Trim()) == (route.IsText ? kIcaoLength + 1 : kIcaoLength);
  return !IdentSet(SetData.OrigIcao) || file.starts_with(SetData.OrigIcao.Trim());
}

// Loading

bool NotFound() {
  AnswerRouteNotFound();
  return false;
}

// Legs, procedures and missed approach go. The airports stay, for a file that does not give them.
void MakeRoomForRoute() {
  // Only the fields copied back below outlast FlushRoute by this function's doing, so a further
  // field that has to survive a load needs its own line here. Callers must set the airports before
  // this call if the new route is to keep them.
  const SetDataRec before = SetData;
  FlushRoute();
  SetData.CoRouteName = before.CoRouteName;
  SetData.RouteActivated = before.RouteActivated;
  SetData.RouteModified = before.RouteModified;
  SetData.OrigIcao = before.OrigIcao;
  SetData.OrigLat = before.OrigLat;
  SetData.OrigLon = before.OrigLon;
  SetData.OrigElevation = before.OrigElevation;
  SetData.DestIcao = before.DestIcao;
  SetData.DestLat = before.DestLat;
  SetData.DestLon = before.DestLon;
  SetData.DestElevation = before.DestElevation;
  predictions.RouteJustLoaded = true;
}

bool NotInDataBase() {
  AddMsg(msg::kNotInDataBase, 1);
  return false;
}

// The database's airport, else the file's own point of that name, else with anyKind whatever the database calls so.
std::optional<NavaidRec> Locate(const std::string& ident, const std::vector<LegRec>& points, bool anyKind) {
  if (const int found = FindAirport(ident)) return navdata.Navaids[found];
  for (const LegRec& point : points) {
    if (point.Ident == ident && HasPosition(point)) return RecordOf(point);
  }
  if (const int found = anyKind ? FindFirstRecord(ident) : 0) return navdata.Navaids[found];
  return std::nullopt;
}

// What was entered for the last flight, or for one from another airport, must not be flown on this one.
void TakeOrigin(const NavaidRec& origin) {
  // With the same origin and a flight that is not over, the data entered so far is kept, and only
  // the origin itself is written again.
  if (SetData.OrigIcao != origin.Ident.Trim() || FlightIsOver()) {
    const platform::EventsHeld held;  // or a key could bring the other plan on display, which would get the route
    const SetDataRec before = SetData;
    BeginFlight();
    SetData.RouteActivated = before.RouteActivated;
    SetData.RouteModified = before.RouteModified;
  }
  SetOriginFrom(origin);
}

// Blank when the file has none.
LegRec Trailer(const List<LegRec>& legs, int16_t code) {
  const auto found = std::ranges::find(legs, code, &LegRec::Code);
  return found == legs.end() ? LegRec{} : *found;
}

// A file that was cut off has lost its trailers. One that never had any ends with the destination.
bool IsWhole(const List<LegRec>& legs, const std::string& destination) {
  // Exactly one is asked for, so a doubled trailer does not count as present. Without a single
  // origin trailer the last leg decides: in "EDDFLSZH1.cfp" it must be LSZH.
  const auto holds = [&](int16_t code) { return std::ranges::count(legs, code, &LegRec::Code) == 1; };
  if (legs.Empty() || !IsFlyable(legs)) return false;
  return holds(kTrailerOrigin) ? holds(kTrailerDestination) : legs[legs.Last()].Ident == destination;
}

// The trailers say more than the file's name and the database: they know the runways.
bool LoadPlanFile(const std::string& file) {
  const std::string name = platform::Upper(Stem(file));
  // Starting at from.size() instead of a fixed 4 keeps substr from throwing when the name is
  // shorter than one code.
  const std::string from = name.substr(0, kIcaoLength), to = name.substr(from.size(), kIcaoLength);
  const std::string bytes = ReadBytes(PathOf(file));
  const List<LegRec> legs = UnpackLegs(bytes);
  // A remainder means that the last record is incomplete. An empty file passes the division, but
  // IsWhole refuses it for having no legs.
  if (bytes.size() % PackedSize<LegRec> != 0 || !IsWhole(legs, to)) return NotFound();

  const LegRec start = Trailer(legs, kTrailerOrigin), end = Trailer(legs, kTrailerDestination);
  std::vector<LegRec> points(legs.begin(), legs.end());
  // Iterating over the list begins at entry 1, so entry 0 has to be added by hand to be searched
  // as well.
  points.push_back(legs[0]);
  const auto origin = Locate(IdentSet(start.Ident) ? start.Ident.Str() : from, points, true);
  const auto destination = Locate(IdentSet(end.Ident) ? end.Ident.Str() : to, points, false);
  if (!origin || !destination) return NotInDataBase();

  // From here on the flight changes, so whatever can fail must stay above. The origin goes first
  // because MakeRoomForRoute carries over the airports it finds in SetData.
  TakeOrigin(*origin);
  MakeRoomForRoute();
  plan.FlightLegs = legs;
  LoadSavedRoute();
  // The located airports are written only where a trailer has no position; otherwise they would
  // replace what the trailer says.
  if (!HasPosition(start)) SetOriginFrom(*origin);
  if (!HasPosition(end)) SetDestinationFrom(*destination);
  LookUpArrivalIls();
  SetData.CoRouteName = name;
  side.ScratchText.clear();
  return true;
}

// The guidance cycle appends the destination.
void TakeFixes(const TextRouteFile& route) {
  MakeRoomForRoute();
  List<LegRec>& legs = plan.FlightLegs;
  for (const LegRec& fix : route.Fixes) {
    // Only neighbours are compared: the fixes A, A, B, A become A, B, A. The two airports are left
    // out as well, because SetData holds them already.
    const bool repeated = fix.Lat == legs[legs.Last()].Lat && fix.Lon == legs[legs.Last()].Lon;
    if (!repeated && fix.Ident != SetData.OrigIcao.Trim() && fix.Ident != SetData.DestIcao.Trim()) legs.Add(fix);
  }
  if (route.CruiseAlt > 0) SetData.CruiseAlt = route.CruiseAlt;
  // Rounds down to whole thousands, 35500 to 35000. This also applies to an altitude that was
  // there before, when the file gives none.
  SetData.CruiseAlt -= SetData.CruiseAlt % kCruiseStep;
}

bool LoadTextFile(const std::string& file, const std::string& name, TextRoute part) {
  const std::optional<TextRouteFile> route = ReadTextRoute(PathOf(file));
  if (!route) return NotFound();
  const std::string airports = platform::Upper(file);
  // FindFile and the list can return text files with or without the dash; the destination begins
  // at 5 or at 4 accordingly.
  const size_t destinationAt = airports[kIcaoLength] == '-' ? kIcaoLength + 1 : kIcaoLength;
  const auto origin = Locate(airports.substr(0, kIcaoLength), route->Fixes, true);
  const auto destination =
      Locate(airports.substr(destinationAt, kIcaoLength), route->Fixes, part == TextRoute::airportsOnly);
  if (!origin || !destination) return NotInDataBase();
  TakeOrigin(*origin);
  SetDestinationFrom(*destination);
  // The name and the flag have to be set before TakeFixes, whose MakeRoomForRoute saves them and
  // puts them back. With airportsOnly the file's fixes serve only to locate the airports, and no
  // leg is taken.
  SetData.CoRouteName = name;
  SetData.RouteModified = part == TextRoute::whole;
  if (part == TextRoute::whole) TakeFixes(*route);
  side.ScratchText.clear();
  return true;
}

// Constraints count by their size without the sign: with -12400 and 9000 the highest is 12400 and
// the cruise altitude 12000. If none is above 10000, the present altitude stays, but is still
// rounded down.
void CruiseAtHighestLeg() {
  constexpr double kLowestCruise = 10000;  // ft
  double highest = 0;
  for (const LegRec& leg : plan.FlightLegs) highest = std::max<double>(highest, std::abs(leg.AltCstr));
  if (highest > kLowestCruise) Assign(SetData.CruiseAlt, highest);
  SetData.CruiseAlt -= SetData.CruiseAlt % kCruiseStep;
}

bool MayBeFile(const std::string& name) {
  const bool plain = IsPlainFileName(name);
  if (!plain) Refuse();
  return plain;
}

}  // namespace

void ShowSavedRoutes(const std::string& pageWithout) {
  const std::string entry = TakeEntry();
  // The scratchpad is emptied in either case, but its text narrows the list only while neither
  // airport is set.
  const std::string filter = IdentSet(SetData.OrigIcao) || IdentSet(SetData.DestIcao) ? "" : entry;
  routes.CoRouteList.Clear();
  for (const SavedRoute& route : AllSavedRoutes()) {
    if (FitsAirports(route) && Contains(platform::Upper(route.File), filter)) routes.CoRouteList.Add(route.Name);
  }
  side.CoRoutePage = 0;
  ShowPage(routes.CoRouteList.Empty() ? pageWithout : "CORTES");
}

// Asks without answering the pilot, unlike MayBeFile, and checks the name before it is used in a
// path.
bool IsSavedRoute(const std::string& name) {
  return name.size() >= kShortestRouteName && IsPlainFileName(name) && !FileNamed(name).empty();
}

bool LoadRouteByName(const std::string& typed, TextRoute part) {
  const SetupTurn turn;
  if (!turn) return false;
  const std::string name(TrimEnd(typed));  // a copy: it may be the scratchpad
  if (!MayBeFile(name)) return false;
  if (name.size() < kShortestRouteName) return NotFound();
  const std::string file = FindFile(name);
  if (file.empty()) return NotFound();
  return platform::Lower(file).ends_with(kPlanEnding) ? LoadPlanFile(file) : LoadTextFile(file, name, part);
}

bool LoadListedRoute(int entry) {
  const SetupTurn turn;
  if (!turn) return false;
  const List<std::string>& list = routes.CoRouteList;
  if (!list.Has(entry)) return NotFound();
  // Several files may be listed under one name; they stand in the same order here.
  const std::string name = list[entry];
  // Counts the equal names ahead of the entry. If entries 1 and 2 are both "EDDFLSZH", entry 2
  // gives 1: the first matching file below is skipped and the second one loaded. The countdown
  // stands last in the condition so that routes of another name or other airports do not use it
  // up.
  auto before = std::count(list.begin(), list.begin() + (entry - 1), name);
  for (const SavedRoute& route : AllSavedRoutes()) {
    if (route.Name != name || !FitsAirports(route) || before-- > 0) continue;
    return route.IsText ? LoadTextFile(route.File, name, TextRoute::whole) : LoadPlanFile(route.File);
  }
  // Reached when the files or the flight's airports have changed since the list was filled.
  return NotFound();
}

Loaded LoadNamedRoute() {
  const SetupTurn turn;
  if (!turn) return Loaded::nothing;
  const std::string name = SetData.CoRouteName.Str();
  if (!MayBeFile(name)) return Loaded::nothing;
  if (FileExists(PathOf(name + kPlanEnding))) {
    if (!LoadPlanFile(name + kPlanEnding)) return Loaded::nothing;
    // LoadPlanFile has set the name in capitals; this restores it as it was.
    SetData.CoRouteName = name;
    CruiseAtHighestLeg();
    return Loaded::planFile;
  }
  const std::optional<TextRouteFile> route = ReadTextRoute(PathOf(Dashed(name) + kTextEnding));
  if (!route) {
    AnswerRouteNotFound();
    return Loaded::nothing;
  }
  TakeFixes(*route);
  return Loaded::textFile;
}

bool RenameRoute(const std::string& shown) {
  const std::string present = SetData.CoRouteName.Str();
  // A route with a plan file keeps its name. Otherwise, with "EDDFLSZH" shown, the entry
  // "EDDFLSZH5" is accepted, since the first eight characters agree. The entry is taken only after
  // these tests, so a false leaves it in the scratchpad.
  const bool saved = IsPlainFileName(present) && FileExists(PathOf(present + kPlanEnding));
  if (saved || shown.size() < kShortestRouteName ||
      !side.ScratchText.starts_with(shown.substr(0, kShortestRouteName))) {
    return false;
  }
  SetData.SidName = SetData.SidTrans = SetData.StarName = SetData.StarTrans = "";
  SetData.CoRouteName = TakeEntry();
  return true;
}

bool SaveRouteAs(const std::string& name) {
  if (!MayBeFile(name)) return false;
  SetData.CoRouteName = name;
  predictions.RouteJustLoaded = true;
  platform::MakeFolder(kFolder);
  // The path uses the name as SetData holds it, so that LoadNamedRoute, which reads the same
  // field, looks for the same file. A failed write still returns true, as the name was accepted.
  if (!WritePlan(PathOf(SetData.CoRouteName.Str() + kPlanEnding))) ShowError(kErrorSavingPlan);
  return true;
}

std::string NameOfAirports() {
  return std::string(SetData.OrigIcao.Full()).append(SetData.DestIcao.Full());
}

void AnswerRouteNotFound() {
  RemoveMsg(msg::kRouteNotFound);  // a message that still stands would not be written again
  side.ScratchText.clear();
  AddMsg(msg::kRouteNotFound, 1);
}
