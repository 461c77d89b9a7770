// The numbered messages: in the scratchpad and on the MESSAGES page.
#include <gtest/gtest.h>

#include "mcdu/common/unit.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "tests/rig.h"

namespace {

// Posts numbered messages as the rest of the program would and checks where they surface. A
// message goes into a shared queue and, if the line and the settings allow it, into the
// scratchpad; the MESSAGES page lists the queue. Messages about a condition stay queued until
// RemoveMsg, while answers to entries come again for each entry.
class Messages : public Unit {
 protected:
  void SetUp() override {
    Unit::SetUp();
    settings.NoMessages = false;
    Press("DATA");
    side.ScratchText.clear();
  }

  void Post(int number) {  // on an empty line, as it is when the poster tries again
    side.ScratchText.clear();
    AddMsg(number, 1);
  }

  // The scratchpad is emptied first so that R2 is pressed without an entry.
  void OpenList() {
    side.ScratchText.clear();
    ShowPage("INDEX");
    Press("R2");
  }

  static std::string PageNumber() { return std::string(TrimEnd(labels.MainFields->page->Text())); }
};

TEST_F(Messages, AreShownOnceUntilTheirConditionEnds) {
  AddMsg(5, 1);
  EXPECT_EQ(Scratchpad(), "*USING RESERVE FUEL*");
  Press("7");
  EXPECT_EQ(Scratchpad(), "7");
  AddMsg(6, 1);  // dropped: the pilot is typing
  Post(5);       // still there
  EXPECT_EQ(Scratchpad(), "");
  // Message 5 was posted twice but is queued once, and 6 left nothing behind.
  EXPECT_EQ(screen.MsgQueue.Last(), 1);

  RemoveMsg(5);
  EXPECT_TRUE(screen.MsgQueue.Empty());
  Post(5);
  EXPECT_EQ(Scratchpad(), "*USING RESERVE FUEL*");
  RemoveMsg(5);
  EXPECT_EQ(Scratchpad(), "");

  Post(22);
  Post(2);  // not the same as the 2 in 22
  EXPECT_EQ(Scratchpad(), "*ROUTE NOT FOUND*");
  // A number without a text still shows something.
  Post(11);
  EXPECT_EQ(Scratchpad(), "*NO MESSAGE DEFINED*");
}

TEST_F(Messages, AnswersToEntriesAreWrittenEvenWhenMessagesAreOff) {
  settings.NoMessages = true;
  Post(8);
  EXPECT_EQ(Scratchpad(), "");
  // The same answer must replace the second wrong entry too, unlike message 5, which is not
  // repeated while it stands.
  for (int i = 0; i < 2; ++i) {
    side.ScratchText = "XYZZY";
    AddMsg(1, 1);
    EXPECT_EQ(Scratchpad(), "*NOT IN DATA BASE*");
  }
  Post(2);
  EXPECT_EQ(Scratchpad(), "*ROUTE NOT FOUND*");

  OpenList();
  // Message 8 was kept from the scratchpad but queued all the same, so it heads the list.
  EXPECT_EQ(Left(1) + Right(1), "CHECK TRIMCLR >");
  EXPECT_EQ(Left(2) + Right(2), "NOT IN DATA BASE");  // nothing to clear
  EXPECT_EQ(Left(3) + Right(3), "NOT IN DATA BASE");
}

TEST_F(Messages, AreListedFiveToAPageAndClearedByTheKeyBesideThem) {
  // Seven messages make two pages: 3 to 7 on the first, 8 and 10 on the second.
  for (const int number : {3, 4, 5, 6, 7, 8, 10}) Post(number);
  OpenList();
  EXPECT_EQ(Title(), "MESSAGES");
  EXPECT_EQ(PageNumber(), "1");
  EXPECT_EQ(Left(1), "NO ACTIVE ROUTE");
  EXPECT_EQ(Left(5), "WPT ABOVE CRZ ALT");
  EXPECT_EQ(Left(6), "< INDEX");

  Press("NEXT PAGE");
  EXPECT_EQ(PageNumber(), "2");
  EXPECT_EQ(Left(1) + Right(1), "CHECK TRIMCLR >");
  EXPECT_EQ(Left(2), "DRAG REQUIRED");
  EXPECT_EQ(Left(3) + Right(3), "");
  Press("R1");
  // Clearing takes away the CLR prompt, but the text stays as long as the condition does.
  EXPECT_EQ(Left(1) + Right(1), "CHECK TRIM");
  EXPECT_EQ(Right(2), "CLR >");
  Press("R4");  // no message there
  EXPECT_EQ(Right(2), "CLR >");

  Press("NEXT PAGE");
  EXPECT_EQ(PageNumber(), "2") << "the last page";
  // Messages 4, 6 and 10 remain and fit on one page, so the list falls back from page 2 to page 1.
  for (const int number : {3, 5, 7, 8}) RemoveMsg(number);
  EXPECT_EQ(PageNumber(), "1");
  EXPECT_EQ(Left(1), "POSITION UNCERTAINTY");
  EXPECT_EQ(Left(3), "DRAG REQUIRED");
  EXPECT_EQ(Left(4), "");
  Press("L3");
  EXPECT_EQ(Scratchpad(), "") << "does nothing, in silence";
  Press("L6");
  EXPECT_EQ(side.CurrentPage, "INDEX");
}

}  // namespace
