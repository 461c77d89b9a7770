// What an ident or a frequency means here: lookups in the navigation database, nearest candidate first.
//
// In all of them a mode other than 0 keeps the nearest candidate alone. A record matches `kinds` when its kind occurs
// in that text ("VOR", "VOR NDB", "ICA"); an empty text accepts every kind. Holdings ("HLD") are found only when asked
// for. An empty ident looks for the frequency (MHz or kHz) instead, within 200 NM.
#pragma once

#include <optional>
#include <string_view>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// The candidates as a list of its own, ordered from the given position. For timers, which must not exchange the list
// under the pilot's finger.
List<NavaidRec> SearchNavs(std::string_view ident, int mode, std::string_view kinds, double frequency, double latitude,
                           double longitude);

// Fills plan.FoundNavs, ordered from the aircraft; from LookupRefLat, LookupRefLon, and with the nearest
// candidate alone, while AutoPickNearest is set. No candidate: FoundNavs is empty.
void FindNavs(std::string_view ident, int mode, std::string_view kinds, double frequency);

// The nearest candidate of FindNavs, which also stays in plan.FoundNavs. None: there is no candidate.
std::optional<NavaidRec> FindNearest(std::string_view ident, std::string_view kinds = "", double frequency = 0);

// FindNavs around the airport of a terminal procedure: the origin while plan.ProcIsDeparture is set, else the
// destination. "RW" and a designator finds that runway of the airport. Sets LookupRefLat, LookupRefLon.
void FindProcNavs(std::string_view ident, int mode, std::string_view kinds);

// Sets LookupRefLat, LookupRefLon to the airport that FindProcNavs works around.
void LookAroundProcAirport();

int FindAirport(std::string_view icao);       // index in navdata.Navaids; 0: the database does not have it
int FindFirstRecord(std::string_view ident);  // the same for the first record of any kind. The user's own runways,
                                              // which have their airport's ident, come last

// Fills plan.FoundNavs with the database's records of that ident, in no order and without holdings. Returns the index
// of one of them in navdata.Navaids; 0: there is none.
int LookupNav(std::string_view ident);

// Fills plan.FoundNavs with the beacons and then the fixes that are nearer than the limit (NM), in no other order.
void NavsNear(double latitude, double longitude, double limit);

// A published holding, as an "HLD" record codes it.
struct PublishedHold {
  double course = 0;    // deg, inbound
  int speed = 0;        // kt; 0 = none published
  double minutes = 0;   // of a leg; 0 = by distance
  double distance = 0;  // NM; 0 = by time
  char turn = 'R';      // R or L
};
PublishedHold ReadHold(const NavaidRec& record);
