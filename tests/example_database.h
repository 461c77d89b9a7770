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

#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "tests/fresh_state.h"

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

// The indexes that the start-up builds over navdata.Navaids, as far as lookups use them.
inline void IndexNavaids() {
  navdata.IdentIndex.Clear();
  navdata.NavaidIndex.Clear();
  for (int i = 1; i <= navdata.Navaids.Last(); ++i) {
    navdata.IdentIndex.Add(i);
    const NavaidRec& record = navdata.Navaids[i];
    if (record.Kind == "VOR" || record.Kind == "NDB" || record.Kind == "ILS") navdata.NavaidIndex.Add(i);
  }
  navdata.NavaidIndex[0] = navdata.NavaidIndex.Last();
  std::stable_sort(navdata.IdentIndex.begin(), navdata.IdentIndex.end(), [](int32_t a, int32_t b) {
    return navdata.Navaids[a].Ident.Full() < navdata.Navaids[b].Ident.Full();
  });
}

inline void AddNavaid(const NavaidRec& record) {
  navdata.Navaids.Add(record);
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
  navdata.Runways.Add(runway);
}

// Forgets all state of earlier tests and loads the database; origin and destination are set, the aircraft is over VRA.
inline void Load() {
  ForgetState();
  guidance = {};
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
    navdata.Navaids.Add(record);
  }
  IndexNavaids();
  AddRunway("EXXB", "27 /09 ", 51.0, 10.55, 270);

  aircraft.AcLat = 50.0;
  aircraft.AcLon = 8.0;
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
