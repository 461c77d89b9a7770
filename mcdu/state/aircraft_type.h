// The tables of the aircraft type and the speeds that follow from them at the present weight. Written by LoadType; the
// flap row and the F, S and O speeds by the guidance too.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

enum FlapColumn : size_t {
  kFlapLever = 1,
  kFlapSetting,
  kFlapMinimum,
  kFlapRetract,
  kFlapExtend,
  kFlapMaximum
};  // of FlapSchedule
constexpr size_t kFlapRows = 10;

constexpr int32_t kUsualCeiling = 45000;  // ft

struct AircraftTypeState {
  bool LoadBusy = false;              // LoadType runs
  int32_t MaxCrzAlt = kUsualCeiling;  // ft; from the type file
  double DescentAngle = 2.7;          // deg; descent path
  double TurnBank = 25;               // deg; with which the autopilot turns, as the guidance has seen it
  double MaxMach = 0;
  int32_t WeightBand = 0;                                                  // gross weight / 2000 at the last load
  List<std::string> N1ClbTable;                                            // climb N1 section; 0 = "WORKING" or "OK"
  std::array<double, 7> ClbReduction{0, 3, 10000, 15000, 5, 5000, 15000};  // %, ft, ft, twice, from 1
  double N1TableFactor = 0, N1TableFactorTo = 0;                           // 0 counts as 1.0
  std::array<std::array<double, 11>, 7>
      FlapSchedule{};         // [column][row]: 1 flppos, 2 flpset, 3 vmin, 4 vret, 5 vext, 6 vmax
  int16_t FlapSetting = 0;    // flap setting number now (11 = 1+F, 21 = 2+F, 4 = FULL)
  int16_t FlapIndex = 0;      // its row in FlapSchedule
  List<std::string> VssKeys;  // names of the stall-speed tables
  List<double> VssValues;     // kt; stall speed of each for the weight now
  double VlsLanding = 0;   // kt; 1.23 x stall speed of the landing configuration; also the floor of a VAPP entry, else
                           // an entry made with flaps up becomes the clean speed
  int16_t V1Speed = 0;     // kt; computed V1
  int16_t VrSpeed = 0;     // kt; computed VR; also the lift-off speed of the predictions
  int16_t V2Speed = 0;     // kt; computed V2
  int16_t VrefSpeed = 0;   // kt; computed VREF
  float LastTypeSave = 0;  // s; last published type save
  int16_t FlapRetractSpeed = 0;  // kt; F
  int16_t SlatRetractSpeed = 0;  // kt; S
  int16_t CleanSpeed = 0;        // kt; O, green dot
};
extern AircraftTypeState aircraftType;
