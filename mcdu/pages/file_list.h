// The pages that offer the files of a folder to choose from.
#pragma once

#include <cstdint>
#include <string>

#include "mcdu/pages/name_list.h"
#include "mcdu/state/list.h"

// The files that fit the pattern, in upper case and without their ending.
List<std::string> FileNames(const std::string& pattern);

// The page mark and the lines of one page, as by NameLines. A line shows its name as far as the first ".".
std::string FileLines(List<std::string> names, int16_t& page, const NamePrompts& prompts = {});
