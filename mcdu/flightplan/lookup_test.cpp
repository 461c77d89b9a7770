/*
 * Checks the lookups against the small database of the fixture, to which the cases add records of
 * their own. Most results are compared as one text that Found makes from plan.FoundNavs, so
 * content and order are checked together.
 */
#include "mcdu/flightplan/lookup.h"

#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"
#include "tests/plan_fixture.h"

class LookupTest : public PlanTest {
 protected:
  static std::string Found(const char* ident, int mode = 0, const char* kinds = "", double frequency = 0) {
    FindNavs(ident, mode, kinds, frequency);
    std::string found;
    for (const NavaidRec& record : plan.FoundNavs) {
      // The latitude is cut to whole degrees: 50.6 reads @50. Candidates that a case must tell
      // apart need different kinds, idents or whole degrees.
      found += record.Kind.Str() + ":" + record.Ident.Str() + "@" + std::to_string(static_cast<int>(record.Lat)) + " ";
    }
    return found;
  }
};

TEST_F(LookupTest, FindsByIdentKindAndFrequency) {
  example::AddNavaid(example::Navaid("HLD", "BRAVO", 50.6, 8.8));
  example::AddNavaid(example::Navaid("CYC", "CYCLE", 0, 0));
  example::AddNavaid(example::Navaid("", "EXXB", 51.0, 10.55));  // a user runway repeats its airport
  // The counterpart to EXXB: no record with a kind has this ident, so the one without a kind is
  // what remains.
  example::AddNavaid(example::Navaid("", "USER", 52.0, 9.0));
  // It shares 112.3 with VRA but lies beyond the range of 200 NM, so the frequency has to find VRA
  // alone.
  example::AddNavaid(example::Navaid("VOR", "FAR", 60.0, 30.0, 112.3f));
  const struct {
    const char* ident;
    int mode;
    const char* kinds;
    double frequency;
    const char* found;
  } cases[] = {
      {"DELTA", 0, "", 0, "FIX:DELTA@50 FIX:DELTA@40 "},
      {"DELTA", 1, "", 0, "FIX:DELTA@50 "},
      {" DELTA ", 1, "", 0, "FIX:DELTA@50 "},
      {"BRAVO", 0, "", 0, "FIX:BRAVO@50 "},
      {"BRAVO", 0, "HLD", 0, "HLD:BRAVO@50 "},
      {"CYCLE", 0, "", 0, ""},
      {"EXXB", 0, "", 0, "ICA:EXXB@51 "},
      {"EXXB", 0, "VOR", 0, ""},
      {"USER", 0, "", 0, ":USER@52 "},
      {"EXXB27", 0, "", 0, "WPT:RW27@51 "},
      {"EXXB09", 0, "", 0, ""},
      {"bravo", 0, "", 0, ""},
      {"BRAV", 0, "", 0, ""},
      {"BRAVOO", 0, "", 0, ""},
      {"", 0, "", 112.3, "VOR:VRA@50 "},
      {"", 0, "NDB", 112.3, ""},
      {"", 0, "", 0, ""},
  };
  // BRAV and BRAVOO show that an ident has to match in full, and bravo that case counts. EXXB with
  // VOR stays empty because the airport displaces the user runway before the filter removes the
  // airport.
  for (const auto& c : cases) {
    EXPECT_EQ(Found(c.ident, c.mode, c.kinds, c.frequency), c.found) << c.ident << " " << c.kinds << c.frequency;
  }
}

TEST_F(LookupTest, StoredWaypointsCountUntilTheyAreDeleted) {
  navdata.SupNavaids.Add(example::Navaid("", "MYWPT", 50.1, 8.1));
  EXPECT_EQ(Found("MYWPT"), "WPT:MYWPT@50 ");
  // Deleting overwrites the first character and leaves the record in the list, so the rows behind
  // it do not shift.
  navdata.SupNavaids[1].Ident[0] = '\0';
  EXPECT_EQ(Found("MYWPT"), "");
}

TEST_F(LookupTest, APointOfThePlanCanBeEnteredAgain) {
  SetPlan({{"ALFAA"}, {"PBD01"}, {"(3000)"}});
  EXPECT_EQ(Found("PBD01"), "");  // it has no position yet
  // Row 2 is PBD01. A latitude alone is enough for it to count as having a position.
  plan.FlightLegs[2].Lat = 49.5;
  EXPECT_EQ(Found("PBD01"), "WPD:PBD01@49 ");
}

