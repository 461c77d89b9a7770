// A new destination or alternate, and a plan begun afresh.
#pragma once

#include "mcdu/state/records.h"

// What stays of the plan. With the first two, in flight, the active leg stays in any case.
enum class KeptLegs {
  upToArrival,   // the way to the old destination's STAR or approach
  upToSelected,  // the waypoint that the pilot revises
  none,          // no gap either: in flight the aircraft goes direct from where it is
};

// Makes an airport the destination and ends the plan there, behind a discontinuity. Begins the modification itself. A
// route to another airport loses its name, and what stays of the old arrival its upper altitude limits. An index that
// is no entry of Navaids changes nothing.
void SetDest(int navaid, KeptLegs kept = KeptLegs::upToArrival);

// Ident, position and elevation of that end of the flight. A transition altitude that was entered for another origin
// counts as entered no more, so that the database's takes its place. Nothing else changes.
void SetOriginFrom(const NavaidRec& airport);
void SetDestinationFrom(const NavaidRec& airport);

bool BothAirportsSet();  // origin and destination

void SetAlternate(int navaid);  // 0 = none. The route to another alternate goes
int AlternateAirport();         // its index in Navaids; 0: none, or the database does not have it
bool AlternatePending();        // a change made on ALTERN waits for that page's INSERT or ERASE

// Empties the route. Weights, speeds, flight number, alternate and secondary plan stay.
void FlushRoute();
