// The form of a ".preset" file: a table of 11 block positions (counted from 1), a table of 11 last leg numbers, and
// then the blocks 1 to 7 as packed records.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

struct Preset {
  SetDataRec SetData, SecSetData;
  CduDataRec CduData;
  List<LegRec> FlightLegs, SecLegs;
  List<LegRec> MissedLegs, AltnLegs;  // a file may lack these two: they are then empty
};

std::string PackPreset(const Preset& preset);

// None: a block does not lie within the bytes, or holds what no flight can.
std::optional<Preset> UnpackPreset(std::string_view bytes);
