/*
 * Gathers what the guidance has worked out into seven words and sends those that differ from the
 * last ones sent. SetMode must run before the words are gathered, because it fills flight.CmdMode.
 * guidance.Memory holds the last words and whether they still count, which a lost link revokes.
 * Apart from that, the heading can go straight to the simulator's own autopilot.
 */
#include "mcdu/guidance/words.h"

#include <algorithm>
#include <array>

#include "mcdu/common/geometry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/vertical/phases.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// In the order of the first six entries in WriteGuidanceWords; a change here needs the same change
// there.
constexpr std::array<int32_t, 6> kCommandWords{offset::kCommandSpeed,     offset::kCommandAltitude,
                                               offset::kCommandVertSpeed, offset::kCommandMode,
                                               offset::kCommandTrack,     offset::kPlanLeg};

// That keeps the aircraft on its track in the wind.
double MagneticHeading() {
  return Norm360(HeadingFor(flight.GuidanceTrack) + aircraft.AcMagVar);
}

void SetMode() {
  constexpr int16_t kLateralPath = 1, kDescentPath = 2, kHolding = 4;
  // The parts add up: a descent along a track gives 1 + 2 = 3, and a hold in it 7.
  flight.CmdMode = 0;
  if (flight.GuidanceTrack != 0) flight.CmdMode |= kLateralPath;
  if (Descending()) flight.CmdMode |= kDescentPath;
  if (flight.HoldData.Active) flight.CmdMode |= kHolding;
}

// Tenths of a degree from 1 to 3600; 0 = none, which north must not read as.
int32_t HeadingWord() {
  // Track 358 with a variation of 2 comes to 0 and goes out as 3600.
  if (aircraft.OnGround || flight.GuidanceTrack == 0) return 0;
  const int32_t tenths = Whole(MagneticHeading() * 10);
  return tenths == 0 ? 3600 : tenths;
}

// The leg that the display product centres on.
int32_t PlanWord() {
  constexpr int16_t kMostLegs = 9998;  // the next number tells the other programs to end
  // Leaving the plan view resets its step, so that it opens at the first leg again.
  if (!screen.TvrkActive) {
    side.PlanViewStep = 0;
  } else if (side.PlanViewStep == 0) {
    side.PlanViewStep = 1;
  }
  return std::min(screen.TvrkActive ? side.PlanViewStep : SetData.ActiveLeg, kMostLegs);
}

void WriteWords(const std::array<int32_t, 7>& words) {
  GuidanceMemory& memory = guidance.Memory;
  const auto due = [&](size_t i) { return !memory.WordsWritten || words[i] != memory.Words[i]; };
  for (size_t i = 0; i < kCommandWords.size(); ++i) {
    if (due(i)) WriteOffsetI(kCommandWords[i], words[i]);
  }
  // The seventh word has no place in kCommandWords, as the phase goes out as a single byte.
  if (due(kCommandWords.size())) fsWriteB(offset::kFlightPhase, static_cast<uint8_t>(flight.FlightPhase));
  // Only after the writes, since due compares with the old words.
  memory.Words = words;
  memory.WordsWritten = true;
}

void SteerSimulatorAutopilot() {
  const bool steered = flight.LnavOn && !SetData.SimViaMcp && !aircraft.OnGround && flight.GuidanceTrack != 0;
  // Set on every call, not just on a change. After a position failure the heading stays as it was.
  if (steered && aircraft.FailureCode != kPositionFailure) setAPHdg(MagneticHeading());
}

}  // namespace

void WriteGuidanceWords() {
  SetMode();
  const std::array<int32_t, 7> words{flight.CmdSpeed, flight.CmdAlt, flight.CmdVS,      flight.CmdMode,
                                     HeadingWord(),   PlanWord(),    flight.FlightPhase};
  // The words are worked out even without a link, which keeps the mode and the plan view step up
  // to date.
  if (!aircraft.LinkActive) {
    guidance.Memory.WordsWritten = false;
    return;
  }
  WriteWords(words);
  SteerSimulatorAutopilot();
}
