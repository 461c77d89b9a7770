// TEMP/SUPP SUMMARY: the temporary waypoints of the plan, then those that the pilot has stored.
#include <algorithm>
#include <string>
#include <utility>

#include "mcdu/common/paging.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

namespace {

constexpr int kOnPage = 5;
// These numbers are also sort keys: 0 before 1 puts the temporary waypoints ahead of the stored
// ones.
constexpr float kTemporary = 0, kStored = 1;  // in NavElevation of a list entry

NavaidRec Entry(std::string_view ident, std::string_view name, float source) {
  NavaidRec entry;
  entry.Ident = ident;
  entry.Name = name;
  entry.NavElevation = source;
  return entry;
}

List<NavaidRec> Summary() {
  List<NavaidRec> list;
  for (const LegRec& leg : plan.FlightLegs) {
    // The ident is tested trimmed, but the entry gets the full text.
    if (IsTemporaryWaypoint(leg.Ident.Trim())) list.Add(Entry(leg.Ident.Full(), leg.Name.Full(), kTemporary));
  }
  for (const NavaidRec& stored : navdata.SupNavaids) {
    // An ident that begins with a zero character marks an unused record, which gets no line.
    if (stored.Ident.First() == 0) continue;
    list.Add(Entry(stored.Ident.Full(), LatTextPlain(stored.Lat) + " " + LonTextPlain(stored.Lon), kStored));
  }
  // Sorts by source first, then by ident; entries equal in both keep the order in which they were
  // added.
  std::ranges::stable_sort(list, {},
                           [](const NavaidRec& entry) { return std::pair(entry.NavElevation, entry.Ident.Full()); });
  return list;
}

}  // namespace

void BuildNavSummary() {
  // The list is kept in plan.FoundNavs, and the lines below read it from there.
  const List<NavaidRec>& list = plan.FoundNavs = Summary();
  const int pageCount = PagesFor(list.Last(), kOnPage);
  // A shorter list can leave the page number behind its end; the display then returns to the first
  // page.
  if (side.NavSummPage >= pageCount) side.NavSummPage = 0;

  std::string& text = screen.PageText;
  text = "[clr][tit]_5_TEMP/SUPP SUMMARY[tl6]< NAV DATA[pag]" + SignedText(side.NavSummPage + 1) + "/" +
         NumText(pageCount);
  // Pages count from 0 and entries from 1: page 1 starts at 1 * 5 + 1 = 6.
  for (int line = 1, i = side.NavSummPage * kOnPage + 1; line <= kOnPage && list.Has(i); ++line, ++i) {
    const bool stored = list[i].NavElevation == kStored;
    text += Tag("tl", line) + Plain(list[i].Ident) + Tag("tc", line) + Plain(list[i].Name);
    if (line == 1 || list[i - 1].NavElevation != list[i].NavElevation)
      text += Tag("sl", line) + (stored ? "_3_SUPPLEMENTARY" : "_3_TEMPORARY");
    if (stored) text += Tag("tr", line) + "DEL >";
  }
}
