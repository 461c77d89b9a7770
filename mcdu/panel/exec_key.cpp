#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/state.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/state.h"
#include "mcdu/links/screen.h"
#include "mcdu/panel/lamps.h"
#include "mcdu/panel/page_keys.h"
#include "platform/loop.h"

namespace {

constexpr int16_t kRecalculate = 5;  // guidance.RecalcRequest: EXEC was pressed

}  // namespace

void keyEXEC_Click() {
  flightplan.RouteLoading = false;
  if (side.CurrentPage == "SID" || side.CurrentPage == "STAR") {
    exec(0);
    ShowPage(side.CurrentPage);
  }
  guidance.RecalcRequest = kRecalculate;
  if (!LampLit(Lamp::imgEXEC)) return;
  exec(0);
  platform::RunPending();
  UpdateGuidance(0);
  guidance.PredictionsDue = true;
  guidance.RecalcRequest = kRecalculate;  // the guidance cycle may have taken it
  side.ScratchText.clear();
  if (side.CurrentPage == "LEGS") ShowPage("LEGS");
}

void ShowError(const std::string& text) {
  const std::string shown = display.ShownPageText;
  Display("[clr][tl3]" + text + "[end]");
  ShowScreen();
  Sleep(1);
  Display(shown);
}
