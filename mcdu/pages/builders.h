// The page builders. Each starts screen.PageText afresh and writes the whole page as markup; none uses up its own
// input, since a page on display is built again about once a second.
#pragma once

// Keeps the content of the page before: the name alone changes, and with it what the line-select keys do.
void KeepContent();

void BuildMenu();   // MENU
void BuildData();   // DATA
void BuildData2();  // DATA2

void BuildIndex();        // INDEX
void BuildIdent();        // IDENT, ACSTAT
void BuildMaint();        // MAINT
void BuildFmcs();         // FMCS
void BuildOffset();       // OFFSET
void BuildPerfFactors();  // PERFFCT

void BuildLegs();    // LEGS
void BuildSelWpt();  // SELWPT
void BuildSim();     // SIM

void BuildInit();      // INIT
void BuildIrsInit();   // IRSINIT
void BuildDirTo();     // DIRTO
void BuildSecIndex();  // SINDEX

void BuildClear();                // CLEAR
void BuildLoading();              // LOADING
void BuildRestoreColours();       // RSTCOLR
void BuildFontPage();             // FONT
void BuildSetPositionQuestion();  // QSETPOS
void BuildWeatherRadar();         // WXR
void BuildTerrain();              // TERRAIN
void BuildThrustGates();          // GATES
void BuildKeyTest();              // KEYS

constexpr int kMessagesOnPage = 5;
void BuildMessages();  // MESSAGE
