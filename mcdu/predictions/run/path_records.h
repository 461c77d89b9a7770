// The path file as the display programs draw it: packed legs, one for every point of the predicted flight.
#pragma once

#include <string>
#include <string_view>

#include "mcdu/state/records.h"

// Every record is built in OutRec, and a field that its writer does not set keeps the value of the record before. The
// display programs rely on that: a labelled point carries the code and the distance of the fix that it lies behind.
class PathRecords {
 public:
  explicit PathRecords(const LegRec& before) : OutRec(before) {}

  LegRec OutRec;

  void Append() { PutField(bytes_, OutRec); }
  void AppendUnnamed();                     // without an ident
  void AppendPair(std::string_view ident);  // a labelled point and an unlabelled one at the same place

  bool Empty() const { return bytes_.empty(); }
  const std::string& Bytes() const { return bytes_; }

 private:
  std::string bytes_;
};
