#include "mcdu/lifecycle/program.h"

#include <exception>
#include <memory>
#include <string>

#include "mcdu/common/trace.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/state/stored.h"

namespace {

std::unique_ptr<frmCDU> mainWindow;
std::unique_ptr<frmMax> secondWindow;

// No screen is that large: a place beyond comes from a damaged file.
constexpr int32_t kLargest = 16384 * static_cast<int32_t>(platform::TwipsPerPixel);
constexpr int32_t kSmallest = 100 * static_cast<int32_t>(platform::TwipsPerPixel);  // below it no key can be hit

void PutBack(platform::Window& window, int32_t top, int32_t left, int32_t width, int32_t height) {
  if (width < kSmallest || height < kSmallest) return;
  for (const int32_t length : {top, left, width, height})
    if (length < -kLargest || length > kLargest) return;
  window.Top(top);
  window.Left(left);
  window.Width(width);
  window.Height(height);
}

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

void MakeSecondWindow() {
  secondWindow = std::make_unique<frmMax>();
  RestoreSecondPlace();
}

void CloseMainWindow() {
  secondWindow.reset();
  mainWindow.reset();
}

void RestorePlace() {
  PutBack(mainWindow->window, SetData.MainTop, SetData.MainLeft, SetData.MainWidth, SetData.MainHeight);
}

void RestoreSecondPlace() {
  if (!secondWindow) return;
  // The stored size counts the frame, also of a window that goes without it.
  if (secondWindow->window.Frame())
    PutBack(secondWindow->window, SetData.MaxTop, SetData.MaxLeft, SetData.MaxWidth, SetData.MaxHeight);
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
