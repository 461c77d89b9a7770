// The test is the display unit's server, on the other end of the real library.
#include <array>
#include <chrono>
#include <thread>

#include "dravlink/test_server.h"
#include "mcdu/common/unit.h"
#include "mcdu/labels/markup.h"
#include "mcdu/links/state.h"
#include "mcdu/state/side.h"
#include "tests/rig.h"

namespace {

using namespace std::string_literals;
using testing::ElementsAre;
using testing::HasSubstr;

// Plays the display unit at the far end of the library, inside the test's own process. A timer
// reads the messages that have come in, gathers the texts of a frame and publishes them when the
// closing message arrives. Tests send key codes the other way, or put markup on the page, and
// compare the published frame with short text lines.
class DisplayUnit : public Unit {
 protected:
  void Prepare() override {
    WriteFile("mcdu.ini", "SFSComm=On\n");
    ASSERT_TRUE(unit.Listen());
    reading.Interval(50);
    reading.Enable(true);
  }

  void Read() {
    unit.Accept(0);
    while (const auto payload = unit.Next(0)) {
      const std::string& bytes = *payload;
      // Texts go into drawing until code 4 arrives, so shown holds whole frames and a test can't
      // see half a page.
      if (bytes == "\0\0\0\0\3"s) {
        drawing.clear();
      } else if (bytes == "\0\0\0\0\4"s) {
        shown = drawing;
        ++frames;
      } else {
        std::array<char, 40> place;
        // Byte 12 counts one more than the text from byte 13 on: a 4 there stands for three
        // characters.
        std::snprintf(place.data(), place.size(), "%d,%d %d %02X%02X%02X ", bytes[8], bytes[10], bytes[4], bytes[5],
                      bytes[6], bytes[7]);
        drawing.push_back(place.data() + bytes.substr(13, bytes[12] - 1));
      }
    }
  }

  // The keys pass a thread of the library, in real time.
  void Keys(const std::string& codes, const std::function<bool()>& until) {
    unit.Send(dravlink::TestServer::Keys(codes));
    // At most 2000 sleeps of 5 ms, so a key that never acts fails the expectation after it instead
    // of hanging the test.
    for (int round = 0; round < 2000 && !until(); ++round) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      Pass(0.2);
    }
  }

  dravlink::TestServer unit;
  platform::Timer reading{[this] { Read(); }};
  std::vector<std::string> drawing, shown;  // "column,line size RRGGBB text"
  int frames = 0;
};

TEST_F(DisplayUnit, ItsKeysActInOrderAndOnlyANewPageIsSent) {
  Keys({4}, [] { return side.CurrentPage == "INIT"; });
  Pass(1);
  EXPECT_THAT(shown, testing::Contains(HasSubstr("FROM/TO")));
  const int before = frames;
  // Braces build the string from single codes, so the 0 among them is a key and doesn't end the
  // string.
  Keys({17, 20, 42, 0, 44, 50, 60, 43, 47, 49, 57, 56}, [] { return side.ScratchText.ends_with('0'); });
  EXPECT_EQ(Scratchpad(), "ADZ/13.0");
  Pass(3);
  EXPECT_EQ(frames, before);
}

TEST_F(DisplayUnit, GetsEachTextWithItsPlaceSizeAndColour) {
  Display("[cls][tit]MENU[sl1] HEAD[tl1]&grABC[tc1]&am`D][tl2]&ye" + PlainText("^@;|[123456") +
          "[tl3]&bl|smLOW[tr3]&maBIG[tl4]&grBIG[tr4]&re|smLOW");
  Read();
  EXPECT_THAT(shown, ElementsAre("11,1 32 FFFFFF MENU", "2,2 20 FFFFFF HEAD", "1,3 32 00FF00 ABC", "8,3 32 FF9933 [D]",
                                 "1,5 32 FFFF00 ^@;|[123456", "1,7 20 00FFFF LOW", "21,7 32 FF00FF BIG",
                                 "1,9 32 00FF00 BIG", "21,9 20 FF0000 LOW"));
  const std::string trace = ReadFile("sfs.txt");
  // The trace has the colour's bytes in the other order: FF9933 above is 3399FF here.
  EXPECT_THAT(trace, HasSubstr("SetFontColor 3399FF\r\nSetTextPositionX 8\r\nSetTextPositionY 3\r\nWriteTextA[D]\r\n"));
  const std::string block = trace.substr(trace.rfind("[display start]"));
  EXPECT_THAT(block, testing::StartsWith("[display start]\r\n          MENU                \r\n"));
  EXPECT_EQ(std::ranges::count(block, '\n'), 27);
}

}  // namespace
