// What exists once for each side of the unit. A copy that serves a second unit changes sides by one swap, so the pages,
// keys and builders never ask which side they work for.
#pragma once

#include <cstdint>
#include <string>

struct Side {
  std::string CurrentPage;                              // page on display
  std::string LastPage;                                 // page last asked for
  std::string ScratchText;                              // scratchpad line
  std::string InitCopy;                                 // what the last key of INIT copied into it
  std::string ScratchCaption;                           // the scratchpad line as last shown, of the side that is out
  std::string PageText;                                 // screen.PageText of the side that is out
  std::string ShownPageText;                            // screen.ShownPageText of the side that is out
  bool ShowSecondary = false;                           // secondary plan on display
  bool ExecPending = false;                             // a modification waits for EXEC; written by exec only
  bool MissedAppShown = false;                          // LEGS shows the missed-approach legs
  int16_t PerfPage = 0;                                 // PERF sub-page, 1-6; 0 = 1
  int16_t LegsScroll = 0;                               // list offset of LEGS and DIR TO; 0 = top
  int16_t LegsPage = 1;                                 // SetData.LegsPage of the side that is out
  int16_t PlanViewStep = 0;                             // plan index stepped for the display product
  int16_t AwyPage = 1, RoutePage = 1, MessagePage = 1;  // page shown, from 1
  int16_t CoRoutePage = 0, ModelPage = 0, PresetPage = 0, NavSummPage = 0;  // page shown, from 0
};

extern Side side;       // the side that pages and keys work for; screen.SecondSide tells which it is
extern Side otherSide;  // the one that is swapped out
