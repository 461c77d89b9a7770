// The automatic route between two airports.
#pragma once

#include <string>

constexpr char kFoundRouteMark[] = "0A";  // ends the name of such a route: EDDFLOWW0A

enum class RouteUse {
  plan,       // replaces the en-route legs of the plan on display, without a modification; INIT shows the progress
  alternate,  // becomes routes.ProposedAltnLegs and AltViaAirway
};

// Searches (airway_search.h) while events go on, and empties the scratchpad. A route that stops short is taken as far
// as it goes. Nothing is written without one, when the flight's airports or the plan on display have changed meanwhile,
// or when another setup has the turn. An unknown airport of the plan leaves "AUTO" in routes.AutoRouteStatus.
void AutoRoute(const std::string& start, const std::string& end, RouteUse use);
