// Whole flights: prepared with the keys as a pilot does, then flown by the unit alone in the stand-in simulator. In all
// of them midnight passes, by both clocks.
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include <vector>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "tests/rig.h"

constexpr int kRate = 16;        // simulated seconds in one of the clock
constexpr double kCycle = 0.1;   // s of the clock
constexpr double kDay = 86'400;  // s

inline GeoPoint Fix(const std::string& ident) {
  return PointOf(Leg(ident));
}

inline std::string ActiveIdent() {
  return plan.FlightLegs[SetData.ActiveLeg].Ident.Str();
}

// NM before and behind a fix in which the aircraft turns.
inline double TurnRoom(const GeoPoint& from, const GeoPoint& fix, const GeoPoint& to) {
  constexpr double kRadius = 7, kSettle = 2, kSharpest = 120;  // NM, NM, deg; at the speed of the cruise
  const double turn = AngleDiff(static_cast<float>(Course(fix, to)), static_cast<float>(Course(fix, from) + 180));
  return kRadius * TanD(std::min(std::abs(turn), kSharpest) / 2) + kSettle;
}

class Flight : public Unit {
 protected:
  void Prepare() override {
    platform::ByHand({2026, 5, 1}, kDay - 60);
    start.clock = 23 * 3600 + 45 * 60;
    start.airports = {{50.0333, 8.5706, 364}, {48.1103, 16.5697, 600}};
  }

  // What the pilot does

  void Initialise(const std::string& level, const std::string& airports = "EDDF/LOWW") {
    Press("INIT");
    Press("R3");  // aligns the IRS
    Pass(1);
    Press("CLR");  // which it reports
    Enter(airports, "R1");
    Enter("DLH94", "L3");
    Enter("30", "L5");
    Enter(level, "L6");
  }
  // Each ident goes beside the gap at the end of the plan, and so behind the ones before.
  void EnterRoute(const std::vector<std::string>& idents) {
    Press("F-PLN");
    for (const std::string& ident : idents) {
      Enter(ident, "L" + LineOf("---F-PLN"));
      if (Title() == "DUPLICATE NAMES") Press("L1");  // the nearest
    }
    ClearGap();
  }
  // By STO, with Budapest as the alternate.
  void PlanRunway11AtVienna() {
    Initialise("150");
    Enter("LHBP", "L2");
    EnterRoute({"STO"});
    Arrivals(), Choose("ILS11"), Press("R6");
    ClearGap();
    Press("EXEC");
  }
  void ClearGap() { Clear("L" + LineOf("---F-PLN")); }
  void Constrain(const std::string& ident, const std::string& constraint) { Enter(constraint, "R" + LineOf(ident)); }
  void TakeOff() {
    SpeedUp();
    server->Put<int16_t>(0x088C, 16000);
  }

  // Line of LEGS that begins with the text, which the page is scrolled to.
  std::string LineOf(const std::string& text) {
    constexpr int kMostRows = 20;
    for (int scrolled = 0; scrolled < kMostRows; ++scrolled) {
      for (int line = 1; line <= 5; ++line)
        if (Left(line).starts_with(text)) return std::to_string(line);
      Press("UP");
    }
    ADD_FAILURE() << text << " is not on LEGS\n" << Screen();
    return "1";
  }
  // LEGS shows these rows in this order; pseudo-waypoints may stand between them.
  void ExpectListed(const std::vector<std::string>& rows) {
    Press("F-PLN");
    auto row = rows.begin();
    for (; row != rows.end() && !Contains(Left(1), "END OF"); Press("DOWN")) row += Left(1).starts_with(*row);
    EXPECT_TRUE(row == rows.end()) << *row << " is missing";
  }
  // When the aircraft will be there, as LEGS says in whole minutes.
  double Predicted(const std::string& ident) {
    Press("F-PLN");
    const std::string text = ShownText(&ScreenFields::tc, static_cast<int>(Val(LineOf(ident))));
    EXPECT_EQ(text.size(), 4) << Screen();
    return Continued(Val(text.substr(0, 2)) * 3600 + Val(text.substr(2)) * 60);
  }

  // What the simulator does

  void SpeedUp() { server->Put<uint16_t>(0x0C1A, kRate * 256); }
  void Place(const GeoPoint& place, double heading, double altitude) {
    PlaceAircraft(place.Lat, place.Lon, heading, altitude);
    SpeedUp();
    Pass(1);
  }

