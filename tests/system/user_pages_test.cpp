// Pages that the user describes, and what line-select keys do where no page acts on them.
#include <gtest/gtest.h>

#include "mcdu/common/unit.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "tests/rig.h"

namespace {

class UserPages : public Unit {
  void Prepare() override {
    // The file holds a key with a blank before its equals sign, a line-select key 9, a second page
    // called TEST and a last page without endpage.
    WriteFile("cms/MCDUPage.txt",
              "page=TEST\ntlc=my page\n1lb=first,green\n 1ld=H\u00F6he \u0141\n2rd=next page>,cyan\n3ld =not a "
              "key\nlsk1=menu\n"
              "lsk2r=data\nlsk9r=nowhere\nendpage\n"
              "page = TEST\ntlc=blanks\nendpage\n"
              "page=open\ntlc=without an end\n1ld=last line,red\n");
  }
};

TEST_F(UserPages, AreBuiltFromTheirFileAndLeadOn) {
  ShowPage("TEST");
  EXPECT_EQ(screen.PageText, "[clr][tit]MY PAGE[sl1]&grFIRST[tl1]&grH\xD6HE ?[tr2]&blNEXT PAGE>[sys]TEST");
  EXPECT_EQ(Right(2), "NEXT PAGE>");
  Press("R2");
  EXPECT_EQ(side.CurrentPage, "DATA");

  ShowPage("test");  // in any case
  Press("L2");       // leads nowhere
  EXPECT_EQ(side.CurrentPage, "test");
  EXPECT_EQ(Title(), "MY PAGE");
  Press("L1");
  EXPECT_EQ(side.CurrentPage, "MENU");

  ShowPage("OPEN");
  // The end of the file closes the page too, and red leaves no colour mark.
  EXPECT_EQ(screen.PageText, "[clr][tit]WITHOUT AN END[tl1]LAST LINE[sys]OPEN");
}

TEST_F(UserPages, ANameThatNoPageHasKeepsTheContent) {
  ShowPage("TEST");
  // TEST comes first so that its keys are loaded; its R2 would lead to DATA.
  ShowPage("DATA");
  ShowPage("NOPAGE");
  EXPECT_EQ(Title(), "DATA INDEX");
  EXPECT_EQ(side.CurrentPage, "NOPAGE");
  const size_t length = screen.PageText.size();
  Pass(10);  // shown again and again
  // A repeated display must not append to the text that was kept.
  EXPECT_EQ(screen.PageText.size(), length);
  Press("R2");
  EXPECT_EQ(side.CurrentPage, "NOPAGE") << "the keys of the user's page are gone";
}

TEST_F(UserPages, AKeyThatAPageDoesNotActOnIsRefusedOrIgnored) {
  struct Case {
    const char* page;
    int key;
    const char* scratchpad;
  };
  for (const Case& c : std::initializer_list<Case>{{"INDEX", 13, "NOT ALLOWED"},
                                                   {"CMD", 1, "NOT ALLOWED"},
                                                   {"OFFSET", 7, ""},
                                                   {"MENU", 0, ""},
                                                   {"KEYS", 1, ""},
                                                   {"CLEAR", 13, ""}}) {
    ShowPage(c.page);
    // The old message goes in every case, whether the key is refused or ignored.
    side.ScratchText = "AN OLD MESSAGE";
    bl_Click(c.key);
    EXPECT_EQ(Scratchpad(), c.scratchpad) << c.page;
    EXPECT_EQ(side.CurrentPage, c.page);
  }
  ShowPage("INDEX");
  EXPECT_EQ(Scratchpad(), "") << "a refusal goes with its page";
}

TEST_F(UserPages, EveryPressIsSeenByTheReaderOfTheCommandWord) {
  pages.EfisCommandBase = 100;
  pages.LskPressCount = 8;
  // The count replaces the thousands and leaves the 100 below alone: 8 becomes 9 and gives 9100,
  // the next press brings the digit back to 0, and the one after gives 1100.
  for (const int expected : {9100, 100, 1100}) {
    bl_Click(1);
    EXPECT_EQ(pages.EfisCommandBase, expected);
  }
}

TEST_F(UserPages, ARequestDuringABuildIsDropped) {
  Press("DATA");
  pages.PageBusy = true;
  ShowPage("INIT");
  // The request for INIT was not queued, so the end of the build does not bring it up.
  pages.PageBusy = false;
  EXPECT_EQ(side.CurrentPage, "DATA");
  ShowPage("RSTCOLR");
  // RSTCOLR does its work as a page, and PrevPage still leads back to DATA.
  ShowPage(pages.PrevPage);
  EXPECT_EQ(side.CurrentPage, "DATA");
  EXPECT_EQ(Title(), "DATA INDEX");
}

}  // namespace
