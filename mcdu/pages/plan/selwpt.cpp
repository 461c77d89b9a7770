// DUPLICATE NAMES.
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"

namespace {

std::string WholeDegrees(double angle, const char* pattern) {
  // The sign goes before the rounding, so -33.9 gives 33; rounding down first would give 34. The
  // caller shows the sign as N/S or E/W.
  return Format(std::floor(std::abs(angle)), pattern);
}

std::string Candidate(int line, const NavaidRec& record) {
  const double distance = GCDistance(aircraft.AcLat, aircraft.AcLon, record.Lat, record.Lon);
  std::string text = Tag("tl", line) + "&lb*" + PlainText(record.Ident.Str());
  text += Tag("sl", line) + " " + FormatNum(std::floor(distance), "    0") + "NM";
  text += Tag("tr", line) + "&lg" + WholeDegrees(record.Lat, "00") + (record.Lat >= 0 ? "N/" : "S/") +
          WholeDegrees(record.Lon, "000") + (record.Lon >= 0 ? "E " : "W ");
  // A record without a frequency ends after its position.
  if (record.Freq > 0) text += Format(record.Freq, "000.00");
  return text;
}

}  // namespace

void BuildSelWpt() {
  constexpr int kLines = 6;
  const int before = (plan.SelWptPage - 1) * 5;
  screen.PageText = "[clr][tit]DUPLICATE NAMES[sr1]LAT/LONG  FREQ ";
  // Has is asked before the entry is read, and the first missing entry ends the page, so a short
  // list leaves the lower lines empty.
  for (int line = 1; line <= kLines && plan.FoundNavs.Has(before + line); ++line)
    screen.PageText += Candidate(line, plan.FoundNavs[before + line]);
  screen.PageText += "[pag] ";
}
