/*
 * Turns the flight plan into the tagged text of a six-line page. BuildLegs first has the plan
 * listed in screen.PlanLegs, then corrects the scroll offset, which depends on the length of that
 * list, and then appends the title, five rows and a bottom line to screen.PageText. EntryOn maps a
 * screen line to a list entry through side.LegsScroll, so rows and offset have to belong to the
 * same list.
 */
#include "mcdu/pages/plan/legs.h"

#include <algorithm>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/text/bytes.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/weights.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/predictions/predicted_fuel.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int kRows = 5;

// Appends all eight fields of the pair, blank ones too, because a field left out would keep what
// the screen showed before.
void Write(int line, const LegsRow& row) {
  const auto field = [line](const char* column, const std::string& text) {
    screen.PageText += Tag(column, line) + text;
  };
  field("sl", row.smallLeft);
  field("sc", row.smallCentre);
  field("si", row.smallInner);
  field("sr", row.smallRight);
  field("tl", row.left);
  field("tc", row.centre);
  field("tr", row.right);
  field("ti", row.inner);
}

// After a turn through the whole list or more the offset begins again.
void CorrectScroll() {
  const int listed = screen.PlanLegs.Last(), top = side.LegsScroll + 1;
  if (top < -listed) side.LegsScroll = static_cast<int16_t>(listed - 2);
  if (top > listed + kRows && side.LegsScroll % listed == 0) side.LegsScroll = 0;
}

void WriteTitle() {
  // Blanks wipe the title fields while a change is pending or a direct-to is being chosen.
  if (ifexec() || side.DirToMode) {
    screen.PageText += "[tit] [pag] ";
    return;
  }
  screen.PageText += side.LegsScroll == 0 ? "[tit]FROM[pag]" : "[tit] [pag]";
  screen.PageText += side.ShowSecondary ? " SEC " : PlainText(SetData.FlightNumber.Str()) + " }";
  screen.PageText += "[udt]&wh^$";
}

LegsRow DirectToPrompt() {
  LegsRow row;
  row.smallLeft = "DIR TO";
  row.left = "&bl*`  ]";
  return row;
}

// The display product shows the surroundings of the waypoint on line 1.
void PublishWaypoint(const LegRec& leg) {
  // A latitude of exactly 0 counts as no position.
  if (!screen.TvrkActive || leg.Lat == 0) return;
  // Number 2 if just one of the two flags is set, otherwise 1.
  const double number = screen.SecondSide != settings.InvertPlan ? 2 : 1;
  setTVRKWaypoint(BytesToDouble(leg.Ident.Full()), leg.Lat, leg.Lon, number);
}

LegsRow TemporaryPlanRow() {
  LegsRow row;
  row.left = "&am{ERASE";
  row.smallRight = "&amTMPY ";
  row.right = "&amINSERT*";
  return row;
}

LegsRow DestinationRow() {
  LegsRow row;
  row.smallLeft = "&wh DEST";
  row.smallCentre = "&whTIME";
  row.smallInner = "&whDIST";
  row.smallRight = "&whEFOB";
  const char first = SetData.DestIcao.First();
  // No destination yet: either the ident is empty or it still consists of entry boxes.
  if (first == 0 || first == kBox) {
    row.left = "&wh------- ----  ----  --.-";
    return row;
  }
  row.left = "&wh" + std::string(SetData.DestIcao.Full()) + SetData.DestRwy.Str();
  const List<LegRec>& legs = plan.FlightLegs;
  if (PredictionsShown()) {
    if (!aircraft.OnGround) row.smallCentre = "&wh UTC";
    row.centre = "&wh" + LegTime(legs[legs.Last()].Eta);
    row.right = "&wh" + (FuelPredicted() ? WeightText(FuelAtDestination()) : "");
  }
  if (legs.Has(SetData.ActiveLeg)) {
    const LegRec& active = legs[SetData.ActiveLeg];
    // The rest of the active leg plus the legs after it: 12.3 and 187.9 give "200".
    row.inner = "&wh" + Format(active.LegDist + active.CumDist, "0");
  }
  return row;
}

}  // namespace

int EntryOn(int line) {
  const int listed = std::max(screen.PlanLegs.Last(), 1);
  return ((line + side.LegsScroll - 1) % listed + listed) % listed + 1;
}

void BuildLegs() {
  if (SetData.LegsPage == 0) return KeepContent();
  ListLegs();
  CorrectScroll();
  screen.PageText.clear();
  WriteTitle();

  LegsRows rows;
  const bool choosing = side.DirToMode && !ifexec();
  if (choosing) {
    Write(1, DirectToPrompt());
  } else {
    PublishWaypoint(screen.PlanLegs[EntryOn(1)]);
  }
  // One LegsRows serves the whole page and must be asked from top to bottom, as it remembers the
  // unit and the hold rows already written.
  for (int line = choosing ? 2 : 1; line <= kRows; ++line) Write(line, rows.Row(line, EntryOn(line)));
  Write(kRows + 1, ifexec() ? TemporaryPlanRow() : DestinationRow());

  side.MissedAppShown = rows.MissedAppShown;
  // Either side is enough, so scrolling the missed approach away on one side does not clear the
  // flag while the other shows it.
  screen.MissedAppShown = side.MissedAppShown || otherSide.MissedAppShown;
}
