/*
 * Defines the one object in which readers, search and pages share their route lists.
 */
#include "mcdu/routes/state.h"

RoutesState routes;
