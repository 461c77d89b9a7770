// What start-up and the loading and saving of the aircraft type keep for themselves.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

struct LifecycleState {
  bool SettingsReset = false;  // stored "mcdu.set" was rejected

  // The aircraft type
  CduDataRec CduDataPublished;                           // as last published
  float LoadStartTime = 0;                               // s; since when LoadType runs
  List<std::string> CostIndexTable;                      // cost-index rows
  float TogaPitch = 0, TogaPitch1Eng = 0;                // deg
  std::array<std::array<double, 3>, 41> N1ClimbTable{};  // N1 and altitude rows
  int16_t N1ClimbCount = 0;                              // rows of it
  int16_t FlapRowCount = 0;                              // rows of FlapSchedule
  double StallSpeed = 0;                                 // kt; of the flap setting now
  double Vls = 0;                                        // kt; lowest speed of the flap setting now
  double VappLanding = 0;                                // kt; computed VAPP
  List<std::string> VrefKeys;                            // names of the VREF tables
  List<int16_t> VrefValues;                              // kt
};
extern LifecycleState lifecycle;
