#include "mcdu/common/files/nav_files.h"

#include "mcdu/common/files/record_files.h"
#include "mcdu/state/navdata.h"

void ReadRunways() {
  navdata.Runways = ReadRecords<RunwayRec>(navdata.NavDir + "cdu.rwy", ListEnd::blank);
}

void ReadNavaids() {
  const std::string path = navdata.NavDir + "cdu.nav";
  navdata.Navaids.Clear();
  if (FileExists(path)) navdata.Navaids = ReadRecords<NavaidRec>(path, ListEnd::blank);
}

void ReadSupNavaids() {
  navdata.SupNavaids = ReadRecords<NavaidRec>(navdata.NavDir + "cdu.sup", ListEnd::blank);
}

bool WriteSupNavaids() {
  return WriteBytes(navdata.NavDir + "cdu.sup", PackAll(navdata.SupNavaids));
}
