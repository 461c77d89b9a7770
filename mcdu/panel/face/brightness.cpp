#include "mcdu/panel/face/brightness.h"

#include <algorithm>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kLowest = 0.25, kStep = 0.05;
constexpr int kStepTime = 100;  // ms

}  // namespace

void ChangeBrightness(double by, double lowest) {
  SetData.Brightness = std::clamp(SetData.Brightness + by, lowest, 1.0);
  const std::string page = side.CurrentPage;
  ShowPage("RSTCOLR");
  ShowPage(page);
  RefreshPanel();  // the scratchpad
}

// The brighter key steps after a pause and the darker one before it, so a short press of either makes one step.
void frmCDU::LetDim(platform::Element& key, bool up) {
  auto press = key.onDown, release = key.onUp;
  key.onDown = [this, press, up](const platform::Mouse& mouse) {
    press(mouse);
    panel.BrightKeyHeld = true;
    brighter = up;
    if (!up) ChangeBrightness(-kStep, kLowest);
    brightnessTimer.Interval(kStepTime);
    brightnessTimer.Enable(true);
  };
  key.onUp = [release](const platform::Mouse& mouse) {
    release(mouse);
    panel.BrightKeyHeld = false;
  };
}

void frmCDU::StepBrightness() {
  const bool held = panel.BrightKeyHeld;
  if (!held) brightnessTimer.Enable(false);
  if (brighter) ChangeBrightness(kStep, kLowest);
  if (!brighter && held) ChangeBrightness(-kStep, kLowest);
}
