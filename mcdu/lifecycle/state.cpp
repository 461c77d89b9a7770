/*
 * Holds the single lifecycle object that type loading and saving share.
 */
#include "mcdu/lifecycle/state.h"

LifecycleState lifecycle;
