// A flight for the tests of the predictions: 50N 8E to 50N 16E at 33000 ft, with an arrival fix at 6000 ft.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/predictions/run/run.h"

// The lists of fixes below fill this by position, so the order of the fields matters: {"BBBB", 50,
// 16, 500, 0, kTestDestination} gives altitude 500, kind 0 and code 13.
struct TestFix {
  std::string ident;
  double lat, lon;
  float altitude = 0;  // negative: a constraint
  int16_t kind = 0, code = kLegFromDatabase, speed = 0;
};

inline LegRec TestLeg(const TestFix& fix) {
  LegRec leg;
  leg.Type = "FIX";
  leg.Name = "";
  leg.Ident = fix.ident;
  leg.Lat = fix.lat;
  leg.Lon = fix.lon;
  leg.AltCstr = fix.altitude;
  leg.Kind = fix.kind;
  leg.Code = fix.code;
  leg.Speed = fix.speed;
  return leg;
}

// Distances and courses as the guidance keeps them. Legs without a position are stepped over.
inline void MeasureTestLegs(List<LegRec>& legs) {
  // Row 0 serves as the first starting point without a check, so it must have a position.
  int before = 0;
  for (int i = 1; i <= legs.Last(); ++i) {
    if (!HasPosition(legs[i])) continue;
    LegRec &from = legs[before], &to = legs[i];
    to.SegDist = static_cast<float>(GCDistance(from.Lat, from.Lon, to.Lat, to.Lon));
    // Stored at the leg being left, so the last leg with a position gets no Course here.
    from.Course = static_cast<float>(CourseTo(from.Lat, from.Lon, to.Lat, to.Lon));
    // The bearing back to the previous fix, in tenths of a degree: 270 is kept as 2700.
    Assign(to.InbdCourse, 10 * Norm360(CourseTo(to.Lat, to.Lon, from.Lat, from.Lon)));
    before = i;
  }
  // Runs from the end, so CumDist is what remains after a leg, and rest ends as the total. Legs
  // with SegDist 10, 20 and 30 get 50, 30 and 0.
  float rest = 0;
  for (int i = legs.Last(); i >= 1; --i) {
    legs[i].CumDist = rest;
    rest += legs[i].SegDist;
  }
  // The distance from row 0 to the leg: the same three legs get 10, 30 and 60.
  for (int i = 1; i <= legs.Last(); ++i) legs[i].DistToGo = rest - legs[i].CumDist;
}

inline List<LegRec> TestLegs(const std::vector<TestFix>& fixes) {
  List<LegRec> legs;
  // The origin takes row 0 and the fixes follow from row 1. Its position has to match OrigLat and
  // OrigLon in TestSetData.
  legs[0] = TestLeg({"AAAA", 50, 8});
  for (const TestFix& fix : fixes) legs.Add(TestLeg(fix));
  // Waits until the last leg is in, since CumDist and DistToGo depend on the whole list.
  MeasureTestLegs(legs);
  return legs;
}

constexpr int16_t kTestArrival = 8, kTestDestination = 13;  // Kind of a STAR leg, Code of the leg at the destination

inline List<LegRec> TestPlan() {
  return TestLegs({{"WPA", 50, 9},
                   {"WPB", 50.3, 11},
                   {"WPC", 50.3, 13},
                   {"WPD", 50, 15, -6000, kTestArrival},
                   {"BBBB", 50, 16, 500, 0, kTestDestination}});
}

inline SetDataRec TestSetData() {
  SetDataRec data;
  data.OrigIcao = "AAAA";
  data.DestIcao = "BBBB";
  data.OrigRwy = "09";
  data.DestRwy = "09";
  data.OrigLat = data.DestLat = 50;
  data.OrigLon = 8;
  data.DestLon = 16;
  data.OrigRwyCourse = data.DestRwyCourse = 90;
  data.OrigElevation = 300;
  // The same as the altitude of BBBB in TestPlan; change both together.
  data.DestElevation = 500;
  data.CruiseAlt = 33000;
  data.SpdLimSpeed = 250;
  data.SpdLimAlt = 10000;
  data.ActiveLeg = 1;
  return data;
}

inline CduDataRec TestCduData() {
  CduDataRec type;
  type.ClbSpeed = type.CrzSpeed = type.DesSpeed = 290;
  type.ClbMach = type.CrzMach = type.DesMach = 0.78F;
  type.ClbRate = 2000;
  type.DesRate = 1200;
  type.SpeedLimit = 250;
  type.SpeedLimitAlt = 10000;
  type.ZeroFuelWeight = 120000;
  type.VappEntry = 135;
  return type;
}

// The aircraft on the runway.
inline AircraftState TestAircraft() {
  // Stands at the position of row 0 and at OrigElevation, so the aircraft and the plan start from
  // the same point.
  AircraftState onRunway;
  onRunway.AcLat = 50;
  onRunway.AcLon = 8;
  onRunway.AcAlt = 300;
  onRunway.AcMagHdg = 90;
  onRunway.OnGround = true;
  onRunway.LinkActive = true;
  onRunway.EngineCode = 2;
  onRunway.FuelOnBoard = 30000;
  return onRunway;
}

inline RunInputs TestInputs(List<LegRec> legs = TestPlan()) {
  RunInputs in;
  in.FlightLegs = std::move(legs);
  in.SetData = TestSetData();
  in.CduData = TestCduData();
  in.aircraft = TestAircraft();
  in.DescentAngle = 2.7;
  in.VrefSpeed = 135;
  in.VrSpeed = 140;
  in.memory.PrevRunDist = 400;
  return in;
}
