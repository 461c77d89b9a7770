// One simple aircraft behind the offsets. It takes off, follows the family's command words or the simulator's own
// autopilot, burns fuel and lands. On the ground it rolls as in calm air.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "simulator/offset_server.h"
#include "simulator/radios.h"

namespace simulator {

struct Airport {
  double latitude, longitude;  // degrees
  double elevation;            // ft
};

struct Wind {
  double direction = 0;  // degrees true, where it comes from
  double speed = 0;      // knots high up; a quarter of it blows at the ground
};

struct Start {
  double latitude = 50, longitude = 8;                                 // degrees
  double heading = 90;                                                 // degrees true
  double elevation = 0;                                                // ft; counts where no airport is listed
  std::vector<Airport> airports = {};                                  // the nearest one gives the height of the ground
  std::vector<Station> stations = {};                                  // all that the radios can receive
  std::string folder = {};                                             // of the simulator, as its computer names it
  double variation = 0;                                                // degrees, east positive
  double (*variationAt)(double latitude, double longitude) = nullptr;  // where it changes on the way
  Wind wind = {};
  double air = 0;               // degrees warmer than the standard atmosphere
  bool familyAutopilot = true;  // it flies by the words 0x0520 to 0x0528
  int clock = 12 * 3600;        // time of day, seconds
  double rate = 1;              // simulated seconds in one second, up to 32
};

// A localizer with its glide path of 3 degrees.
struct Ils {
  double latitude, longitude;  // degrees; the runway's threshold
  double elevation;            // ft
  double course;               // degrees true
};

class Aircraft {
 public:
  Aircraft(OffsetServer& server, const Start& start);  // parked; the server must outlive it

  void Pass(double seconds);  // of real time; then writes its state to the offsets

  // What an entry of a client's chain changes at once: a position, a speed, the levers, a tank.
  void Obey(const Request& request);

  // What the pilot selects on the family's autopilot panel takes the place of the unit's target. A direct-to of the
  // unit gives all of it back.
  void SelectHeading(double degrees);                  // true
  void SteerByHand(double degrees);                    // the same without the panel, which tells nobody
  void SelectAltitude(double feet, double vertSpeed);  // ft/min, without a sign
  void SelectSpeed(int knots);
  void ArmApproach(const Ils& ils);  // captured from the selected heading: first the localizer, then the glide path
  void GiveBack();

  std::string ToText() const;  // one line, for people

  bool OnGround() const { return onGround; }
  double Latitude() const { return latitude; }
  double Longitude() const { return longitude; }
  double Altitude() const { return altitude; }  // as the altimeter reads
  double Ias() const { return ias; }
  double Heading() const { return heading; }

 private:
  struct Motion {
    double speed, track;  // knots, degrees true
  };
  struct Targets {
    double speed = 0;      // knots; 0: the speed it has
    double mach = 0;       // in place of the knots; 0: none
    double altitude = 0;   // ft
    double vertSpeed = 0;  // ft/min; 8000 and more: as it likes
    double heading = 0;    // degrees true; negative: the heading it has
  };
  struct Place {
    double before, beside;  // NM; of a runway's threshold, and right of the centre line
  };
  struct Selection {
    std::optional<double> heading, altitude;  // degrees true, ft
    double vertSpeed = 0;                     // ft/min
    std::optional<Ils> ils;
    bool onLocalizer = false, onGlidePath = false;
  };

  void WriteConstants(const Start& start);
  void Step(double seconds);
  Targets ReadTargets() const;
  void TakeSelected(Targets& targets) const;
  void CaptureIls();
  Place PlaceOn(const Ils& ils) const;
  void Roll(double seconds);
  void PushBack(double seconds);
  void Move(double miles, double course);
  void Fly(double seconds, const Targets& targets);
  void Turn(double seconds, double target);
  double DegreesPerSecond() const;
  double WantedVertSpeed(const Targets& targets) const;
  void TouchDown();
  void Burn(double seconds);
  void MoveLevers(double seconds);
  void TakePosition();
  void WriteState();
  void WritePanel();
  bool SpeedManaged() const;  // else the family's autopilot flies the speed of its panel

  double Ground() const;  // ft
  double Fuel() const;    // pounds
  double Height() const { return altitude - Ground(); }
  double Expansion() const;
  double Tas() const;
  double WindSpeed() const;
  Motion OverGround() const;
  uint32_t PushbackState() const;
  bool Pushed() const;

  OffsetServer& offsets;
  std::vector<Airport> airports;
  std::vector<Station> stations;
  double variation;
  double (*variationAt)(double, double);
  Wind wind;
  double air;
  bool familyAutopilot;

  double latitude, longitude, altitude, heading;
  Selection selected;
  double ias = 0;        // knots
  double vertSpeed = 0;  // ft/min
  bool onGround = true;
  double clock;              // seconds of the day
  double flaps = 0;          // 0 to 16383
  double gear = 16383;       // the same
  bool flapsByHand = false;  // somebody has written the lever
  bool gearByHand = false;
  std::array<double, 3> fuel;  // levels of the left, right and centre tanks
};

}  // namespace simulator
