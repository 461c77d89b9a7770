// Procedures, airways, company routes and presets as last loaded. Written by whoever loads them.
#pragma once

#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// What the pages offer to choose from. Each side has its own; these are those of the side that is in.
struct RouteChoices {
  List<ProcRec> ProcList;                   // SIDs or STARs as the page narrows them
  List<ProcRec> ProcTransList;              // their transitions
  List<ProcRec> ProcListAll, ProcTransAll;  // the same as loaded
  List<std::string> ProcRunways;            // designator (3) + index in Runways (5 digits)
  List<ProcRec> ApprListAll;                // approaches as PreloadAPP loads them
  List<ProcRec> ApprListRaw;                // copy that still holds the via lines
  List<ProcRec> ApprViaList;                // vias of the chosen approach
  List<AwyEntryRec> AwyEntries;             // candidates of AIRWAYS, from 1
  List<std::string> CoRouteList;            // company routes, from 1
};

struct RoutesState : RouteChoices {
  List<std::string> DepartureFixes, ArrivalFixes;  // for the route finder
  List<AwyFixRec> AwySegment;                      // result of FindAirway, from 1
  List<LegRec> ProposedAltnLegs;                   // route to the alternate found last
  std::string AltViaAirway;                        // last airway of it
  std::string AutoRouteStatus;                     // progress of AutoRoute; empty = idle
  bool CoRouteLoading = false;   // legs of a company route are being inserted; AddWpt reads it. Not RouteLoading, which
                                 // AddWpt itself sets and clears
  std::string PresetName;        // preset to save or load
  bool PresetsDirty = true;      // "presets.bin" must be rewritten
  List<std::string> PresetList;  // presets, from 1
};
extern RoutesState routes;
