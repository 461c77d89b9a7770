// Every way of an airway into a plan, where names exist twice as they do in the world's database.
//
//   SPY, WSN   north of Amsterdam and near Bremen; SPY again in Alaska, WSN again in the North Sea
//   G10        SPY ENM in Alaska, and SPY EEL WSN
//   V6         PAM SPY, and WSN LBE HAM; also a beacon in British Columbia
//   A1         WSN in the North Sea to SPY; also a beacon near Amsterdam
//   J1         SPY ENM in Alaska alone
#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "tests/airway_network.h"
#include "tests/rig.h"

namespace {

// Written as Way() returns it, with a blank after each ident and the destination at the end. The
// missing apostrophes matter: they mean that the SPY and WSN near home were taken.
constexpr char kToHamburg[] = "SPY EEL WSN LBE HAM EDDH ";

// Builds a small network of airways in which the same ident stands for two places, and beacons
// bear the names of airways. In the text of an airway, an apostrophe marks the namesake added
// after the first fix of that ident. The tests then check through Way() which of the two a page
// took.
class Namesakes : public Unit {
 protected:
  // Each fix from the sample is looked up before its namesake is added, because afterwards the
  // ident no longer means one navaid. The network is written once everything is in it.
  void SetUp() override {
    Unit::SetUp();
    AddFromSample("EEL");
    network.AddFix("ENM", 62.8, -164.5);
    for (const char* ident : {"HAM", "LBE", "PAM", "SPY"}) AddFromSample(ident);
    AddNamesake("SPY", 57.2, -170.2);
    AddFromSample("WSN");
    AddNamesake("WSN", 52.5, 3.0);
    example::AddNavaid(example::Navaid("NDB", "V6", 50.7, -119.3));
    example::AddNavaid(example::Navaid("NDB", "A1", 52.8, 5.5));
    network.AddAirway("G10", "SPY' ENM | ENM SPY' | SPY EEL WSN | WSN EEL SPY |");
    network.AddAirway("V6", "PAM SPY | WSN LBE HAM |");
    network.AddAirway("A1", "WSN' SPY |");
    network.AddAirway("J1", "SPY' ENM |");
    network.Write();
    Press("INIT");
  }

  void AddFromSample(const char* ident) {
    const NavaidRec& navaid = navdata.Navaids[LookupNav(ident)];
    network.AddFix(ident, navaid.Lat, navaid.Lon);
  }

  void AddNamesake(const char* ident, double lat, double lon) {
    example::AddNavaid(example::Navaid("NDB", ident, lat, lon));
    network.AddFix(ident, lat, lon);
  }

  // Writes a file with this single route from EHAM to EDDH and loads it by name on INIT. The
  // scratchpad is cleared first, so that a message from the last case is not taken for one of
  // this.
  void Load(const std::string& words) {
    WriteFile("routes/CoRoute2.txt", "OWNROUTE EHAM EDDH\n>" + words + "\n");
    side.ScratchText.clear();
    ShowPage("INIT"), Enter("OWNROUTE", "L1"), Pass(0.3);
  }

  // The idents, with ' for one in the North Sea or beyond.
  static std::string Way(const List<LegRec>& legs = plan.FlightLegs) {
    // Legs without a position are left out. Longitude 4 divides the namesakes: WSN at 3.0 and SPY
    // at -170.2 get the apostrophe, the beacon A1 at 5.5 does not.
    std::string way;
    for (const LegRec& leg : legs) {
      if (HasPosition(leg)) way += leg.Ident.Str() + (leg.Lon < 4 ? "' " : " ");
    }
    return way;
  }

