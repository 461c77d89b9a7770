// Where the route finder may join and leave the airways. Each ident is listed once, in the order of the file; a
// procedure without a fix gives an empty one. Only the base files are read; a missing one gives an empty list.
#pragma once

#include <string>

// routes.DepartureFixes: where the airport's SIDs and their transitions end.
void LoadSids(const std::string& airport);

// routes.ArrivalFixes: where its STARs begin, or its approaches when the STAR file does not know the airport.
void LoadStars(const std::string& airport);
