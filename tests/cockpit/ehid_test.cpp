// The unit with an EHID server.
#include "mcdu/links/ehid/state.h"
#include "mcdu/links/modSocket.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "tests/cockpit/ehid_server.h"
#include "tests/cockpit/linked_unit.h"
#include "tests/panel/slips_at_the_keys.h"

namespace {

using namespace std::string_literals;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

// Runs the unit against a server in the same process, which gets into the settings through
// Prepare(). Send() puts bytes into the stream and lets time pass. The tests then look at the
// screen the server has drawn, at the records it has noted, or at the unit's own state and trace.
// The fixtures further down change the server's reply or take the server away before the unit
// starts.
class Ehid : public LinkedUnit {
 protected:
  void Prepare() override { WriteFile("mcdu.ini", ehid.Setting()); }
  void Send(const std::string& bytes, double seconds = 0.5) {
    ehid.peer.Send(bytes);
    Pass(seconds);
  }
  std::vector<std::string> Commands() {
    std::vector<std::string> records = ehid.Records();
    // Display texts come between the commands, and would upset the exact lists that the tests
    // compare.
    std::erase(records, "text");
    return records;
  }
  EhidServer ehid;
};

TEST_F(Ehid, TheVersionIsAnsweredInOrderAndTheFirstScreenFollows) {
  EXPECT_THAT(Commands(), ElementsAre("301", "302", "403 31188101", "403 31106001", "403 31183301", "403 31182501",
                                      "403 31183301", "403 31182102", "403 31182503", "403 31182504", "403 31189001",
                                      "101 31100000", "105 31100000", "1 31189001 FF", "1 31106001 FF", "1 31188101 FF",
                                      "1 31182501 0", "1 31182503 1", "1 31182504 1"));
  EXPECT_EQ(Traced("EHID Version 1 2 300"), 1);
  EXPECT_THAT(ehid.Screen().Row(1), HasSubstr("MCDU MENU"));
  Pass(5);
  EXPECT_THAT(ehid.Records(), IsEmpty()) << "nothing has changed";
}

TEST_F(Ehid, ItsKeysPlanAFlightAndItShowsEveryPage) {
  Send(
      EhidServer::Keys("\x83"
                       "EDDF/LOWW\x96"));
  EXPECT_EQ(Right(1), "EDDF/LOWW") << Screen();
  Fly("EDDF/LOWW", {"SBG", "DKB", "OSPUL", "SULUS", "WUR"});
  // The s makes it a string without the closing zero, which a loop over the bare literal would
  // send as a key.
  for (const char key : "\x83\x80\x86\x84\x8B"s) {
    Send(EhidServer::Key(key));
    EXPECT_EQ(ehid.Screen().Page(), EhidServer::Expected());
  }
  ShowOutsideText();
  EXPECT_EQ(ehid.Screen().Row(3), "^@;|[y{$              b@");
}

TEST_F(Ehid, TheScratchpadGoesOutAloneAndAMessageIsAmber) {
  Send(EhidServer::Key(0x83));
  side.ScratchText.clear();
  ehid.Records();
  Send(EhidServer::Keys("MENU"), 0.1);
  // One text for the bottom row alone: four letters and 20 blanks fill its 24 columns, which wipes
  // what stood there before.
  EXPECT_EQ(ehid.LastText(), "\x1B[51m\x1B[0;22H\x1B[34mMENU" + std::string(20, ' ') + "\x1B[31;51m\0"s);

  side.ScratchText = "&amALIGN |RS";
  Pass(0.3);
  EXPECT_EQ(ehid.Screen().Row(14), "ALIGN |RS");
  EXPECT_EQ(ehid.Screen().At(14, 1).colour, EhidServer::kAmber);
  settings.Monochrome = true;
  side.ScratchText = "&amGPS PRIMARY LOST";
  Pass(0.3);
  EXPECT_EQ(ehid.Screen().Row(14), "GPS PRIMARY LOST");
  // The same amber markup comes out white once the display is monochrome.
  EXPECT_EQ(ehid.Screen().At(14, 1).colour, EhidServer::kWhite);
}

TEST_F(Ehid, SlipsAreMendedOnItsKeys) {
  // The check names keys and knows no link, so the Elan and FSC tests can share it. This turns
  // each name into a record of this server.
  CheckSlipsAtTheKeys([this](const std::string& key) { Send(EhidServer::Key(NetworkCode(key, '\x09'))); });
}

TEST_F(Ehid, TheScratchpadIsBackAfterTheDark) {
  Send(
      EhidServer::Keys("\x83"
                       "250"));
  SetPower(false);
  // The row is blank in the dark, and the entry must come back with the power, without another
  // key.
  EXPECT_EQ(ehid.Screen().Row(14), "");
  SetPower(true);
  EXPECT_EQ(ehid.Screen().Row(14), "250");
}

TEST_F(Ehid, NothingTypedIsTracedWhileAPasswordLocksTheMenu) {
  struct Case {
    bool locked;
    int key, text;  // lines of the trace
  };
  for (const Case& test : {Case{false, 1, 1}, Case{true, 0, 0}}) {
    settings.MenuLocked = test.locked;
    // The trace keeps growing through both cases, so lines are counted as a difference. 88 is the
    // code of X.
    const int keys = Traced("ucomm  88"), texts = Traced("OPENX");
    side.ScratchText = "OPEN";
    Send(EhidServer::Key('X'));
    // The lock silences the trace and nothing else: the letter must arrive in both cases.
    EXPECT_EQ(Scratchpad(), "OPENX");
    EXPECT_EQ(Traced("ucomm  88") - keys, test.key);
    EXPECT_EQ(Traced("OPENX") - texts, test.text);
    Send(EhidServer::Key(0x83));
    side.ScratchText.clear();
    Pass(0.5);
  }
}

TEST_F(Ehid, NoKeyIsLostHoweverItsRecordArrives) {
  settings.UseOpenGL = false;  // drawing each letter would only take time
  Send(EhidServer::Key(0x83));
  side.ScratchText.clear();
  // Each key is a record of 12 bytes, sent here in 12 pieces.
  for (const char byte : EhidServer::Keys("AB")) Send({byte}, 0.05);
  // After the junk the unit must find the next good record. Of the rest only C may type: the
  // others have a payload that is too short, an unknown type or a code out of range, so neither a
  // D nor another A may show up.
  Send(Junk(3001) + EhidServer::Key('C') + EhidServer::Record(0x81, "DDDD") + EhidServer::Record(999, Junk(2000)) +
       EhidServer::Record(0x382, "") + EhidServer::Record(0x381, "1") + EhidServer::Key(0xFFFFFF41));
  // Seven bytes of twelve. The unit has to drop them after a while, or they would swallow the
  // start of the next key.
  Send(EhidServer::Key('X').substr(0, 7), 1.2);  // its rest never comes
  Send(EhidServer::Keys(std::string(200, 'E')));
  EXPECT_EQ(Scratchpad(), "ABC" + std::string(200, 'E'));
}

TEST_F(Ehid, LightsAndPowerFollowTheUnitToItsEnd) {
  Press("INIT");
  // Takes away what came so far, so that the next list holds the changes of the light alone.
  ehid.Records();
  for (const bool failed : {true, false}) {
    session.NetDirFailed = failed;
    Pass(0.5);
  }
  EXPECT_THAT(Commands(), ElementsAre("1 31182102 1", "1 31182102 0"));

  SetPower(false);
  EXPECT_THAT(Commands(), ElementsAre("1 31189001 0", "1 31188101 0"));
  // A fresh grid is blank, so this says that the whole screen was wiped.
  EXPECT_EQ(ehid.Screen().Page(), UnitGrid().Page());
  SetPower(true);
  EXPECT_THAT(Commands(), ElementsAre("1 31189001 FF", "1 31188101 FF"));
  EXPECT_THAT(ehid.Screen().Row(1), HasSubstr("MCDU MENU"));
  // These three don't come with the power itself but some time later, within the 25 seconds.
  Pass(25);
  EXPECT_THAT(Commands(), ElementsAre("1 31182501 0", "1 31182503 1", "1 31182504 1"));

  // Leaving the program ends in an exception here, which lets the test go on and look at the last
  // records.
  EXPECT_ANY_THROW(ExitProgram());
  EXPECT_EQ(ehid.Records().back(), "1 31189001 0");
  EXPECT_EQ(ehid.Screen().Page(), UnitGrid().Page());
}

TEST_F(Ehid, TheUnitGoesOnWhenTheServerLeaves) {
  ehid.peer.Leave();
  Press("INIT");
  Enter("EDDF/LOWW", "R1");
  EXPECT_EQ(Right(1), "EDDF/LOWW");
  EXPECT_GT(Traced("socket send failed"), 0);
}

TEST_F(Ehid, APeerThatStopsReadingCostsOneWait) {
  platform::TcpPeer deaf(1745, 1);
  const int socket = SockCreate();
  ASSERT_TRUE(SockConnect(socket, deaf.Address(), 1745));
  // 64 << 20 is 67,108,864 bytes, sent to a peer that reads none of them, so the call has to give
  // up.
  EXPECT_FALSE(SockSend(socket, std::string(64 << 20, 'x')));
  deaf.Read();  // there is room again, but half a record stands in the stream
  EXPECT_FALSE(SockSend(socket, "x"));
}

// The server answers with a list of devices instead of a version. The constructor sets the reply,
// as it runs before SetUp() and so before the unit asks.
struct EhidWithoutVersion : Ehid {
  static std::string List(std::initializer_list<uint32_t> ids) {
    std::string payload;
    for (const uint32_t id : ids) payload += EhidServer::Number(id);
    return EhidServer::Record(0x281, payload + "\x31");
  }
  EhidWithoutVersion() { ehid.reply = List({0x31282504}); }
};

TEST_F(EhidWithoutVersion, TheDeviceListIsAskedForUntilItNamesADisplay) {
  Pass(7);
  // The one device in the list is no display, so the unit asks again with 203.
  EXPECT_THAT(ehid.Records(), ElementsAre("301", "302", "203", "203"));
  Send(List({0x31183301, 0x31182504, 0x31189003}), 6);
  // Now 31189003 is in the list: it gets its light, and the asking stops.
  EXPECT_THAT(Commands(), testing::AllOf(Contains("1 31189003 FF"), Not(Contains("203"))));
  EXPECT_EQ(Traced("EHID Lights 31182504"), 1);
  EXPECT_THAT(ehid.Screen().Row(1), HasSubstr("MCDU MENU")) << "although the page has not changed";
  SetPower(false);
  EXPECT_THAT(Commands(), Contains("1 31189003 0"));
}

// The connection is accepted, but no reply ever comes.
struct SilentEhid : Ehid {
  SilentEhid() {
    ehid.reply.clear();
    simulatorRuns = false;
  }
};

TEST_F(SilentEhid, FourAttemptsOfThreeSecondsAreMadeAndTimersGoOn) {
  float last = platform::SecondsOfDay(), longestGap = 0;
  platform::Timer watch([&] {
    const float now = platform::SecondsOfDay();
    // Puts the present time into last and measures from the one before, so the longest pause
    // between two ticks remains.
    longestGap = std::max(longestGap, now - std::exchange(last, now));
  });
  watch.Interval(100);
  watch.Enable(true);
  const float begin = last;
  platform::Run([&] { return ehid.peer.Connections() == 4; });
  // Four attempts of three seconds make twelve, give or take half a second.
  EXPECT_NEAR(platform::SecondsOfDay() - begin, 4 * 3, 0.5);
  Pass(20);
  // Twenty more seconds bring no fifth attempt.
  EXPECT_EQ(ehid.peer.Connections(), 4);
  // The colons reach the program's own state, as the fixture has a member of the same name.
  EXPECT_FALSE(::ehid.EhidConnected);
  EXPECT_LT(longestGap, 1.2);
}

// The server is gone before the unit starts, while a serial port is set up as well. That setting
// must still be in the file after the end.
struct MissingEhid : Ehid {
  void Prepare() override {
    WriteFile("mcdu.ini", ehid.Setting() + "ElanComm=12\n");
    platform::Map("COM12", "/dev/null");
    ehid.peer.Leave();
  }
};

TEST_F(MissingEhid, IsGivenUpAndTheSerialPortStaysInTheSettings) {
  EXPECT_EQ(Traced("Winsock Failed"), 4);
  EXPECT_ANY_THROW(ExitProgram());
  EXPECT_THAT(ReadFile("mcdu.ini"), HasSubstr("ElanComm=12"));
}

}  // namespace
