// Ordinary flights over the sample data, from the take-off to the landing: each lands on its runway, passes every fix,
// keeps its limits and is predicted in time.
//
// The ordinary run flies a few. MCDU_WHOLE_FLEET=1 adds every company route, and found routes to every approach;
// tools/fly_fleet flies them all and sums their figures up.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <memory>
#include <ostream>
#include <string>
#include <utility>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "tests/mutator.h"
#include "tests/rig.h"

namespace {

struct Trip {
  std::string route;  // a company route, or two airports for the route finder
  std::string level;
  std::string approach = {}, star = {};  // none: the route as it comes
  std::string runway = {}, sid = {};

  std::string Name() const {
    std::string name = route + "_" + level;
    for (const std::string& part : {runway, sid, star, approach}) name += part.empty() ? "" : "_" + part;
    std::erase(name, '/');
    return name;
  }
};

void PrintTo(const Trip& trip, std::ostream* out) {
  *out << trip.Name();
}

// The largest of some values, and where it was met.
struct Worst {
  double value = 0;
  std::string where = "-";

  void Note(double now, const std::string& place) {
    if (now > value) *this = {now, place};
  }
};

class Fleet : public Unit, public testing::WithParamInterface<Trip> {
 protected:
  void SetFlightUp(const Trip& trip) {
    settings.UseOpenGL = false;  // drawing would take most of the time
    Press("INIT");
    if (trip.route.find('/') == std::string::npos) {
      Enter(trip.route, "L1");
    } else {
      Enter(trip.route, "R1"), Press("L1"), Pass(2);
    }
    Enter("30", "L5");
    Enter(trip.level, "L6");
    if (!trip.runway.empty()) {
      Departures(), Choose(trip.runway);
      if (!trip.sid.empty()) Choose(trip.sid);
      Press("R6");
    }
    if (!trip.approach.empty()) {
      Arrivals(), Choose(trip.approach);
      if (!trip.star.empty()) Choose(trip.star);
      Press("R6");
    }
    CloseGaps();
    Press("INIT"), Press("NEXT PAGE"), Enter("112/28", "R1");
    LineUp();
  }

  // Flies until the wheels touch, and takes the figures.
  void Fly() {
    constexpr int kRate = 16;                             // simulated seconds in one of the clock
    constexpr double kCycle = 0.1;                        // s of the clock
    constexpr double kLongest = 4 * 3600, kLiftOff = 60;  // s
    server->Put<uint16_t>(0x0C1A, kRate * 256);
    server->Put<int16_t>(0x088C, 16000);
    for (; time < kLiftOff || !standIn->OnGround(); time += kCycle * kRate) {
      ASSERT_LT(time, kLongest) << standIn->ToText() << "\n" << Plan(SetData.ActiveLeg);
      Pass(kCycle);
      if (standIn->OnGround()) continue;
      NoteFixes();
      NoteLowerLimit();
      NoteSpeed();
      NoteClimb();
    }
  }

  Worst aside;      // NM from a fix, beyond what its turn takes
  Worst high, low;  // ft beyond an altitude limit
  Worst fast;       // kt above a speed limit
  Worst late;       // s that a point of the climb was predicted too late

 private:
  void CloseGaps() {
    for (int gaps = 0; gaps < 3 && Plan().find("---") != std::string::npos; ++gaps) {
      Press("F-PLN");
      for (int i = 0; i < 60 && !Left(3).starts_with("---F-PLN"); ++i) Press("DOWN");
      while (Scratchpad() != "CLR") Press("CLR");
      Press("L3"), Press("EXEC");
    }
  }

  void LineUp() {
    start.latitude = SetData.OrigLat;
    start.longitude = SetData.OrigLon;
    if (SetData.OrigRwyCourse != 0) start.heading = SetData.OrigRwyCourse;
    start.airports = {{SetData.OrigLat, SetData.OrigLon, SetData.OrigElevation},
                      {SetData.DestLat, SetData.DestLon, SetData.DestElevation}};
    standIn = std::make_unique<simulator::Aircraft>(*server, start);
    Press("F-PLN"), Pass(5);
  }

