// The way over the ground: direct-to, holds, radials, and regions where longitudes jump.
#include <functional>
#include <tuple>
#include <utility>

#include "mcdu/common/unit.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/packing.h"
#include "tests/flight/flight.h"

namespace {

using testing::ElementsAre;

TEST_F(Flight, GoesDirectAndBack) {
  Initialise("330");
  EnterRoute({"OSPUL", "DKB", "OTT", "SBG", "LNZ"});
  Press("EXEC");
  Place(Moved(Fix("OSPUL"), 300, 10), 120, 33000);
  FlyTo("DKB");

  const std::string planned = Plan();
  Press("DIR");
  Enter("SBG", "L1");
  EXPECT_EQ(Plan(), "OSPUL SBG LNZ LOWW ");
  // The direct-to is still a modification here, as R6 has not been pressed. L6 throws it away, and
  // both the rows and the active leg have to come back as they were.
  Press("L6");
  Pass(1);
  EXPECT_EQ(Plan(), planned);
  EXPECT_EQ(ActiveIdent(), "DKB");

  FlyTo("OTT");
  ExpectOnPath({"DKB"}, Fix("OSPUL"), 10);
  Press("DIR");
  Enter("SBG", "L1");
  Press("R6");
  // Has to be read after R6, when FromLeg has become the place where the direct-to began. The path
  // to SBG is measured from there and not from a fix of the plan.
  const GeoPoint turnPoint = PointOf(flight.FromLeg);
  FlyTo("LOWW");
  ExpectOnPath({"SBG", "LNZ"}, turnPoint, 5);
}

TEST_F(Flight, GoesOnWhenTheLinkComesBack) {
  Initialise("330");
  EnterRoute({"DKB", "OTT", "SBG", "LNZ"});
  Press("EXEC");
  Place(Moved(Fix("DKB"), 313, 10), 133, 33000);
  FlyTo("OTT");
  const std::string planned = Plan();
  server->mode = simulator::OffsetServer::Mode::silent;
  FlyUntil([&] { return Distance(track.back().place, Fix("OTT")) < 20; });
  EXPECT_FALSE(aircraft.LinkActive);
  Press("F-PLN");
  EXPECT_EQ(Left(2), "OTT") << Screen();
  FlyUntil([&] { return Distance(track.back().place, Fix("SBG")) < 35; });  // past OTT, straight on
  EXPECT_EQ(ActiveIdent(), "OTT");
  server->mode = simulator::OffsetServer::Mode::succeeds;
  FlyTo("LNZ");
  EXPECT_EQ(Plan(), planned);
  EXPECT_LT(Distance(Passing("SBG").place, Fix("SBG")), 5);
}

// Near the end of a round trip, where the origin lies ahead.
TEST_F(Flight, StandsStillWhileTheSimulatorIsSilent) {
  Initialise("150", "EDDF/EDDF");
  EnterRoute({"WUR", "FFM"});
  Press("EXEC");
  Place(Moved(Fix("WUR"), 90, 8), 270, 15000);
  FlyTo("FFM");
  // The word holds the rate times 256. At this rate Pass(70) covers 70 s of flight; at sixteen
  // times the clock it would be 1120 s, and the aircraft would be far past FFM when the link
  // returns.
  server->Put<uint16_t>(0x0C1A, 256);  // as fast as the clock
  Pass(1);
  const int phase = flight.FlightPhase;
  server->mode = simulator::OffsetServer::Mode::silent;
  Pass(70);
  ASSERT_FALSE(aircraft.LinkActive);
  EXPECT_EQ(ActiveIdent(), "FFM");
  EXPECT_EQ(flight.FlightPhase, phase);
  server->mode = simulator::OffsetServer::Mode::succeeds;
  Pass(5);
  ASSERT_TRUE(aircraft.LinkActive);
  EXPECT_EQ(ActiveIdent(), "FFM") << standIn->ToText();
}

struct Entry {
  const char* name;
  int16_t inboundCourse;  // the aircraft comes on 133
};
class HoldEntry : public Flight, public testing::WithParamInterface<Entry> {
 protected:
  // Writes the hold straight into the plan, without the keys. The fix is copied before the rows
  // move, and its copy becomes the hold's row right behind it, marked by its Code. The search has
  // no end of its own, so the ident must be in the plan.
  static void HoldAt(const std::string& ident, int16_t inboundCourse) {
    const LegRec fix = Leg(ident);
    int row = 1;
    while (!(plan.FlightLegs[row].Ident == ident)) ++row;
    InsertLegs(row + 1, 1);
    plan.FlightLegs[row + 1] = fix;
    plan.FlightLegs[row + 1].Code = kLegHold;
    HoldRec& hold = flight.HoldData;
    hold = {};
    hold.Fix = ident;
    hold.FixLat = fix.Lat;
    hold.FixLon = fix.Lon;
    hold.InboundCourse = inboundCourse;
    hold.Turn = "R";
    hold.LegTime = 1;
    hold.Speed = 220;
  }
};

TEST_P(HoldEntry, LeadsIntoThePatternAndOut) {
  Initialise("120");
  EnterRoute({"WLD", "OTT", "SBG", "LNZ"});
  Press("EXEC");
  HoldAt("OTT", GetParam().inboundCourse);
  Place(Moved(Fix("OTT"), 313, 20), 133, 12000);
  FlyTo("OTT");
  FlyUntil([] { return flight.HoldData.Active; });
  // The first letter of the case's name is the expected entry: D, P or T. A new case must
  // therefore be named after its entry.
  EXPECT_EQ(flight.HoldData.Entry.Str(), std::string(1, GetParam().name[0]));

  constexpr int kOutbound = 2, kInbound = 4;
  const auto flyPhase = [this](int phase) { FlyUntil([&] { return flight.HoldData.Phase == phase; }, 10); };
  // The first round still contains the entry, which may leave the pattern. Only the second one,
  // from outbound to outbound, is measured below.
  flyPhase(kInbound);
  flyPhase(kOutbound);
  const size_t begin = track.size();
  flyPhase(kInbound);
  flyPhase(kOutbound);
  double right = 0, left = 0;  // of the inbound course
  for (size_t i = begin; i < track.size(); ++i) {
    // The angle may be negative or above 360, which the sine does not mind. With an inbound course
    // of 133, a point 5 NM from OTT on bearing 268 gives 135 deg and lies 3.5 NM to the right; a
    // negative result means the left.
    const double angle = Course(Fix("OTT"), track[i].place) - GetParam().inboundCourse;
    const double aside = Distance(Fix("OTT"), track[i].place) * SinD(angle);
    right = std::max(right, aside);
    left = std::min(left, aside);
  }
  // The turns go right, so the pattern is 3 to 6 NM wide on that side, and hardly anything of it
  // may lie on the other.
  EXPECT_GT(right, 3);
  EXPECT_LT(right, 6);
  EXPECT_GT(left, -1);

  Press("F-PLN");
  // LineOf gives the line as text, which serves both for reading the field beside the hold and for
  // building the name of its key: "3" becomes R3.
  const std::string line = LineOf("HOLD R");
  EXPECT_EQ(Right(static_cast<int>(Val(line))), "EXIT*") << Screen();
  Press("R" + line);
  FlyUntil([] { return ActiveIdent() == "SBG"; }, 10);
  FlyTo("LNZ");
  // The first 15 NM behind OTT are left out, where the aircraft still comes out of the hold, and
  // the last 5 before SBG, where it may turn already.
  EXPECT_LT(Aside(Fix("OTT"), "SBG", 15, 5), 1);
}
// All three aircraft arrive on 133. With 283 inbound the outbound course is 103, and 133 lies 30
// deg to the right of it, away from the pattern: parallel. With 343 it is 163, and 133 lies 30 deg
// to the left, on the side of the pattern: teardrop.
INSTANTIATE_TEST_SUITE_P(Kinds, HoldEntry,
                         testing::Values(Entry{"Direct", 133}, Entry{"Parallel", 283}, Entry{"Teardrop", 343}),
                         [](const auto& entry) { return entry.param.name; });

// Each test puts the aircraft at its cruise level.
class EnRoute : public ToVienna {
 protected:
  // Stops with the DIR TO page open, so that the caller can still type a radial. Nothing is flown
  // until R6 or EXEC is pressed.
  void DirectFrom(const GeoPoint& place, double heading, const std::string& ident) {
    Place(place, heading, 33000);
    Press("DIR"), Enter(ident, "L1");
  }
  void Revise(const std::string& ident) { Press("F-PLN"), Press("L" + LineOf(ident)); }
  void SetVariation(double east) {  // deg, everywhere but where the aircraft is
    std::string cells;
    // A full circle is spread over 65535 steps: 10 deg east become 1820 and 10 deg west -1820. One
    // cell is written per degree of longitude and latitude, both poles included, which makes 181
    // rows.
    for (int cell = 0; cell < 360 * 181; ++cell) PutField(cells, Whole<int16_t>(east / 360 * 65535));
    WriteBytes(navdata.NavDir + "cdu.mag", cells);
    Pass(2);
  }
};

TEST_F(EnRoute, AHoldIsFlownAlsoWhereItsFixWasMissed) {
  constexpr int kTurnOutbound = 1, kOutbound = 2, kInbound = 4;
  const auto hold = [&] { Revise("DKB"), Press("L3"), Press("R6"); };
  const auto leave = [&] { Press("F-PLN"), Press("R" + LineOf("HOLD ")); };
  const auto flyPhase = [&](int phase) { FlyUntil([&] { return flight.HoldData.Phase == phase; }, 12); };
  const auto flyAway = [&] { FlyUntil([&] { return Distance(track.back().place, Fix("DKB")) > 25; }, 10); };
  const auto loseLink = [&] {
    server->mode = simulator::OffsetServer::Mode::silent;
    flyAway();
    server->mode = simulator::OffsetServer::Mode::succeeds;
  };
  // Every entry brings the aircraft away from DKB in its own way while a hold there is planned or
  // is planned afterwards. The loop then expects the same from all of them: back to the fix, once
  // round, and out.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"offset", [&] { FlyTo("DKB"), Revise("DKB"), Enter("3R", "L2"), Press("L3"), Press("R6"); }},
      {"at the FROM waypoint", [&] { FlyTo("WLD"), flyAway(), hold(); }},
      {"left, and planned again", [&] { hold(), flyPhase(kInbound), leave(), FlyTo("WLD"), flyAway(), hold(); }},
      {"direct-to erased",
       [&] { hold(), flyPhase(kInbound), Press("DIR"), Enter("WLD", "L1"), flyAway(), Press("L6"); }},
      {"link lost inbound", [&] { hold(), flyPhase(kInbound), Pass(2), loseLink(); }},
      {"link lost in the turn", [&] { hold(), flyPhase(kInbound), flyPhase(kTurnOutbound), loseLink(); }},
      {"link lost outbound", [&] { hold(), flyPhase(kOutbound), loseLink(); }},
  };
  // Copies of both are needed, since ActiveLeg in SetData is a row of this very plan. Restoring
  // one without the other would let the active leg point to a wrong row in the next case.
  const auto planned = std::pair(plan, SetData);
  for (const auto& [name, disturb] : cases) {
    SCOPED_TRACE(name);
    std::tie(plan, SetData) = planned;
    DirectFrom(Moved(Fix("WUR"), 0, 5), 180, "WUR"), Press("R6");
    disturb();
    // Active alone would not do, as the hold can count as active while the aircraft is still far
    // from DKB. Being within 1.5 NM at the same time proves that it has flown back.
    FlyUntil([&] { return flight.HoldData.Active && Distance(track.back().place, Fix("DKB")) < 1.5; }, 15);
    const size_t begin = track.size();
    flyPhase(kOutbound), flyPhase(kInbound);
    for (size_t i = begin; i < track.size(); ++i) ASSERT_LT(Distance(track[i].place, Fix("DKB")), 20);

    Revise("HOLD "), Pass(1);
    EXPECT_EQ(Right(6), "EXIT*") << Screen();
    Press("R6"), Pass(1.2);
    EXPECT_EQ(Right(6), "EXITING") << Screen();
    FlyUntil([] { return ActiveIdent() == "WLD"; }, 5);
    EXPECT_LT(Distance(track.back().place, Fix("DKB")), 2);
  }
}

