// WIND: the forecast winds of climb, cruise and descent. They are kept for the pilot; the predictions fly without wind.
#include "mcdu/pages/performance/wind.h"

#include <algorithm>
#include <string>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/screen.h"

namespace {

// In the table itself, so that a key finds the wind that stands beside it.
void SortByAltitude() {
  constexpr int32_t kAboveAll = 99999;  // ft; of an empty line
  // This has to come before the sorting: a line without a speed may still hold an old altitude and
  // would otherwise land among the real winds.
  for (int line = 1; line <= kWindLines; ++line)
    if (WindOnLine(line).WindSpeed == 0) WindOnLine(line).WindAlt = kAboveAll;
  // Puts the lowest altitude first and the empty lines last. Comparing each pair is enough for so
  // few lines.
  for (int line = 1; line < kWindLines; ++line) {
    for (int later = line + 1; later <= kWindLines; ++later)
      if (WindOnLine(line).WindAlt > WindOnLine(later).WindAlt) std::swap(WindOnLine(line), WindOnLine(later));
  }
}

std::string Winds() {
  // Winds of the phase being flown are green.
  const std::string colour = flight.FlightPhase == ShownWindPhase() ? "&gr" : "";
  std::string text;
  bool entryOffered = false;
  for (int line = 1; line <= kWindLines; ++line) {
    const WindRec& wind = WindOnLine(line);
    if (wind.WindSpeed != 0) {
      text += Tag("tl", line) + colour + FormatNum(Norm360(wind.WindDir), "000") + screen.DegreeMark + "/" +
              FormatNum(wind.WindSpeed, "000") + "/" + AltText(wind.WindAlt);
    } else if (!std::exchange(entryOffered, true)) {
      // The first empty line alone offers an entry field: exchange returns false once and true
      // from then on.
      text += Tag("tl", line) + "&bl` ]" + screen.DegreeMark + "/` ]/` ]";
    }
  }
  return text;
}

}  // namespace

int16_t& ShownWindPhase() {
  // Lines count from 1, so row 0 of the table is free to hold the phase on display. The clamped
  // value is written back, so an unset 0 becomes climb, and callers can change the phase through
  // the reference.
  int16_t& phase = entries.WindTable[0][0].WindPhase;
  phase = std::clamp(phase, kClimbPhase, kDescentPhase);
  return phase;
}

WindRec& WindOnLine(int line) {
  // The row is the line and the column the phase, so one line number means a different wind after
  // a change of phase.
  return entries.WindTable[static_cast<size_t>(line)][static_cast<size_t>(ShownWindPhase())];
}

void BuildWind() {
  // Sorting comes first, because Winds draws the lines in table order.
  SortByAltitude();
  const int phase = ShownWindPhase();
  const std::string name = phase == kClimbPhase ? "CLIMB" : phase == kCruisePhase ? "CRUISE" : "DESCENT";
  std::string& text = screen.PageText;
  text = "[clr][tit]" + name + " WIND[pag] [sl1]TRU WIND/ALT[sr1]HISTORY ";
  // Climb has no phase before it and descent none after it; cruise offers both prompts.
  if (phase != kClimbPhase) text += "[sr4]PREV [tr4]PHASE>";
  if (phase != kDescentPhase) text += "[sr5]NEXT [tr5]PHASE>";
  text += "[sl6]&am UPDATE[tl6]&am{CANCEL[sr6]&amUPDATE [tr6]&amINSERT*";
  text += "[tr1]WIND>[sr3]&amWIND [tr3]&amREQUEST*" + Winds();
}
