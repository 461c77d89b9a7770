// Any plan ends: flights over plans that no pilot would enter. The variable MCDU_RANDOM_PLANS sets how many are flown;
// a full check takes 10000.
#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <random>

#include "mcdu/predictions/run/run.h"
#include "mcdu/predictions/test_flight.h"

namespace {

// Makes the inputs of one flight after another from a single generator, with extreme values mixed
// into plausible ones. A plan depends on the draws before it and on their order, so a Pick or
// Chance added here changes the plans that follow. To repeat a failure, start with the same seed
// at plan 0.
class RandomPlans {
 public:
  explicit RandomPlans(unsigned seed) : random_(seed) {}

  RunInputs Next() {
    RunInputs in = TestInputs(Legs());
    // 40 and -1 lie outside a plan of at most twelve fixes. 1 is listed three times to come up
    // more often.
    in.SetData.ActiveLeg = Pick<int16_t>({1, 1, 1, 0, 2, 5, 40, -1});
    in.SetData.CruiseAlt = Pick({33000, 33000, 0, 500, 60000, -2000, 2000000000});
    in.SetData.DestElevation = Pick({500.0, 0.0, -1200.0, 15000.0});
    in.SetData.SpdLimSpeed = Pick<int16_t>({250, 0, -250});
    if (Chance(5)) in.SetData.DestLat = in.SetData.OrigLat, in.SetData.DestLon = in.SetData.OrigLon;
    if (Chance(5)) in.SetData.OrigLat = 0;
    if (Chance(5)) in.CduData = CduDataRec();  // every speed and rate 0
    if (Chance(5)) in.DescentAngle = 0;
    in.VrefSpeed = Pick({135, 0});
    in.SetData.ApprName = Pick({"", "ILS09", "VOR09"});
    // Filled after the record may have been emptied above, so the table varies in that case too.
    // Each band gets one value throughout, the ends of the int16_t range among them.
    for (auto& band : in.CduData.VsLearnTable[0]) band.fill(Pick<int16_t>({0, 250, -32768, 32767}));
    in.memory.PrevRunDist = Pick({0.0, 300.0, 1500.0});
    in.MissedLegs = Legs();
    in.MissedAppShown = Chance(2);
    in.flight.GoAroundMode = Chance(10);
    in.FlightPathLog = Chance(5);

    in.flight.FlightPhase = Pick<int16_t>({0, 1, 2, 3, 4, 5});
    in.aircraft.OnGround = Chance(2);
    if (!in.aircraft.OnGround) {
      in.aircraft.AcLat = Latitude();
      in.aircraft.AcLon = Longitude();
      in.aircraft.AcAlt = Pick({400.0, 9000.0, 33000.0, 41000.0, -500.0});
      in.aircraft.AcRadarAlt = Pick({0.0, 500.0, 30000.0});
      in.aircraft.AcTAS = Pick({0.0, 450.0});
      in.aircraft.AcIAS = Pick({0.0, 280.0});
    }
    HoldRec& hold = in.flight.HoldData;
    hold.Active = Chance(10);
    hold.Speed = Pick<int16_t>({0, 210, 1, -200});
    hold.InboundCourse = Pick<int16_t>({0, 90, 360, -30000});
    hold.LegTime = Pick({1.0, 0.0, -1.0});
    hold.LegDistance = Pick({0.0, 5.0});
    hold.Turn = Pick({"R", "L"});
    hold.Entry = Pick({"D", "P", "T", " "});
    return in;
  }

 private:
  // True once in so many draws on average. The number must not be 0.
  bool Chance(int of) { return static_cast<int>(random_() % static_cast<unsigned>(of)) == 0; }
  template <class T>
  T Pick(std::initializer_list<T> choices) {
    // A value listed twice comes up twice as often as one listed once. An empty list would divide
    // by 0.
    return choices.begin()[random_() % choices.size()];
  }
  double Latitude() { return Chance(10) ? Pick({90.0, -90.0, 0.0, 89.999}) : 50 + Spread(); }
  double Longitude() { return Chance(10) ? Pick({180.0, -180.0, 0.0, 100.0}) : 12 + Spread(); }
  // Gives -4 to 3.999 in steps of 0.001, so apart from the special places latitudes run from 46 to
  // 53.999 and longitudes from 8 to 15.999.
  double Spread() { return static_cast<double>(random_() % 8000) / 1000 - 4; }

  List<LegRec> Legs() {
    std::vector<TestFix> fixes(random_() % 13);
    for (TestFix& fix : fixes) {
      fix = {Pick({"WPA", "CI090", "CD12", "D5/ARC", "RW09"}), Latitude(), Longitude()};
      fix.altitude = Pick({0.0F, 0.0F, -60.0F, -6000.0F, -33000.0F, -90000.0F, 12000.0F});
      fix.kind = Pick<int16_t>({0, 1, 3, 8, 12, 16, 48, kKindApproach});
      fix.speed = Pick<int16_t>({0, 0, 0, -250, -780, -1, -32768, 300});
      fix.code =
          Pick<int16_t>({kLegFromDatabase, kLegFromDatabase, 0, kLegDirectTo, kLegHold, kLegAltitude, kLegHeading,
                         kLegDme, kLegOverfly, kLegBelow, kLegAbove | kLegAboveToo, 6, 8, kTestDestination, -1});
      if (Chance(6)) fix.ident = "\b\b\b\b\b";
      if (Chance(8)) fix.ident = "(MANUAL)";
      if (Chance(8)) fix.lat = fix.lon = 0;
    }
    List<LegRec> legs = TestLegs(fixes);
    for (LegRec& leg : legs) {
      if (Chance(3)) leg.Dme = Pick({-15.0F, 15.0F, -900.0F});
      if (Chance(6)) leg.Phase = Pick<int16_t>({1, 2, 3, 99});
      if (Chance(10)) leg.Name = Pick({"*ISIB", "*ISOB", "*ISDI"});
    }
    return legs;
  }

  // The standard fixes the sequence of mt19937 for a seed, but not the results of its
  // distributions. Drawing with % keeps the plans the same with each library.
  std::mt19937 random_;
};

TEST(PredictionRun, AnyPlanEnds) {
  const char* wanted = std::getenv("MCDU_RANDOM_PLANS");
  const int count = wanted ? std::atoi(wanted) : 300;
  RandomPlans plans(20240531);
  for (int i = 0; i < count; ++i) {
    SCOPED_TRACE(i);
    PredictionRun run(plans.Next());
    // One second of flight at least in two passes.
    const double most = 2 * run.TimeLimit + 100;
    // The bound turns a run without end into a failed check instead of a hanging test. Finish
    // comes before the checks, so it is tried on such a run too.
    int passes = 0;
    while (run.Pass() && passes < most) ++passes;
    run.Finish();
    ASSERT_LT(passes, most);
    ASSERT_TRUE(std::isfinite(run.PosLat) && std::isfinite(run.PosLon) && std::isfinite(run.PosAlt));
    ASSERT_TRUE(std::isfinite(run.DistFlown));
    ASSERT_LT(run.DistFlown, 8100 + 11000);  // the way to the aircraft and one jump at most beyond the limit
  }
}

}  // namespace
