// The simulator's flight-plan files (".pln"): written in its two INI forms, read in those and in its XML form.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "mcdu/state/records.h"

struct SimPlan {
  std::vector<LegRec> Waypoints;     // ident and position; the first is the origin, the last the destination
  std::optional<int32_t> CruiseAlt;  // ft
};

// None: the file is missing or cut off, lacks its origin or its destination, has several waypoints in one line, or is
// damaged: a waypoint has no ident or no place on the globe.
std::optional<SimPlan> ReadSimPlan(const std::string& path);

// The plan on display, in the form that the simulator's version reads. Legs without a position are left out.
std::string SimPlanText();
