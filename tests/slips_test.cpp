// A field that holds a good value holds it still after a slip: on every page, at every key that takes a number.
#include <initializer_list>
#include <string>
#include <vector>

#include "mcdu/common/perf_page.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/setup/position.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/settings.h"
#include "tests/performance/entry_steps.h"

namespace {

// Enters a good value at a key, checks that it is taken, then enters spoiled forms of it and
// checks that each is refused and leaves everything as it was. Try runs this for a page and a list
// of keys; the tests are little more than tables of pages, keys and good values. What counts as
// unchanged is decided by Held, which packs the screen, the records, the legs and the writes to
// the simulator into one string. The tables run in order on one unit, so each entry meets what the
// earlier ones left.
class Slips : public EntrySteps {
 protected:
  struct Field {
    std::string key, good;
  };

  void SetUp() override {
    Unit::SetUp();
    PlanFlight();
  }

  // The good entry is taken. After it, each of its slips is refused and changes nothing.
  void Try(const std::string& page, std::initializer_list<Field> fields) {
    for (const auto& [key, good] : fields) {
      SCOPED_TRACE(page + " " + key + " " + good);
      ShowPage(page);
      // Taken before the good entry to show that it changes something. A key that ignored the
      // entry would otherwise pass, since its slips change nothing either.
      const std::string without = Held();
      EXPECT_EQ(Answer(good, key), "");
      ShowPage(page);
      EXPECT_TRUE(Held() != without) << "not taken";
      // A second call is needed. The one above also collected what the good entry sent to the
      // simulator and emptied the log; only this one shows the state at rest, with which the slips
      // can be compared.
      const std::string held = Held();
      for (const std::string& slip : SlipsOf(good)) {
        EXPECT_EQ(Answer(slip, key), "NOT ALLOWED") << slip;
        EXPECT_TRUE(Held() == held) << slip;
      }
    }
  }

  void TryPerf(PerfPage page, std::initializer_list<Field> fields) {
    // Try asks for PERF by name alone, so the phase has to be chosen before it.
    ChoosePerfPage(page);
    Try("PERF", fields);
  }

 private:
  // A letter O behind each digit, a point or a field too many, and letters alone where no ident is taken.
  static std::vector<std::string> SlipsOf(const std::string& good) {
    // For 30 the slips are 30.., 30/1/1/1, 3O0, 30O and, except on FREQ, OK.
    std::vector<std::string> slips{good + "..", good + "/1/1/1"};
    for (size_t at = 0; at < good.size(); ++at)
      if (good[at] >= '0' && good[at] <= '9') slips.push_back(std::string(good).insert(at + 1, "O"));
    if (side.CurrentPage != "FREQ") slips.emplace_back("OK");
    return slips;
  }

  std::string Answer(const std::string& entry, const std::string& key) {
    EmptyScratchpad();
    // The entry is put straight into the scratchpad, and the same place holds the answer: empty if
    // the entry was taken, the message if it was refused.
    side.ScratchText = entry;
    Press(key);
    return side.ScratchText;
  }

