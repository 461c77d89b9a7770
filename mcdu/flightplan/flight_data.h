// The two stored records mix what belongs to a flight with what belongs to the unit and the aircraft. flight_data.cpp
// says of every field whose it is.
#pragma once

#include "mcdu/state/records.h"

// Brings a stored flight back into SetData or CduData. The unit's settings and windows, the aircraft's type, what has
// been learnt about it and how it is flown at this moment stay as they are.
void TakeFlightData(SetDataRec stored);
void TakeFlightData(CduDataRec stored);

// The reverse, for another aircraft type: brings its record into CduData, with what has been learnt about it and its
// settings. The flight, and what the unit has only once, stay as they are.
void TakeTypeData(CduDataRec stored);

// A new flight has no cruise level, weights and speeds yet, and neither take-off nor landing entries.
void ForgetPerformance();
constexpr int16_t kNotEntered = -1;  // a speed or weight then
