// The missed approach, kept apart from the plan until a go-around.
#pragma once

// Cuts the plan at the runway of the approach and keeps what follows in plan.MissedLegs, which ends with a leg
// "HOLD AT". Without a missed approach the list is empty.
void SetMissedApp();
