// A flight over the sample data from runway to runway, with the keys that a pilot presses on the way.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "tests/fleet/watch.h"
#include "tests/mutator.h"
#include "tests/rig.h"

struct Weather {
  int windFrom = 0, wind = 0;  // degrees true, knots
  int air = 0;                 // degrees warmer than standard
};

struct Trip {
  std::string route;  // a company route, or two airports for the route finder
  std::string level;
  std::string approach = {}, star = {};  // none: the route as it comes
  std::string runway = {}, sid = {};
  Weather weather = {};

  std::string Name() const;
};

// An airport of the sample data with its approaches, and ways to it.
struct FleetAirport {
  struct Way {
    std::string origin, level, star;
  };
  std::string icao;
  std::vector<std::string> approaches;
  std::vector<Way> ways;
};
const std::vector<FleetAirport>& FleetAirports();
std::vector<Trip> FoundTrips();    // each approach from each side
std::vector<Trip> CompanyTrips();  // by company routes, each with an approach
std::vector<Trip> WeatherTrips();  // each approach in wind, or in air that is warmer or colder than standard

class FleetFlight : public Unit {
 protected:
  void Prepare() override { WriteFile("mcdu.ini", "UseOpenGL=Off\n"); }  // drawing would take most of the time
  void SetFlightUp(const Trip& trip, const std::vector<std::string>& otherAirports = {});
  void TakeOff();

  // Simulated time goes on, and the watch looks on. The flight fails when the condition does not come.
  void FlyUntil(const std::function<bool()>& reached, double minutes);
  void FlyFor(double seconds);

  // Keys
  void CloseGaps();  // that are still ahead
  void ChooseArrival(const std::string& approach, const std::string& star);
  std::string LineOf(const std::string& text);  // scrolls F-PLN to the row
  void OpenPlan();                              // F-PLN with an empty scratchpad

  std::unique_ptr<FleetWatch> watch;
  double time = 0;  // s since the take-off began

 private:
  bool traced = false;  // MCDU_FLEET_TRACE=1 prints the flight
};