TEST_F(EnRoute, AHoldAtAFixWithALowerLimitIsFlownAtTheCruiseLevel) {
  CruiseTowards("DKB");
  Pass(2);
  ConstrainOnLegs("DKB", "/FL110A"), Pass(1);
  EXPECT_EQ(Leg("DKB").PredAlt, 0) << "shown as missed";
  Revise("DKB"), Press("L3"), Press("R6");
  FlyUntil([] { return flight.HoldData.Active; }, 10);
  ExpectCruiseAt(33000);
  EXPECT_THAT(phases, ElementsAre(2));
}

TEST_F(EnRoute, AConstraintThatIsClearedDoesNotLiveOnInTheHoldAtItsFix) {
  CruiseTowards("DKB");
  ConstrainOnLegs("DKB", "/3300");
  Revise("DKB"), Press("L3"), Press("R6");
  // Waits until the descent to the constraint has really begun. A constraint cleared earlier would
  // leave nothing to show that the hold had taken it over.
  FlyUntil([&] { return standIn->Altitude() < 32000; }, 10);
  ConstrainOnLegs("DKB", "CLR");
  ExpectCruiseAt(33000);
}

TEST_F(EnRoute, ALimitEnteredInAHoldIsFlownAndShown) {
  // The row below the hold is that of its fix, where its limits are typed and shown. The line is
  // looked up again at each use, because rows move while the aircraft flies.
  const auto lineBelowHold = [&] { return Press("F-PLN"), static_cast<int>(Val(LineOf("HOLD "))) + 1; };
  const auto shown = [&] { return Right(lineBelowHold()); };
  const auto enterLevel = [&](const char* level) { Press("PROG"), Enter(level, "L1"), Pass(3); };
  CruiseTowards("DKB");
  enterLevel("240");
  Revise("DKB"), Press("L3"), Press("R6");
  FlyUntil([] { return flight.HoldData.Active; }, 15);
  ExpectCruiseAt(24000);
  EXPECT_THAT(shown(), testing::EndsWith("FL240")) << Screen();
  enterLevel("280");
  EXPECT_THAT(shown(), testing::EndsWith("FL280")) << Screen();
  ExpectCruiseAt(28000);

  Enter("/FL200", "R" + NumText(lineBelowHold())), Pass(3);
  EXPECT_THAT(shown(), testing::EndsWith("FL200")) << Screen();
  FlyUntil([&] { return standIn->Altitude() < 20050; }, 15), Pass(10);
  EXPECT_NEAR(standIn->Altitude(), 20000, 50);
  EXPECT_THAT(shown(), testing::EndsWith("FL200")) << Screen();
  Clear("R" + NumText(lineBelowHold()));
  ExpectCruiseAt(28000);
  // "At or above FL200" is met at FL280 already, so this entry must not bring the aircraft down as
  // the plain FL200 did.
  Enter("/FL200A", "R" + NumText(lineBelowHold()));
  ExpectCruiseAt(28000);
}

