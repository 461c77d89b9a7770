// Edits in any order: the plan stays sound, and what ERASE brings back is not touched.
#include <random>

#include "mcdu/editing/destination.h"
#include "mcdu/editing/direct_to.h"
#include "mcdu/editing/entry.h"
#include "mcdu/editing/leg_lines.h"
#include "mcdu/editing/missed_approach.h"
#include "mcdu/flightplan/route_rows.h"
#include "mcdu/state/packing.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"
#include "tests/plan_fixture.h"

// Draws edits from a small stock of idents and entries, so that the same fix soon turns up several
// times in a plan, and packs legs into bytes for comparison.
class RandomEditsTest : public PlanTest {
 protected:
  // Both ends are included, which is why the overload for arrays asks for N - 1.
  int Pick(int from, int to) { return std::uniform_int_distribution(from, to)(random_); }
  template <size_t N>
  const char* Pick(const char* const (&texts)[N]) {
    return texts[Pick(0, N - 1)];
  }

  void Edit() {
    static const char* const idents[] = {"ALFAA", "BRAVO", "DELTA", "VRA", "VRB", "EXXB27", "QQQQQ"};
    static const char* const typed[] = {"CLR",         "VRA/090/60",  "250/FL120B", "VRB.CRS090",
                                        "N5030/E0084", "BRAVO/FL100", "(4000)",     "VRA-045/VRB-300"};
    static const char* const lines[] = {"1>   RW18 ALFAA @5000A BRAVO &O", "3>   BRAVO VRA", "X1>   VRB DELTA",
                                        "*>   DELTA RW27 (3000) BRAVO .HLD", "R> VRA DELTA VRB"};
    // Row 0 and the two rows past the end are drawn too: a selection need not lie on a leg.
    SetData.SelectedLeg = static_cast<int16_t>(Pick(0, plan.FlightLegs.Last() + 2));
    screen.LastScratchKey = 30;
    // Of eight equally likely draws, two go to a plain ident and two to a typed entry; the other
    // four edits get one each.
    switch (Pick(0, 7)) {
      case 0:
      case 1:
        return WptInput(Pick(idents));
      case 2:
      case 3:
        return WptInput(Pick(typed));
      case 4:
        return AddWpt(Pick(lines));
      case 5:
        plan.DirToLeg = MakeLeg({Pick(idents)});
        return DirtoCalc();
      case 6:
        return SetMissedApp();
      default:
        plan.FlightLegs[SetData.SelectedLeg].Ident = "";
        RemoveEmptyRouteExtra(Pick(-1, 2));
        return CleanUpRouteExtra();
    }
  }

  // Compares by content: a change in any packed field of any leg alters the string, as does a leg
  // more or less.
  static std::string PackAll(const List<LegRec>& legs) {
    std::string bytes;
    for (const LegRec& leg : legs) bytes += Pack(leg);
    return bytes;
  }

  // The fixed seed repeats the same sequence on each run, so the number printed with a failure
  // leads back to the same plan.
  std::mt19937 random_{7};
};

TEST_F(RandomEditsTest, ThePlanStaysSoundAndEraseFindsItsCopies) {
  // 300 plans with 12 edits each, 3600 edits in all. Each plan starts afresh, but its edits build
  // on one another.
  for (int flying = 0; flying < 300; ++flying) {
    SetPlan({{"ALFAA", 1}, {"BRAVO", 16}, {"DELTA", 32}, {"VRB", 32}, {"EXXB", 0, 13}}, Pick(1, 5));
    plan.SavedLegs = plan.FlightLegs;
    plan.SavedSetData = SetData;
    unitRecorder = {};
    // Set after the recorder has been emptied, which would clear it. The edits count on a
    // modification that has begun, with its copies already made.
    unitRecorder.modificationPending = true;
    const std::string saved = PackAll(plan.SavedLegs) + Pack(plan.SavedSetData);
    for (int edit = 0; edit < 12; ++edit) {
      Edit();
      // Checked after each edit rather than at the end, so that the plan printed is the one the
      // faulty edit left.
      ASSERT_LE(SetData.ActiveLeg, plan.FlightLegs.Last()) << flying << " " << Plan();
      for (const LegRec& leg : plan.FlightLegs) {
        ASSERT_FALSE(leg.Ident.Blank()) << flying << " " << Plan();
        ASSERT_TRUE(std::isfinite(leg.Lat) && std::isfinite(leg.Lon)) << flying << " " << Plan();
      }
    }
    ASSERT_EQ(PackAll(plan.SavedLegs) + Pack(plan.SavedSetData), saved);
  }
}
