/*
 * Turns a cost index into climb, cruise and descent speeds by looking it up in a table of text
 * rows. The rows come from the type file or from the built-in set and stay unparsed in
 * lifecycle.CostIndexTable until SetEconomySpeeds needs them, so one of the two must have filled
 * the table first. The speeds go to CduData, the descent angle to aircraftType as well.
 */
#include "mcdu/lifecycle/type/economy_speeds.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/stored.h"

namespace {

struct Economy {
  double costIndex;
  double clbSpeed, clbMach, crzSpeed, crzMach, desSpeed, desMach;
  double descentAngle;
};

// "50 283/.778 282/.778 270/.778 2.7": cost index, climb, cruise, descent, angle. Nothing for any other shape.
std::optional<Economy> Parse(std::string row) {
  // The added blank closes the fifth field, so a good row has five. The four points belong to
  // three Mach numbers and the angle: an angle written "3" or a doubled blank rejects the row.
  row = std::string(TrimEnd(row)) + " ";
  const auto count = [&row](char c) { return std::count(row.begin(), row.end(), c); };
  if (count('/') != 3 || count('.') != 4 || count(' ') != 5) return {};
  const auto speed = [&row](int field) { return RoundEven(Val(ExtractSlash(PadText(row, field), 1))); };
  const auto mach = [&row](int field) { return Val(ExtractSlash(PadText(row, field), 2)); };
  constexpr double kFlattest = 2;
  return Economy{Val(PadText(row, 1)),
                 speed(2),
                 mach(2),
                 speed(3),
                 mach(3),
                 speed(4),
                 mach(4),
                 std::max(Val(PadText(row, 5)), kFlattest)};
}

Economy Between(const Economy& low, const Economy& high, double costIndex) {
  // Rows 20 and 100 with index 51 give f = 31/80 = 0.3875, so climb speeds of 276 and 278 mix to
  // 276.775.
  const double f = (costIndex - low.costIndex) / std::abs(high.costIndex - low.costIndex);
  const auto mix = [f](double from, double to) { return from + (to - from) * f; };
  return {costIndex,
          mix(low.clbSpeed, high.clbSpeed),
          mix(low.clbMach, high.clbMach),
          mix(low.crzSpeed, high.crzSpeed),
          mix(low.crzMach, high.crzMach),
          mix(low.desSpeed, high.desSpeed),
          mix(low.desMach, high.desMach),
          mix(low.descentAngle, high.descentAngle)};
}

}  // namespace

void ReadCostIndexTable(TypeFile& file) {
  lifecycle.CostIndexTable.Clear();
  for (std::string row; file.NextRow(row);) {
    // Parse counts blanks and would reject a row separated by tabs.
    std::replace(row.begin(), row.end(), '\t', ' ');
    lifecycle.CostIndexTable.Add(row);
  }
}

void UseStandardCostIndexTable() {
  lifecycle.CostIndexTable.Clear();
  for (const char* row :
       {"0 271/.723 270/.712 268/.784 2.1", "20 276/.742 282/.743 266/.732 2.7", "100 278/.883 284/.881 275/.884 3.0",
        "200 283/.783 287/.781 287/.784 3.1", "999 300/.783 293/.781 292/.784 3.2"})
    lifecycle.CostIndexTable.Add(row);
}

void SetEconomySpeeds(bool interpolate) {
  if (CduData.CostIndex < 0) return;
  // The record holds the index plus 1. The row is found by the entered one, the speeds lie at the stored one.
  const double stored = RoundEven(CduData.CostIndex);
  const List<std::string>& table = lifecycle.CostIndexTable;
  int i = 1;
  while (i <= table.Last() && Val(PadText(table[i], 1)) < stored - 1) ++i;
  std::optional<Economy> economy = Parse(table[i]);
  // A row of the wrong shape leaves the speeds as they were.
  if (!economy) return;
  if (interpolate && economy->costIndex != stored)
    if (const std::optional<Economy> lower = Parse(table[i - 1])) economy = Between(*lower, *economy, stored);

  Assign(CduData.ClbSpeed, economy->clbSpeed);
  Assign(CduData.ClbMach, economy->clbMach);
  Assign(CduData.CrzSpeed, economy->crzSpeed);
  Assign(CduData.CrzMach, economy->crzMach);
  Assign(CduData.DesSpeed, economy->desSpeed);
  Assign(CduData.DesMach, economy->desMach);
  CduData.DescentAngleRec = aircraftType.DescentAngle = economy->descentAngle;
}