TEST_F(EnRoute, AHoldIsFlownWithACleanWingOrAsFastAsItsFixSays) {
  // The cases build on each other in this order, and CLR at the end must lead back to the first
  // speed. A command of 700 is Mach .70. The 350 kt are shown as typed, but at this level Mach .82
  // is commanded instead.
  const struct {
    const char *entry, *shown;
    int command;
  } cases[] = {{"", "SPD 226", 226},
               {"260/", "SPD 260", 260},
               {".70/", "SPD .70", 700},
               {"350/", "SPD 350", 820},
               {"CLR", "SPD 226", 226}};
  CruiseTowards("DKB");
  Revise("DKB"), Press("L3"), Press("R6");
  FlyUntil([] { return flight.HoldData.Active; }, 15);
  for (const auto& c : cases) {
    Press("F-PLN");
    const int line = static_cast<int>(Val(LineOf("HOLD "))), fix = line + 1;
    const std::string entry = c.entry, key = "R" + NumText(fix);
    if (!entry.empty()) entry == "CLR" ? Clear(key) : Enter(entry, key);
    Pass(2), ShowPage("LEGS");
    EXPECT_THAT(ShownText(&ScreenFields::tc, line), testing::HasSubstr(c.shown)) << Screen();
    EXPECT_EQ(flight.CmdSpeed, c.command);
  }
}

