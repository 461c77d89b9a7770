// For tests that set the shared state by hand.
#pragma once

#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"

// Every subject as the program finds it at its start. The two stored records and the sides stay.
inline void ForgetState() {
  settings = {};
  navdata = {};
  aircraftType = {};
  aircraft = {};
  plan = {};
  flight = {};
  entries = {};
  radios = {};
  predictions = {};
  routes = {};
  screen = {};
  cockpit = {};
  session = {};
}
