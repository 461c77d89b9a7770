// The flaps as the aircraft type's schedule knows them.
#pragma once

#include <string>

// Sets FlapSetting and FlapIndex for the lever position, by the schedule as it stands.
void FindFlapRow();

std::string FlapLeverText();  // "UP", or the setting behind a blank; empty when the schedule has none for the lever
