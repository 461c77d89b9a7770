// What the pages of the navigation database and their keys share.
#pragma once

#include <cstdint>

#include "mcdu/state/list.h"

// The record of this index that NEXT leads to: the first with the ident on display that stands behind it. 0: none.
int32_t NextOfSameIdent(const List<int32_t>& index);

bool WorkEntryComplete();  // the waypoint being defined can be saved
