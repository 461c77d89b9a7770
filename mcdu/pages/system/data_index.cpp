// The two DATA INDEX pages.
#include "mcdu/pages/builders.h"
#include "mcdu/state/screen.h"

// Writes the two index pages as fixed texts into screen.PageText, reading no other state. Each
// assignment replaces the whole text, so nothing of the page shown before is carried over.
void BuildData() {
  screen.PageText =
      "[clr][tit]DATA INDEX[pag]1/2}"
      "[sl1] POSITION[tl1]<MONITOR[sl2] IRS[tl2]<MONITOR[sl3] GPS[tl3]<MONITOR[tl4]<A/C STATUS"
      "[sl5] CLOSEST[tl5]<AIRPORTS[sl6] EQUITIME[tl6]<POINT"
      "[sr5]PRINT [tr5]FUNCTION>[sr6]AOC [tr6]FUNCTION>";
}

void BuildData2() {
  screen.PageText =
      "[clr][tit]DATA INDEX[pag]&wh2/2}"
      "[tl1]<WAYPOINTS[tl2]<NAVAIDS[tl3]<RUNWAYS[tl4]<ROUTES"
      "[sl5] ACTIVE F-PLN[tl5]<WINDS[sl6] SEC F-PLN[tl6]<WINDS"
      "[sr1]PILOTS [tr1]WAYPOINTS>[sr2]PILOTS [tr2]NAVAIDS>[sr3]PILOTS [tr3]RUNWAYS>[sr4]PILOTS [tr4]ROUTES>";
}
