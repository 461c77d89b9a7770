/*
 * Defines the one SetupState object; its texts start out empty.
 */
#include "mcdu/setup/state.h"

SetupState setup;