  AirwayNetwork network;
};

// The neighbouring words decide which namesake is meant. "WSN A1 SPY" starts in the North Sea, as
// A1 leaves from there, yet the WSN after G10 is the one near Bremen. In "SPY A1 EEL" the airway
// does not reach EEL, so A1 is the beacon. Where no stretch joins two fixes, as in "PAM V6 HAM",
// the airway is dropped, both fixes stay and the message tells of it.
TEST_F(Namesakes, ACompanyRouteFollowsTheStretchThatJoinsItsWords) {
  const struct {
    const char *words, *way;
    bool told = false;
  } cases[] = {
      {"SPY G10 WSN V6 HAM", kToHamburg},
      {"WSN V6 HAM", "WSN LBE HAM EDDH "},
      {"WSN/FL200 V6 HAM/FL100", "WSN LBE HAM EDDH "},
      {"SPY/FL100 G10 WSN/FL200 V6 HAM", kToHamburg},
      {"WSN A1 SPY G10 WSN V6 LBE", "WSN' SPY EEL WSN LBE EDDH "},
      {"ENM G10 SPY", "ENM' SPY' EDDH "},
      {"SPY A1 EEL", "SPY A1 EEL EDDH "},
      {"WSN DCT A1 DCT SPY", "WSN' A1 SPY EDDH "},
      {"PAM V6 HAM", "PAM HAM EDDH ", true},
      {"PAM V6 EEL", "PAM EEL EDDH ", true},
      {"SPY G10 WSN A1 SPY", "SPY EEL WSN SPY EDDH ", true},
  };
  for (const auto& c : cases) {
    Load(c.words);
    EXPECT_EQ(Way(), c.way) << c.words;
    EXPECT_EQ(Scratchpad(), c.told ? "*NOT IN DATA BASE*" : "") << c.words;
  }
}

// SPY is already in the plan as the near one, so G10 can lead to EEL but not to ENM, which hangs
// on the SPY in Alaska. V6 has both SPY and HAM, but on separate stretches.
TEST_F(Namesakes, ATypedAirwayBeginsAtThePlansOwnFix) {
  const struct {
    const char *entry, *way, *answer = "*AWY/WPT INVALID*";
  } cases[] = {
      {"G10/EEL", "SPY EEL EDDH ", ""},
      {"G10/ENM", "SPY EDDH "},
      {"J1/ENM", "SPY EDDH "},
      {"V6/HAM", "SPY EDDH "},
  };
  for (const auto& c : cases) {
    Load("SPY");
    Press("F-PLN"), Enter(c.entry, "L3");
    EXPECT_EQ(Way() + side.ScratchText, std::string(c.way) + c.answer) << c.entry;
  }
}

TEST_F(Namesakes, EachRowOfAirwaysGoesOnWhereTheLastOneEnds) {
  Load("SPY WSN");
  Press("F-PLN"), Press("L2"), Press("R5");
  ASSERT_EQ(side.CurrentPage, "AIRWAY") << Screen();
  // Returns whether the entry left anything in the scratchpad, and empties it, so that the next
  // entry starts clean.
  const auto refused = [&](const char* entry, const char* key) {
    Enter(entry, key);
    return !std::exchange(side.ScratchText, "").empty();
  };
  EXPECT_TRUE(refused("J1", "L1"));
  Enter("G10", "L1");
  EXPECT_TRUE(refused("ENM", "R1"));
  Enter("WSN", "R1");
  EXPECT_TRUE(refused("A1", "L2"));
  Enter("V6", "L2"), Enter("HAM", "R2"), Press("R6");
  // The WSN that was in the plan before is the one in the North Sea. It is not the fix that G10
  // ends at, so it stays behind HAM and is not merged.
  EXPECT_EQ(Way(), "SPY EEL WSN LBE HAM WSN' EDDH ");
}

TEST_F(Namesakes, EachRowOfRouteGoesOnWhereTheLastOneEnds) {
  Enter("EHAM/EDDH", "R1"), Press("EXEC"), ShowPage("ROUTE");
  Enter("SPY", "R4"), Enter("G10.WSN", "L5"), Press("NEXT PAGE"), Press("L1");
  // Only V6 goes on from the WSN that G10 reached. A1 starts at the other WSN and is not offered.
  EXPECT_EQ(Left(1) + Left(2), "V6.HAMV6.LBE") << Screen();
  Press("L6"), Enter("V6.HAM", "L1"), Pass(2);
  EXPECT_EQ(Way(), kToHamburg);
}

// The near ENM is on no airway and the network knows only the one in Alaska, so the page refuses
// the ident instead of leading there. The two EELs are close together, and there it takes the one
// on the airway.
TEST_F(Namesakes, ADirectRowDoesNotTakeAFarNamesakeForAFixOffTheAirways) {
  example::AddNavaid(example::Navaid("NDB", "ENM", 52.6, 5.2));
  example::AddNavaid(example::Navaid("NDB", "ENM", 62.8, -164.5));
  Enter("EHAM/EDDH", "R1"), Press("EXEC"), ShowPage("ROUTE");
  Enter("ENM", "R4");
  EXPECT_EQ(Way() + std::exchange(side.ScratchText, ""), "EDDH AWY/WPT INVALID");
  Enter("SPY", "R4"), Enter("DIRECT.ENM", "R5");
  EXPECT_EQ(Way() + std::exchange(side.ScratchText, ""), "SPY EDDH AWY/WPT INVALID");

  example::AddNavaid(example::Navaid("NDB", "EEL", 52.6, 5.2));
  Enter("DIRECT.EEL", "R5");
  EXPECT_GT(Leg("EEL").Lon, 6) << "within the same region it is the one that the page can take";
}

TEST_F(Namesakes, TheRowOfASidEndsAtItsLastLeg) {
  WriteFile("siddata.txt", "[EHAM]\nPAM1A ALL\n1>   PAM\nPAM1A SPY\n3>   PAM SPY\n");
  Enter("EHAM/EDDH", "R1"), Press("EXEC");
  Departures(), Choose("24"), Choose("PAM1A"), Press("R2"), Press("EXEC"), ShowPage("ROUTE");
  // G10 has to start from SPY, where the chosen transition ends, and not from PAM, where the
  // departure itself does.
  Enter("G10.EEL", "L5"), Pass(2);
  EXPECT_EQ(Way(), "PAM SPY EEL EDDH ");
}

// Neither proposal contains an apostrophe, so both the route and the way to the alternate keep to
// the near fixes.
TEST_F(Namesakes, TheFinderStaysWithItsOwnFixes) {
  Enter("EHAM/EDDH", "R1"), Press("L1");
  EXPECT_THAT(Way(), testing::EndsWith("SPY EEL WSN LBE EDDH "));
  Enter("EHAM/EDDW", "R1"), Enter("EDDH", "L2");
  EXPECT_THAT(Way(routes.ProposedAltnLegs), testing::StartsWith("WSN LBE ")) << "to the alternate";
}

}  // namespace
