// ARRIVAL TO: every choice goes into the plan at once.
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/arrival.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/plan/procedure_keys.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/pages/plan/procedure_lists.h"
#include "mcdu/routes/procedures.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// The name on a line without its prompt; empty for the entry that stands for none.
std::string NameOn(ScreenGroup column, int line, std::string_view none) {
  std::string text = ShownText(column, line);
  std::erase_if(text, [](char c) { return c == '{' || c == '}'; });
  return Trim(text) == none ? "" : PadText(Trim(text), 1);
}

// A modification stays pending: the plan of before it comes back with ERASE on LEGS.
void EraseArrival() {
  RemoveArrival(side.StarApprView ? ArrivalRunway::goes : ArrivalRunway::stays);
  preloadSTAR();  // the STARs depend on the runway
  ShowPage("LRDEST");
}

// The runway stays until another approach is chosen: it ends the plan, and the page does not show it.
void ClearApproach() {
  if (SetData.StarName.Blank()) return ShowPage("STAR");
  exec(Exec::begin);
  RemoveArrival(ArrivalRunway::stays);
  side.StarApprView = true;
  side.ProcScroll = 0;
  preloadSTAR();  // the STARs depend on the runway
}

void ListVias(bool shown) {
  side.ProcScroll = 0;
  SetData.ApprViaChosen = shown;
  if (shown) routes.ApprViaList = ViasOf(SetData.ApprName.Trim());
  ShowPage("STAR");
}

void ChooseVia(int line) {
  const std::string name = NameOn(&ScreenFields::tl, line, kNoVia);
  InsertVia(name);
  ListVias(false);
}

void ChooseApproach(int line) {
  const std::string name = NameOn(&ScreenFields::tl, line, "");
  if (name.empty()) return;
  exec(Exec::begin);
  if (!InsertApproach(name)) return;
  side.ProcScroll = 0;
  preloadSTAR();  // the STARs depend on the runway
  side.StarApprView = false;
  ShowPage("STAR");
}

void ChooseStar(int line) {
  const ProcRec listed =
      routes.ProcList.Has(EntryOfRow(line - L2)) ? routes.ProcList[EntryOfRow(line - L2)] : ProcRec{};
  const bool planned = !SetData.StarName.Blank() || SetData.ProcFlags & kStarBit;  // a saved route has no names
  const bool chosen = !listed.Name.Blank() && listed.Name != kNoStar;
  if (!planned && !chosen) return;
  exec(Exec::begin);
  if (planned) RemoveStar();
  if (chosen) InsertStar(StarForArrivalRunway(listed));
  side.ProcScroll = 0;  // for its transitions
  ShowPage("STAR");
}

void ChooseTransition(int line) {
  if (SetData.ApprViaChosen) {
    ListVias(false);
    return Refuse();
  }
  InsertStarTransition(NameOn(&ScreenFields::tr, line, kNoTransition));
  ShowPage("STAR");
}

}  // namespace

bool StarKeys(int key) {
  plan.ProcIsDeparture = false;
  const bool vias = SetData.ApprViaChosen;
  const bool row = (key >= L3 && key <= L5) || (key >= R3 && key <= R5);
  if (row && ListsAreForAnother(SetData.DestIcao)) {
    preloadSTAR();
    PreloadAPP();
    ShowPage("STAR");
  } else if (key == L1) {
    ClearApproach();
  } else if (key == L2 && !vias) {
    ListVias(true);
  } else if (key >= L3 && key <= L5) {
    (vias ? ChooseVia : side.StarApprView ? ChooseApproach : ChooseStar)(key);
  } else if (key == L6 && vias) {
    ListVias(false);
  } else if (key == L6) {
    ifexec() ? EraseArrival() : ShowPage("LRDEST");
  } else if (key >= R3 && key <= R5) {
    ChooseTransition(LineOf(key));
  } else if (key == R6) {
    InsertProcedures(side.StarApprView);
  }
  return true;
}
