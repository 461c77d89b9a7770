// PERF is six pages under one name. Its builder, its keys and the screen's colour rules agree here on which one it is.
#pragma once

#include <cstdint>

enum class PerfPage : int16_t { takeOff = 1, climb, cruise, descent, approach, goAround };

void ChoosePerfPage(PerfPage page);  // for this side

// The page chosen on this side, TAKE OFF at first. Above the acceleration height CLB stands in for TAKE OFF.
PerfPage ShownPerfPage();

bool AboveAcceleration(double elevation);  // the aircraft is, at an airport of this elevation in ft
bool PhaseActive(PerfPage page);           // the aircraft flies the page's phase, and the title is green
bool ApproachOffered(PerfPage page);       // its line 6 is ACTIVATE APPR PHASE
bool GoAroundThrust();                     // the levers stand at MCT or TO GA
