// THRUST: the four N1 limits, computed or the pilot's.
#include <cmath>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

// A negative limit is the pilot's.
std::string Limit(int line, const std::string& name, float n1) {
  // The sign tells just who set the limit and must not reach the page: -92.5 shows as 92.5.
  const std::string value = Format(std::abs(n1), "0.0");
  const std::string text = Tag("tl", line) + "&bl" + name + Tag("tr", line);
  // Computed limits are small, and 0 counts as computed.
  if (n1 >= 0) return text + "|sm" + value + "/" + value + "%";
  return text + value + "/" + value + "%" + Tag("sr", line) + "MANUAL   [tl6]<SAVE";
}

}  // namespace

void BuildThrust() {
  screen.PageText = "[clr][tit]THRUST[sr1]T/R ALT_3_[tr1]" + SignedText(CduData.ThrRedAlt) +
                    Limit(2, "TOGA", CduData.N1ToRef) + Limit(3, "MCT", CduData.N1FlexRef) +
                    Limit(4, "CLB", CduData.N1ClbRef) + Limit(5, "CRZ", CduData.N1CrzRef);
}
