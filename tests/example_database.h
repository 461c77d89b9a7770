// A small navigation database for tests: two navaids, a few fixes, one of them twice, and two airports.
//
//   VRA    VOR  50.0, 8.0   112.30        EXXA  airport  49.9, 7.9   origin
//   VRB    VOR  50.5, 9.5   113.40        EXXB  airport  51.0, 10.5  destination, runway 27 at 51.0, 10.55
//   ALFAA  fix  50.2, 8.3                 DELTA fix      50.3, 9.3   and again at 40.0, -3.0
//   BRAVO  fix  50.6, 8.8
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "mcdu/common/side.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"
#include "mcdu/predictions/state.h"
#include "mcdu/routes/state.h"

namespace example {

inline NavaidRec Navaid(const char* kind, const char* ident, double lat, double lon, float freq = 0) {
  NavaidRec record;
  record.Kind = kind;
  record.Name = ident;
  record.Ident = ident;
  record.Lat = lat;
  record.Lon = lon;
  record.Freq = freq;
  return record;
}

// The indexes that the start-up builds over lifecycle.Navaids, as far as lookups use them.
inline void IndexNavaids() {
  lifecycle.IdentIndex.Clear();
  lifecycle.NavaidIndex.Clear();
  for (int i = 1; i <= lifecycle.Navaids.Last(); ++i) {
    lifecycle.IdentIndex.Add(i);
    const NavaidRec& record = lifecycle.Navaids[i];
    if (record.Kind == "VOR" || record.Kind == "NDB" || record.Kind == "ILS") lifecycle.NavaidIndex.Add(i);
  }
  lifecycle.NavaidIndex[0] = lifecycle.NavaidIndex.Last();
  std::stable_sort(lifecycle.IdentIndex.begin(), lifecycle.IdentIndex.end(), [](int32_t a, int32_t b) {
    return lifecycle.Navaids[a].Ident.Full() < lifecycle.Navaids[b].Ident.Full();
  });
}

inline void AddNavaid(const NavaidRec& record) {
  lifecycle.Navaids.Add(record);
  IndexNavaids();
}

inline void AddRunway(const char* airport, const char* designators, double lat, double lon, double course) {
  RunwayRec runway;
  runway.Airport = airport;
  runway.Name = designators;
  runway.Lat = lat;
  runway.Lon = lon;
  runway.Course = course;
  runway.Elevation = 500;
  lifecycle.Runways.Add(runway);
}

// Forgets all state of earlier tests and loads the database; origin and destination are set, the aircraft is over VRA.
inline void Load() {
  lifecycle = {};
  flightplan = {};
  guidance = {};
  keys = {};
  predictions = {};
  routes = {};
  panel = {};
  side = {};
  SetData = {};
  CduData = {};

  NavaidRec origin = Navaid("ICA", "EXXA", 49.9, 7.9), destination = Navaid("ICA", "EXXB", 51.0, 10.5);
  origin.Elevation = 364;
  destination.Elevation = 500;
  for (const NavaidRec& record :
       {Navaid("VOR", "VRA", 50.0, 8.0, 112.3f), Navaid("VOR", "VRB", 50.5, 9.5, 113.4f),
        Navaid("FIX", "ALFAA", 50.2, 8.3), Navaid("FIX", "BRAVO", 50.6, 8.8), Navaid("FIX", "DELTA", 40.0, -3.0),
        Navaid("FIX", "DELTA", 50.3, 9.3), origin, destination}) {
    lifecycle.Navaids.Add(record);
  }
  IndexNavaids();
  AddRunway("EXXB", "27 /09 ", 51.0, 10.55, 270);

  guidance.AcLat = 50.0;
  guidance.AcLon = 8.0;
  SetData.OrigIcao = "EXXA";
  SetData.OrigLat = 49.9;
  SetData.OrigLon = 7.9;
  SetData.OrigElevation = 364;
  SetData.DestIcao = "EXXB";
  SetData.DestLat = 51.0;
  SetData.DestLon = 10.5;
  SetData.DestElevation = 500;
  SetData.LegsPage = 1;
}

}  // namespace example
