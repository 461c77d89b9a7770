// The form of a ".preset" file: a table of 11 block positions (counted from 1), a table of 11 last leg numbers, and
// then the blocks 1 to 7 as packed records. The blocks 8 (ROUTE rows) and 9 (FLAPS/THS) follow only where there are
// rows or a trim; a reader that knows seven blocks passes over them.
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
  List<RouteExtraRec> RouteExtra;
  std::string FlapsThs;  // the entry as typed; empty: it has no trim, and CduData holds the rest
};

std::string PackPreset(const Preset& preset);

// None: a block does not lie within the bytes, or holds what no flight can.
std::optional<Preset> UnpackPreset(std::string_view bytes);
