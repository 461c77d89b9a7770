// What the database says of a runway beyond its record.
#pragma once

#include <cstdint>
#include <string_view>

#include "mcdu/state/records.h"

constexpr int16_t kRunwayChanged = 65;  // predictions.RecalcRequest

// The first localizer whose name holds both the airport's code and the designator; nullptr without one.
const NavaidRec* FindRunwayIls(std::string_view airport, std::string_view designator);

// Of a localizer, in whole degrees, with the variation at the station.
double MagneticCourse(const NavaidRec& station);

// The first runway of the airport whose designator, padded to three characters, occurs in the text; nullptr without
// one.
const RunwayRec* FindRunwayNamedIn(std::string_view text, const Text<4>& airport);

// As the flight data hold them.
double PlannedCourse(const RunwayRec& runway);     // deg
double PlannedElevation(const RunwayRec& runway);  // ft; never below the sea
float PlannedLength(const RunwayRec& runway);      // NM
