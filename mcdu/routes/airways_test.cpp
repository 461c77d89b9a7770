/*
 * Checks how airways are followed from fix to fix, against small navigation files that each test
 * can extend. Additions to the network reach the code under test only after network.Write() has
 * put them into the files. Lookups leave their results in the shared lists routes.AwySegment and
 * routes.AwyEntries, so a test first calls a helper for its text and may then examine the list
 * itself. Both lists count their entries from 1.
 */
#include "mcdu/routes/airways.h"

#include "mcdu/flightplan/airway_point.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/routes/airway_graph.h"
#include "tests/airway_network.h"
#include "tests/mutator.h"

namespace {

class Airways : public AirwayTest {
 protected:
  // Each ident is followed by a blank, so an empty text means that no way was found. The leg
  // supplies a position as well as an ident, by which FindAirway tells namesakes apart.
  static std::string Segment(const char* airway, const char* from, const char* to) {
    FindAirway(airway, StartAt(MakeLeg({from})), to);
    std::string line;
    for (const AwyFixRec& fix : routes.AwySegment) line += fix.Ident.Str() + " ";
    return line;
  }

  // Shows an entry as airway and ident, or by its Text when it has no ident. The list is cleared
  // first, so entries of an earlier call cannot show up here.
  std::string Neighbours(const char* ident, const char* target) const {
    routes.AwyEntries.Clear();
    BuildAirways(network.FixNo(ident), target);
    std::string line;
    for (const AwyEntryRec& entry : routes.AwyEntries)
      line += (entry.Ident.Blank() ? entry.Text.Str() : entry.AirwayName.Str() + "." + entry.Ident.Str()) + " ";
    return line;
  }
};

// PARTS has three stretches, and no way may cross a bar: VRA to VRB is empty although both are
// listed. It passes only a namesake of the DELTA that MakeLeg gives, so even DELTA to DELTA is
// empty there, while ONE gives VRB for VRB to VRB. Words too long are cut to their field: BOTH123
// finds BOTH12, and BRAVOS finds BRAVO.
TEST_F(Airways, ASegmentRunsInFlyingOrder) {
  example::AddNavaid(example::Navaid("FIX", "SOUTH", 49.0, 8.3));
  network.AddAirway("PARTS", "VRA ALFAA | BRAVO VRB | DELTA' SOUTH |");
  network.Write();
  const struct {
    const char *airway, *from, *to, *fixes;
  } cases[] = {
      {"BOTH12", "VRA", "DELTA", "VRA ALFAA BRAVO DELTA "},
      {"BOTH12    ", "VRB  ", "ALFAA", "VRB DELTA BRAVO ALFAA "},
      {"BOTH123", "BRAVO", "ALFAA", "BRAVO ALFAA "},
      {"BOTH12", "DELTA", "BRAVOS", "DELTA BRAVO "},
      {"RING", "BRAVO", "VRA", "BRAVO VRA "},
      {"ONE", "SOUTH", "VRB", "SOUTH VRB "},
      {"PARTS", "BRAVO", "VRB", "BRAVO VRB "},
      {"PARTS", "VRA", "VRB", ""},
      {"PARTS", "ALFAA", "BRAVO", ""},
      {"PARTS", "DELTA", "SOUTH", ""},
      {"PARTS", "DELTA", "DELTA", ""},
      {"ONE", "SOUTH", "ALFAA", ""},
      {"ONE", "VRB", "VRB", "VRB "},
      {"ONE", "BRAVO", "BRAVO", ""},
      {"ONE", "VRA", "DELTA", ""},
      {"one", "VRA", "VRB", ""},
      {"", "VRA", "VRB", ""},
  };
  for (const auto& c : cases) EXPECT_EQ(Segment(c.airway, c.from, c.to), c.fixes) << c.airway << c.from << c.to;
}

TEST_F(Airways, OfEqualIdentsTheOneNearTheEndOfTheRouteIsMeant) {
  EXPECT_EQ(FindAirwayPoint("DELTA").value().FixNo, 3);
  plan.RouteExtra.Resize(2);
  plan.RouteExtra[1].Lat = 41;
  EXPECT_EQ(FindAirwayPoint("DELTA").value().FixNo, 4);
  // Only the whole ident counts here: DELT is too short, and DELTAS is not cut to DELTA as
  // FindAirway does it.
  for (const char* ident : {"", "DELT", "DELTAS", "(1200)", "AAA", "ZZZ"})
    EXPECT_FALSE(FindAirwayPoint(ident)) << ident;
}

TEST_F(Airways, AFixOnTheEquatorIsFlown) {
  network.AddFix("ZERO", 0, 10);
  network.AddAirway("LINE", "VRB ZERO");
  network.Write();
  ASSERT_EQ(Segment("LINE", "VRB", "ZERO"), "VRB ZERO ");
  // The fix lies at latitude 0; AirwayLeg passes that through OffEquator so that the leg still
  // counts as having a position.
  EXPECT_TRUE(HasPosition(AirwayLeg(routes.AwySegment[2], "LINE")));
}

TEST_F(Airways, EveryFixIsFoundWhateverTheSizeOfTheFile) {
  for (int count = 1; count <= 1100; ++count) {
    network.AddFix("W" + Format(count, "0000"), 50, 8);
    // Each round adds a fix, but only the counts 1 to 8, the multiples of 255 and 505 are written
    // and searched. Numbers of added fixes begin at 8, so 505 of them end at number 512.
    if (count > 8 && count % 255 != 0 && count != 505) continue;
    network.Write();
    for (int i = 1; i <= count; ++i)
      ASSERT_EQ(FindAirwayPoint("W" + Format(i, "0000")).value_or(AirwayPoint{}).FixNo, 7 + i) << count;
  }
}

// An empty target lists all that can be reached, "-ONE" only what lies on that airway, and an
// ident only the ways to that fix. A ring also leads back to its start: from VRA, RING lists VRA
// itself.
TEST_F(Airways, WalksGoForwardToTheNodesOfEachStretch) {
  const struct {
    const char *from, *target, *found;
  } cases[] = {
      {"ALFAA", "", "BOTH12.DELTA BOTH12.VRB BOTH12.VRA RING.VRA ONE.SOUTH ONE.VRB "},
      {"ALFAA", "-ONE", "ONE.SOUTH ONE.VRB "},
      {"ALFAA", "VRB", "BOTH12.VRB ONE.VRB DIRECT.VRB> "},
      {"VRA", "-RING", "RING.ALFAA RING.VRA "},
      {"SOUTH", "VRA", ""},
      {"VRB", "-BOTH12", "BOTH12.DELTA BOTH12.ALFAA BOTH12.VRA "},
      {"NONE", "", ""},
  };
  for (const auto& c : cases) EXPECT_EQ(Neighbours(c.from, c.target), c.found) << c.from << c.target;
}

TEST_F(Airways, BehindARouteRowTheNodesThatLeadOnComeFirst) {
  plan.RouteExtra.Resize(2);
  plan.RouteExtra[1].Lat = 50.2;
  plan.RouteExtra[1].Lon = 8.3;
  EXPECT_THAT(Neighbours("ALFAA", ""), testing::StartsWith("BOTH12.VRB ONE.VRB BOTH12.DELTA "));
  // Neighbours shows the Text only of entries without an ident, so it is read from the list here.
  // The score equals the distance in the text.
  EXPECT_THAT(routes.AwyEntries[1].Text.Str(), testing::MatchesRegex("BOTH12.VRB   > 48..NM [0-9]+DEG[0-9]+"));
  EXPECT_EQ(routes.AwyEntries[1].Score, 48);
  Neighbours("VRA", "-ONE");
  EXPECT_EQ(routes.AwyEntries[3].Ident, "SOUTH");
  EXPECT_TRUE(routes.AwyEntries[3].Text.Blank()) << "farther from the destination than the node before it";
}

// The row still names VRB as its end, but the last leg that carries its tag 16 is BRAVO, so its
// record number has to change to that of BRAVO.
TEST_F(Airways, AShortenedRouteRowGoesOnFromItsNewEnd) {
  SetPlan({{"VRA", 16}, {"BRAVO", 16}});
  plan.RouteExtra.Add({.Via = "BOTH12", .To = "VRB", .RowTag = 16, .FixRecNo = 7});
  CleanUpRouteExtra();
  EXPECT_EQ(plan.RouteExtra[1].FixRecNo, network.FixNo("BRAVO"));
}

TEST_F(Airways, AMissingFileFindsNothingAndStaysMissing) {
  for (const char* name : {"cdu.awn", "cdu.awp", "cdu.awi"}) {
    // Brings back the file that the round before deleted, so that one file at a time is missing.
    network.Write();
    platform::Delete(name);
    EXPECT_EQ(Segment("ONE", "VRA", "VRB") + Neighbours("VRA", ""), "") << name;
    // A length of -1 shows that the lookup did not create the file while trying to open it.
    EXPECT_EQ(platform::Length(name), -1);
    EXPECT_THAT(ReadBytes(platform::List("*.log").at(0).name), testing::HasSubstr(name));
  }
}

TEST_F(Airways, ALongitudeCountedRoundTheGlobeIsTakenAsWest) {
  network.AddFix("WEST", 50, 350);
  network.AddAirway("OCEAN", "VRA WEST");
  network.Write();
  ASSERT_EQ(Segment("OCEAN", "VRA", "WEST"), "VRA WEST ");
  // 350 degrees less a full turn of 360 is -10.
  EXPECT_EQ(routes.AwySegment[2].Lon, -10);
}

TEST_F(Airways, DamagedFilesGiveNoFixOffTheGlobeAndStayAsTheyAre) {
  Mutator mutator;
  plan.RouteExtra.Resize(2);
  for (int round = 0; round < 300; ++round) {
    // Every round starts from whole files, so damage does not add up over the rounds.
    network.Write();
    const char* name = mutator.OneOf(std::array{"cdu.awn", "cdu.awp", "cdu.awi"});
    const std::string bytes = mutator.Mutated(mutator.Mutated(ReadBytes(name)));
    WriteBytes(name, bytes, platform::Lasts::thisRun);

    // What these calls find does not matter; they must come to an end, keep latitudes within 90
    // degrees and leave the damaged bytes alone.
    FindAirwayPoint("DELTA");
    Segment("BOTH12", "VRA", "VRB");
    Neighbours("ALFAA", "");
    for (const AwyFixRec& fix : routes.AwySegment) ASSERT_LE(std::abs(fix.Lat), 90);
    for (const AwyEntryRec& entry : routes.AwyEntries) ASSERT_LE(std::abs(entry.Lat), 90);
    ASSERT_EQ(ReadBytes(name), bytes);
  }
}

}  // namespace