  template <class Condition>
  void FlyUntil(Condition condition, double minutes = 90) {
    for (double seconds = 0; !condition(); seconds += kCycle * kRate) {
      ASSERT_LT(seconds, minutes * 60) << standIn->ToText() << "\n" << Plan() << "\n" << Screen();
      Pass(kCycle);
      Note();
    }
  }
  void FlyTo(const std::string& ident) {
    FlyUntil([&] { return ActiveIdent() == ident; });
  }

  // What has been flown

  struct Moment {
    GeoPoint place;
    double altitude, ias, heading;
    double time;      // s
    std::string leg;  // ident of the active one
  };
  // Seconds of the day in which the flight began.
  double Continued(double secondsOfDay) const {
    return secondsOfDay < start.clock ? secondsOfDay + kDay : secondsOfDay;
  }
  void Note() {
    const auto clock = [this](uint32_t offset) { return server->Get<uint8_t>(offset); };
    track.push_back({{standIn->Latitude(), standIn->Longitude()},
                     standIn->Altitude(),
                     standIn->Ias(),
                     standIn->Heading(),
                     Continued(clock(0x023B) * 3600 + clock(0x023C) * 60 + clock(0x023A)),
                     ActiveIdent()});
    if (phases.empty() || phases.back() != flight.FlightPhase) phases.push_back(flight.FlightPhase);
    if (!Scratchpad().empty()) messages.insert(Scratchpad());
  }
  // The moment before the turn to the next leg.
  const Moment& Passing(const std::string& ident) const {
    const auto last = std::find_if(track.rbegin(), track.rend(), [&](const Moment& now) { return now.leg == ident; });
    EXPECT_NE(last, track.rend()) << ident;
    return last == track.rend() ? track.back() : *last;
  }
  // NM that the aircraft was aside of the path to the second fix at most, turns left out. Legs are short enough for
  // plain trigonometry.
  double Aside(const GeoPoint& from, const std::string& ident, double turnBefore, double turnBehind) const {
    const GeoPoint fix = Fix(ident);
    const double length = Distance(from, fix), course = Course(from, fix);
    double farthest = -1;
    for (const Moment& now : track) {
      const double flown = Distance(from, now.place);
      const double angle = (Course(from, now.place) - course) * std::numbers::pi / 180;
      const double along = flown * std::cos(angle);
      if (now.leg != ident || along < turnBefore || along > length - turnBehind) continue;
      farthest = std::max(farthest, std::abs(flown * std::sin(angle)));
    }
    EXPECT_GE(farthest, 0) << "nothing flown to " << ident;
    return farthest;
  }
  void ExpectOnPath(const std::vector<std::string>& idents, const GeoPoint& from, double firstTurn) const {
    GeoPoint before = from;
    double turn = firstTurn;
    for (size_t i = 0; i < idents.size(); ++i) {
      const GeoPoint fix = Fix(idents[i]);
      const double next = i + 1 < idents.size() ? TurnRoom(before, fix, Fix(idents[i + 1])) : 0;
      EXPECT_LT(Aside(before, idents[i], turn, next), 1) << "on the way to " << idents[i];
      before = fix;
      turn = next;
    }
  }

  std::vector<Moment> track;
  std::vector<int> phases;
  std::set<std::string> messages;
};

// From Frankfurt to Vienna at FL330. WUR lies 56 NM out, DKB 92, WLD 141 and MATIG 245.
class ToVienna : public Flight {
 protected:
  void SetUp() override {
    Flight::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
    Initialise("330");
    EnterRoute({"WUR", "DKB", "WLD", "MATIG", "LNZ", "STO"});
    Press("EXEC");
  }
  void ConstrainOnLegs(const std::string& ident, const std::string& constraint) {
    side.ScratchText.clear();
    Press("F-PLN");
    if (constraint != "CLR") return Constrain(ident, constraint);
    Clear("R" + LineOf(ident));
  }
  void CruiseTowards(const std::string& ident) {
    Place(Moved(Fix(ident), 300, 40), 120, 33000);
    Press("DIR"), Enter(ident, "L1"), Press("R6");
  }
  void FlyDownTo(double altitude) {
    FlyUntil([&] { return standIn->Altitude() < altitude; }, 60);
  }
  void ExpectCruiseAt(double altitude) {
    FlyUntil([&] { return std::abs(standIn->Altitude() - altitude) < 50; }, 20);
    Pass(3);
    EXPECT_EQ(flight.FlightPhase, 2);
    EXPECT_NEAR(standIn->Altitude(), altitude, 50);
  }
};
