// The unit with a plan under way, at FL200 east of Frankfurt. The aircraft's own cycles stand still: only keys move
// things.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

class PlanInFlight : public Unit {
 protected:
  void Fly(const std::string& fromTo, const std::vector<std::string>& lastToFirst) {
    Press("INIT");
    Enter(fromTo, "R1");
    InsertFixes({lastToFirst.rbegin(), lastToFirst.rend()});
    exec(Exec::confirm);
    StopDataCycle();
    aircraft.OnGround = false;
    aircraft.AcLat = 50;
    aircraft.AcLon = 9;
    aircraft.AcAlt = aircraft.AcRadarAlt = 20000;
    SetData.ActiveLeg = 1;
    UpdateGuidance();
  }

  // All that ERASE must bring back.
  static std::string Flight() {
    std::string bytes = Pack(SetData) + Pack(flight.FromLeg);
    bytes += Pack(flight.HoldData);
    PutField(bytes, std::array{radios.ArrIlsFreq, radios.ArrIlsCourse});
    for (const auto* legs : {&plan.FlightLegs, &plan.MissedLegs, &plan.AltnLegs})
      for (const LegRec& leg : *legs) bytes += Pack(leg);
    for (const RouteExtraRec& row : plan.RouteExtra) bytes += row.Via.Str() + " " + row.To.Str() + "\n";
    return bytes;
  }
};
