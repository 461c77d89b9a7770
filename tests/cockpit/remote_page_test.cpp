// The test is the remote unit: it meets the program in the simulator's offsets only.
#include <algorithm>

#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/second_side.h"
#include "mcdu/labels/markup.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/cockpit/remote_reader.h"
#include "tests/rig.h"

namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

// kPageName has room for 8 characters and kScratch for 24. The byte at kRecord is the number of
// the page, and the compressed page starts at the byte behind it.
constexpr uint32_t kLoad = 0x5430, kCommand = 0x5432, kPageName = 0x5434, kScratch = 0x5446, kRecord = 0x5C00;
constexpr int kHello = 1, kData = 132, kInit = 131, kR1 = 118;

class RemoteUnit : public Unit {
 protected:
  void SetUp() override {
    Unit::SetUp();
    Command(kHello);
    // The log is searched because the 1 is soon overwritten: once the page has come, the tests
    // find 5 there.
    EXPECT_TRUE(std::ranges::any_of(server->log, [](const simulator::Request& request) {
      return request.offset == kLoad && request.bytes[0] == 1;
    }));
    Pass(3);
  }

  void Command(int command) {
    server->Put(kCommand, static_cast<uint16_t>(command));
    Pass(0.6);
  }
  // Blanks fill the field to its full length, so nothing of a longer, earlier text is left behind;
  // a text that is too long is cut.
  void PutText(uint32_t offset, std::string text, size_t length) {
    text.resize(length, ' ');
    for (const char character : text) server->Put(offset++, character);
  }
  std::string GetText(uint32_t offset, size_t length) const {
    std::string text;
    while (text.size() < length) text += server->Get<char>(offset++);
    return text;
  }
  int Load() const { return server->Get<uint16_t>(kLoad); }
  int Sequence() const { return server->Get<uint8_t>(kRecord); }

  std::string Page() const {
    std::string rest;
    const auto page = HuffDecode(GetText(kRecord + 1, 699), &rest);
    // The '\0' is added by itself, since a literal given to std::string would end before it.
    EXPECT_THAT(rest, StartsWith(std::string("[#]") + '\0'));
    return page.value_or("no page");
  }

  // Shows markup on the second side for as long as the poll takes to carry it out.
  void Push(const std::string& markup) {
    settings.RemotePageUpdate = 1000;
    ForSecondSide([&] { Display(markup); });
    Pass(0.3);
  }
  std::string Captured(ScreenGroup group, int line) {
    std::string text;
    ForSecondSide([&] { text = ShownText(group, line); });
    return text;
  }
};

TEST_F(RemoteUnit, WorksOnThePlanAndLeavesTheFirstSideAlone) {
  EXPECT_EQ(Load(), 5);
  EXPECT_THAT(Page(), HasSubstr("[sys]MENU[end][]"));
  Press("DATA");
  Type("250");
  // Taken with a page and a typed entry of the first side, so that a change to either by the
  // remote unit would show at the end.
  const std::string captain = Screen();

  Command(kInit);
  EXPECT_EQ(GetText(kPageName, 8), "INIT    ");
  PutText(kScratch, "EDDF/LOWW", 24);
  Command(kR1);
  EXPECT_EQ(SetData.DestIcao, "LOWW");
  EXPECT_EQ(GetText(kScratch, 24), std::string(24, ' '));
  Command(kData), Command(kInit);  // from INIT itself the key leads on to PRESETS
  EXPECT_THAT(Page(), HasSubstr("EDDF/LOWW"));
  EXPECT_EQ(Screen(), captain);
}

TEST_F(RemoteUnit, ChoosesItsPageByName) {
  PutText(kPageName, "INIT", 8);
  PutText(kScratch, "EDDF/LOWW", 24);
  Command(kR1);
  EXPECT_EQ(SetData.DestIcao, "LOWW");
}

TEST_F(RemoteUnit, KeepsWhatIsTypedWhenANewPageComes) {
  Type("250");
  PutText(kScratch, "EDD", 24);
  Pass(0.5);
  Push("[cls][tit]NEW");
  // The blank belongs to the check: "EDD250" would mean that the entry of the first side had got
  // in.
  EXPECT_THAT(GetText(kScratch, 24), StartsWith("EDD "));
}

TEST_F(RemoteUnit, GetsAPageOnceAndAgainAfterEitherEndHasRestarted) {
  const int first = Sequence();
  Pass(5);
  // A page that has not changed is not sent again; a new hello brings it once more under the next
  // number.
  EXPECT_EQ(Sequence(), first);
  Command(kHello);
  Pass(4);
  EXPECT_EQ(Sequence(), first + 1);
  server->Stop();
  Pass(1);
  server->Restart();
  standIn = std::make_unique<simulator::Aircraft>(*server, start);
  Pass(6);
  EXPECT_EQ(Load(), 5);
  EXPECT_THAT(Page(), HasSubstr("[sys]MENU"));

  // Numbers run from 1 to 30 and then start again. From 2, say, 29 pages are pushed: the 28th gets
  // 30 and the last one 1.
  for (int page = Sequence(); page < 31; ++page) Push("[cls][tit]PAGE " + std::to_string(page));
  EXPECT_EQ(Sequence(), 1);
}

TEST_F(RemoteUnit, CanAskForTime) {
  WriteFile("cont.bin", "x");
  settings.DataDir = "Z:" + folder.Path().native() + "\\";
  Command(kData);
  Pass(3);
  EXPECT_THAT(Page(), HasSubstr("[sys]MENU"));
  // With cont.bin in the data folder the old page stays in the offsets until the unit writes 0
  // here; then DATA follows.
  server->Put<uint16_t>(kLoad, 0);
  Pass(3);
  EXPECT_THAT(Page(), HasSubstr("[sys]DATA"));
}

TEST_F(RemoteUnit, GetsShortenedPagesWhoseLinesItsKeysRead) {
  settings.CaseGrey = true;
  settings.FontBold = false;
  Push("[cls][tl1]*|sm10000[tl4]&whA        B[tl8]X[si1] [si2] [si3] [si4] [si5] [si6][tr2]" + PlainText("[y,&$]"));
  // The eight blanks between A and B have become "$$", and the six [si] fields "@@".
  EXPECT_EQ(Page(), "[cls][tl1]*|sm10000[tl4]~A$$B[tl8]X@@[tr2]`Y.  ][]GCNN1");
  EXPECT_EQ(Captured(&ScreenFields::tl, 1), "*10000");
  EXPECT_EQ(Captured(&ScreenFields::tr, 2), "[y,&$]");
  Push("[tl1]ONE");
  EXPECT_EQ(Captured(&ScreenFields::tl, 4), "A        B");
  Push("[cls][tl1]TWO");
  EXPECT_EQ(Captured(&ScreenFields::tl, 4), "");

  // Forty characters, about equally frequent, need over five bits apiece: 1500 of them make about
  // 1,000 bytes, more than the 699 that Page reads.
  std::string lengthy = "[cls][tl1]";
  for (int i = 0; i < 1500; ++i) lengthy += static_cast<char>('0' + i % 40);
  Push(lengthy);
  Push(lengthy + "!");
  EXPECT_THAT(Page(), StartsWith("[cls][tl1]TWO"));
  EXPECT_EQ(Captured(&ScreenFields::tl, 1), "TWO");
  const std::string trace = ReadFile("unit_test.log");
  EXPECT_THAT(trace.substr(trace.find("too long")), EndsWith("too long: MENU\r\n"));
  // Two pages were too long, but the trace tells it once.
  EXPECT_EQ(trace.find("too long"), trace.rfind("too long"));
}

}  // namespace
