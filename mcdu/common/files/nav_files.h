// The navigation database in navdata.NavDir, read whole into navdata.Runways, Navaids and SupNavaids. Record 0 of a
// file is element 0 of its list, and a blank element follows the last record.
#pragma once

void ReadRunways();     // "cdu.rwy"
void ReadNavaids();     // "cdu.nav"; without it the list holds one blank element
void ReadSupNavaids();  // "cdu.sup", the navaids that the pilot has stored

// false: it failed, or the file is there and could not be read, so that its waypoints would be lost. Both are traced,
// and the old file stands.
bool WriteSupNavaids();
