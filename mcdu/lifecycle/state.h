// What start-up and the loading and saving of the aircraft type keep for themselves.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <unordered_map>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// The lines of "mcdu.ini" that the user has written, byte for byte. Keys are the names of settings and headings in
// lower case.
struct IniLines {
  struct Line {
    std::string text;
    std::string value;  // what the setting came to by it, as SaveIni would write it
  };
  std::unordered_map<std::string, Line> Settings;
  std::unordered_map<std::string, std::string> Others;  // remarks and the like, by what they stand above; "" at the end
  bool ByteOrderMark = false;
  bool InCodePage = false;  // with characters in code page 1252, not in UTF-8
};

constexpr double kTakeoffAltitude = 200;  // ft above ground; higher up the type's take-off values stay

struct LifecycleState {
  bool SettingsReset = false;  // stored "mcdu.set" was rejected
  IniLines OwnLines;           // what SaveIni keeps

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
