// LAT REV FROM the origin, the destination, a waypoint and the present position.
#include <cstdlib>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

std::string Title() {
  return side.ShowSecondary ? "[cls][tit]SEC LAT REV FROM" : "[cls][tit]LAT REV FROM";
}

std::string Airport(const Text<4>& icao) {
  return "   [pag]&gr" + Icao(icao) + "   ";
}

// The indent shifts the position to the right: callers pass 9 for airports and the present
// position, 4 for a waypoint.
std::string Position(size_t indent, double lat, double lon) {
  return "[sl1]&gr" + std::string(indent, ' ') + LatText(lat) + "/" + LonText(lon);
}

std::string AlternateAndReturn() {
  const std::string enable = IdentSet(SetData.AltnIcao) ? "[sl4]&bl ENABLE[tl4]&bl{ALTN" : "";
  return enable + "[tl5]<ALTN[tl6]<RETURN";
}

// The sign tells the side: 5 gives "R5" and -5 gives "L5", while 0 leaves the empty entry field.
std::string Offset(int miles) {
  return miles == 0 ? "`   ]" : (miles > 0 ? "R" : "L") + NumText(std::abs(miles));
}

}  // namespace

// The title is written out here and does not come from Title(), so side.ShowSecondary makes no
// difference to this page.
void BuildLatRevOrigin() {
  screen.PageText = "[cls][tit]LAT REV FROM" + Airport(SetData.OrigIcao) +
                    Position(9, SetData.OrigLat, SetData.OrigLon) +
                    "[tl1]<DEPARTURE[sr3]NEXT WPT[tr3]&bl`    ][tl6]<RETURN";
}

void BuildLatRevDestination() {
  screen.PageText = Title() + Airport(SetData.DestIcao) + Position(9, SetData.DestLat, SetData.DestLon) +
                    "[tr1]ARRIVAL>[sr3]NEXT WPT [tr3]&bl`    ]" + AlternateAndReturn();
}

// SetData.SelectedLeg must name an entry of plan.FlightLegs before this runs, since it serves as
// the index just as it stands. The same holds for BuildLatRevPpos.
void BuildLatRevWaypoint() {
  const LegRec& leg = plan.FlightLegs[SetData.SelectedLeg];
  const std::string degrees = std::string("`  ]") + screen.DegreeMark + "/";
  std::string& page = screen.PageText;
  page = Title() + "     [pag]&gr" + Plain(leg.Ident) + Position(4, leg.Lat, leg.Lon);
  page += "[sl2] OFFSET[tl2]&bl" + Offset(leg.Offset);
  page += "[sr2]LL XING/INCR/NO[tr2]&bl" + degrees + degrees + "`]";
  page += "[sr3]NEXT WPT [tr3]&bl`    ][sr4]NEW DEST [tr4]&bl`    ][tl3]<HOLD[tr5]AIRWAYS>" + AlternateAndReturn();
}

void BuildLatRevPpos() {
  const LegRec& leg = plan.FlightLegs[SetData.SelectedLeg];
  screen.PageText = "[cls][tit]LAT REV FROM PPOS[pag] " + Position(9, leg.Lat, leg.Lon) +
                    "[sl2] OFFSET[tl2]&bl` ][sr3]NEXT WPT [tr3]&bl`    ][tl3]&gr<HOLD[tl6]<RETURN";
}
