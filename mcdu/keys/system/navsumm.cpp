// TEMP/SUPP SUMMARY, where stored waypoints are deleted.
#include <string>

#include "mcdu/common/files/nav_files.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"

namespace {

// A deleted waypoint keeps its place in the file. false: that could not be written, and the waypoint stays.
bool DeleteStored(const std::string& ident) {
  const List<NavaidRec> before = navdata.SupNavaids;
  for (NavaidRec& stored : navdata.SupNavaids)
    if (stored.Ident == ident) stored.Ident = std::string(1, '\0');
  if (WriteSupNavaids()) return true;
  navdata.SupNavaids = before;
  return false;
}

}  // namespace

bool NavSummaryKeys(int key) {
  if (key == L6) {
    plan.FoundNavs.Clear();
    ShowPage("NAVDATA");
    return true;
  }
  if (key < R1 || key > R5) return false;
  const int line = LineOf(key);
  const bool offered = !ShownText(&ScreenFields::tr, line).empty();
  if (offered && !DeleteStored(ShownText(&ScreenFields::tl, line))) return false;
  ShowPage("NAVSUMM");
  return true;
}
