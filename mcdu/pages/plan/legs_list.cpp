#include <cstdint>
#include <string>
#include <utility>

#include "mcdu/editing/direct_to.h"
#include "mcdu/flightplan/leg_list.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/plan/legs.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

std::string LegsRowText(const LegRec& leg) {
  if (IsDiscontinuity(leg)) return "---F-PLN DISCONTINUITY";
  Text<8> ident = leg.Ident;
  RewriteIdent(ident);
  std::string text = (IsMovedAbeam(leg) ? "AB" : "") + PlainText(ident.Str());
  // The display font has the overfly mark in the place of "y". A full ident leaves no room for it.
  if (Contains(leg.Name, kOverflyMark) && ident[7] == ' ') text += "y";
  return text;
}

void ListLegs() {
  for (int row = 1; row <= plan.FlightLegs.Last();) {
    if (IsRepeatedLeg(row)) {
      RemoveLeg(row);
    } else {
      ++row;
    }
  }
  LegList listed = ListPlan(!side.DirToMode);
  screen.PlanLegs = std::move(listed.Entries);
  SetData.PlanEndLeg = static_cast<int16_t>(listed.PlanEnd);
}
