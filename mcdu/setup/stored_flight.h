// What a flight from a file of packed records must be like. Damage turns their numbers into any other, or into none,
// and the predictions would carry that into the whole plan.
#pragma once

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

// Every position, also of the airports' trailers and of element 0, is on the globe; every course, distance and altitude
// is a number that a flight can have.
bool IsFlyable(const List<LegRec>& legs);
bool IsFlyable(const SetDataRec& data);  // the same for its airports and runways
