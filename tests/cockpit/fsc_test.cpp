// The unit with two FSC units, one for each side.
#include <set>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "tests/cockpit/fsc_unit.h"
#include "tests/cockpit/linked_unit.h"
#include "tests/panel/slips_at_the_keys.h"

namespace {

using namespace std::string_literals;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// Runs the program with two units, each with a connection, a screen and a list of records of its
// own. Key() presses keys on one of them and waits for the echo, and Forget() clears the ground
// before a test compares exact records. The tests cover greeting and farewell, the layout of a
// record, two sides that work at once, damaged streams, the pace of output, and a held CLR key.
// The constants are key codes, joined with letters into one string of presses.
const std::string kDir = "\x80", kInit = "\x83", kLegs = "\x86", kDown = "\xA1", kPerf = "\x82", kL3 = "\x92",
                  kR1 = "\x96", kR6 = "\x9B", kClr = "\x0A";

class Fsc : public LinkedUnit {
 protected:
  // Both go into one settings file, so the program serves two sides from its start.
  void Prepare() override { WriteFile("mcdu.ini", one.Setting() + two.Setting()); }
  void Key(FscPeer& unit, const std::string& codes) {
    unit.Press(codes);
    Pass(0.3 + 0.2 * static_cast<double>(codes.size()));  // each key waits for the pace of its echo
  }
  void Forget() {
    // Waits until records still under way have arrived, or they would turn up in the next
    // comparison.
    Pass(2);
    one.Records();
    two.Records();
    side.ScratchText = screen.MessageText = "";
  }
  FscPeer one{1}, two{2};
};

TEST_F(Fsc, EachIsGreetedAndLeftDarkAtTheEnd) {
  std::vector<std::string> greeting = two.Records();
  // Pages and pings depend on how much time has passed, so they are left out of the exact list.
  std::erase_if(greeting, [](const std::string& record) { return record.starts_with("!Wr01") || record == "!Ping^"; });
  EXPECT_THAT(two.Screen().Row(1), HasSubstr("MCDU MENU"));
  EXPECT_THAT(greeting, ElementsAre("!Wr14@ASTART PROG B^", "!BkLt64^", "!KbLt64^", "!RdTr^", "!StLD00000^", "!KbLt64^",
                                    "!BkLt64^"));
  EXPECT_EQ(one.Records().front(), "!Wr14@ASTART PROG A^");
  EXPECT_ANY_THROW(ExitProgram());
  std::vector<std::string> records = one.Records();
  // Stops the test here if there are fewer, as the next step counts back seven from the end.
  ASSERT_GE(records.size(), 7u);
  EXPECT_THAT(std::vector(records.end() - 7, records.end()),
              ElementsAre("!StLD00000^", "!Wr01@A ^", "!Wr14@A ^", "!BkLt00^", "!KbLt00^", "!Wr01 ^", "!Wr14 ^"));
  EXPECT_THAT(two.Records(),
              ElementsAre("!StLD00000^", "!Wr01@A  ^", "!Wr14@A  ^", "!BkLt00^", "!KbLt00^", "!Wr01 ^", "!Wr14 ^"));
}

TEST_F(Fsc, PagesArriveWholeInOneRecordEach) {
  Forget();
  // The blank between the two idents has to arrive as a slash.
  Key(one, kInit + "EDDF LOWW" + kR1);
  EXPECT_EQ(Right(1), "EDDF/LOWW") << Screen();
  Fly("EDDF/LOWW", {"SBG", "DKB", "OSPUL", "SULUS", "WUR"});
  for (const std::string& key : {kLegs, kInit, kDir}) {
    Key(one, key);
    EXPECT_EQ(one.Screen().Page(), FscPeer::Expected());
  }
  EXPECT_THAT(links.LargeLine[1], HasSubstr("^")) << "which would end the record";
  side.CurrentPage = "TEXT";
  ShowOutsideText();
  // Where the EHID unit shows ^ and @, this one shows blanks: here a ^ ends the record and an @
  // begins a code.
  EXPECT_EQ(one.Screen().Row(3), "  ;|[y{$              }~");
  EXPECT_THAT(one.Records(), Each(StartsWith("!")));

  const auto blanks = [](size_t count) { return std::string(count, ' '); };
  Display("[cls][sl1]&yeA[tl1]&grB[tr1]&grC[tl2]&am|smD");
  // The record holds 13 rows of 24 characters without any break. A code is written just where size
  // or colour changes, so C, as green as B, has none, and the eight empty rows at the end share
  // one.
  EXPECT_THAT(one.Records(), ElementsAre("!Wr01@A@b" + blanks(24) + "@s@yA" + blanks(23) + "@b@gB" + blanks(22) +
                                         "C@b" + blanks(24) + "@s@aD" + blanks(23) + "@b" + blanks(8 * 24) + "^"));
}

TEST_F(Fsc, SlipsAreMendedOnItsKeys) {
  CheckSlipsAtTheKeys([this](const std::string& key) {
    one.Press({static_cast<char>(NetworkCode(key, '\x0A'))});
    Pass(0.5);
  });
}

TEST_F(Fsc, TheBottomRowFollowsTheScratchpadInOneRecordAChange) {
  Key(one, kInit);
  Forget();
  Press("A"), Pass(1);
  // The first A belongs to the code @A, the second is the letter typed.
  EXPECT_THAT(one.Records(), ElementsAre("!Wr14@AA^"));
  Press("L5"), Pass(1);
  EXPECT_EQ(one.Screen().Row(14), "NOT ALLOWED");
  Press("CLR"), Pass(1);
  EXPECT_EQ(one.Screen().Row(14), "");
  // Nobody presses a key here: the program brings up the message by itself once the row is free.
  platform::Run([] { return !screen.MessageText.empty(); });
  Pass(0.5);
  EXPECT_EQ(one.Screen().Row(14), "A/C POS INVALID");
  one.Records();
  Pass(5);
  // The row may not be sent again while it stays as it is.
  EXPECT_THAT(one.Records(), Each(Not(StartsWith("!Wr14"))));
  EXPECT_EQ(two.Screen().Row(14), "START PROG B") << "nothing has happened there";

  SetPower(false);
  EXPECT_EQ(one.Screen().Row(14), "");
  SetPower(true);
  EXPECT_EQ(one.Screen().Row(14), "A/C POS INVALID");
}

TEST_F(Fsc, ALineKeyDeletesWhatThatUnitShows) {
  Fly("EDDF/LOWW", {"SBG", "DKB", "OSPUL", "SULUS", "WUR"});
  Forget();
  // Two scrolls on, so that the third line of its page differs from that of the other unit.
  Key(two, kLegs + kDown + kDown);
  Key(one, kLegs);
  const auto third = [](FscPeer& unit) { return unit.Screen().Row(7).substr(0, unit.Screen().Row(7).find(' ')); };
  const std::string ofOne = third(one), ofTwo = third(two);
  // With the same fix on both units the test could not tell whose line was deleted.
  ASSERT_NE(ofOne, ofTwo) << two.Screen().Page();
  ASSERT_THAT(Plan(), testing::AllOf(HasSubstr(ofOne), HasSubstr(ofTwo)));

  Key(two, kClr + kL3);
  EXPECT_THAT(Plan(), testing::AllOf(HasSubstr(ofOne), Not(HasSubstr(ofTwo))));
  Key(one, kClr + kL3);
  EXPECT_THAT(Plan(), Not(HasSubstr(ofOne)));
}

TEST_F(Fsc, EachSideKeepsItsPageAndItsEntry) {
  Key(one, kInit);
  Forget();
  const std::string page = one.Screen().Page();
  Key(two, kLegs + "XY");
  Key(one, "AB");
  Key(two, "Z");
  // Two records, one for each letter typed here. What the other unit did must not send this one a
  // page or a row.
  EXPECT_THAT(one.Records(), ElementsAre("!Wr14@AA^", "!Wr14@AAB^"));
  EXPECT_EQ(one.Screen().Page(), page);
  EXPECT_NE(two.Screen().Page(), page);
  EXPECT_EQ(two.Screen().Row(14), "XYZ");
  EXPECT_EQ(side.CurrentPage, "INIT");
}

TEST_F(Fsc, BothSidesWorkAtTheSameTime) {
  Key(one, kInit + "EDDF LOWW" + kR1);
  InsertFixes({"SULUS", "OSPUL", "DKB", "SBG"});
  exec(Exec::confirm);
  Key(two, kPerf);
  EXPECT_THAT(two.Screen().Row(1), HasSubstr("TAKE OFF"));
  Key(two, kR6);
  EXPECT_THAT(two.Screen().Row(1), HasSubstr("CLB")) << "its key has acted and shows it";

  // Each scrolls and types: the first one's page still follows the flight, and so does the second's.
  Key(two, kLegs);
  SetData.FlightNumber = "DLH94";
  CduData.CostIndex = 31;
  // A set counts different rows: ten presses that left the page where it was would give one.
  std::set<std::string> rows;
  for (int i = 0; i < 10; ++i) {
    two.Press(kDown), Pass(0.3);
    rows.insert(two.Screen().Row(3));
  }
  EXPECT_THAT(one.Screen().Page(), testing::AllOf(HasSubstr("DLH94"), HasSubstr("30")));
  EXPECT_GT(rows.size(), 3u);

  Key(one, kClr), Key(two, "A"), Key(one, "1");
  // CLR on the first unit leaves the A on the second alone.
  EXPECT_EQ(one.Screen().Row(14) + " " + two.Screen().Row(14), "1 A");
  Key(one, kClr);
  settings.NoMessages = false;
  constexpr int kUnwatched = 11;
  AddMsg(kUnwatched, 1);
  Key(two, "B");
  EXPECT_EQ(one.Screen().Row(14) + " " + two.Screen().Row(14), "*NO MESSAGE DEFINED* AB");
  Stand("&amALIGN IRS");
  // The first two presses wipe B and A. The third finds the row empty and writes CLR into it,
  // while the message on the first unit stays.
  Key(two, kClr + kClr + kClr);
  EXPECT_EQ(two.Screen().Row(14), "CLR");
  Key(one, kClr);
  EXPECT_EQ(one.Screen().Row(14), "ALIGN IRS") << "which only its own side clears";

  Key(one, kClr);
  RemoveMsg(kUnwatched), AddMsg(kUnwatched, 1), Pass(0.5);
  EXPECT_EQ(one.Screen().Row(14), "*NO MESSAGE DEFINED*");
  // The message is removed while the second side is in, and must still leave the first unit's row.
  ForSecondSide([] { RemoveMsg(kUnwatched); });  // as an entry there that ends its reason
  Pass(0.5);
  EXPECT_THAT(one.Screen().Row(14), Not(HasSubstr("NO MESSAGE")));
}

TEST_F(Fsc, AKeyOfTheFirstSideWaitsWhileTheSecondIsIn) {
  Key(one, kInit);
  Forget();
  size_t typed = 0;
  // Plays a key on the first side at each chance, counting its letters. One that came while the
  // second side was in would end up in the wrong scratchpad.
  platform::Timer keyboard([&] {  // is due at every pause, and pauses not itself
    side.ScratchText += 'A';
    ++typed;
  });
  keyboard.Interval(1);
  keyboard.Enable(true);
  Key(two, kInit + "12");
  keyboard.Enable(false);
  EXPECT_EQ(otherSide.ScratchText, "12");
  // As many letters as were typed: none lost, and none on the other side.
  EXPECT_EQ(Scratchpad(), std::string(typed, 'A'));
}

TEST_F(Fsc, NoKeyIsLostHoweverItsRecordArrives) {
  Key(one, kInit);
  Forget();
  // One byte at a time, so that a record is never complete in one receive.
  for (const char byte : "!KeyPA^!KeyP ^"s) {
    one.peer.Send({byte});
    Pass(0.2);
  }
  // Only B and C may type. Around them are blanks, unknown records, zeros, the characters ^ and !
  // as keys, a record that never ends and one cut short by the next.
  one.peer.Send("  !Snsr01^!Snsr02^!KeyPB^\0\0!KeyP^^!KeyP!^!Ping1234^!half"s + Junk(3000) + "!cut!KeyPC^!KeyP");
  Pass(3);  // the last one's rest never comes
  // The X comes too late for the record begun three seconds ago and must be dropped, while D is
  // complete and counts.
  one.peer.Send("X^!KeyPD");
  Pass(0.5);
  EXPECT_EQ(Scratchpad(), "A/BCD");
}

TEST_F(Fsc, TheBacklightsTakeTheLastPositionOfTheKnobAtTheUnitsPace) {
  Forget();
  two.peer.Send("!Trim10^!Trim20^!Trim0a^");
  Pass(0.5);
  two.peer.Send("!Trim-1^");
  Pass(0.5);
  // Three positions in one go cause a single pair of records, for the last of them: 0a. The
  // position -1 counts as 0.
  EXPECT_THAT(two.Records(), ElementsAre("!KbLt0A^", "!BkLt0A^", "!KbLt00^", "!BkLt00^"));

  const float begin = platform::SecondsOfDay();
  for (const char* title : {"A", "B", "C", "D"}) Display("[cls][tit]"s + title);
  // Different titles make each page worth sending, and the unit's pace then stretches four of them
  // to about 0.35 seconds.
  EXPECT_NEAR(platform::SecondsOfDay() - begin, 0.35, 0.06);
}

TEST_F(Fsc, AHeldClrEmptiesTheScratchpad) {
  Key(one, kInit);
  Forget();
  // A short press takes away one letter, the C.
  Key(one, "ABC\x09");
  Pass(2);
  EXPECT_EQ(Scratchpad(), "AB");
  // Sent by hand, the key goes down and nothing tells that it came up again.
  one.peer.Send("!KeyP\x09^");
  Pass(2.5);
  EXPECT_THAT(one.Records(), Contains("!Wr14@A ^"));
  // Something else may stand in the row by now, so this asks only that the old entry is gone.
  EXPECT_THAT(Scratchpad(), Not(StartsWith("A")));
}

TEST_F(Fsc, AUnitThatIsLostLetsGoOfItsClrKey) {
  Key(one, kInit);
  Forget();
  one.peer.Send("!KeyPA^!KeyP\x09^");
  Pass(0.6);
  one.peer.Leave();
  // Typed after the unit has left with its key still down. A CLR that went on repeating would eat
  // these letters.
  Type("EDDF");
  Pass(5);
  EXPECT_EQ(Scratchpad(), "EDDF");
}

// A cable that is pulled tells nobody.
TEST_F(Fsc, AClrKeyThatNeverComesUpWipesOnce) {
  Key(one, kInit);
  Forget();
  one.peer.Send("!KeyP\x09^");
  Pass(3);
  // The held key has had its effect by now. Later letters must stay, although no release has come.
  Type("EDDF");
  Pass(5);
  EXPECT_EQ(Scratchpad(), "EDDF");
}

TEST_F(Fsc, AFloodOfKeysKeepsItsOrderAndLetsTheCyclesAndTheOtherUnitRun) {
  Key(one, kInit);
  Key(two, kInit);
  Forget();
  float lastTick = platform::SecondsOfDay(), longestWait = 0;
  platform::Timer cycle([&] {
    // Ticks are due every 100 ms, so the longest wait shows how long the keys kept other timers
    // from running.
    longestWait = std::max(longestWait, platform::SecondsOfDay() - lastTick);
    lastTick = platform::SecondsOfDay();
  });
  cycle.Interval(100);
  cycle.Enable(true);
  for (int round = 0; round < 40; ++round) one.Press(kLegs + kInit);  // more than one receive takes
  one.Press("ABCDEFGHIJKLMNOPQRST");
  two.Press("XY");
  Pass(3);
  // The other unit's two letters are through after three seconds, while the 100 keys of the first
  // need far longer.
  EXPECT_EQ(otherSide.ScratchText, "XY");
  Pass(45);
  EXPECT_EQ(Scratchpad(), "ABCDEFGHIJKLMNOPQRST");
  EXPECT_LT(longestWait, 1);
}

TEST_F(Fsc, LightsFollowFailureAndPower) {
  flight.IrsAligned = true;  // no message comes
  Forget();
  session.NetDirFailed = true;
  Pass(0.5);
  EXPECT_THAT(one.Records(), ElementsAre("!StLD01000^"));
  SetPower(false);
  EXPECT_THAT(one.Records(),
              ElementsAre("!StLD00000^", "!BkLt00^", "!KbLt00^", "!Wr01@A  ^", "!Wr14@A  ^", "!StLD00000^"));
  EXPECT_THAT(two.Records(), Contains("!BkLt00^"));
  SetPower(true);
  // A superset, as pages arrive among these records. The failure light is on again because the
  // failure lasted through the dark.
  EXPECT_THAT(one.Records(), testing::IsSupersetOf({"!KbLt64^", "!BkLt64^", "!RdTr^", "!StLD01000^"}));
  EXPECT_THAT(one.Screen().Row(1), HasSubstr("MCDU MENU"));
  Forget();
  Pass(60);
  EXPECT_THAT(one.Records(), ElementsAre("!Ping^"));
}

TEST_F(Fsc, BothAreToldTogetherThatTheUnitIsThere) {
  flight.IrsAligned = true;  // no message comes
  Forget();
  for (int minute = 1; minute <= 5; ++minute) {
    Pass(60);
    // Exactly one in each minute: a ping that drifted, or came for one unit alone, would leave a
    // list with none or two.
    EXPECT_THAT(one.Records(), ElementsAre("!Ping^")) << minute;
    EXPECT_THAT(two.Records(), ElementsAre("!Ping^")) << minute;
  }
}

// The constructor takes the knob away before the program first meets the unit.
struct FscWithoutKnob : Fsc {
  FscWithoutKnob() { two.hasKnob = false; }
};

TEST_F(FscWithoutKnob, TheFirstKeyOfUnitTwoOnlyBringsItAScreen) {
  Key(two, "AB");
  EXPECT_THAT(two.Screen().Row(1), HasSubstr("MCDU MENU"));
  // The A only woke the unit up, so B is the first letter to be entered.
  EXPECT_EQ(two.Screen().Row(14), "B");
}

// The second unit has left before the program tries to connect.
struct FscTwoMissing : Fsc {
  FscTwoMissing() { two.peer.Leave(); }
};

TEST_F(FscTwoMissing, UnitOneIsServedAndNothingGoesToTheOther) {
  Key(one, kInit);
  EXPECT_EQ(side.CurrentPage, "INIT");
  session.NetDirFailed = true;
  Pass(0.5);
  SetPower(false);
  EXPECT_EQ(Traced("FSC Winsock Failed 2"), 1);
  // Neither the light nor the power may cause a record for the missing unit, as sending it would
  // leave this line in the trace.
  EXPECT_EQ(Traced("socket send failed"), 0);
}

}  // namespace
