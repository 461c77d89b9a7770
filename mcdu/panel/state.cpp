/*
 * Defines the one panel state object, which starts from its declared defaults.
 */
#include "mcdu/panel/state.h"

PanelState panel;