TEST_F(EnRoute, AHoldOfTheSecondaryPlanIsFlownWithACleanWingToo) {
  CruiseTowards("DKB");
  Press("SEC F-PLN"), Press("L1"), Press("SEC F-PLN"), Press("L2");
  Press("L" + LineOf("DKB")), Press("L3");
  Press("SEC F-PLN"), Press("L4");
  FlyUntil([] { return flight.HoldData.Active; }, 15);
  EXPECT_EQ(flight.CmdSpeed, 226);
}

// The limit is one for the way to the fix. What the pilot types there counts in the hold too.
TEST_F(EnRoute, AHoldIsNotFlownAsFastAsTheLimitOfAnArrival) {
  const auto fixKey = [this] { return Press("F-PLN"), "R" + NumText(Val(LineOf("HOLD ")) + 1); };
  Arrivals(), Choose("ILS11"), Choose("MABO1W"), Press("R6");
  ASSERT_EQ(Leg("NERDU").Speed, -250);
  const auto planned = std::pair(plan, SetData);
  // A negative Speed is a limit that must not be exceeded, as the -250 above. A speed typed before
  // the hold was made is kept in it; without one, 0 here, the hold falls back to 226 kt and not to
  // the 250 of the arrival.
  for (const int typedBefore : {240, 0}) {
    SCOPED_TRACE(typedBefore);
    std::tie(plan, SetData) = planned;
    Place(Moved(Fix("NERDU"), 300, 20), 120, 12000);
    Press("DIR"), Enter("NERDU", "L1"), Press("R6");
    if (typedBefore != 0) ConstrainOnLegs("NERDU", NumText(typedBefore) + "/");
    Revise("NERDU"), Press("L3"), Press("R6");
    FlyUntil([] { return flight.HoldData.Active; }, 15);
    EXPECT_EQ(flight.CmdSpeed, typedBefore != 0 ? typedBefore : 226);
  }
  for (const int typed : {210, 245}) {
    Enter(NumText(typed) + "/", fixKey()), Pass(1);
    EXPECT_EQ(flight.CmdSpeed, typed);
  }
  Press(fixKey()), Enter("235", "L3"), Pass(1);
  EXPECT_EQ(flight.CmdSpeed, 235) << "on VERT REV";
  Clear(fixKey()), Pass(1);
  EXPECT_EQ(flight.CmdSpeed, 226);
}

