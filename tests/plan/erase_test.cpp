// ERASE in flight, with all that happens while a modification waits.
#include <functional>
#include <string>
#include <utility>

#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/settings.h"
#include "tests/plan/plan_by_keys.h"

namespace {

using testing::StartsWith;

// Makes a modification in flight, lets the aircraft or the crew go on meanwhile, then erases it
// and compares the plan with the one before. ERASE has to bring back the planned legs and
// procedures, but not undo what happened since: fixes passed, a hold left, entries on INIT. The
// helpers work through the keys as a pilot would, and PassFix moves the aircraft along the
// modified plan. The constant is the tail of the planned route from MATIG on, shared by the
// expected texts.
const std::string kFromMatig = "MATIG LNZ --- STO WW611 WW612 RW16 LOWW16 ";

// Starts each test with the route, the approach and the alternate confirmed, so that a later ERASE
// has a settled plan to go back to.
class Erase : public PlanByKeys {
 protected:
  void SetUp() override {
    PlanByKeys::SetUp();
    settings.UseOpenGL = false;  // drawing would take most of the time
    Plan("EDDF/LOWW");
    for (const char* ident : {"WUR", "DKB", "WLD", "MATIG", "LNZ"}) Append(ident);
    Approach("ILS16"), Via("STO"), Press("R6");
    Press("INIT"), Enter("LHBP", "L2"), Press("F-PLN");
    ASSERT_EQ(Legs(), "WUR DKB WLD " + kFromMatig);
  }
  // L2 with nothing typed opens the page for the fix, so the scratchpad has to be empty.
  void Revise(const std::string& ident) { ScrollTo(2, ident), Press("L2"); }
  // The entry lands in front of the fix named by above: SBG at MATIG gives SBG MATIG.
  void Insert(const std::string& entry, const std::string& above) { ScrollTo(2, above), Enter(entry, "L2"); }
  void Delete(const std::string& ident) { ScrollTo(2, ident), Press("CLR"), Press("L2"); }
  // Clears the scratchpad first, as a text left there would go with L6 as an entry. The second at
  // the end lets the cycles settle the plan before it is read.
  void PressErase() {
    side.ScratchText.clear();
    ShowPage("LEGS");
    ASSERT_EQ(Left(6), "{ERASE") << Screen();
    Press("L6"), Press("F-PLN"), Pass(1);
  }
  // The aircraft is put at the active fix, until the leg ends there.
  void PassFix() {
    const LegRec fix = plan.FlightLegs[SetData.ActiveLeg];
    // InbdCourse is in tenths of a degree and points back along the leg: 2900 gives 290 + 180,
    // wrapped to a heading of 110.
    PlaceAircraft(fix.Lat, fix.Lon, Norm360(fix.InbdCourse / 10.0 + 180), 8000);
    Pass(1);
    ASSERT_EQ(flight.FromLeg.Ident.Str(), fix.Ident.Str());
  }
};

TEST_F(Erase, TakesBackTheModificationAloneWhateverItIs) {
  const struct {
    const char* kind;
    std::function<void()> modify;
    int passed;  // legs of the modified plan
    // The planned fix that counts as passed last after ERASE, or null if none was passed. It may
    // differ from the modified plan's count: SULUS, WUR and DKB are three legs, yet the planned
    // route goes on behind DKB.
    const char* from;
  } cases[] = {
      {"insert far ahead", [&] { Insert("SBG", "MATIG"); }, 3, "WLD"},
      {"insert next", [&] { Insert("SULUS", "WUR"); }, 3, "DKB"},
      {"insert a later fix", [&] { Insert("WLD", "DKB"); }, 2, "WUR"},
      {"delete", [&] { Insert("SBG", "MATIG"), Delete("DKB"); }, 2, "WLD"},
      {"direct-to", [&] { Press("DIR"), Enter("DKB", "L1"); }, 1, "DKB"},
      {"abeam points", [&] { Press("DIR"), Enter("WLD", "L1"), Press("R3"); }, 2, "DKB"},
      {"hold", [&] { Revise("DKB"), Press("L3"); }, 2, "DKB"},
      {"airway", [&] { Revise("WUR"), Enter("UZ669/DKB", "R3"); }, 3, "DKB"},
      {"procedures", [&] { Approach("ILS11"), Star("MABO1W"), Sid("25C", "SULU1F"); }, 0, nullptr},
      {"arrival", [&] { Approach("ILS11"), Star("MABO1W"); }, 2, "DKB"},
      {"new destination", [&] { Revise("WLD"), Enter("EDDM", "R4"); }, 3, "WLD"},
      {"diversion", [&] { Revise("DKB"), Press("L4"); }, 2, "DKB"},
  };
  const auto procedures = [] {
    // The longitude is included to show that the position of the destination comes back along with
    // its name.
    return SetData.OrigRwy.Str() + SetData.SidName.Str() + SetData.DestIcao.Str() + SetData.DestRwy.Str() +
           SetData.StarName.Str() + SetData.ApprName.Str() + SetData.ApprVia.Str() + NumText(SetData.DestLon);
  };
  const std::string planned = Legs(), chosen = procedures();
  int round = 0;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.kind);
    // The round before has flown past fixes, so each one starts again ahead of WUR.
    PlaceBefore("WUR", 20);
    c.modify();
    for (int i = 0; i < c.passed; ++i) PassFix();
    // Level and alternate differ from those of the round before, so a value that was not taken
    // over cannot pass for the new one. The alternate relies on round having been raised just
    // before it.
    const std::string level = NumText(200 + 10 * ++round), alternate = round % 2 ? "LOWS" : "LKPR";
    const auto enter = [&] {
      side.ScratchText.clear();
      ShowPage("INIT"), Enter(level, "L6"), Enter("DLH" + level, "L3"), Enter(alternate, "L2");
    };
    // Odd rounds enter on this side, even ones on the second side.
    round % 2 ? enter() : ForSecondSide(enter);
    PressErase();
    EXPECT_EQ(Legs() + procedures(), planned + chosen);
    // Skips the fix and the blank after it, which takes idents of three letters: from DKB the rest
    // begins with WLD.
    EXPECT_EQ(Ahead(), c.from ? planned.substr(planned.find(c.from) + 4) : planned);
    EXPECT_TRUE(!c.from || flight.FromLeg.Ident == c.from) << flight.FromLeg.Ident.Str();
    EXPECT_FALSE(flight.HoldData.Active);
    // These entries were made while the modification waited and have to outlast ERASE. Round one
    // gives 21000, DLH210 and LOWS.
    EXPECT_EQ(NumText(SetData.CruiseAlt) + SetData.FlightNumber.Str() + SetData.AltnIcao.Str(),
              level + "00DLH" + level + alternate);
  }
}