TEST_F(LookupTest, IdentsFilledWithCodeZeroOrBlanksAreFoundInALargeIndex) {
  for (int i = 0; i < 300; ++i) {
    NavaidRec record = example::Navaid("FIX", ("Q" + std::to_string(i)).c_str(), 10, i / 10.0);
    // Odd numbers get code 0 as filling, even ones keep their blanks. Q1, Q10 and Q100 begin
    // alike, so a range that is too wide or too narrow would show in the count.
    if (i % 2) std::replace(record.Ident.Data(), record.Ident.Data() + 5, ' ', '\0');
    navdata.Navaids.Add(record);
  }
  // The records were added to Navaids directly, and the lookup reaches them through IdentIndex.
  example::IndexNavaids();
  for (int i = 0; i < 300; ++i) {
    const std::string ident = "Q" + std::to_string(i);
    EXPECT_EQ(SearchNavs(ident, 0, "", 0, 0, 0).Last(), 1) << ident;
  }
}

TEST_F(LookupTest, AnEmptyDatabaseFindsNothing) {
  navdata = {};
  // The three idents take different ways: through the ident index, through the airport of a runway
  // and through the frequency.
  for (const char* ident : {"DELTA", "EXXB27", ""}) EXPECT_EQ(Found(ident, 0, "", 112.3), "") << ident;
}

TEST_F(LookupTest, TheNearestIsTakenAroundTheReferenceWhileThePilotIsNotAsked) {
  plan.AutoPickNearest = true;
  EXPECT_EQ(Found("DELTA"), "FIX:DELTA@50 ");
  // From 41, -3 the DELTA at 40 is the nearer one. Found passes mode 0, yet a single candidate
  // comes back, because AutoPickNearest overrides the mode.
  plan.LookupRefLat = 41;
  plan.LookupRefLon = -3;
  EXPECT_EQ(Found("DELTA"), "FIX:DELTA@40 ");
}

TEST_F(LookupTest, ProceduresAreLookedUpAroundTheirAirport) {
  SetData.DestLat = SetData.DestLon = 0;  // not known yet: the database says where the airport is
  // The second ALFAA, near the destination at 51.0; the one at 50.2 is nearer to the origin.
  // ProcIsDeparture thus decides which of them comes first.
  example::AddNavaid(example::Navaid("FIX", "ALFAA", 51.1, 10.4));
  FindProcNavs("ALFAA", 1, "");
  EXPECT_EQ(plan.FoundNavs[1].Lat, 51.1);
  EXPECT_EQ(plan.LookupRefLat, 51.0);
  plan.ProcIsDeparture = true;
  FindProcNavs("ALFAA", 1, "");
  EXPECT_EQ(plan.FoundNavs[1].Lat, 50.2);
  FindProcNavs("RW27", 1, "");
  EXPECT_TRUE(plan.FoundNavs.Empty());  // the origin has no such runway
  plan.ProcIsDeparture = false;
  FindProcNavs("RW27", 1, "");
  EXPECT_EQ(plan.FoundNavs[1].Lon, 10.55);
}

TEST_F(LookupTest, ReadsPublishedHoldings) {
  // The number behind the turn in the first name does not appear in the result. An empty name
  // yields the defaults of PublishedHold.
  const struct {
    const char* name;
    float frequency;
    double course;
    int speed;
    double minutes, distance;
    char turn;
  } cases[] = {{"BRAVO/270/T10 L 5000", 0, 270, 0, 1, 0, 'L'},
               {"BRAVO/090/D45 R", 0, 90, 0, 0, 4.5, 'R'},
               {"BRAVO/220/T15 L", 300, 300, 220, 1.5, 0, 'L'},
               {"", 0, 0, 0, 0, 0, 'R'}};
  for (const auto& c : cases) {
    NavaidRec record;
    record.Name = c.name;
    record.Freq = c.frequency;
    const PublishedHold hold = ReadHold(record);
    EXPECT_EQ(hold.course, c.course) << c.name;
    EXPECT_EQ(hold.speed, c.speed) << c.name;
    EXPECT_EQ(hold.minutes, c.minutes) << c.name;
    EXPECT_EQ(hold.distance, c.distance) << c.name;
    EXPECT_EQ(hold.turn, c.turn) << c.name;
  }
}
