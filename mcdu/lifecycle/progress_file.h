// "cdu.flt": the progress of a flight that was under way when the unit was ended. It holds a digest of the plan, the
// record, its three lists of legs with a count before each, the upper limits, and at last a digest of all that.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "mcdu/guidance/resumption.h"

std::string PackProgress(const FlightProgress& progress);  // for the plan in use

// Nothing when the bytes are damaged, or were packed for another plan than the one in use.
std::optional<FlightProgress> UnpackProgress(std::string_view bytes);

std::string WithDigest(std::string bytes);  // the last step of packing
