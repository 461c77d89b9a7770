// CO ROUTE: the saved routes that the company route key has listed.
#include "mcdu/pages/builders.h"
#include "mcdu/pages/name_list.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

void BuildCoRoutes() {
  screen.PageText = "[clr][tit]_5_CO ROUTE[pag]}" + NameLines(routes.CoRouteList, side.CoRoutePage);
  if (routes.CoRouteList.Last() > kNamesOnPage) screen.PageText += "[tr6]MORE>";
}
