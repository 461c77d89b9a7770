// CO ROUTE: a saved route is chosen.
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/pages/name_list.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"

bool CoRouteKeys(int key) {
  if (key == R6) {
    ++side.CoRoutePage;
    ShowPage("CORTES");
    return true;
  }
  if (key < L1 || key == L6 || key > R6) return false;
  // L6 chooses no route, so the right keys move up by one: on page 0, L5 is entry 5, R1 (7) is 6
  // and R5 (11) is 10.
  const int entry = side.CoRoutePage * kNamesOnPage + (key < L6 ? key : key - 1);
  if (!routes.CoRouteList.Has(entry)) return true;
  LoadListedRoute(entry);
  ShowPage("INIT");
  return true;
}
