// The end of a key that has let events run, as while it waits for the simulator.
#pragma once

#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/state/side.h"

// The pilot may have chosen another page meanwhile; that one stays.
inline void ShowIfStillOnDisplay(const std::string& page) {
  if (side.CurrentPage == page) ShowPage(page);
}
