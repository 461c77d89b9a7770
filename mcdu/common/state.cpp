/*
 * Defines the single objects for the shared values and the sides.
 */
#include "mcdu/common/state.h"

#include "mcdu/common/side.h"

CommonState common;
Side side;
Side otherSide;
