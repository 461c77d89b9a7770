/*
 * Reads the stall, takeoff and VREF tables and the flap rows of the type file and works out the
 * speeds for one weight. The constructor fixes that weight and clears the flap schedule, Take is
 * offered keys in file order and reads the rows behind them, and Finish derives stall speed, VLS
 * and VAPP when all tables are in. The order within the file counts, since a speed given against a
 * VREF or another stall table uses what has been read so far. Results go to aircraftType,
 * lifecycle and CduData.
 */
#include "mcdu/lifecycle/type/speed_tables.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kVlsFactor = 1.23;  // VLS by stall speed

// A row of a speed table: weight, then one to three speeds.
using Row = std::array<double, 4>;

// The rows of a table around a weight. At its ends both are the same row.
struct Bracket {
  Row lighter, heavier;
  // Ask this before calling Between, which would divide by zero for two equal weights.
  bool AtEnd() const { return lighter[0] == heavier[0]; }
  double Between(double weight, double from, double to) const {
    // At 130000, between rows of 120000 with 130 kt and 140000 with 140 kt, the result is 135.
    return RoundEven(from + (weight - lighter[0]) / (heavier[0] - lighter[0]) * (to - from));
  }
};

std::optional<Bracket> Find(const std::vector<Row>& rows, double weight) {
  if (rows.empty()) return {};
  // Takes the first row above the weight, so the rows must stand in ascending order. A weight
  // equal to a row makes that row the lighter one, and Between then returns its speed.
  const auto heavier = std::find_if(rows.begin(), rows.end(), [weight](const Row& row) { return row[0] > weight; });
  if (heavier == rows.begin()) return Bracket{*heavier, *heavier};
  if (heavier == rows.end()) return Bracket{rows.back(), rows.back()};
  return Bracket{*(heavier - 1), *heavier};
}

std::vector<Row> ReadRows(TypeFile& file) {
  std::vector<Row> rows;
  for (std::string line; file.NextRow(line);) {
    const Row row = RowNumbers(line);
    if (row[1] != 0) rows.push_back(row);
  }
  return rows;
}

// "vss0 0.9": the speed of an earlier table times a factor.
std::optional<double> ByOtherTable(std::string line) {
  std::replace(line.begin(), line.end(), '\t', ' ');
  // For a line of blanks the search gives npos, and the erase empties the line.
  line.erase(0, line.find_first_not_of(' '));
  // Stops short of the last key, which is that of the table being read and has no speed yet.
  for (int i = 1; i < aircraftType.VssKeys.Last(); ++i) {
    // The blank at the end keeps "vss1" from matching a line that begins with "vss1+f". With 120
    // kt in table "0", the line "vss0 0.9" gives 108.
    const std::string reference = "vss" + aircraftType.VssKeys[i] + " ";
    if (line.rfind(reference, 0) == 0) return Val(line.substr(reference.size())) * aircraftType.VssValues[i];
  }
  return {};
}

// 11 and 21 keep these settings apart from plain 1 and 2.
double FlapSettingOf(const std::string& value) {
  if (value == "1+f") return 11;
  if (value == "2+f") return 21;
  return Val(value);
}

// What stands behind "vref" in the last two characters: "vref+5", "vref+10".
double Surplus(const std::string& value) {
  // Allows for a surplus of at most two digits. The callers have found "vref" in the value, so it
  // is long enough for the cut.
  return Val(value.substr(value.size() - 2));
}

// A speed, or one given against the VREF of the tables read so far; nothing when there is none.
std::optional<double> Speed(const std::string& value, bool vrefTables) {
  if (value.find("vref") == std::string::npos) return Val(value);
  if (!vrefTables) return {};
  return aircraftType.VrefSpeed + Surplus(value);
}

// The same for the extension speed, which may name the table: "vref3+10". Without a name the first one counts.
std::optional<double> ExtensionSpeed(const std::string& value, bool vrefTables) {
  if (value.find("vref") == std::string::npos) return Val(value);
  if (!vrefTables) return {};
  std::optional<double> speed;
  if (value.find("vref+") != std::string::npos) speed = lifecycle.VrefValues[1] + Surplus(value);
  // A named table overrides the first one: with 135 kt in table "3", "vref3+10" gives 145.
  for (int i = 1; i <= lifecycle.VrefKeys.Last(); ++i)
    if (value.find("vref" + lifecycle.VrefKeys[i]) != std::string::npos)
      speed = lifecycle.VrefValues[i] + Surplus(value);
  return speed;
}

