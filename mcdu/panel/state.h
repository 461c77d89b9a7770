// Scratchpad, messages, clock, macros and what the panel window keeps.
#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <string>

#include "mcdu/common/list.h"
#include "mcdu/common/records.h"

struct PanelState {
  std::string MessageText;     // standing message, put back into an empty scratchpad
  int16_t LastScratchKey = 0;  // last scratchpad key; 30 = CLR
  List<MsgRec> MsgQueue;       // numbered messages, from 1
  std::set<int16_t> MsgList;   // posted numbers
  bool MsgShown = false;       // the scratchpad shows one of them
  std::string ReturnPage;      // page that MENU returns to
  bool MenuUnlocked = false;   // MENU offers its system entries
  int16_t ProcScroll = 0;      // list offset of SID and STAR; one for both sides
  bool DirToMode = false;      // a direct-to is being prepared
  std::array<double, 5>
      TvrkSettings{};  // settings block of the display product, in 1-4; 3 and 4 = mode of first and second side
  double SimTime = 0;  // s; simulator time of day plus ClockOffset, in whole minutes
  float LastPredictionsTime = 0;          // s; last periodic prediction or key
  bool ShowActivity = false;              // activity lamps and run time shown
  int16_t LastKeyCode = 0;                // key test page
  int16_t LastKeyShift = 0;               // its modifiers
  bool ResizeGuard = false;               // layout pass off
  bool BrightKeyHeld = false;
  bool PointerHidden = false;
  float LastMouseTime = 0;  // s
  std::string FontName = "zereriz";
  std::string FontResourceFile;  // "mcdu.dat" once TestFont has run
  std::string ComputerName;      // this computer
  bool ElanOn = false;           // serial port open
  bool ElanReady = false;        // handshake done
  std::string ElanFrame;         // frame being built; holds any byte
  int16_t ElanFrameToggle = 0;   // frame number, 0 or 1
  int16_t ElanLargeText = 0;     // size last sent: 1 large
  bool SfsOpened = false;        // display unit opened
  bool MacroRecording = false;
  bool MacroRunning = false;
  std::string MacroName;
  double FailureCode = 0;  // first output of qxFailures
};
extern PanelState panel;
