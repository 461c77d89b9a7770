// The text form of a route (".sbp"): a line with the airports, then "kind:ident:latitude:longitude:0:altitude:0" for
// each fix.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "mcdu/state/records.h"

struct TextRouteFile {
  std::vector<LegRec> Fixes;  // the airports among them, where the file names them
  int32_t CruiseAlt = 0;      // ft; the last altitude given, 0 = none
};

// A line without an ident or at 0N 0E gives no fix. None: the file is missing or cut off within a line, holds no fix at
// all, or one that is not on the globe.
std::optional<TextRouteFile> ReadTextRoute(const std::string& path);

bool WriteTextRoute(const std::string& path);  // the plan on display; false: it failed, and an older file stands
