/*
 * Collects airway nodes that can be offered as the next piece of a route, either those around the
 * origin or those that the airways reach from a given fix. Each lookup clears routes.AwyEntries,
 * gathers its finds in a local list, and hands that list over only when it holds something. On the
 * way the list is also written to a file if a marker file asks for it. Entries around the origin
 * are scored here, while the others are found and ranked by AirwayWalk.
 */
#include "mcdu/routes/airway_choices.h"

#include <cmath>
#include <string>
#include <utility>

#include "mcdu/common/files/airway_files.h"
#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/routes/airway_graph.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kEntryRange = 120;       // NM from the origin
constexpr double kNearOrigin = 20;        // NM; within it the turn does not count
// Distances stay below 120, so one degree of turn outweighs them.
constexpr double kScorePerDegree = 1000;  // more than any distance in range

std::string PublishedFile() {
  return settings.DataDir + "awy.tmp";
}

// The existence of "qm.txt" is the request; without it nothing is written or counted. Publishing
// starts at row first: 0 if the list has a start fix there, otherwise 1.
void Publish(const List<AwyEntryRec>& candidates, int first) {
  if (!FileExists(settings.DataDir + "qm.txt")) return;
  List<LegRec> legs(candidates.Last());
  for (int i = first; i <= candidates.Last(); ++i) {
    const AwyEntryRec& entry = candidates[i];
    legs[i].Type = entry.Kind.Trim();
    legs[i].Ident = entry.Ident.Trim();
    legs[i].Lat = entry.Lat;
    legs[i].Lon = entry.Lon;
    // An entry point belongs to no airway, so its Name and Extra stay as the new leg has them.
    if (entry.Kind == "E") continue;
    legs[i].Name = entry.AirwayName.Trim();
    legs[i].Extra = entry.EndFlag ? -1 : 0;
  }
  WriteLegs(PublishedFile(), legs, first);
  // The counter moves only after the file is written, so a program that watches it finds the new
  // list.
  predictions.CountPlanChange();
  WritePlanCounter(predictions.PlanCounter + 2);
  fsRequest();
}

void Offer(List<AwyEntryRec> candidates) {
  routes.AwyEntries = std::move(candidates);
  side.AwyPage = 1;
  ShowPage("AIRWAYS");
}

AwyEntryRec EntryPoint(const AwyFixRec& fix, double distance) {
  // The change of course at the fix when flying from the origin over it to the destination.
  const int turn = TurnAngle(CourseTo(SetData.OrigLat, SetData.OrigLon, fix.Lat, fix.Lon),
                             CourseTo(fix.Lat, fix.Lon, SetData.DestLat, SetData.DestLon));
  AwyEntryRec entry;
  entry.Ident = fix.Ident;
  entry.Lat = fix.Lat;
  entry.Lon = fix.Lon;
  entry.EndFlag = true;
  entry.Kind = "E";
  entry.Dist = distance;
  entry.Turn = turn;
  // At 60 NM with a turn of -15 the score is 60 + 15000 = 15060; at 12 NM with a turn of 90 it is
  // just 12.
  entry.Score = Whole(distance < kNearOrigin ? distance : distance + kScorePerDegree * std::abs(turn));
  entry.Text =
      std::string(fix.Ident.Full()) + " > " + SignedText(std::floor(distance)) + " NM " + SignedText(turn) + " X";
  return entry;
}

List<AwyEntryRec> EntryPoints() {
  List<AwyEntryRec> found;
  AirwayFixes fixes;
  const GeoPosition origin(SetData.OrigLat, SetData.OrigLon);
  for (int32_t fixNo = 1; fixNo < fixes.Count(); ++fixNo) {
    const auto fix = fixes.Fix(fixNo);
    if (!fix || fix->Kind != "X") continue;
    const double distance = origin.DistanceTo({fix->Lat, fix->Lon});
    if (distance < kEntryRange) found.Add(EntryPoint(*fix, distance));
  }
  return found;
}

void WalkFromFix(AirwayWalk& walk, int32_t fixNo) {
  AirwayFiles files;
  AirwayRecords<AwyFixIndexRec> uses("cdu.awo");
  // Relies on the index records of a fix standing together, so that the walk can start at the
  // first one and stop after the last.
  int32_t record = FirstRecordNotBefore(uses, [&](const AwyFixIndexRec& use) { return use.Fix < fixNo; });
  for (; record <= uses.Count(); ++record) {
    const int32_t pointRecord = uses.At(record).value_or(AwyFixIndexRec{}).PointRecord;
    // The end of the group is judged by the point itself, not by the Fix in the index record.
    if (files.points.At(pointRecord).value_or(AwyPointRec{}).Fix != fixNo) break;
    walk.From(files, pointRecord);
  }
}

}  // namespace

void ShowAirways() {
  routes.AwyEntries.Clear();
  if (List<AwyEntryRec> candidates = EntryPoints(); !candidates.Empty()) {
    SortByScore(candidates);
    // Sorted before this, so the file has the entries in the order of the page. Row 0 is not in
    // use here.
    Publish(candidates, 1);
    Offer(std::move(candidates));
  }
}

void InsertAirway(int32_t startFix, std::string_view target) {
  routes.AwyEntries.Clear();
  const auto start = startFix > 0 ? AirwayFixes().Fix(startFix) : std::nullopt;
  if (!start) return;
  List<AwyEntryRec> candidates;
  AirwayWalk walk(candidates, *start, target, 0, true);
  WalkFromFix(walk, startFix);
  // Has to come before Rank, which can append a "DIRECT." entry even to a list without finds.
  if (candidates.Empty()) return;
  // Rank reorders the rows and may add an entry without a position, so publishing comes first.
  Publish(candidates, 0);  // the start fix first, then in the order of the walks
  walk.Rank();
  Offer(std::move(candidates));
}

void RemovePublishedAirways() {
  // Only the file goes; routes.AwyEntries and the plan counter stay as they are.
  platform::Delete(PublishedFile());
}