// Magnetic at the fix: DIR TO, F-PLN and the aircraft mean the same one. The aircraft's own variation is 0.
TEST_F(EnRoute, ARadialInIsFlownTowardsItsFixFromAnySide) {
  const char* const entries[] = {"270", "", "240", "350", "180", "090", "100", "360"};
  const GeoPoint fix = Fix("MATIG");
  for (const int east : {0, 10, -10}) {
    for (const char* typed : entries) {
      SCOPED_TRACE(typed + (" " + std::to_string(east)));
      DirectFrom(Moved(fix, 270, 44), 90, "MATIG");
      SetVariation(east);
      const double proposed = Val(Right(4));
      EXPECT_NEAR(proposed, 270 - east, 3);
      Enter(typed, "R4");
      // The page shows magnetic radials and Course gives true ones. With 10 deg east a typed 090
      // is the true radial 100, and the aircraft has to come in on 280.
      const double shown = Val(Right(4)), radial = shown + east;
      EXPECT_EQ(shown, *typed ? Val(typed) : proposed);
      Press("R6");
      ASSERT_EQ(ActiveIdent(), "MATIG");
      EXPECT_EQ(SmallLeft(Whole(Val(LineOf("MATIG")))), " R" + NumText(shown) + "\xB0") << Screen();
      FlyUntil([] { return ActiveIdent() != "MATIG"; }, 20);
      const Moment& passing = Passing("MATIG");
      const double angle = Course(fix, passing.place) - radial, distance = Distance(fix, passing.place);
      EXPECT_NEAR(distance * SinD(angle), 0, 1) << "beside the radial";
      // The sine of 90 minus the angle is the part of the distance along the radial. 5 plus or
      // minus 6 allows from 1 NM behind the fix to 11 NM before it.
      EXPECT_NEAR(distance * SinD(90 - angle), 5, 6) << "the turn to the next leg begins up to 10 NM early";
      EXPECT_NEAR(AngleDiff(passing.heading, radial + 180), 0, 15);
    }
  }
}

