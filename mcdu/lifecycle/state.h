// Configuration, aircraft type, navigation database and the state of the run.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/common/list.h"
#include "mcdu/common/records.h"

struct LifecycleState {
  CduDataRec CduDataPublished;       // as last published; secondary plan: see flightplan
  FullTextRec FullText;              // text geometry of the second window
  bool StartupDone = false;          // self-test and database load have ended
  bool LoadComplete = false;         // Form_Load has ended
  float LoadTime = 0;                // s; when start-up began
  bool SettingsReset = false;        // stored "mcdu.set" was rejected
  bool Exiting = false;              // shut-down has begun; timers and polls stop
  bool HaltCycles = false;           // set with Exiting
  bool SplashLoaded = false;         // splash was shown; selects the "/INIT" macro
  bool FailLightState = false;       // FAIL annunciator as last handled
  std::string NavDir;                // navigation data folder, ends in "\\"
  std::string SimFolder;             // simulator's folder; empty = look it up again
  std::string FsPath;                // the same folder as this computer reaches it
  bool UseConfiguredDataDir = true;  // getFSPath shall publish DataDir
  bool NetDirFailed = false;         // a write test failed; never cleared
  List<std::string> UserPageLines;   // lines of the user page files, from 1
  std::array<std::string, 13> MonthNames{"",    "JAN", "FEB", "MAR", "APR", "MAY", "JUN",
                                         "JUL", "AUG", "SEP", "OCT", "NOV", "DEC"};
  bool AirwaysPresent = false;                                  // "cdu.awi" was there at start
  std::string ActiveDbText;                                     // validity of the active database
  std::string SecondDbText;                                     // validity of the second database
  List<NavaidRec> Navaids;                                      // "cdu.nav" and user runways; 0 is a dummy
  List<NavaidRec> SupNavaids;                                   // "cdu.sup"; 0 = work entry of NAVDFXS
  List<RunwayRec> Runways;                                      // "cdu.rwy"
  List<int32_t> AirportIndex, NavaidIndex, FixIndex, IlsIndex;  // Navaids indexes by kind; 0 = count
  List<int32_t> IdentIndex;                                     // Navaids indexes sorted by ident; 0 = 0
  bool LoadBusy = false;                                        // LoadType runs
  float LoadStartTime = 0;                                      // s; since when
  List<std::string> CostIndexTable;                             // cost-index rows
  double DescentAngle = 2.7;                                    // deg; descent path
  double MaxMach = 0;
  double MmoIas = 0;                                                        // kt
  float TogaPitch = 0, TogaPitch1Eng = 0;                                   // deg
  int32_t WeightBand = 0;                                                   // gross weight / 2000 at the last load
  List<std::string> N1ClbTable;                                             // climb N1 section; 0 = "WORKING" or "OK"
  std::array<std::array<double, 3>, 41> N1ClimbTable{};                     // N1 and altitude rows
  int16_t N1ClimbCount = 0;                                                 // rows of it
  std::array<double, 7> ClbReduction{0, 3, 10000, 15000, 5, 5000, 15000};   // %, ft, ft, twice, from 1
  std::array<double, 7> ToReduction{0, 10, 10000, 15000, 15, 5000, 15000};  // same, takeoff
  double N1TableFactor = 0, N1TableFactorTo = 0;                            // 0 counts as 1.0
  std::array<std::array<double, 11>, 7>
      FlapSchedule{};         // [column][row]: 1 flppos, 2 flpset, 3 vmin, 4 vret, 5 vext, 6 vmax
  int16_t FlapRowCount = 0;   // rows of it
  int16_t FlapSetting = 0;    // flap setting number now (11 = 1+F, 21 = 2+F, 4 = FULL)
  int16_t FlapIndex = 0;      // its row in FlapSchedule
  List<std::string> VssKeys;  // names of the stall-speed tables
  List<double> VssValues;     // kt; stall speed of each for the weight now
  double StallSpeed = 0;      // kt; of the flap setting now
  double Vls = 0;             // kt; lowest speed of the flap setting now
  double VlsLanding = 0;   // kt; 1.23 x stall speed of the landing configuration; also the floor of a VAPP entry, else
                           // an entry made with flaps up becomes the clean speed
  double VappLanding = 0;  // kt; computed VAPP
  int16_t V1Speed = 0;     // kt; computed V1
  int16_t VrSpeed = 0;     // kt; computed VR; also the lift-off speed of the predictions
  int16_t V2Speed = 0;     // kt; computed V2
  List<std::string> VrefKeys;                                                        // names of the VREF tables
  List<int16_t> VrefValues;                                                          // kt
  int16_t VrefSpeed = 0;                                                             // kt; computed VREF
  float LastTypeSave = 0;                                                            // s; last published type save
  bool SpeedProtectOn = false;                                                       // speed protection
  bool CaseGrey = false;                                                             // grey panel; key case
  bool UseOpenGL = true;                                                             // key useopengl
  bool UseOpenGLFull = false, SetOpenGLFull = false, FontSmoothViaPolygons = false;  // key of the same name
  float OpenGLFullX = 0, OpenGLFullY = 0, OpenGLFullZ = 0, OpenGLFullWidth = 0, OpenGLFullHeight = 0,
        OpenGLFullFontSize = 0, OpenGLFullScratchpad = 0, OpenGLFullTitleText = 0,
        OpenGLFullRotate = 0;  // key of the same name
  bool Minimized = false, InvertSlash = false, ThalesInvert = false, CfiSupport = false, DisableAutoNetDir = false,
       KeyboardLights = false, FailScrollLock = false, ShowComXpdr = false, AltKeyIn = false, Monochrome = false,
       AutoAlign = false, PresetPos = false, FontBold = false, FsWindow = false, FsFocus = false, WriteTrim = false,
       InvertPlan = false;        // key of the same name
  bool ThalesKeyboardOn = false;  // key thaleskeyboard
  bool InitBAlways = true;        // key initbalways
  bool KeyDirAlt = true;          // read inverted; key keydiralt
  bool LimitFcuSpeed = false, AutoFlapExtract = false, AutoFlapRetract = false,
       TopMost = false;                         // key of the same name
  std::string CycleInfo1, CycleInfo2;           // key of the same name
  std::array<int16_t, 51> PageKeyCodes{};       // page-key codes in 1-12; key keydir .. keyairp
  bool FullMode = false;                        // old full-screen text display; key full
  bool FullNoFrame = false;                     // key fullnoframe
  int32_t DefAccAlt = 3000;                     // ft; key defaccalt
  int32_t MaxCrzAlt = 45000;                    // ft; key (type file)
  std::string KeyLayout = "N1";                 // N1, NR, DI; key keylayout
  float PageUpdate = 0.8f;                      // s; key pageupdate
  float RemotePageUpdate = 1.5f;                // s; key remotepageupdate
  bool SfsComm = false;                         // display unit; key sfscomm
  bool EhidOn = false;                          // key ehidcomm, udpcomm
  std::string EhidHost;                         // key ehidcomm, udpcomm
  std::string FscAddr1, FscAddr2;               // key fsc1, fsc2
  int16_t ElanPort = 0, ExperimentalPort = 0;   // key elancomm, experimentalcomm
  bool SwapCaptFoOn = false;                    // only kept; key swapcaptfo
  std::string DataDir;                          // shared data folder, ends in "\\"; key netdir
  std::string MenuLockPassword;                 // key lockmenupassword
  bool MenuLocked = false;                      // a password is set; key lockmenupassword
  std::string PrinterName;                      // key printer
  int32_t PrinterMargin = 0, PrinterWidth = 0;  // key of the same name
  std::string FontFactor = "1";                 // number held as text; key fontfactor
  int16_t FlushPending = 0;                     // clear all data at start; key flush
  bool FlushOnStart = false;                    // as shown and saved; key flush
  bool NoMessages = false;                      // true with "mcdu.ini" unless it says no; key nomessages
  float ScratchpadY = 0, TitleLineY = 0;        // twips; key of the same name
  bool FlightPathLog = false;                   // the flight-log switch ("CduLog.Txt"); key log
  bool TitleBarOn = true;                       // key title, titlebar
  std::string UpdateKey;                        // public key of updates, 64 hexadecimal digits; key updatekey
  bool AllowPowerOff = false;                   // the computer may really be switched off; key allowpoweroff
};
extern LifecycleState lifecycle;

extern SetDataRec SetData;  // flight data in use
extern CduDataRec CduData;  // type and performance state in use
