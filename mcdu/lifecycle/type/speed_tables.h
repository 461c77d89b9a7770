// The flap schedule and the speed tables of the aircraft type file, looked up at the present weight.
#pragma once

#include <string>

#include "mcdu/lifecycle/type/type_file.h"

// One reading of the type file. The schedule is built anew; the lists of tables are refilled when the first table of
// their kind comes, so that a file without such tables leaves the earlier speeds.
class SpeedTables {
 public:
  SpeedTables();

  bool Take(TypeFile& file, const std::string& key, const std::string& value);  // false: not a key of this subject
  void Finish();  // after the file: stall speeds, VLS and the approach speed

 private:
  bool TakeFlapRow(const std::string& key, const std::string& value);
  void ReadStallSpeeds(TypeFile& file, const std::string& name);
  void ReadTakeoffSpeeds(TypeFile& file, const std::string& flaps);
  void ReadVref(TypeFile& file, const std::string& configuration);

  double weight;               // lb
  size_t flapRow = 0;          // opened last; 0: none yet
  bool stallTables = false;    // one has been read
  bool vrefTables = false;     // same
  bool takeoffSpeeds = false;  // V1, VR and V2 come from a table of this file
  bool approachSpeed = false;  // so does VREF
};
