// N1 limits by temperature and altitude, as aircraft type files hold them: a header line that begins with "C" and names
// the altitudes, then one row a temperature, the hottest first. Fields are separated by tabs.
#pragma once

#include <optional>
#include <string>

#include "mcdu/state/list.h"

// The N1 in percent, rounded down to one decimal. The header is lines[header], the rows follow it up to an empty line
// or one that contains "end". Above the hottest row and below the lowest altitude the value at the edge counts; above
// the highest altitude the line through the last two columns goes on. Nothing when it is colder than the last row, or
// when there is no header.
std::optional<double> N1FromTable(const List<std::string>& lines, int header, double temperature, double altitude);

double WholeTenths(double n1);  // the largest multiple of 0.1 not above it
