// A controller who leads the aircraft to the final of a runway by radar. The pilot selects the headings and the level
// on his panel, and presses no key of the unit.
#pragma once

#include "mcdu/flightplan/runway_ends.h"
#include "mcdu/guidance/lateral/steering.h"
#include "simulator/aircraft.h"

class Controller {
 public:
  Controller(simulator::Aircraft& led, const RunwayEnd& runway);

  void Lead();  // once a cycle; over when the pilot has armed the approach
  bool Over() const { return over; }

 private:
  struct Place {
    double before, beside;  // NM; of the threshold, and right of the final
  };
  Place Seen() const;
  double CourseTo(const Place& place) const;

  simulator::Aircraft& led;
  const RunwayEnd runway;
  const double side;  // 1 right of the final, -1 left
  bool over = false;
};
