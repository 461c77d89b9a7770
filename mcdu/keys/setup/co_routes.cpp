// CO ROUTE: a saved route is chosen.
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/name_list.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"

bool CoRouteKeys(int key) {
  if (key == R6) {
    ++side.CoRoutePage;
    ShowPage("CORTES");
    return true;
  }
  if (!IsNameKey(key)) return false;
  const int entry = EntryAtKey(key, side.CoRoutePage);
  // A key beside an empty row counts as handled: it returns true, but no route is loaded and the
  // page stays as it is.
  if (!routes.CoRouteList.Has(entry)) return true;
  LoadListedRoute(entry);
  ShowPage("INIT");
  return true;
}
