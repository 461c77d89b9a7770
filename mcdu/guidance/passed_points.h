// The pseudo-waypoints of the last run while the aircraft flies past them.
#pragma once

// Drops those that lie behind the aircraft from predictions.PublishedPseudoLegs; the next run would only do so after a
// minute. To be called in every guidance cycle.
void DropPassedPoints();
