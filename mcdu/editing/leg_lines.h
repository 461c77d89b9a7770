// The legs of a SID, STAR, transition, approach, via or company route, given as one line of text.
#pragma once

#include <string>

#include "mcdu/flightplan/parts.h"
#include "mcdu/state/records.h"

constexpr char kDirectWord[] = "DCT";  // between the words of a route: no airway, no procedure

// Inserts the legs of the line. Its head tells where they go and what they are: "1>" SID, "3>" SID transition, "X>" and
// "X1>" STAR and its transition, "*>" approach or via, "R>" en-route part of a company route. A line without a head
// gives no leg. Equal idents are resolved without the pilot; a word that gives no leg posts "NOT IN DATA BASE" once and
// the line goes on. SetData.SelectedLeg ends on the last leg inserted; a guidance cycle follows, unless a company route
// is being loaded.
// On an "R>" line a word is an airway when one of that name joins the fixes before and behind it.
void AddWpt(const std::string& line);

// The leg with no other constraints, overfly and path than those that the line of that part gives its fix. A fix that
// comes again, as in a missed approach, counts where it has some first.
LegRec AsLineHasIt(LegRec leg, const std::string& line, Part part);
