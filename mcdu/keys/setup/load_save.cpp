// SAVE COROUTE: the plan goes into files and comes from the simulator's.
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/setup/sim_plans.h"
#include "mcdu/setup/text_route.h"
#include "mcdu/state/session.h"
#include "mcdu/state/stored.h"

namespace {

constexpr char kNotActivated[] = "FP NOT ACTIVATED";

bool BeginsAName(char first) {
  return first != 0 && first != ' ' && first != kBox;
}

void SaveCompanyRoute() {
  std::string name = SetData.CoRouteName.Str();
  // A shorter name would never be listed or loaded again.
  if (name.size() < kShortestRouteName || !BeginsAName(name.front())) name = NameOfAirports();
  if (!BeginsAName(name.front())) return Refuse("NO NAME ENTERED");
  if (SaveRouteAs(name)) ShowInPlaceOf("LOADSAV", "INIT");
}

// The text files have no way to say that an airport is missing.
bool IsActivated() {
  return SetData.RouteModified && BothAirportsSet();
}

std::string Outcome(bool saved) {
  return saved ? "FP SAVED" : kErrorSavingPlan;
}

std::string SaveTextRoute() {
  return IsActivated() ? Outcome(WriteTextRoute("1qxflight.sbp")) : kNotActivated;
}

std::string SaveSimPlan() {
  if (!IsActivated()) return kNotActivated;
  return session.FsPath.empty() ? kNoSimFolder : Outcome(ShareSimPlan());
}

}  // namespace

bool LoadSaveKeys(int key) {
  switch (key) {
    case L1:
      SaveCompanyRoute();
      break;
    case L4:
    case L5:
      ShowError(key == L4 ? SaveTextRoute() : SaveSimPlan());
      ShowInPlaceOf("LOADSAV", "INIT");
      break;
    case R1:
      BeginFlight(false);
      ShowInPlaceOf("LOADSAV", "INIT");
      break;
    case R3:
      ShowPage("PRESET");
      break;
    case R4:
      if (const std::string answer = ImportSimPlan(); !answer.empty()) ShowError(answer);
      break;
  }
  return true;
}
