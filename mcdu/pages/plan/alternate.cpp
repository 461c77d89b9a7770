// The alternate airport: the choice of it, the route to it, and the distance to any airport.
#include <algorithm>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/editing/destination.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// Builds three pages, each of which replaces screen.PageText: the list of alternates, the proposed
// route to the chosen one, and the distance to an airport whose ident is typed. The last of these
// takes its ident from the scratchpad while it is drawn and remembers the airport here, so it
// stays on show at later drawings. Distances and tracks start at the aircraft's present position.
int shownOnAlt2 = 0;  // index in Navaids; 0 = none

// NM. To an airport nearby the way down counts too.
double DistanceToLand(const NavaidRec& airport) {
  constexpr double kNearby = 150, kFeetDownPerMile = 400;
  const double distance = GCDistance(aircraft.AcLat, aircraft.AcLon, airport.Lat, airport.Lon);
  // At 60 NM and 10000 ft the descent adds 25, which makes 85. From 150 NM on, the plain distance
  // is returned.
  return distance < kNearby ? distance + aircraft.AcRadarAlt / kFeetDownPerMile : distance;
}

std::string Candidate(int line, const NavaidRec& airport) {
  const double track = CourseTo(aircraft.AcLat, aircraft.AcLon, airport.Lat, airport.Lon);
  // The alternate already chosen has a blank where the others have the selection mark.
  return Tag("tl", line) + (Contains(SetData.AltnIcao, airport.Ident.Trim()) ? " " : "{") + Plain(airport.Ident) +
         Tag("tr", line) + "|sm" + FormatNum(track, "000") + " " + FormatNum(DistanceToLand(airport), "   #") + "NM" +
         Tag("tc", line) + "|sm  2.0";
}

// The page looks for the ident as it is typed. A message is no entry.
void TakeTypedIdent() {
  if (side.ScratchText.empty() || Contains(side.ScratchText, " ")) return;
  const List<NavaidRec>& navaids = navdata.Navaids;
  // The ident must match exactly, and the first record that bears it wins.
  const auto found = std::find_if(navaids.begin(), navaids.end(),
                                  [](const NavaidRec& record) { return record.Ident == side.ScratchText; });
  // The list counts from 1, hence the added 1, and 0 stays free for no airport. An unknown ident
  // therefore also drops the airport shown before.
  shownOnAlt2 = found == navaids.end() ? 0 : static_cast<int>(found - navaids.begin()) + 1;
  // The text is cleared once it has been used; an ident that was not found stays for the pilot to
  // correct.
  if (shownOnAlt2 != 0) side.ScratchText.clear();
}

}  // namespace

void BuildAlternates() {
  std::string& page = screen.PageText;
  page = "[clr][tit]&grALTERNATES FOR " + Icao(SetData.DestIcao) + "[pag] [sl1]ALTN[sr1]CO RTE";
  page += IdentSet(SetData.AltnIcao) ? "[tl1]&gr" + Plain(SetData.AltnIcao) : "[tl1]&yeNONE";
  page += "[sr2]EXTRA TRK   DIST";
  for (int line = 2; line <= 4; ++line) {
    const int airport = plan.Alternates[static_cast<size_t>(line - 1)];
    if (navdata.Navaids.Has(airport)) page += Candidate(line, navdata.Navaids[airport]);
  }
  page += "[sr5]OTHER ALTN  [tl5] `  ]";
  // A pending change must be erased or inserted, so those prompts take the place of RETURN.
  page += AlternatePending() ? "[tl6]&am{ERASE[tr6]&amINSERT*" : "[tl6]<RETURN";
}

void BuildAlternateRoute() {
  // Drawing this page also stores the pair: both idents at full width, destination first, with
  // nothing between them.
  SetData.AltnText = std::string(SetData.DestIcao.Full()).append(SetData.AltnIcao.Full());
  const std::string from = Icao(SetData.DestIcao), to = Icao(SetData.AltnIcao);
  const List<LegRec>& legs = routes.ProposedAltnLegs;
  std::string& page = screen.PageText;
  page = "[clr][tit]" + from + "/" + to + "[pag]1/1[tl1]&gr" + from + to + "01[tl2]|sm DIR";
  // The first and last legs are read below, so an empty proposal has to be handled apart.
  if (legs.Empty()) {
    page += "[ti2][tr2]&gr";
  } else {
    // The first leg stands in the middle, the airway beside it, and the last leg on the right.
    page += "[tc2]&gr" + PlainText(legs[1].Ident.Str()) + "[ti2]" + PlainText(routes.AltViaAirway) + "[tr2]&gr" +
            PlainText(legs[legs.Last()].Ident.Str());
  }
  page += "[tl6]<RETURN[tr6]&amINSERT*";
}

void BuildAlternateDest() {
  TakeTypedIdent();
  std::string& page = screen.PageText;
  page = "[clr][tit]_5_ALTERNATE DEST";
  // Without a known airport the page is just its title and the way back to the index.
  if (navdata.Navaids.Has(shownOnAlt2)) {
    const NavaidRec& airport = navdata.Navaids[shownOnAlt2];
    page += "[sl1]_3_ALTN[sc1]_3_VIA[sr1]TRIP ALT_3_[tl1]" + Plain(airport.Ident) + "[tc1]DIRECT[tr1]FL200";
    page += "[sl2]_3_DTG[sl3]_3_ETA[sl4]_3_FUEL[tl5]< DIRECT-TO[tl2]" + Format(DistanceToLand(airport), "#.0");
  }
  page += "[tl6]<INDEX";
}
