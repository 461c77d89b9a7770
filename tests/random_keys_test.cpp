// Keys in no order, on every page of both sides and of both plans: the unit neither fails nor mixes two pages. Some of
// the keys arrive where a real one can: in the pauses of a handler and while a page is being drawn.
//
// The ordinary run presses a few thousand. MCDU_RANDOM_KEYS sets their number, MCDU_RANDOM_SEED another order.
#include <array>
#include <map>
#include <set>
#include <vector>

#include "mcdu/common/text/fields.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/keys/table.h"
#include "mcdu/labels/state.h"
#include "mcdu/pages/table.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/panel/scratchpad.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/stored.h"
#include "tests/abused_unit.h"

namespace {

using Entries = std::vector<const char*>;

const Entries kPoints{"DKB",       "SPESA",       "RID",        "FFM",           "ANEKI",  "NATOR",    "EDDM",
                      "LOWW",      "EDDF",        "DKB/090/20", "DKB180/RID270", "DKB/-5", "N50/E008", "5030N00830E",
                      "UM867/OTT", "UY163.NATOR", "UM867",      "UZ669",         "OTT",    "RW25C",    "DIRECT"};
const Entries kConstraints{"250/",  "/5000", "/FL120", "210/FL80", "/+7000", "/-FL200",
                           "5000A", "9000B", ".78",    "250",      "12000"};
const Entries kWeights{"55", "55/25", "/30", "8", "6.5", "0.3", "1.2/5", "/0045", "70", "120"};
const Entries kPerformance{"135",  "140",   "145", "2",      "2/UP1.0", "F50", "1500/3000", "5000",
                           "1013", "29.92", "15",  "250/10", "280",     ".78", "30",        "FULL"};
const Entries kAirports{"EDDF/LOWW", "EDDF/LSZH", "LOWW/EDDF", "EDDFLSZH1", "EHAMLOWW1", "EDDFLOWW", "AUTO",
                        "EDDM",      "LSZH",      "LH123",     "30",        "350",       "FL240/-40"};
const Entries kRadios{"FFM", "114.20", "TAU", "110.70", "IFEL/110.55", "250", "338", "DKB"};
const Entries kNames{"TRIP1", "EDDFLSZH", "EDDFLSZH2", "OR150", "EDDF", "LSZH"};

// What a pilot would type on a page.
const std::map<std::string_view, std::vector<const Entries*>> kPlausible{{"LEGS", {&kPoints, &kPoints, &kConstraints}},
                                                                         {"ROUTE", {&kPoints, &kPoints, &kAirports}},
                                                                         {"DIRTO", {&kPoints, &kPerformance}},
                                                                         {"LRWPT", {&kPoints}},
                                                                         {"LRORIG", {&kPoints}},
                                                                         {"LRDEST", {&kPoints}},
                                                                         {"LRPPOS", {&kPoints}},
                                                                         {"AIRWAY", {&kPoints}},
                                                                         {"VREV", {&kConstraints}},
                                                                         {"HOLD", {&kPerformance}},
                                                                         {"INIT", {&kAirports}},
                                                                         {"ALTERN", {&kAirports}},
                                                                         {"ALT2", {&kAirports}},
                                                                         {"INITB", {&kWeights}},
                                                                         {"PRED", {&kWeights}},
                                                                         {"PERF", {&kPerformance}},
                                                                         {"TAKEOFF", {&kPerformance, &kWeights}},
                                                                         {"APPR", {&kPerformance, &kWeights}},
                                                                         {"N1", {&kPerformance}},
                                                                         {"WIND", {&kPerformance}},
                                                                         {"PROG", {&kPoints, &kAirports}},
                                                                         {"FREQ", {&kRadios}},
                                                                         {"SELNAV", {&kRadios}},
                                                                         {"LOADSAV", {&kNames}},
                                                                         {"PRESET", {&kNames}},
                                                                         {"SETPOS", {&kNames}},
                                                                         {"MODEL", {&kNames}},
                                                                         {"CORTES", {&kNames}}};

// And what he should not.
const Entries kOdd{"-0",     "99999999",    "1E308",     "-99999", "0",     "/",          "//",  "*",
                   "OVFY",   "NOT ALLOWED", "&am",       "[tl1]",  "HOLD",  "S",          "L20", "R10",
                   "/READY", "0XFFFF",      "A/B/C/D/E", "..",     "32767", "32768/32768"};

enum class Where { OnTheGround, InFlight };

// The test presses keys through PressOnAnySide, which picks a side, and PressAny, which picks a
// kind of key. A timer and the title's onChange call PressInside, which does the same in the
// middle of a handler. After each outer key the state is checked, and every 150 keys BeginEpisode
// sets up a new plan, because the keys wear the old one down.
class RandomKeys : public AbusedUnit, public testing::WithParamInterface<Where> {
 protected:
  void Prepare() override {
    start.airports = {{50.0333, 8.5706, 364}, {48.1103, 16.5697, 600}, {47.4581, 8.5480, 1416}};
  }

