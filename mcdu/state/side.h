// What exists once for each side of the unit. A copy that serves a second unit changes sides by one swap, so the pages,
// keys and builders never ask which side they work for.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"
#include "mcdu/state/routes.h"

constexpr size_t kAirwayRows = 4;  // of AIRWAY

struct Side {
  std::string CurrentPage;                              // page on display
  std::string LastPage;                                 // page last asked for
  std::string ReturnPage;                               // page that MENU returns to
  std::string ScratchText;                              // scratchpad line
  std::string Answer;                                   // to the last entry, as it was written there
  std::string AmbiguousEntry;                           // for which SELWPT offers its candidates
  std::string CopiedEntry;                              // what the last key of INIT or ROUTE copied into it
  bool ShowSecondary = false;                           // secondary plan on display
  bool ExecPending = false;                             // a modification waits for EXEC; written by exec only
  bool SecondaryEdited = false;                         // the same for the secondary plan on display
  bool DirToMode = false;                               // a direct-to is being prepared
  bool MissedAppShown = false;                          // LEGS shows the missed-approach legs
  int16_t PerfPage = 0;                                 // PERF sub-page, 1-6; 0 = 1
  int16_t LegsScroll = 0;                               // list offset of LEGS and DIR TO; 0 = top
  int16_t PlanViewStep = 0;                             // plan index stepped for the display product
  int16_t AwyPage = 1, RoutePage = 1, MessagePage = 1;  // page shown, from 1
  int16_t CoRoutePage = 0, ModelPage = 0, PresetPage = 0, NavSummPage = 0;  // page shown, from 0

  // What a page shows, and its keys act on
  bool SidRwyView = false;                                 // SID lists the runways
  bool StarApprView = false;                               // STAR lists the approaches
  int16_t ProcScroll = 0;                                  // list offset of SID and STAR
  int ProcEntriesAbove = 0;                                // their first row, as last drawn
  std::array<std::string, kAirwayRows + 1> AwyVia, AwyTo;  // rows 1-4 of AIRWAY
  bool ApprConfirmPending = false;                         // first press of ACTIVATE APPR PHASE
  int32_t NavDataEntry = 0;                                // Navaids index shown by NAVDICA, NAVDNAV, NAVDFIX
  std::array<std::string, 13> LskActions;                  // page for each key of a user page

  // Only of the side that is out. Those of the side that is in stand with their subjects.
  std::string ScratchCaption;             // the scratchpad line as last shown
  std::string PageText, ShownPageText;    // screen
  List<LegRec> PlanLegs;                  // screen
  int16_t LegsPage = 1, SelectedLeg = 0;  // SetData
  bool ApprViaChosen = false;             // SetData
  Text<8> SelectedIdent;                  // of the selected leg, which the other side's edits may move
  RouteChoices Choices;                   // routes
  List<NavaidRec> FoundNavs;              // plan
  int16_t WindPhase = 0;                  // entries.WindTable
  int16_t LastScratchKey = 0;             // screen
  float LastDisplayTime = 0;              // screen
};

extern Side side;       // the side that pages and keys work for; screen.SecondSide tells which it is
extern Side otherSide;  // the one that is swapped out
