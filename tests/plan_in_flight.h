// The unit with a plan under way, at FL200 east of Frankfurt. The aircraft's own cycles stand still: only keys move
// things.
#pragma once

#include <initializer_list>
#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/entry.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/data_cycle.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/state.h"
#include "tests/rig.h"

class PlanInFlight : public Unit {
 protected:
  void Fly(const std::string& fromTo, std::initializer_list<const char*> lastToFirst) {
    Press("INIT");
    Enter(fromTo, "R1");
    for (const char* ident : lastToFirst) {
      SetData.SelectedLeg = 1;
      WptInput(ident, 1, 1, 1);
    }
    exec(0);
    StopDataCycle();
    guidance.OnGround = false;
    guidance.AcLat = 50;
    guidance.AcLon = 9;
    guidance.AcAlt = guidance.AcRadarAlt = 20000;
    SetData.ActiveLeg = 1;
    UpdateGuidance(0);
  }

  // All that ERASE must bring back.
  static std::string Flight() {
    std::string bytes = Pack(SetData) + Pack(guidance.FromLeg);
    for (const auto* legs : {&flightplan.FlightLegs, &flightplan.MissedLegs})
      for (const LegRec& leg : *legs) bytes += Pack(leg);
    for (const RouteExtraRec& row : flightplan.RouteExtra) bytes += row.Via.Str() + " " + row.To.Str() + "\n";
    return bytes;
  }
};
