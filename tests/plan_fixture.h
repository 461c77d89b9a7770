// For the tests of plans and their editing: the example database, and plans written as a line of idents.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/example_database.h"
#include "tests/unit_recorder.h"

struct PlanLeg {
  const char* ident;  // "---" is a discontinuity
  int kind = 0;
  int code = kLegFromDatabase;
};

class PlanTest : public testing::Test {
 protected:
  void SetUp() override {
    example::Load();
    aircraft.OnGround = true;  // the guidance cycle tidies the plan and flies nothing
    // The recorder is global and would otherwise carry the records of one test into the next.
    unitRecorder = {};
  }

  static LegRec MakeLeg(const PlanLeg& from) {
    LegRec leg = DiscontinuityLeg();
    if (std::string(from.ident) != "---") {
      // The list counts from 1, so found[1] is the first hit. An ident that the search does not
      // find still makes a leg: a cleared one that gets its ident and code below, so a test may
      // use a name that the database lacks.
      const List<NavaidRec> found = SearchNavs(from.ident, 1, "", 0, 50, 8);
      leg = found.Empty() ? ClearedLeg() : NewLeg(found[1]);
      leg.Ident = from.ident;
      leg.Code = static_cast<int16_t>(from.code);
    }
    leg.Kind = static_cast<int16_t>(from.kind);
    return leg;
  }

  // Replaces the flight legs and the active leg and leaves the other fields of the plan alone.
  // Legs are counted from 1.
  static void SetPlan(const std::vector<PlanLeg>& planned, int active = 1) {
    plan.FlightLegs.Clear();
    for (const PlanLeg& leg : planned) plan.FlightLegs.Add(MakeLeg(leg));
    SetData.ActiveLeg = static_cast<int16_t>(active);
  }

  // ALFAA, a discontinuity and BRAVO give "ALFAA --- BRAVO", without a space at the end; an empty
  // list gives an empty string.
  static std::string Idents(const List<LegRec>& legs) {
    std::string line;
    for (const LegRec& leg : legs) {
      if (!line.empty()) line += ' ';
      line += IsDiscontinuity(leg) ? "---" : leg.Ident.Str();
    }
    return line;
  }
  static std::string Plan() { return Idents(plan.FlightLegs); }

  // "ALFAA 1, BRAVO 3"
  static std::string PlanKinds() {
    std::string line;
    for (const LegRec& leg : plan.FlightLegs) {
      if (!line.empty()) line += ", ";
      line += (IsDiscontinuity(leg) ? "---" : leg.Ident.Str()) + " " + std::to_string(leg.Kind);
    }
    return line;
  }
};
