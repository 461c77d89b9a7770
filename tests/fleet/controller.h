// Leads the aircraft to the final of a runway as a controller does by radar, or as a pilot flies his circuit by sight.
// No key of the unit is pressed.
#pragma once

#include "mcdu/flightplan/runway_ends.h"
#include "mcdu/guidance/lateral/steering.h"
#include "simulator/aircraft.h"

struct WayToFinal {
  double level = 3000;               // ft above the runway
  double downwind = 6, length = 18;  // NM beside the final, and before the runway where the base begins
  bool byHand = false;               // else the headings are selected on the panel
};

class Controller {
 public:
  Controller(simulator::Aircraft& led, const RunwayEnd& runway, const WayToFinal& way = {});

  void Lead();  // once a cycle; over when the pilot has armed the approach
  bool Over() const { return over; }

 private:
  struct Place {
    double before, beside;  // NM; of the threshold, and right of the final
  };
  Place Seen() const;
  double CourseTo(const Place& place) const;

  void Steer(double heading);

  simulator::Aircraft& led;
  const RunwayEnd runway;
  const WayToFinal way;
  const double side;  // 1 right of the final, -1 left
  bool over = false;
};
