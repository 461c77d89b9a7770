/*
 * Loads the navigation files into the lists of navdata and writes the pilot's navaids back.
 * ReadSupNavaids notes whether it got the whole file, and WriteSupNavaids refuses to replace an
 * existing file without that, so the read has to come first.
 */
#include "mcdu/common/files/nav_files.h"

#include <string>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/navdata.h"
#include "platform/files.h"

namespace {

bool supNavaidsRead = false;  // the list holds all that the file did

std::string SupPath() {
  return navdata.NavDir + "cdu.sup";
}

}  // namespace

void ReadRunways() {
  navdata.Runways = ReadRecords<RunwayRec>(navdata.NavDir + "cdu.rwy", ListEnd::blank);
}

void ReadNavaids() {
  const std::string path = navdata.NavDir + "cdu.nav";
  navdata.Navaids.Clear();
  // Reading a missing file would create it empty, hence the question before.
  if (FileExists(path)) navdata.Navaids = ReadRecords<NavaidRec>(path, ListEnd::blank);
}

void ReadSupNavaids() {
  navdata.SupNavaids = ReadRecords<NavaidRec>(SupPath(), ListEnd::blank);
  const auto length = static_cast<double>(platform::Length(SupPath()));
  // With the blank element behind them, three records give Last() == 3. A read that got less than
  // the file's length leaves the two sides unequal.
  supNavaidsRead = length >= 0 && navdata.SupNavaids.Last() == Whole(length / PackedSize<NavaidRec>);
}

bool WriteSupNavaids() {
  // When nothing is at the path there is nothing to lose, and the list is written even if none was
  // read.
  if (!supNavaidsRead && (platform::IsLink(SupPath()) || !platform::List(SupPath()).empty())) {
    WriteLog("Not read, so not replaced: " + SupPath());
    return false;
  }
  if (!WriteBytes(SupPath(), PackAll(navdata.SupNavaids))) return false;
  supNavaidsRead = true;
  return true;
}
