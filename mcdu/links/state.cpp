/*
 * Defines the one LinksState that all who include the header share.
 */
#include "mcdu/links/state.h"

LinksState links;
