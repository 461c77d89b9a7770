// The few values that the helpers share.
#pragma once

#include <array>
#include <cstdint>

struct CommonState {
  std::array<int32_t, 6> Alternates{};  // Navaids indexes of the 3 airports nearest the destination, in 1-3
  char DegreeMark = 176;                // degree sign
  bool ErrorLog = true;                 // WriteLog writes. Not the flight log: FlightPathLog
};
extern CommonState common;
