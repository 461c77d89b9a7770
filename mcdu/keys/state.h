// What the line-select keys keep: the copies for ERASE, entries and choices.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/common/list.h"
#include "mcdu/common/records.h"

struct KeysState {
  List<LegRec> SavedLegs;               // FlightLegs before the modification
  List<LegRec> SavedMissedLegs;         // MissedLegs before it
  SetDataRec SavedSetData;              // SetData before it
  List<RouteExtraRec> SavedRouteExtra;  // RouteExtra before it
  LegRec SavedFromLeg;                  // guidance.FromLeg before it
  bool PlanKept = false;                // these copies belong to the modification that waits for EXEC; written by exec
  LegRec DirToLeg;                      // chosen direct-to target
  int16_t LskPressCount = 0;            // key presses modulo 10
  int16_t EfisCommandBase = 0;          // 1000 x LskPressCount + 0 left, 100 right
  int16_t TcasMode = 5, TcasRange = 4, TcasFilter = 2;
  std::array<int16_t, 5> MenuState{};             // MENU systems in 1-4: 1 selected, 2 requested
  std::array<float, 5> MenuSelTime{};             // s; when selected; 0 = active
  bool ApprConfirmPending = false;                // first press of ACTIVATE APPR PHASE
  bool ApprPhaseActivated = false;                // approach phase activated
  List<LegRec> ApprPlanLegs;                      // plan as it stood then
  List<LegRec> ApprMissedLegs;                    // missed approach as it stood then
  std::string ClbSpeedEntry;                      // PERF CLB speed as typed; empty = managed
  std::string CrzSpeedEntry;                      // PERF CRZ speed or Mach
  std::string DesSpeedEntry;                      // PERF DES speed
  std::string FlapsThs;                           // FLAPS/THS entry as typed
  int16_t ToShift = 0;                            // m
  double ArrIlsFreq = 0;                          // MHz; ILS of the arrival runway; 0 = none
  double ArrIlsCourse = 0;                        // deg magnetic
  bool ArrIlsTuned = false;                       // it has been tuned
  double SecArrIlsFreq = 0, SecArrIlsCourse = 0;  // the same for the secondary plan
  std::string Vor1Entry;                          // ident that the pilot tuned; "-" = none
  std::string Vor2Entry;                          // same
  std::string IlsEntry;                           // same
  std::string Adf1Entry;                          // same
  std::string Adf2Entry;                          // same
  double Vor1Course = 0;                          // deg; as entered
  float FreqKeyTime = 0;                          // s; last key on RADIO NAV
  List<std::string> DeselectedNavaids;            // idents, from 1
  float StbyQnh = 0;                              // hPa; 0 = not set
  List<std::string> CoRouteList;                  // company routes, from 1
  bool RouteSavable = false;                      // SAVE of the company route is armed
  int32_t NavDataEntry = 0;                       // Navaids index shown by NAVDICA, NAVDNAV, NAVDFIX
  std::string PrevAlternate;                      // alternate before the change on ALTERN
  std::array<std::string, 5> AwyVia, AwyTo;       // rows 1-4 of AIRWAY
  bool ProcIsDeparture = false;                   // SID (true) or STAR key; FindProcNavs reads it
  LegRec QsetTarget;                              // position to set
  std::string QsetReturnPage;                     // page that QSETPOS returns to
  std::string SetPosRunway, SetPosGate;           // SETPOS entries
  int32_t IpcOffset = 0;
  int16_t IpcSize = 0;                  // 1, 2, 4 bytes
  std::string FullAdjustMode = "TEXT";  // what FULL adjusts: TEXT, FRAME, FONT
  std::string MetarIcao;                // station asked for
};
extern KeysState keys;
