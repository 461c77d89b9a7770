// Whole flights: prepared with the keys as a pilot does, then flown by the unit alone in the stand-in simulator.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <set>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/numbers.h"
#include "mcdu/display/markup.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/steering.h"
#include "mcdu/lifecycle/state.h"
#include "tests/rig.h"

namespace {

using testing::ElementsAre;

class Flight : public Unit {
 protected:
  static constexpr int kRate = 16;  // simulated seconds in one of the clock

  // The aircraft as it was after a cycle.
  struct Moment {
    GeoPoint place;
    double altitude, ias;
    double clock;        // s of the flight
    std::string target;  // ident of the active leg
  };

  void Prepare() override { start.airports = {{50.0333, 8.5706, 364}, {48.1103, 16.5697, 600}}; }

  // The last ident stands first in the plan.
  void InsertInFront(std::initializer_list<const char*> idents) {
    Press("F-PLN");
    for (const char* ident : idents) {
      Enter(ident, "L2");
      if (Title() == "DUPLICATE NAMES") Press("L1");  // the nearest
    }
    CloseGaps();
  }
  void CloseGaps() {
    for (int line = 2; line <= 5;) {
      if (!Left(line).starts_with("---F-PLN")) {
        ++line;
        continue;
      }
      Press("CLR");
      Press("L" + std::to_string(line));
    }
  }

  void TakeOff() {
    server->Put<uint16_t>(0x0C1A, kRate * 256);
    server->Put<int16_t>(0x088C, 16000);
  }

  template <class Condition>
  bool FlyUntil(Condition condition, double minutes = 90) {
    constexpr double kCycle = 0.1;  // s
    for (double seconds = 0; seconds < minutes * 60; seconds += kCycle * kRate) {
      if (condition()) return true;
      Pass(kCycle);
      flown += kCycle * kRate;
      Note();
    }
    return false;
  }

  void Note() {
    const LegRec& active = flightplan.FlightLegs[SetData.ActiveLeg];
    if (track.empty() || track.back().target != active.Ident.Trim()) {
      printf("%.0f to %s %s phase %d\n", flown, active.Ident.Str().c_str(), aircraft->ToText().c_str(), guidance.FlightPhase);
    }
    track.push_back({{aircraft->Latitude(), aircraft->Longitude()}, aircraft->Altitude(), aircraft->Ias(), flown, active.Ident.Str()});
    if (phases.empty() || phases.back() != guidance.FlightPhase) phases.push_back(guidance.FlightPhase);
    messages.insert(Scratchpad());
  }

  static const LegRec& Leg(const std::string& ident) {
    for (const LegRec& leg : flightplan.FlightLegs)
      if (leg.Ident == ident) return leg;
    ADD_FAILURE() << ident << " is not in " << Plan();
    return flightplan.FlightLegs[0];
  }
  static std::string Plan() {
    std::string idents;
    for (const LegRec& leg : flightplan.FlightLegs) idents += (IsDiscontinuity(leg) ? "---" : leg.Ident.Str()) + " ";
    return idents;
  }

  const Moment& NearestTo(const std::string& ident) const {
    const GeoPoint fix = PointOf(Leg(ident));
    return *std::min_element(track.begin(), track.end(), [&](const Moment& a, const Moment& b) {
      return Distance(a.place, fix) < Distance(b.place, fix);
    });
  }

  std::vector<Moment> track;
  std::vector<int> phases;
  std::set<std::string> messages;
  double flown = 0;
};

TEST_F(Flight, FollowsThePlanFromRunwayToRunway) {
  Press("INIT");
  Enter("EDDF/LOWW", "R1");
  Enter("DLH94", "L3");
  Enter("30", "L5");
  Enter("330", "L6");
  Press("R3");  // aligns the IRS
  Pass(1);
  Press("CLR");
  InsertInFront({"STO", "LNZ", "SBG", "OTT", "DKB", "OSPUL", "SULUS"});
  puts(Screen().c_str());
  for (int i = 0; i < 4; ++i) Press("UP");
  puts(Screen().c_str());
  CloseGaps();
  puts(Screen().c_str());
  puts(Plan().c_str());
  Press("F-PLN");
  Enter("250/FL120", "R2");
  Press("EXEC");
  Pass(1);
  TakeOff();
  FlyUntil([&] { return flown > 600 && aircraft->OnGround() && aircraft->Ias() == 0; });
  puts(Plan().c_str());
  puts(Screen().c_str());
  for (auto m : messages) puts(m.c_str());
  for (auto m : phases) printf("%d ", m);
}

}  // namespace