  void PressOnAnySide() {
    LeaveExitPage();
    // With one side in use the key goes there. While a handler of the second side is at work, a
    // key inside it stays on that side, so ForSecondSide is not entered from within itself.
    // Otherwise 40 of 100 keys go to the second side.
    if (!twoSides || screen.SecondSide || Chance(60)) return PressAny();
    ++secondSideKeys;
    ForSecondSide([this] { PressAny(); });
  }

  void PressAny() {
    // Of 100 keys, 35 are line keys without a new entry, 30 line keys with one, 7 scratchpad
    // characters, 11 page keys, 5 keys of the PC and 5 ways to a revision page; the last 7 open a
    // page directly.
    const int kind = Below(100);
    if (kind < 35) {
      // In 30 of 100 cases the scratchpad keeps what earlier keys have left in it. Otherwise it is
      // mostly emptied: 70% of 85%, or about 60% of these keys, meet an empty one.
      if (Chance(70)) side.ScratchText = Chance(85) ? "" : "CLR";
      PressLineKey();
    } else if (kind < 65) {
      side.ScratchText = AnyEntry();
      PressLineKey();
    } else if (kind < 72) {
      lett_Click(Below(43));
    } else if (kind < 83) {
      PressPageKey();
    } else if (kind < 88) {
      PressPcKey();
    } else if (kind < 93) {
      OpenRevision();
    } else {
      screen.MenuState[1] = 1;  // without the system that has them there would be no pages
      ShowPage(Chance(50) ? AnyPage() : std::string(std::next(kPlausible.begin(), Below(kPlausible.size()))->first));
    }
  }

  void PressLineKey() {
    // Counted before the click, which may change the page, the plan on display or the phase of
    // flight.
    pagesPressed.insert(side.CurrentPage);
    secondaryKeys += side.ShowSecondary;
    flightKeys += !aircraft.OnGround;
    bl_Click(Below(14));  // 0 and 13 are keys of some panels
  }

  std::string AnyEntry() {
    // kOdd stands here twice and so has two chances in nine, where each other list has one.
    static constexpr std::array kAll{&kPoints, &kConstraints, &kWeights, &kPerformance, &kAirports,
                                     &kRadios, &kNames,       &kOdd,     &kOdd};
    // On a page with lists of its own, 80% of the entries come from those, the rest from kAll. A
    // list named twice counts double: on LEGS two of three lists are kPoints, so 80% of 2/3, about
    // 53%, of the entries are drawn from it this way.
    const auto plausible = kPlausible.find(side.CurrentPage);
    const std::string entry =
        OneOf(*(plausible != kPlausible.end() && Chance(80) ? OneOf(plausible->second) : OneOf(kAll)));
    // One entry in ten is garbled first. Typed then removes what no key could have produced, so
    // that the unit is not blamed for text that cannot reach it.
    return Chance(90) ? entry : Typed(Mutated(entry));
  }

  // What the keys can bring into the scratchpad.
  static std::string Typed(std::string text) {
    constexpr size_t kLongest = 24;
    std::erase_if(text,
                  [](char c) { return !std::isupper(c) && !std::isdigit(c) && !Contains("./+-", std::string(1, c)); });
    return text.substr(0, kLongest);
  }

