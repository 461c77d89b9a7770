/*
 * Follows airways forward from a start fix and ranks the nodes they pass by how well they lead to
 * the destination. BuildAirways scans the points for the start fix and lets From walk on from each
 * match to the end of its stretch. The walks add to one shared list, which is also how repeated
 * finds are noticed. Rate gives promising nodes a distance, a cost and a turn, and Rank, called
 * once after the last walk, turns these into scores and sorts. The destination comes from SetData
 * and the reference for the turn from plan.RouteExtra, so both must be set before a scored walk.
 */
#include "mcdu/routes/airway_graph.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kFarthest = 10000;  // NM
constexpr double kNoTurn = 999, kNoDistance = 99999;
constexpr int32_t kNoScore = 99999999;
constexpr double kTurnBand = 10;          // deg; within one band the distance decides
constexpr double kScorePerBand = 100000;  // more than any distance
constexpr double kAlmostThere = 100;      // NM from the destination; the turn no longer counts

template <class A>
double ToDestination(const A& a) {
  return GCDistance(a.Lat, a.Lon, SetData.DestLat, SetData.DestLon);
}

void Score(AwyEntryRec& entry) {
  // A blank Text marks an entry that Rate never touched; the huge score sends it behind the rated
  // ones.
  if (entry.Text.Blank()) {
    entry.Turn = kNoTurn;
    entry.Dist = kNoDistance;
    entry.Score = kNoScore;
    return;
  }
  // Turns of 0 to 9 degrees add nothing, and 25 degrees are band 2 and add 200000.
  const double forTurn = std::abs(std::floor(entry.Turn / kTurnBand)) * kScorePerBand;
  // With a turn of 25, Dist 150 and Cost 500 give 200150, as 500 / 3 exceeds 150. Dist 80 and Cost
  // 500 give 80. Dist 300 and Cost 800 give 200800, as 800 / 3 is below 300.
  if (entry.Cost / 3 > entry.Dist) {
    entry.Score = Whole(entry.Dist < kAlmostThere ? entry.Dist : forTurn + entry.Dist);
  } else {
    entry.Score = Whole(forTurn + std::floor(entry.Cost));
  }
}

}  // namespace

void BuildAirways(int32_t startFix, std::string_view target) {
  AirwayFiles files;
  BuildAirways(files, startFix, target);
}

void BuildAirways(AirwayFiles& files, int32_t startFix, std::string_view target) {
  if (startFix <= 0) return;
  const auto start = files.fixes.Fix(startFix);
  if (!start) return;
  AirwayWalk walk(routes.AwyEntries, *start, target, startFix, plan.RouteExtra.Last() > 1);
  // "cdu.awo" would spare this scan, but it has no room for the fixes above 32767.
  std::string fixField;
  // Comparing raw bytes spares decoding each record. It works only while Fix is the first field of
  // a point record and PutField writes an int32_t just as the file holds it.
  PutField(fixField, startFix);
  for (int32_t record = 1; record <= files.points.Count(); ++record) {
    if (files.points.Bytes(record).starts_with(fixField)) walk.From(files, record);
  }
  // On an empty list Rank would still add "DIRECT." for an ident.
  if (!routes.AwyEntries.Empty()) walk.Rank();
}

AirwayWalk::AirwayWalk(List<AwyEntryRec>& candidates, const AwyFixRec& start, std::string_view target, int32_t fixNo,
                       bool scored)
    : candidates_(candidates), start_(start), fixNo_(fixNo), scored_(scored) {
  // "-L9" limits the walks to airway L9, and "WPA" limits the finds to that fix. An empty target
  // leaves both limits empty.
  if (target.starts_with('-')) {
    airway_ = TrimEnd(target.substr(1));
  } else {
    ident_ = TrimEnd(target);
  }
}

