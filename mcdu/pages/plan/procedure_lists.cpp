/*
 * Settles the scroll offset of the SID and STAR lists and formats their entries, runway lengths
 * and ILS data. A builder first limits side.ProcScroll, then FixProcRows copies it, and EntryOfRow
 * turns rows into entries by that copy, so a later change of the offset does not move the rows
 * already drawn.
 */
#include "mcdu/pages/plan/procedure_lists.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/runways.h"
#include "mcdu/labels/markup.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

void LimitProcScroll() {
  side.ProcScroll = std::max<int16_t>(side.ProcScroll, 0);
  screen.ScrollMarks = side.ProcScroll == 0 ? "^" : "^$";
}

void LimitProcScroll(int entries) {
  constexpr int kLastRow = 3;
  const int farthest = entries - kLastRow;
  // A list of 8 gives 5, which puts entry 8 on row 3. With fewer than 3 entries farthest is
  // negative, so the call that raises the offset to 0 has to come after this line.
  side.ProcScroll = static_cast<int16_t>(std::min<int>(side.ProcScroll, farthest));
  LimitProcScroll();
  if (side.ProcScroll == farthest && farthest > 0) screen.ScrollMarks = "$";
}

void FixProcRows() {
  side.ProcEntriesAbove = side.ProcScroll;
}

int EntryOfRow(int row) {
  return side.ProcEntriesAbove + row;
}

std::string LeftEntry(const std::string& name, bool chosen) {
  return (chosen ? " " : "{") + PlainText(name);
}

std::string RightEntry(const std::string& name, bool chosen) {
  return PlainText(name) + (chosen ? " " : "}");
}

std::string RunwayLengthText(std::string_view entry) {
  constexpr double kFeetPerMetre = 3.28, kStep = 100;  // ft
  const int index = RunwayIndex(entry);
  if (!navdata.Runways.Has(index)) return "";
  const double feet = navdata.Runways[index].Length;
  // Both units are rounded down: 11483 ft becomes 3500M or 11400FT.
  if (SetData.WeightUnits) return SignedText(std::floor(feet / kFeetPerMetre)) + "M";
  return SignedText(std::floor(feet / kStep) * kStep) + "FT";
}

std::string IlsCourseText(const NavaidRec& ils) {
  return Format(MagneticCourse(ils), "000");
}

std::string IlsStationText(const NavaidRec& ils) {
  return PlainText(ils.Ident.Str()) + "/" + Format(ils.Freq, "000.00");
}

std::string ProcBottomLine() {
  return ifexec() ? "[tl6]&am{ERASE[tr6]&amINSERT*" : "[tl6]<RETURN";
}
