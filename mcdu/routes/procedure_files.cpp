/*
 * Reads the entries of one airport out of text files with a section for each airport. FindSection
 * stops just behind the heading, and ReadEntries goes on from there to the next heading or the end
 * of the file. ReadProcFamily joins what the single files give.
 */
#include "mcdu/routes/procedure_files.h"

#include <utility>

#include "mcdu/common/trace.h"
#include "mcdu/state/navdata.h"
#include "platform/files.h"
#include "platform/text.h"

namespace {

bool FindSection(platform::TextIn& file, std::string_view airport, ProcCase letters) {
  const std::string wanted = "[" + std::string(airport) + "]";
  for (std::string line; file.LineBeginning('[', line);) {
    if (letters == ProcCase::any ? platform::Same(line, wanted) : line == wanted) return true;
  }
  return false;
}

bool IsLegLine(std::string_view line) {
  return line.size() > 1 && line[1] == '>';
}

// Lines go in pairs. One without its partner must not shift the rest, or the next airport would be read as this one.
// false: there was such a line.
bool ReadEntries(platform::TextIn& file, ProcCase letters, std::vector<ProcEntry>& entries) {
  // A header waits until the next line completes it. Of the lines A, B and "1> X", A is dropped, B
  // is paired with "1> X", and the result is false.
  bool sound = true;
  std::string header;
  for (std::string line; file.Line(line) && !line.starts_with('[');) {
    if (letters == ProcCase::any) line = platform::Upper(line);
    // A blank line also completes a header, as an entry without legs.
    if (!header.empty() && (IsLegLine(line) || TrimEnd(line).empty())) {
      entries.push_back({std::exchange(header, {}), line});
      continue;
    }
    if (!header.empty() || IsLegLine(line)) sound = false;
    // A leg line without a header is dropped; any other line becomes the waiting header, even if
    // that replaces one.
    header = IsLegLine(line) ? "" : line;
  }
  return sound && header.empty();
}

}  // namespace

std::optional<ProcSection> ReadProcSection(const std::string& file, std::string_view airport, ProcCase letters) {
  const std::string path = navdata.NavDir + file;
  platform::TextIn text;
  if (!text.Open(path)) {
    WriteLog("Not read: " + path);
    return {};
  }
  ProcSection section;
  section.found = FindSection(text, airport, letters);
  // A damaged section is still returned with the pairs that are whole.
  if (section.found && !ReadEntries(text, letters, section.entries)) {
    WriteLog("Damaged procedure of " + std::string(airport) + " in " + path);
  }
  return section;
}

std::vector<ProcEntry> ReadProcFamily(const std::string& family, std::string_view airport, ProcCase letters) {
  const std::string pattern = navdata.NavDir + family + "*.txt";
  const std::vector<platform::Found> files = platform::List(pattern);
  if (files.empty()) WriteLog("Not found: " + pattern);
  std::vector<ProcEntry> entries;
  for (const platform::Found& file : files) {
    // A file that cannot be read is passed over, and the others still count. Entries keep the
    // order in which the files are listed.
    if (const auto section = ReadProcSection(file.name, airport, letters)) {
      entries.insert(entries.end(), section->entries.begin(), section->entries.end());
    }
  }
  return entries;
}
