// The page on display and what the page builders keep for their keys.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/common/list.h"
#include "mcdu/common/records.h"

struct PagesState {
  std::string PageText;                               // markup of the page being built
  std::string PrevPage;                               // the one before
  bool PageBusy = false;                              // a page is being built
  std::string ScrollMarks;                            // "^", "$", "^$" on SID and STAR
  bool TvrkActive = false;                            // TvrkSettings[3] or [4], taken by ShowPage at every build
  bool SidRwyView = false;                            // SID lists the runways
  bool StarApprView = false;                          // STAR lists the approaches
  std::array<std::string, 13> LskActions;             // page for each key of a user page
  List<LegRec> PlanLegs;                              // list that LEGS and DIR TO show
  bool MissedAppShown = false;                        // LEGS shows missed-approach legs, on either side
  int16_t PerfPage = 0;                               // PERF sub-page being built, 1-6
  int16_t FlapRetractSpeed = 0;                       // kt; F
  int16_t SlatRetractSpeed = 0;                       // kt; S
  int16_t CleanSpeed = 0;                             // kt; O, green dot
  std::string DestEfobText;                           // fuel at destination as last shown
  std::array<std::array<WindRec, 5>, 6> WindTable{};  // [row][phase], both from 1
  double CrzTemp = 999;                               // deg C; 999 = not entered
  int32_t TropoAlt = 0;                               // ft; 0 = not set (36090)
  bool IrsAligned = false;                            // IRS alignment done
  float AlignStartTime = 0;                           // s; 0 = not begun
  double TripFuel = 0;                                // lb; 0 = to be worked out
  float FinalFuel = 0;                                // 1000 of the display unit
  float FinalTime = 0;                                // min; 30 after a flush
  int16_t RteRsvPct = 0;                              // %; 0 = entered as weight
  float BlockEntryTime = 0;                           // s; last BLOCK entry
  std::string TunedIdent1, TunedIdent2, TunedIdent3;  // idents received by NAV 1 (ILS), NAV 2, ADF
  std::string Vor1FreqText, Nav1FreqText, Nav2FreqText, Adf1FreqText, Com1Text, XpdrText;  // texts of RADIO NAV
  std::string MetarText;                                                                   // report last read
  List<std::string> ModelList;                                                             // aircraft types, from 1
  List<std::string> PresetList;                                                            // presets, from 1
  double PushStartLat = 0, PushStartLon = 0;                                               // deg; start of the pushback
};
extern PagesState pages;
