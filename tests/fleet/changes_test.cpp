// Flights on which the pilot changes something: each kind of change comes at a moment and with a target drawn by lot
// from the plan as it is then, and the flight must still hold all that a watch looks at.
//
// The ordinary run flies a few. MCDU_FLEET_CHANGES=100 flies a hundred of each kind, and tools/fly_fleet sums their
// figures up. A flight is told by its kind and its seed, and comes out the same whenever it is flown again.
#include <algorithm>
#include <cstdio>
#include <ostream>
#include <random>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/fleet/controller.h"
#include "tests/fleet/pilot.h"

namespace {

using Change = FleetWatch::Change;

// Declared ahead, because ChangeKind points to methods of the class, while the class needs
// ChangeCase for its parameter.
class ChangedFlight;
struct ChangeKind {
  const char* name;
  void (ChangedFlight::*make)();
};
// The kind points into kKinds, which lives as long as the program, so a case can be copied freely.
struct ChangeCase {
  const ChangeKind* kind;
  int seed;
};
// GoogleTest finds this by its name and prints a case as "Hold 7" instead of its bytes.
void PrintTo(const ChangeCase& flown, std::ostream* out) {
  *out << flown.kind->name << " " << flown.seed;
}

// The test sets up a trip, takes off, calls one of the public methods and flies on to the landing.
// A change picks its moment with one of the FlyTo methods, its target from the plan as it then
// stands, and presses the keys. Afterwards it tells the watch what kind of change it was, and
// calls Land if the flight is to end elsewhere. All chance comes from random in the order of the
// calls, so one more or one less draw changes the rest of a flight with a given seed.
class ChangedFlight : public FleetFlight, public testing::WithParamInterface<ChangeCase> {
 public:
  // The comma puts the draw for the star after the flight to the cruise, and so after the draws
  // made on the way.
  void RunwayInCruise() { FlyToCruise(), ChangeRunway(Chance(50)); }
  void RunwayInDescent() { FlyToDescent(), ChangeRunway(Chance(50)); }
  void RunwayOnApproach() { FlyToApproach(), ChangeRunway(false); }
  void StarInCruise() { FlyToCruise(), ChangeStar(); }
  void StarInDescent() { FlyToDescent(), ChangeStar(); }
  void StarOnApproach() { FlyToApproach(), ChangeStar(); }

  void DirectTo() { FlyToAnyPhase(), GoDirect(false); }
  void AbeamPoints() { FlyToAnyPhase(), GoDirect(true); }

  void Hold() {
    FlyToAnyPhase();
    const std::string fix = AnyFixAhead(Which::beforeApproach);
    // Near the end of a flight there may be no fix left. The change is then dropped, and the
    // flight still has to land properly.
    if (fix.empty()) return;
    OpenPlan(), Press("L" + LineOf(fix)), Press("L3");
    if (Chance(70)) Enter(NumText(Between(1, 360)), "L1");
    if (Chance(40)) Press("L2");
    if (Chance(30)) Enter("/" + NumText(Between(3, 15)), "L3");
    // Read before R6 inserts the hold and leaves the page; it is wanted for the story.
    const std::string course = Left(1);
    Press("R6");
    watch->Changed(Change::ofLegs);
    Note("hold at " + fix + " on " + course);
    // The exit is asked for from within the hold. The second argument is a limit in minutes, here
    // two hours.
    FlyUntil([] { return flight.HoldData.Active; }, 120);
    Wait(Between(60, 900));
    OpenPlan();
    const std::string line = LineOf("HOLD ");
    // Two ways out: the key beside the hold in the plan, or the hold's own page, where R6 offers
    // the same exit.
    if (Chance(50)) {
      EXPECT_EQ(Right(static_cast<int>(Val(line))), "EXIT*") << Screen();
      Press("R" + line);
    } else {
      Press("L" + line);
      Pass(0.5);
      EXPECT_EQ(Right(6), "EXIT*") << Screen();
      Press("R6"), OpenPlan();
    }
    watch->ExitAsked();
    FlyUntil([] { return !flight.HoldData.Active; }, 15);
  }

