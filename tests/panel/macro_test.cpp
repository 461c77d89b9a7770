// Keystroke macros and the commands that are typed into the scratchpad.
#include <gtest/gtest.h>

#include "mcdu/common/unit.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "tests/rig.h"

namespace {

using testing::EndsWith;

// Types commands into the scratchpad of a whole unit, lets time pass so that the unit acts on
// them, and then reads the recording and playing flags, macro.txt, the page and the scratchpad. A
// macro goes through that file in both directions, so a test can record one with keys or write its
// text by hand. Tests empty the scratchpad before most commands, because leftover text would
// become part of the command.
class Macros : public Unit {
 protected:
  // No key sends a command: the unit finds it in the scratchpad as time passes, so the short wait
  // belongs to it.
  void Command(const std::string& text) {
    Type(text);
    Pass(0.3);
  }
};

TEST_F(Macros, PlayWhatWasPressed) {
  const std::string before = ReadFile("macro.txt");
  Press("DATA");
  Command("/RECAB");
  EXPECT_FALSE(screen.MacroRecording);
  // The name AB is not complete until a closing character arrives, so recording begins here and
  // not at /RECAB.
  Command(".");
  EXPECT_TRUE(screen.MacroRecording);
  EXPECT_EQ(Scratchpad(), "");
  Press("INIT");
  Enter("AZA152", "L3");
  Press("CLR");
  Press("NEXT PAGE");
  Press("INIT");
  side.ScratchText.clear();
  Press("R6");
  Command("/END");
  EXPECT_FALSE(screen.MacroRecording);
  EXPECT_EQ(Scratchpad(), "");
  // Recording appends to what the file held. The page already open comes first, although its key
  // was pressed before recording began, and each line-select key is preceded by the scratchpad it
  // found, even an empty one.
  EXPECT_EQ(ReadFile("macro.txt"), before +
                                       "MACROSTART AB\r\nSYSTEM DATA\r\n"
                                       "SYSTEM INIT\r\nSCRATCH AZA152\r\nLSK3L\r\nKEYCLR\r\nKEYNEXT\r\n"
                                       "SCRATCH \r\nLSK6R\r\nMACROEND AB\r\n");

  // Blanked so that only the playback can bring AZA152 back.
  SetData.FlightNumber = "";
  Press("DATA");
  side.ScratchText.clear();
  Command("/RUNAB/");
  EXPECT_TRUE(screen.MacroRunning);
  Pass(10);
  EXPECT_FALSE(screen.MacroRunning);
  EXPECT_EQ(SetData.FlightNumber.Str(), "AZA152");
  EXPECT_EQ(Scratchpad(), "MACRO END");
}

TEST_F(Macros, WaitForTheirFile) {
  Press("DATA");
  platform::Delete("macro.txt");
  Command("/RUNAB.");
  EXPECT_EQ(Scratchpad(), "/RUNAB.");
  // The INIT lines outside the start and end marks must not be played, or the page would end as
  // INIT.
  WriteFile("macro.txt", "SYSTEM INIT\nMACROSTART AB\nSYS MESSAGE\nMACROEND AB\nSYSTEM INIT\n");
  Pass(2);
  EXPECT_EQ(side.CurrentPage, "MESSAGE");
  EXPECT_EQ(Scratchpad(), "MACRO END");

  Press("DATA");
  side.ScratchText.clear();
  Command("/RUN.");  // no name
  EXPECT_EQ(Scratchpad(), "/RUN.");
  side.ScratchText.clear();
  // A name that the file lacks ends like a finished macro and leaves the page alone.
  Command("/RUNOTHER.");
  Pass(1);
  EXPECT_EQ(Scratchpad(), "MACRO END");
  EXPECT_EQ(side.CurrentPage, "DATA");
}

TEST_F(Macros, AMacroWaitsForARouteThatLoads) {
  Press("DATA");
  WriteFile("macro.txt", "MACROSTART AB\nSYSTEM MESSAGE\nMACROEND AB\n");
  plan.RouteLoading = true;
  Command("/RUNAB.");
  Pass(10);
  EXPECT_EQ(side.CurrentPage, "DATA");
  plan.RouteLoading = false;
  Pass(1);
  EXPECT_EQ(side.CurrentPage, "MESSAGE");
}

TEST_F(Macros, CommandsForgetTheFlightOrSetOneUp) {
  Press("INIT");
  for (const char* command : {"/FLUSH", "/READY", "/RDY"}) {
    SetData.FlightNumber = "AZA152";
    Command(command);
    EXPECT_TRUE(SetData.FlightNumber.Blank()) << command;
    EXPECT_EQ(Scratchpad(), "") << command;
  }
  EXPECT_EQ(side.CurrentPage, "INIT");
  for (const bool splash : {false, true}) {
    session.SplashLoaded = splash;
    // Written straight into the scratchpad, without keys.
    side.ScratchText = "/INIT";
    Pass(5);
    EXPECT_EQ(side.CurrentPage, splash ? "PERF" : "TAKEOFF");
  }
  for (const int16_t speed : {CduData.V1Entry, CduData.VrEntry, CduData.V2Entry}) EXPECT_LT(speed, -100) << Screen();
  EXPECT_EQ(CduData.CostIndex, 43);
}

TEST_F(Macros, ACharacterReplacesTheCostIndexNotice) {
  Press("INIT");
  side.ScratchText = "USING COST INDEX 000";
  Pass(0.3);
  // The digit lands behind the notice, which the unit must then remove without losing the 4.
  side.ScratchText += "4";  // as cockpit units type
  Pass(0.3);
  EXPECT_EQ(Scratchpad(), "4");
}

}  // namespace
