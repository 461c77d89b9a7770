// The navigation database in memory. Written at start-up; the stored navaids also by the pages that edit them.
#pragma once

#include <cstdint>
#include <string>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

struct NavdataState {
  std::string NavDir;                                           // navigation data folder, ends in "\\"
  bool AirwaysPresent = false;                                  // "cdu.awi" was there at start
  std::string ActiveDbText;                                     // validity of the active database
  std::string SecondDbText;                                     // validity of the second database
  List<NavaidRec> Navaids;                                      // "cdu.nav" and user runways; 0 is a dummy
  List<NavaidRec> SupNavaids;                                   // "cdu.sup"; 0 = work entry of NAVDFXS
  List<RunwayRec> Runways;                                      // "cdu.rwy"
  List<int32_t> AirportIndex, NavaidIndex, FixIndex, IlsIndex;  // Navaids indexes by kind; 0 = count
  List<int32_t> IdentIndex;                                     // Navaids indexes sorted by ident; 0 = 0
};
extern NavdataState navdata;