double LandingStallSpeed() {
  const bool full = CduData.LdgConf == "4";  // anything else is CONF 3, as PERF APPR shows it
  double speed = 0, table = 0;
  for (int i = 1; i <= aircraftType.VssKeys.Last(); ++i) {
    table = aircraftType.VssValues[i];
    if (aircraftType.VssKeys[i] == (full ? "4" : "3")) {
      speed = table;
      break;
    }
  }
  // At this point table holds the speed of the last stall table, so 118 there gives 108 for the
  // full configuration. For CONF 3 the VREF steps in instead, and the last table only if there is
  // no VREF either.
  if (speed == 0 && full && table != 0) speed = table - 10;  // the type has no table for the configuration
  if (speed == 0) speed = aircraftType.VrefSpeed;
  return speed == 0 ? table : speed;
}

// A third of the headwind, 5 to 15 kt.
double WindCorrection() {
  const bool wind = CduData.LdgWindSpeed != 0 && CduData.LdgWindSpeed != 999 && !SetData.DestRwy.Blank();
  const double angle = CduData.LdgWindDir - SetData.DestRwyCourse;
  // 24 kt from 30 degrees off the runway gives a headwind of 20.8 and a correction of 6.9. A
  // tailwind comes out negative and ends at the lower limit of 5, as does no wind.
  const double headwind = wind ? CduData.LdgWindSpeed * SinD(90 - angle) : 0;  // the cosine of the angle
  return std::clamp(headwind / 3, 5.0, 15.0);
}

}  // namespace

SpeedTables::SpeedTables() : weight(SetData.GrossWeight) {
  const double simulator = aircraft.WeightValues[kGrossWeight];
  // An entered weight below half of the simulator's, such as 0, is not believed.
  if (weight < simulator / 2) weight = simulator;
  aircraftType.FlapSchedule = {};
  lifecycle.FlapRowCount = 0;
}

bool SpeedTables::Take(TypeFile& file, const std::string& key, const std::string& value) {
  if (key == "vss") {
    ReadStallSpeeds(file, value);
  } else if (key == "vr") {
    ReadTakeoffSpeeds(file, value);
  } else if (key == "vref") {
    ReadVref(file, value);
  } else {
    return TakeFlapRow(key, value);
  }
  return true;
}

// "flppos" opens a new row, and the keys after it fill that row until the next "flppos". A return
// of true means that the key belongs here, even if its value was dropped.
bool SpeedTables::TakeFlapRow(const std::string& key, const std::string& value) {
  FlapColumn column = kFlapLever;
  std::optional<double> number;
  if (key == "flppos") {
    ++flapRow;
    lifecycle.FlapRowCount = static_cast<int16_t>(std::min(flapRow, kFlapRows));
    number = Val(value);
  } else if (key == "flpset") {
    column = kFlapSetting;
    number = FlapSettingOf(value);
  } else if (key == "vmin" || key == "vret") {
    column = key == "vmin" ? kFlapMinimum : kFlapRetract;
    number = Speed(value, vrefTables);
  } else if (key == "vext") {
    column = kFlapExtend;
    number = ExtensionSpeed(value, vrefTables);
  } else if (key == "vmax") {
    column = kFlapMaximum;
    number = Val(value);
  } else {
    return false;
  }
  // Drops values that come before the first "flppos" or after the last row there is room for, and
  // those given against a VREF that has not been read.
  if (number && flapRow >= 1 && flapRow <= kFlapRows) aircraftType.FlapSchedule[column][flapRow] = *number;
  return true;
}

void SpeedTables::ReadStallSpeeds(TypeFile& file, const std::string& name) {
  // The lists are cleared at the first stall table of a load, so the tables of one file gather and
  // those of the type before go.
  if (!stallTables) {
    aircraftType.VssKeys.Clear();
    aircraftType.VssValues.Clear();
  }
  stallTables = true;
  aircraftType.VssKeys.Add(name);
  // Key and speed are added together, so both lists share their index. The reference holds because
  // nothing more is added to the list before the method ends.
  double& speed = aircraftType.VssValues[aircraftType.VssValues.Add(0)];

  std::vector<Row> rows;
  for (std::string line; file.NextRow(line);) {
    const Row row = RowNumbers(line);
    if (const std::optional<double> other = ByOtherTable(line)) {
      speed = *other;
    } else if (row[1] != 0) {
      rows.push_back(row);
    }
  }
  const std::optional<Bracket> bracket = Find(rows, weight);
  // Rows by weight, where there are any, take precedence over a factor line.
  if (bracket)
    speed = bracket->AtEnd() ? bracket->heavier[1] : bracket->Between(weight, bracket->lighter[1], bracket->heavier[1]);
}

