/*
 * Exchanges flight plans with the simulator through a folder at the root that ShareRoot cuts from
 * session.FsPath. On import the newest file there is found, read and checked before the old flight
 * is given up, and then TakePlan fills SetData and the legs. On export the plan is written
 * locally, copied to the folder, and only then is its predecessor deleted.
 */
#include "mcdu/setup/sim_plans.h"

#include <string>
#include <vector>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/messages.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/setup/setup_turn.h"
#include "mcdu/setup/sim_plan_file.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/session.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"

namespace {

// "C:\" or "\\COMPUTER\"; empty when the simulator's folder has no such root.
std::string ShareRoot() {
  // The search starts at index 2 to skip the two leading backslashes of a computer name:
  // "\\PC1\fs\" gives "\\PC1\", and "C:\fs\" gives "C:\".
  const size_t end = session.FsPath.find('\\', 2);
  return end == std::string::npos ? "" : session.FsPath.substr(0, end + 1);
}

std::string PlanFolder() {
  return ShareRoot() + "fsplans\\";
}

void TraceFolders() {
  WriteLog("fspath=" + session.SimFolder);
  WriteLog("verified fspath=" + session.FsPath);
  WriteLog(session.FsPath + "flights\\myflts\\*.pln");
  WriteLog("---------------- shared fsplans folder");
}

// Its path; empty when there is none.
std::string NewestPlan() {
  if (ShareRoot().empty()) return "";
  const std::string pattern = PlanFolder() + "*.pln";
  platform::Found newest{};
  for (const platform::Found& file : platform::List(pattern)) {
    WriteLog("> " + PlanFolder() + file.name);
    // Of files with the same time, the one listed first stays.
    if (newest.name.empty() || file.modified > newest.modified) newest = file;
  }
  WriteLog("---------");
  WriteLog("fscomputer=" + ShareRoot());
  WriteLog(pattern);
  WriteLog(std::to_string(newest.modified) + " " + newest.name);
  return newest.name.empty() ? "" : PlanFolder() + newest.name;
}

// The file says where the airport is, the database how high.
NavaidRec AirportAt(const LegRec& waypoint) {
  NavaidRec airport = RecordOf(waypoint);
  // A result of 0 means not found; the elevation then stays as RecordOf gave it.
  if (const int found = FindAirport(Text<4>(waypoint.Ident.Trim()).Trim())) {
    airport.Elevation = navdata.Navaids[found].Elevation;
  }
  return airport;
}

// Needs at least two waypoints, which ReadSimPlan guarantees: the first becomes the origin and is
// no leg, the others are added as legs. Without a cruise altitude in the file, the one in SetData
// stays.
void TakePlan(const SimPlan& read) {
  List<LegRec>& legs = plan.FlightLegs;
  legs.Clear();
  if (read.CruiseAlt) SetData.CruiseAlt = *read.CruiseAlt;
  SetOriginFrom(AirportAt(read.Waypoints.front()));
  for (size_t i = 1; i < read.Waypoints.size(); ++i) legs.Add(read.Waypoints[i]);
  predictions.PredictionsDue = true;
  LegRec& last = legs[legs.Last()];
  SetDestinationFrom(AirportAt(last));
  // Asked for only after SetDestinationFrom, so that it describes the new destination. Only its
  // code and constraint are taken over; ident and position stay as the file gave them.
  const LegRec destination = DestinationLeg();
  last.Code = destination.Code;
  last.AltCstr = destination.AltCstr;
}

}  // namespace

std::string ImportSimPlan() {
  // Must live until the return, as a second request that comes in during the import is turned away
  // by it.
  const SetupTurn turn;
  if (!turn) return "";
  WriteLog("FlightPlanload");
  WriteLog(aircraft.LinkActive ? "Connected" : "Not Connected");
  if (session.FsPath.empty()) session.FsPath = session.SimFolder;
  TraceFolders();
  if (session.FsPath.empty()) return kNoSimFolder;
  const std::string path = NewestPlan();
  const std::optional<SimPlan> read = path.empty() ? std::nullopt : ReadSimPlan(path);
  if (!read) {
    AnswerRouteNotFound();
    return "";
  }
  // From here on the old flight is lost, so each way to fail lies above.
  BeginFlight();
  TakePlan(*read);
  ShowPage("INIT");
  return kDataFlushed;
}

bool ShareSimPlan() {
  constexpr double kLastCounted = 900;
  const std::string stem = "1qxflight";
  if (ShareRoot().empty()) return false;
  const std::vector<platform::Found> shared = platform::List(PlanFolder() + stem + "???.PLN");
  const double before = shared.empty() ? -1 : Val(shared.front().name.substr(stem.size(), 3));
  // 41 is followed by "042", no file (-1) by "000", and 901 by "000" again. The new name thus
  // differs from the old one, and the deletion below can't hit the new file.
  const std::string name = stem + FormatNum(before > kLastCounted ? 0 : before + 1, "000") + ".PLN";
  if (!WriteBytes(name, SimPlanText()) || !platform::Copy(name, PlanFolder() + name)) return false;
  if (!shared.empty()) platform::Delete(PlanFolder() + shared.front().name);
  return true;
}
