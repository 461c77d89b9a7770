// The catalogue of company routes: the text files "routes\CoRoute*.txt", with two lines for each route.
//
//   / a comment
//   EDDFLSZH1 EDDF LSZH                    name, origin and destination
//   >ANEK1F ANEKI UY163 NATOR RILA1Z       departure, fixes and airways, arrival; see route_check.h
//
// Where the first line lacks an airport, the route begins with the origin and ends with the destination.
#pragma once

// Loads the first route whose name begins with the scratchpad's entry: it begins a new flight on the plan on display,
// without a modification, and INIT is shown, with "NOT IN DATA BASE" when a word of the route is not in the plan.
// false: there is no such route, its origin is unknown or another setup has the turn, and page, entry and plan are as
// they were. An entry that is the name of a saved route has to be the whole name here too. The entry "TEST" loads
// nothing and checks all routes into the log.
bool CheckCoRouteFile();
