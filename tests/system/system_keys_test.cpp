// What the system pages send to the simulator and show of it.
#include "mcdu/pages/state.h"
#include "mcdu/state/flight.h"
#include "tests/system/system_pages.h"

namespace {

using testing::HasSubstr;
using testing::Not;

// The rows run one after another in a single fixture, so their order counts: EXTERN L2, L1, L2
// turns bits of 0x562D on and off and gives 2, 3, 1, and TCAS R5 steps through 613, 614, 611. A
// row checks both what reaches the offset and what is left in the scratchpad.
TEST_F(SystemPages, CommandWordsHaveTheirOffsetAndWidth) {
  // A row without an answer expects an empty scratchpad. The entries 25O and 1O end in the letter
  // O, so they are refused as numbers. FUEL 50 becomes 4194304, half of 8388608, and SETTING 29.92
  // becomes 16208, which is 1013 times 16.
  struct Case {
    const char *page, *entry, *key;
    uint32_t offset;
    const char *sent, *answer = "";
  };
  flight.IrsAligned = true;  // or its message takes the scratchpad
  for (const Case& c : std::initializer_list<Case>{
           {"EFISL", "", "R3", 0x04F4, "1012/2 "},
           {"EFISL", "", "R5", 0x04F4, "1060/2 "},
           {"EFISL", "", "L1", 0x04F4, "", "NOT ALLOWED"},
           {"ND", "", "L1", 0x04F4, "1005/2 "},
           {"ND", "", "R2", 0x04F4, "1049/2 "},
           {"WXR", "", "L2", 0x04F4, "1071/2 "},
           {"WXR", "", "L3", 0x04F4, "", "NOT ALLOWED"},
           {"TERRAIN", "", "R4", 0x04F4, "1096/2 "},
           {"TERRAIN", "", "R2", 0x04F4, "", "NOT ALLOWED"},
           {"TCAS", "", "R2", 0x04F4, "642/2 "},
           {"TCAS", "", "R5", 0x04F4, "613/2 "},
           {"TCAS", "", "R5", 0x04F4, "614/2 "},
           {"TCAS", "", "R5", 0x04F4, "611/2 "},
           {"DATA3", "", "R6", 0x04F4, "411/2 "},
           {"EICAS", "", "L2", 0x5424, "8/2 "},
           {"EICAS", "", "L3", 0x5424, ""},
           {"AUTOBR", "", "L1", 0x2F80, "0/2 "},
           {"AUTOBR", "", "R4", 0x2F80, ""},
           {"AP", "", "R1", 0x04F2, "15000/2 "},
           {"AP", "250", "R3", 0x04F2, "17250/2 "},
           {"AP", "0", "R2", 0x04F2, ""},
           {"AP", "25O", "R2", 0x04F2, "", "NOT ALLOWED"},
           {"AP", "30000", "R4", 0x04F2, "", "NOT ALLOWED"},
           {"FLAPS", "15", "R6", 0x0BDC, "6144/4 "},
           {"FLAPS", "8000", "R6", 0x0BDC, "8000/4 "},
           {"FLAPS", "1O", "R6", 0x0BDC, "", "NOT ALLOWED"},
           {"FLAPS", "-5", "R6", 0x0BDC, "", "NOT ALLOWED"},
           {"FLAPS", "1E30", "R6", 0x0BDC, "", "NOT ALLOWED"},
           {"SETTING", "29.92", "L3", 0x553E, "16208/2 "},
           {"SETTING", "1013", "L3", 0x553E, "", "NOT ALLOWED"},
           {"SETTING", "", "R1", 0x04F2, "163/2 63/2 "},
           {"SETTING", "", "R1", 0x04F2, "162/2 62/2 "},
           {"SIMSET", "", "R2", 0x3541, "255/1 "},
           {"SIMSET", "", "R2", 0x3541, "0/1 "},
           {"SIMSET", "", "R3", 0x05DC, "1/2 "},
           {"SIMSET", "", "R3", 0x05DC, "0/2 "},
           {"SIMSET", "", "R4", 0x0BD0, "4800/2 "},
           {"EXTERN", "", "L2", 0x562D, "2/1 "},
           {"EXTERN", "", "L1", 0x562D, "3/1 "},
           {"EXTERN", "", "L2", 0x562D, "1/1 "},
           {"INSTR", "", "R3", 0x5584, "20709/2 "},
           {"PUSHB", "", "L1", 0x31F4, "2/4 "},
           {"PUSHB", "", "R1", 0x31F4, "1/4 "},
           {"PUSHB", "", "R4", 0x0BC8, "0/4 "},
           {"FUEL", "50", "L2", 0x0B74, "4194304/4 "},
           {"FUEL", "101", "L1", 0x0B7C, ""},
           {"FUEL", "-1", "L1", 0x0B7C, ""},
           {"FUEL", "", "L1", 0x0B7C, ""},
           {"FUEL", "", "R1", 0x0B7C, ""},
           {"FUEL", "NOT ALLOWED", "R1", 0x0B7C, ""},
           {"FUEL", "X", "L1", 0x0B7C, "", "NOT ALLOWED"},
           {"FUEL", "-1", "R1", 0x0B7C, "", "NOT ALLOWED"},
           {"FUEL", "CLR", "L3", 0x0B94, "0/4 "},
           {"SIMSPE", "", "L4", 0x0C1A, "2048/2 "},
       }) {
    SCOPED_TRACE(std::string(c.page) + " " + c.entry + " " + c.key);
    ShowPage(c.page);
    Pass(0.5);
    // The count of presses can enter the thousands of the command word. Starting from 0, one press
    // gives 1, as in 1012 and 1060; without the reset the number would depend on the rows before.
    pages.LskPressCount = 0;
    // Set directly instead of typed, which also wipes a refusal left by the row before.
    side.ScratchText = c.entry;
    // Writes to other offsets are not counted, so an empty text means only that this offset was
    // left alone.
    EXPECT_EQ(Sent(c.key, c.offset), c.sent);
    EXPECT_EQ(Scratchpad(), c.answer);
  }
}

// With the brake on, L1 still selects the direction but the aircraft stays where it is. R4
// releases the brake, and a second L1 then turns it.
TEST_F(SystemPages, TheParkingBrakeStopsAPushbackAtAnyKey) {
  ShowPage("PUSHB");
  server->Put<uint16_t>(0x0BC8, 32767);
  const double latitude = standIn->Latitude();
  EXPECT_EQ(Sent("L1", 0x31F4), "3/4 2/4 ");
  Pass(3);
  EXPECT_EQ(Right(4) + Right(6), "PRK BRK ONPB FACE LEFT");
  EXPECT_EQ(standIn->Latitude(), latitude);
  Keys({"R4", "L1"}), Pass(5);
  EXPECT_EQ(Right(4), "");
  EXPECT_LT(standIn->Heading(), start.heading - 10);
}

TEST_F(SystemPages, FlightFreezeHoldsTheAircraft) {
  // The aircraft has to be moving first, or an unchanged longitude would prove nothing.
  server->Put<int16_t>(0x088C, 16383);
  Pass(5);
  ShowPage("SIMSET");
  Press("R2"), Pass(1);
  // Taken a second after the key, when the freeze has reached the simulator.
  const double longitude = standIn->Longitude();
  Pass(2);
  EXPECT_EQ(standIn->Longitude(), longitude);
  Press("R2"), Pass(1);
  EXPECT_LT(standIn->Longitude(), longitude);
}

TEST_F(SystemPages, AMacroStepsTheDimmers) {
  ShowPage("SIMSET");
  server->Put<uint8_t>(0x55F0, 90);
  bl_Click(111);
  // Both bytes of the word hold the new level: from 90 the first step gives 100, and the next one
  // wraps to 0.
  EXPECT_EQ(Word(0x55F4), 100 * 256 + 100);
  bl_Click(111);
  EXPECT_EQ(Word(0x55F4), 0);
}

// The value shows what each width cuts out: one byte is 1, two bytes are 0x8001, with a sign 32769
// - 65536 = -32767, and four bytes give the same number. The binary form puts the lowest bit
// first, so 1 is 10000000, and stays empty for four bytes.
TEST_F(SystemPages, IpcShowsAnOffsetInEveryWidth) {
  server->Put<uint32_t>(0xA424, 0xFFFF8001);
  ShowPage("IPC");
  Enter("A424", "L1");
  for (const auto& [key, shown] : {std::pair{"L2", " 1 0X1 0B10000000"},
                                   {"L3", "-32767 0X8001 0B1000000000000001"},
                                   {"L4", "-32767 0XFFFF8001 "}}) {
    Press(key), Pass(1);
    EXPECT_EQ(Right(2) + " " + Right(3) + " " + Right(4), shown);
  }
}

TEST_F(SystemPages, AutopilotGathersTheFactorsReported) {
  ShowPage("AP");
  // The thousands choose the field and the rest is the value: 1250 gives 250, 2999 gives 999,
  // 30017 gives 17, and 5000 leaves those three standing. The reports share one word, so each
  // needs time to be read before the next overwrites it.
  for (const int report : {1250, 2999, 30017, 5000}) {
    server->Put(0x050C, static_cast<int16_t>(report));
    Pass(3);
  }
  EXPECT_EQ(Right(1) + Right(2) + Right(3) + Right(4), "QX> 250 999 17");

  // With 0 in this word the page goes over to FS AUTOPILOT, where R1, which sends 15000 in the
  // first test, is refused.
  server->Put<uint16_t>(0x0500, 0);
  Pass(2);
  EXPECT_THAT(Title(), HasSubstr("FS AUTOPILOT"));
  Press("R1");
  EXPECT_EQ(Right(5) + Scratchpad(), "FS A/PNOT ALLOWED");
}

TEST_F(SystemPages, TheSecondUserPageLeadsToThePagesThatNoKeyReaches) {
  for (const auto& [key, title] : {std::pair{"L1", "PROTECTION"},
                                   {"L2", "SIM I/O"},
                                   {"L3", "EICAS"},
                                   {"R1", "FMCS BITE"},
                                   {"R2", "SIM"},
                                   {"R3", "VNAV"}}) {
    ShowPage("CMSPAGE1");
    Keys({"R1", key});
    EXPECT_THAT(Title(), HasSubstr(title));
  }
}

TEST_F(SystemPages, TheAutopilotTestHasAPromptOfItsOwn) {
  ShowPage("FMCS");
  Press("L2");
  // The fields are joined, so a text in a line that should be empty fails the comparison too.
  EXPECT_EQ(Title() + Left(1) + Left(2) + Left(6) + Right(3), "CDU TEST< AUTOPILOT TEST< FMCS") << Screen();
  Press("L6");
  EXPECT_THAT(Title(), HasSubstr("FMCS BITE"));
}

TEST_F(WithoutLink, NoPageShowsAValueAsIfItHadBeenRead) {
  // Gives the IPC page an offset and a width, so that it has something to ask for although no
  // simulator runs.
  pages.IpcOffset = 0x0C1A;
  pages.IpcSize = 2;
  for (const auto& [page, value] : {std::pair{"IPC", "0B"},
                                    {"PUSHB", "PB "},
                                    {"PUSHB", "STOP"},
                                    {"EXTERN", "OFF"},
                                    {"FUEL", "0"},
                                    {"FLAPS", "0(0)"},
                                    {"AP", "0"},
                                    {"AP", "FS A/P"}}) {
    ShowPage(page);
    // The whole screen is searched: on FUEL and AP no digit 0 may stand anywhere.
    EXPECT_THAT(Screen(), Not(HasSubstr(value)));
  }
}

}  // namespace
