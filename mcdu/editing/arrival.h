// The arrival in the plan: approach with runway and missed approach, via, STAR and its transition. Whoever wants ERASE
// to undo a change begins the modification first. During a go-around the new arrival goes behind the hold and a gap.
#pragma once

#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// The approach of this name in routes.ApprListAll takes the place of the one in the plan, and its runway's ILS is kept
// for the landing. A STAR that does not serve that runway is taken out and leaves a gap. false: no runway is known for
// it, and only the name has been stored.
bool InsertApproach(const std::string& name);

// Each takes the place of the one in the plan. A name that routes.ApprViaList or routes.ProcTransList does not hold is
// stored and adds no legs; an empty one stands for none.
void InsertVia(const std::string& name);
void InsertStarTransition(const std::string& name);

void InsertStar(const ProcRec& star);  // the plan has none
void RemoveStar();                     // and its transition

// STAR, approach, via, missed approach and ILS. With the runway the plan ends at the airport again.
enum class ArrivalRunway { stays, goes };
void RemoveArrival(ArrivalRunway runway);

// Finds the ILS of the destination's runway, or none without an approach, and has it tuned. No file holds it: whoever
// brings a flight back with its approach calls this. Does nothing on the secondary plan.
void LookUpArrivalIls();

// The missed approach of a flight that comes back with the name of its approach, where it has lost it: only presets
// hold one. Changes nothing else. A saved route has no such name, and so none.
void SupplyMissedApproach(List<LegRec>& missed, const SetDataRec& data);
