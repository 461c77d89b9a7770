// FUEL: what the simulator's tanks hold.
#include <cmath>
#include <string>
#include <tuple>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/weights.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

// Cuts the percentage down to tenths, so a tank is not shown fuller than it is: 57.89 becomes
// 57.8.
std::string Level(double percent) {
  return Polled(NumText(std::floor(percent * 10) / 10) + "%");
}

}  // namespace

void BuildSimFuel() {
  double unused = 0, centre = 0;
  // std::apply hands over the elements of EngineValues as separate arguments. This comes before
  // the text, which takes the left and right levels from that array.
  std::apply(fsEngines, aircraft.EngineValues);
  // Of the six values only the last, the centre tank, is used.
  fsFuelEx(unused, unused, unused, unused, unused, centre);

  std::string& text = screen.PageText;
  text = "[clr][tit]_5_FUEL[pag] [sl1] L TANK[sl2] C TANK[sl3] R TANK";
  text += "[tl1]" + Level(aircraft.EngineValues[kFuelLeftPercent]) + "[tl2]" + Level(centre);
  text += "[tl3]" + Level(aircraft.EngineValues[kFuelRightPercent]);
  text += SetData.WeightUnits ? "[sr1]TOT KG" : "[sr1]TOT LB";
  text += "[tr1]" + Polled(WeightText(SimulatorFuel()));
  text += "[sr4]FILL RATE[tr4]IMMEDIATE>[tl6]<SIMSET";
}
