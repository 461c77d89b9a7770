/*
 * Turns the part after the slash into a signed word, whichever side of the number the direction
 * letters stand.
 */
#include "mcdu/guidance/vertical/takeoff_trim.h"

#include <string>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/state/fixed_text.h"

double TrimWord(std::string_view flapsThs) {
  const std::string trim = ExtractSlash(TrimEnd(flapsThs), 2);
  const bool down = trim.find_first_of("dDnN") != std::string::npos;
  const bool wayFirst = trim.starts_with("UP") || trim.starts_with("DN");
  // Thus 2/DN1.5 gives -1.5 * 1740 = -2610.
  return (down ? -1 : 1) * Val(trim.substr(wayFirst ? 2 : 0)) * kTrimWordPerDegree;
}
