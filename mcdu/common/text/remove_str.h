// Replacement of a text wherever it occurs.
#pragma once

#include <string>
#include <string_view>

// Replaces the first occurrence, again and again from the start, until none is left: "aabb" without "ab" is empty. Case
// counts. A replacement that holds the search text itself is put in once for each occurrence.
std::string RemoveStr(std::string text, std::string_view search, std::string_view replacement);
