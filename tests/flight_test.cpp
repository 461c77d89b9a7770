// Whole flights: prepared with the keys as a pilot does, then flown by the unit alone in the stand-in simulator.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <set>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/unit.h"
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
  static constexpr int kRate = 16;      // simulated seconds in one of the clock
  static constexpr double kCycle = 0.1;  // s of the clock

  struct Moment {  // the aircraft after a cycle
    GeoPoint place;
    double altitude, ias;
    double time;      // s of the simulator's day
    std::string leg;  // ident of the active one
  };

  void Prepare() override { start.airports = {{50.0333, 8.5706, 364}, {48.1103, 16.5697, 600}}; }

  void Initialise(const std::string& fromTo) {
    Press("INIT");
    Press("R3");  // aligns the IRS
    Pass(1);
    Press("CLR");  // which it reports
    Enter(fromTo, "R1");
    Enter("DLH94", "L3");
    Enter("30", "L5");
    Enter("330", "L6");
  }

  // Each ident goes beside the gap that the plan has at its end, and so behind the ones before.
  void EnterRoute(const std::vector<std::string>& idents) {
    Press("F-PLN");
    for (const std::string& ident : idents) {
      Enter(ident, "L" + std::to_string(LineOf("---F-PLN")));
      if (Title() == "DUPLICATE NAMES") Press("L1");  // the nearest
    }
    Press("CLR");
    Press("L" + std::to_string(LineOf("---F-PLN")));
  }
  void Constrain(const std::string& ident, const std::string& constraint) {
    Enter(constraint, "R" + std::to_string(LineOf(ident)));
  }

  // Line of LEGS that begins with the text. Scrolls until it shows it.
  int LineOf(const std::string& text) {
    for (int scrolled = 0; scrolled < 20; ++scrolled) {
      for (int line = 1; line <= 5; ++line)
        if (Left(line).starts_with(text)) return line;
      Press("UP");
    }
    ADD_FAILURE() << text << " is not on LEGS\n" << Screen();
    return 1;
  }
  // s of the day, as LEGS says; whole minutes.
  double ArrivalAt(const std::string& ident) {
    Press("F-PLN");
    const std::string text = ShownText(&ScreenFields::tc, LineOf(ident));
    Press("F-PLN");
    return text.size() < 4 ? 0 : Val(text.substr(0, 2)) * 3600 + Val(text.substr(2, 2)) * 60;
  }

  void TakeOff() {
    constexpr uint32_t kSimulationRate = 0x0C1A, kThrottle = 0x088C;
    server->Put<uint16_t>(kSimulationRate, kRate * 256);
    server->Put<int16_t>(kThrottle, 16000);
    FlyUntil([&] { return !aircraft->OnGround(); });
  }

  template <class Condition>
  void FlyUntil(Condition condition, double minutes = 90) {
    for (double seconds = 0; !condition(); seconds += kCycle * kRate) {
      ASSERT_LT(seconds, minutes * 60) << aircraft->ToText() << "\n" << Plan() << "\n" << Screen();
      Pass(kCycle);
      Note();
    }
  }
  void FlyTo(const std::string& ident) {
    FlyUntil([&] { return ActiveIdent() == ident; });
  }
  void Land() {
    FlyUntil([&] { return aircraft->OnGround() && aircraft->Ias() == 0; });
    FlyUntil([&] { return guidance.FlightPhase == 1; }, 15);
  }

  void Note() {
    const auto clock = [&](uint32_t offset) { return server->Get<uint8_t>(offset); };
    track.push_back({{aircraft->Latitude(), aircraft->Longitude()},
                     aircraft->Altitude(),
                     aircraft->Ias(),
                     clock(0x023B) * 3600.0 + clock(0x023C) * 60 + clock(0x023A),
                     ActiveIdent()});
    if (phases.empty() || phases.back() != guidance.FlightPhase) phases.push_back(guidance.FlightPhase);
    messages.insert(Scratchpad());
  }

  static std::string ActiveIdent() { return flightplan.FlightLegs[SetData.ActiveLeg].Ident.Str(); }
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

  // Where the track comes nearest to the fix.
  const Moment& At(const std::string& ident) const {
    const GeoPoint fix = PointOf(Leg(ident));
    return *std::min_element(track.begin(), track.end(), [&](const Moment& a, const Moment& b) {
      return Distance(a.place, fix) < Distance(b.place, fix);
    });
  }

  // The farthest that the aircraft was aside of the path on its way to the second fix, turns left out.
  double Aside(const GeoPoint& from, const LegRec& to, double turnBefore, double turnBehind) const {
    const GeoPoint fix = PointOf(to);
    const double length = Distance(from, fix), course = Course(from, fix) * std::numbers::pi / 180;
    double farthest = 0;
    for (const Moment& moment : track) {
      if (!(to.Ident == moment.leg)) continue;
      const double flown = Distance(from, moment.place);
      const double angle = Course(from, moment.place) * std::numbers::pi / 180 - course;
      const double along = flown * std::cos(angle);  // legs are short enough for plain trigonometry
      if (along > turnBefore && along < length - turnBehind) farthest = std::max(farthest, std::abs(flown * std::sin(angle)));
    }
    return farthest;
  }
  void ExpectOnEveryLeg() const {
    constexpr double kFirstTurn = 10;  // NM; off the runway, in any direction
    const List<LegRec>& legs = flightplan.FlightLegs;
    double turn = kFirstTurn;
    for (int i = 1; i <= legs.Last(); ++i) {
      const GeoPoint from = PointOf(legs[i - 1]), to = PointOf(legs[i]);
      double next = 0;
      if (i < legs.Last()) next = TurnRoom(Course(from, to), Course(to, PointOf(legs[i + 1])));
      EXPECT_LT(Aside(from, legs[i], turn, next), 1) << "NM, on the way to " << legs[i].Ident.Str();
      printf("aside %s %.2f (%.1f %.1f)\n", legs[i].Ident.Str().c_str(), Aside(from, legs[i], turn, next), turn, next);
      turn = next;
    }
  }
  // NM on either side of the fix.
  static double TurnRoom(double courseBefore, double courseBehind) {
    constexpr double kRadius = 7, kSettle = 2;  // at the speed of the cruise
    const double turn = std::abs(AngleDiff(static_cast<float>(courseBehind), static_cast<float>(courseBefore)));
    return kRadius * TanD(std::min(turn, 120.0) / 2) + kSettle;
  }

  std::vector<Moment> track;
  std::vector<int> phases;
  std::set<std::string> messages;
};

