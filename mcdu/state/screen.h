// The page on display, the scratchpad and its messages, as far as both sides share them; see side.h for the rest.
// Written by ShowPage, the builders and the keys.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// The scratchpad keys.
constexpr int16_t kKeyMinus = 27, kKeyPlus = 28, kKeyOvfy = 29, kKeyClr = 30, kKeyOne = 31, kKeyZero = 40, kKeyDot = 41,
                  kKeySlash = 42;  // 1 to 26 are the letters, 31 to 39 the digits from 1

struct ScreenState {
  std::string PageText;                  // markup of the page being built
  std::string ScrollMarks;               // "^", "$", "^$" on SID and STAR
  std::string ShownPageText;             // markup on display
  float LastDisplayTime = 0;             // s; last draw; 0 = refresh at once
  bool SecondSide = false;               // the page variables hold the second side
  bool DarkScreen = false;               // unit without power, screen dark
  char DegreeMark = 176;                 // degree sign
  List<LegRec> PlanLegs;                 // list that LEGS and DIR TO show
  bool MissedAppShown = false;           // LEGS shows missed-approach legs, on either side
  bool TvrkActive = false;               // TvrkSettings[3] or [4], taken by ShowPage at every build
  std::array<double, 5> TvrkSettings{};  // of the display product, in 1-4; 3 and 4 = mode of each side
  bool ShowActivity = false;             // activity lamps and run time shown
  bool PointerHidden = false;
  float LastMouseTime = 0;              // s
  std::string FullAdjustMode = "TEXT";  // what FULL adjusts: TEXT, FRAME, FONT

  // Scratchpad and messages
  std::string MessageText;     // standing message, put back into an empty scratchpad
  std::string LateAnswer;      // to no key of the moment; waits until nothing typed is in its way
  int16_t LastScratchKey = 0;  // last scratchpad key
  List<MsgRec> MsgQueue;       // numbered messages, from 1
  float MsgCheckTime = 0;      // s; last message cycle; 0 = due now

  // MCDU MENU
  std::array<int16_t, 5> MenuState{};  // MENU systems in 1-4: 1 selected, 2 requested
  std::array<float, 5> MenuSelTime{};  // s; when selected; 0 = active
  bool MenuUnlocked = false;           // MENU offers its system entries

  // Macros
  bool MacroRecording = false;
  bool MacroRunning = false;
  std::string MacroName;
};
extern ScreenState screen;
