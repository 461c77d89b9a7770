// The results of the last prediction run, written by predictions/. Whoever changes the flight asks for a new run here.
#pragma once

#include <cstdint>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

struct PredictionsState {
  bool PredictionsDue = false;              // run CalcPredictions at the next background tick
  int16_t RecalcRequest = 0;                // request code; not 0 = predictions wanted
  float LastPredictionsTime = 0;            // s; last periodic prediction or key
  List<LegRec> PublishedPseudoLegs;         // pseudo-waypoints of the last run
  List<int32_t> LegFuel;                    // lb; fuel on board at each leg; last = destination; empty = not known
  List<LegRec> PathLegs = List<LegRec>(5);  // 1 = BRG/DIST TO point of PROG (5 blank ones at first)
  bool FlightOver = false;                  // landed at the destination, plan unchanged since; set by the guidance
  bool CalcIng = false;                     // a run works on the plan and lets events run; the other cycles rest
  bool PredPublishing = false;              // its results are being handed back
  int16_t RerunCount = 0;                   // reasons for another run
  bool RouteJustLoaded = false;             // a route file was read or written; results are not handed back
  int16_t PlanCounter = 0;                  // 1-10; published + 2
  double PrevRunDist = 0;                   // NM; 0 after a new origin or destination
  double PubTodLat = -1, PubTodLon = 0;     // deg; top of descent; latitude -1 = none
  double TripFuel = 0;  // lb; burnt from the aircraft to the destination, or until the tanks are dry

  void CountPlanChange() { PlanCounter = PlanCounter < 10 ? static_cast<int16_t>(PlanCounter + 1) : int16_t{1}; }
};
extern PredictionsState predictions;
