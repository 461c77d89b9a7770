/*
 * Picks one fix from each procedure's leg line, the last for departures and the first for
 * arrivals, and leaves the idents in routes for the route finder.
 */
#include "mcdu/routes/procedure_fixes.h"

#include <algorithm>
#include <optional>

#include "mcdu/common/text/fields.h"
#include "mcdu/routes/procedure_files.h"
#include "mcdu/state/routes.h"

namespace {

enum class End { first, last };

std::string FixAt(End end, const std::string& legs) {
  std::string fix;
  for (int n = 1; n <= kProcWords; ++n) {
    const std::string word = PadText(legs, n);
    // These characters mark words that are no fixes. "1>   ABLOM MABOD @FL130B" gives ABLOM as
    // first and MABOD as last.
    if (word.empty() || word.find_first_of(">@&(./+-") != std::string::npos) continue;
    fix = word;
    if (end == End::first) break;
  }
  return fix;
}

List<std::string> FixesAt(End end, const std::optional<ProcSection>& section) {
  List<std::string> fixes;
  if (!section) return fixes;
  for (const ProcEntry& entry : section->entries) {
    const std::string fix = FixAt(end, entry.legs);
    if (std::find(fixes.begin(), fixes.end(), fix) == fixes.end()) fixes.Add(fix);
  }
  return fixes;
}

}  // namespace

void LoadSids(const std::string& airport) {
  routes.DepartureFixes = FixesAt(End::last, ReadProcSection("siddata.txt", airport));
}

void LoadStars(const std::string& airport) {
  auto section = ReadProcSection("stardata.txt", airport);
  // Only a STAR file that was read and lacks the airport leads to the approaches; an empty section
  // does not.
  if (section && !section->found) section = ReadProcSection("appdata.txt", airport);
  routes.ArrivalFixes = FixesAt(End::first, section);
}
