// The serial unit's port in this run. settings.ElanPort is the user's and goes back into "mcdu.ini": only the settings
// write it, and everybody else asks here.
#pragma once

#include <cstdint>

#include "mcdu/state/cockpit.h"
#include "mcdu/state/settings.h"

// 0: none is configured, or the link rests.
inline int16_t ElanPortInUse() {
  return cockpit.ElanRests ? int16_t{0} : settings.ElanPort;
}

// Until the program ends.
inline void RestElanLink() {
  cockpit.ElanRests = true;
}
