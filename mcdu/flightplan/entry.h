// What the pilot typed beside a row of the plan becomes a leg, a constraint or a deletion.
#pragma once

#include <string>

// Acts at SetData.SelectedLeg; row and active only repeat SelectedLeg and ActiveLeg. The caller has begun the
// modification (exec mode 1).
//
// flag 0, a pilot's entry: shows LEGS and empties the scratchpad after a change. Several candidates show SELWPT, with
// the entry still in the scratchpad. A refused entry leaves the plan as it was and a text between asterisks in the
// scratchpad. flag 1, a program's call: no message, no page, the scratchpad is left alone.
//
// Afterwards FoundNavs holds one record when a leg was inserted or the row held the ident already, every candidate when
// the pilot has to choose, none otherwise.
void WptInput(std::string entry, int row, int active, int flag);
