// The page builders. Each starts screen.PageText afresh and writes the whole page as markup; none uses up its own
// input, since a page on display is built again about once a second.
#pragma once

// Keeps the content of the page before: the name alone changes, and with it what the line-select keys do.
void KeepContent();

void BuildMenu();            // MENU
void BuildDisplayOptions();  // DISPLAY
void BuildFullScreen();      // FULL
void BuildSettings();        // SETTING
void BuildProtection();      // PROT
void BuildAutobrakes();      // AUTOBR
void BuildExit();            // EXTSHUT

void BuildMaint();        // MAINT
void BuildFmcs();         // FMCS
void BuildCduTest();      // CDUTEST
void BuildPerfFactors();  // PERFFCT
void BuildThrustGates();  // GATES
void BuildKeyTest();      // KEYS
void BuildIpc();          // IPC
void BuildNetdir();       // NETDIR
void BuildMonitor();      // MONITOR
void BuildFlapTool();     // FLAPS
void BuildAutopilot();    // AP
void BuildAtFactors();    // AT
void BuildCommand();      // CMD

void BuildEfis();          // EFISL
void BuildNd();            // ND
void BuildWeatherRadar();  // WXR
void BuildTerrain();       // TERRAIN
void BuildTcas();          // TCAS
void BuildEicas();         // EICAS

void BuildSimSet();      // SIMSET
void BuildSimSpeed();    // SIMSPE
void BuildSimRate();     // SRATE, FMGC
void BuildExternal();    // EXTERN
void BuildInstructor();  // INSTR
void BuildSimIo();       // SIMIO
void BuildSim();         // SIM
void BuildVnav();        // CLCRDE
void BuildSimFuel();     // FUEL
void BuildPushback();    // PUSHB

void BuildPos();                  // POS
void BuildSetPos();               // SETPOS
void BuildSetPosRunway();         // RWYSETP
void BuildSetPositionQuestion();  // QSETPOS

void BuildModels();      // MODEL
void BuildPresets();     // PRESET
void BuildPresetList();  // LPRESET

void BuildDataLink();  // DLINK
void BuildMetar();     // METAR
void BuildAoc();       // AOCF
void BuildAoc2();      // AOCF2
void BuildPrint();     // PRINTF
void BuildPrint2();    // PRINTF2

void BuildNavData();      // NAVDATA
void BuildAirportData();  // NAVDICA
void BuildNavaidData();   // NAVDNAV
void BuildFixData();      // NAVDFIX
void BuildNewWaypoint();  // NAVDFXS
void BuildNavAreas();     // NAVDB
void BuildNavSummary();   // NAVSUMM

void BuildIndex();   // INDEX
void BuildData();    // DATA
void BuildData2();   // DATA2
void BuildOffset();  // OFFSET
void BuildIdent();   // IDENT, ACSTAT

void BuildLegs();    // LEGS
void BuildSelWpt();  // SELWPT

void BuildInit();      // INIT
void BuildIrsInit();   // IRSINIT
void BuildDirTo();     // DIRTO
void BuildSecIndex();  // SINDEX

void BuildPerf();         // PERF
void BuildTakeoffRef();   // TAKEOFF
void BuildApproachRef();  // APPR
void BuildThrust();       // N1

void BuildInitB();     // INITB
void BuildFuelPred();  // PRED
void BuildWind();      // WIND
void BuildVertRev();   // VREV
void BuildProgress();  // PROG
void BuildRadioNav();  // FREQ
void BuildSelNav();    // SELNAV
void BuildPosMon();    // POSMON

void BuildLatRevOrigin();       // LRORIG
void BuildLatRevDestination();  // LRDEST
void BuildLatRevWaypoint();     // LRWPT
void BuildLatRevPpos();         // LRPPOS
void BuildHold();               // HOLD
void BuildAirwaysFrom();        // AIRWAY
constexpr int kAirwaysOnPage = 10;
void BuildAirwayChoices();   // AIRWAYS
void BuildAlternates();      // ALTERN
void BuildAlternateRoute();  // ALTNIN
void BuildAlternateDest();   // ALT2

void BuildCoRoutes();  // CORTES
void BuildLoadSave();  // LOADSAV

void BuildSid();   // SID
void BuildStar();  // STAR

void BuildClear();           // CLEAR
void BuildLoading();         // LOADING
void BuildRestoreColours();  // RSTCOLR
void BuildFontPage();        // FONT

constexpr int kMessagesOnPage = 5;
void BuildMessages();  // MESSAGE
