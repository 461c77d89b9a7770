// The route and airport keys of INIT and ROUTE copy into the scratchpad, so a key pressed twice enters what it has
// copied. In flight that must not load the route anew or take the plan away.
#pragma once

#include <string>
#include <utility>

#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/state/side.h"

inline void CopyEntry(const std::string& text) {
  side.ScratchText = side.CopiedEntry = text;
}

// Comes before the page's own keys. true: in flight L1 or R1 has met the copy unchanged, and it has left the
// scratchpad.
inline bool TakeCopyBack(int key) {
  const std::string copied = std::exchange(side.CopiedEntry, "");
  if ((key != L1 && key != R1) || copied.empty() || side.ScratchText != copied || !InFlight()) return false;
  side.ScratchText.clear();
  return true;
}
