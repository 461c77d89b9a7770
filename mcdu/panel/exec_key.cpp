#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/state.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/state.h"
#include "mcdu/links/screen.h"
#include "mcdu/panel/lamps.h"
#include "mcdu/panel/state.h"
#include "platform/loop.h"

namespace {

constexpr int16_t kRecalculate = 5;  // guidance.RecalcRequest: EXEC was pressed

void Confirm() {
  exec(0);
  platform::RunPending();
  if (panel.ShowActivity) ShowRunTime("0");
  RunGuidance();
  guidance.PredictionsDue = true;
  side.ScratchText.clear();
  if (side.CurrentPage == "LEGS") ShowPage("LEGS");
}

}  // namespace

void keyEXEC_Click() {
  flightplan.RouteLoading = false;
  if (side.CurrentPage == "SID" || side.CurrentPage == "STAR") {
    exec(0);
    ShowPage(side.CurrentPage);
  }
  if (LampLit(Lamp::imgEXEC)) Confirm();
  guidance.RecalcRequest = kRecalculate;
}

void ShowError(const std::string& text) {
  const std::string shown = display.ShownPageText;
  Display("[clr][tl3]" + text + "[end]");
  ShowScreen();
  Sleep(1);
  Display(shown);
}
