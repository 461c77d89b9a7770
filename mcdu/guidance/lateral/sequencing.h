// Flying the plan leg by leg.
#pragma once

// Steers along the active leg and passes it when it ends; flight.GuidanceTrack is the track to fly. true: at least
// one leg has been passed. Legs are passed only in flight, and the last one never.
bool FlyActiveLeg();

// Makes flight.FromLeg a point at the aircraft's present position and time.
void StartFromAircraft(const char* ident);
