// The aircraft as last polled and the results of the guidance cycle.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/common/records.h"

// What the guidance cycle remembers from one pass to the next.
struct GuidanceMemory {
  int64_t RunningSince = 0;              // ticks of the clock; 0 = no cycle is running
  bool TurnPending = false;              // the active leg begins with a turn to the side that it names
  bool LastLegPassed = false;            // the aircraft is beyond the end of the plan
  bool HeadingAsked = false;             // the autopilot has been told that there is no path
  double DmeDistance = -1;               // NM; from the station of an active DME leg, -1 = not measured yet
  double HoldLat = 0, HoldLon = 0;       // deg; where the present phase of the hold began
  bool ParallelReturn = false;           // the turn inbound follows a parallel entry
  double LastAlt = 0;                    // ft; of the last cycle
  bool HighAboveDest = false;            // the aircraft has been well above the approach since DecelPassed was last set
  double TodLat = 0, TodLon = 0;         // deg; top of descent that NearTod stands for
  int64_t StoppingSince = 0;             // ticks; slow on the ground after a flight, 0 = not
  bool ApproachKept = false;             // ApprPlanLegs holds the plan of this approach
  std::array<double, 3> OptAltInputs{};  // Mach, ft, kt; what OptAlt was worked out from
  bool WordsWritten = false;             // Words has reached the simulator over the present link
  std::array<int32_t, 7> Words{};        // command words as last written
};

struct GuidanceState {
  bool LinkActive = false;           // simulator link in use
  bool SecondSide = false;           // the page variables hold the second side
  bool SlowPoll = false;             // this unit serves a remote copy
  bool DarkScreen = false;           // unit without power, screen dark
  std::string RemoteScratchText;     // scratchpad last read from the remote-unit words
  double RemoteLoadWord = 0;         // load word 0x5430 last read
  int32_t LastSimCheck = -1;         // check word of the link last seen
  bool PredictionsDue = false;       // run CalcPredictions at the next background tick
  int16_t RecalcRequest = 0;         // request code; not 0 = predictions wanted
  float MsgCheckTime = 0;            // s; last message cycle; 0 = due now
  double AcLat = 0, AcLon = 0;       // deg
  double AcAlt = 0, AcRadarAlt = 0;  // ft
  double AcIAS = 0, AcTAS = 0;       // kt
  double AcMach = 0;
  double AcVS = 0;                                 // ft/min
  double AcMagHdg = 0;                             // deg magnetic
  double AcMagVar = 0;                             // deg, west positive
  double AcPitch = 0, AcBank = 0, AcThrottle = 0;  // outputs 5, 6 and 12 of fsReadData; nothing reads them
  double AcGroundSpeed = 0;                        // kt
  double OutsideAirTemp = 0;                       // deg C; total air temperature
  bool OnGround = false;                           // bit 64 of ApModeBits1
  double SimModeBits = 0;                          // 1 slew, +2 paused, +8 flight freeze
  int16_t SimKind2 = 0;                            // simulator kind, bit 2 only
  int32_t SimVersion = 0;                          // word 0x3308; 0 not read, -1 none
  bool StandAloneMode = false;                     // simulator side is stand-alone
  double InstStation = 0;                          // instructor station present
  std::array<double, 13> EngineValues{};           // outputs of fsEngines
  int32_t EngineCode = 0;                          // engines + 10 x type; modulo 10 = engines
  std::array<double, 4> WeightValues{};            // lb; 1 gross weight, 2 zero-fuel weight of the simulator
  int32_t FuelOnBoard = 0;                         // lb; sum of the tanks. A global, no field of CduData
  double FlapsPosRaw = 0;                          // 0-16383; flap position of the last poll
  int32_t FlapsPos = 0;                            // the same once it stood still for 1.5 s
  float FlapChangeTime = 0;                        // s; last change; 0 = none
  std::array<double, 12> ControlsValues{},
      ControlsInValues{};                // outputs of fsControls and fsControlsIn; the second's first = flap command
  std::array<double, 4> ExtrasValues{};  // outputs of fsExtras
  double ApMaster = 0, ApModeBits1 = 0, ApHdg = 0, ApAlt = 0, ApVS = 0, ApIAS = 0,
         ApMach = 0;       // outputs 1, 2, 3, 4, 5, 7, 8 of fsAutoPilotRead
  double ApModeWord2 = 0;  // word 0x0502; bit 0x1000 = own autopilot in command
  std::array<double, 5>
      McpModeValues{};        // panel: 1 altitude 100 ft, 2 signed word, 3 speed kt, 4 Mach x 100, 5 heading deg
  bool SpdManaged = false;    // bit 13 of word 0x04F0
  bool PanelBit64 = false;    // value 64 of word 0x04F0
  int16_t GreenDotSpeed = 0;  // kt; word 0x5518; 0 = none
  double Nav1FreqBcd = 0, Nav2FreqBcd = 0, Adf1FreqBcd = 0;  // frequency words, BCD
  double Adf2FreqTenths = 0;                                 // 0.1 kHz
  std::string Adf2Ident;                                     // NDB found there
  int32_t Nav1Course = 0, Nav2Course = 0;                    // deg
  std::string Vor1AutoIdent;  // VOR chosen by the automatic tuning. Vor1TunedIdent means two things: not used
  double Vor1FreqBcd = 0;     // VOR 1 frequency as tuned, BCD; default 0x1240
  int32_t OriginTransAlt = 0, DestTransLevel = 0;  // ft, negative; database values
  int16_t FlightPhase = 0;                         // 1 CLB, 2 CRZ, 3 DES, 4 APPR, 5 GO AROUND
  LegRec FromLeg;                // last waypoint passed, or "T-P", "IN-BND", "OUT-BND", "G-A" at the aircraft
  HoldRec HoldData;              // holding pattern
  int16_t HoldExit = 0;          // 1 HOLD page, 2 LEGS page asked to leave the hold
  bool MissedAppActive = false;  // missed approach has become the plan
  double OptAlt = 0;             // ft; optimum altitude
  double RecMaxAlt = 0;          // ft; OptAlt + 500
  double AltDeviation = 0;       // ft; descent path minus aircraft altitude
  int16_t CmdSpeed = 0;          // kt, or Mach x 1000 above 400; target
  int16_t CmdAlt = 0;            // 10 ft; target
  int16_t CmdVS = 0;             // ft/min; 8000 or more = none
  int16_t CmdMode = 0;           // mode word
  float GuidanceTrack = 0;       // deg; course steered to the active waypoint
  float ActiveBearing = 0;       // deg; bearing from the aircraft to it
  double ActiveFixTtg = 0;       // s; time to go to it
  bool NearTod = false;          // less than 50 NM before the top of descent; latches
  bool ClbLimPassed = false, DesLimPassed = false, DecelPassed = false;  // the aircraft has passed these points
  bool LnavOn = false;                                                   // the LNAV label is green
  GuidanceMemory Memory;
};
extern GuidanceState guidance;
