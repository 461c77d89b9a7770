// The unit with an Elan unit on its serial port.
#include "mcdu/links/serial/elan_frames.h"
#include "mcdu/links/state.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "platform/text.h"
#include "tests/cockpit/elan_unit.h"
#include "tests/cockpit/linked_unit.h"
#include "tests/panel/slips_at_the_keys.h"

namespace {

using namespace std::string_literals;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

// Runs the unit against an Elan unit on a serial line. Prepare() maps COM12 to the peer's device
// before it writes the settings, since the port is looked up through that mapping. Send() types on
// the unit's keys, FrameOf() returns the bytes that one page causes, and Text() builds the bytes
// expected for a piece of text. Later fixtures change the mapping or the settings before the
// start.
class Elan : public LinkedUnit {
 protected:
  void Prepare() override {
    WriteFile("platform.txt", elan.Mapping());
    platform::ReadMappings("platform.txt");
    WriteFile("mcdu.ini", setting);
  }
  void Send(const std::string& bytes) {
    elan.peer.Send(bytes);
    // The time grows with the number of keys: six bytes get 1 + 0.5 * 6 = 4 seconds.
    Pass(1 + 0.5 * static_cast<double>(bytes.size()));
  }
  // The place goes first, column before row, then the text between a 2 and a 3.
  static std::string Text(int column, int row, const std::string& text) {
    return std::string{0x11, static_cast<char>(column), static_cast<char>(row), 2} + text + "\3";
  }
  std::string FrameOf(const std::string& markup) {
    // Throws away what came before, so that the result holds the new frame alone.
    elan.Bytes();
    Display(markup);
    return elan.Bytes();
  }
  ElanUnit elan;
  std::string setting = "ElanComm=12\nUseOpenGL=Off\n";
};

TEST_F(Elan, AHandshakeBeginsAndTheEndFrameIsTheLastWord) {
  EXPECT_EQ(elan.peer.Speed(), static_cast<speed_t>(B57600));
  const std::string opening = "\x13\x1B\7\x14\2";
  EXPECT_THAT(elan.Bytes(), StartsWith("\5!b\5%#\1" + opening + "\x14\2\x1B\7" + Text(1, 6, "ORVANE MCDU") +
                                       Text(1, 8, "START") + "$\1"));
  EXPECT_THAT(elan.Screen().Row(1), HasSubstr("MCDU MENU"));

  for (const bool failed : {true, false}) {
    session.NetDirFailed = failed;
    Pass(0.5);
    EXPECT_THAT(elan.Bytes(), HasSubstr(failed ? "\x1F\r" : "\x1C\r"));
  }

  EXPECT_ANY_THROW(ExitProgram());
  const std::string last = elan.Bytes();
  // The byte after the $ is taken from the output itself, so the test doesn't depend on its value.
  EXPECT_THAT(last, EndsWith(Text(1, 6, "ORVANE MCDU END") + "$" + last.back()));
}

TEST_F(Elan, AnAdapterThatIsPluggedInAgainIsServedAgain) {
  Press("INIT");
  elan.peer.Leave();
  Pass(5);
  // The new peer has a device of its own, so COM12 has to be mapped again before the unit can find
  // it.
  ElanUnit again;
  WriteFile("platform.txt", again.Mapping());
  platform::ReadMappings("platform.txt");
  Pass(3);
  // A handshake would begin with a 5, as in the test above.
  EXPECT_THAT(again.Bytes(), StartsWith("#")) << "a frame, and no second handshake";
  EXPECT_THAT(again.Screen().Row(2), HasSubstr("FROM/TO"));
  again.peer.Send("ab");
  Pass(2);
  EXPECT_EQ(Scratchpad(), "AB");
}

TEST_F(Elan, ItsKeysPlanAFlightAndItShowsThePages) {
  // The unit sends small letters and a dash, which must arrive as capitals and a slash. Junk in
  // front must not cost the first key.
  Send(Junk(5) + "Peddf-lowwG");
  EXPECT_THAT(elan.Screen().Row(3), EndsWith("EDDF/LOWW")) << Screen();
  Fly("EDDF/LOWW", {"DKB", "WUR"});
  Press("DIR");
  EXPECT_THAT(elan.Screen().Row(1), HasSubstr("DIR TO"));
  for (int line = 1; line <= 6; ++line) {
    std::string left = Left(line);
    // The program's symbols for these two have other codes on the unit, so the expected line is
    // translated first.
    for (const auto& [symbol, glyph] : {std::pair('`', '['), {'{', '\x12'}}) std::ranges::replace(left, symbol, glyph);
    EXPECT_THAT(elan.Screen().Row(2 * line + 1), StartsWith(left));
    EXPECT_THAT(elan.Screen().Row(2 * line), StartsWith(SmallLeft(line)));
  }
  side.ScratchText = "&amALIGN IRS";
  Pass(0.5);
  EXPECT_THAT(elan.Bytes(), HasSubstr("\x14\2" + Text(1, 14, "ALIGN IRS             ") + "$"));
  Press("F-PLN");
  // The message belongs to no page and has to survive the change to another one.
  EXPECT_THAT(elan.Screen().Row(14), StartsWith("ALIGN IRS"));
}

TEST_F(Elan, SlipsAreMendedOnItsKeys) {
  CheckSlipsAtTheKeys([this](const std::string& key) {
    // Capitals are the function and line keys on this unit: B is L2, while the letter B goes out
    // as a small b.
    const std::map<std::string, std::string> codes{{"INIT", "P"}, {"F-PLN", "R"}, {"DOWN", "Y"}, {"CLR", "#"},
                                                   {"L1", "A"},   {"L2", "B"},    {"L5", "E"},   {"L6", "F"}};
    elan.peer.Send(codes.contains(key) ? codes.at(key) : platform::Lower(key));
    Pass(1);
  });
}

TEST_F(Elan, FieldsHaveTheirPlaceSizeColourAndGlyphs) {
  struct Case {
    std::string page, markup, bytes;
  };
  // Both titles end in column 16: eleven letters begin in 6, nine in 8. ABC loses its trailing
  // blanks and ends in column 24, so it begins in 22. A line of 26 characters is too long and
  // leaves 24 blanks. The last cases show that the column of a centre or inner field depends on
  // the page.
  for (const Case& test :
       std::initializer_list<Case>{{"INIT", "[tit]ELEVEN LONG", "\x1B\7" + Text(6, 1, "ELEVEN LONG")},
                                   {"INIT", "[tit]&grNINE LONG", "\x1B\2" + Text(8, 1, "NINE LONG")},
                                   {"INIT", "[tr1]&blABC     ", "\x1B\3\x1B\1" + Text(22, 3, "ABC")},
                                   {"INIT", "[tr2]|sm`\b\xB0}{^$", "\x14\1" + Text(18, 5, "[\x18\x17\x13\x12\x10\x11")},
                                   {"INIT", "[tr2]" + PlainText("^@;|[{$"), Text(18, 5, "^@;|[{$")},
                                   {"INIT", "[tit]|smA[tl1]B", "\x14\2" + Text(1, 3, "B" + std::string(23, ' '))},
                                   {"INIT", "[tr1]" + std::string(26, 'X'),
                                    Text(1, 3, std::string(24, ' ')) + "\x14\1" + Text(1, 2, "").substr(0, 4)},
                                   {"INIT", "[ti1]I[tc1]C", Text(17, 3, "I") + Text(6, 3, "C")},
                                   {"LEGS", "[sc1]C[si1]I", Text(9, 2, "C") + Text(15, 2, "I")},
                                   {"PERF", "[mr1] M[ti1]I", Text(9, 3, "M") + Text(10, 3, "I")},
                                   {"INITB", "[tr1]/RR[ti1]II", Text(20, 3, "II")}}) {
    side.CurrentPage = test.page;
    EXPECT_THAT(FrameOf("[cls]" + test.markup), HasSubstr(test.bytes)) << test.markup;
  }
  // Two bytes open a frame, so the third is its first real code: 0x13 for a full page, a colour
  // for a single field.
  EXPECT_EQ(FrameOf("[cls]")[2], 0x13);
  EXPECT_EQ(FrameOf("[tl1]A")[2], 0x1B) << "only a full page clears";
  settings.Monochrome = true;
  FrameOf("[cls][tl1]&maA");
  // 7 is also the colour of the title without markup in the first case.
  EXPECT_EQ(elan.Screen().At(3, 1).colour, 7);
  EXPECT_EQ(PutSpace("AB") + PutSpace("A!"), "A!B!");
}

TEST_F(Elan, APageKeyDuringAFrameIsNotLost) {
  platform::Timer pilot([&] {
    // Stops itself first, so the key is clicked once, while the frame of the MENU page is still on
    // its way.
    pilot.Enable(false);
    keyINIT_Click();
  });
  pilot.Interval(50);
  pilot.Enable(true);
  ShowPage("MENU");
  Pass(0.5);
  // The key came after the page that the test asked for, so its page has to win.
  EXPECT_EQ(side.CurrentPage, "INIT");
}

TEST_F(Elan, TheUnitGoesOnWhenTheLineIsCut) {
  elan.peer.Leave();
  Press("INIT");
  Enter("EDDF/LOWW", "R1");
  Pass(1);
  EXPECT_EQ(Right(1), "EDDF/LOWW");
}

// The port leads to a null device at the start, so no handshake can succeed until the test maps it
// to the real peer.
struct LateElan : Elan {
  void Prepare() override {
    platform::Map("COM12", "/dev/null");
    WriteFile("mcdu.ini", setting);
  }
};

TEST_F(LateElan, IsServedOnceItsPortIsThere) {
  EXPECT_FALSE(links.ElanOn);
  platform::Map("COM12", elan.peer.Device());
  // The unit has to look for its port again by itself within this time.
  Pass(9);
  Send("P");
  EXPECT_THAT(elan.Screen().Row(1), HasSubstr("INIT"));
}

struct FastElan : Elan {
  FastElan() { setting = "ExperimentalComm=12\n"; }
};

TEST_F(FastElan, IsAKeyboardOnly) {
  EXPECT_EQ(elan.peer.Speed(), static_cast<speed_t>(B115200));
  std::string records = "\2e\0\1"s;  // broken ones
  // A good record has three bytes: a 1, the key and a 0. The broken ones in front must not swallow
  // the first of them.
  for (const char key : "qEDDF/LOWWx"s) records += {1, key, 0};
  Send(records);
  EXPECT_EQ(Right(1), "EDDF/LOWW") << Screen();
  EXPECT_ANY_THROW(ExitProgram());
  // Three octal digits end the escape, so the 100 behind it stays text. Bytes() wasn't called
  // before, so this record is all that the unit was ever sent: no handshake and no page.
  EXPECT_EQ(elan.Bytes(), "\002100;100;100;100;100;FF;FF\003");
}

}  // namespace
