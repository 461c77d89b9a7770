// Where the airways lead from a fix: the node fixes ahead on each of them, and how well each leads to the destination.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "mcdu/common/files/airway_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// NM between two records that have a position.
template <class A, class B>
double Distance(const A& a, const B& b) {
  return GCDistance(a.Lat, a.Lon, b.Lat, b.Lon);
}

// Appends to routes.AwyEntries the node fixes that the airways through startFix (AirwayPoint.FixNo; 0 or less: nothing
// happens) lead to, each with its airway, and sorts the list by Score. FixNo of such an entry is startFix, not its own.
// target: empty for all; "-" and a name for that airway alone; an ident for that fix alone, and then "DIRECT." to it as
// the last entry. No events run meanwhile.
void BuildAirways(int32_t startFix, std::string_view target);
void BuildAirways(AirwayFiles& files, int32_t startFix, std::string_view target);

// The steps of it, for a caller that finds the start fix's points itself.
class AirwayWalk {
 public:
  // The candidates get fixNo as their FixNo. They are scored only if `scored`, by the turn at the row before the last
  // one of plan.RouteExtra.
  AirwayWalk(List<AwyEntryRec>& candidates, const AwyFixRec& start, std::string_view target, int32_t fixNo,
             bool scored);

  void From(AirwayFiles& files, int32_t pointRecord);  // along that point's airway to the end of the stretch
  void Rank();                                         // when all walks are done and have found something

 private:
  AwyEntryRec Candidate(const AwyFixRec& fix, std::string_view airway) const;
  bool Wanted(const AwyFixRec& fix, std::string_view airway) const;
  void Rate(AwyEntryRec& entry, double toDestination, double along) const;

  List<AwyEntryRec>& candidates_;
  AwyFixRec start_;
  std::string airway_, ident_;  // what the target limits the list to; empty = no limit
  int32_t fixNo_;
  bool scored_;
};

// By rising Score. Equal scores do not keep their order, but always come out in the same one.
void SortByScore(List<AwyEntryRec>& candidates);
