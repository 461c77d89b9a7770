/*
 * Prints link, ground, phase, speed and altitude over forty passes once the simulator has started,
 * for reading by eye.
 */
#include "mcdu/guidance/cycle_fixture.h"
namespace {
struct TmpG : CycleTest { DataCycle cycle; };
TEST_F(TmpG, Parked) {
  StartSimulator();
  for (int i = 0; i < 40; ++i) { Pass(0.1); printf("%d link %d ground %d phase %d gs %f alt %f\n", i, guidance.LinkActive, guidance.OnGround, guidance.FlightPhase, guidance.AcGroundSpeed, guidance.AcAlt); }
}
}
