// NAV DATA: a look at one airport, navaid or fix of the database, and a waypoint of the pilot's own while it is
// defined.
#include "mcdu/pages/system/navdata.h"

#include <cmath>
#include <string>

#include "mcdu/common/magvar.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

namespace {

// Not at every refresh, or nothing could be typed.
void EmptyScratchpadOnArrival() {
  // ShowPage copies CurrentPage to PrevPage before setting the new name, so the two are equal when
  // a page is merely shown again.
  if (pages.PrevPage != side.CurrentPage) side.ScratchText.clear();
}

// A box as the first character marks a text not yet entered. It is shown as five boxes, whatever
// the length of the field.
template <size_t N>
std::string TextOrBoxes(const Text<N>& text) {
  return text.First() == kBox ? Boxes(5) : Plain(text);
}

std::string NameAndPosition(const std::string& kind, const NavaidRec& record) {
  return "[sl1]_3_" + kind + " IDENT[tl1]" + TextOrBoxes(record.Ident) + "[tl2]" + TextOrBoxes(record.Name) +
         "[sl3]_3_LATITUDE[tl3]" + LatTextPlain(record.Lat) + "[sr3]LONGITUDE_3_[tr3]" + LonTextPlain(record.Lon);
}

std::string Variation(const NavaidRec& record) {
  // West counts as positive, and the letter replaces the sign: -4.5 reads E 04.5.
  const float west = GetMagVar(record.Lat, record.Lon);
  return (west >= 0 ? "W " : "E ") + Format(std::abs(west), "00.0");
}

std::string Elevation(float feet) {
  return "[sr4]ELEVATION_3_[tr4]" + SignedText(feet) + " FT";
}

// NEXT appears only when a later entry has the same ident.
std::string BackAndNext(const List<int32_t>& index) {
  return NextOfSameIdent(index) != 0 ? "[tl6]< NAV DATA[tr6]&yeNEXT >" : "[tl6]< NAV DATA";
}

bool PositionEntered(const NavaidRec& record) {
  return record.Lat != kNoLatitude && record.Lon != kNoLongitude;
}

}  // namespace

// Returns the first entry in the index with the same ident and a higher number than the one on
// display, or 0 for none. With one ident at 120 and 450, 120 leads to 450 and 450 leads to 0, so
// the search does not wrap round.
int32_t NextOfSameIdent(const List<int32_t>& index) {
  const Text<5> ident = navdata.Navaids[side.NavDataEntry].Ident;
  for (const int32_t entry : index)
    if (entry > side.NavDataEntry && navdata.Navaids[entry].Ident == ident) return entry;
  return 0;
}

// Entry 0 of SupNavaids is the waypoint being defined. It needs both coordinates and an ident; a
// missing name does not hold it up.
bool WorkEntryComplete() {
  const NavaidRec& work = navdata.SupNavaids[0];
  return PositionEntered(work) && work.Ident.First() != kBox;
}

void BuildNavData() {
  screen.PageText =
      "[clr][tit]_5_NAV DATA[pag] [sl1]_3_WPT IDENT[sr1]NAVAID IDENT_3_[sl2]_3_AIRPORT IDENT"
      "[tl1]-----[tl2]---- [tr1]-----[tr5]SUMMARY>[tl6]<INDEX[tr6]AREAS SELECT>";
}

void BuildAirportData() {
  EmptyScratchpadOnArrival();
  const NavaidRec airport = navdata.Navaids[side.NavDataEntry];
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_REF NAV DATA[pag] " + NameAndPosition("AIRPORT", airport) + Elevation(airport.Elevation);
  text += "[sl4]_3_MAG VAR[tl4]" + Variation(airport) + "[tl6]< NAV DATA[tr6]RUNWAYS >";
}

void BuildNavaidData() {
  constexpr float kHighestVor = 120;  // MHz; what lies above is an NDB's kHz
  constexpr float kHighestLowClass = 80;
  EmptyScratchpadOnArrival();
  const NavaidRec navaid = navdata.Navaids[side.NavDataEntry];
  // The frequency alone tells the kinds apart: 113.9 is a VOR and 350 an NDB.
  const bool ndb = navaid.Freq > kHighestVor;
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_REF NAV DATA" + NameAndPosition("NAVAID", navaid);
  // For a navaid the class is taken from Elevation, while its height is in NavElevation.
  text +=
      std::string("[sr2]CLASS_3_[tr2]") + (ndb ? "NDB " : "VOR ") + (navaid.Elevation > kHighestLowClass ? "HI" : "LO");
  text += "[sl4]_3_FREQ[tl4]";
  // The elevation is part of the VOR branch only, so an NDB shows none.
  text += ndb ? Format(navaid.Freq, "####.0") : Format(navaid.Freq, "###.00") + Elevation(navaid.NavElevation);
  text += "[sl5]_3_MAG VAR[tl5]" + Variation(navaid) + BackAndNext(navdata.NavaidIndex);
}

void BuildFixData() {
  EmptyScratchpadOnArrival();
  const NavaidRec fix = navdata.Navaids[side.NavDataEntry];
  // NEXT searches the index of fixes here and that of navaids on the navaid page, so it stays
  // within one kind.
  screen.PageText = "[clr][tit]_5_REF NAV DATA" + NameAndPosition("WPT", fix) + "[sl4]_3_MAG VAR[tl4]" +
                    Variation(fix) + BackAndNext(navdata.FixIndex);
}

void BuildNewWaypoint() {
  EmptyScratchpadOnArrival();
  const NavaidRec& work = navdata.SupNavaids[0];
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_REF NAV DATA SUPP" + NameAndPosition("WPT", work) + "[sl4]_3_MAG VAR[tl4]";
  // Until both coordinates are in, they hold marker values that would give a meaningless
  // variation.
  if (PositionEntered(work)) text += Variation(work);
  text += "[tl6]< NAV DATA";
  // SAVE waits for the ident as well, so it can be absent when the variation already shows.
  if (WorkEntryComplete()) text += "[tr6]&yeSAVE >";
  // The page works on SupNavaids[0], so no database entry stays chosen after it.
  side.NavDataEntry = 0;
}

void BuildNavAreas() {
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_NAV DATA SELECT[tl1]<N. AMERICA[tl2]<S. AMERICA[tl3]<EUROPE[tr1]AFRICA>[tr2]ASIA>[tr3]PACIFIC>";
  // The small line above each of the six areas gets the same fixed text, three on either side.
  for (const char* column : {"sl", "sr"})
    for (int line = 1; line <= 3; ++line) text += Tag(column, line) + "A C T I V E";
  text += "[tl6]<NAV DATA";
}
