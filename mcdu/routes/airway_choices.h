// What the AIRWAYS page offers to the rows of ROUTE. Both lookups fill routes.AwyEntries and show the page; when they
// find nothing the list is empty and the page stays.
#pragma once

#include <cstdint>
#include <string_view>

void ShowAirways();  // the nodes of the network near the origin

// The nodes that the airways lead to from a fix (RouteExtraRec.FixRecNo); target as for BuildAirways. Changes no leg.
void InsertAirway(int32_t startFix, std::string_view target);

// The display programs may ask for the list, which is then published as "awy.tmp". This takes it back.
void RemovePublishedAirways();
