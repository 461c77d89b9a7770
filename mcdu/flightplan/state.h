// The flight plan in use, its companions and the secondary plan.
#pragma once

#include <cstdint>
#include <string>

#include "mcdu/common/list.h"
#include "mcdu/common/records.h"

struct FlightplanState {
  List<LegRec> FlightLegs;                    // plan in use; 0 = starting point
  List<LegRec> MissedLegs;                    // missed approach
  List<LegRec> AltnLegs;                      // route to the alternate in use
  List<LegRec> SecLegs;                       // secondary plan
  List<LegRec> SecMissedLegs;                 // its missed approach
  SetDataRec SecSetData;                      // its flight data
  CduDataRec SecCduData;                      // its type record
  bool SecondaryShown = false;                // its stores are swapped in now
  List<RouteExtraRec> RouteExtra;             // rows of ROUTE, from 1
  List<NavaidRec> FoundNavs;                  // candidates of the last lookup, from 1
  int16_t SelWptPage = 0;                     // page of SELWPT, always 1
  bool AutoPickNearest = false;               // take the nearest of equal idents
  double LookupRefLat = 0, LookupRefLon = 0;  // deg; nearest to this point
  bool RouteLoading =
      false;  // a key, route or procedure edits the plan; macros wait, predictions stop (also while CoRouteLoading)
  std::string AirwayFromFix, AirwayToFix;  // ends of the airway last looked up
  std::string ProcHoldText;                // holding token of an approach, for SetMissedApp
};
extern FlightplanState flightplan;
