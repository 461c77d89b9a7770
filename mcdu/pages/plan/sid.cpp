// DEPARTURES FROM: the runways of the origin, its SIDs, and the transitions of the chosen one.
#include <algorithm>
#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/runways.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/plan/procedure_lists.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr char kSidHeading[] = "[sl2]SIDS  AVAILABLE[sr2]TRANS";

// A blank runway or SID shows dashes in &wh, but a blank transition shows NONE in the colour of a
// choice. That colour follows ifexec(), as does the bottom line.
std::string Choice() {
  const std::string colour = ifexec() ? "&ye" : "&gr";
  std::string text = "[sl1] RWY[sc1]   SID[sr1]TRANS ";
  text += "[tl1]" + (SetData.OrigRwy.Blank() ? "&wh---" : colour + PlainText(SetData.OrigRwy.Str()));
  text += "[tc1]" + (SetData.SidName.Blank() ? "&wh ------" : colour + " " + PlainText(SetData.SidName.Str()));
  return text + "[tr1]" + colour + (SetData.SidTrans.Blank() ? "NONE" : PlainText(SetData.SidTrans.Str()));
}

std::string MoreMark(int entries) {
  // This depends on the length of the list alone, so the mark stays when the list is scrolled to
  // its end.
  return entries > kSidRows ? "[udt]&wh$" : "";
}

std::string RunwayView() {
  const List<std::string>& runways = routes.ProcRunways;
  // The limit comes before FixProcRows, which copies the offset that EntryOfRow uses in the loop
  // below.
  LimitProcScroll(runways.Last());
  FixProcRows();
  std::string text = "[sl2]    AVAILABLE RUNWAYS";
  for (int row = 1; row <= kSidRows; ++row) {
    if (!runways.Has(EntryOfRow(row))) continue;
    const std::string& entry = runways[EntryOfRow(row)];
    const std::string designator = RunwayDesignator(entry);
    text += Tag("tl", row + 1) + "&bl" + LeftEntry(designator, SetData.OrigRwy == designator);
    text += "  " + RunwayLengthText(entry) + Tag("sr", row + 2) + "&bl";
    if (const NavaidRec* ils = FindRunwayIls(SetData.OrigIcao.Trim(), designator)) {
      text += IlsCourseText(*ils) + "   ILS  " + IlsStationText(*ils);
    }
  }
  return text + MoreMark(runways.Last());
}

std::string SidRows(std::string_view chosen) {
  std::string text;
  for (int row = 1; row <= kSidRows; ++row) {
    if (!routes.ProcList.Has(EntryOfRow(row))) continue;
    const std::string name(routes.ProcList[EntryOfRow(row)].Name.Full());
    // With an empty choice, as SidView passes it, the first test leaves every row its prompt,
    // whatever Contains makes of an empty string.
    text += Tag("tl", row + 1) + "&bl" + LeftEntry(name, !chosen.empty() && Contains(name, chosen));
  }
  return text;
}

std::string SidView() {
  LimitProcScroll(routes.ProcList.Last());
  FixProcRows();
  return kSidHeading + (routes.ProcList.Empty() ? "[tl2]&blNONE" : SidRows(""));
}

std::string TransitionRows() {
  const bool none = SetData.SidTrans.Blank();
  std::string text;
  for (int row = 1; row <= kSidRows; ++row) {
    if (!routes.ProcTransList.Has(EntryOfRow(row))) continue;
    // In these records the name of the transition stands in Runway, not in Name.
    const std::string name = routes.ProcTransList[EntryOfRow(row)].Runway.Str();
    text += Tag("tr", row + 1);
    // The entry for no transition is shown as NO TRANS, in &gr whether chosen or not; just its
    // prompt depends on the choice. For the others a blank SidTrans is ruled out before Contains
    // compares.
    text += name == kNoSidTransition ? "&gr" + RightEntry(kNoTransition, none)
                                     : "&bl" + RightEntry(name, !none && Contains(name, SetData.SidTrans.Trim()));
  }
  return text;
}

std::string SidAndTransitionView() {
  List<ProcRec>&sids = routes.ProcList, &transitions = routes.ProcTransList;
  // Both columns share one offset, so the longer list sets the limit. With 4 SIDs and 9
  // transitions the offset can reach 6; row 1 is then entry 7, and the SID column is empty.
  LimitProcScroll(std::max(sids.Last(), transitions.Last()));
  if (sids.Empty()) sids = routes.ProcListAll;
  // The references make these assignments change routes itself. If ProcTransAll is empty, it is
  // copied too, which removes transitions left in the list from before.
  if (routes.ProcTransAll.Empty() || transitions.Empty()) transitions = routes.ProcTransAll;
  FixProcRows();
  return kSidHeading + SidRows(SetData.SidName.Trim()) + MoreMark(sids.Last()) + TransitionRows();
}

}  // namespace

void BuildSid() {
  std::string& text = screen.PageText;
  text = side.ShowSecondary ? "[clr][tit]SEC DEPART FROM " : "[clr][tit]DEPARTURES FROM ";
  text += "[pag]&gr" + std::string(SetData.OrigIcao.Full()) + Choice();
  // The runway view takes precedence over the SID flag. Each view settles the scroll offset itself
  // before it reads its rows.
  text += side.SidRwyView ? RunwayView() : SetData.ProcFlags & kSidBit ? SidAndTransitionView() : SidView();
  text += ProcBottomLine();
}
