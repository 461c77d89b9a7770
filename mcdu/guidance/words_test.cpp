/*
 * Checks the words as they arrive at the server, with a track of 90 and a variation of 2 unless a
 * test changes them. SimViaMcp is on from the start, so the simulator's own autopilot is left
 * alone until the last test turns it off. The tests set the guidance state by hand and call
 * WriteGuidanceWords directly.
 */
#include "mcdu/guidance/words.h"

#include "mcdu/guidance/cycle/cycle_fixture.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

struct WordsTest : CycleTest {
  WordsTest() {
    Connect();
    aircraft.LinkActive = true;
    flight.GuidanceTrack = 90;
    aircraft.AcMagVar = 2;
    SetData.SimViaMcp = true;
  }
};

TEST_F(WordsTest, TellTheFamilysAutopilotWhereToFly) {
  flight.CmdSpeed = 290;
  flight.CmdAlt = 3300;
  flight.CmdVS = -1800;
  flight.FlightPhase = 3;
  SetData.ActiveLeg = 7;
  WriteGuidanceWords();
  EXPECT_EQ(Sent(0x0520), 290);
  EXPECT_EQ(Sent(0x0522), 3300);
  EXPECT_EQ(Sent<int16_t>(0x0524), -1800);
  EXPECT_EQ(Sent(0x0526), 3);
  // Without wind the heading is the track: (90 + 2) * 10.
  EXPECT_EQ(Sent(0x0528), 920);
  EXPECT_EQ(Sent(0x052A), 7);
  EXPECT_EQ(Sent<uint8_t>(0x5546), 3);

  flight.GuidanceTrack = 358;  // north is no absence of a track
  screen.TvrkActive = true;
  WriteGuidanceWords();
  EXPECT_EQ(Sent(0x0528), 3600);
  EXPECT_EQ(Sent(0x052A), 1);
  // The track is still set, but on the ground no heading goes out.
  aircraft.OnGround = true;
  WriteGuidanceWords();
  EXPECT_EQ(Sent(0x0528), 0);
}

TEST_F(WordsTest, TheHeadingAllowsForTheWind) {
  struct Case {
    double from, speed;
    int heading;  // tenths of a degree magnetic, for a track of 90
  };
  aircraft.AcTAS = 240;
  // From the north, 60 / 240 turns the nose 14.5 degrees to the left: 90 - 14.5 + 2 = 77.5. From
  // the south it turns to the right, and from 45 only the part of the wind across the track
  // counts.
  for (const Case& c : {Case{0, 60, 775},  // a quarter of the airspeed across
                        {180, 60, 1065},
                        {45, 60, 818},
                        {270, 60, 920},
                        {0, 239, 620},      // nobody flies in that, so that it turns the nose by 30 degrees at most
                        {0, 5000, 920}}) {  // no wind at all
    guidance.WindFrom = c.from;
    guidance.WindSpeed = c.speed;
    WriteGuidanceWords();
    EXPECT_EQ(Sent(0x0528), c.heading) << c.from << " " << c.speed;
  }
}

TEST_F(WordsTest, GoOutWhenTheyChangeAndWhenTheLinkReturns) {
  WriteGuidanceWords();
  fsRequest();
  // Put over the 920 that was sent. The guidance still remembers 920 and sees no change, so the 1
  // stays until the link has been lost and found.
  server->Put<uint16_t>(0x0528, 1);
  WriteGuidanceWords();
  EXPECT_EQ(Sent(0x0528), 1);
  aircraft.LinkActive = false;
  WriteGuidanceWords();
  aircraft.LinkActive = true;
  WriteGuidanceWords();
  EXPECT_EQ(Sent(0x0528), 920);
}

TEST_F(WordsTest, SteerTheSimulatorsOwnAutopilotWhileLnavIsOn) {
  const auto heading = [&] {
    // Cleared before each call, so that a heading found afterwards was written by this one.
    server->Put<uint32_t>(0x07CC, 0);
    WriteGuidanceWords();
    double unused = 0;
    fsReadData(unused, unused, unused, unused, unused, unused, unused, unused, unused, unused, unused, unused, unused);
    return server->Get<uint32_t>(0x07CC);
  };
  SetData.SimViaMcp = false;
  EXPECT_EQ(heading(), 0);
  flight.LnavOn = true;
  EXPECT_EQ(heading(), 16743);
  aircraft.FailureCode = 2400030;
  EXPECT_EQ(heading(), 0);
  // Cleared so that in the last case SimViaMcp alone holds the heading back.
  aircraft.FailureCode = 0;
  SetData.SimViaMcp = true;
  EXPECT_EQ(heading(), 0);
}

}  // namespace
