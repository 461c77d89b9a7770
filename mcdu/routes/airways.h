// The fixes of an airway between two of its points, and the legs that they become. See flightplan/airway_point.h for a
// single fix and airway_graph.h for where the airways lead from one.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "mcdu/state/records.h"

struct AirwayFiles;

// A fix of the plan at which an airway is joined. Its position tells it from its namesakes.
struct AirwayStart {
  Text<5> Ident;
  double Lat = 0, Lon = 0;  // deg
};
AirwayStart StartAt(const LegRec& leg);
AirwayStart StartAt(const AwyFixRec& fix);
AirwayStart StartAt(const RouteExtraRec& row);  // where the row ends

// Fills routes.AwySegment with the fixes from the start to the ident in flying order, both included. One name may serve
// several separate stretches: the result is empty unless one of them leads from that very fix to the ident. Trailing
// blanks do not count. With the start's own ident it only answers whether the airway passes the start: the result is
// that one fix then, and nothing to fly.
void FindAirway(std::string_view airway, const AirwayStart& from, std::string_view toIdent);
void FindAirway(AirwayFiles& files, std::string_view airway, const AirwayStart& from, std::string_view toIdent);

// For the words of a route, which have no position yet: the fixes of the first word from which FindAirway gets to the
// second. A constraint behind an ident ("WSN/FL200") does not count. Empty: the airway joins the two nowhere.
std::vector<AwyFixRec> AirwayStarts(std::string_view airway, std::string_view fromWord, std::string_view toWord);

// The leg to a fix of an airway: labelled kAirwayMark and the airway's name where one is given, Kind and Code 0.
LegRec AirwayLeg(const AwyFixRec& fix, std::string_view airway);

// Inserts such legs of that Kind into FlightLegs from the row on, for the fixes of routes.AwySegment from firstFix on.
// Returns how many. With the first one left out, the leg before the row is where the airway begins.
int InsertAirwayLegs(int row, std::string_view airway, int firstFix, int16_t kind = 0);

// What a typed "airway/fix" and an airway in a leg line do: inserts at the row the way from the leg before it to the
// fix. Returns the number of legs; 0: the airway does not join the two.
int JoinAirway(int row, std::string_view airway, std::string_view toIdent, int16_t kind);
