/*
 * Exchanges one round of data with the simulator and spreads it over the aircraft, radio and
 * guidance state. Polling comes first and decides whether the link is up; without it the round
 * ends with an attempt to open it again, and the values read by the later steps stay as they were.
 * A link that has just come up is greeted before anything else is read, because what is written
 * only on a change has to be written anew. Flags and keys for the rest of the cycle are taken out
 * of the words last.
 */
#include "mcdu/guidance/cycle/simulator_link.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/common/messages.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/times.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/version.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/radios.h"

namespace {

constexpr double kOpeningInterval = 2;  // s
constexpr double kRemoteUnitBlock = 4;  // read mask: keeps the words of a remote unit fresh

bool HasBit(double word, int bit) {
  return (Whole(word) & bit) != 0;
}

// A simulator that has just been found knows nothing of what is written only when it changes.
void Greet() {
  WriteOffsetI(offset::kBuild, kBuildNumber);
  guidance.LastRemoteText.clear();  // the page for a remote unit
  // Makes these values count as untold, so that they are written again even if they have not
  // changed since the last simulator.
  for (ToldValue* told : {&guidance.N1LimitWord, &guidance.Minimums, &guidance.DestElevation}) told->Doubt();
  radios.ArrIlsTuned = false;
  if (radios.Vor1Course != 0) WriteOffsetI(offset::kVor1Course, radios.Vor1Course);
}

// 0 means not yet read, and Exchange asks as long as it stands. A simulator that answers 0 is
// noted as -1, which ends the asking; a failed read leaves 0 for another try.
void ReadSimulatorVersion() {
  int16_t version = 0;
  if (fsReadI(offset::kSimVersion, version) == 0) aircraft.SimVersion = version == 0 ? -1 : version;
}

// Speeds and fuel flows are worked out from them and stored: what is no weight leaves the last ones standing.
void ReadWeights() {
  constexpr double kHeaviest = 1e8;  // lb
  // Read into a copy and taken over as a whole: a single value out of range drops the set. A NaN
  // fails the comparison too and is dropped with it.
  auto weights = aircraft.WeightValues;
  std::apply(fsWeights, weights);
  if (std::ranges::all_of(weights, [](double weight) { return std::abs(weight) < kHeaviest; }))
    aircraft.WeightValues = weights;
}

void ReadWind() {
  double direction = 0;
  fsWind(direction, guidance.WindSpeed);
  // The direction comes in 65536ths of a circle: 16384 gives 90 degrees.
  guidance.WindFrom = direction * 360 / 65536;
}

void WatchPosition() {
  PollFailures();
  if (aircraft.FailureCode == kPositionFailure) {
    AddMsg(msg::kPositionUncertainty, 1);
  } else {
    RemoveMsg(msg::kPositionUncertainty);
  }
}

// The autopilot holds what the altimeter reads, and where that feels the air's temperature it is not the altitude
// worked out. Some simulators give the reading in metres, others none.
double AltitudeFlown(double workedOut) {
  constexpr double kMostOff = 500, kMetre = 3.281;  // ft, besides a tenth
  double unused = 0, reading = 0;
  fsGround(unused, reading);
  // At 35000 ft worked out, a reading of 36200 is 1200 off, within 3500 + 500, and is taken. A
  // reading of 10668 is metres, as it fits far better once multiplied, and one of 0 is equally far
  // off both ways; in both cases 35000 stays.
  const double off = std::abs(reading - workedOut);
  const bool inFeet = off < std::abs(reading * kMetre - workedOut);
  return inFeet && off <= workedOut / 10 + kMostOff ? reading : workedOut;
}

}  // namespace

void SimulatorLink::Exchange() {
  // Has to be worked out before Poll sets LinkActive anew. The first round counts as not active
  // even if PollAircraft was called earlier, so the greeting is not missed.
  const bool wasActive = std::exchange(exchanged, true) && aircraft.LinkActive;
  Poll();
  if (!aircraft.LinkActive) return Reopen();
  TraceChange();
  if (!wasActive) Greet();
  ReadAircraft();
  ReadEngines();
  ReadRadios();
  ReadPanel();
  ReadFamilyWords();
  if (aircraft.SimVersion == 0) ReadSimulatorVersion();
  WatchPosition();
}

void SimulatorLink::Poll() {
  fsProgSet(kRemoteUnitBlock, aircraft.SimModeBits, aircraft.AcGroundSpeed);
  PollAircraft();
}

// Logs changes only. Going down after a state already logged reads "lost"; "missing" is for a
// simulator that was not there at the first entry.
void SimulatorLink::TraceChange() {
  if (traced == aircraft.LinkActive) return;
  WriteLog(aircraft.LinkActive ? "Simulator found" : traced ? "Simulator lost" : "Simulator missing");
  traced = aircraft.LinkActive;
}

