// The runways of an airport by their ends. A record stands for the end that it names first, and may name the opposite
// one too.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct RunwayEnd {
  std::string Designator;
  double Lat = 0, Lon = 0;      // deg; threshold
  double Course = 0;            // deg true
  float Elevation = 0;          // ft
  float Length = 0, Width = 0;  // as the database has them
};

// The longest first. A record that repeats a designator adds nothing, unless both of its own are the same.
std::vector<RunwayEnd> RunwayEnds(std::string_view airport);

// The end of the last record whose name begins so, unless the designator is known as an opposite end alone.
std::optional<RunwayEnd> FindRunwayEnd(std::string_view airport, std::string_view designator);