  void NoteFixes() {
    for (; passed + 1 < SetData.ActiveLeg; ++passed) {
      const LegRec& leg = plan.FlightLegs[passed + 1];
      const std::string ident = leg.Ident.Str();
      if (flight.FlightPhase == kClimbPhase) Reach(ident);
      if (HasPosition(leg)) aside.Note(DistanceTo(PointOf(leg)) - TurnRoom(passed + 1), ident);
      if (leg.Speed < 0) fast.Note(standIn->Ias() + leg.Speed, ident);
      if (!HasConstraint(leg) || leg.Code & kLegAltitude) continue;
      if (!(leg.Code & kLegAboveToo)) high.Note(standIn->Altitude() + leg.AltCstr, ident);
      if (!(leg.Code & kLegBelow)) lowerLimit = leg, nearest = INFINITY;
    }
  }

  // A lower limit counts for as long as the aircraft comes nearer to its fix, also in the turn.
  void NoteLowerLimit() {
    const double distance = DistanceTo(PointOf(lowerLimit));
    nearest = distance < nearest ? distance : 0;
    if (nearest > 0) low.Note(-lowerLimit.AltCstr - standIn->Altitude(), lowerLimit.Ident.Str());
  }

  // NM before its fix at which the leg may end.
  double TurnRoom(int row) const {
    constexpr double kSharpest = 120;  // deg
    const LegRec &leg = plan.FlightLegs[row], &next = plan.FlightLegs[row + 1];
    if (!HasPosition(next)) return 0;
    const double turn = AngleDiff(Course(PointOf(leg), PointOf(next)), leg.InbdCourse / 10.0 + 180);
    return TurnRadius() * TanD(std::min(std::abs(turn), kSharpest) / 2);
  }

  void NoteSpeed() {
    const bool climbs = flight.FlightPhase == kClimbPhase;
    if (standIn->Altitude() >= (climbs ? SetData.SpdLimAlt : CduData.SpeedLimitAlt)) return;
    fast.Note(standIn->Ias() - (climbs ? SetData.SpdLimSpeed : CduData.SpeedLimit), "(LIM)");
  }

  // The times to go count from the run that gave them. In real time there is one every minute.
  void NoteClimb() {
    constexpr double kBetweenRuns = 60;  // s
    if (standIn->Altitude() > SetData.SpdLimAlt) Reach("(LIM)");
    if (flight.FlightPhase == kCruisePhase) Reach("(T/C)");
    if (flight.FlightPhase != kClimbPhase || predictions.PredictionsDue) return;
    if (std::exchange(runAsked, false)) {
      for (int i = SetData.ActiveLeg; i <= plan.FlightLegs.Last(); ++i) Foresee(plan.FlightLegs[i]);
      for (const LegRec& point : predictions.PublishedPseudoLegs) {
        if (point.AltCstr > 0) Foresee(point);  // the descent's limit has a negative one
      }
    } else if (time >= nextRun) {
      predictions.PredictionsDue = runAsked = true;
      nextRun = time + kBetweenRuns;
    }
  }
  void Foresee(const LegRec& point) {
    double& latest = foreseen[point.Ident.Str()];
    latest = std::max(latest, time + point.Eta * 10);
  }
  void Reach(const std::string& ident) {
    late.Note(foreseen[ident] - time, ident);
    foreseen.erase(ident);
  }