TEST_F(Flight, FollowsThePlanFromRunwayToRunway) {
  Initialise("EDDF/LOWW");
  EnterRoute({"SULUS", "OSPUL", "DKB", "OTT", "SBG", "LNZ", "STO"});
  Constrain("SULUS", "250/FL120");
  Constrain("STO", "220/7000");
  Press("EXEC");
  EXPECT_EQ(Plan(), "SULUS OSPUL DKB OTT SBG LNZ STO LOWW ");
  Form_KeyDown('A', 4);  // Alt + A: the radios are tuned automatically
  TakeOff();

  FlyTo("OSPUL");
  Pass(1);
  const double atDkb = ArrivalAt("DKB"), atVienna = ArrivalAt("LOWW");
  FlyTo("OTT");
  Pass(6);
  puts(Screen().c_str());
  printf("%x %x\n", server->Get<uint16_t>(0x5494), server->Get<uint16_t>(0x0352));
  const double atSbg = ArrivalAt("SBG"), atSto = ArrivalAt("STO"), atVienna2 = ArrivalAt("LOWW");
  Land();
  printf("DKB %.0f %.0f SBG %.0f %.0f STO %.0f %.0f  LOWW %.0f %.0f %.0f\n", atDkb, At("DKB").time, atSbg, At("SBG").time, atSto, At("STO").time, atVienna, atVienna2, At("LOWW").time);
  ExpectOnEveryLeg();
  printf("SULUS %.0f %.0f STO %.0f %.0f\n", At("SULUS").altitude, At("SULUS").ias, At("STO").altitude, At("STO").ias);
  for (auto m : messages) puts(m.c_str());
  EXPECT_THAT(phases, ElementsAre(1, 2, 3, 4, 1));
  EXPECT_LT(Distance(track.back().place, PointOf(Leg("LOWW"))), 1.5);
}

TEST_F(Flight, DirectTo) {
  Initialise("EDDF/LOWW");
  EnterRoute({"SULUS", "OSPUL", "DKB", "OTT", "SBG", "LNZ", "STO"});
  Press("EXEC");
  TakeOff();
  FlyTo("DKB");
  Pass(1);
  Press("DIR");
  Pass(1);
  puts(Screen().c_str());
  Enter("SBG", "L1");
  Pass(3);
  puts(Screen().c_str());
  Press("L6");
  puts(Plan().c_str());
  puts(Screen().c_str());
  Pass(3);
  puts(Plan().c_str());
  puts(ActiveIdent().c_str());
  puts(Screen().c_str());
  Press("DIR");
  Enter("SBG", "L1");
  Press("R6");
  Pass(3);
  puts(Screen().c_str());
  puts(Plan().c_str());
  puts(ActiveIdent().c_str());
  FlyTo("LNZ");
  ExpectOnEveryLeg();
}

}  // namespace
