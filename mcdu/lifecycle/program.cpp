#include "mcdu/lifecycle/program.h"

#include <exception>
#include <memory>
#include <string>

#include "mcdu/common/trace.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/state/stored.h"

namespace {

std::unique_ptr<frmCDU> mainWindow;

// No screen is that large: a place beyond comes from a damaged file.
constexpr int32_t kLargest = 16384 * static_cast<int32_t>(platform::TwipsPerPixel);

}  // namespace

void Form_Load() {
  FirstStage();
  SecondStage();
}

frmCDU* MainWindow() {
  return mainWindow.get();
}

void MakeMainWindow() {
  mainWindow = std::make_unique<frmCDU>();
}

void CloseMainWindow() {
  mainWindow.reset();
}

void RestorePlace() {
  if (SetData.MainWidth <= 0 || SetData.MainHeight <= 0) return;
  for (const int32_t length : {SetData.MainTop, SetData.MainLeft, SetData.MainWidth, SetData.MainHeight})
    if (length < -kLargest || length > kLargest) return;
  platform::Window& window = mainWindow->window;
  window.Top(SetData.MainTop);
  window.Left(SetData.MainLeft);
  window.Width(SetData.MainWidth);
  window.Height(SetData.MainHeight);
}

void RunSteps(std::initializer_list<void (*)()> steps) {
  for (const auto step : steps) {
    try {
      step();
    } catch (const std::exception& failure) {
      WriteLog(std::string("failure: ") + failure.what());
    }
  }
}
