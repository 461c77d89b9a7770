#include "mcdu/lifecycle/type/thrust_tables.h"

#include <algorithm>

#include "mcdu/common/n1_table.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/stored.h"

namespace {

// A section up to an empty line or one with "end", which belongs to it; from 1.
List<std::string> Section(TypeFile& file) {
  List<std::string> lines;
  for (std::string line; file.NextLine(line) && !line.empty();) {
    lines.Add(line);
    if (line.find("end") != std::string::npos) break;
  }
  return lines;
}

// Takeoff N1 for the flex temperature, from a model of the engine at 3000 ft.
double FlexN1() {
  const bool small = CduData.EngineType.Full().find("5B6") != std::string_view::npos;
  const double lowest = small ? 73 : 81, highest = small ? 99 : 104;
  constexpr double kN1At0 = 86.9, kN1Per10Degrees = 88.2 - 86.9;
  constexpr double kForAltitude = 3;  // 1 % for 1000 ft
  constexpr double kKnee = 30;        // deg C; from here on the thrust falls with the temperature
  const double flex = std::max(CduData.FlexTemp - 10.0, kKnee);
  const double n1 =
      kN1At0 + kN1Per10Degrees * aircraft.OutsideAirTemp / 10 + kForAltitude - kN1Per10Degrees * (flex - kKnee) / 5;
  return std::clamp(n1, lowest, highest);
}

// N1ClimbTable at the altitude. The lowest row counts below it, the last two go on above the highest.
double ClimbN1(double altitude) {
  const auto& table = lifecycle.N1ClimbTable;
  const auto count = static_cast<size_t>(lifecycle.N1ClimbCount);
  size_t upper = 1;
  while (upper < count && altitude >= table[upper][2]) ++upper;
  if (upper == 1) return table[1][1];
  const auto &low = table[upper - 1], &high = table[upper];
  return low[1] + (high[1] - low[1]) * (altitude - low[2]) / (high[2] - low[2]);
}

}  // namespace

bool ReadN1Takeoff(TypeFile& file) {
  const List<std::string> lines = Section(file);
  const bool low = aircraft.AcRadarAlt <= kTakeoffAltitude;
  if (CduData.N1ToRef == 0 || (low && CduData.N1ToRef > 0)) {
    if (const auto toga = N1FromTable(lines, 1, aircraft.OutsideAirTemp, aircraft.AcAlt))
      Assign(CduData.N1ToRef, *toga);
  }
  if (!low) return false;
  const bool entered = SetData.N1TempEntry > 50;  // stored with 100 added
  const double temperature = entered ? SetData.N1TempEntry - 100 : aircraft.OutsideAirTemp;
  const std::optional<double> n1 = N1FromTable(lines, 1, temperature, aircraft.AcAlt);
  if (!n1) return false;
  constexpr float kLeastEntry = 50;  // %; a negative limit is the pilot's
  if (CduData.N1ToRef >= 0 && CduData.N1FlexRef > -kLeastEntry) {
    CduData.N1FlexRef = static_cast<float>(CduData.FlexTemp != 0 ? FlexN1() : *n1);
  }
  return true;
}

void ReadN1Climb(TypeFile& file) {
  auto& table = lifecycle.N1ClimbTable;
  int16_t& count = lifecycle.N1ClimbCount;
  count = 0;
  for (std::string row; file.NextRow(row) && !row.empty();) {
    const std::array<double, 4> numbers = RowNumbers(row);
    const bool repeated = count > 0 && numbers[0] == table[static_cast<size_t>(count)][2];
    if (repeated || count == static_cast<int>(table.size()) - 1) continue;
    table[static_cast<size_t>(++count)] = {0, numbers[1], numbers[0]};
  }
  const double n1 = count > 0 ? WholeTenths(ClimbN1(aircraft.AcAlt)) : 0;
  if (n1 == 0) return;
  if (CduData.N1ClbRef >= 0) CduData.N1ClbRef = static_cast<float>(n1);
  if (CduData.N1CrzRef >= 0) CduData.N1CrzRef = static_cast<float>(n1);
}

void ReadN1ClbTable(TypeFile& file) {
  List<std::string> table = Section(file);
  table.Insert(1, "n1clbtable");
  table[0] = "OK";
  aircraftType.N1ClbTable = std::move(table);
}

void ReadReduction(TypeFile& file, std::array<double, 7>& reductions, size_t first) {
  std::string line;
  if (!file.NextLine(line)) return;
  double* const values = &reductions[first];
  for (int i = 0; i < 3; ++i) values[i] = Val(ExtractComma(line, i + 1));
  if (values[1] == values[2]) values[2] += 5000;
}
