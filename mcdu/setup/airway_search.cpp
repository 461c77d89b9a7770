#include "mcdu/setup/airway_search.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <set>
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

constexpr double kNearStart = 50;          // NM; where to join the airways without a departure
constexpr double kNearEnd = 80;            // NM; an arrival that begins farther out is not headed for
constexpr double kLongestProcedure = 500;  // NM, with its transition
constexpr double kLongestStep = 500;       // NM
constexpr int kSharpestTurn = 120;         // deg
constexpr int kSlightTurn = 20;            // deg; worth making for a step that gets much farther
constexpr double kMuchFarther = 0.8;       // of the distance that remains
constexpr int32_t kCostOfDegree = 10000;   // NM; the turn decides, and the distance only between equal turns
constexpr float kLongestSearch = 120;      // s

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
      : start_(start), end_(end), target_{end.Lat, end.Lon}, progress_(progress) {
    files_.ReadWhole();
  }

  std::vector<AirwayStep> Run() {
    routes.AwyEntries.Clear();
    progress_("ORIGIN", false);
    const std::vector<AirwayPoint> departures = Departures();
    progress_("DESTINATION", false);
    AimAtArrival();
    progress_("ENTRY", false);
    if (!departures.empty()) {
      const AirwayPoint entry = Entry(departures);
      Walk(entry);
      if (steps_.empty() && IsArrival(entry.Fix)) BeginStep("", entry.Fix);
    }
    routes.AwySegment.Clear();
    for (const AirwayStep& step : steps_) {
      for (const AwyFixRec& fix : step.Fixes) routes.AwySegment.Add(fix);
    }
    return std::move(steps_);
  }

 private:
  // The fixes that the idents mean at an airport, as far as they lie on the airways and within the range (NM).
  std::vector<AirwayPoint> OnAirways(const List<std::string>& idents, const NavaidRec& airport, double range) {
    std::vector<AirwayPoint> points;
    for (const std::string& ident : idents) {
      const auto point = FindAirwayPoint(files_.fixes, ident, airport.Lat, airport.Lon);
      if (!point || Distance(point->Fix, airport) >= range) continue;
      if (BeyondNearestNavaid(point->Fix, airport.Lat, airport.Lon) <= kSameFixWithin) points.push_back(*point);
    }
    return points;
  }

  std::vector<AirwayPoint> Departures() {
    if (auto points = OnAirways(routes.DepartureFixes, start_, kLongestProcedure); !points.empty()) return points;
    NavsNear(start_.Lat, start_.Lon, kNearStart);
    routes.DepartureFixes.Clear();
    for (const NavaidRec& navaid : plan.FoundNavs) routes.DepartureFixes.Add(navaid.Ident.Str());
    return OnAirways(routes.DepartureFixes, start_, kNearStart);
  }

  // The target moves from one arrival's first fix to the next while that brings it nearer to the start.
  void AimAtArrival() {
    arrivals_ = OnAirways(routes.ArrivalFixes, end_, kLongestProcedure);
    double nearest = 10000;  // NM
    for (const AirwayPoint& point : arrivals_) {
      if (Distance(target_, point.Fix) >= kNearEnd || Distance(start_, point.Fix) >= nearest) continue;
      nearest = Distance(start_, point.Fix);
      target_ = {point.Fix.Lat, point.Fix.Lon};
    }
  }

  AirwayPoint Entry(const std::vector<AirwayPoint>& departures) const {
    const auto cost = [&](const AirwayPoint& point) {
      const double onward = GCCourse(point.Fix.Lat, point.Fix.Lon, target_.Lat, target_.Lon);
      return Cost(Distance(point.Fix, start_), std::abs(TurnAngle(Course(start_, point.Fix), onward)));
    };
    return *std::ranges::min_element(departures, {}, cost);
  }

  void Walk(AirwayPoint here) {
    std::set<int32_t> left;  // from such a node the walk would take the same steps again
    while (left.insert(here.FixNo).second) {
      const std::optional<Choice> next = Choose(here);
      if (!next) return;
      const AwyEntryRec& node = next->Node;
      FindAirway(files_, node.AirwayName.Full(), StartAt(here.Fix), node.Ident.Trim());
      const AirwayStep step{node.AirwayName, routes.AwySegment};  // a key in the pause may look up another one
      progress_("CALC " + node.AirwayName.Str(), true);
      if (step.Fixes.Empty()) return;
      Take(step);
      if (next->Arrives || std::abs(platform::SecondsOfDay() - began_) >= kLongestSearch) return;
      const AwyFixRec& reached = step.Fixes[step.Fixes.Last()];
      here = FindAirwayPoint(files_.fixes, reached.Ident.Trim(), reached.Lat, reached.Lon).value_or(AirwayPoint{});
    }
  }

  std::optional<Choice> Choose(const AirwayPoint& here) {
    routes.AwyEntries.Clear();
    BuildAirways(files_, here.FixNo, "");
    List<AwyEntryRec> connectors;
    for (AwyEntryRec node : routes.AwyEntries) {
      const double distance = Distance(node, here.Fix);
      if (distance >= kLongestStep || node.Ident == here.Fix.Ident) continue;
      if (IsArrival(node)) return Choice{node, true};
      const int turn = std::abs(TurnAngle(Course(here.Fix, node), Course(node, target_)));
      node.Score = Cost(Distance(node, target_), turn);
      if (turn < kSharpestTurn && distance != 0) connectors.Add(node);
    }
    return BestOf(std::move(connectors));
  }

  template <class Fix>
  bool IsArrival(const Fix& fix) const {
    return std::ranges::any_of(arrivals_, [&](const AirwayPoint& arrival) {
      return arrival.Fix.Ident == fix.Ident && Distance(arrival.Fix, fix) < kSameFixWithin;
    });
  }

  // Adds the step to the route. Where it comes to a fix of the route, the loop since then is dropped.
  void Take(const AirwayStep& step) {
    bool begun = false;
    for (int i = 2; i <= step.Fixes.Last(); ++i) {
      if (!begun) BeginStep(step.Airway, step.Fixes[i - 1]);
      begun = !CutBackTo(step.Fixes[i]);
      if (begun) steps_.back().Fixes.Add(step.Fixes[i]);
    }
  }

  void BeginStep(const Text<10>& airway, const AwyFixRec& from) {
    steps_.push_back({airway, {}});
    steps_.back().Fixes.Add(from);
  }

  // Ends the route at the fix. false: it does not pass there.
  bool CutBackTo(const AwyFixRec& fix) {
    for (auto step = steps_.begin(); step != steps_.end(); ++step) {
      for (int place = 1; place <= step->Fixes.Last(); ++place) {
        if (!IsSameFix(step->Fixes[place], fix)) continue;
        step->Fixes.Resize(place);
        steps_.erase(place == 1 ? step : step + 1, steps_.end());
        return true;
      }
    }
    return false;
  }

  const float began_ = platform::SecondsOfDay();
  const NavaidRec start_, end_;
  struct {
    double Lat, Lon;
  } target_;
  const SearchProgress& progress_;
  AirwayFiles files_;
  std::vector<AirwayPoint> arrivals_;
  std::vector<AirwayStep> steps_;
};

}  // namespace

std::vector<AirwayStep> SearchAirways(const NavaidRec& start, const NavaidRec& end, const SearchProgress& progress) {
  return Search(start, end, progress).Run();
}
