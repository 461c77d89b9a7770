// The flaps as the aircraft type's schedule knows them.
#pragma once

// Sets FlapSetting and FlapIndex for the lever position, by the schedule as it stands.
void FindFlapRow();
