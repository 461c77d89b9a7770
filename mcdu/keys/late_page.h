// The end of a key that has let events run, as while it waits for the simulator.
#pragma once

#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/state/side.h"

// The pilot may have chosen another page meanwhile; that one stays.
inline void ShowInPlaceOf(const std::string& before, const std::string& page) {
  if (side.CurrentPage == before) ShowPage(page);
}

inline void ShowIfStillOnDisplay(const std::string& page) {
  ShowInPlaceOf(page, page);
}
