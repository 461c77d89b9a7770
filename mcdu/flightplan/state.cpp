/*
 * Defines the one flight plan state that the header declares.
 */
#include "mcdu/flightplan/state.h"

FlightplanState flightplan;
