/*
 * Defines the one display state that pages and windows share.
 */
#include "mcdu/display/state.h"

DisplayState display;
