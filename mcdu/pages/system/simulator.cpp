// The unit as a control panel of the simulator: SIMSET and the small pages around it.
#include "mcdu/pages/system/simulator.h"

#include <string>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

constexpr char kRates[] = "[tl1]<1 X SPEED[tl2]<2 X SPEED[tl3]<4 X SPEED";

}  // namespace

void BuildSimSet() {
  constexpr double kGroundServicesHeight = 100;  // ft
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_SIMSET[pag] [tl1]<SIM SPEED[tr1]FREEZE>[tr2]FLT FREEZE>[tr3]SLEW>[tr4]SPLR ARM>";
  // The instructor's key is offered only when a station number other than 0 is set.
  if (aircraft.InstStation != 0) text += "[tr5]INSTR>";
  text += "[tr6]EXIT/SHUTD>[tl6]<MENU";
  // These three keys appear below 100 ft of radar altitude; at 100 ft and above their lines stay
  // empty.
  if (aircraft.AcRadarAlt < kGroundServicesHeight) text += "[tl5]<PUSHBACK[tl3]<FUEL[tl4]<EXTERNAL";
}

void BuildSimSpeed() {
  // The explicit string is needed because two character arrays cannot be joined with a plus sign.
  screen.PageText = std::string("[clr][tit]_5_SIM RATE[pag] ") + kRates + "[tl6]<SIMSET";
}

void BuildSimRate() {
  screen.PageText = std::string("[clr][tit]SIM RATE[pag] ") + kRates + "[tl6]<PUSHBACK";
}

void BuildExternal() {
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_EXTERNAL[pag] [sl1] POWER[sl2] AIR[sl3] CHOCKS";
  // Lines count up with the table, so the order of kGroundServices must match the labels POWER,
  // AIR and CHOCKS.
  for (int line = 1; const GroundService& service : kGroundServices) {
    // Starts at 0 for each service, so a read that stores nothing shows it as off.
    int16_t word = 0;
    fsReadI(service.offset, word);
    // Power and air share one word: a value of 2 gives power off and air on.
    text += Tag("tl", line++) + "<" + Polled(OnOff(word & service.bit));
  }
  text += "[tl6]<SIMSET";
}

void BuildInstructor() {
  screen.PageText =
      "[clr][tit]_5_INSTRUCTOR[pag] [tl1]<MALF STRT[tl2]<MALF RESET[tr1]ENG 1 STRT>[tr2]ENG 2 STRT>[tr3]APU STRT>";
  if (aircraft.OnGround) screen.PageText += "[tr4]EXT PWR>";
}

void BuildSimIo() {
  const auto state = [](size_t number) { return OnOff(SetData.SimIoSwitches[number]); };
  std::string& text = screen.PageText;
  text =
      "[clr][tit]_5_SIM I/O[sl2]_3_SURFACE WINDS[sl1]VISIBILITY[sr1]_3_GEAR LIGHTS[sr4]_3_STARTUP[sr5]_3_EXT. POWER"
      "[tl6]< MENU";
  text += "[tl1]< " + state(1) + "[tl2]< " + state(2);
  text += "[tr1]" + state(3) + " >[tr4]" + state(5) + " >[tr5]" + state(4) + " >";
}

void BuildVnav() {
  // The guidance is brought up to date on each build, though the text itself is fixed.
  UpdateGuidance();
  screen.PageText = "[clr][tit]_5_VNAV[tl1]< C L B[tl2]< C R Z[tl3]< D E S[pag]1/1";
}

void BuildSim() {
  screen.PageText = "[clr][tit]_5_SIM[sl1]_3_VIA MCP[pag]1/1[tl1]< " + OnOff(SetData.SimViaMcp);
}
