/*
 * Defines the one RunsState that the users of the header share.
 */
#include "mcdu/predictions/state.h"

RunsState runs;
