/*
 * Reads the type file from one open stream, every line trimmed at its end and put in lower case.
 * NextKey skips empty and remark lines and divides the others; NextLine and NextRow go on from the
 * same position. So whoever gets a key that opens a table must read its rows before the next key
 * is asked for.
 */
#include "mcdu/lifecycle/type/type_file.h"

#include <algorithm>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/fixed_text.h"
#include "platform/text.h"

namespace {

constexpr const char* kTypeFile = "cdutype.txt";

}  // namespace

bool TypeFile::Open() {
  return FileExists(kTypeFile) && file.Open(kTypeFile);
}

bool TypeFile::NextKey(std::string& key, std::string& value) {
  std::string line;
  while (NextLine(line)) {
    std::string_view text = Trim(std::string_view(line).substr(0, line.find(';')));
    if (text.empty()) continue;
    // These two open a table even when more stands on their line.
    for (const std::string_view table : {"n1clbtable", "n1totable"})
      if (text.find(table) != std::string_view::npos) text = table;
    const size_t end = std::min(text.find('='), text.size());
    key = Trim(text.substr(0, end));
    const std::string_view rest = Trim(text.substr(std::min(end + 1, text.size())));
    // A tab ends the value: "ceiling=39000", a tab and "41000" give "39000".
    value = Trim(rest.substr(0, rest.find('\t')));
    return true;
  }
  return false;
}

bool TypeFile::NextLine(std::string& line) {
  if (!file.Line(line)) return false;
  line = platform::Lower(TrimEnd(line));
  return true;
}

// The line with "end" is used up, so NextKey goes on behind the table. An empty line gives true.
bool TypeFile::NextRow(std::string& row) {
  return NextLine(row) && row.find("end") == std::string::npos;
}

std::array<double, 4> RowNumbers(std::string_view row) {
  std::array<double, 4> numbers{};
  for (double& number : numbers) {
    row.remove_prefix(std::min(row.find_first_not_of(" \t"), row.size()));
    const size_t end = std::min(row.find_first_of(" \t"), row.size());
    number = Val(row.substr(0, end));
    row.remove_prefix(end);
  }
  return numbers;
}
