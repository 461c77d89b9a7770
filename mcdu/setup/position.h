// Moves the aircraft in the simulator. Nobody learns whether it has followed.
#pragma once

#include <cstdint>

#include "mcdu/state/records.h"

constexpr float kOnTheGround = -99;          // in place of an altitude
constexpr double kAirportsOnlyHeight = 100;  // ft above the ground; from here on any waypoint may be the target

struct PlacementState {
  LegRec QsetTarget;  // position to set, with AltCstr (ft), Speed (kt) and Heading (deg); written here and by its pages
};
extern PlacementState placement;

// For a preset: in one exchange, with gear and parking brake to suit, and the simulator stays paused. The heading is
// magnetic. Altitude and speed come back as they have been set; without a link only the target changes.
void SetPosition(float lat, float lon, float& altitude, int16_t& speed, float heading);

// These two go to the target in slew mode, step by step, and let events run for some seconds.
void SlewToTarget();  // its heading is magnetic
// Its heading is true. Sets the standard pressure too. A stand-alone simulator is paused meanwhile, and an old one is
// helped down to the ground.
void PlaceAtTarget();

void AnnounceNewAirport();  // before PlaceAtTarget, to a simulator that wants it; lets events run
