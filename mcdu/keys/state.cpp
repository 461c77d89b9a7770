/*
 * Holds the one definition of the object declared extern in state.h.
 */
#include "mcdu/keys/state.h"

KeysState keys;
