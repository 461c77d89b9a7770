/*
 * Reads packed records by their number, counted from 1, out of one block kept in memory, and loads
 * another block when a record lies outside it. A record that cannot be had comes back empty and is
 * traced once per object. On top of this, Fix checks and normalises positions, and RunOf turns the
 * byte offsets of the airway index into a range of point records.
 */
#include "mcdu/common/files/airway_files.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/trace.h"
#include "mcdu/state/navdata.h"

namespace {

constexpr int64_t kRecordsPerBlock = 512;

}  // namespace

AirwayFile::AirwayFile(const char* name, size_t recordSize) : path_(navdata.NavDir + name), recordSize_(recordSize) {
  const auto length = static_cast<size_t>(FileSize(path_));
  // The length is asked first because opening a missing file would create it. The division drops
  // an incomplete last record.
  if (length > 0 && file_.Open(path_)) count_ = static_cast<int32_t>(length / recordSize_);
  if (count_ == 0 || length % recordSize_ != 0) TraceDamage();
}

std::string_view AirwayFile::Bytes(int64_t record) {
  if (record >= 1 && record <= count_) {
    // Blocks start at records 1, 513, 1025 and so on: for record 600 it is 600 - 599 % 512 = 513.
    if (record < blockFirst_ || record >= blockEnd_)
      ReadBlock(record - (record - 1) % kRecordsPerBlock, kRecordsPerBlock);
    const size_t at = static_cast<size_t>(record - blockFirst_) * recordSize_;
    if (at + recordSize_ <= block_.size()) return std::string_view(block_).substr(at, recordSize_);
  }
  TraceDamage();
  return {};
}

// The block then spans records 1 to count_, so Bytes finds every valid number inside it.
void AirwayFile::ReadWhole() {
  if (count_ > 0) ReadBlock(1, count_);
}

void AirwayFile::ReadBlock(int64_t first, int64_t records) {
  block_.resize(static_cast<size_t>(records) * recordSize_);
  // Positions in the file count from 1. After a short read the block shrinks to what came, and
  // Bytes finds the rest missing by its size.
  block_.resize(file_.Read((first - 1) * static_cast<int64_t>(recordSize_) + 1, block_.data(), block_.size()));
  blockFirst_ = first;
  blockEnd_ = first + records;
}

void AirwayFile::TraceDamage() {
  if (!traced_) WriteLog("Airway file missing or damaged: " + path_);
  traced_ = true;
}

std::optional<AwyFixRec> AirwayFixes::Fix(int32_t fixNo) {
  // Widened before adding, so that the largest int32_t does not overflow.
  auto fix = At(int64_t{fixNo} + 1);
  // NaN fails these comparisons too. A longitude of 190 passes and becomes -170.
  if (fix && std::abs(fix->Lat) <= 90 && std::abs(fix->Lon) <= 360) {
    fix->Lon = std::remainder(fix->Lon, 360);  // a plan with a longitude beyond 180 would not load again
    return fix;
  }
  TraceDamage();
  return {};
}

void AirwayFiles::ReadWhole() {
  names.ReadWhole();
  points.ReadWhole();
  fixes.ReadWhole();
}

AirwayFiles::Run AirwayFiles::RunOf(int32_t airway) {
  constexpr auto kPointSize = static_cast<int32_t>(PackedSize<AwyPointRec>);
  const auto own = names.At(airway);
  if (!own) return {};
  Run run{own->FirstPoint / kPointSize + 1, points.Count()};
  // An airway ends just before the first point of the next one; the last airway runs to the end of
  // the file.
  if (airway < names.Count()) run.last = names.At(airway + 1).value_or(AwyIndexRec{}).FirstPoint / kPointSize;
  // first == last + 1 is allowed and means an airway without points, like the default Run.
  if (run.first < 1 || run.first > run.last + 1 || run.last > points.Count()) {
    points.TraceDamage();
    return {};
  }
  return run;
}
