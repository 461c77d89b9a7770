// The text files of departures, arrivals and approaches. They are only ever read.
//
//   [LOWW]                       the section of an airport, then two lines for each entry:
//   MABO1W ALL                   name and runway part: ALL, RW and a designator, or the name of a transition
//   1>   ABLOM MABOD @FL130B     kind digit and legs, as AddWpt takes them
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

constexpr int kProcWords = 50;  // of a leg line, as far as anybody searches it

struct ProcEntry {
  std::string header, legs;
};

enum class ProcCase { exact, any };  // any: every line counts, and is returned, in upper case

struct ProcSection {
  bool found = false;  // the file has a section of the airport, if only an empty one
  std::vector<ProcEntry> entries;
};

// The first section of the airport in a file of navdata.NavDir. Nothing: the file cannot be read. That is traced, and
// so is an entry that has lost a line, which is left out.
std::optional<ProcSection> ReadProcSection(const std::string& file, std::string_view airport,
                                           ProcCase letters = ProcCase::exact);

// The airport's entries in all files of a family, such as "siddata". A family without a file is traced.
std::vector<ProcEntry> ReadProcFamily(const std::string& family, std::string_view airport,
                                      ProcCase letters = ProcCase::exact);