TEST_F(EnRoute, ARadialOutIsFlownAwayFromItsFix) {
  const GeoPoint fix = Fix("MATIG");
  for (const int east : {10, -10}) {
    for (const char* typed : {"", "090", "002", "333"}) {
      SCOPED_TRACE(typed + (" " + std::to_string(east)));
      DirectFrom(Moved(fix, 270, 44), 90, "MATIG");
      SetVariation(east);
      Enter(typed, "R5");
      const double shown = Val(Right(5));
      EXPECT_NEAR(shown, *typed ? Val(typed) : 90 - east, 3);
      Press("R6");
      EXPECT_EQ(SmallLeft(Whole(Val(LineOf("MATIG")))), " R" + NumText(shown) + "\xB0") << Screen();
      // The aircraft starts 44 NM from the fix, so a distance of 60 alone does not prove that it
      // has passed it. The bearing from the fix in the next line does.
      FlyUntil([&] { return Distance(fix, AircraftPosition()) > 60; }, 20);
      EXPECT_NEAR(AngleDiff(Course(fix, AircraftPosition()), shown + east), 0, 1);
    }
  }
}

TEST_F(EnRoute, ATypedWaypointIsFlownToDirectWhateverWasChosenBefore) {
  const GeoPoint begin = Moved(Fix("WUR"), 300, 40);
  for (const char* radialKey : {"R4", "R5"}) {
    // The radial is flown for a moment first, so that there is something left over which the new
    // direct-to to DKB could wrongly take along.
    DirectFrom(begin, 120, "WUR");
    Enter("090", radialKey), Press("EXEC"), Pass(2);
    Press("DIR"), Enter("DKB", "L1"), Press("R6"), Pass(5);
    EXPECT_EQ(Left(1), "T-P") << Screen();
    EXPECT_NEAR(AngleDiff(standIn->Heading(), Course(AircraftPosition(), Fix("DKB"))), 0, 15) << radialKey;
  }
  Press("DIR"), Enter("WLD", "L1"), Enter("090", "R5"), Press("EXEC");
  FlushAllData(true);
  Press("DIR");
  EXPECT_EQ(Left(1), " `    ]");
}

struct Region {
  const char* name;
  GeoPoint begin;
  double heading;
  std::vector<std::string> fixes;
};
class FarNorth : public Flight, public testing::WithParamInterface<Region> {};

TEST_P(FarNorth, IsFlownLikeAnyOther) {
  Initialise("330");
  EnterRoute(GetParam().fixes);
  Press("EXEC");
  Place(GetParam().begin, GetParam().heading, 33000);
  FlyTo("LLX04");
  const GeoPoint first = Fix("LLX01"), second = Fix("LLX02");
  // The room for the first turn depends on where the aircraft came from, which is the place where
  // it was put and no fix of the plan.
  ExpectOnPath({"LLX02", "LLX03"}, first, TurnRoom(GetParam().begin, first, second));
}
// One route steps from 179.5 east to 179.5 west, where a plain difference of longitudes would be
// 359 deg instead of 1. The other passes 1.5 NM-degrees of latitude from the pole, with longitudes
// that change by 90 deg from one fix to the next.
INSTANTIATE_TEST_SUITE_P(
    Regions, FarNorth,
    testing::Values(Region{"DateLine", {60, 178}, 60, {"N6030/E17930", "N6030/W17930", "N6100/W17800", "N6100/W17000"}},
                    Region{"Pole", {87, -30}, 40, {"N8800/E00000", "N8830/E09000", "N8730/E16000", "N8500/E17000"}}),
    [](const auto& region) { return region.param.name; });

}  // namespace