void AirwayWalk::From(AirwayFiles& files, int32_t pointRecord) {
  const AwyPointRec first = files.points.At(pointRecord).value_or(AwyPointRec{});
  if (first.EndMark == "X") return;  // what follows is another stretch
  const int16_t airway = first.Airway;
  const std::string name = files.names.At(airway).value_or(AwyIndexRec{}).Name.Str();
  if (name.empty() || (!airway_.empty() && name != airway_)) return;

  double along = 0, nearest = kFarthest;
  bool nodePassed = false;
  const int32_t lastRecord = files.RunOf(airway).last;
  for (int32_t record = pointRecord + 1; record <= lastRecord; ++record) {
    const auto point = files.points.At(record);
    // The start goes into row 0 ahead of the finds. Later walks meet a filled list and leave it
    // alone.
    if (candidates_.Empty()) candidates_[0] = Candidate(start_, "");
    // A point without a fix is passed over, but it can still end the stretch.
    if (point && point->Fix <= 0) {
      if (point->EndMark == "X") break;
      continue;
    }
    // An unreadable record, a point of another airway or an unreadable fix ends the walk.
    const auto fix = point && point->Airway == airway ? files.fixes.Fix(point->Fix) : std::nullopt;
    if (!fix) break;
    if (fix->Kind == "X") {
      along += nodePassed ? Distance(*fix, candidates_[candidates_.Last()]) : Distance(*fix, start_);
      nodePassed = true;
      if (Wanted(*fix, name)) {
        AwyEntryRec& entry = candidates_[candidates_.Add(Candidate(*fix, name))];
        // Rated only if nearer to the destination than the nodes rated before on this walk: of
        // nodes at 300, 320 and 250 NM, the first and third. The others stay in the list unrated.
        if (scored_ && point->NodeMark == "X" && ToDestination(*fix) < nearest) {
          nearest = ToDestination(*fix);
          Rate(entry, nearest, along);
        }
      }
    }
    // Tested last, because the point that ends a stretch still belongs to it.
    if (point->EndMark == "X") break;
  }
  // Publish passes this on as Extra. If the walk added nothing, the flag falls on the entry that
  // was last already.
  candidates_[candidates_.Last()].EndFlag = true;
}

void AirwayWalk::Rank() {
  for (AwyEntryRec& entry : candidates_) Score(entry);
  SortByScore(candidates_);
  side.AwyPage = 1;
  if (ident_.empty()) return;
  // Added after the sorting, so it stays last whatever the scores are.
  AwyEntryRec direct;
  direct.Text = "DIRECT." + ident_ + ">";
  candidates_.Add(direct);
}

AwyEntryRec AirwayWalk::Candidate(const AwyFixRec& fix, std::string_view airway) const {
  AwyEntryRec entry;
  entry.Ident = fix.Ident;
  entry.AirwayName = airway;
  entry.Lat = fix.Lat;
  entry.Lon = fix.Lon;
  // Stays blank until Rate fills it, which is how Score tells the two apart.
  entry.Text = "";
  entry.Turn = kNoTurn;
  entry.Kind = "A";
  entry.FixNo = fixNo_;
  return entry;
}

// The same ident on another airway is a separate find; only the pair of ident and airway name must
// be new.
bool AirwayWalk::Wanted(const AwyFixRec& fix, std::string_view airway) const {
  if (!ident_.empty() && fix.Ident != ident_) return false;
  return std::none_of(candidates_.begin(), candidates_.end(),
                      [&](const AwyEntryRec& entry) { return entry.Ident == fix.Ident && entry.AirwayName == airway; });
}

void AirwayWalk::Rate(AwyEntryRec& entry, double toDestination, double along) const {
  // BuildAirways asks for scores only when Last() is above 1, so this row is then at least 1.
  const RouteExtraRec& from = plan.RouteExtra[plan.RouteExtra.Last() - 1];
  const double onward = CourseTo(entry.Lat, entry.Lon, SetData.DestLat, SetData.DestLon);
  const double direct = CourseTo(from.Lat, from.Lon, SetData.DestLat, SetData.DestLon);
  // How far the entry lies off the direct course to the destination, seen from that row. The text
  // keeps the sign; Turn does not.
  const int turn = TurnAngle(CourseTo(from.Lat, from.Lon, entry.Lat, entry.Lon), direct);
  entry.Dist = toDestination;
  // The start's own distance to the destination is the same for all entries of this walk object.
  // With 200 NM to go, 450 from the start and 260 along, Cost is 910.
  entry.Cost = toDestination + ToDestination(start_) + along;
  entry.Turn = std::abs(turn);
  entry.Text = entry.AirwayName.Str() + "." + std::string(entry.Ident.Full()) + " > " + Format(toDestination, "0.0") +
               "NM " + NumText(TurnAngle(onward, direct)) + "DEG" + NumText(turn);
}

void SortByScore(List<AwyEntryRec>& candidates) {
  for (auto first = candidates.begin(); first != candidates.end(); ++first) {
    for (auto later = first + 1; later != candidates.end(); ++later) {
      // Swapping at once can carry an entry past its equals: scores 2a, 2b, 1 come out as 1, 2b,
      // 2a.
      if (later->Score < first->Score) std::swap(*first, *later);
    }
  }
}
