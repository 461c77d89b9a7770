// What every flight must hold, whatever the pilot changes on the way. A watch looks at the aircraft and the plan in
// each cycle and keeps the worst figure of each check with the place where it was met.
#pragma once

#include <array>
#include <cmath>
#include <iterator>
#include <map>
#include <string>
#include <utility>

#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"
#include "simulator/aircraft.h"

// The largest of some values, and where it was met.
struct Worst {
  double value = 0;
  std::string where = "-";

  void Note(double now, const std::string& place) {
    if (now > value) *this = {now, place};
  }
};

// In the order of kChecks.
enum class Check {
  besideRunway,
  beforeRunway,
  offHeading,
  besideLeg,
  besideFix,
  flownAgain,
  climb,
  sink,
  sinkInHold,
  sinkBehindHold,
  offHoldLevel,
  high,
  low,
  fast,
  slow,
  holdGivenUp,
  fuel,
  fuelJump,
  noFuel,
  arrivalJump,
  late,
  staleMark,
  finalWay,
  finalPhase,
  offTop,
  count
};
struct CheckRule {
  const char* what;
  double most;  // a flight whose figure is larger has failed
};
constexpr CheckRule kChecks[] = {
    {"NM beside the centre line", 0.1},  // the first three tell whether it has landed on its runway
    {"NM from the touchdown zone", 0.5},
    {"deg off the runway's heading", 15},
    {"NM beside a leg", 0.2},                // turns left out
    {"NM beside a fix", 2},                  // beyond what its turn takes
    {"NM back to a fix already passed", 0},  // after ERASE or ACTIVATE SEC
    {"ft climbed in the descent", 500},
    {"ft/min of sink", 3000},  // this, the next three and the last one until the pilot changes something in flight
    {"ft/min of sink in a hold", 1500},
    {"ft/min of sink behind a hold", 3000},
    {"ft from the level foretold for a hold", 300},
    {"ft above an upper limit", 300},
    {"ft below a lower limit", 1100},
    {"kt above a speed limit", 5},
    {"NM flown slowly without need", 20},
    {"s out of a hold not left", 0},
    {"lb of fuel predicted wrong", 0},  // beyond all that the way to go can take
    {"lb that the fuel has jumped", 1000},
    {"s without fuel, or with a warning", 0},  // while there is plenty on board
    {"s that the arrival has jumped", 180},
    {"s that the climb took less than predicted", 300},
    {"NM behind a mark still listed", 3},  // "(T/C)" and the like
    {"NM counted wrong on the final", 2},  // to which the pilot has flown in his own way
    {"s on the final in another phase", 0},
    {"NM from the T/D shown to the descent", 4},
};
static_assert(std::size(kChecks) == static_cast<size_t>(Check::count));

double MilesToGo();  // along the plan, gaps bridged
bool IsUpperLimit(const LegRec& leg);

class FleetWatch {
 public:
  explicit FleetWatch(const simulator::Aircraft& flown);  // with the plan as it is now

  void Look(double time);  // s since the flight began; once a cycle

  // The pilot has changed the plan. What of the old plan may stay unflown, and whether the aircraft may climb to reach
  // the new one from wherever it is.
  enum class Change {
    ofLegs,     // the deleted leg alone goes
    ofArrival,  // legs of the old arrival may go
    ofRoute,    // any leg may go or lie behind, but none that has been flown may come again
    ofGoal,     // any may go or come, and a climb is due: another destination or cruise level, a go-around
  };
  void Changed(Change change, const std::string& deleted = "");
  void ChangedInTime() { changed = false; }  // long before the descent, which is to be as any other

  // The pilot flies as he likes: his way and his levels are not the unit's. Over with the next change.
  void TakenInHand() { inHand = true, onFinal = 0, holding = false; }

  void ExitAsked() { holding = false; }  // of the hold that is flown, or the aircraft is to fly elsewhere

  // The wheels have touched. The runway is the one that the pilot has chosen last; "": none.
  void NoteLanding(const std::string& airport, const std::string& runway);

  double Highest() const { return highest; }  // ft
  const Worst& Of(Check check) const { return figures[static_cast<size_t>(check)]; }
  std::string Faults() const;   // a line for each figure that is too large
  std::string Figures() const;  // "landed" or "astray" and all of them, "|" between, for tools/fly_fleet

 private:
  void Note(Check check, double value, const std::string& place) {
    figures[static_cast<size_t>(check)].Note(value, place);
  }
  template <class MayGo>
  void NoteFixes(MayGo mayGo);
  void NotePassage(int row);
  void NoteReturn();
  void NoteWay();
  void NoteLowerLimit();
  void NoteClimb();
  void NoteSink();
  void NoteSpeed();
  void NoteHold();
  void NotePredictions();
  void Foresee(const LegRec& point);
  void Reach(const std::string& ident);  // a point of the climb
  void NoteMarks();
  void NoteFinal();
  void NoteTop();
  void LearnLimits();

  const simulator::Aircraft& own;
  std::array<Worst, static_cast<size_t>(Check::count)> figures;
  double time = 0, before = 0;  // s; of this look and the last one

  // The plan at the last look.
  List<LegRec> legs;
  int active;
  List<LegRec> passed;  // all fixes that have been flown past

  // The way to the active fix, from the fix before it.
  LegRec wayTo;
  GeoPoint wayFrom;
  bool wayKnown = false;
  double aside = 0;       // NM
  double turnedLast = 0;  // s; since then the aircraft has flown alongside

  // What was possible at a fix when its limits became known, by ident. A late change is not the unit's fault.
  struct Reachable {
    double lowest = -INFINITY, highest = INFINITY;  // ft
    double slowest = -INFINITY;                     // kt
    double aside = 0;                               // NM
  };
  std::map<std::string, Reachable> reachable;
  double overrun = 0;  // NM beyond the touchdown zone

  LegRec lowerLimit;          // the last of the legs flown that has one
  double nearest = INFINITY;  // NM from its fix; 0 = left behind

  double highest = 0;                        // ft
  double lowest = INFINITY;                  // ft since the descent began
  bool mayClimb = false;                     // until the next descent
  double slowMiles = 0, outOfHold = 0;       // NM, s
  bool holding = false;                      // a hold has been entered, and no exit asked for
  bool holdFlown = false, holdLeft = false;  // now; in this descent
  double holdLevel = 0, holdBegun = 0;       // ft, as foretold in the cruise; s
  bool inHand = false;
  double onFinal = 0;  // s

  // The predictions are compared from run to run, and not before they have taken a change in.
  static constexpr double kSettling = 90;   // s
  double settled = kSettling, nextRun = 0;  // s
  bool runAsked = false;
  double fuel = -1, arrival = -1;          // lb, s; -1 = not known
  std::map<std::string, double> foreseen;  // the latest time that has been predicted for each point of the climb

  struct Mark {
    GeoPoint place;
    double nearest = INFINITY;  // NM
  };
  std::map<std::string, Mark> marks;
  LegRec top;  // of the descent, as F-PLN has shown it last
  bool changed = false;
};
