// The pages that offer names to choose from: five at the left keys, then five at the right ones.
#pragma once

#include <cstdint>
#include <string>

#include "mcdu/state/list.h"

constexpr int kNamesOnPage = 10;

struct NamePrompts {  // the markup around a name
  std::string BeforeLeft = "<", BeforeRight, BehindRight = ">";
};

// The lines of one page of the list, counted from 0; a page beyond the last becomes 0. A blank name leaves its line
// empty.
std::string NameLines(const List<std::string>& names, int16_t& page, const NamePrompts& prompts = {});