TEST_F(Erase, LeavesAFixBehindThatTheModificationHasLedPast) {
  const GeoPoint dkb = PointOf(Leg("DKB")), wld = PointOf(Leg("WLD"));
  const double onwards = Course(dkb, wld);
  // The direct-to MATIG passes DKB ten miles to the side. Fifteen miles short of it DKB is still
  // to be flown; fifteen miles beyond, it counts as passed although it was never overflown.
  for (const auto& [miles, ahead] : {std::pair(-15, "DKB"), {15, "WLD"}}) {
    PlaceBefore("DKB", 30);
    Press("DIR"), Enter("MATIG", "L1");
    const GeoPoint beside = Moved(Moved(dkb, onwards, miles), onwards - 90, 10);
    PlaceAircraft(beside.Lat, beside.Lon, onwards, 8000), Pass(1);
    PressErase();
    EXPECT_THAT(Ahead(), StartsWith(ahead));
  }
}

TEST_F(Erase, LeavesAHoldAsItIsFlown) {
  FlyHoldAt("DKB");
  Insert("SBG", "MATIG"), Pass(5), PressErase();
  EXPECT_TRUE(flight.HoldData.Active) << "it goes on";

  Insert("SBG", "MATIG");
  ScrollTo(2, "HOLD "), Press("R2");
  // Leaving takes until the aircraft is back at the fix, so up to 200 seconds are allowed.
  for (int second = 0; second < 200 && flight.HoldData.Active; ++second) Pass(1);
  PressErase();
  EXPECT_EQ(Ahead(), "WLD " + kFromMatig) << "it has been left";

  HoldAt("WLD");
  // The modified plan has no hold at WLD, so the aircraft flies on over it. ERASE must not send it
  // back to the planned hold there.
  Insert("SBG", "MATIG"), Revise("LNZ"), Press("L3"), PassFix();  // the new hold replaces it
  PressErase();
  EXPECT_EQ(Ahead(), kFromMatig) << "it has not been entered";
}

