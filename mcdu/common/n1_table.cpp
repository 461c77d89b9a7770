#include "mcdu/common/n1_table.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "mcdu/common/text/numbers.h"
#include "mcdu/state/fixed_text.h"
#include "platform/text.h"

namespace {

// The numbers between the tabs. A tab at the end of a line opens no further column.
std::vector<double> Columns(std::string_view line) {
  line = line.substr(0, line.find_last_not_of(" \t") + 1);
  std::vector<double> columns;
  while (true) {
    const size_t end = line.find('\t');
    columns.push_back(Val(line.substr(0, end)));
    if (end == std::string_view::npos) return columns;
    line.remove_prefix(end + 1);
  }
}

bool Closes(const std::string& line) {
  return TrimEnd(line).empty() || platform::Lower(line).find("end") != std::string::npos;
}

double Between(double x, double x1, double y1, double x2, double y2) {
  return x1 == x2 ? y1 : y1 + (y2 - y1) * (x - x1) / (x2 - x1);
}

// The columns to take for the altitude, of several for the same altitude the first. Both are the same at an edge.
std::pair<size_t, size_t> ColumnsAround(const std::vector<double>& altitudes, size_t count, double altitude) {
  std::vector<size_t> distinct;
  for (size_t i = 1; i < count; ++i)
    if (distinct.empty() || altitudes[i] != altitudes[distinct.back()]) distinct.push_back(i);
  if (distinct.size() == 1 || altitude <= altitudes[distinct[0]]) return {distinct[0], distinct[0]};
  size_t right = 1;
  while (right + 1 < distinct.size() && altitude >= altitudes[distinct[right]]) ++right;
  return {distinct[right - 1], distinct[right]};
}

}  // namespace

double WholeTenths(double n1) {
  constexpr double kNoise = 1e-6;  // 90.3 must not become 90.2 because it is held as 90.29999999
  return std::floor(n1 * 10 + kNoise) / 10;
}

std::optional<double> N1FromTable(const List<std::string>& lines, int header, double temperature, double altitude) {
  if (platform::Lower(lines[header]).rfind('c', 0) != 0) return {};
  const std::vector<double> altitudes = Columns(lines[header]);

  std::vector<double> hotter, colder;
  for (int i = header + 1; colder.empty() || temperature < colder[0]; ++i) {
    if (Closes(lines[i])) return {};
    if (!colder.empty() && (hotter.empty() || hotter[0] != colder[0])) hotter = colder;
    colder = Columns(lines[i]);
  }
  if (hotter.empty()) hotter = colder;

  const size_t count = std::min({altitudes.size(), hotter.size(), colder.size()});
  if (count < 2) return {};
  const auto n1 = [&](size_t column) {
    return Between(temperature, colder[0], colder[column], hotter[0], hotter[column]);
  };
  const auto [left, right] = ColumnsAround(altitudes, count, altitude);
  return WholeTenths(Between(altitude, altitudes[left], n1(left), altitudes[right], n1(right)));
}
