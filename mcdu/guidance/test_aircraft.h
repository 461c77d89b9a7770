// For the tests of the guidance cycle: plans written as lists of points, and an aircraft of a few lines that flies what
// the cycle commands. It turns with full bank and moves over the sphere, poles and date line included, in the wind that
// guidance.WindFrom and WindSpeed tell.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <string>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/example_database.h"
#include "tests/unit_recorder.h"

struct TestLeg {
  std::string ident;  // "---" is a discontinuity
  double lat = 0, lon = 0;
  int code = kLegFromDatabase;
  double altitude = 0;  // ft; constraint
  int kind = 0;
  double course = 0;  // deg; of a heading or course leg
};

struct TestAircraft {
  double speed = 250;  // kt; ground speed, true and indicated airspeed
  double bank = 25;    // deg

  void Place(double lat, double lon, double heading, double altitude = 10000) {
    aircraft.AcLat = lat;
    aircraft.AcLon = lon;
    aircraft.AcAlt = altitude;
    aircraft.AcMagHdg = Norm360(heading + aircraft.AcMagVar);
    aircraft.AcGroundSpeed = aircraft.AcTAS = aircraft.AcIAS = speed;
    aircraft.OnGround = false;
    aircraft.LinkActive = true;
  }

  void Move(double seconds) {
    double heading = TrueHeading();
    if (flight.GuidanceTrack != 0) {
      const double rate = TurnRate(bank, speed) * seconds;
      const double left = AngleDiff(HeadingFor(flight.GuidanceTrack), heading);
      heading += std::clamp(left, -rate, rate);
      guidance.Memory.Bank = std::abs(left) > rate ? bank : 0;
    }
    const double into = guidance.WindFrom - heading;
    const GeoPoint from = AircraftPosition();
    GeoPoint to = Moved(from, heading, speed * seconds / 3600);
    // Straight on over the sphere the angle to the meridians changes, near the poles a lot.
    const GeoPoint ahead = Moved(from, heading, 1);
    heading = Course(to, ahead);
    if (guidance.WindSpeed != 0) to = Moved(to, guidance.WindFrom + 180, guidance.WindSpeed * seconds / 3600);
    Climb(seconds);
    Place(to.Lat, to.Lon, heading, aircraft.AcAlt);
    // Not from the way: geometry takes points so near each other for one.
    aircraft.AcGroundSpeed = std::hypot(speed - guidance.WindSpeed * SinD(90 - into), guidance.WindSpeed * SinD(into));
  }

  void Climb(double seconds) const {
    const double left = flight.CmdAlt * 10 - aircraft.AcAlt;
    double rate = flight.CmdVS >= 8000 ? (left > 0 ? 2000 : -1500) : flight.CmdVS;
    if (rate * left < 0) rate = 0;
    aircraft.AcVS = std::clamp(rate, -4 * std::abs(left), 4 * std::abs(left));
    aircraft.AcAlt += aircraft.AcVS * seconds / 60;
  }
};

class GuidanceTest : public testing::Test {
 protected:
  GuidanceTest() {
    example::Load();
    unitRecorder = {};
    navdata.SupNavaids.Clear();
    SetData.OrigIcao = SetData.DestIcao = std::string(4, kBox);
    SetData.CruiseAlt = 33000;
    CduData.ClbSpeed = CduData.CrzSpeed = CduData.DesSpeed = 290;
    CduData.ClbMach = CduData.CrzMach = CduData.DesMach = 0.78F;
  }

  static LegRec MakeLeg(const TestLeg& from) {
    if (from.ident == "---") return DiscontinuityLeg();
    LegRec leg = ClearedLeg();
    leg.Type = "FIX";
    leg.Ident = from.ident;
    leg.Lat = from.lat;
    leg.Lon = from.lon;
    leg.Code = static_cast<int16_t>(from.code);
    leg.Kind = static_cast<int16_t>(from.kind);
    leg.AltCstr = static_cast<float>(-from.altitude);
    leg.Course = static_cast<float>(from.course);
    if (leg.Code & kLegCourse) leg.InbdCourse = static_cast<int16_t>(10 * Norm360(from.course + 180));
    return leg;
  }
  static void SetPlan(const std::vector<TestLeg>& planned, int active = 1) {
    plan.FlightLegs.Clear();
    for (const TestLeg& leg : planned) plan.FlightLegs.Add(MakeLeg(leg));
    SetData.ActiveLeg = static_cast<int16_t>(active);
  }
  static void SetOrigin(double lat, double lon) {
    SetData.OrigIcao = "EXXA";
    SetData.OrigLat = lat;
    SetData.OrigLon = lon;
  }
  static void SetDestination(double lat, double lon, double elevation = 500) {
    SetData.DestIcao = "EXXB";
    SetData.DestLat = lat;
    SetData.DestLon = lon;
    SetData.DestElevation = elevation;
  }
  static std::string Plan() {
    std::string line;
    for (const LegRec& leg : plan.FlightLegs) {
      line += (line.empty() ? "" : " ") + (IsDiscontinuity(leg) ? "---" : leg.Ident.Str());
    }
    return line;
  }
  static std::string Active() { return plan.FlightLegs[SetData.ActiveLeg].Ident.Str(); }

  // Flies on until the condition holds; seconds flown, or the limit when it never does.
  template <class Condition>
  double FlyUntil(Condition condition, double limit = 20000) {
    constexpr double kCycle = 0.5;  // s
    double seconds = 0;
    for (; seconds < limit; seconds += kCycle) {
      UpdateGuidance();
      if (condition()) break;
      flown.Move(kCycle);
      if (watch) watch();
    }
    return seconds;
  }
  double FlyTo(const std::string& ident, double limit = 20000) {
    return FlyUntil([&] { return Active() == ident; }, limit);
  }

  TestAircraft flown;
  std::function<void()> watch;  // runs after every step
};
