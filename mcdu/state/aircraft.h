// The aircraft and its simulator as last polled. Written by the polling in guidance/, and by whoever asks the simulator
// itself or puts the aircraft somewhere: POS, presets, some pages and macros. Without a link the values stay.
#pragma once

#include <array>
#include <cstdint>

struct AircraftState {
  bool LinkActive = false;                // simulator link in use
  double AcLat = 0, AcLon = 0;            // deg
  double AcAlt = 0, AcRadarAlt = 0;       // ft
  double AcIAS = 0, AcTAS = 0;            // kt
  double AcVS = 0;                        // ft/min
  double AcMagHdg = 0;                    // deg magnetic
  double AcMagVar = 0;                    // deg, west positive
  double AcGroundSpeed = 0;               // kt
  double OutsideAirTemp = 0;              // deg C; total air temperature
  bool OnGround = false;                  // bit 64 of ApModeBits1; set by the start until the first poll
  double SimModeBits = 0;                 // 1 slew, +2 paused, +8 flight freeze
  int16_t SimKind2 = 0;                   // simulator kind, bit 2 only
  int32_t SimVersion = 0;                 // word 0x3308; 0 not read, -1 none
  bool StandAloneMode = false;            // simulator side is stand-alone
  double InstStation = 0;                 // instructor station present
  std::array<double, 13> EngineValues{};  // outputs of fsEngines
  int32_t EngineCode = 0;                 // engines + 10 x type; modulo 10 = engines
  std::array<double, 4> WeightValues{};   // lb; places as in WeightValue (common/simulator/outputs.h)
  int32_t FuelOnBoard = 0;                // lb; sum of the tanks
  double FlapsPosRaw = 0;                 // 0-16383; flap position of the last poll
  std::array<double, 12> ControlsValues{},
      ControlsInValues{};                // outputs of fsControls and fsControlsIn; the second's first = flap command
  std::array<double, 4> ExtrasValues{};  // outputs of fsExtras
  double ApMaster = 0, ApModeBits1 = 0, ApHdg = 0, ApAlt = 0, ApVS = 0, ApIAS = 0,
         ApMach = 0;       // outputs 1, 2, 3, 4, 5, 7, 8 of fsAutoPilotRead
  double ApModeWord2 = 0;  // word 0x0502; bit 0x1000 = own autopilot in command
  std::array<double, 5>
      McpModeValues{};         // panel: altitude 100 ft, signed word, speed kt, Mach x 100, heading deg (McpModeValue)
  bool SpdManaged = false;     // bit 13 of word 0x04F0
  bool PanelBit64 = false;     // value 64 of word 0x04F0
  int16_t GreenDotSpeed = 0;   // kt; word 0x5518; 0 = none
  int16_t ThrustLeverPos = 0;  // low byte of 0x48F2
  double SimTime = 0;          // s; simulator time of day plus ClockOffset, in whole minutes
  double FailureCode = 0;      // first output of qxFailures
};
extern AircraftState aircraft;
