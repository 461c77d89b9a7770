// This run of the program: how far start-up and shut-down have come, and the folders found. Written by lifecycle/.
#pragma once

#include <array>
#include <string>

#include "mcdu/state/list.h"

struct SessionState {
  bool StartupDone = false;          // self-test and database load have ended
  bool LoadComplete = false;         // Form_Load has ended
  float LoadTime = 0;                // s; when start-up began
  bool Exiting = false;              // shut-down has begun; timers and polls stop
  bool HaltCycles = false;           // set with Exiting
  bool SplashLoaded = false;         // splash was shown; selects the "/INIT" macro
  bool FailLightState = false;       // FAIL annunciator as last handled
  std::string SimFolder;             // simulator's folder; empty = look it up again
  std::string FsPath;                // the same folder as this computer reaches it
  bool UseConfiguredDataDir = true;  // getFSPath shall publish DataDir
  bool NetDirFailed = false;         // a write test failed; never cleared
  List<std::string> UserPageLines;   // lines of the user page files, from 1
  std::array<std::string, 13> MonthNames{"",    "JAN", "FEB", "MAR", "APR", "MAY", "JUN",
                                         "JUL", "AUG", "SEP", "OCT", "NOV", "DEC"};
  std::string ComputerName;  // this computer
};
extern SessionState session;
