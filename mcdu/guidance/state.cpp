/*
 * Holds the one GuidanceState that the guidance code shares between cycles.
 */
#include "mcdu/guidance/state.h"

GuidanceState guidance;
