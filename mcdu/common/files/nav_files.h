// The navigation database in navdata.NavDir, read whole into navdata.Runways, Navaids and SupNavaids. Record 0 of a
// file is element 0 of its list, and a blank element follows the last record.
#pragma once

void ReadRunways();      // "cdu.rwy"
void ReadNavaids();      // "cdu.nav"; without it the list holds one blank element
void ReadSupNavaids();   // "cdu.sup", the navaids that the pilot has stored
bool WriteSupNavaids();  // false: it failed, which is traced, and the old file stands
