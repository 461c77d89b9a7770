/*
 * Reads the state of the aircraft from the simulator once per Exchange and keeps the connection
 * open. Poll comes first and decides whether the link is active; without it the other reads are
 * skipped and Reopen tries to connect again. The values go into guidance, and the words that the
 * rest of the cycle acts on into words. Both keep their last contents where a read is skipped.
 */
#include "mcdu/guidance/simulator_link.h"

#include <tuple>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/version.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/times.h"
#include "mcdu/panel/state.h"

namespace {

constexpr double kOpeningInterval = 2;  // s
constexpr double kRemoteUnitBlock = 4;  // read mask: keeps the words of a remote unit fresh
constexpr int32_t kVersionOffset = 0x3308, kBuildOffset = 0x5404;

bool HasBit(double word, int bit) {
  return (Whole(word) & bit) != 0;
}

// A version of 0 is kept as -1, since 0 means not read yet and would be asked for in every cycle.
// A failed read leaves 0, so the next cycle tries again.
void ReadSimulatorVersion() {
  int16_t version = 0;
  if (fsReadI(kVersionOffset, version) == 0) guidance.SimVersion = version == 0 ? -1 : version;
}

// The message follows the failure code of this poll and goes away as soon as the code is another
// one.
void WatchPosition() {
  constexpr double kPositionFailure = 2400030;
  constexpr int kPositionUncertainty = 4;
  PollFailures();
  if (panel.FailureCode == kPositionFailure) {
    AddMsg(kPositionUncertainty, 1);
  } else {
    RemoveMsg(kPositionUncertainty);
  }
}

}  // namespace

void SimulatorLink::Exchange() {
  // Poll overwrites the flag, so it is kept here to tell a new link from a standing one. The build
  // number is written once for each new link.
  const bool wasActive = guidance.LinkActive;
  Poll();
  if (!guidance.LinkActive) return Reopen();
  if (!wasActive) WriteOffsetI(kBuildOffset, kBuildNumber);
  ReadAircraft();
  ReadEngines();
  ReadRadios();
  ReadPanel();
  ReadFamilyWords();
  if (guidance.SimVersion == 0) ReadSimulatorVersion();
  WatchPosition();
}

void SimulatorLink::Poll() {
  GuidanceState& g = guidance;
  fsProgSet(kRemoteUnitBlock, g.SimModeBits, g.AcGroundSpeed);
  const int32_t result = fsReadData(g.AcLat, g.AcLon, g.AcAlt, g.AcMagHdg, g.AcPitch, g.AcBank, g.AcIAS, g.AcTAS,
                                    g.AcVS, g.AcRadarAlt, g.AcMach, g.AcThrottle, g.AcMagVar);
  // Only a heading that has just been read is brought into range.
  if (result == 0) g.AcMagHdg = Norm360(g.AcMagHdg);
  // A position of exactly 0, 0 counts as no link even when the read succeeds; one coordinate may
  // be 0.
  g.LinkActive = result == 0 && (g.AcLat != 0 || g.AcLon != 0);
}

void SimulatorLink::Reopen() {
  // Exchange comes here in every cycle without a link, and the attempts are held at least 2 s
  // apart.
  if (!Older(lastOpening, kOpeningInterval)) return;
  lastOpening = Now();
  fsInitialize(0.0);
  fsInitialize(1.0);
}

void SimulatorLink::ReadAircraft() {
  constexpr int kSecondKind = 2;
  // The mask leaves 0 or 2, and the radio tuning picks the offset of the second radio by it.
  guidance.SimKind2 = static_cast<int16_t>(whichFS() & kSecondKind);
  // Each array is spread into separate arguments that the call fills in place, so the order of its
  // elements is that of the parameters.
  std::apply(fsWeights, guidance.WeightValues);
  std::apply(fsExtras, guidance.ExtrasValues);
  std::apply(fsControls, guidance.ControlsValues);
  std::apply(fsControlsIn, guidance.ControlsInValues);
  guidance.FlapsPosRaw = guidance.ControlsValues[0];
}

void SimulatorLink::ReadEngines() {
  // A reference, not a copy, so it shows what the next call reads.
  const auto& engines = guidance.EngineValues;
  std::apply(fsEngines, guidance.EngineValues);
  guidance.OutsideAirTemp = engines[12];
  double left = 0, right = 0, centre = 0, unused = 0;
  fsFuelEx(left, unused, right, unused, centre, unused);
  // The fuel is the sum of two values of the engine block and three that are read separately.
  Assign(guidance.FuelOnBoard, engines[4] + engines[8] + left + right + centre);
}

void SimulatorLink::ReadRadios() {
  GuidanceState& g = guidance;
  double unused = 0;
  int32_t unusedLong = 0;
  fsNavs(unused, g.Nav1FreqBcd, unusedLong, g.Nav1Course, unused, unused, unused, unused, unused, g.Nav2FreqBcd,
         unusedLong, g.Nav2Course, unused, unused, g.Adf1FreqBcd, unused, unused, unused);
}

void SimulatorLink::ReadPanel() {
  // The two masks of 64 belong to different words: the first to ApModeBits1, the second to the
  // panel word.
  constexpr int kOnGround = 64, kSpeedManaged = 0x2000, kLateralManaged = 64;
  GuidanceState& g = guidance;
  double unused = 0, panelWord = 0, key = 0, flownByFamily = 0;
  fsAutoPilotRead(g.ApMaster, g.ApModeBits1, g.ApHdg, g.ApAlt, g.ApVS, unused, g.ApIAS, g.ApMach);
  g.OnGround = HasBit(g.ApModeBits1, kOnGround);
  std::apply(fsMCPModes, g.McpModeValues);
  fsPanelRead(panelWord, unused, unused, unused, unused, unused, unused, key);
  g.SpdManaged = HasBit(panelWord, kSpeedManaged);
  g.PanelBit64 = HasBit(panelWord, kLateralManaged);
  // The key, like the command and check words, is only collected here; the caller acts on it after
  // the exchange.
  words.key = Whole(key);
  fsAPModesRead(flownByFamily, g.ApModeWord2, unused);
  words.familyAutopilot = flownByFamily != 0;
}

void SimulatorLink::ReadFamilyWords() {
  double unused = 0, standAlone = 0, command = 0;
  int32_t unusedLong = 0, greenDot = 0;
  fsCheck(words.check, guidance.EngineCode, unusedLong);
  // Only the fifth speed is kept; the others go into one variable that nobody reads.
  fsQXSpeeds(unusedLong, unusedLong, unusedLong, unusedLong, greenDot, unusedLong);
  Assign(guidance.GreenDotSpeed, greenDot);
  fsStandAlone(standAlone, command, guidance.Adf2FreqTenths, unused);
  guidance.StandAloneMode = standAlone != 0;
  words.command = Whole(command);
  qxInstData(guidance.InstStation, unused, unused);
}
