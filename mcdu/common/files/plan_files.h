// Flight plans in files: sequences of legs, with origin, destination and the ROUTE rows in trailer legs behind them.
#pragma once

#include <string>
#include <string_view>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// The plan in use (FlightLegs) with its trailers, whole: "cdu.rou" and the ".cfp" files.
bool WritePlan(const std::string& path);  // false: it failed, which is traced, and the old file stands
std::string PackPlan();                   // what it writes
void ReadPlan(const std::string& path);   // a missing or empty file gives an empty plan

// A list of legs as it stands, without trailers: published plans, "awy.tmp". With first = 1 element 0 is left out.
bool WriteLegs(const std::string& path, const List<LegRec>& legs, int first = 0);  // false: as WritePlan
List<LegRec> ReadLegs(const std::string& path);  // a missing file gives element 0 only

// The steps between, for files that hold more than a plan.
List<LegRec> UnpackLegs(std::string_view bytes);  // as ReadLegs reads them: a point on the equator keeps its position
void DumpCompleteRoute(int last);                 // appends the trailer legs to FlightLegs, whose last leg is given
void LoadSavedRoute();                            // takes what the trailer legs of FlightLegs carry, and the legs away

// A ROUTE row as files hold it, and back.
LegRec RowTrailer(const RouteExtraRec& row);
RouteExtraRec RowOf(const LegRec& leg);
