// ARRIVAL TO: the approaches of the destination, the vias of the chosen one, and the STARs with their transitions.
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

constexpr int kLinesAbove = 2;  // the first row

std::string Choice() {
  const std::string colour = ifexec() ? "&ye" : "&lg";
  const auto shown = [&](const auto& name, const std::string& none) {
    return name.Blank() ? none : colour + PlainText(name.Str());
  };
  std::string text = "[sl1] APPR[sc1]    VIA[sr1]STAR [sr2]TRANS";
  text += "[tc1]   " + shown(SetData.ApprVia, Dashes(6)) + "[tl1]" + shown(SetData.ApprName, Dashes(3));
  // The prompt for the vias needs an approach without a via, and is left out while ApprViaChosen
  // already has BuildStar show the vias.
  if (!SetData.ApprName.Blank() && SetData.ApprVia.Blank() && !SetData.ApprViaChosen) text += "[sl2] APPR[tl2]<VIAS";
  return text + "[tr1]" + shown(SetData.StarName, Dashes(5)) + "[tr2]" + shown(SetData.StarTrans, colour + "NONE");
}

std::string Colour(bool chosen) {
  return chosen ? "&gr" : "&bl";
}

std::string LeftRow(int row, std::string_view name, bool chosen) {
  return Tag("tl", row + kLinesAbove) + Colour(chosen) + LeftEntry(std::string(name), chosen);
}

void EndWith(List<ProcRec>& list, const char* name) {
  // The list may still have its closing entry from the last time the page was built; without this
  // test ApprViaList would grow by one entry with each drawing.
  if (list[list.Last()].Name == name) return;
  ProcRec entry;
  entry.Name = name;
  list.Add(entry);
}

// A procedure has one record for each runway or part, next to each other.
List<ProcRec> WithoutRepeats(const List<ProcRec>& all) {
  List<ProcRec> list;
  for (const ProcRec& entry : all) {
    // Just the neighbour is compared, so A A B becomes A B, but A B A would stay as it is. The
    // first record of each run is kept, and with it that record's Runway.
    if (list.Empty() || entry.Name != list[list.Last()].Name) list.Add(entry);
  }
  return list;
}

std::string ViasView() {
  List<ProcRec>& vias = routes.ApprViaList;
  // The closing entry is added before the limit is taken, so that it can be scrolled into view: 5
  // vias and NO VIA make 6 entries, the offset stops at 3, and NO VIA is on row 3.
  EndWith(vias, kNoVia);
  LimitProcScroll(vias.Last());
  FixProcRows();
  std::string text = "[tl2]|smAPPR   AVAILABLE[sl3]VIAS";
  for (int row = 1; row <= kStarRows; ++row) {
    if (!vias.Has(EntryOfRow(row))) continue;
    const ProcRec& via = vias[EntryOfRow(row)];
    // NO VIA counts as the choice while ApprVia is blank. The other entries are shown and compared
    // by ViaName, so both must keep using the same form.
    text += via.Name == kNoVia ? LeftRow(row, kNoVia, SetData.ApprVia.Blank())
                               : LeftRow(row, ViaName(via), SetData.ApprVia == ViaName(via));
  }
  return text;
}

// Its length beside the approach, its ILS below.
std::string RunwayOf(const ProcRec& approach, int row, bool chosen) {
  for (const std::string& entry : routes.ProcRunways) {
    const std::string designator = RunwayDesignator(entry);
    // The first runway with the approach's designator decides. An approach that matches none gets
    // neither length nor ILS.
    if (approach.Runway != designator) continue;
    std::string text = " " + RunwayLengthText(entry);
    if (const NavaidRec* ils = FindRunwayIls(SetData.DestIcao.Trim(), designator)) {
      text += Tag("sr", row + kLinesAbove + 1) + Colour(chosen);
      text += IlsCourseText(*ils) + "   " + IlsStationText(*ils) + "    ";
    }
    return text;
  }
  return "";
}

std::string ApproachView() {
  LimitProcScroll(routes.ApprListAll.Last());
  FixProcRows();
  // This is a local list, and routes.ApprListAll keeps its repeats. The entry numbers of the rows
  // therefore count distinct approaches here, not records.
  const List<ProcRec> approaches = WithoutRepeats(routes.ApprListAll);
  std::string text = "[sl3]APPR   AVAILABLE";
  for (int row = 1; row <= kStarRows; ++row) {
    if (!approaches.Has(EntryOfRow(row))) continue;
    const ProcRec& approach = approaches[EntryOfRow(row)];
    const bool chosen = SetData.ApprName == approach.Name.Trim();
    text += LeftRow(row, approach.Name.Full(), chosen) + RunwayOf(approach, row, chosen);
  }
  return text;
}

std::string TransitionRows() {
  List<ProcRec>& transitions = routes.ProcTransList;
  // The list is built anew from ProcTransAll each time, so the transitions of a STAR chosen
  // earlier do not stay in it.
  transitions.Clear();
  for (const ProcRec& entry : routes.ProcTransAll) {
    if (Contains(entry.Name, SetData.StarName.Trim())) transitions.Add(entry);
  }
  EndWith(transitions, kNoTransition);
  // EndWith fills in just the Name, while the rows below read Runway, so the closing entry needs
  // its mark there as well.
  transitions[transitions.Last()].Runway = kNoStarTransition;
  std::string text;
  for (int row = 1; row <= kStarRows; ++row) {
    // The offset was fixed by StarView, so both columns show the same entry numbers, and a row
    // beyond the end of this list stays empty.
    if (!transitions.Has(EntryOfRow(row))) continue;
    const std::string name = transitions[EntryOfRow(row)].Runway.Str();
    text += Tag("tr", row + kLinesAbove) + "&bl";
    text += Contains(name, kNoStarTransition) ? RightEntry(kNoTransition, SetData.StarTrans.Blank())
                                              : RightEntry(name, SetData.StarTrans == name);
  }
  return text;
}

std::string StarView() {
  // The reference is to routes.ProcList itself, so the closing entry added next is stored there
  // too.
  List<ProcRec>& stars = routes.ProcList = WithoutRepeats(routes.ProcListAll);
  EndWith(stars, kNoStar);
  // Without a count the offset has no upper limit. Rows past the last STAR are left out by the Has
  // test in the loop.
  LimitProcScroll();
  FixProcRows();
  std::string text = "[sl3]STARS  AVAILABLE";
  for (int row = 1; row <= kStarRows; ++row) {
    if (!stars.Has(EntryOfRow(row))) continue;
    const auto& name = stars[EntryOfRow(row)].Name;
    // A blank StarName is compared as NO STAR, which makes the closing entry the chosen one.
    text += LeftRow(row, name.Full(), name == (SetData.StarName.Blank() ? kNoStar : SetData.StarName.Trim()));
  }
  return SetData.StarName.Blank() ? text : text + TransitionRows();
}

}  // namespace

void BuildStar() {
  // This comes before Choice and the views, which read ApprName to show the approach and to mark
  // its row.
  if (SetData.ApprName.First() == 0) SetData.ApprName = "";
  std::string& text = screen.PageText;
  text = SetData.ApprViaChosen ? "[clr][tit]APPROACH VIAS[pag]  "
                               : "[clr][tit]ARRIVAL TO[pag]&gr" + std::string(SetData.DestIcao.Full()) + "   ";
  text += Choice();
  // ApprViaChosen takes precedence over StarApprView, as it does for the title above.
  text += SetData.ApprViaChosen ? ViasView() : side.StarApprView ? ApproachView() : StarView();
  text += ProcBottomLine();
}
