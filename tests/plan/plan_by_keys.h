// The unit with a plan that is made and changed by the keys of the plan pages, while all its cycles run.
#pragma once

#include <cstdint>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

// Turns the keys of the plan pages into short steps, so that a test names the procedure, fix or
// hold it wants and reads the plan back as one line of idents. The steps work on the shared plan,
// SetData and side, so one builds on what the last has left. Plan comes first, since it enters the
// airports that the others need. A FAIL or ASSERT ends the helper it stands in, not the test,
// which goes on.
class PlanByKeys : public Unit {
 protected:
  void Plan(const std::string& airports) {
    Press("INIT");
    Press("R3");
    Pass(1);
    Press("CLR");
    Enter(airports, "R1");
    Enter("330", "L6");
    Press("EXEC");
  }
  static std::string Legs() { return ::Plan(); }
  static std::string Ahead() { return ::Plan(SetData.ActiveLeg); }

  // Scrolls F-PLN until the text stands on the line, below the other text if there is one.
  void ScrollTo(int line, const std::string& text, const std::string& above = "") {
    for (int16_t scroll = 0; scroll < 30; ++scroll) {
      side.LegsScroll = scroll;
      ShowPage("LEGS");
      if (Left(line).starts_with(text) && Left(line - 1).starts_with(above)) return;
    }
    FAIL() << text << " is not on F-PLN: " << Legs();
  }
  void CloseGapBehind(const std::string& ident) { ScrollTo(2, "---F-PLN", ident), Press("CLR"), Press("L2"); }
  void Append(const std::string& entry) { ScrollTo(2, "---F-PLN"), Enter(entry, "L2"); }
  void HoldAt(const std::string& ident) { ScrollTo(2, ident), Press("L2"), Press("L3"), Press("R6"); }
  void Sid(const std::string& runway, const std::string& name) {
    Departures(), Choose(runway);
    // The same runway keeps its SID, which L2 must take out before another can be chosen. Another
    // runway has already removed it.
    if (!SetData.SidName.Blank()) Press("L2");
    Choose(name);
  }
  void Approach(const std::string& name) { Arrivals(), Choose(name); }
  void Via(const std::string& name) { Arrivals(), Press("L2"), Choose(name); }
  void Star(const std::string& name) { Arrivals(), Press("NEXT PAGE"), Choose(name); }
  void Transition(const std::string& name) {
    for (int line = 2; line <= 5; ++line) {
      if (Right(line).starts_with(name) && (line > 2 || side.CurrentPage == "SID")) return Press("R" + NumText(line));
    }
    FAIL() << name << " is not listed\n" << Screen();
  }
  void StarTransition(const std::string& name) { Arrivals(), Press("NEXT PAGE"), Transition(name); }
  void SidTransition(const std::string& name) { Departures(), Choose(SetData.OrigRwy.Str()), Transition(name); }

  // The aircraft is that far before the fix, on the leg that leads to it.
  void PlaceBefore(const std::string& ident, double miles) {
    const LegRec& fix = Leg(ident);
    // The row of the leg, from the distance between two addresses: fix has to be an element of
    // plan.FlightLegs and not a copy.
    SetData.ActiveLeg = static_cast<int16_t>(&fix - &plan.FlightLegs[0]);
    // InbdCourse is in tenths of a degree. With 900, back is 90: the aircraft is put on that
    // bearing from the fix and heads 270, towards it.
    const double back = fix.InbdCourse / 10.0;
    const GeoPoint place = Moved(PointOf(fix), back, miles);
    PlaceAircraft(place.Lat, place.Lon, Norm360(back + 180), 8000);
    Pass(1);
  }
  void FlyHoldAt(const std::string& ident) {
    HoldAt(ident);
    PlaceBefore(ident, 1);
    for (int second = 0; second < 20 && !flight.HoldData.Active; ++second) Pass(1);
    ASSERT_TRUE(flight.HoldData.Active) << Ahead();
  }
};
