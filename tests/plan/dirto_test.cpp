// DIR TO, in flight.
#include <random>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/plan/plan_in_flight.h"

namespace {

// Works the DIRTO page by key presses and reads back its lines, the plan and the guidance state.
// Each test starts from the same flight towards LOWW, with the page already open. A line key or a
// typed ident sets a target, which changes the plan at once but provisionally: R6 inserts it and
// moves on to LEGS, L6 takes it back. Abeam points (R3) and radials in or out (R4, R5) refine a
// target, so they are pressed after it.
const std::string kDegree(1, '\xB0');

class DirTo : public PlanInFlight {
 protected:
  void SetUp() override {
    Unit::SetUp();
    // The fixes are given last first; the plan then reads WUR DKB ERL MAH LNZ.
    Fly("EDDF/LOWW", {"LNZ", "MAH", "ERL", "DKB", "WUR"});
    aircraft.AcGroundSpeed = 360;
    aircraft.SimTime = 10 * 3600;
    UpdateGuidance();
    Press("DIR");
  }
  static std::string Plan() { return ::Plan(SetData.ActiveLeg); }
  static const LegRec& ActiveLeg() { return plan.FlightLegs[SetData.ActiveLeg]; }
};

TEST_F(DirTo, ListsTheWaypointsAhead) {
  EXPECT_EQ(Title(), "DIR TO") << Screen();
  EXPECT_EQ(Left(1), " `    ]");
  EXPECT_EQ(Right(1), "----  ---");
  EXPECT_EQ(Left(2), "{WUR");
  EXPECT_EQ(Left(5), "{MAH");
  side.LegsScroll = 3;
  ShowPage("DIRTO");
  EXPECT_EQ(Left(2), "{MAH");
  EXPECT_EQ(Left(4), "{LOWW");  // no gap
  EXPECT_EQ(Left(5), "");
  Press("L5");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  EXPECT_FALSE(ifexec());
}

TEST_F(DirTo, ShowsTimeAndDistanceToTheTarget) {
  Press("L4");  // ERL
  // The direct-to drops WUR and DKB from the plan, while the list on the page goes on offering
  // them.
  EXPECT_EQ(Plan(), "ERL MAH LNZ --- LOWW ");
  EXPECT_EQ(Left(1), "ERL");
  EXPECT_EQ(Left(2), "{WUR");  // still to be had
  EXPECT_EQ(Left(4), " ERL");
  EXPECT_EQ(Left(6), "{ERASE");
  EXPECT_EQ(Right(6), "INSERT*");

  // 45.4 miles at 360 knots take 7.6 minutes, shown as 1007, so the minute is cut and not rounded.
  // 1234 miles at 411 knots take just over three hours. At speed 0 there is no flying time to add,
  // and the present time stands.
  const struct {
    double distance, speed;
    const char* shown;
  } cases[] = {{45.4, 360, "1007  045"}, {1234, 411, "1300  1234"}, {100, 0, "1000  100"}};
  for (const auto& c : cases) {
    // PlaceBrgDist moves the position it is given, so the aircraft is first put on the target
    // itself.
    aircraft.AcLat = ActiveLeg().Lat;
    aircraft.AcLon = ActiveLeg().Lon;
    PlaceBrgDist(aircraft.AcLat, aircraft.AcLon, 270, c.distance);
    aircraft.AcGroundSpeed = c.speed;
    ShowPage("DIRTO");
    EXPECT_EQ(Right(1), c.shown);
  }
}

TEST_F(DirTo, InsertFliesToIt) {
  // NTM is not in the plan, so no fix is skipped: it goes in front of the rest.
  Enter("NTM", "L1");
  EXPECT_EQ(Plan(), "NTM WUR DKB ERL MAH LNZ --- LOWW ");
  aircraft.PanelBit64 = false;
  server->TakeLog();
  Press("R6");
  EXPECT_EQ(side.CurrentPage, "LEGS");
  EXPECT_FALSE(ifexec());
  EXPECT_EQ(ActiveLeg().Ident, "NTM");
  EXPECT_EQ(flight.FromLeg.Ident, "T-P");
  // Eta holds a tenth of SimTime: 36000 gives 3600.
  EXPECT_EQ(flight.FromLeg.Eta, 3600);
  EXPECT_EQ(plan.DirToLeg.Ident.First(), 0);
  Pass(0.5);
  EXPECT_EQ(server->Get<uint16_t>(0x04F2), 27);
}

TEST_F(DirTo, EraseBringsEverythingBack) {
  // The fixed seed repeats the same key presses on each run, so a failing round can be found
  // again.
  std::mt19937 random(11);
  // Both ends are included: pick(7) reaches the eight entries of either list, and must change if a
  // list grows.
  const auto pick = [&](int last) { return std::uniform_int_distribution(0, last)(random); };
  const char* const keyNames[] = {"L1", "L2", "L3", "L4", "L5", "R3", "R4", "R5"};
  const char* const typed[] = {"", "", "DKB", "NTM", "QQQQQ", "EDDF25C", "090", "CLR"};
  for (int round = 0; round < 30; ++round) {
    const std::string before = Flight();
    for (int step = 0; step < 6; ++step) {
      side.ScratchText = typed[pick(7)];
      Press(keyNames[pick(7)]);
    }
    side.ScratchText.clear();
    // Even rounds use ERASE and compare the whole Flight() text as well; odd rounds just leave the
    // page.
    if (round % 2 == 0) {
      Press("L6");
      ASSERT_EQ(Flight(), before) << round << " " << Plan();
    } else {
      Press("F-PLN");  // gives it up as well
    }
    ASSERT_FALSE(ifexec());
    ASSERT_EQ(Plan(), "WUR DKB ERL MAH LNZ --- LOWW ") << round;
    Press("DIR");
    ASSERT_EQ(Left(1), " `    ]");
  }
}

TEST_F(DirTo, ARefusedEntryConfirmsNothing) {
  Press("L4");
  Enter("QQQQQ", "L1");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  // The direct-to ERL still waits: the refusal neither confirms it nor takes it back.
  EXPECT_TRUE(ifexec());
  Press("L6");
  EXPECT_EQ(Plan(), "WUR DKB ERL MAH LNZ --- LOWW ");

  // A threshold is found by its airport, but no ident leads to it again.
  Enter("EDDF25C", "L1");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  EXPECT_EQ(plan.DirToLeg.Ident.First(), 0);
  EXPECT_EQ(Plan(), "WUR DKB ERL MAH LNZ --- LOWW ");
}

TEST_F(DirTo, AbeamPointsLieOnTheDirectCourse) {
  aircraft.AcLon = 8;  // from here the waypoints lie in the order of the plan
  Press("L5");         // MAH
  EXPECT_EQ(Right(3), "ABEAM PTS}");
  Press("R3");
  EXPECT_EQ(Right(3), "ABEAM PTS");
  // Plan() gives the abeam points under their plain idents and so reads as it did before the
  // direct-to. The AB on the page and the distances below tell them from the fixes.
  EXPECT_EQ(Plan(), "WUR DKB ERL MAH LNZ --- LOWW ");
  EXPECT_EQ(Left(3), "{ABDKB");
  const LegRec& target = plan.FlightLegs[4];
  double last = 0;
  for (int i = 1; i < 4; ++i) {
    const LegRec& leg = plan.FlightLegs[i];
    const double from = GCDistance(aircraft.AcLat, aircraft.AcLon, leg.Lat, leg.Lon);
    const double to = GCDistance(leg.Lat, leg.Lon, target.Lat, target.Lon);
    // A point lies on the direct course if the ways to it and on from it add up to the whole
    // distance. The growing distance from the aircraft shows that the points also stand in flying
    // order.
    EXPECT_NEAR(from + to, GCDistance(aircraft.AcLat, aircraft.AcLon, target.Lat, target.Lon), 0.5) << i;
    EXPECT_GT(from, last);
    last = from;
  }

  Press("L3");  // DKB itself, at its own place
  EXPECT_EQ(Plan(), "DKB ERL MAH LNZ --- LOWW ");
  EXPECT_NEAR(ActiveLeg().Lat, 49.1428, 0.001);
}

TEST_F(DirTo, AWaypointBehindTheAircraftHasNoAbeamPoint) {
  aircraft.AcLat = 49.3;
  aircraft.AcLon = 10.6;  // past WUR and ERL
  Press("L5");
  Press("R3");
  EXPECT_EQ(Plan(), "DKB MAH LNZ --- LOWW ");
}

TEST_F(DirTo, RadialsLeadInAndOut) {
  Press("L4");  // ERL
  const double course = CourseTo(aircraft.AcLat, aircraft.AcLon, ActiveLeg().Lat, ActiveLeg().Lon);
  // Added to turn a true course into the magnetic one on the page, and subtracted to get back to
  // the true Course of a leg.
  const double variation = GetMagVar(ActiveLeg().Lat, ActiveLeg().Lon);
  EXPECT_NEAR(Val(Right(4)), course + 180 + variation, 1.5) << "the radial on which the aircraft stands";
  EXPECT_THAT(Right(4), testing::EndsWith(kDegree + "}"));
  // Nothing wraps at 360 here, so the aircraft has to stand on a radial between 180 and 360.
  const std::string in = Format(Val(Right(4)), "000"), out = Format(Val(Right(4)) - 180, "000");
  aircraft.AcMagHdg = course;
  for (const auto& [key, straight] : {std::pair{"R4", in}, {"R5", out}}) {  // straight on, to the fix and beyond
    for (const std::string& entry : {std::string(), straight}) {
      Enter(entry, key);
      EXPECT_NEAR(flight.GuidanceTrack, course, 10) << key << " " << entry;
      EXPECT_EQ(Right(key[1] - '0'), straight + kDegree);
    }
  }

  Enter("90", "R4");
  EXPECT_EQ(Right(4), "090" + kDegree);
  EXPECT_EQ(Right(5), "` ]" + kDegree);
  // Radial 090 is flown inbound on 270 magnetic, but outbound on 090 itself. An entry on one line
  // empties the other.
  EXPECT_NEAR(ActiveLeg().Course, 270 - variation, 0.01);
  EXPECT_EQ(plan.FlightLegs[0].Ident, "IN-BND");
  Enter("90", "R5");
  EXPECT_EQ(Right(4), "` ]" + kDegree);
  EXPECT_EQ(Right(5), "090" + kDegree);
  EXPECT_NEAR(ActiveLeg().Course, 90 - variation, 0.01);
  Enter("DKB", "R4");
  EXPECT_EQ(Right(5) + Scratchpad(), "090" + kDegree + "NOT ALLOWED");
  Press("R6");
  EXPECT_EQ(flight.FromLeg.Ident, "OUT-BND");

  aircraft.AcLat = ActiveLeg().Lat, aircraft.AcLon = ActiveLeg().Lon;
  // Puts the aircraft on magnetic radial 0.3, which rounds to 0 and has to read 360.
  PlaceBrgDist(aircraft.AcLat, aircraft.AcLon, 0.3 - variation, 40);
  Press("DIR"), Press("L2");
  EXPECT_EQ(Right(4), "360" + kDegree + "}");
  Press("R4");
  EXPECT_EQ(Right(4), "360" + kDegree);
}

TEST_F(DirTo, AWaypointThatIsOverflownKeepsItsMark) {
  Press("F-PLN"), side.LegsScroll = 1, ShowPage("LEGS");
  Put("OVFY", "L3"), Put("OVFY", "L2");
  ASSERT_EQ(Left(2) + Left(3), "DKByERLy");
  aircraft.AcLon = 8;  // DKB lies on the way
  // Direct-to alone, with abeam points, and with a radial in. Each case is erased at its end, so
  // the next finds the same plan.
  const std::pair<const char*, const char*> cases[] = {{"", "ERLy"}, {"R3", "ABDKByERLy"}, {"R4", "ERLy"}};
  for (const auto& [key, shown] : cases) {
    Press("DIR"), Press("L4");
    if (*key) Press(key);
    side.LegsScroll = 0, ShowPage("LEGS");
    EXPECT_THAT(Left(2) + Left(3) + Left(4), testing::HasSubstr(shown)) << key;
    ShowPage("DIRTO"), Press("L6");
  }
}

TEST_F(DirTo, NextWaypointFromThePresentPosition) {
  ShowPage("LRPPOS");
  Press("L1");
  EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
  Enter("NTM", "R3");
  EXPECT_EQ(Plan(), "NTM WUR DKB ERL MAH LNZ --- LOWW ");
  EXPECT_TRUE(ifexec());
  EXPECT_EQ(Scratchpad(), "");
}

}  // namespace
