// The way that the aircraft will fly along the plan: turns leave out the corners of its legs. The guidance and the
// predictions both count it for the descent, so that this begins where F-PLN shows it and goes on steadily in turns.
#pragma once

#include <vector>

#include "mcdu/flightplan/speeds.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// How the aircraft will come down.
struct DescentFlight {
  LegRec From;            // where the way to the active leg begins
  double OverGround = 1;  // ground speed there, as a part of the true airspeed
  PhaseSpeeds Speeds;
  double Reference = 0;                                    // kt; of the approach
  double Slope = 0;                                        // ft lost in a NM
  double Bank = 0;                                         // deg; in turns
  double (*KnotsOf)(int speed, double altitude) = {};      // of a leg's speed
  double (*Airspeed)(double knots, double altitude) = {};  // the true one
};

// For a plan whose distances and courses are current. Distances are in NM.
class FlownWay {
 public:
  FlownWay() = default;
  FlownWay(const List<LegRec>& legs, const SetDataRec& data, const CduDataRec& type,
           const std::vector<UpperLimit>& limits, const DescentFlight& descent);

  // So far before its fix the leg ends for a turn; 0 where the plan goes straight on.
  double TurnBegins(int row) const { return At(row).begins; }

  // The turns at the fixes from the first leg on, without that of the last, shorten the way between them by this.
  double Saved(int first, int last) const { return At(first).saved - At(last).saved; }

 private:
  struct Turn {
    double begins = 0;
    double saved = 0;  // by this one and those behind it
  };
  Turn At(int row) const;

  std::vector<Turn> turns;
};

// ft/min at which an aircraft comes down that is so many feet above its path, which itself goes down at that rate and
// leads to the next altitude in so many minutes. It hurries only where it would miss that altitude.
double SinkRate(double ofPath, double above, double minutes);
