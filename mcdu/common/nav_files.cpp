/*
 * Loads the runway and navaid lists from NavDir, whose name must already end in a separator, and
 * writes SupNavaids back.
 */
#include "mcdu/common/nav_files.h"

#include "mcdu/common/record_files.h"
#include "mcdu/lifecycle/state.h"

void ReadRunways() {
  lifecycle.Runways = ReadRecords<RunwayRec>(lifecycle.NavDir + "cdu.rwy", ListEnd::blank);
}

void ReadNavaids() {
  const std::string path = lifecycle.NavDir + "cdu.nav";
  // Emptied first, so that a missing file leaves no navaids of an earlier folder.
  lifecycle.Navaids.Clear();
  if (FileExists(path)) lifecycle.Navaids = ReadRecords<NavaidRec>(path, ListEnd::blank);
}

void ReadSupNavaids() {
  lifecycle.SupNavaids = ReadRecords<NavaidRec>(lifecycle.NavDir + "cdu.sup", ListEnd::blank);
}

bool WriteSupNavaids() {
  return WriteBytes(lifecycle.NavDir + "cdu.sup", PackAll(lifecycle.SupNavaids));
}
