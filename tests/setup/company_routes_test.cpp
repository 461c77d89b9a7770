// INIT's CO RTE key with the catalogue of company routes.
#include <random>

#include "mcdu/common/unit.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/stored.h"
#include "tests/rig.h"

namespace {

using testing::HasSubstr;
using testing::Not;

// HERBI is named by no route word: it comes from the airway UY163 between ANEKI and NATOR.
// kByNator is the same route without the airway. The blank at the end comes from Plan().
constexpr char kToZurich[] = "(1200) DF401 ANEKI HERBI NATOR RILAX LSZH ";
constexpr char kByNator[] = "(1200) DF401 ANEKI NATOR RILAX LSZH ";

class CompanyRoutes : public Unit {
 protected:
  void SetUp() override {
    Unit::SetUp();
    Press("INIT");
  }

  void Load(const std::string& name) {
    // Enter types key by key and does not replace what is there, so a message or name left by the
    // load before is taken off first.
    if (!Scratchpad().empty()) Press("CLR");
    Enter(name, "L1");
    // Loading goes on in the loop after the key, so the plan may be read only after some time has
    // passed.
    Pass(0.3);
  }

  // Loads the first route of a catalogue of its own and returns what the log has gained.
  std::string LoadOwn(const std::string& catalogue) {
    // Written anew by each call, so no route of an earlier call remains in it. The sample routes
    // load from elsewhere and stay available.
    WriteFile("routes/CoRoute2.txt", catalogue);
    // The log grows from load to load; its size before this one marks where the new text begins.
    // This relies on the log being appended to and not started again.
    const size_t logged = ReadFile("routecomment.log").size();
    Load("OWNROUTE");
    return ReadFile("routecomment.log").substr(logged);
  }
};

TEST_F(CompanyRoutes, ANameBringsAirportsProceduresAndAirways) {
  Load("EDDFLSZH1");
  EXPECT_EQ(Left(1), "EDDFLSZH1");
  EXPECT_EQ(Right(1), "EDDF/LSZH");
  EXPECT_EQ(Scratchpad(), "");
  EXPECT_EQ(Plan(), kToZurich);
  EXPECT_EQ(SetData.ActiveLeg, 1);
  EXPECT_EQ(SetData.SidName, "ANEK1F");
  EXPECT_EQ(SetData.StarName, "RILA1Z");
  // The log gives this limit as @FL130B. The sign does not tell B from A: DF401 with @4000A is
  // held as -4000 in a test below.
  EXPECT_EQ(Leg("RILAX").AltCstr, -13000);
  EXPECT_FALSE(ifexec());

  Press("L1");
  Pass(0.3);
  EXPECT_EQ(Scratchpad(), "EDDFLSZH1") << "the key copies the name";
}

class OwnRunway : public CompanyRoutes {
  // Written in Prepare, so that the user's runway is there when the unit starts. The test then
  // expects elevation and latitude of EDDF as without it.
  void Prepare() override { WriteFile("Data/userdata.txt", "EDDF:18/36:N50010:E008310:328:180:13123:148\n"); }
};

TEST_F(OwnRunway, LeavesItsAirportWhereItIs) {
  EXPECT_THAT(LoadOwn("OWNROUTE EDDF LSZH\n> EDDF/25C ANEK1F ANEKI UY163 NATOR RILA1Z\n"),
              Not(HasSubstr("EDDF/25C |")));
  EXPECT_EQ(Plan(), kToZurich);
  EXPECT_EQ(SetData.OrigElevation, 364);
  EXPECT_NEAR(SetData.OrigLat, 50.0333, 1e-4);
}

TEST_F(CompanyRoutes, AWrongNameAndTheCheckRunLeaveThePlan) {
  // A good route first, or there would be no plan that a wrong name could damage.
  Load("EDDFLSZH1");
  Load("EDDFXXXX9");
  EXPECT_THAT(Scratchpad(), HasSubstr("ROUTE NOT FOUND"));
  // Taken after the wrong name, so that the text compared below comes from the check run alone.
  const size_t logged = ReadFile("routecomment.log").size();
  Load("TEST");
  Pass(1);
  EXPECT_EQ(Right(1), "EDDF/LSZH");
  EXPECT_EQ(Plan(), kToZurich);

  const std::string log = ReadFile("routecomment.log").substr(logged);
  for (const char* name : {"EGLLLOWW1", "LOWWEDDF1", "LFPGEDDM1", "EHAMLOWW1"}) EXPECT_THAT(log, HasSubstr(name));
  EXPECT_THAT(log, HasSubstr("\r\nEDDFLSZH1 EDDF LSZH\r\n"
                             "rte:  ANEK1F ANEKI UY163 NATOR RILA1Z ILS14 \r\n\r\n"
                             "sid:  ANEK1F RW25C | 1>   (1200) DF401 @4000A ANEKI @FL80A | \r\n"
                             "awy:  ANEKI UY163 NATOR \r\n"
                             "star: RILA1Z ALL | 1>   NATOR RILAX @FL130B @250/ | \r\n\r\n"));
  // The procedures named in the sample routes must all be found in the sample data.
  EXPECT_THAT(log, Not(HasSubstr("procnotfound")));
}

TEST_F(CompanyRoutes, EveryWordIsInThePlanOrThePilotIsTold) {
  // Airways are expanded, so SULUS UZ669 DKB brings WUR and OSPUL. Groups such as N0440F350 and
  // whatever follows a slash at a fix add no leg. A word that cannot be used must appear in
  // errors.
  const struct {
    std::string airports, words, plan, errors;
    // By default the pilot is told just when the log has errors. A fifth value covers the
    // exceptions: a DCT that is logged but costs no fix, or an unknown airport that is not logged
    // but told. Must stay behind errors, which it reads.
    bool told = !errors.empty();
  } cases[] = {
      {"EDDF LSZH", "EDDF SID ANEKI.UY163.NATOR STAR LSZH", "ANEKI HERBI NATOR LSZH ", ""},
      {" EDDF", "EDDF ANEKI NATOR LSZH", "ANEKI NATOR LSZH ", ""},
      {"EDDF LSZH", "EDDF LSZH", "LSZH ", ""},
      {"EDDF LSZH", "EDDF/25C ANEK1F ANEKI UY163 NATOR RILA1Z LSZH/14", kToZurich, ""},
      {"EDDF LSZH", "EDDF25C ANEK1F ANEKI UY163 NATOR RILA1Z LSZH14", kToZurich, ""},
      {"EDDF LSZH", "N0440F350 ANEK1F ANEKI UY163 NATOR RILA1Z", kToZurich, ""},
      {"EDDF LSZH", "M082F330 EDDF SID ANEKI/N0440F350 UY163 NATOR/K0800S1130 STAR LSZH", "ANEKI HERBI NATOR LSZH ",
       ""},
      {"EDDF LSZH", "ANEKI DCT HERBI UL999 NATOR RILA1Z", "ANEKI HERBI NATOR RILAX LSZH ",
       " awynotfound:DCT awynotfound:UL999"},
      {"EDDF LSZH", "ANEKI DCT NATOR RILA1Z ILS14", "ANEKI NATOR RILAX LSZH ", " awynotfound:DCT awynotfound:ILS14",
       false},
      {"EDDF LSZH", "EDDF DCT SULUS UZ669 DKB", "SULUS WUR OSPUL DKB LSZH ", ""},
      {"EDDF LSZH", "EDDF DCT SULUS UZ669 SULUS DKB LSZH", "SULUS DKB LSZH ", ""},
      {"EDDF LSZH", "EDDF DCT LSZH", "LSZH ", ""},
      {"EDDF LSZH", "ANEKI NATOR DCT LSZH", "ANEKI NATOR LSZH ", " awynotfound:DCT", false},
      {"EDDF LSZH", "ANEK1F DCT ANEKI NATOR DCT RILA1Z", kByNator, " awynotfound:DCT", false},
      {"EDDF LSZH", "SULUZ ANEKI NATOR", "(1200) DF401 ANEKI NATOR LSZH ", " notused:SULUZ"},
      {"EDDF LSZH", "ANEKI NATOR TRASAD", "ANEKI NATOR RILAX LSZH ", " notused:TRASAD"},
      {"EDDF XXXX", "ANEKI NATOR", "ANEKI NATOR XXXX ", "", true},
      {"EDDF LSZH", "ANEKI NOFIX/250 NATOR", "ANEKI NATOR LSZH ", "", true},
      {"EDDF LSZH", "ANEKI L999 HERBIE NATOR", "ANEKI NATOR LSZH ", " awynotfound:L999 procnotfound:HERBIE"},
      {"EDDF LSZH", "ANEKI/250 UY163 NATOR/FL200", "ANEKI HERBI NATOR LSZH ", ""},
      {"EDDF LSZH", "ANEKI UY163 NATOR1Z", "ANEKI LSZH ", " awynotfound:UY163 procnotfound:UY163 procnotfound:NATOR1Z"},
      {"EDDF LSZH", "NATOR RILA1Z TRA", "NATOR RILAX LSZH ", " notused:TRA"},
      {"EDDF LSZH", "ANEKI HERBI ANEKI STAR9X", "ANEKI HERBI LSZH ", " notused:ANEKI procnotfound:STAR9X"},
      {"EDDF LSZH", "ANEK1D ANEKI NATOR", "(1200) DF701 SULUS ANEKI NATOR LSZH ", ""},
      {"EDDF LSZH", "ANEK7X ANEKI NATOR", "(1200) DF401 ANEKI NATOR LSZH ", ""},
      {"EDDF LSZH", "ANEK1F DF401 NATOR", "(1200) DF401 ANEKI DF401 NATOR LSZH ", ""},
      {"EDDF LSZH", "NONE1A HERBI NATOR", "HERBI NATOR LSZH ", " procnotfound:NONE1A"},
      {"EDDF LOWW", "DKB VOZ MABO1W", "DKB VOZ ABLOM MABOD NERDU STO LOWW ", ""},
      {"EDDF LOWW", "DKB MABO1W", "DKB LOWW ", " procnotfound:MABO1W"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.words);
    // The blank line, the remark and the blanks before ">" belong to the test: a catalogue may
    // have them.
    const std::string log = LoadOwn("OWNROUTE " + c.airports + "\n\n  / a remark\n  > " + c.words + "\n");
    EXPECT_EQ(Plan(), c.plan);
    const size_t errors = log.find("err:  ");
    // "err:  " has 6 characters, and the text after it runs to the CR. Each error has a blank of
    // its own in front, as in " notused:SULUZ".
    EXPECT_EQ(errors == log.npos ? "" : log.substr(errors + 6, log.find('\r', errors) - errors - 6), c.errors);
    EXPECT_EQ(Scratchpad(), c.told ? "*NOT IN DATA BASE*" : "");
  }
  for (const char* sample : {"EGLLLOWW1", "LOWWEDDF1", "LFPGEDDM1", "EHAMLOWW1"}) {
    Load(sample);
    // Joined, so that one comparison also demands an empty scratchpad.
    EXPECT_EQ(Left(1) + Scratchpad(), sample) << ReadFile("routecomment.log");
  }
}

TEST_F(CompanyRoutes, ASidKeepsItsFirstLegsBeforeItsTransition) {
  // Written with the unit already running, so the test also needs the procedures to be read after
  // the start. VEC1A has common legs up to (MANUAL) and then one part for each transition.
  WriteFile("Data/siddata2.txt",
            "[EDDF]\nVEC1A RW18\n1>   (1200) DF401 @4000A (MANUAL)\nVEC1A WUR\n3>   SULUS WUR\nVEC1A FUL\n3>   FUL\n");
  const struct {
    std::string sid, transition, legs;
  } cases[] = {
      {"TAU3H", "MARUN", "TAU MARUN"},  {"TAU3H", "RUDUS", "TAU RUDUS"},        {"TAU3H", "TAU", "TAU"},
      {"MARU2G", "MARUN", "TAU MARUN"}, {"MARU2G", "OSNAB", "TAU MARUN OSNAB"}, {"VEC1A", "WUR", "(MANUAL) SULUS WUR"},
      {"VEC1A", "FUL", "(MANUAL) FUL"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.sid + " " + c.transition);
    LoadOwn("OWNROUTE EDDF LSZH\n>" + c.sid + " " + c.transition + " DKB\n");
    // A transition already reached is not doubled: TAU3H with TAU gives one TAU. DKB behind it
    // shows that the route goes on after the SID.
    EXPECT_EQ(Plan() + Scratchpad(), "(1200) DF401 " + c.legs + " DKB LSZH ");
    EXPECT_EQ(Leg("DF401").AltCstr, -4000);
    EXPECT_EQ(SetData.SidName.Str() + SetData.SidTrans.Str(), c.sid + c.transition);
  }
}

TEST_F(CompanyRoutes, ADamagedCatalogueSaysSoAndLeavesThePlan) {
  Load("EDDFLSZH1");
  // From an empty file through missing words, a missing ">" and an unknown airport to lines of
  // digits. The check run has to get through each of them too, without touching the plan loaded
  // before.
  for (const std::string catalogue :
       {"", "OWNROUTE EDDM LOWW", "OWNROUTE EDDM LOWW\n\n/ only a remark\n", "OWNROUTE EDDM LOWW\nOTT LNZ\n",
        "OWNROUTE XXXX LOWW\n>OTT LNZ\n", "OWNROUTE\n>\n", "OWNROUTE 1 2\n>3 4\n"}) {
    SCOPED_TRACE(catalogue);
    LoadOwn(catalogue);
    EXPECT_THAT(Scratchpad(), HasSubstr("ROUTE NOT FOUND"));
    Load("TEST");
    EXPECT_EQ(Right(1), "EDDF/LSZH");
    EXPECT_EQ(Plan(), kToZurich);
  }
}

TEST_F(CompanyRoutes, ARouteOfNoiseStillEndsAtItsDestination) {
  // A fixed seed, and minstd_rand is defined by the standard, so a round that fails comes again in
  // the next run.
  std::minstd_rand random(1);
  // The blank stands here three times, as the pieces are joined without separators and would else
  // seldom form words. NUL needs the count, since the literal "\0" alone would make an empty
  // string.
  const std::string pieces[] = {" ",    " ",   " ",     ".",     "/",      ">", "@", "(", "\b", std::string(1, '\0'),
                                "\xFF", "DKB", "UM867", "ABLOM", "MABO1W", "[", "1", "-", "CLR"};
  for (int round = 0; round < 20; ++round) {
    std::string words;
    for (int i = 0; i < 60; ++i) words += pieces[random() % std::size(pieces)];
    LoadOwn("OWNROUTE EDDF LOWW\n>" + words);
    EXPECT_THAT(Plan(), testing::EndsWith("LOWW ")) << words;
    // Still set, it would mean that the noise had stopped the loading halfway.
    EXPECT_FALSE(routes.CoRouteLoading);
  }
}

TEST_F(CompanyRoutes, OnTheSecondaryPlanTheFlownOneStays) {
  Load("EDDFLSZH1");
  Press("SEC F-PLN");
  Press("R1");
  // ASSERT, because on the flown plan the next load would replace the very route that must stay.
  ASSERT_TRUE(plan.SecondaryShown) << Screen();
  Load("LOWWEDDF1");
  EXPECT_THAT(Plan(), testing::EndsWith("OSPUL SPESA PSA EDDF "));
  // Plan() reads the plan in use: the secondary one above, the flown one after this key.
  Press("F-PLN");
  EXPECT_EQ(Plan(), kToZurich);
  EXPECT_EQ(SetData.CoRouteName, "EDDFLSZH1");
}

}  // namespace
