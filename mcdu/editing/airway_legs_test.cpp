// Airways in typed entries and in leg lines.
#include "mcdu/editing/entry.h"
#include "mcdu/editing/leg_lines.h"
#include "tests/airway_network.h"

// Row 2 is EXXB, so each entry goes in before it and the airway starts from VRA. An airway that
// ends where it starts is refused like one without that waypoint, and the plan stays.
TEST_F(AirwayTest, AnEntryFollowsTheAirwayFromTheLegBefore) {
  const struct {
    const char *entry, *plan, *answer;
  } cases[] = {
      {"BOTH12/DELTA", "VRA ALFAA BRAVO DELTA EXXB", ""},
      {"BOTH12/SOUTH", "VRA EXXB", "*AWY/WPT INVALID*"},
      {"BOTH12/VRA", "VRA EXXB", "*AWY/WPT INVALID*"},
  };
  for (const auto& c : cases) {
    SetPlan({{"VRA"}, {"EXXB"}});
    SetData.SelectedLeg = 2;
    WptInput(c.entry);
    EXPECT_EQ(Plan(), c.plan);
    EXPECT_EQ(side.ScratchText, c.answer);
  }
}

TEST_F(AirwayTest, ARouteLineCountsItsAirways) {
  routes.CoRouteLoading = true;
  // BOTH12 comes twice: its first stretch gives ALFAA and BRAVO kind 16, its second gives VRB 32.
  AddWpt("R> VRA BOTH12 BRAVO ONE DELTA BOTH12 VRB @5000");
  EXPECT_EQ(PlanKinds(), "VRA 0, ALFAA 16, BRAVO 16, DELTA 0, VRB 32");
  EXPECT_EQ(plan.FlightLegs[3].Name, "/awBOTH12");
  EXPECT_EQ(plan.FlightLegs[3].Type, "NDB");
  EXPECT_EQ(plan.FlightLegs[5].AltCstr, -5000);
}
