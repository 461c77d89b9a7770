// WIND. What a key changes shows with the next refresh of the page.
#include "mcdu/pages/performance/wind.h"

#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/state/flight_values.h"

namespace {

// "270/40/300": direction, speed, and altitude or flight level.
bool EnterWind(WindRec& wind, const std::string& entry) {
  // Only the speed is cleared; direction and altitude stay in the record.
  if (entry == "CLR") {
    wind.WindSpeed = 0;
    return true;
  }
  // Filled as a copy, so an entry whose last field is refused does not leave half a wind behind.
  WindRec entered = wind;
  if (!Contains(entry, "/") || !Assign(entered.WindDir, Norm360(Val(ExtractSlash(entry, 1)))) ||
      !Assign(entered.WindSpeed, Val(ExtractSlash(entry, 2))) ||
      !Assign(entered.WindAlt, FeetOf(RoundEven(Val(ExtractSlash(entry, 3))))))
    return false;
  wind = entered;
  return true;
}

}  // namespace

bool WindKeys(int key) {
  if (key >= L1 && key <= kWindLines) return EnterWind(WindOnLine(key), TakeEntry());
  // A reference: stepping it changes the phase that the page shows. R4 stops at climb and R5 at
  // descent, and a press beyond that still counts as handled.
  int16_t& phase = ShownWindPhase();
  if (key == R4 && phase > kClimbPhase) --phase;
  if (key == R5 && phase < kDescentPhase) ++phase;
  if (key == L6) ShowPage("INIT");
  return key != R1 && key != R2 && key != R3 && key != R6;
}
