/*
 * Checks the route line and the table against complete expected texts. SetPlan fills the global
 * plan and SetData, which the tested functions read, so it has to come before each call. The table
 * test then sets numbers on single legs before it dumps the plan.
 */
#include "mcdu/predictions/route_table.h"

#include <gmock/gmock.h>

#include "mcdu/common/files/record_files.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/test_folder.h"

namespace {

struct Fix {
  const char* ident;
  int16_t kind = 0;
  const char* label = "";
};

void SetPlan(const std::vector<Fix>& fixes) {
  SetData.OrigIcao = "EGLL";
  SetData.StarName = "STAR1A";
  SetData.StarTrans = "TRN";
  plan.FlightLegs.Clear();
  for (const Fix& fix : fixes) {
    // Add returns the index of the new leg. The first one gets 1, so the third fix of a list is
    // FlightLegs[3].
    LegRec& leg = plan.FlightLegs[plan.FlightLegs.Add({})];
    leg.Ident = fix.ident;
    leg.Kind = fix.kind;
    leg.Name = fix.label;
  }
}

TEST(RouteString, NamesEachPartOfTheRouteOnce) {
  // The cases cover an empty plan, a gap and an approach leg that are left out, a route that joins
  // an airway without a departure, and a full route.
  const std::pair<std::vector<Fix>, const char*> cases[] = {
      {{}, ""},
      {{{"GHI"}, {"\b\b\b"}, {"PQR"}, {"RW27", kKindApproach}}, "GHI PQR "},
      {{{"JKL", 16, "/awUL9;ov"}, {"MNO", 16, "/awUL9"}, {"PQR", 32, "/awT7"}}, "EGLL DCT JKL UL9 JKL T7 PQR "},
      {{{"ABC", 1, "/trSID1A"}, {"DEF", 1, "/trSID1A"}, {"GHI"}, {"JKL", 16, "/awUL9"}, {"STU", 8}, {"VWX", 8}},
       "EGLL SID1A.DEF GHI UL9 JKL TRN.STAR1A "},
  };
  for (const auto& [fixes, route] : cases) {
    SetPlan(fixes);
    EXPECT_EQ(BuildRouteString(), route);
  }
}

TEST(RouteTable, HasALineOfFixedColumnsForEachWaypoint) {
  const platform::TestFolder folder;
  settings.DataDir = platform::CurrentFolder() + "\\";
  SetPlan({{"(1500)", 1}, {"\b\b\b"}, {"LON"}, {"RAD", 0, "*ISIB"}});
  LegRec& beacon = plan.FlightLegs[3];
  // The course 7.25 is rounded to 007.3, while InbdCourse counts in tenths, so 2705 becomes 270.5.
  beacon.Freq = 113.6f, beacon.Course = 7.25f, beacon.InbdCourse = 2705, beacon.DistToGo = 12.5f;
  beacon.Speed = 250, beacon.Alt = 350, beacon.Lat = 51.4775, beacon.Lon = -0.4614;
  LegRec& radial = plan.FlightLegs[4];
  // The name "*ISIB" makes the heading count in tenths too: 900 becomes 090.0.
  radial.Heading = 900, radial.Lat = -99, radial.Lon = -999;
  DumpPlan();
  EXPECT_EQ(ReadBytes("plan.bin"),
            "EGLL .(1500) LON RAD \r\n"
            "ID             CRS   HDG   INBD   NM    SPD ALT   LAT    LON \r\n"
            "[DISCONTINUITY]\r\n"
            "LON     113.60 007.3 000.0 270.5   12.5 250   350 N51.47 W000.46\r\n"
            "RAD            000.0 090.0 000.0    0.0   0     0 \b\b\b \b\b \b\b\b \b\b\r\n");
}

}  // namespace
