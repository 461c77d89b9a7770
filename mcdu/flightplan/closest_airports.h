// Alternates for the destination.
#pragma once

// Fills plan.Alternates 1 to 3 with the Navaids indexes of the three airports closest to the destination that have a
// runway of more than 7000 ft; 0 where there is none within 1000 NM.
void FindClosest();
