// Whole flights: prepared with the keys, then flown by the unit alone in the stand-in simulator.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <set>

#include "mcdu/common/geometry.h"
#include "mcdu/common/side.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"
#include "tests/rig.h"

namespace {

class Flight : public Unit {
 protected:
  void Prepare() override { start.airports = {{50.0379, 8.5622, 364}, {48.1103, 16.5697, 600}}; }
  static std::string Plan() {
    std::string idents;
    for (const LegRec& leg : flightplan.FlightLegs) idents += IsDiscontinuity(leg) ? "--- " : leg.Ident.Str() + " ";
    return idents;
  }
  void Debug(const char* text) { std::printf("%s: %s\n%s\n%s\n", text, Plan().c_str(), Screen().c_str(), aircraft->ToText().c_str()); }
};

TEST_F(Flight, FrankfurtToVienna) {
  Press("INIT");
  Enter("EDDF/LOWW", "R1");
  Enter("DLH94", "L3");
  Enter("30", "L5");
  Enter("330", "L6");
  Press("R3");
  Debug("init");
  Press("F-PLN");
  for (const char* ident : {"STO", "LNZ", "SBG", "OTT"}) Enter(ident, "L2");
  Debug("dup");
  Press("L1");
  Debug("after dup");
  for (const char* ident : {"DKB", "OSPUL", "SULUS"}) Enter(ident, "L2");
  Debug("plan");
  Press("EXEC");
  Pass(2);
  Debug("exec");
  server->Put<int16_t>(0x088C, 16000);
  server->Put<uint16_t>(0x0C1A, 16 * 256);
  for (int i = 0; i < 260; ++i) {
    Pass(1);
    std::printf("%s phase %d leg %d %s cmd %d %d %d mode %d scratch %s\n", aircraft->ToText().c_str(), guidance.FlightPhase, SetData.ActiveLeg, flightplan.FlightLegs[SetData.ActiveLeg].Ident.Str().c_str(), guidance.CmdSpeed, guidance.CmdAlt, guidance.CmdVS, guidance.CmdMode, Scratchpad().c_str());
    if (i % 20 == 0) Debug("fly");
  }
}

}  // namespace
