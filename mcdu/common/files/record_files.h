// Files that are nothing but packed records, one after the other, the first at element 0.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/list.h"
#include "mcdu/state/packing.h"
#include "platform/files.h"

std::string ReadBytes(const std::string& path);  // the whole file; a missing one is created empty

// What other programs leave in the shared data folder. "" for one above 64 KB, which is none of theirs: anybody in the
// cockpit's network can put a file there.
std::string ReadShared(const std::string& path);
bool TooLargeToShare(const std::string& path);

// Writes the file beside its place and then puts it there in one step, so that a reader or a crash never meets half of
// it; see platform::Save. false: a step failed, which is traced, and the old file stands.
bool WriteBytes(const std::string& path, std::string_view bytes, platform::Lasts lasts = platform::Lasts::always);

// How a list takes its records. An incomplete record at the end counts when more than half of it is there.
enum class ListEnd {
  record,  // the last element is the last record
  blank,   // one more element follows, blank: the navigation database
};

template <Record T>
List<T> UnpackAll(std::string_view bytes, ListEnd end = ListEnd::record) {
  const int count = Whole(static_cast<double>(bytes.size()) / PackedSize<T>);
  List<T> records(end == ListEnd::blank ? count : count - 1);
  const size_t least = end == ListEnd::blank ? PackedSize<T> : 1;  // no airport from half a record
  for (int i = 0; i < count && bytes.size() >= least; ++i) TakeField(bytes, records[i]);
  return records;
}

template <Record T>
List<T> ReadRecords(const std::string& path, ListEnd end = ListEnd::record) {
  const std::string bytes = ReadBytes(path);
  if (bytes.size() % PackedSize<T> != 0) WriteLog("Incomplete record at the end of " + path);
  return UnpackAll<T>(bytes, end);
}

// Every element from first on; with 1 without element 0.
template <Record T>
std::string PackAll(const List<T>& records, int first = 0) {
  std::string bytes;
  bytes.reserve(PackedSize<T> * static_cast<size_t>(std::max(records.Last() + 1 - first, 0)));
  for (int i = first; i <= records.Last(); ++i) PutField(bytes, records[i]);
  return bytes;
}
