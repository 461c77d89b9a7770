// The rows of the ROUTE page (plan.RouteExtra) and the legs that they produced, kept in step.
#pragma once

#include <functional>
#include <string_view>

#include "mcdu/state/records.h"

constexpr int16_t kSidTransitionBit = 2;  // of LegRec.Kind and SetData.ProcFlags

// RowTag of a row that is no SID's, and Kind of its legs.
constexpr int16_t TagOfRow(int row) {
  return static_cast<int16_t>(kKindsPerAirway * row);
}

// Removes the legs that an editor has marked by a blank ident, with the discontinuities around an approach, and merges
// equal neighbours. A row above 0: the legs of this ROUTE row and of all later ones go first.
void RemoveEmptyRouteExtra(int row);

// Marks the legs that fit and removes them in that way.
void RemoveLegsIf(const std::function<bool(const LegRec&)>& fits);

// Puts the two rows of SetData.SidName, whose legs are in the plan, before the others.
void InsertSidRows();

// Removes or corrects the rows whose legs have gone, and renumbers the others with their legs.
void CleanUpRouteExtra();

// Drops the blank row and the direct row behind it when a SID already ends at the direct row's fix.
void CheckforLink(int row, std::string_view fix);