  // The pages that chance alone seldom finds: they need the right key on the page before.
  void OpenRevision() {
    static constexpr std::pair<const char*, int> kWays[] = {{"LRORIG", L1}, {"LRDEST", R1}, {"LEGS", L2},
                                                            {"LEGS", L3},   {"LEGS", R3},   {"SINDEX", L1},
                                                            {"SINDEX", L2}, {"SINDEX", R1}};
    const auto [page, key] = OneOf(kWays);
    Put(page, "", key);
  }

  void PressPageKey() {
    static constexpr std::array<void (*)(), 20> kPageKeys{
        keyDIR_Click,    keyPROG_Click,     keyPERF_Click,     keyINIT_Click,    keyDATA_Click,
        keyLEGS_Click,   keyRADNAV_Click,   keyFUELPRED_Click, keySECFPLN_Click, keyATCCOMM_Click,
        keyMENU_Click,   keyAIRPORT_Click,  keyEXEC_Click,     keyNEXT_Click,    keyPREV_Click,
        keyMOVEUP_Click, keyMOVEDOWN_Click, KeyEx1_Click,      KeyEx2_Click,     keyLEGS_Click};
    OneOf(kPageKeys)();
  }

  void PressPcKey() {
    const int code = Below(256), modifiers = Chance(70) ? 0 : Below(8);
    const bool endsTheUnit = (code == 'Q' || code == 'S') && modifiers != 0;
    if (!endsTheUnit) Form_KeyDown(code, modifiers);
  }

  std::string AnyPage() {
    std::vector<std::string_view> names;
    for (const Page& page : AllPages()) names.push_back(page.name);
    // Some pages are known only to the table of page keys. FindPage keeps out those that the first
    // loop has already added, so that they do not come up twice as often.
    for (const PageKeys& page : AllPageKeys())
      if (!FindPage(page.name)) names.push_back(page.name);
    return std::string(OneOf(names));
  }

  // Something to work on: the keys also clear it.
  void EnterPlan() {
    static constexpr const char* kRoutes[] = {"EDDFLSZH1", "LOWWEDDF1", "EHAMLOWW1"};
    // The entries below must go into the flight's plan, while the keys before may have left the
    // secondary one on display.
    BackToPrimaryPlan();
    if (Chance(70)) {
      Put("INIT", OneOf(kRoutes), L1);
    } else {
      Put("INIT", "EDDF/EDDM", R1);
      for (const char* ident : {"DKB", "RID", "SPESA"}) Put("LEGS", ident, L3);
    }
    Put("INIT", "240", L6), Put("INITB", "55", R1), Put("INITB", "8", R2);
    keyEXEC_Click();
  }

  // Near a leg of the plan and with the time running fast, so that legs are passed and phases change under the keys.
  void PlaceInFlight() {
    constexpr double kHeights[] = {2500, 5000, 12000, 24000}, kNear = 0.05;  // ft, deg
    constexpr int kRate = 16;
    // Legs count from 1, so this gives 1 up to the last one. It needs a plan with at least one
    // leg, which is why BeginEpisode calls EnterPlan first. A leg without a position, such as a
    // discontinuity, is replaced by a fixed place.
    const LegRec& leg = plan.FlightLegs[1 + Below(static_cast<size_t>(plan.FlightLegs.Last()))];
    const GeoPoint place = HasPosition(leg) ? PointOf(leg) : GeoPoint{50, 9};
    // 0.05 degrees of latitude are 3 nautical miles, so the aircraft starts that far south of the
    // leg's point, on a random heading.
    PlaceAircraft(place.Lat - kNear, place.Lon, Below(360), OneOf(kHeights));
    server->Put<int16_t>(0x088C, 16383);  // thrust levers
    // The simulator takes the rate in 1/256, so 16 times normal speed is written as 4096.
    server->Put<uint16_t>(0x0C1A, kRate * 256);
  }

