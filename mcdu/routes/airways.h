// The fixes of an airway between two of its points, and the legs that they become. See flightplan/airway_point.h for a
// single fix and airway_graph.h for where the airways lead from one.
#pragma once

#include <cstdint>
#include <string_view>

#include "mcdu/state/records.h"

struct AirwayFiles;

// Fills routes.AwySegment with the fixes from one ident to the other in flying order, both included; empty when the
// airway does not lead there. Trailing blanks do not count. With the same ident twice it only answers whether the
// airway passes that fix: the result is not empty then, and nothing to fly.
void FindAirway(std::string_view airway, std::string_view fromIdent, std::string_view toIdent);
void FindAirway(AirwayFiles& files, std::string_view airway, std::string_view fromIdent, std::string_view toIdent);

constexpr std::string_view kAirwayMark = "/aw";  // begins the Name of a leg

// The leg to a fix of an airway: labelled with the mark and the airway's name, Kind and Code 0.
LegRec AirwayLeg(const AwyFixRec& fix, std::string_view airway);

// Inserts such legs of that Kind into FlightLegs from the row on, for the fixes of routes.AwySegment from firstFix on.
// Returns how many. With the first one left out, the leg before the row is where the airway begins.
int InsertAirwayLegs(int row, std::string_view airway, int firstFix, int16_t kind = 0);

// What a typed "airway/fix" and an airway in a leg line do: inserts at the row the way from the leg before it to the
// fix. Returns the number of legs; 0: the airway does not join the two. Sets routes.AirwayFromFix and AirwayToFix.
int JoinAirway(int row, std::string_view airway, std::string_view toIdent, int16_t kind);
