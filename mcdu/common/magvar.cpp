#include "mcdu/common/magvar.h"

#include <cmath>
#include <cstdint>
#include <cstdlib>
#include <string>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/packing.h"
#include "platform/clock.h"
#include "platform/files.h"

namespace {

// The file is nothing but cells of 16 bits, one for each whole degree: 360 columns eastward from Greenwich, each of 181
// rows from south to north. 65535 units are a full circle, positive east.
constexpr int kRows = 181;
constexpr double kUnitsPerDegree = 65535 / -360.0;
constexpr int kNoCell = -1;

constexpr double kPolarLatitude = 73;          // deg; beyond it a compass is of no use
constexpr float kStoreInterval = 10;           // s
constexpr int64_t kReadInterval = 1000000000;  // ns

// The grid as the file held it at most a moment ago, so that a plan of hundreds of legs needs no file for each.
struct Grid {
  std::string path;
  int64_t readTime = 0;
  std::string bytes;
};
Grid grid;
float lastStoreTime = 0;  // s of the day

int CellOf(double lat, double lon) {
  const int row = Whole(lat - 1) + 91;  // not the nearest degree: halves go the other way in every second row
  const int column = Whole(lon);
  if (row < 0 || row >= kRows || std::abs(column) > 180) return kNoCell;
  return (column < 0 ? column + 360 : column) * kRows + row;
}

void Refresh() {
  const std::string path = navdata.NavDir + "cdu.mag";
  const int64_t now = platform::Ticks();
  if (path == grid.path && now >= grid.readTime && now - grid.readTime < kReadInterval) return;
  grid = {path, now, FileExists(path) ? ReadBytes(path) : ""};
}

int16_t ReadCell(int cell) {
  const size_t at = static_cast<size_t>(cell) * sizeof(int16_t);
  int16_t value = 0;
  std::string_view bytes = grid.bytes;
  if (cell == kNoCell || at + sizeof value > bytes.size()) return 0;
  bytes.remove_prefix(at);
  TakeField(bytes, value);
  return value;
}

void StoreCell(int cell, int16_t value) {
  const int64_t at = static_cast<int64_t>(cell) * sizeof value;
  platform::Binary file;
  if (file.Open(grid.path)) file.Write(at + 1, &value, sizeof value);
  grid.path.clear();
}

}  // namespace

float GetMagVar(double lat, double lon) {
  Refresh();
  const int cell = CellOf(lat, lon);
  int16_t value = ReadCell(cell);

  const float now = platform::SecondsOfDay();
  if (std::abs(lastStoreTime - now) > kStoreInterval && aircraft.LinkActive) {
    lastStoreTime = now;
    int16_t simulated = value;
    Assign(simulated, aircraft.AcMagVar * kUnitsPerDegree);
    if (cell != kNoCell && cell == CellOf(aircraft.AcLat, aircraft.AcLon) && simulated != value) {
      StoreCell(cell, simulated);
      value = simulated;
    }
  }
  if (std::abs(aircraft.AcLat) > kPolarLatitude) return 0;
  return static_cast<float>(value / kUnitsPerDegree);
}