  // On the arrival, planned in the cruise, at a limit of any kind.
  void HoldInDescent() {
    FlyToCruise();
    std::vector<std::string> fixes;
    for (const std::string& ident : FixesAhead(Which::all))
      if (IsOfArrival(Leg(ident))) fixes.push_back(ident);
    if (fixes.empty()) return;
    const std::string fix = OneOf(fixes);
    OpenPlan(), Press("L" + LineOf(fix)), Press("L3");
    if (Chance(30)) Enter(NumText(Between(1, 360)), "L1");
    Press("R6");
    const LegRec& leg = Leg(fix);
    // At 318 ft in a NM, a fix 50 NM before an airport at 500 ft has 16,400 ft.
    const double path = SetData.DestElevation + 318 * leg.CumDist;  // ft; of the straight way down
    // Dividing by 10,000 takes out the percent and the hundreds of feet at once: 16,400 ft at 100
    // percent gives flight level 164. The level also stays 1,000 ft below what the other limits
    // allow, and not above the cruise level.
    const int level = std::min<int>(
        {static_cast<int>(path * Between(60, 110) / 10'000), HighestAt(fix) - 10, SetData.CruiseAlt / 100});
    const std::string at = "/FL" + Format(std::max(level, 30), "000");
    const std::string limits[] = {"", "CLR", at, at + "A", at + "B"};
    const std::string limit = limits[Between(0, 4)];
    OpenPlan();
    // An empty limit leaves the fix as it was planned. CLR is pressed just where there is a
    // constraint to clear.
    if (limit == "CLR" && HasConstraint(leg)) Clear("R" + LineOf(fix));
    if (limit.starts_with("/")) Enter(limit, "R" + LineOf(fix));
    watch->Changed(Change::ofLegs);
    watch->ChangedInTime();
    Note("hold at " + fix + " " + limit);
    FlyUntil([] { return flight.HoldData.Active; }, 120);
    FlyFor(Between(30, 900));
    OpenPlan(), Press("R" + LineOf("HOLD "));
    watch->ExitAsked();
    FlyUntil([] { return !flight.HoldData.Active; }, 15);
  }

  void Offset() {
    FlyToAnyPhase();
    const std::string fix = AnyFixAhead(Which::beforeApproach);
    if (fix.empty()) return;
    const std::string miles = NumText(Between(1, 8)) + (Chance(50) ? "L" : "R");
    // Used for the offset and later for its removal, since both go through the page of the same
    // fix and are confirmed with L6.
    const auto enter = [&](const std::string& entry) {
      OpenPlan(), Press("L" + LineOf(fix));
      entry == "CLR" ? Clear("L2") : Enter(entry, "L2");
      Press("L6");
      watch->Changed(Change::ofLegs);
    };
    enter(miles);
    Note("offset " + miles + " to " + fix);
    Wait(Between(60, 1200));
    // Once the fix has been passed, the plan has no line left by which to reach its page.
    if (Chance(50) && IsAhead(fix)) enter("CLR");
  }

  void Constraint() {
    FlyToAnyPhase();
    for (int entries = Between(1, 3); entries > 0; --entries) {
      // Looked for anew each time, because the aircraft has flown on since the last entry and may
      // have passed the earlier fix.
      const std::string fix = AnyFixAhead(Which::beforeApproach);
      if (fix.empty()) return;
      // 30 to 110 percent of the present altitude, in hundreds of feet: 35,000 ft and 80 percent
      // give 350 * 80 / 100 = 280. The least is 60, but the cap on the next line may bring it
      // below that.
      const int wanted = std::max(static_cast<int>(standIn->Altitude() / 100) * Between(30, 110) / 100, 60);
      const int level = std::min(wanted, HighestAt(fix));
      const bool cleared = Chance(30);
      const std::string entry =
          cleared ? "CLR" : (Chance(30) ? "250/FL" : "/FL") + Format(level, "000") + (Chance(30) ? "B" : "");
      OpenPlan();
      const std::string line = "R" + LineOf(fix);
      cleared ? Clear(line) : Enter(entry, line);
      watch->Changed(Change::ofLegs);
      Note(entry + " at " + fix);
      Wait(Between(20, 900));
    }
  }

  void CruiseLevel() {
    FlyToAnyPhase();
    const int step = Between(1, 4) * 20, now = SetData.CruiseAlt / 100;
    // Half the time the level goes down, and also whenever the step would lead above 390: from 350
    // a step of 60 would make 410, so it becomes 290. It does not go below 100.
    const std::string level = NumText(Chance(50) || now + step > 390 ? std::max(now - step, 100) : now + step);
    side.ScratchText.clear();
    Press("PROG"), Enter(level, "L1"), OpenPlan();
    watch->Changed(Change::ofGoal);
    Note("level " + level);
  }

  void Diversion() { FlyToAnyPhase(), Divert(); }

  void GoAround() {
    const double height = Between(150, 1500);
    // Phase 3 is asked for as well, or the height alone would already be met on a low take-off.
    FlyUntil([&] { return flight.FlightPhase >= 3 && standIn->Altitude() < SetData.DestElevation + height; }, 300);
    FullThrust();
    ReturnFromGoAround();
  }

  // The pilot is led to the final by radar, and presses no key until he breaks the approach off now and then.
  void RadarVectors() {
    const double miles = Between(20, 70), height = Between(150, 1500);
    FlyUntil([&] { return flight.FlightPhase >= 3 && MilesToGo() < miles; }, 300);
    LeadToFinal();
    if (!Chance(40)) return;
    FlyUntil([&] { return standIn->Altitude() < SetData.DestElevation + height; }, 60);
    // LeadToFinal has the aircraft in hand, so it is given back before the go-around begins.
    standIn->GiveBack();
    FullThrust();
    ReturnFromGoAround();
  }

  // The controller stops the climb, the cruise or the descent, or asks for a speed or a heading.
  void Levels() {
    for (int orders = Between(1, 3); orders > 0; --orders) {
      // The moment is drawn for each order. An order for the climb that is drawn in the descent
      // begins at once, since its condition already holds.
      const std::vector<void (ChangedFlight::*)()> moments{&ChangedFlight::FlyToClimb, &ChangedFlight::FlyToCruise,
                                                           &ChangedFlight::FlyToDescent};
      (this->*OneOf(moments))();
      // With no room left above the way down, no further order is given.
      if (MustComeDown()) return;
      TakeInHand();
      if (Chance(40)) standIn->SelectSpeed(Between(20, 25) * 10);
      switch (Between(0, 3)) {
        case 0:
          KeepLevel(standIn->Altitude(), Between(60, 900));
          break;
        case 1:
          // In the climb the aircraft is first stopped below its cruise level, and sinks from
          // there.
          if (flight.FlightPhase <= 1) StayBelowCruiseLevel();
          SinkEarly();
          break;
        case 2:
          FlyElsewhere();
          break;
        case 3:
          WaitInHand(Between(60, 600));
          break;
      }
      HandBack();
    }
  }

  // Touch-and-goes, flown by hand or by the unit, and take-offs with nothing typed after the flight is over.
  void Circuits() {
    // The landing planned first comes before the circuits. Each pass notes the landing just made
    // and flies to the next; the last one is left to the test itself, so each is noted once.
    FlyUntil([this] { return standIn->OnGround(); }, 300);
    for (int circuits = Between(1, 3); circuits > 0; --circuits) {
      watch->NoteLanding(icao, runway);
      const bool over = Chance(30);
      if (over) FlyOffAgain();
      if (!over) TouchAndGo();
      FlyUntil([this] { return standIn->OnGround(); }, 60);
    }
  }

  // After each landing the flight ends. Some circuits stay below the acceleration altitude, and some are flown by hand,
  // of which the unit learns nothing. Now and then the pilot chooses an approach in between, or activates it downwind.
  void FullStops() {
    FlyUntil([this] { return standIn->OnGround(); }, 300);
    for (int circuits = Between(1, 3); circuits > 0; --circuits) {
      watch->NoteLanding(icao, runway);
      if (Chance(30)) {
        // The choice waits until the aircraft has rolled out below 30 kt.
        FlyUntil([this] { return standIn->Ias() < 30; }, 3);
        ChooseAgain(Chance(50) ? OtherApproach() : approach);
      }
      // The unit has to be back in phase 1 before the next take-off, or it would take it for a
      // part of the flight that has ended.
      FlyUntil([] { return flight.FlightPhase == 1; }, 10);
      TakeOffAgain();
      const bool low = Chance(50);
      // Low circuits go to 800 to 1,400 ft, the others to 3,200 to 4,000 ft.
      const double level = Between(low ? 8 : 32, low ? 14 : 40) * 100, downwind = Between(2, 5);
      // The third value leaves room to come down at 318 ft in a NM, and for the downwind and some
      // miles more: 3,200 ft, a downwind of 3 and a draw of 4 make about 10 + 3 + 4 = 17.
      const WayToFinal way{level, downwind, level / 318 + downwind + Between(2, 6), Chance(50)};
      if (!low && Chance(30)) ActivateDownwind(way);
      LeadToFinal(way);
      FlyUntil([this] { return standIn->OnGround(); }, 60);
    }
  }

  // After a go-around the aircraft may fly on for a while or enter a hold, and then comes back in
  // one of three ways: by a new choice of runway, by activating the approach again, or by going to
  // the alternate.
  void ReturnFromGoAround() {
    if (Chance(30)) FlyFor(Between(20, 600));
    if (Chance(50)) {
      FlyUntil([] { return flight.HoldData.Active; }, 30);
      FlyFor(Between(10, 600));
    }
    switch (Between(0, 2)) {
      case 0:
        ChangeRunway(false);
        FlyUntil([] { return flight.HoldData.Active || flight.FlightPhase != 5; }, 60);
        // The commas keep all three steps under the condition: without a hold there is no line to
        // press and no exit to tell the watch about.
        if (flight.HoldData.Active) OpenPlan(), Press("R" + LineOf("HOLD ")), watch->ExitAsked();
        break;
      case 1:
        ActivateApproach();
        break;
      case 2:
        watch->ExitAsked();
        DivertToAlternate();
        break;
    }
  }

  void Secondary() {
    FlyToAnyPhase();
    side.ScratchText.clear();
    Press("SEC F-PLN"), Press("L1");
    std::string approach;
    if (Chance(50)) {
      // This local variable hides the member on purpose of the order: the choice is made in the
      // copy, and the flight still ends as before until the copy is activated. Land follows after
      // that.
      approach = OtherApproach();
      Arrivals(), Choose(approach);
      if (Chance(50)) ChooseListedStar();
      Press("R6");
    }
    OpenPlan();
    Note("copied " + approach);
    // Up to 40 minutes, so the copy may hold fixes that the aircraft has passed in the meantime.
    Wait(Between(10, 2400));
    side.ScratchText.clear();
    Press("SEC F-PLN"), Press("L4"), OpenPlan();
    // Joins the copied route up again before the flight goes on with it.
    CloseGaps();
    if (!approach.empty()) Land(icao, approach);
    watch->Changed(Change::ofRoute);
    Note("activated");
  }

  void Insert() { FlyToAnyPhase(), InsertFix(), CloseGaps(), Press("EXEC"); }
  void Delete() { FlyToAnyPhase(), DeleteFix(), CloseGaps(), Press("EXEC"); }

  void Erase() {
    FlyToAnyPhase();
    const std::string landing = icao, runwayBefore = runway;
    switch (Between(0, 4)) {
      case 0:
        InsertFix();
        break;
      case 1:
        DeleteFix();
        break;
      case 2:
        // Land is not called, here or in the next case: the choice is to be erased, so the flight
        // must still end on the runway it had before.
        Arrivals(), Choose(OtherApproach());
        if (Chance(50)) ChooseListedStar();
        watch->Changed(Change::ofArrival);
        break;
      case 3:
        if (flight.FlightPhase >= 3) return;
        Press("F-PLN"), Press("L6"), Enter(other->icao, "R4");
        watch->Changed(Change::ofGoal);
        break;
      case 4:
        // An empty ident is turned down by CanComeDownBy, so this case may change nothing.
        if (const std::string fix = AnyFixAhead(); CanComeDownBy(fix)) {
          Press("DIR"), Enter(fix, "L1");
          if (Chance(50)) Press("R3");
          watch->Changed(Change::ofRoute);
        }
        break;
    }
    Note("modified");
    Wait(Between(5, 600));
    side.ScratchText.clear();
    if (side.CurrentPage != "DIRTO") ShowPage("LEGS");
    // There may be nothing to erase, for instance when no fix was found above; L6 would then do
    // something else on this page.
    if (ifexec()) Press("L6");
    OpenPlan();
    watch->Changed(Change::ofRoute);
    Note("erased");
  }

  // One after the other, of any kinds.
  void Pair() {
    const std::vector<void (ChangedFlight::*)()> changes{
        &ChangedFlight::RunwayInCruise, &ChangedFlight::StarInDescent, &ChangedFlight::DirectTo,
        &ChangedFlight::AbeamPoints,    &ChangedFlight::Hold,          &ChangedFlight::Offset,
        &ChangedFlight::Constraint,     &ChangedFlight::CruiseLevel,   &ChangedFlight::Diversion,
        &ChangedFlight::GoAround,       &ChangedFlight::Secondary,     &ChangedFlight::Insert,
        &ChangedFlight::Delete,         &ChangedFlight::Erase};
    // A change that is made for an earlier phase than the present one does not wait, as the FlyTo
    // methods end once their phase is past. The second change is dropped when the aircraft is too
    // low for it.
    for (int change = 1; change <= 2 && !TooLate(); ++change) (this->*OneOf(changes))();
  }

 protected:
  void SetUp() override {
    const std::string kind = GetParam().kind->name;
    // The name of the kind seeds the generator, so kinds draw different numbers even for the same
    // seed, and a new name means other flights.
    std::seed_seq seeds(kind.begin(), kind.end());
    random.seed(seeds);
    // Seeds of one kind share a sequence and start 1,000 draws apart: seed 2 begins after 2,000
    // draws.
    random.discard(GetParam().seed * 1000);
    Unit::SetUp();
  }

  // Chance
  int Between(int least, int most) { return least + static_cast<int>(random() % (most - least + 1)); }
  // Between gives 0 to 99, so 30 is met by 0 to 29; 0 percent never happens and 100 always does.
  bool Chance(int percent) { return Between(0, 99) < percent; }
  template <class T>
  const T& OneOf(const std::vector<T>& choices) {
    // The list must not be empty, as its size is the divisor. The result refers into the list, so
    // callers copy it if they need it for longer.
    return choices[random() % choices.size()];
  }

  void SetTripUp() {
    std::vector<Trip> trips = FoundTrips();
    const std::vector<Trip> company = CompanyTrips();
    trips.insert(trips.end(), company.begin(), company.end());
    const Trip trip = OneOf(trips);
    // The route begins with the four letters of the origin. The destination follows at 4 in
    // "EDDFLOWW" and at 5 in "EDDF/LOWW".
    icao = trip.route.substr(trip.route.find('/') == std::string::npos ? 4 : 5, 4);
    // Draws again until the airport does not occur in the route, so the alternate is neither
    // origin nor destination. The loop needs at least one airport outside the route to come to an
    // end.
    do other = &FleetAirports()[Between(0, static_cast<int>(FleetAirports().size()) - 1)];
    while (trip.route.find(other->icao) != std::string::npos);
    Land(icao, trip.approach);
    SetFlightUp(trip, {other->icao});
    Note(trip.Name());
  }
  void Land(const std::string& airport, const std::string& chosen) {
    icao = airport;
    approach = chosen;
    // The runway follows three letters of the kind of approach: "ILS25L" gives "25L". An empty
    // approach leaves it empty, which stands for any runway.
    runway = approach.empty() ? "" : approach.substr(3);
    Note("to land by " + approach + " at " + airport);
  }
  // Adds a line with the minute, the altitude and the plan from the active leg on. The checks
  // print the story when they fail, so it should be called right after a change.
  void Note(const std::string& what) {
    story += Format(time / 60, "0") + " min, " + Format(standIn->Altitude(), "0") + " ft: " + what + "; " +
             Plan(std::max<int>(SetData.ActiveLeg, 1)) + "\n";
  }

  // Moments

  // No pilot begins anything below this height, and nothing could be made of it.
  bool TooLate() { return flight.FlightPhase >= 3 && standIn->Altitude() < SetData.DestElevation + 2500; }
  void Wait(double seconds) {
    const double end = time + seconds;
    // Ends early when the aircraft gets too low for another change. The limit in minutes lies one
    // above the time asked for, so 600 s may take 11.
    FlyUntil([&] { return time >= end || TooLate(); }, seconds / 60 + 1);
  }

  void FlyToClimb() {
    // The upper end is at least 4,000 ft, so the range stays valid on a flight with a very low
    // cruise level.
    const double altitude = Between(3000, std::max(SetData.CruiseAlt - 2000, 4000));
    // The phase ends it too, as the cruise may begin below the altitude drawn.
    FlyUntil([&] { return standIn->Altitude() > altitude || flight.FlightPhase > 1; }, 60);
  }
  void FlyToCruise() {
    constexpr double kSlope = 300;  // ft in a NM
    FlyUntil([] { return flight.FlightPhase >= 2; }, 90);
    const double topOfDescent = SetData.CruiseAlt / kSlope;
    // A point between here and the estimated top of descent. At 36,000 ft that is 120 NM out; with
    // 520 NM to go, 50 percent gives 120 + 400 / 2 = 320 NM. Small draws lie close to the descent,
    // and 100 means at once.
    const double miles = topOfDescent + (MilesToGo() - topOfDescent) * Between(5, 100) / 100;
    FlyUntil([&] { return MilesToGo() < miles || flight.FlightPhase >= 3; }, 300);
  }
  void FlyToDescent() {
    const double altitude = Between(9000, std::max(SetData.CruiseAlt - 1000, 10'000));
    FlyUntil([&] { return flight.FlightPhase >= 3 && standIn->Altitude() < altitude; }, 300);
  }
  void FlyToApproach() {
    // Counted from the airport's elevation, and not below the 2,500 ft at which TooLate would stop
    // any change.
    const double altitude = SetData.DestElevation + Between(2500, 8000);
    FlyUntil([&] { return flight.FlightPhase >= 3 && standIn->Altitude() < altitude; }, 300);
  }
  void FlyToAnyPhase() {
    // Cruise and descent are drawn twice as often as climb and approach.
    switch (Between(0, 5)) {
      case 0:
        return FlyToClimb();
      case 1:
      case 2:
        return FlyToCruise();
      case 3:
      case 4:
        return FlyToDescent();
      default:
        return FlyToApproach();
    }
  }

  // Targets

  enum class Which { all, beforeApproach };
  // Walks from the active leg towards the end and stops at a runway, or at the first leg of the
  // approach if asked. Gaps, legs without a position, computed points and arcs are left out,
  // because the keys cannot name them. The last row is not looked at.
  std::vector<std::string> FixesAhead(Which which) {
    std::vector<std::string> idents;
    for (int row = SetData.ActiveLeg; row < plan.FlightLegs.Last(); ++row) {
      const LegRec& leg = plan.FlightLegs[row];
      const std::string ident = leg.Ident.Str();
      if (IsRunwayIdent(ident) || (which == Which::beforeApproach && leg.Kind == kKindApproach)) break;
      // Tests find a fix again by its name alone, so a second one with the same name would lead
      // back to the first.
      const bool twice = std::find(idents.begin(), idents.end(), ident) != idents.end();
      if (HasPosition(leg) && !IsDiscontinuity(leg) && ident[0] != '(' && !Contains(ident, kArcMark) && !twice)
        idents.push_back(ident);
    }
    return idents;
  }
  // Returns an empty string if there is none, and callers have to check for it before they look
  // for its line or leg.
  std::string AnyFixAhead(Which which = Which::all) {
    const std::vector<std::string> idents = FixesAhead(which);
    return idents.empty() ? "" : OneOf(idents);
  }
  bool IsAhead(const std::string& fix) {
    const std::vector<std::string> idents = FixesAhead(Which::all);
    return std::find(idents.begin(), idents.end(), fix) != idents.end();
  }
  // No pilot takes a shortcut that leaves no room for the descent.
  bool CanComeDownBy(const std::string& fix) {
    constexpr double kSlope = 320;  // ft in a NM
    if (fix.empty()) return false;
    const LegRec &leg = Leg(fix), &last = plan.FlightLegs[plan.FlightLegs.Last()];
    // Straight to the fix, then along the plan, whose DistToGo grows towards the end. With 60 NM
    // to the fix, which is at 200, and the last leg at 260, 120 NM are left, enough for 38,400 ft.
    const double miles = DistanceTo(PointOf(leg)) + last.DistToGo - leg.DistToGo;
    return standIn->Altitude() - SetData.DestElevation < kSlope * miles;
  }
  // FL; nobody asks for more height at a fix than those before and behind it allow.
  static int HighestAt(const std::string& fix) {
    constexpr double kSlope = 350;  // ft in a NM
    double highest = 99'900;        // ft
    for (int row = SetData.ActiveLeg; row <= plan.FlightLegs.Last(); ++row) {
      const LegRec& leg = plan.FlightLegs[row];
      // A limit further on leaves room above it: 10,000 ft at 20 NM behind the fix allows 10,000 +
      // 350 * 20 = 17,000 ft, so 170. For a limit before the fix the distance is 0, and it holds
      // as it is.
      const double behind = std::max(leg.DistToGo - Leg(fix).DistToGo, 0.0F);  // NM
      // Upper limits are stored as negative altitudes, hence the sign. The fix's own limit does
      // not count, because the new entry replaces it.
      if (IsUpperLimit(leg) && leg.Ident != fix) highest = std::min(highest, -leg.AltCstr + kSlope * behind);
    }
    return static_cast<int>(highest / 100);
  }
  std::string OtherApproach() {
    std::vector<std::string> others;
    for (const FleetAirport& airport : FleetAirports()) {
      for (const std::string& approach : airport.approaches)
        if (airport.icao == icao && SetData.ApprName != approach) others.push_back(approach);
    }
    // An airport with no second approach gives back the present one, so the change is then the
    // same choice made again.
    return others.empty() ? std::string(SetData.ApprName.Trim()) : OneOf(others);
  }

  // Keys

  void ChooseListedStar() {
    // Lines that offer an arrival begin with "{". If none does, nothing is pressed and the arrival
    // goes without one.
    std::vector<std::string> lines;
    for (int line = 3; line <= 5; ++line)
      if (Left(line).starts_with("{")) lines.push_back("L" + std::to_string(line));
    if (!lines.empty()) Press(OneOf(lines));
  }
  // In hand

  void TakeInHand() {
    // Just tells the watch; the orders to the aircraft come from the caller. HandBack, or a direct
    // GiveBack, ends it.
    watch->TakenInHand();
    Note("taken in hand");
  }
  void HandBack() {
    standIn->GiveBack();
    // The unit gets a moment to steer again before the watch hears of the change.
    Pass(0.2);
    watch->Changed(Change::ofGoal);
    Note("given back");
  }
  // No controller keeps an aircraft up beyond its way down.
  bool MustComeDown() {
    constexpr double kSlope = 280, kRoom = 10;  // ft in a NM, NM
    // The last 10 NM are kept in reserve: with 100 NM to go, anything above 280 * 90 = 25,200 ft
    // over the airport has to come down.
    return standIn->Altitude() - SetData.DestElevation > kSlope * (MilesToGo() - kRoom);
  }
  void WaitInHand(double seconds) {
    const double end = time + seconds;
    FlyUntil([&] { return time >= end || MustComeDown(); }, seconds / 60 + 1);
  }
  void KeepLevel(double altitude, double seconds) {
    // Rounded to whole thousands, so 23,400 ft becomes 23,000.
    standIn->SelectAltitude(std::round(altitude / 1000) * 1000, 1000);
    WaitInHand(seconds);
  }
  void StayBelowCruiseLevel() {
    constexpr double kSlope = 318;  // ft in a NM
    // Not below the present altitude, since this order is to stop a climb and not to begin a
    // descent.
    const double level = std::max<double>(SetData.CruiseAlt - Between(1, 4) * 1000, standIn->Altitude());
    // Ends 5 to 60 NM before the way down from this level begins: at 30,000 ft that way is about
    // 94 NM long.
    const double miles = level / kSlope + Between(5, 60);
    standIn->SelectAltitude(level, 2000);
    FlyUntil([&] { return MilesToGo() < miles; }, 300);
  }
  // Down to a lower level, before the way to the runway asks for it.
  void SinkEarly() {
    const double altitude = standIn->Altitude();
    const double level = std::max(altitude * Between(40, 90) / 100, SetData.DestElevation + 5000);
    // Low down, the least level of 5,000 ft above the airport may lie above the aircraft, and
    // there is nothing to sink to.
    if (level > altitude) return;
    constexpr double kSlope = 318, kBeforeTop = 40, kWellBelow = 1200;  // ft in a NM, NM, ft
    const double end = time + Between(60, 600), rate = Between(10, 25) * 100;
    bool descends = false;
    standIn->SelectAltitude(level, rate);
    FlyUntil(
        [&] {
          // Well under way: 1,200 ft below the start and still more than 500 ft above the level
          // selected.
          const bool sinks = standIn->Altitude() > level + 500 && standIn->Altitude() < altitude - kWellBelow;
          const double fromOrigin = DistanceTo({SetData.OrigLat, SetData.OrigLon});
          // Near means within the way down and 40 NM more, at 35,000 ft about 150 NM, and also
          // nearer to the end than to the origin. On a short flight the second part keeps a sink
          // soon after take-off from counting as the descent.
          const bool near = MilesToGo() < std::min(altitude / kSlope + kBeforeTop, fromOrigin);
          // Kept once it has been true, because the aircraft levels off later and the condition no
          // longer holds at the end.
          descends = descends || (sinks && near);
          return time >= end || MustComeDown();
        },
        15);
    if (descends) {
      EXPECT_GE(flight.FlightPhase, 3) << story;
    }
  }
  void FlyElsewhere() {
    standIn->SelectHeading(standIn->Heading() + Between(-60, 60));
    WaitInHand(Between(60, 400));
    const std::string fix = AnyFixAhead();
    if (fix.empty()) return;
    Press("DIR"), Enter(fix, "L1"), Press("R6"), OpenPlan();
    Note("back by a direct-to " + fix);
  }
  void LeadToFinal(const WayToFinal& way = {}) {
    const auto end = FindRunwayEnd(icao, runway);
    // A fatal failure leaves just this method; the test asks for it after the landing and stops
    // there.
    ASSERT_TRUE(end) << icao << runway;
    TakeInHand();
    Controller controller(*standIn, *end, way);
    // Lead steers at each step before Over is asked, so the controller works for as long as this
    // waits.
    FlyUntil([&] { return controller.Lead(), controller.Over(); }, 60);
  }
  // The pilot lifts off by hand.
  void TouchAndGo() {
    const double elevation = SetData.DestElevation, height = Between(200, 2000);
    standIn->GiveBack();
    // The present heading is held, so the aircraft leaves along the runway on which it has touched
    // down.
    standIn->SelectHeading(standIn->Heading());
    standIn->SelectAltitude(elevation + 3000, 2000);
    server->Put<int16_t>(0x088C, 16000);
    TakeInHand();
    FlyUntil([&] { return standIn->Altitude() > elevation + height; }, 5);
    // Half of these circuits stay in hand up to the final, some with the approach activated first.
    // In the others the unit flies the approach by itself.
    if (Chance(50)) {
      if (Chance(70)) ActivateApproach();
      return LeadToFinal();
    }
    HandBack();
    ActivateApproach();
  }
  void ActivateApproach() {
    constexpr double kPagesOfFlight = 500;  // ft above the runway; PERF shows TAKE OFF below it
    FlyUntil([&] { return standIn->Altitude() > SetData.DestElevation + kPagesOfFlight; }, 5);
    side.ScratchText.clear();
    Press("PERF");
    // L6 offers the approach phase after a while, and pressing it earlier would reach another
    // function of the page.
    FlyUntil([&] { return Contains(Left(6), "APPR PHASE"); }, 30);
    Press("L6"), Press("L6"), OpenPlan();
    watch->ExitAsked();
    watch->Changed(Change::ofGoal);
    Note("approach activated again");
  }
  void TakeOffAgain() {
    const auto end = FindRunwayEnd(icao, runway);
    ASSERT_TRUE(end) << icao << runway;
    standIn->GiveBack();
    // Back to the beginning of the same runway at rest, so that the whole length is there for the
    // next take-off.
    PlaceAircraft(end->Lat, end->Lon, end->Course, end->Elevation, 0);
    Pass(1);
    server->Put<int16_t>(0x088C, 16000);
    watch->Changed(Change::ofGoal);
    Note("off again");
    FlyUntil([&] { return standIn->Altitude() > end->Elevation + 250; }, 3);
  }
  void ChooseAgain(const std::string& next) {
    ChooseArrival(next, "");
    CloseGaps(), Press("EXEC");
    Land(icao, next);
    watch->Changed(Change::ofGoal);
  }
  // The altitude is the unit's then, which keeps it.
  void ActivateDownwind(const WayToFinal& way) {
    const auto end = FindRunwayEnd(icao, runway);
    // Whole hundreds of feet: a runway at 364 ft and a level of 3,200 ft give 3,564, so 3,600.
    const double level = std::round((end->Elevation + way.level) / 100) * 100;
    if (level < SetData.OrigElevation + CduData.AccAlt + 100) return;  // PERF does not offer it yet
    TakeInHand();
    standIn->SelectHeading(end->Course + 150), standIn->SelectAltitude(level, 2000);
    FlyUntil([&] { return standIn->Altitude() > level - 20; }, 10);
    // Read before the approach is activated, as that may begin a new flight and reset it.
    const bool over = predictions.FlightOver;
    ActivateApproach();
    standIn->GiveBack(), standIn->SelectHeading(end->Course + 150);
    FlyFor(60);
    // The unit must hold the altitude when the approach was activated after a flight had ended;
    // otherwise its own plan may take it elsewhere.
    if (over) {
      EXPECT_NEAR(standIn->Altitude(), level, 200) << story;
    }
  }
  // From the same runway, with nothing typed. Then the pilot chooses an approach.
  void FlyOffAgain() {
    const auto end = FindRunwayEnd(icao, runway);
    FlyUntil([] { return predictions.FlightOver; }, 10);
    TakeOffAgain();
    const double level = SetData.CruiseAlt;
    FlyUntil([&] { return standIn->Altitude() > level - 100; }, 60);
    // At 250 ft in a NM 30,000 ft need 120 NM, which is gentler than the usual way down and leaves
    // room for the approach that is chosen next.
    const double farEnough = level / 250 + Between(0, 30);  // NM; for the way down
    standIn->SelectHeading(end->Course);
    FlyUntil([&] { return DistanceTo({end->Lat, end->Lon}) > farEnough; }, 60);
    standIn->GiveBack();
    // The aircraft has just been given back, so this looks at what the unit does without any entry
    // for the new flight.
    EXPECT_NEAR(standIn->Altitude(), level, 300) << "off again with nothing typed";
    ChooseAgain(approach);
  }

  void ChangeRunway(bool withStar) {
    const std::string approach = OtherApproach();
    side.ScratchText.clear();
    Arrivals(), Choose(approach);
    if (withStar) ChooseListedStar();
    Press("R6");
    CloseGaps(), Press("EXEC");
    // After EXEC, since the old runway counts until then. The name is that of the local variable,
    // not of the member.
    Land(icao, approach);
    // After a go-around a new runway means a new approach from wherever the aircraft is, so the
    // watch is told of a new goal.
    watch->Changed(flight.GoAroundMode ? Change::ofGoal : Change::ofArrival);
  }
  void ChangeStar() {
    side.ScratchText.clear();
    // The list of arrivals is on the next page. The runway stays as it is, so Land is not needed.
    Arrivals(), Press("NEXT PAGE"), ChooseListedStar(), Press("R6");
    CloseGaps(), Press("EXEC");
    watch->Changed(Change::ofArrival);
    Note("arrival");
  }
  void Divert() {
    if (icao == other->icao) return;  // it has done so already
    const int way = Between(0, 2);
    const std::string fix = AnyFixAhead();
    // Without a fix ahead this way falls through to the last branch, which diverts from the
    // present position.
    if (way == 0 && !fix.empty()) {
      OpenPlan(), Press("L" + LineOf(fix)), Enter(other->icao, "R4");
      InsertDiversion(true);
    } else if (way == 1) {
      DivertToAlternate();
    } else {
      OpenPlan(), Press("L6"), Enter(other->icao, "R4");
      InsertDiversion(true);
    }
  }
  void DivertToAlternate() {
    side.ScratchText.clear();
    // The airport is entered as the alternate first, because the key in the plan then leads to
    // whichever one is set there.
    Press("INIT"), Enter(other->icao, "L2"), OpenPlan(), Press("L6"), Press("L4");
    InsertDiversion(Chance(50));
  }
  void InsertDiversion(bool withApproach) {
    std::string approach;
    // Without an approach the name stays empty, and Land then accepts any runway of the new
    // airport.
    if (withApproach) {
      approach = OneOf(other->approaches);
      Arrivals(), Choose(approach);
      if (Chance(50)) ChooseListedStar();
      Press("R6");
    }
    CloseGaps(), Press("EXEC");
    Land(other->icao, approach);
    watch->Changed(Change::ofGoal);
  }
  void GoDirect(bool withAbeamPoints) {
    const std::string fix = AnyFixAhead();
    // Also turns down an empty ident, so without a suitable fix the flight goes on unchanged.
    if (!CanComeDownBy(fix)) return;
    side.ScratchText.clear();
    Press("DIR"), Enter(fix, "L1");
    if (withAbeamPoints) Press("R3");
    Press("R6");
    watch->Changed(Change::ofRoute);
    Note("direct to " + fix);
  }
  void FullThrust() {
    constexpr uint32_t kThrustLevers = 0x48F2;
    // Put writes as many bytes as its type has, so these must stay one byte wide, or the offset
    // behind the levers would change too.
    constexpr uint8_t kToga = 6, kClimb = 4;
    server->Put(kThrustLevers, kToga);
    Pass(1);
    server->Put(kThrustLevers, kClimb);
    watch->Changed(Change::ofGoal);
    Note("go-around");
  }

  // A fix beside the way to one that lies ahead.
  void InsertFix() {
    constexpr double kDetour = 1.2;
    const std::string fix = AnyFixAhead();
    if (fix.empty()) return;
    const LegRec& next = Leg(fix);
    // Works out the row from the address, so Leg must return the element of plan.FlightLegs itself
    // and not a copy.
    const int row = static_cast<int>(&next - &plan.FlightLegs[0]);
    // The way to the active leg begins at the aircraft, and to a later one at the leg before it.
    const GeoPoint to = PointOf(next),
                   from = row > SetData.ActiveLeg ? PointOf(plan.FlightLegs[row - 1]) : AircraftPosition();
    std::vector<std::string> near;
    for (const NavaidRec& record : navdata.Navaids) {
      const GeoPoint point{record.Lat, record.Lon};
      const std::string ident(record.Ident.Trim());
      // The way over the point may be up to a fifth longer than the direct one: 120 NM for fixes
      // that are 100 NM apart.
      const bool beside = Distance(from, point) + Distance(point, to) < kDetour * Distance(from, to);
      const bool usable = record.Kind == "FIX" || record.Kind == "VOR";
      // The blanks make the name match to its end, so one that merely begins a longer name in the
      // plan can still be chosen.
      if (usable && beside && !Contains(Plan() + " ", ident + " ")) near.push_back(ident);
    }
    if (near.empty()) return;
    const std::string inserted = OneOf(near);
    OpenPlan(), Enter(inserted, "L" + LineOf(fix));
    if (Title() == "DUPLICATE NAMES") Press("L1");
    watch->Changed(Change::ofLegs);
    Note(inserted + " before " + fix);
  }
  void DeleteFix() {
    const std::string fix = AnyFixAhead(Which::beforeApproach);
    if (fix.empty()) return;
    OpenPlan(), AskToDelete(), Press("L" + LineOf(fix));  // the rows may have moved meanwhile
    // The watch gets the name as well, as this fix is missing from the plan on purpose.
    watch->Changed(Change::ofLegs, fix);
    Note(fix + " deleted");
  }

  std::string icao, approach, runway;  // where the flight is to end; without an approach anywhere at the airport
  const FleetAirport* other = nullptr;
  std::string story;

 private:
  std::mt19937 random;
};

TEST_P(ChangedFlight, LandsOnTheRunwayChosenLast) {
  SetTripUp();
  TakeOff();
  (this->*GetParam().kind->make)();
  FlyUntil([this] { return standIn->OnGround(); }, 300);
  // A failed ASSERT in a helper returns from that helper alone, so the flight may have gone on
  // after it; its figures and faults would mean nothing.
  ASSERT_FALSE(HasFatalFailure()) << story;
  watch->NoteLanding(icao, runway);
  std::printf("figures|%s\n", watch->Figures().c_str());
  EXPECT_EQ(watch->Faults(), "") << story;
}

using F = ChangedFlight;
// The names seed the flights and are matched with kTelling, so renaming a kind changes all its
// flights and loses its entries there. The order has no effect on a flight.
const ChangeKind kKinds[] = {
    {"RunwayInCruise", &F::RunwayInCruise},
    {"RunwayInDescent", &F::RunwayInDescent},
    {"RunwayOnApproach", &F::RunwayOnApproach},
    {"StarInCruise", &F::StarInCruise},
    {"StarInDescent", &F::StarInDescent},
    {"StarOnApproach", &F::StarOnApproach},
    {"DirectTo", &F::DirectTo},
    {"AbeamPoints", &F::AbeamPoints},
    {"Hold", &F::Hold},
    {"HoldInDescent", &F::HoldInDescent},
    {"Offset", &F::Offset},
    {"Constraint", &F::Constraint},
    {"CruiseLevel", &F::CruiseLevel},
    {"Diversion", &F::Diversion},
    {"GoAround", &F::GoAround},
    {"Secondary", &F::Secondary},
    {"Insert", &F::Insert},
    {"Delete", &F::Delete},
    {"Erase", &F::Erase},
    {"Pair", &F::Pair},
    {"RadarVectors", &F::RadarVectors},
    {"Levels", &F::Levels},
    {"Circuits", &F::Circuits},
    {"FullStops", &F::FullStops},
};

// Flights that have gone astray once, each in a way of its own.
constexpr std::pair<const char*, int> kTelling[] = {
    {"RunwayOnApproach", 39},  // landed beside its runway
    {"StarOnApproach", 33},    // dropped a fix ahead
    {"DirectTo", 15},          // few legs left: counted the fuel wrong
    {"AbeamPoints", 19},       // found the tanks empty
    {"Constraint", 32},        // climbed in the descent
    {"Diversion", 22},         // passed a fix far aside on its way back
    {"GoAround", 3},           // and a diversion: counted the fuel wrong
    {"GoAround", 29},          // could not fly the approach again
    {"Delete", 8},             // slowed down far too early
    {"Erase", 1},              // went on listing a mark left behind
    {"Erase", 65},             // had only the destination left
    {"RadarVectors", 13},      // came to the runway at 250 kt, bound for a fix far behind
    {"RadarVectors", 37},      // flew back there after a go-around
    {"Levels", 12},            // took a descent for the climb
    {"Circuits", 6},           // dived behind the runway
    {"FullStops", 86},         // came back to it at 250 kt
    {"HoldInDescent", 4},      // came down long before the top of descent that was shown
};

std::vector<ChangeCase> Cases() {
  std::vector<ChangeCase> cases;
  // With 0 the run has just the flights of kTelling. Any higher number flies the seeds from 1 up
  // to it for every kind instead: 100 make 2,400 flights for the 24 kinds.
  const int flights = FromEnvironment("MCDU_FLEET_CHANGES", 0);
  for (const ChangeKind& kind : kKinds) {
    for (int seed = 1; seed <= flights; ++seed) cases.push_back({&kind, seed});
    for (const auto& [name, seed] : kTelling)
      if (flights == 0 && std::string_view(name) == kind.name) cases.push_back({&kind, seed});
  }
  return cases;
}
INSTANTIATE_TEST_SUITE_P(Changes, ChangedFlight, testing::ValuesIn(Cases()), [](const auto& flown) {
  // Names a test "Hold_7"; GoogleTest wants them unique and without blanks, so the name that
  // PrintTo gives would not do.
  return flown.param.kind->name + ("_" + std::to_string(flown.param.seed));
});

}  // namespace