void SpeedTables::ReadTakeoffSpeeds(TypeFile& file, const std::string& flaps) {
  // Read before any test, so that the file moves past the rows even when the table is not used.
  std::vector<Row> rows = ReadRows(file);
  if (aircraft.AcRadarAlt > kTakeoffAltitude || rows.empty()) return;
  const bool entered = !entries.FlapsThs.empty();
  // Without an entry, each table up to the present flap setting counts as chosen and replaces the
  // one before. At setting 2, tables 1, 2 and 3 in that order leave the speeds of 2.
  const bool chosen =
      flaps.empty() || (entered ? Val(entries.FlapsThs) == Val(flaps) : Val(flaps) <= aircraftType.FlapSetting);
  if (!chosen && takeoffSpeeds) return;  // the first table serves until the chosen one comes
  takeoffSpeeds = true;

  const auto last = std::find_if(rows.begin(), rows.end(), [](const Row& row) { return row[3] == 0; });
  if (last != rows.end()) rows.erase(last + 1, rows.end());
  // Find cannot come back empty: there was at least one row, and the cut above keeps the row it
  // stops at.
  const Bracket bracket = *Find(rows, weight);
  auto [unused, v1, vr, v2] = bracket.heavier;
  if (!bracket.AtEnd()) {
    const auto between = [&](double from, double to) {
      const double speed = bracket.Between(weight, from, to);
      return speed < 100 || speed > 200 ? from : speed;  // no takeoff speed of an airliner
    };
    const Row& lighter = bracket.lighter;
    v1 = between(lighter[1], v1);
    vr = between(lighter[2], vr);
    v2 = between(lighter[3] < 100 ? lighter[2] + 5 : lighter[3], v2);
  }
  Assign(aircraftType.V1Speed, v1);
  Assign(aircraftType.VrSpeed, vr);
  Assign(aircraftType.V2Speed, v2);
}

void SpeedTables::ReadVref(TypeFile& file, const std::string& configuration) {
  if (!vrefTables) {
    lifecycle.VrefKeys.Clear();
    lifecycle.VrefValues.Clear();
  }
  vrefTables = true;
  // Listed before the rows are read, so names and values stay in step even if the table turns out
  // empty.
  lifecycle.VrefKeys.Add(configuration);
  int16_t& listed = lifecycle.VrefValues[lifecycle.VrefValues.Add(0)];

  const std::optional<Bracket> bracket = Find(ReadRows(file), weight);
  if (!bracket) return;
  const double vref = bracket->heavier[1];
  Assign(listed, vref);
  const bool chosen = configuration.empty() || Val(CduData.LdgConf.Str()) == Val(configuration);
  if (!chosen && approachSpeed) return;  // the first table serves until the chosen one comes
  approachSpeed = true;
  // A lighter row with 100 kt or less is not used for interpolation; the heavier row then counts
  // alone.
  const bool between = !bracket->AtEnd() && bracket->lighter[1] > 100;
  Assign(aircraftType.VrefSpeed, between ? bracket->Between(weight, bracket->lighter[1], vref) : vref);
}

void SpeedTables::Finish() {
  // Stays 0 if no table bears the present flap setting, which SaveType tests for.
  lifecycle.StallSpeed = 0;
  for (int i = 1; i <= aircraftType.VssKeys.Last(); ++i)
    if (aircraftType.VssKeys[i] == NumText(aircraftType.FlapSetting)) lifecycle.StallSpeed = aircraftType.VssValues[i];
  lifecycle.Vls = kVlsFactor * lifecycle.StallSpeed;
  aircraftType.VlsLanding = kVlsFactor * LandingStallSpeed();
  Assign(CduData.LdgWindDir, Norm360(CduData.LdgWindDir));
  // A landing stall speed of 110 gives a VLS of 135.3 and, with the least correction, a VAPP of
  // 140.3.
  lifecycle.VappLanding = aircraftType.VlsLanding + WindCorrection();
}
