// AIRWAYS FROM a waypoint: up to four airways strung together.
#include <string>

#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// An airway begins where the one above it ends, so nothing stands below an empty row.
void CloseRows() {
  for (size_t row = 2; row <= kAirwayRows; ++row) {
    if (side.AwyVia[row - 1].empty()) side.AwyVia[row].clear();
    if (side.AwyVia[row].empty()) side.AwyTo[row].clear();
  }
}

std::string Row(size_t row) {
  const int line = static_cast<int>(row);
  const std::string &via = side.AwyVia[row], &to = side.AwyTo[row];
  const std::string left = Tag("sl", line) + " VIA" + Tag("tl", line);
  if (via.empty()) return left + "&bl`   ]";
  return left + (row == 1 && to.empty() ? "&bl" : "&ye") + PlainText(via) + Tag("tr", line) +
         (to.empty() ? "&bl`    ]" : "&ye" + PlainText(to));
}

}  // namespace

void BuildAirwaysFrom() {
  CloseRows();
  const bool begun = !side.AwyVia[1].empty();
  std::string& page = screen.PageText;
  page = std::string("[cls][tit]") + (begun ? "&ye" : "") + "AIRWAYS FROM     [pag]&gr" +
         Plain(plan.FlightLegs[SetData.SelectedLeg].Ident);
  page += Row(1);
  for (size_t row = 2; row <= kAirwayRows && !side.AwyVia[row - 1].empty(); ++row) page += Row(row);
  if (begun) page += "[sr1]TO ";
  if (begun && !side.AwyTo[1].empty()) page += "[sr6]&amTMPY [tr6]&amINSERT*";
  page += "[tl6]<RETURN";
}
