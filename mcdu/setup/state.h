// What the check of a company route leaves for those who insert it.
#pragma once

#include <string>

struct SetupState {
  std::string RouteSid, RouteSidFixes, RouteAirways, RouteStar, RouteStarFixes;  // written by CheckRoute
};
extern SetupState setup;
