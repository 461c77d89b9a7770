// What the pilot typed beside a row of the plan becomes a leg, a constraint or a deletion.
#pragma once

#include <string>

#include "mcdu/state/records.h"

// The forms of an entry, each with an example:
//   VRB               a fix, inserted at the row
//   VRB.CRS090        the same with the path to it, see SetPath
//   VRB/250           the same with a speed or an altitude constraint
//   250/FL120B        speed and altitude constraint of the row's leg; one may be missing
//   UL9/VRB           along the airway from the leg before the row to the fix
//   VRA/090/60        place, bearing and distance
//   VRA-045/VRB-300   the crossing of two bearings
//   N5030/E00845.5    a position
//   (3000)            flown until the altitude is reached
//   CLR               with the CLR key: the row's leg goes
//
// Acts at SetData.SelectedLeg. The caller has begun the modification (Exec::begin).
//
// A pilot's entry shows LEGS and empties the scratchpad after a change. Several candidates show SELWPT, with the entry
// still in the scratchpad. A refused entry leaves the plan as it was and a text between asterisks in the scratchpad. A
// program's entry gives no message and no page, and leaves the scratchpad alone.
//
// Afterwards FoundNavs holds one record when a leg was inserted or the row held the ident already, every candidate when
// the pilot has to choose, none otherwise.
enum class EnteredBy { pilot, program };
void WptInput(const std::string& entry, EnteredBy by = EnteredBy::pilot);

// The path and the constraint of an entry such as VRB.CRS090 or VRB/250, for the leg of a fix that was found otherwise.
void PutTypedWithFix(LegRec& leg, const std::string& entry);
