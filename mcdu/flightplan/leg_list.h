// The plan in the rows of LEGS, for that page and for the files that other programs read.
#pragma once

#include <functional>

#include "mcdu/state/fixed_text.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// Entries of the list that are no legs.
constexpr const char *kEndOfPlan = "-EOF-", *kNoAlternate = "-NAF-", *kAlternateStart = "-ALO-",
                     *kAlternateGap = "-ALD-", *kAlternate = "-ALT-", *kEndOfAlternate = "-EAF-";

constexpr double kDiversionPace = 9.6;  // s for each NM of the way to the alternate

struct LegList {
  // Entry 1 is the waypoint passed last, entry 2 where the aircraft flies to; then come the rest of the plan, the
  // missed approach and the alternate section.
  List<LegRec> Entries;
  int PlanEnd = 0;  // the last entry before the missed approach
};

// Lists the plan in the working stores and changes nothing. Pseudo-waypoints need predictions that fit that plan.
LegList ListPlan(bool withPseudoWaypoints = true);

// The leg as a page lists it. The entry knows its place by how many legs follow it, for fixes that are passed and
// direct-tos change what comes before.
LegRec EntryOf(const List<LegRec>& legs, int row);

// The row of the plan that such an entry stands for: where several fit, the nearest to its place. 0: none fits.
int RowOfEntry(const List<LegRec>& legs, const LegRec& entry, const std::function<bool(int row)>& fits);

// That row of the plan is a gap before a gap, or the last fix once more, and is not listed. Never a last leg being
// flown.
bool IsRepeatedLeg(int row);

void RewriteIdent(Text<8>& ident);  // how the pilot reads the idents of intercepts and runways
