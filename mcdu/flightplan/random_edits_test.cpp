// Edits in any order: the plan stays sound, and what ERASE brings back is not touched.
#include <random>

#include "mcdu/common/packing.h"
#include "mcdu/flightplan/destination.h"
#include "mcdu/flightplan/direct_to.h"
#include "mcdu/flightplan/entry.h"
#include "mcdu/flightplan/leg_lines.h"
#include "mcdu/flightplan/missed_approach.h"
#include "mcdu/flightplan/plan_fixture.h"
#include "mcdu/flightplan/route_rows.h"

class RandomEditsTest : public PlanTest {
 protected:
  int Pick(int from, int to) { return std::uniform_int_distribution(from, to)(random_); }
  template <size_t N>
  const char* Pick(const char* const (&texts)[N]) {
    // Both ends of the range can be drawn, so N - 1 is the last text.
    return texts[Pick(0, N - 1)];
  }

  void Edit() {
    static const char* const idents[] = {"ALFAA", "BRAVO", "DELTA", "VRA", "VRB", "EXXB27", "QQQQQ"};
    static const char* const entries[] = {"CLR",         "VRA/090/60",  "250/FL120B", "VRB.CRS090",
                                          "N5030/E0084", "BRAVO/FL100", "(4000)",     "VRA-045/VRB-300"};
    static const char* const lines[] = {"1>   RW18 ALFAA @5000A BRAVO &O", "3>   BRAVO VRA", "X1>   VRB DELTA",
                                        "*>   DELTA RW27 (3000) BRAVO .HLD", "R> VRA DELTA VRB"};
    // Reaches from row 0, before the first leg, to two rows behind the last one, so that the edits
    // also meet rows without a leg.
    SetData.SelectedLeg = static_cast<int16_t>(Pick(0, flightplan.FlightLegs.Last() + 2));
    panel.LastScratchKey = 30;
    // Eight draws for six kinds of edit: typing an ident and typing an entry come up twice as
    // often as the others.
    switch (Pick(0, 7)) {
      case 0:
      case 1:
        return WptInput(Pick(idents), 0, 0, 0);
      case 2:
      case 3:
        return WptInput(Pick(entries), 0, 0, 0);
      case 4:
        return AddWpt(Pick(lines));
      case 5:
        keys.DirToLeg = MakeLeg({Pick(idents)});
        return DirtoCalc();
      case 6:
        return SetMissedApp();
      default:
        // The blank ident marks the leg, and RemoveEmptyRouteExtra takes it out. With -1 or 0 no
        // ROUTE row is given up; with 1 or 2 the legs of that row and of the later ones go too.
        // The rows are corrected last, by the legs that are left.
        flightplan.FlightLegs[SetData.SelectedLeg].Ident = "";
        RemoveEmptyRouteExtra(Pick(-1, 2));
        return CleanUpRouteExtra();
    }
  }

  static std::string PackAll(const List<LegRec>& legs) {
    std::string bytes;
    for (const LegRec& leg : legs) bytes += Pack(leg);
    return bytes;
  }

  // The seed is fixed, and the generator runs on from flight to flight. A failure therefore comes
  // back only when the run starts at the first flight again.
  std::mt19937 random_{7};
};

TEST_F(RandomEditsTest, ThePlanStaysSoundAndEraseFindsItsCopies) {
  for (int flight = 0; flight < 300; ++flight) {
    SetPlan({{"ALFAA", 1}, {"BRAVO", 16}, {"DELTA", 32}, {"VRB", 32}, {"EXXB", 0, 13}}, Pick(1, 5));
    keys.SavedLegs = flightplan.FlightLegs;
    keys.SavedSetData = SetData;
    unitRecorder = {};
    unitRecorder.modificationPending = true;
    // Taken once, before the twelve edits, and compared after them as bytes, so that a change in
    // any packed field shows.
    const std::string saved = PackAll(keys.SavedLegs) + Pack(keys.SavedSetData);
    for (int edit = 0; edit < 12; ++edit) {
      Edit();
      ASSERT_LE(SetData.ActiveLeg, flightplan.FlightLegs.Last()) << flight << " " << Plan();
      for (const LegRec& leg : flightplan.FlightLegs) {
        // A blank ident is the mark for removal, which no edit may leave behind in the plan.
        ASSERT_FALSE(leg.Ident.Blank()) << flight << " " << Plan();
        ASSERT_TRUE(std::isfinite(leg.Lat) && std::isfinite(leg.Lon)) << flight << " " << Plan();
      }
    }
    ASSERT_EQ(PackAll(keys.SavedLegs) + Pack(keys.SavedSetData), saved);
  }
}
