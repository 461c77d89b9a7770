// Flying the plan leg by leg.
#pragma once

#include "mcdu/state/records.h"

// Steers along the active leg and passes it when it ends; flight.GuidanceTrack is the track to fly. true: at least
// one leg has been passed. Legs are passed only in flight, and the last one never.
bool FlyActiveLeg();

bool IsGap(const LegRec& leg);  // the aircraft keeps its heading there until the pilot says where to go on

// NM from its fix at which the active leg or a later one ends, for a turn at the present speed or on a parallel path.
double TurnAnticipation(int row);

// For a plan that has come back: passes the fixes that the aircraft has left behind on another way, however far
// aside, and holds at them. It stops at the fix that the aircraft has been flying to, and
// without that in the plan at the approach.
void PassFixesLeftBehind(const LegRec& flownTo);

// The way to the active leg begins at the aircraft's present position and time: makes flight.FromLeg and the plan's
// starting point that point.
void StartFromAircraft(const char* ident);
bool BeganAtAircraft(const LegRec& start);  // such a point