  double time = 0;     // s since the take-off began
  int passed = 0;      // last leg whose end has been noted
  LegRec lowerLimit;   // the last of these that has one
  double nearest = 0;  // NM from its fix; 0 = left behind
  double nextRun = 0;
  bool runAsked = false;
  std::map<std::string, double> foreseen;  // the latest time that has been predicted for each point ahead
};

TEST_P(Fleet, FliesFromRunwayToRunway) {
  SetFlightUp(GetParam());
  const std::string planned = Plan();
  ASSERT_THAT(planned, testing::Not(testing::HasSubstr("---")));
  ASSERT_NO_FATAL_FAILURE(Fly());
  const List<LegRec>& legs = plan.FlightLegs;
  Worst off;
  off.Note(DistanceTo(PointOf(legs[legs.Last()])), legs[legs.Last()].Ident.Str());

  std::printf("figures");
  for (const Worst& worst : {off, aside, fast, high, low, late})
    std::printf(" %.2f %s", worst.value, worst.where.c_str());
  std::printf("\n");
  SCOPED_TRACE(planned);
  EXPECT_EQ(Plan(), planned);
  EXPECT_GE(SetData.ActiveLeg, legs.Last() - 1);
  EXPECT_LT(off.value, 1.5);
  if (const std::string& approach = GetParam().approach; !approach.empty()) {  // a parallel runway is nearer than that
    const double angle = Course(PointOf(legs[legs.Last()]), AircraftPosition()) - SetData.DestRwyCourse;
    EXPECT_THAT(approach, testing::EndsWith(SetData.DestRwy.Str()));
    EXPECT_NEAR(off.value * SinD(angle), 0, 0.05) << "NM beside the centre line";
  }
  EXPECT_LT(aside.value, 2) << aside.where;
  EXPECT_LT(fast.value, 5) << fast.where;
  EXPECT_LT(high.value, 300) << high.where;
  EXPECT_LT(low.value, 1100) << low.where;
  EXPECT_LT(late.value, 300) << late.where;
}

// Each approach from three sides: by two STARs where the airport has them, and without one.
void AddFoundRoutes(std::vector<Trip>& trips) {
  struct Way {
    const char *origin, *level, *star;
  };
  struct Airport {
    std::string icao;
    std::vector<const char*> approaches;
    std::vector<Way> ways;
  };
  const Airport airports[] = {
      {"EGLL",
       {"ILS27R", "ILS27L", "ILS09L"},
       {{"EDDF", "340", "LAM3A"}, {"EHAM", "240", "LOGA2H"}, {"EBBR", "200", "BIG2C"}, {"EGCC", "190", ""}}},
      {"EDDF", {"ILS25C", "NDB25C"}, {{"EDDM", "280", "SPES1C"}, {"EHAM", "290", "UNOK2C"}, {"LSZH", "240", ""}}},
      {"EDDF", {"ILS25L", "VOR25L"}, {{"LOWW", "360", "SPES1L"}, {"EBBR", "230", "RUDU2C"}, {"EDDH", "310", ""}}},
      {"EDDF", {"ILS07C", "RNV07C"}, {{"EGLL", "350", "RUDU2D"}, {"ELLX", "150", "RUDU2C"}, {"EDDN", "160", ""}}},
      {"LOWW", {"ILS29", "ILS16", "ILS11"}, {{"EDDF", "330", "MABO1W"}, {"LKPR", "230", "VLM1W"}, {"LHBP", "180", ""}}},
      {"LSZH", {"ILS14", "VOR28"}, {{"EDDF", "250", "RILA1Z"}, {"EDDM", "220", "AMIK1Z"}, {"LSGG", "190", ""}}},
      {"EDDM",
       {"ILS26R", "ILS08R", "VOR26L"},
       {{"EDDF", "270", "ROKI1A"}, {"LOWW", "280", "NAPS1A"}, {"LOWS", "120", ""}}},
      {"LHBP", {"ILS31R"}, {{"EDDM", "350", ""}, {"LOWW", "170", ""}, {"EPWA", "370", ""}}},
      {"LFPG", {"ILS26R", "ILS09R"}, {{"EHAM", "290", "MOPA6E"}, {"EDDS", "320", "RANU2E"}, {"EGLL", "270", ""}}},
      {"EHAM", {"ILS18R", "ILS06"}, {{"EDDF", "300", "ARTI2C"}, {"LFPG", "310", "RIVE3A"}, {"EKCH", "380", ""}}}};
  for (const Airport& airport : airports) {
    for (const char* approach : airport.approaches) {
      for (const Way& way : airport.ways)
        trips.push_back({way.origin + ("/" + airport.icao), way.level, approach, way.star});
    }
  }
}

std::vector<Trip> Trips() {
  std::vector<Trip> trips = {{"LOWWEDDF1", "340", "", "", "29"},
                             {"EDDFLSZH1", "240", "ILS14", "RILA1Z", "25C", "ANEK1F"},
                             {"LOWW/EDDM", "300", "VOR26L", "NAPS1A"}};
  if (FromEnvironment("MCDU_WHOLE_FLEET", 0) == 0) return trips;
  trips.insert(trips.end(), {{"EGLLLOWW1", "370"},
                             {"EDDFLSZH1", "240"},
                             {"LOWWEDDF1", "340"},
                             {"LFPGEDDM1", "350"},
                             {"EHAMLOWW1", "390"},
                             {"EGLLLOWW1", "350", "ILS16", "MABO1W", "27R", "DET1J"},
                             {"LOWWEDDF1", "360", "ILS25C", "SPES1C", "29", "MATI1C"},
                             {"LFPGEDDM1", "330", "ILS26R", "ROKI1A", "09R", "RANU4A"},
                             {"EHAMLOWW1", "370", "ILS29", "MABO1W", "24", "NYKE2S"}});
  AddFoundRoutes(trips);
  return trips;
}
INSTANTIATE_TEST_SUITE_P(Trips, Fleet, testing::ValuesIn(Trips()), [](const auto& trip) { return trip.param.Name(); });

}  // namespace
