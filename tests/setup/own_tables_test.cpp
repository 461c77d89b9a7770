// Tables of the user's own, packed and flown: a flight on another continent.
#include <filesystem>
#include <fstream>

#include "data/pack.h"
#include "mcdu/common/geometry.h"
#include "mcdu/state/stored.h"
#include "tests/fleet/pilot.h"

namespace {

// Writes navigation tables for two airports south of the equator as text, packs them into the test
// folder and flies a stored route with them. Prepare first lets the fleet fixture do its part,
// then writes the texts and packs them. The tests compare legs, courses and headings of the route
// SBGRSBGL1 with the numbers in these texts.
const struct {
  const char *file, *text;
} kTables[] = {
    {"airports", "SBGR -23.4356 -46.4731 2461 70 SAO PAULO\nSBGL -22.8100 -43.2506 28 70 RIO DE JANEIRO\n"},
    {"runways",
     "SBGR 10L/28R -23.4300 -46.4700 73.5 3700 111.10 IGS 110.70 IGN\n"
     "SBGL 10/28 -22.8060 -43.2550 81.0 4000 109.30 ITB 111.50 ILM\n"},
    {"navaids",
     "SCR VOR 113.20 -22.9500 -45.2000 2000 130 SANTA CRUZ\n"
     "CAX VOR 113.00 -22.7610 -43.3380 50 130 CAXIAS\n"},
    {"fixes",
     "PAGOG -23.1000 -45.6500\nSAMBA 48.0000 11.0000\nSAMBA -23.0000 -45.4000\nKATIA -22.7500 -44.8000\n"
     "BOSSA -22.8000 -44.5000\nDORLU -22.8500 -44.3000\n"
     "GR10D SBGR10L 73.5 9\nGL10A SBGL10 261.0 13\nGL10B SBGL10 261.0 7\n"},
    {"holdings", "DORLU 000 T1.0 L 210\n"},
    {"airways", "UZ10 PAGOG SAMBA SCR\nUL5 SCR KATIA\nUZ10 KATIA BOSSA DORLU CAX\n"},
    {"siddata", "[SBGR]\nBSID1F RW10L\n1>   (4000) .HDG150 GR10D @6000A PAGOG @FL120A\n"},
    {"stardata", "[SBGL]\nCSTAR2 ALL\n1>   DORLU @FL130B @220/\n"},
    {"appdata", "[SBGL]\nILS10 RW10\n1>   GL10A @4000A @210/ GL10B @2200 RW10 @80 (1600) CAX @5000 .HLD\n"},
};

class OwnTables : public FleetFlight {
 protected:
  void Prepare() override {
    FleetFlight::Prepare();
    const std::filesystem::path tables = folder.Path() / "tables";
    for (const char* part : {"nav", "routes", "types", "unit"}) std::filesystem::create_directories(tables / part);
    // A stream does not create folders, so they are made first. The temporary stream closes at the
    // end of its statement, which puts the text on disk before PackTables reads it.
    for (const auto& table : kTables) std::ofstream(tables / "nav" / (std::string(table.file) + ".txt")) << table.text;
    std::ofstream(tables / "routes/CoRoute.txt")
        << "SBGRSBGL1 SBGR SBGL\n>BSID1F PAGOG UZ10 SCR UL5 KATIA UZ10 DORLU CSTAR2 ILS10\n";
    ASSERT_EQ(PackTables(tables, folder.Path()), "");
  }
};

// UZ10 has two rows: the route leaves it at SCR and joins the second row at KATIA, where CAX lies
// too. Of the two fixes called SAMBA, the one at longitude -45.4 must be taken and not the one at
// 11.
TEST_F(OwnTables, AnAirwayGoesOnInAnotherStretchAndKeepsToItsContinent) {
  Press("INIT"), Enter("SBGRSBGL1", "L1"), Pass(1);
  EXPECT_EQ(Plan(), "(4000) GR10D PAGOG SAMBA SCR KATIA BOSSA DORLU SBGL ");
  EXPECT_LT(Leg("SAMBA").Lon, -45);
  Press("F-PLN"), Enter("UZ10/CAX", "L" + LineOf("SBGL"));
  EXPECT_EQ(Plan(7) + Scratchpad(), "BOSSA DORLU CAX SBGL ");
}

// 81 true is shown as 104, so the variation is 23 west, and the radial 090 from DORLU must run 90
// - 23 = 67 true.
TEST_F(OwnTables, TheCompassPointsWhereItDoesThere) {
  SetFlightUp({"SBGRSBGL1", "230", "ILS10"});
  Arrivals();
  EXPECT_THAT(Screen(), testing::HasSubstr("104   ITB/109.30")) << "81 true";
  Press("F-PLN"), Enter("DORLU/090/40", "L" + LineOf("DORLU"));
  const LegRec &from = Leg("DORLU"), &point = Leg("PBD01");
  EXPECT_NEAR(GCCourse(from.Lat, from.Lon, point.Lat, point.Lon), 67, 0.5);
}

TEST_F(OwnTables, ADepartureKeepsItsHeadingUpToItsAltitude) {
  // With 22.5 degrees west, the departure's heading of 150 becomes 150 - 22.5 = 127.5 true.
  start.variation = -22.5;
  SetFlightUp({"SBGRSBGL1", "230", "ILS10", "", "10L", "BSID1F"});
  TakeOff();
  FlyUntil([] { return Plan(SetData.ActiveLeg).starts_with("GR10D"); }, 5);
  EXPECT_NEAR(standIn->Altitude(), 4050, 100);
  EXPECT_NEAR(standIn->Heading(), 127.5, 2);
}

// The table gives the course as 000, and the page must show it as 360.
TEST_F(OwnTables, AHoldingWithASpeedKeepsItsCourseToTheNorth) {
  Press("INIT"), Enter("SBGRSBGL1", "L1"), Pass(1);
  Press("F-PLN"), Press("L" + LineOf("DORLU")), Press("L3");
  EXPECT_THAT(Left(1), testing::StartsWith("360")) << Screen();
}

}  // namespace
