// ENTRY POINTS and AIRWAY SEGMENTS: the candidates of the last airway lookup.
#include <algorithm>
#include <cmath>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/paging.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// Lists the airways in routes.AwyEntries page by page, as entry points or as segments depending on
// the kind of the first record. BuildAirwayChoices shortens the shared list itself before it
// counts pages, so the page count and the slots refer to what is left. side.AwyPage selects the
// page.
constexpr int kMostListed = 50, kLines = 5;

// Candidates that lead away from the destination have no text, and stand last.
void TrimList(List<AwyEntryRec>& list) {
  // Works back from the end, so a record without text that has a filled one behind it stays. An
  // empty list ends the loop at once.
  int last = std::min(list.Last(), kMostListed);
  while (last > 0 && list[last].Text.Blank()) --last;
  list.Resize(last);
}

std::string Candidate(int slot, const AwyEntryRec& entry, bool entryPoint) {
  const std::string_view text = entry.Text.Trim();
  // The name is what stands before the ">", or the whole text if there is none.
  const std::string name = PlainText(std::string(TrimEnd(text.substr(0, text.find('>')))));
  // Cut down to tenths, not rounded: 12.37 becomes 12.3.
  std::string values = SignedText(std::floor(entry.Dist * 10) / 10) + " NM";
  if (entryPoint) {
    // The course is measured from the origin airport, not from the aircraft.
    values += Format(CourseTo(SetData.OrigLat, SetData.OrigLon, entry.Lat, entry.Lon), " 000");
    values += Format(entry.Turn, " 000");
  }
  if (slot <= kLines) return Tag("tl", slot) + name + Tag("sl", slot) + "_3_" + values;
  return Tag("tr", slot - kLines) + name + Tag("sr", slot - kLines) + values + (entryPoint ? "_3_" : " _3_");
}

}  // namespace

void BuildAirwayChoices() {
  List<AwyEntryRec>& list = routes.AwyEntries;
  TrimList(list);
  if (side.AwyPage == 0) side.AwyPage = 1;
  // Emptiness is tested first, since an empty list has no first record to ask.
  const bool entryPoints = list.Empty() || list[1].Kind == "E";
  const int pageCount = PagesFor(list.Last(), kAirwaysOnPage), before = (side.AwyPage - 1) * kAirwaysOnPage;
  screen.PageText = std::string("[clr][tit]") + (entryPoints ? "ENTRY POINTS" : "AIRWAY SEGMENTS") + "[se6][pag]" +
                    NumText(side.AwyPage) + "/" + NumText(pageCount) + "[tl6]< ROUTE";
  // The slots stop at the end of the list, which leaves the rest of the last page blank.
  for (int slot = 1; slot <= kAirwaysOnPage && list.Has(before + slot); ++slot)
    screen.PageText += Candidate(slot, list[before + slot], entryPoints);
}
