// The lists of the SID and STAR pages in `routes`, read anew from the procedure files and narrowed by the runway
// chosen. Element 0 of ProcListAll holds their airport. Without the airport's ident a reader stops behind the runways
// and shows no page.
#pragma once

#include <string>
#include <string_view>

#include "mcdu/flightplan/parts.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

constexpr int kSidRows = 4, kStarRows = 3;  // entries on a page

// In ProcRec.Runway of the entry "NO TRANS".
constexpr char kNoSidTransition[] = "-NT", kNoStarTransition[] = "$$$";

// The origin's ProcRunways, ProcList and ProcTransList, and their copies ProcListAll and ProcTransAll. Shows SID.
void PreloadSID();

// The destination's ProcRunways and ProcList, which it splits into ProcListAll and ProcTransAll. Shows STAR.
void preloadSTAR();

// The destination's ProcRunways, ApprListAll and ApprListRaw.
void PreloadAPP();

// Leaves in ProcTransList the transitions of SetData.SidName, and "NO TRANS" behind them.
void NarrowSidTransitions();

// Of the STARs of this name in ProcListAll, the one for the arrival runway; without such a one the listed entry itself.
ProcRec StarForArrivalRunway(const ProcRec& listed);

// The entry of ApprListAll; nullptr without one. It lives until the next PreloadAPP.
const ProcRec* FindApproach(std::string_view name);

List<ProcRec> ViasOf(std::string_view approach);  // from ApprListRaw
std::string ViaName(const ProcRec& via);          // its first fix

// The leg line of the procedure that SetData names for that part of the plan; a SID's goes on with its common route.
// Empty without one. It is read from the files, whatever the lists hold.
std::string ChosenLine(Part part);
std::string StarLine(const Text<4>& runway);  // the same for another arrival runway; empty: the STAR does not serve it

// The parts of an entry of ProcRunways.
std::string RunwayDesignator(std::string_view entry);  // three characters: "25L", "09 "
int RunwayIndex(std::string_view entry);               // in navdata.Runways
