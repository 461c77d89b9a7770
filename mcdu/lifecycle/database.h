// The navigation database in memory: navdata.Runways, Navaids, SupNavaids and the indexes over Navaids.
#pragma once

// Sets the validity texts of the active database and of the one before from the cycle record; texts of the
// configuration go first. Without either the texts stay.
void ReadCycleTexts();

// Builds the indexes by kind and by ident. To be called once all navaids are read.
void BuildIndexes();