TEST_F(Erase, AnotherDirectToBeginsWithTheFixesThatAreStillAhead) {
  PlaceBefore("WUR", 20);
  // Passes WUR and DKB. The new direct-to builds on the waiting change, so SBG stays in the plan.
  Insert("SBG", "MATIG"), PassFix(), PassFix();
  Press("DIR");
  EXPECT_EQ(Left(2), "{WLD");
  Enter("ERL", "L1");
  EXPECT_EQ(Ahead(), "ERL WLD SBG " + kFromMatig);
}

TEST_F(Erase, OnDirToLeavesTheChangeThatWaitedBefore) {
  // The cases build on each other without ERASE in between, so the targets have to lie ever
  // further along the route.
  const struct {
    const char* kind;
    std::function<void()> modify;
    const char* target;
  } cases[] = {
      {"insert", [&] { Insert("SBG", "MATIG"); }, "DKB"},
      {"runway", [&] { Approach("ILS11"); }, "WLD"},
      {"new destination", [&] { Revise("MATIG"), Enter("EDDM", "R4"); }, "MATIG"},
  };
  PlaceBefore("WUR", 20);
  for (const auto& c : cases) {
    SCOPED_TRACE(c.kind);
    c.modify(), Pass(0.5);
    const std::string changed = Ahead();
    Type(c.target), Press("DIR"), Pass(0.5);
    EXPECT_FALSE(ifexec()) << "confirmed";
    // L1 takes the typed target and L6 gives it up again. The earlier change has to remain, not
    // the plan before it.
    Press("L1"), Pass(0.5), Press("L6"), Pass(0.5);
    EXPECT_EQ(Ahead(), changed);
    Enter(c.target, "L1"), Pass(0.5), Clear("L1"), Pass(0.5);
    EXPECT_EQ(Ahead(), changed) << "nor is a target flown to that the page does not show";

    // OTT is replaced by a target from the list, and the page is left and opened again, before R6
    // inserts. OTT must leave no trace in the plan.
    Enter("OTT", "L1"), Pass(0.5);
    const std::string typed = "{" + std::string(c.target);
    for (int line = 2; line <= 5; ++line)
      if (Left(line) == typed) Press("L" + NumText(line));
    Pass(0.5), Press("PROG"), Pass(0.5), Press("DIR"), Pass(0.5);
    EXPECT_TRUE(ifexec()) << "the direct-to itself waits for INSERT";
    Press("R6"), Pass(0.5);
    EXPECT_EQ(Ahead(), changed.substr(changed.find(c.target)));
  }
}

TEST_F(Erase, TheRouteToTheAlternateComesBackOnlyWithItsDestinationAndAlternate) {
  const auto newRoute = [&](const std::string& alternate) {
    Press("INIT"), Enter(alternate, "L2");
    // Puts a known leg in place of whatever was proposed, so that R6 has a route to insert.
    routes.ProposedAltnLegs.Clear();
    routes.ProposedAltnLegs.Add(Leg("WUR"));
    Press("R6");
    ASSERT_FALSE(plan.AltnLegs.Empty()) << Screen();
  };
  // The destination is unchanged and the new alternate outlasts ERASE, so its route still fits.
  Insert("SBG", "MATIG"), newRoute("LKPR"), PressErase();
  EXPECT_FALSE(plan.AltnLegs.Empty());
  // This route starts at Vienna, goes with the new destination and has to return with the old one.
  Insert("SBG", "MATIG"), newRoute("EDDM");
  Revise("WLD"), Enter("LSZH", "R4"), PressErase();
  EXPECT_FALSE(plan.AltnLegs.Empty());
  Revise("WLD"), Enter("LSZH", "R4"), newRoute("EDDF"), PressErase();
  EXPECT_TRUE(plan.AltnLegs.Empty()) << "it began at Zurich";
}

TEST_F(Erase, AFlightThatIsSetUpMeanwhileEndsTheModification) {
  for (const char* entry : {"EDDFLSZH1", ""}) {
    // The first round replaces the flight, so the row is taken by its place and not by a fixed
    // ident.
    Insert("SBG", plan.FlightLegs[2].Ident.Str());
    ASSERT_TRUE(ifexec());
    Press("INIT");
    *entry != 0 ? Type(entry) : Press("CLR");
    Press("L1");
    EXPECT_FALSE(ifexec()) << entry;
  }
}

}  // namespace
