/*
 * Runs SearchAirways on small made-up networks and compares the fixes it leaves in
 * routes.AwySegment, joined to one string. Both ends of a step are in there, so a change of airway
 * shows its fix twice: "ABBC" is A to B, then B to C. A Case holds the layout and the expected
 * route, and Search builds the files and lists from it before it starts the walk.
 */
#include "mcdu/setup/airway_search.h"

#include <gtest/gtest.h>

#include "mcdu/state/routes.h"
#include "platform/clock.h"
#include "tests/airway_network.h"

namespace {

// Places are given in NM east and north of 1N 0E, where the earth is as good as flat. The flight goes 400 NM east.
struct Place {
  std::string ident;
  double east, north;

  // 60 NM make a degree, so 30 NM north is 1.5 degrees. This close to the equator the same divisor
  // does for the longitude.
  double Lat() const { return 1 + north / 60; }
  double Lon() const { return east / 60; }
  NavaidRec Airport() const { return {.Kind = "ICA", .Name = "", .Ident = ident, .Lat = Lat(), .Lon = Lon()}; }
};

struct Case {
  const char* what;
  std::vector<Place> fixes;  // behind A, which lies just east of the start
  // An airway lists its fixes in order. B' means the second fix named B, and a bar parts two
  // stretches that are not joined.
  std::vector<std::string> airways, departures, arrivals;
  std::string route;
  // Has an effect on the time limit only while the clock is set by hand.
  double secondsForStep = 0;
  std::vector<Place> beacons = {};  // of the navigation database
};

std::string Search(const Case& c) {
  const platform::TestFolder folder;
  example::Load();
  for (const Place& beacon : c.beacons)
    example::AddNavaid(example::Navaid("VOR", beacon.ident.c_str(), beacon.Lat(), beacon.Lon()));
  AirwayNetwork network;
  const Place first{"A", 5, 0};
  network.AddFix(first.ident, first.Lat(), first.Lon());
  for (const Place& fix : c.fixes) network.AddFix(fix.ident, fix.Lat(), fix.Lon());
  for (size_t i = 0; i < c.airways.size(); ++i) network.AddAirway("W" + std::to_string(i), c.airways[i]);
  network.Write();
  // Drops the fixes of the case before; the departures and arrivals must be added after this.
  routes = {};
  for (const std::string& fix : c.departures) routes.DepartureFixes.Add(fix);
  for (const std::string& fix : c.arrivals) routes.ArrivalFixes.Add(fix);
  // The search reports once for a step with walking set, and the clock moves on then. At 70 s a
  // step it stands at 70 after the first and 140 after the second, which is past the limit of 120,
  // so two steps remain.
  SearchAirways(Place{"FROM", 0, 0}.Airport(), Place{"TO", 400, 0}.Airport(), [&](const std::string&, bool walking) {
    if (walking) platform::Pass(static_cast<int64_t>(c.secondsForStep * 1e9));
  });
  std::string route;
  for (const AwyFixRec& fix : routes.AwySegment) route += fix.Ident.Str();
  return route;
}

using AirwaySearch = PlanTest;

TEST_F(AirwaySearch, ChoosesItsStepsAndEnds) {
  platform::ByHand({2024, 5, 31}, 0);
  // From A, B turns about 5 degrees with 300 NM left, C about 15 with 202, and D about 31 with 98.
  // C beats B because 202 is below 0.8 * 300 and its turn is below 20; D turns too much. F lies
  // behind the start, a turn of 180.
  const std::vector<Place> fan{{"B", 100, 6}, {"C", 200, 26}, {"D", 310, 40}, {"E", 120, 15}, {"F", -50, 0}};
  // E is 515 NM from A, beyond the longest step, but 420 from B.
  const std::vector<Place> line{{"B", 100, 0}, {"C", 200, 0}, {"D", 300, 0}, {"E", 520, 0}};
  // The walk first takes A B C, as C lies straight ahead. The way on to D leads back over B, so
  // the route is cut there and goes on from B.
  const std::vector<Place> spur{{"B", 100, 30}, {"C", 200, 0}, {"D", 380, 60}};
  // B and C lie abeam of each other, and the turns between them stay under 120 degrees, so the
  // walk goes to C and back to B before it ends.
  const std::vector<Place> abeam{{"B", 200, -30}, {"C", 200, 30}};
  const Case cases[] = {
      {"the straightest", fan, {"A D", "A E", "A B"}, {"A"}, {}, "AB"},
      {"a slight turn that gets much farther", fan, {"A D", "A C", "A B"}, {"A"}, {}, "AC"},
      {"never back", fan, {"A F"}, {"A"}, {}, ""},
      {"but to an arrival", fan, {"A B", "A F", "F B"}, {"A"}, {"F"}, "AF"},
      {"no step of 500 NM", line, {"A E"}, {"A"}, {"E"}, ""},
      {"a departure off the airways", line, {"A B", "B C"}, {"OFF", "A"}, {}, "ABBC"},
      {"the entry with the least turn", fan, {"A B", "F C"}, {"F", "A"}, {}, "AB"},
      {"two minutes at most", line, {"A B", "B C", "C D"}, {"A"}, {}, "ABBC", 70},
      {"a loop is dropped", abeam, {"A B", "B C", "C B"}, {"A"}, {}, "AB"},
      {"also one over a fix on the way", spur, {"A B C", "C B D"}, {"A"}, {"D"}, "ABBD"},
      {"also one over the entry", line, {"A B", "B A E"}, {"A"}, {"E"}, "AE"},
      {"a departure that ends at the arrival", line, {"A B", "B A"}, {"A"}, {"A"}, "A"},
      {"no step into the next stretch", line, {"A B | C D", "A | C D"}, {"A"}, {}, "AB"},
  };
  for (const Case& c : cases) EXPECT_EQ(Search(c), c.route) << c.what;
  platform::ByClock();
}

// The plan's origin lies far in the north, as it does for the way to an alternate.
TEST_F(AirwaySearch, GoesByNoNamesake) {
  const std::vector<Place> junction{{"B", 100, 0}, {"B", 100, 2000}, {"C", 200, 0}, {"D", 380, 0}};
  const std::vector<Place> entry{{"A", 5, 2000}, {"B", 100, 0}, {"C", 100, 2000}};
  // The B at 380 is nearest to the destination and is the arrival; the walk must pass the one at
  // 100 without stopping.
  const std::vector<Place> arrival{{"B", 100, 0}, {"B", 380, 0}, {"C", 200, 0}};
  // This C is too far away to be a departure, so the beacons near the start have to supply one.
  const std::vector<Place> far{{"B", 100, 0}, {"C", -2000, 0}, {"D", -1900, 0}};
  const std::vector<Place> ahead{{"B", 100, 0}, {"C", 200, 0}, {"D", 300, 0}};
  const std::vector<Place> nearStart{{"A", 5, 0}, {"C", 0, 10}};
  const Case cases[] = {
      {"of a junction", junction, {"A B", "B C", "C D"}, {"A"}, {"D"}, "ABBCCD"},
      {"of the entry", entry, {"A' C", "A B"}, {"A"}, {}, "AB"},
      {"of the arrival", arrival, {"A B", "B C", "C B'"}, {"A"}, {"B"}, "ABBCCB"},
      {"of an arrival off the airways", ahead, {"A B", "B C"}, {"A"}, {"B"}, "ABBC", 0, {{"B", 390, 0}}},
      {"of a departure off the airways", ahead, {"A B", "C D"}, {"C"}, {}, "AB", 0, nearStart},
      {"of a departure that is unknown", far, {"A B", "C D"}, {"C"}, {}, "AB", 0, {{"A", 5, 0}}},
      {"of a beacon near the start", far, {"C D"}, {}, {}, "", 0, {{"C", 0, 10}}},
  };
  for (const Case& c : cases) EXPECT_EQ(Search(c), c.route) << c.what;
}

}  // namespace
