// What the line-select keys of each page do. A handler returns false for a key that the page does not act on. The
// prologue of every press (an old message leaves the scratchpad, the press is recorded) has run before, and a key
// that number_fields.cpp lists gets no entry with a slip in its numbers.
#pragma once

enum Lsk { L1 = 1, L2, L3, L4, L5, L6, R1, R2, R3, R4, R5, R6 };

constexpr bool IsLineKey(int key) {  // a handler also gets other numbers: 0, 13, and what a macro presses
  return key >= L1 && key <= R6;
}

constexpr int LineOf(int key) {  // on either side, from 1 at the top
  return key > L6 ? key - L6 : key;
}

bool MenuKeys(int key);           // MENU
bool DisplayOptionKeys(int key);  // DISPLAY
bool FullScreenKeys(int key);     // FULL
bool SettingKeys(int key);        // SETTING
bool ProtectionKeys(int key);     // PROT
bool AutobrakeKeys(int key);      // AUTOBR
bool ExitKeys(int key);           // EXTSHUT

bool MaintKeys(int key);       // MAINT
bool FmcsKeys(int key);        // FMCS
bool CduTestKeys(int key);     // CDUTEST
bool PerfFactorKeys(int key);  // PERFFCT
bool GatesKeys(int key);       // GATES
bool NoKeys(int key);          // KEYS: the PC keyboard alone acts
bool IpcKeys(int key);         // IPC
bool NetdirKeys(int key);      // NETDIR
bool MonitorKeys(int key);     // MONITOR
bool FlapToolKeys(int key);    // FLAPS
bool AutopilotKeys(int key);   // AP
bool AtFactorKeys(int key);    // AT
bool CommandKeys(int key);     // CMD

bool EfisKeys(int key);          // EFISL
bool PfdKeys(int key);           // PFD
bool NdKeys(int key);            // ND
bool WeatherRadarKeys(int key);  // WXR
bool TerrainKeys(int key);       // TERRAIN
bool TcasKeys(int key);          // TCAS
bool EicasKeys(int key);         // EICAS

bool SimSetKeys(int key);      // SIMSET
bool SimSpeedKeys(int key);    // SIMSPE
bool SimRateKeys(int key);     // SRATE, FMGC
bool ExternalKeys(int key);    // EXTERN
bool InstructorKeys(int key);  // INSTR
bool SimIoKeys(int key);       // SIMIO
bool SimKeys(int key);         // SIM
bool SimFuelKeys(int key);     // FUEL
bool PushbackKeys(int key);    // PUSHB

bool PosKeys(int key);                  // POS
bool SetPosKeys(int key);               // SETPOS
bool SetPosRunwayKeys(int key);         // RWYSETP
bool SetPositionQuestionKeys(int key);  // QSETPOS

bool ModelKeys(int key);       // MODEL
bool PresetKeys(int key);      // PRESET
bool PresetListKeys(int key);  // LPRESET

bool DataLinkKeys(int key);  // DLINK
bool MetarKeys(int key);     // METAR
bool AocKeys(int key);       // AOCF, AOCF2
bool PrintKeys(int key);     // PRINTF
bool Print2Keys(int key);    // PRINTF2

bool NavDataKeys(int key);      // NAVDATA
bool AirportDataKeys(int key);  // NAVDICA
bool NavaidDataKeys(int key);   // NAVDNAV
bool FixDataKeys(int key);      // NAVDFIX
bool NewWaypointKeys(int key);  // NAVDFXS
bool NavAreaKeys(int key);      // NAVDB
bool NavSummaryKeys(int key);   // NAVSUMM

bool IndexKeys(int key);    // INDEX
bool DataKeys(int key);     // DATA
bool Data2Keys(int key);    // DATA2
bool Data3Keys(int key);    // DATA3
bool PosMonKeys(int key);   // POSMON
bool MessageKeys(int key);  // MESSAGE
bool OffsetKeys(int key);   // OFFSET
bool IdentKeys(int key);    // IDENT

bool PerfKeys(int key);         // PERF
bool TakeoffRefKeys(int key);   // TAKEOFF
bool ApproachRefKeys(int key);  // APPR
bool ThrustKeys(int key);       // N1

bool LegsKeys(int key);    // LEGS
bool SelWptKeys(int key);  // SELWPT
bool SelNavKeys(int key);  // SELNAV

bool InitBKeys(int key);     // INITB
bool FuelPredKeys(int key);  // PRED
bool WindKeys(int key);      // WIND
bool VertRevKeys(int key);   // VREV
bool ProgressKeys(int key);  // PROG
bool RadioNavKeys(int key);  // FREQ

bool CoRouteKeys(int key);   // CORTES
bool LoadSaveKeys(int key);  // LOADSAV
bool RouteKeys(int key);     // ROUTE

bool SidKeys(int key);   // SID
bool StarKeys(int key);  // STAR

bool InitKeys(int key);      // INIT
bool IrsInitKeys(int key);   // IRSINIT
bool DirToKeys(int key);     // DIRTO
bool SecIndexKeys(int key);  // SINDEX

bool LatRevOriginKeys(int key);       // LRORIG
bool LatRevDestinationKeys(int key);  // LRDEST
bool LatRevWaypointKeys(int key);     // LRWPT
bool LatRevPposKeys(int key);         // LRPPOS
bool HoldKeys(int key);               // HOLD
bool AirwaysFromKeys(int key);        // AIRWAY
bool AirwayChoiceKeys(int key);       // AIRWAYS
bool AlternatesKeys(int key);         // ALTERN
bool AlternateRouteKeys(int key);     // ALTNIN
bool AlternateDestKeys(int key);      // ALT2
