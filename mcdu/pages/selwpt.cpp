// DUPLICATE NAMES and SIM.
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/texts.h"
#include "mcdu/display/markup.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/state.h"

namespace {

std::string WholeDegrees(double angle, const char* pattern) {
  // Rounding the absolute value cuts toward zero: -0.5 gives 0, and the letter S or W that the
  // caller adds keeps the side.
  return Format(std::floor(std::abs(angle)), pattern);
}

std::string Candidate(const std::string& line, const NavaidRec& record) {
  // The distance is measured from the aircraft's present position, so it changes when the page is
  // built again. It is cut to whole miles: 12.9 shows as 12.
  const double distance = GCDistance(guidance.AcLat, guidance.AcLon, record.Lat, record.Lon);
  std::string text = "[tl" + line + "]&lb*" + PlainText(record.Ident.Str());
  text += "[sl" + line + "] " + FormatNum(std::floor(distance), "    0") + "NM";
  text += "[tr" + line + "]&lg" + WholeDegrees(record.Lat, "00") + (record.Lat >= 0 ? "N/" : "S/") +
          WholeDegrees(record.Lon, "000") + (record.Lon >= 0 ? "E " : "W ");
  // Zero or less means that the record has no frequency to show.
  if (record.Freq > 0) text += Format(record.Freq, "000.00");
  return text;
}

}  // namespace

void BuildSelWpt() {
  constexpr int kLines = 6;
  const int before = (flightplan.SelWptPage - 1) * 5;
  pages.PageText = "[clr][tit]DUPLICATE NAMES[sr1]LAT/LONG  FREQ ";
  // The loop ends at the sixth line or at the first entry that is missing.
  for (int line = 1; line <= kLines && flightplan.FoundNavs.Has(before + line); ++line)
    pages.PageText += Candidate(std::to_string(line), flightplan.FoundNavs[before + line]);
  pages.PageText += "[pag] ";
}

void BuildSim() {
  pages.PageText = "[clr][tit]_5_SIM[sl1]_3_VIA MCP[pag]1/1";
  pages.PageText += SetData.SimViaMcp ? "[tl1]< ON" : "[tl1]< OFF";
}
