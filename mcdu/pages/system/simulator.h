// What EXTERNAL and its keys share.
#pragma once

#include <array>
#include <cstdint>

#include "mcdu/common/simulator/offsets.h"

struct GroundService {
  int32_t offset;
  int bit;  // its value
};
// Power, air and chocks, on lines 1 to 3.
constexpr std::array<GroundService, 3> kGroundServices{
    {{offset::kGroundSupply, 1}, {offset::kGroundSupply, 2}, {offset::kChocks, 1}}};
