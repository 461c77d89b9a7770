// The departure in the plan: runway, SID and its transition. Whoever wants ERASE to undo a change begins the
// modification first.
#pragma once

#include "mcdu/state/records.h"

// Another runway takes the SID with it. On the ground its ILS is tuned, unless the plan is the secondary one.
void SetDepartureRunway(const RunwayRec& runway);

// The SID, with its common route from routes.ProcTransAll, becomes the beginning of the plan and the first row of
// ROUTE.
void InsertSid(const ProcRec& sid);

// An entry of routes.ProcTransList takes the place of the transition in the plan; "NO TRANS" only removes that.
// In flight the active leg keeps its waypoint, as long as the plan has it.
void InsertSidTransition(const ProcRec& transition);

bool HasSid();     // a saved route has its legs without its name, an edited plan perhaps the name alone
void RemoveSid();  // and its transition

// Without a SID the plan begins with a climb straight ahead and a gap; with one it does not.
void SettleInitialClimb();
