// The keys of "mcdu.ini". Written by ReadIni and by the keys that switch a setting; SaveIni stores them at exit.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/state/records.h"

struct SettingsState {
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
  std::string KeyLayout = "N1";                 // N1, NR, DI; key keylayout
  float PageUpdate = 0.8f;                      // s; key pageupdate
  float RemotePageUpdate = 1.5f;                // s; key remotepageupdate
  bool SfsComm = false;                         // display unit; key sfscomm
  bool EhidOn = false;                          // key ehidcomm, udpcomm
  std::string EhidHost;                         // key ehidcomm, udpcomm
  std::string FscAddr1, FscAddr2;               // key fsc1, fsc2
  int16_t ElanPort = 0, ExperimentalPort = 0;   // key elancomm, experimentalcomm
  bool SwapCaptFoOn = false;                    // only kept; key swapcaptfo
  std::string NetDir;                           // shared data folder as the user has named it; key netdir
  std::string DataDir;                          // the one in use, also without a name; ends in "\\"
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
  bool SpeedProtectOn = false;                  // speed protection
  FullTextRec FullText;                         // text geometry of the second window
  bool ErrorLog = true;                         // WriteLog writes. Not the flight log: FlightPathLog
};
extern SettingsState settings;
