// The search of the route finder: a greedy walk along the airways, from where a departure ends to where an arrival
// begins. It never goes back, so it may stop short of its goal.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// Along one airway from a fix to another. Where the departure ends at the arrival, that fix alone and no airway.
struct AirwayStep {
  Text<10> Airway;
  List<AwyFixRec> Fixes;  // both ends among them
};

// How far a search has come, as INIT words it; walking: it has begun its steps. Events may run in it.
using SearchProgress = std::function<void(const std::string& status, bool walking)>;

// Joins the airways at one of routes.DepartureFixes, else near the start, and heads for one of routes.ArrivalFixes,
// else for the end; an ident means the fix nearest to its airport. Returns the steps as far as it came, no fix passed
// twice; none: there is no route. Leaves their fixes in routes.AwySegment, and uses routes.AwyEntries and
// plan.FoundNavs as its work lists.
std::vector<AirwayStep> SearchAirways(const NavaidRec& start, const NavaidRec& end, const SearchProgress& progress);
