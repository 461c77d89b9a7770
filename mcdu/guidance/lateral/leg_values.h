// Distances and courses of the plan in use.
#pragma once

// Works out SegDist, LegDist, CumDist, DistToGo, InbdCourse, Course, Freq and Phase of every leg, and the bearing of
// the active one with the time to it. A leg without a position adds no distance.
void UpdateLegValues();
