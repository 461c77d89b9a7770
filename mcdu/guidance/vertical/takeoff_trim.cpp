#include "mcdu/guidance/vertical/takeoff_trim.h"

#include <string>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/state/fixed_text.h"

double TrimWord(std::string_view flapsThs) {
  const std::string trim = ExtractSlash(TrimEnd(flapsThs), 2);
  const bool down = !trim.empty() && std::string_view("dDnN").find(trim.back()) != std::string_view::npos;
  return (down ? -1 : 1) * Val(trim) * kTrimWordPerDegree;
}
