// Turns the readable tables of this folder into the files that the unit reads.
#pragma once

#include <filesystem>
#include <string>

// Writes navigation data, procedures, company routes and aircraft types below folder, which is made when missing.
// Returns what is wrong with the first table line that cannot be used, with its file and line, and then writes nothing;
// empty: all is well.
std::string PackTables(const std::filesystem::path& tables, const std::filesystem::path& folder);

// A large made-up database of the same form, for benchmarks: always the same for the same numbers. The airways "UL1",
// "UL2" ... form a lattice of about that many points (60000: 150 x 100 fixes, 30 NM apart). Its fixes are the first of
// the navaids; an eighth of the others are airports of four letters, each beside one of these fixes.
void PackRandom(const std::filesystem::path& folder, int navaids, int airwayPoints);
