/*
 * Defines the one pages object that the page builders share.
 */
#include "mcdu/pages/state.h"

PagesState pages;
