#include "mcdu/setup/airway_search.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "mcdu/common/files/airway_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/airway_point.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/routes/airway_graph.h"
#include "mcdu/routes/airways.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "platform/clock.h"

namespace {

constexpr double kNearStart = 50;         // NM; where to join the airways without a departure
constexpr double kNearEnd = 80;           // NM; an arrival that begins farther out is not headed for
constexpr double kLongestStep = 500;      // NM
constexpr int kSharpestTurn = 120;        // deg
constexpr int kSlightTurn = 20;           // deg; worth making for a step that gets much farther
constexpr double kMuchFarther = 0.8;      // of the distance that remains
constexpr int32_t kCostOfDegree = 10000;  // NM; the turn decides, and the distance only between equal turns
constexpr float kLongestSearch = 120;     // s

template <class A, class B>
double Distance(const A& a, const B& b) {
  return GCDistance(a.Lat, a.Lon, b.Lat, b.Lon);
}

template <class A, class B>
double Course(const A& from, const B& to) {
  return CourseTo(from.Lat, from.Lon, to.Lat, to.Lon);
}

int32_t Cost(double distance, int turn) {
  return Whole(distance + kCostOfDegree * turn);
}

struct Choice {
  AwyEntryRec Node;
  bool Arrives = false;
};

// The straightest one, unless another gets much farther.
std::optional<Choice> BestOf(List<AwyEntryRec> connectors) {
  SortByScore(connectors);
  std::optional<Choice> best;
  for (const AwyEntryRec& connector : connectors) {
    const int32_t rest = connector.Score % kCostOfDegree, turn = connector.Score / kCostOfDegree;
    if (!best || (rest < kMuchFarther * (best->Node.Score % kCostOfDegree) && (turn < kSlightTurn || rest == 0))) {
      best = {connector, rest == 0};
    }
  }
  return best;
}

class Search {
 public:
  Search(const NavaidRec& start, const NavaidRec& end, const SearchProgress& progress)
      : start_(start), target_{end.Lat, end.Lon}, progress_(progress) {
    files_.ReadWhole();
  }

  std::vector<AirwayStep> Run() {
    routes.AwyEntries.Clear();
    progress_("ORIGIN", false);
    const std::vector<AirwayPoint> departures = Departures();
    progress_("DESTINATION", false);
    AimAtArrival();
    progress_("ENTRY", false);
    if (!departures.empty()) Walk(Entry(departures));
    routes.AwySegment.Clear();
    for (const AirwayStep& step : steps_) {
      for (const AwyFixRec& fix : step.Fixes) routes.AwySegment.Add(fix);
    }
    return std::move(steps_);
  }

 private:
  std::vector<AirwayPoint> OnAirways(const List<std::string>& idents) {
    std::vector<AirwayPoint> points;
    for (const std::string& ident : idents) {
      if (const auto point = FindAirwayPoint(files_.fixes, ident)) points.push_back(*point);
    }
    return points;
  }

  std::vector<AirwayPoint> Departures() {
    if (auto points = OnAirways(routes.DepartureFixes); !points.empty()) return points;
    NavsNear(start_.Lat, start_.Lon, kNearStart);
    routes.DepartureFixes.Clear();
    for (const NavaidRec& navaid : plan.FoundNavs) routes.DepartureFixes.Add(navaid.Ident.Str());
    return OnAirways(routes.DepartureFixes);
  }

  // The target moves from one arrival's first fix to the next while that brings it nearer to the start.
  void AimAtArrival() {
    double nearest = 10000;  // NM
    for (const AirwayPoint& point : OnAirways(routes.ArrivalFixes)) {
      if (Distance(target_, point.Fix) >= kNearEnd || Distance(start_, point.Fix) >= nearest) continue;
      nearest = Distance(start_, point.Fix);
      target_ = {point.Fix.Lat, point.Fix.Lon};
    }
  }

  AwyEntryRec Entry(const std::vector<AirwayPoint>& departures) const {
    const auto cost = [&](const AirwayPoint& point) {
      const double onward = GCCourse(point.Fix.Lat, point.Fix.Lon, target_.Lat, target_.Lon);
      return Cost(Distance(point.Fix, start_), std::abs(TurnAngle(Course(start_, point.Fix), onward)));
    };
    const AirwayPoint& best = *std::ranges::min_element(departures, {}, cost);
    AwyEntryRec entry;
    entry.Ident = best.Fix.Ident;
    entry.Lat = best.Fix.Lat;
    entry.Lon = best.Fix.Lon;
    entry.FixNo = best.FixNo;
    return entry;
  }

  void Walk(AwyEntryRec here) {
    while (const std::optional<Choice> next = Choose(here)) {
      const AwyEntryRec& node = next->Node;
      routes.AirwayFromFix = here.Ident.Str();
      routes.AirwayToFix = node.Ident.Str();
      FindAirway(files_, node.AirwayName.Full(), routes.AirwayFromFix, routes.AirwayToFix);
      const AirwayStep step{here, node.AirwayName, routes.AwySegment};  // a key in the pause may look up another one
      const int32_t fixNo = FindAirwayPoint(files_.fixes, routes.AirwayToFix).value_or(AirwayPoint{}).FixNo;
      progress_("CALC " + node.AirwayName.Str(), true);
      if (step.Fixes.Empty()) return;
      steps_.push_back(step);
      if (next->Arrives || node.Ident == here.Ident || DropLoopTo(node)) return;
      if (std::abs(platform::SecondsOfDay() - began_) >= kLongestSearch) return;
      here = node;
      here.FixNo = fixNo;
    }
  }

  std::optional<Choice> Choose(const AwyEntryRec& here) {
    routes.AwyEntries.Clear();
    BuildAirways(files_, here.FixNo, "");
    List<AwyEntryRec> connectors;
    for (AwyEntryRec node : routes.AwyEntries) {
      const double distance = Distance(node, here);
      if (distance >= kLongestStep) continue;
      if (std::ranges::count(routes.ArrivalFixes, node.Ident.Trim()) > 0) return Choice{node, true};
      const int turn = std::abs(TurnAngle(Course(here, node), Course(node, target_)));
      node.Score = Cost(Distance(node, target_), turn);
      if (turn < kSharpestTurn && distance != 0) connectors.Add(node);
    }
    return BestOf(std::move(connectors));
  }

  // From a node that it has left before the walk would take the same steps again. false: it has not been there.
  bool DropLoopTo(const AwyEntryRec& node) {
    const auto first = std::ranges::find_if(steps_, [&](const AirwayStep& step) {
      return step.From.Ident == node.Ident && step.From.Lat == node.Lat && step.From.Lon == node.Lon;
    });
    if (first == steps_.end()) return false;
    steps_.erase(first, steps_.end());
    return true;
  }

  const float began_ = platform::SecondsOfDay();
  const NavaidRec start_;
  struct {
    double Lat, Lon;
  } target_;
  const SearchProgress& progress_;
  AirwayFiles files_;
  std::vector<AirwayStep> steps_;
};

}  // namespace

std::vector<AirwayStep> SearchAirways(const NavaidRec& start, const NavaidRec& end, const SearchProgress& progress) {
  return Search(start, end, progress).Run();
}
