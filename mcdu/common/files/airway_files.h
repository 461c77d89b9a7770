// The airway files in navdata.NavDir. They are read by position and never created or written. An object serves one
// lookup or one search of the route finder, so that each sees the files as they are now.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "mcdu/state/records.h"
#include "platform/files.h"

// A file of records of one size. It is read in blocks, which makes a walk through all of it cheap. A missing file has
// no records and an incomplete last record does not count; both are traced.
class AirwayFile {
 public:
  AirwayFile(const char* name, size_t recordSize);

  int32_t Count() const { return count_; }
  // The bytes of a record, counted from 1, until the next call. Empty: the file has no such record, which is traced.
  std::string_view Bytes(int64_t record);
  void ReadWhole();    // for many lookups: the file is not read again
  void TraceDamage();  // one line, however often it is called

 private:
  void ReadBlock(int64_t first, int64_t records);

  std::string path_;
  size_t recordSize_;
  platform::Binary file_;
  int32_t count_ = 0;
  std::string block_;
  int64_t blockFirst_ = 0, blockEnd_ = 0;  // its first record, and the one behind its last
  bool traced_ = false;
};

template <Record T>
class AirwayRecords : public AirwayFile {
 public:
  explicit AirwayRecords(const char* name) : AirwayFile(name, PackedSize<T>) {}

  std::optional<T> At(int64_t record) {
    const std::string_view bytes = Bytes(record);
    return bytes.empty() ? std::nullopt : std::optional(Unpack<T>(bytes));
  }
};

// "cdu.awn", sorted by ident.
class AirwayFixes : public AirwayRecords<AwyFixRec> {
 public:
  AirwayFixes() : AirwayRecords("cdu.awn") {}
  // By the number that the other files use, counted from 0. None: not there, or its position is none on the globe.
  std::optional<AwyFixRec> Fix(int32_t fixNo);
};

// The airways by name, their points, and the fixes of these.
struct AirwayFiles {
  struct Run {
    int32_t first = 1, last = 0;  // records of points, all within the file
  };
  Run RunOf(int32_t airway);  // by its record in names
  void ReadWhole();

  AirwayRecords<AwyIndexRec> names{"cdu.awi"};
  AirwayRecords<AwyPointRec> points{"cdu.awp"};
  AirwayFixes fixes;
};

// The first record from 1 for which `before` is false, in a file that has all the others in front; Count() + 1: none.
template <class T, class Before>
int32_t FirstRecordNotBefore(AirwayRecords<T>& file, Before before) {
  int32_t low = 1, high = file.Count() + 1;
  while (low < high) {
    const int32_t middle = low + (high - low) / 2;
    if (before(file.At(middle).value_or(T{}))) {
      low = middle + 1;
    } else {
      high = middle;
    }
  }
  return low;
}
