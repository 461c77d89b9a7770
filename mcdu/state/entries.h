// What the pilot has entered on INIT, PERF and WIND and no stored record holds. Written by the keys of these pages;
// a flush takes it back.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/state/records.h"

constexpr double kNoCruiseTemp = 999;  // CrzTemp until the pilot or the page gives one

struct EntriesState {
  std::string ClbSpeedEntry;                          // PERF CLB speed as typed; empty = managed
  std::string CrzSpeedEntry;                          // PERF CRZ speed or Mach
  std::string DesSpeedEntry;                          // PERF DES speed
  std::string FlapsThs;                               // FLAPS/THS entry as typed
  int16_t ToShift = 0;                                // m
  float StbyQnh = 0;                                  // hPa; 0 = not set
  std::array<std::array<WindRec, 5>, 6> WindTable{};  // [row][phase], both from 1
  double CrzTemp = kNoCruiseTemp;                     // deg C
  int32_t TropoAlt = 0;                               // ft; 0 = not set (36090)
  float FinalFuel = 0;                                // 1000 lb
  float FinalTime = 0;                                // min; 30 after a flush
  int16_t RteRsvPct = 0;                              // %; 0 = entered as weight
  float BlockEntryTime = 0;                           // s; last BLOCK entry
};
extern EntriesState entries;
