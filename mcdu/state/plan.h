// The flight plan in use, the secondary plan and the copies for ERASE. Written by flightplan/ and editing/ and by the
// keys that edit; the guidance sequences it.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

struct PlanState {
  List<LegRec> FlightLegs;              // plan in use; 0 = starting point
  List<LegRec> MissedLegs;              // missed approach
  List<LegRec> AltnLegs;                // route to the alternate in use
  List<RouteExtraRec> RouteExtra;       // rows of ROUTE, from 1
  bool RouteLoading = false;            // a key, route or procedure edits the plan; macros wait, predictions stop
  std::string ProcHoldText;             // holding token of an approach, for SetMissedApp
  LegRec DirToLeg;                      // chosen direct-to target
  std::string PrevAlternate;            // alternate before the change on ALTERN
  List<LegRec> PrevAltnLegs;            // the route to it
  Text<4> PrevAltnStart;                // the destination at which that begins
  std::array<int32_t, 6> Alternates{};  // Navaids indexes of the 3 airports nearest the destination, in 1-3

  // The secondary plan; flightplan/secondary.cpp keeps the rest of it
  List<LegRec> SecLegs;         // secondary plan
  List<LegRec> SecMissedLegs;   // its missed approach
  SetDataRec SecSetData;        // its flight data
  CduDataRec SecCduData;        // its type record
  bool SecondaryShown = false;  // its stores are swapped in now

  // What ERASE brings back. The guidance moves its active leg on as the aircraft passes the fixes.
  List<LegRec> SavedLegs;               // FlightLegs before the modification
  SetDataRec SavedSetData;              // SetData before it
  LegRec SavedFromLeg;                  // flight.FromLeg of that plan
  List<RouteExtraRec> SavedRouteExtra;  // RouteExtra before it
  bool Diverted = false;                // it gives the plan a new destination
  bool DirectToWaits = false;           // it is a direct-to that is being prepared; written by exec
  bool PlanKept = false;                // these copies belong to the modification that waits for EXEC; written by exec

  // Looking a waypoint up
  List<NavaidRec> FoundNavs;                  // candidates of the last lookup, from 1
  int16_t SelWptPage = 0;                     // page of SELWPT, always 1
  bool AutoPickNearest = false;               // take the nearest of equal idents
  double LookupRefLat = 0, LookupRefLon = 0;  // deg; nearest to this point
  bool ProcIsDeparture = false;               // SID (true) or STAR key; FindProcNavs reads it
};
extern PlanState plan;