  // The page, the records and the plan, and what has gone to the simulator since the last call.
  std::string Held() {
    // The refusal itself stands in the scratchpad and would count as a change on the screen, so it
    // is cleared and the page is drawn again.
    EmptyScratchpad();
    ShowPage(side.CurrentPage);
    std::string held = Screen() + Pack(SetData) + Pack(CduData) + Pack(flight.HoldData) + Pack(plan.DirToLeg);
    held += Pack(placement.QsetTarget) + (ifexec() ? "EXEC" : "");
    for (const LegRec& leg : plan.FlightLegs) held += Pack(leg);
    fsRequest();
    for (const simulator::Request& request : server->log)
      if (request.write) held += request.bytes;
    server->log.clear();
    return held;
  }
};

TEST_F(Slips, LeaveWeightsAndFuel) {
  Try("INIT", {{"L5", "30"}, {"L6", "FL330/-50"}, {"L6", "31000"}, {"R6", "40000"}});
  Try("INITB", {{"R1", "112/28"}, {"R2", "15"}, {"L1", "0.5"}, {"L3", "2/5"}, {"L5", "2.5/0045"}, {"R6", "-20"}});
  Try("PRED", {{"L3", "130/27"}, {"L4", "1.5"}, {"L5", "3"}, {"R3", "14"}, {"R4", "-56/36090"}, {"R5", "270/45"}});
  Try("WIND", {{"L1", "270/40/300"}, {"L5", "90/10/5000"}});
  Try("FUEL", {{"L1", "50"}, {"L2", "20"}, {"L3", "40"}, {"R1", "12"}});
}

TEST_F(Slips, LeaveSpeedsAndHeights) {
  // R3 comes three times, in three forms and with different values, because Try demands that each
  // good entry changes something.
  TryPerf(PerfPage::takeOff, {{"R3", "1+F/1.5DN"},
                              {"R3", "2/UP0.5"},
                              {"R3", "/1UP"},
                              {"L1", "140"},
                              {"L2", "142"},
                              {"L3", "145"},
                              {"L4", "6000"},
                              {"L5", "2000/3000"},
                              {"R2", "500M"},
                              {"R4", "45"},
                              {"R5", "2500"}});
  TryPerf(PerfPage::climb, {{"L2", "30"}, {"L4", "280"}});
  TryPerf(PerfPage::cruise, {{"L2", "40"}, {"L4", ".78"}});
  TryPerf(PerfPage::descent, {{"L2", "50"}, {"L4", "290"}});
  TryPerf(PerfPage::approach,
          {{"L1", "1013"}, {"L2", "-5"}, {"L3", "270/15"}, {"L4", "70"}, {"L5", "160"}, {"R2", "850"}, {"R3", "200"}});
  TryPerf(PerfPage::goAround, {{"L5", "2500/3500"}, {"R5", "2800"}});
  Try("TAKEOFF",
      {{"L2", "30"}, {"L3", "92.5"}, {"L4", "1+F"}, {"R1", "131"}, {"R2", "133"}, {"R3", "138"}, {"R4", "150"}});
  Try("APPR", {{"L1", "140"}, {"L2", "97"}, {"R4", "3"}, {"R1", "150"}});
  Try("N1", {{"L2", "96"}, {"R3", "93"}, {"L4", "88"}, {"R5", "85"}, {"R1", "2000"}});
}

TEST_F(Slips, LeaveThePlan) {
  Try("LEGS", {{"R3", "250/FL120A"}, {"R3", ".78"}, {"R3", "/9000"}});
  Try("VREV", {{"L2", "230/8000"}, {"L2", "240/FL90"}, {"L3", "260"}, {"R3", "FL140"}});
  Try("LRWPT", {{"L2", "5L"}, {"L2", "R10"}});
  Press("L3");
  Try("HOLD", {{"L1", "100"}, {"L3", "2.5"}, {"L3", "/10"}});
  Press("R6");
  Try("PROG", {{"L1", "FL310"}});
  PlaceAircraft(50, 9, 110, 20000), Pass(1), EmptyScratchpad();
  Press("DIR"), Enter("SBG", "L1");
  Try("DIRTO", {{"R4", "100"}, {"R5", "120"}});
}

TEST_F(Slips, BesideAConstraintLeaveTheApproachPhase) {
  Press("F-PLN"), Enter("/9000A", "R3");
  PlaceAircraft(50, 9, 110, 20000), Pass(2);
  predictions.PredictionsDue = true, Pass(2), EmptyScratchpad();
  // Makes sure that R3 really lies beside a waypoint with a constraint; without one the slip below
  // would test another case.
  ASSERT_TRUE(HasConstraint(Leg(Left(3)))) << Screen();
  ActivateApproachPhase();
  // The same entry as above with letters O for the zeros. It must be refused before anything is
  // done about the phase.
  Enter("/9OOO", "R3"), Pass(2);
  EXPECT_EQ(flight.FlightPhase, kApproachPhase);
  // With the scratchpad empty, R3 opens the revision page of the waypoint. The phase is activated
  // again so that the next refusal is judged on its own.
  EmptyScratchpad(), Press("R3"), ActivateApproachPhase();
  ASSERT_EQ(side.CurrentPage, "VREV");
  Press("R3"), Pass(2);
  EXPECT_EQ(flight.FlightPhase, kApproachPhase) << "refused for want of an entry";
}

TEST_F(Slips, LeaveTheRadios) {
  settings.ShowComXpdr = true;
  Try("FREQ", {{"L2", "100"},
               {"R2", "120"},
               {"L4", "116"},
               {"L1", "114.2"},
               {"R1", "/115.5"},
               {"R3", "113.8"},
               {"L3", "111.75"},
               {"L5", "340"},
               {"R5", "1234.5"},
               {"L6", "121.5"},
               {"R6", "7700"}});
}

TEST_F(Slips, LeaveTheUnitsOwnPages) {
  Try("SETTING", {{"L2", "12"}, {"L3", "29.92"}, {"L4", "6000"}});
  Try("AT", {{"L1", "110"}, {"L4", "120"}});
  Try("FLAPS", {{"R6", "10"}});
  ShowPage("IPC"), Press("L3");
  Try("IPC", {{"L1", "66C0"}, {"R2", "100"}, {"R2", "0X1F"}});
  Try("POS", {{"L5", "1300"}});
  Press("R5");
  Try("SETPOS", {{"L4", "FL350"}, {"L5", "250"}, {"R4", "100"}});
  ShowPage("NAVDATA"), EmptyScratchpad(), Press("L1");
  Try("NAVDFXS", {{"L3", "N4530"}, {"R3", "W00845"}});
}

}  // namespace
