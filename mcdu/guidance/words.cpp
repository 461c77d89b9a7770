#include "mcdu/guidance/words.h"

#include <algorithm>
#include <array>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/side.h"
#include "mcdu/guidance/phases.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/state.h"

namespace {

constexpr std::array<int32_t, 6> kCommandWords{0x0520, 0x0522, 0x0524, 0x0526, 0x0528, 0x052A};
constexpr int32_t kPhaseByte = 0x5546;

double MagneticTrack() {
  return Norm360(guidance.GuidanceTrack + guidance.AcMagVar);
}

void SetMode() {
  constexpr int16_t kLateralPath = 1, kDescentPath = 2, kHolding = 4;
  guidance.CmdMode = 0;
  if (guidance.GuidanceTrack != 0) guidance.CmdMode |= kLateralPath;
  if (Descending()) guidance.CmdMode |= kDescentPath;
  if (guidance.HoldData.Active) guidance.CmdMode |= kHolding;
}

// Tenths of a degree from 1 to 3600; 0 = no track, which north must not read as.
int32_t TrackWord() {
  if (guidance.OnGround || guidance.GuidanceTrack == 0) return 0;
  const int32_t tenths = Whole(MagneticTrack() * 10);
  return tenths == 0 ? 3600 : tenths;
}

// The leg that the display product centres on.
int32_t PlanWord() {
  constexpr int16_t kMostLegs = 9998;  // the next number tells the other programs to end
  if (!pages.TvrkActive) {
    side.PlanViewStep = 0;
  } else if (side.PlanViewStep == 0) {
    side.PlanViewStep = 1;
  }
  return std::min(pages.TvrkActive ? side.PlanViewStep : SetData.ActiveLeg, kMostLegs);
}

void WriteWords(const std::array<int32_t, 7>& words) {
  GuidanceMemory& memory = guidance.Memory;
  const auto due = [&](size_t i) { return !memory.WordsWritten || words[i] != memory.Words[i]; };
  for (size_t i = 0; i < kCommandWords.size(); ++i) {
    if (due(i)) WriteOffsetI(kCommandWords[i], words[i]);
  }
  if (due(kCommandWords.size())) fsWriteB(kPhaseByte, static_cast<uint8_t>(guidance.FlightPhase));
  memory.Words = words;
  memory.WordsWritten = true;
}

void SteerSimulatorAutopilot() {
  constexpr double kPositionFailure = 2400030;
  const bool steered = guidance.LnavOn && !SetData.SimViaMcp && !guidance.OnGround && guidance.GuidanceTrack != 0;
  if (steered && panel.FailureCode != kPositionFailure) setAPHdg(MagneticTrack());
}

}  // namespace

void WriteGuidanceWords() {
  SetMode();
  const std::array<int32_t, 7> words{guidance.CmdSpeed, guidance.CmdAlt, guidance.CmdVS,      guidance.CmdMode,
                                     TrackWord(),       PlanWord(),      guidance.FlightPhase};
  if (!guidance.LinkActive) {
    guidance.Memory.WordsWritten = false;
    return;
  }
  WriteWords(words);
  SteerSimulatorAutopilot();
}
