/*
 * Handles EXEC, which confirms a change and requests a recalculation, and shows an error text
 * briefly in place of the current page.
 */
#include "mcdu/common/unit.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/panel/face/lamps.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "platform/loop.h"

namespace {

constexpr int16_t kRecalculate = 5;  // predictions.RecalcRequest: EXEC was pressed

void Confirm() {
  exec(Exec::confirm);
  side.ScratchText.clear();
  platform::RunPending();
  if (screen.ShowActivity) ShowRunTime("0");
  UpdateGuidance();
  predictions.PredictionsDue = true;
  if (side.CurrentPage == "LEGS") ShowPage("LEGS");
}

}  // namespace

void keyEXEC_Click() {
  plan.RouteLoading = false;
  if (side.CurrentPage == "SID" || side.CurrentPage == "STAR") {
    exec(Exec::confirm);
    ShowPage(side.CurrentPage);
  }
  // The full confirmation with its redraw runs only while the lamp is lit; the recalculation is
  // requested either way.
  if (LampLit(Lamp::imgEXEC)) Confirm();
  predictions.RecalcRequest = kRecalculate;
}

void ShowError(const std::string& text) {
  // A copy, so that a change of page during the wait can be noticed afterwards.
  const std::string page = side.CurrentPage;
  Display("[clr][tl3]" + text + "[end]");
  Sleep(1);
  // The pilot may have gone on to another page. At start-up there is none yet.
  if (side.CurrentPage == page && !page.empty()) ShowPage(page);
}