// Heading and altitude are corrected only after a good read, since they would else be corrected a
// second time from their last values. A position of exactly 0/0 counts as no link even when the
// read succeeds; one coordinate other than 0 is enough.
void PollAircraft() {
  double unused = 0;
  const int32_t result =
      fsReadData(aircraft.AcLat, aircraft.AcLon, aircraft.AcAlt, aircraft.AcMagHdg, unused, guidance.Memory.Bank,
                 aircraft.AcIAS, aircraft.AcTAS, aircraft.AcVS, aircraft.AcRadarAlt, unused, unused, aircraft.AcMagVar);
  if (result == 0) {
    aircraft.AcMagHdg = Norm360(aircraft.AcMagHdg);
    aircraft.AcAlt = AltitudeFlown(aircraft.AcAlt);
  }
  aircraft.LinkActive = result == 0 && (aircraft.AcLat != 0 || aircraft.AcLon != 0);
}

// A loss is first met with a new opening and no log entry. If the link is back on the next round,
// nothing is logged, though the simulator is greeted again. If it is still down within the two
// seconds, the loss is logged; after them the next attempt follows.
void SimulatorLink::Reopen() {
  // No earlier: saving closes the link, and it is there again as soon as it is opened.
  if (!Older(lastOpening, kOpeningInterval)) return TraceChange();
  lastOpening = Now();
  fsInitialize(0.0);
  fsInitialize(1.0);
}

void SimulatorLink::ReadAircraft() {
  constexpr int kSecondKind = 2;
  aircraft.SimKind2 = static_cast<int16_t>(whichFS() & kSecondKind);
  ReadWeights();
  ReadWind();
  std::apply(fsExtras, aircraft.ExtrasValues);
  std::apply(fsControls, aircraft.ControlsValues);
  std::apply(fsControlsIn, aircraft.ControlsInValues);
  // Has to follow the read of the controls, whose first value it copies.
  aircraft.FlapsPosRaw = aircraft.ControlsValues[0];
}

void SimulatorLink::ReadEngines() {
  // A reference, not a copy: it is bound before the read but shows the new values after it.
  const auto& engines = aircraft.EngineValues;
  std::apply(fsEngines, aircraft.EngineValues);
  aircraft.OutsideAirTemp = engines[kTotalAirTemp];
  double left = 0, right = 0, centre = 0, unused = 0;
  fsFuelEx(left, unused, right, unused, centre, unused);
  // Two tanks come with the engine values, three from the call above. These three start at 0, so
  // one that is not filled in adds nothing.
  Assign(aircraft.FuelOnBoard, engines[kFuelLeft] + engines[kFuelRight] + left + right + centre);
}

void SimulatorLink::ReadRadios() {
  double unused = 0;
  int32_t unusedLong = 0;
  // The arguments count by position, and what is not needed goes into a shared dummy. A shift by
  // one would put a course into a frequency.
  fsNavs(unused, radios.Nav1FreqBcd, unusedLong, radios.Nav1Course, unused, unused, unused, unused, unused,
         radios.Nav2FreqBcd, unusedLong, radios.Nav2Course, unused, unused, radios.Adf1FreqBcd, unused, unused, unused);
}

void SimulatorLink::ReadPanel() {
  // The two masks of 64 belong to different words: the first to the autopilot's mode bits, the
  // second to the panel word.
  constexpr int kOnGround = 64, kSpeedManaged = 0x2000, kLateralManaged = 64;
  double unused = 0, panelWord = 0, key = 0, flownByFamily = 0;
  fsAutoPilotRead(aircraft.ApMaster, aircraft.ApModeBits1, aircraft.ApHdg, aircraft.ApAlt, aircraft.ApVS, unused,
                  aircraft.ApIAS, aircraft.ApMach);
  aircraft.OnGround = HasBit(aircraft.ApModeBits1, kOnGround);
  std::apply(fsMCPModes, aircraft.McpModeValues);
  fsPanelRead(panelWord, unused, unused, unused, unused, unused, unused, key);
  aircraft.SpdManaged = HasBit(panelWord, kSpeedManaged);
  aircraft.PanelBit64 = HasBit(panelWord, kLateralManaged);
  // The local starts at 0 on each round, so a key is not carried over from the round before.
  words.key = Whole(key);
  fsAPModesRead(flownByFamily, aircraft.ApModeWord2, unused);
  words.familyAutopilot = flownByFamily != 0;
}

// Check word and command are left in words for the rest of the cycle. The command goes through a
// local that starts at 0, so an old one does not come up again if nothing is read.
void SimulatorLink::ReadFamilyWords() {
  double unused = 0, standAlone = 0, command = 0;
  int32_t unusedLong = 0, greenDot = 0;
  fsCheck(words.check, aircraft.EngineCode, unusedLong);
  fsQXSpeeds(unusedLong, unusedLong, unusedLong, unusedLong, greenDot, unusedLong);
  Assign(aircraft.GreenDotSpeed, greenDot);
  fsStandAlone(standAlone, command, radios.Adf2FreqTenths, unused);
  aircraft.StandAloneMode = standAlone != 0;
  words.command = Whole(command);
  qxInstData(aircraft.InstStation, unused, unused);
}