  void BeginEpisode() {
    CheckTrace();
    // The log would otherwise go on growing through the thousands of keys of a run.
    server->log.clear();
    twoSides = cockpit.SlowPoll = Chance(50);
    EnterPlan();
    if (GetParam() == Where::InFlight) PlaceInFlight();
    Pass(0.5);
  }

  // Keys inside pauses and while a page is drawn, a few deep as a pilot's are.
  void PressInside() {
    constexpr int kDeepest = 3;
    // While looking is set no key may come in, for it would change what is being set up or
    // compared. A key pressed here can pause or draw in its turn and lead back to this method;
    // depth ends that after three keys inside the outer one.
    if (looking || depth == kDeepest || !Chance(20)) return;
    ++depth;
    PressOnAnySide();
    --depth;
  }

  // The screen is that of the page on display alone, and building it again changes nothing.
  void CheckScreen() {
    ASSERT_FALSE(pages.PageBusy);
    for (int i = 0; i < 2; ++i) ShowPage(side.CurrentPage);  // DIR TO looks at the list of the page before
    EXPECT_TRUE(screen.PageText.ends_with("[sys]" + side.CurrentPage));
    const std::string shown = Screen();
    // Draws the same page once more: a difference would mean that drawing itself changes something
    // the page shows.
    ShowPage(side.CurrentPage);
    EXPECT_EQ(Screen(), shown) << side.CurrentPage;
  }

  int depth = 0;         // of keys inside the handlers of others
  bool looking = false;  // no keys meanwhile
  bool twoSides = false;

  // What the line keys have reached.
  std::set<std::string> pagesPressed;
  int secondSideKeys = 0, secondaryKeys = 0, flightKeys = 0;
};

TEST_P(RandomKeys, NeitherFailNorMixPages) {
  settings.UseOpenGL = false;
  platform::Timer inPauses([&] { PressInside(); });
  inPauses.Interval(30);
  // The title changes while a page is being built, so these keys arrive in the middle of drawing,
  // where the timer, which works in the pauses, would not bring them.
  labels.MainFields->title->onChange = [&] { PressInside(); };

  constexpr int kEpisode = 150;
  const int count = FromEnvironment("MCDU_RANDOM_KEYS", 2000);
  int pressed = 0;
  // Ends at the first failure, so that the trace names the key and the page that caused it and not
  // the damage that follows.
  for (; pressed < count && !HasFailure(); ++pressed) {
    SCOPED_TRACE("key " + std::to_string(pressed) + " on " + side.CurrentPage);
    looking = true;
    // True for the very first key as well, so no key is pressed without a plan. The ordinary 2000
    // keys make 14 episodes, the last beginning at key 1950.
    if (pressed % kEpisode == 0) BeginEpisode();
    looking = false;
    settings.UseOpenGL = false;  // drawing would take most of the time; some keys switch it on again
    // The timer is enabled just for the key and the time that passes after it, so that the checks
    // below see a unit at rest.
    inPauses.Enable(true);
    PressOnAnySide();
    if (Chance(10)) Pass(0.2);
    inPauses.Enable(false);
    looking = true;
    CheckState();
    if (Chance(5)) CheckScreen();
  }
  // The callback refers to this test object and the title is not part of it, so it must not stay
  // behind when the test ends.
  labels.MainFields->title->onChange = nullptr;
  std::printf("%d keys on %zu pages; %d on the second side, line keys: %d on the secondary plan, %d in flight\n",
              pressed, pagesPressed.size(), secondSideKeys, secondaryKeys, flightKeys);
  // Guards the test itself: a run whose keys hardly reached the second side or the secondary plan
  // would pass without proving much. Of 2000 keys, more than 20 must have reached each, and in
  // flight more than 500 line keys must have been pressed off the ground.
  EXPECT_GT(std::min(secondSideKeys, secondaryKeys), pressed / 100);
  if (GetParam() == Where::InFlight) {
    EXPECT_GT(flightKeys, pressed / 4);
  }
}

INSTANTIATE_TEST_SUITE_P(All, RandomKeys, testing::Values(Where::OnTheGround, Where::InFlight),
                         [](const auto& where) { return where.param == Where::InFlight ? "InFlight" : "OnTheGround"; });

}  // namespace
