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
#include "mcdu/editing/destination.h"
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
#include "platform/text.h"

namespace {

constexpr char kFolder[] = "routes", kPlanEnding[] = ".cfp", kTextEnding[] = ".sbp";
constexpr int32_t kCruiseStep = 1000;  // ft

std::string PathOf(const std::string& file) {
  return kFolder + ("\\" + file);
}

std::string Stem(const std::string& file) {
  return file.substr(0, file.find('.'));
}

std::string Dashed(std::string name) {
  return name.insert(std::min(kIcaoLength, name.size()), "-");
}

// The file of that name, else the first one whose name begins so. Empty: neither is there.
std::string FindFile(const std::string& name, const std::string& beginning, const std::string& ending) {
  if (FileExists(PathOf(name + ending))) return name + ending;
  const std::vector<platform::Found> files = platform::List(PathOf(beginning + "*" + ending));
  return files.empty() ? "" : files.front().name;
}

// The list

struct SavedRoute {
  std::string Name, File;
  bool IsText = false;
};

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
  std::ranges::stable_sort(all, {}, &SavedRoute::Name);
  return all;
}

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

// Legs, procedures and missed approach go. What the file says of the airports is still to come.
void MakeRoomForRoute() {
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

// An airport that the database does not have leaves its position as it was.
void TakeAirports(const std::string& origin, const std::string& destination, bool destinationOfAnyKind) {
  SetData.OrigIcao = origin;
  SetData.DestIcao = destination;
  if (const int found = FindFirstRecord(origin)) SetOriginFrom(navdata.Navaids[found]);
  if (const int found = destinationOfAnyKind ? FindFirstRecord(destination) : FindAirport(destination)) {
    SetDestinationFrom(navdata.Navaids[found]);
  }
}

// A file that was cut off has lost its trailers. One that never had any ends with the destination.
bool IsWhole(const List<LegRec>& legs, const std::string& destination) {
  const auto holds = [&](int16_t code) { return std::ranges::count(legs, code, &LegRec::Code) == 1; };
  if (legs.Empty() || !IsFlyable(legs)) return false;
  return holds(kTrailerOrigin) ? holds(kTrailerDestination) : legs[legs.Last()].Ident == destination;
}

bool LoadPlanFile(const std::string& file) {
  const std::string name = platform::Upper(Stem(file));
  const std::string origin = name.substr(0, kIcaoLength), destination = name.substr(origin.size(), kIcaoLength);
  const std::string bytes = ReadBytes(PathOf(file));
  const List<LegRec> legs = UnpackAll<LegRec>(bytes);
  if (bytes.size() % PackedSize<LegRec> != 0 || !IsWhole(legs, destination)) return NotFound();
  MakeRoomForRoute();
  TakeAirports(origin, destination, false);
  plan.FlightLegs = legs;
  LoadSavedRoute();
  SetData.CoRouteName = name;
  side.ScratchText.clear();
  return true;
}

// The guidance cycle appends the destination.
void TakeFixes(const TextRouteFile& route) {
  MakeRoomForRoute();
  List<LegRec>& legs = plan.FlightLegs;
  for (const LegRec& fix : route.Fixes) {
    const bool repeated = fix.Lat == legs[legs.Last()].Lat && fix.Lon == legs[legs.Last()].Lon;
    if (!repeated && fix.Ident != SetData.OrigIcao.Trim() && fix.Ident != SetData.DestIcao.Trim()) legs.Add(fix);
  }
  if (route.CruiseAlt > 0) SetData.CruiseAlt = route.CruiseAlt;
  SetData.CruiseAlt -= SetData.CruiseAlt % kCruiseStep;
}

bool LoadTextFile(const std::string& file, const std::string& name, TextRoute part) {
  const std::optional<TextRouteFile> route = ReadTextRoute(PathOf(file));
  if (!route) return NotFound();
  const std::string airports = platform::Upper(file);
  const size_t destinationAt = airports[kIcaoLength] == '-' ? kIcaoLength + 1 : kIcaoLength;
  TakeAirports(airports.substr(0, kIcaoLength), airports.substr(destinationAt, kIcaoLength),
               part == TextRoute::airportsOnly);
  SetData.CoRouteName = name;
  SetData.RouteModified = part == TextRoute::whole;
  if (part == TextRoute::whole) TakeFixes(*route);
  side.ScratchText.clear();
  return true;
}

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
  const std::string filter = IdentSet(SetData.OrigIcao) || IdentSet(SetData.DestIcao) ? "" : entry;
  routes.CoRouteList.Clear();
  for (const SavedRoute& route : AllSavedRoutes()) {
    if (FitsAirports(route) && Contains(platform::Upper(route.File), filter)) routes.CoRouteList.Add(route.Name);
  }
  side.CoRoutePage = 0;
  ShowPage(routes.CoRouteList.Empty() ? pageWithout : "CORTES");
}

bool LoadRouteByName(const std::string& typed, TextRoute part) {
  const SetupTurn turn;
  if (!turn) return false;
  const std::string name(TrimEnd(typed));  // a copy: it may be the scratchpad
  if (!MayBeFile(name)) return false;
  if (name.size() < kShortestRouteName) return NotFound();
  const std::string airports = name.substr(0, kShortestRouteName);
  if (const std::string file = FindFile(name, airports, kPlanEnding); !file.empty()) return LoadPlanFile(file);
  const std::string file = FindFile(Dashed(airports), Dashed(airports), kTextEnding);
  return file.empty() ? NotFound() : LoadTextFile(file, name, part);
}

bool LoadListedRoute(int entry) {
  const SetupTurn turn;
  if (!turn) return false;
  const List<std::string>& list = routes.CoRouteList;
  if (!list.Has(entry)) return NotFound();
  // Several files may be listed under one name; they stand in the same order here.
  const std::string name = list[entry];
  auto before = std::count(list.begin(), list.begin() + (entry - 1), name);
  for (const SavedRoute& route : AllSavedRoutes()) {
    if (route.Name != name || !FitsAirports(route) || before-- > 0) continue;
    return route.IsText ? LoadTextFile(route.File, name, TextRoute::whole) : LoadPlanFile(route.File);
  }
  return NotFound();
}

Loaded LoadNamedRoute() {
  const SetupTurn turn;
  if (!turn) return Loaded::nothing;
  const std::string name = SetData.CoRouteName.Str();
  if (!MayBeFile(name)) return Loaded::nothing;
  if (FileExists(PathOf(name + kPlanEnding))) {
    if (!LoadPlanFile(name + kPlanEnding)) return Loaded::nothing;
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
