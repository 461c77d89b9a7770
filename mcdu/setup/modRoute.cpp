/*
 * Loads a company route named in the scratchpad, or checks the whole catalogue when the entry is
 * "TEST". CheckCoRouteFile goes through the route files, FindRoute picks a header with its route
 * line, and Load starts a new flight and inserts the departure, the airways and the arrival in
 * that order. The insert functions take their parts from the setup.Route fields, so Load calls
 * CheckRoute on the words before them.
 */
#include "mcdu/setup/modRoute.h"

#include <optional>
#include <string>

#include "mcdu/common/messages.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/editing/leg_lines.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/setup/route_check.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/setup/setup_turn.h"
#include "mcdu/setup/state.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/loop.h"

namespace {

constexpr char kFolder[] = "routes\\", kFiles[] = "CoRoute*.txt";

// Words is the route line without its '>' and outer blanks.
struct CompanyRoute {
  Text<4> Origin, Destination;
  std::string Words;
};

// The catalogue

// The next line that is neither blank nor a comment, without its leading blanks. false: the file ends.
bool NextLine(platform::TextIn& file, std::string& line) {
  while (file.Line(line)) {
    // In a line of blanks nothing is found, and erasing up to npos leaves it empty, so the next
    // test skips it.
    line.erase(0, line.find_first_not_of(' '));
    if (!line.empty() && line.front() != '/') return true;
  }
  return false;
}

void LogHeader(const std::string& header) {
  RouteLog("");
  RouteLog(header);
}

// Whatever follows a header counts as its route here, so that the log shows what stands there.
void CheckRoutes(platform::TextIn& file) {
  // The route is read with Line, not NextLine, so a comment or another header behind a header is
  // checked and logged as well. Only empty lines are passed over.
  for (std::string header; NextLine(file, header);) {
    std::string line;
    while (line.empty()) {
      if (!file.Line(line)) return;
    }
    LogHeader(header);
    const std::string_view route = Trim(line);
    CheckRoute(route.starts_with('>') ? route.substr(1) : line, PadText(header, 2), PadText(header, 3));
  }
}

bool HasAirports(const CompanyRoute& route) {
  // The cast keeps a character above 127 from comparing as negative. Blanks and digits rank below
  // 'A', so a missing code is not usable.
  const auto usable = [](const Text<4>& code) { return static_cast<unsigned char>(code.First()) >= 'A'; };
  return usable(route.Origin) && usable(route.Destination);
}

std::optional<CompanyRoute> FindRoute(platform::TextIn& file, const std::string& name) {
  // Otherwise the beginning of a name is enough: "ABC" finds "ABC1 EXXA EXXB". With the blank
  // behind it, it finds just "ABC".
  const std::string beginning = IsSavedRoute(name) ? name + " " : name;  // the pilot's own route is the better match
  for (std::string header, line; NextLine(file, header);) {
    // The order matters: the route line is read only once the name fits, and NextLine never yields
    // an empty line, so front() is valid.
    if (!(header + " ").starts_with(beginning) || !NextLine(file, line) || line.front() != '>') continue;
    LogHeader(header);
    const std::string words(Trim(std::string_view(line).substr(1)));
    CompanyRoute route{PadText(header, 2), PadText(header, 3), words};
    // A header without airports leaves them to the route: for "EXXA ABC EXXB" they are EXXA and
    // EXXB. If these will not do either, the search goes on with the next header.
    if (!HasAirports(route)) route = {PadText(words, 1), CheckLast(words), words};
    if (HasAirports(route)) return route;
  }
  return {};
}

// The plan

std::string ProcedureName(const std::string& description) {
  // "ABCD12345 25L" becomes "ABCD123".
  constexpr size_t kLongestName = 7;
  return PadText(Trim(description), 1).substr(0, kLongestName);
}

// The transition of a SID is its last fix, where the airways begin; InsertArrival takes the first
// fix of the STAR, where they end.
void InsertDeparture() {
  SetData.SidName = ProcedureName(setup.RouteSid);
  SetData.SidTrans = CheckLast(setup.RouteSidFixes);
  AddWpt("1> " + setup.RouteSidFixes);
  UpdateGuidance();
}

void InsertEnRoute() {
  AddWpt("R> " + setup.RouteAirways);
  UpdateGuidance();
}

void InsertArrival() {
  UpdateGuidance();
  SetData.StarName = ProcedureName(setup.RouteStar);
  SetData.StarTrans = PadText(setup.RouteStarFixes, 1);
  AddWpt("X>  " + setup.RouteStarFixes);
  UpdateGuidance();
}

void InsertRoute(const std::string& words) {
  // The destructor lowers the flag on the early return too.
  struct Loading {
    Loading() { routes.CoRouteLoading = true; }
    ~Loading() { routes.CoRouteLoading = false; }
  } const loading;
  // No part was recognised, so the words go in as one line, and RouteModified and ActiveLeg are
  // left as they are.
  if (setup.RouteSidFixes.empty() && setup.RouteAirways.empty() && setup.RouteStarFixes.empty()) {
    ShowPage("INIT");
    return AddWpt("R> " + words);
  }
  SetData.RouteModified = true;
  SetData.ActiveLeg = 1;
  if (!setup.RouteSid.empty()) InsertDeparture();
  if (!setup.RouteAirways.empty()) InsertEnRoute();
  if (!setup.RouteStar.empty()) InsertArrival();
}

bool Load(const CompanyRoute& route) {
  const int origin = FindFirstRecord(route.Origin.Trim());
  // Nothing has been changed yet, and the entry is still in the scratchpad.
  if (origin == 0) return false;
  // A key between the parts could bring the other plan on display, and each would get half of the route.
  const platform::EventsHeld held;
  // The entry leaves the scratchpad here, so text found there at the end came up during the load
  // and is not overwritten by the message.
  const std::string name = TakeEntry();
  ShowPage("ROUTE");
  const bool whole = CheckRoute(route.Words, route.Origin, route.Destination);
  BeginFlight();
  SetData.CoRouteName = name;
  SetOriginFrom(navdata.Navaids[origin]);
  // Kept even if no record is found; the destination is then not set from the database, and the
  // message below reports it.
  SetData.DestIcao = route.Destination;
  const bool fourLetters = route.Destination.Trim() == route.Destination.Full();  // with fewer it would be a beacon
  const int destination = fourLetters ? FindFirstRecord(route.Destination.Full()) : 0;
  if (destination != 0) SetDestinationFrom(navdata.Navaids[destination]);
  InsertRoute(route.Words);
  SetData.RouteActivated = true;
  ShowPage("INIT");
  // Nobody reads the log before a flight. A word that gave no leg may have been answered already.
  if ((!whole || destination == 0) && side.ScratchText.empty()) AddMsg(msg::kNotInDataBase, 1);
  return true;
}

}  // namespace

// true only if a route was loaded. "AUTO", "TEST", an unknown name and a turn that is not granted
// all give false.
bool CheckCoRouteFile() {
  const SetupTurn turn;
  if (!turn) return false;
  const std::string entry(TrimEnd(side.ScratchText));
  // The entry stays trimmed in the scratchpad even when nothing is loaded.
  side.ScratchText = entry;
  if (entry.empty() || entry == "AUTO") return false;
  for (const platform::Found& found : platform::List(std::string(kFolder) + kFiles)) {
    platform::TextIn file;
    if (!file.Open(kFolder + found.name)) {
      // A file that does not open is logged, and the others are still searched.
      WriteLog("Not read: " + (kFolder + found.name));
    } else if (entry == "TEST") {
      CheckRoutes(file);
    } else if (const auto route = FindRoute(file, entry)) {
      // The first match decides: if its origin is unknown, Load fails and later files are not
      // tried.
      return Load(*route);
    }
  }
  return false;
}
