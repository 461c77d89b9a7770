// The second window's life, its keys and its mouse.
#include <algorithm>
#include <utility>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/clock.h"

namespace {

constexpr double kWindowStep = 10, kTextStep = 50, kLineStep = 10;  // twips a key
constexpr int kHome = 0x24, kLeft = 0x25, kUp = 0x26, kRight = 0x27, kDown = 0x28, kCtrlKey = 0x11;

// Set by the constructor and cleared by the destructor, so it is null while there is no second
// window.
frmMax* secondWindow = nullptr;

}  // namespace

frmMax* SecondWindow() {
  return secondWindow;
}

frmMax::frmMax() : ground(window.Add()), fields(window, ScreenFields::Lines::second) {
  window.Title(labels.MainFields->Window.Title());
  window.InnerWidth(kUsualWidth);
  window.InnerHeight(kUsualHeight);

  ground.onMove = [this](const platform::Mouse&) { WakePointer(); };
  ground.onDoubleClick = [this](const platform::Mouse&) { window.Visible(false); };
  window.onResize = window.onFocus = [this] { Form_Resize(); };
  window.onActivate = [this] {
    if (settings.FullNoFrame && window.Frame()) ToggleFrame();
  };
  window.onKeyDown = [this](int code, int modifiers) { KeyDown(code, modifiers); };
  // In the panel's place it would be back at once.
  window.onClose = [this] { settings.FullMode ? ExitProgram() : window.Visible(false); };
  secondWindow = this;
  labels.SecondFields = &fields;
}

// Runs before the members are destroyed, so the shared pointers are gone before the labels they
// lead to.
frmMax::~frmMax() {
  labels.SecondFields = nullptr;
  secondWindow = nullptr;
}

void frmMax::ToggleFrame() {
  window.Frame(!window.Frame());
  settings.FullText.FullFrameWord = window.Frame() ? 0 : -1;
  window.ToFront();
}

void frmMax::CopyScratchpad() {
  if (window.Visible()) DrawScratchpad(*fields.LScratch.operator->());
}

// The order decides who gets a key: first the two that switch the frame, then the arrows that move
// window or text. What is left shows the window and goes to Form_KeyDown, and the scratchpad is
// copied afterwards because that key may have changed it.
void frmMax::KeyDown(int code, int modifiers) {
  if (code == kHome && modifiers == kCtrl) return ToggleFrame();
  if (code == 'W' && session.StartupDone) {
    ToggleFrame();
    return platform::RunPending();
  }
  if (modifiers == kCtrl && code != kCtrlKey) platform::RunPending();
  if (Adjust(code, modifiers)) return;
  window.Visible(true);
  Form_KeyDown(code, modifiers);
  CopyScratchpad();
}

bool frmMax::Adjust(int code, int modifiers) {
  // Each difference is -1, 0 or 1: left gives across = -1, down gives down = 1, and any other key
  // leaves both at 0.
  const int across = (code == kRight) - (code == kLeft), down = (code == kDown) - (code == kUp);
  if (across == 0 && down == 0) return false;
  // Ctrl and Shift together move the window, Ctrl alone the text in it, and Alt, with or without
  // others, changes line width and line distance. An arrow with none of these returns false and is
  // handled as an ordinary key.
  if (modifiers == kCtrl + kShift) {
    window.Left(window.Left() + across * kWindowStep);
    window.Top(window.Top() + down * kWindowStep);
    return true;
  }
  if (modifiers == kCtrl) {
    MoveText(across * kTextStep, down * kTextStep, 0, 0);
  } else if (modifiers & kAlt) {
    MoveText(0, 0, across * kTextStep, down * kLineStep);
  } else {
    return false;
  }
  Form_Resize();
  return true;
}

void frmMax::WakePointer() {
  // The other window may have woken its own pointer alone.
  window.Shape(platform::Pointer::arrow);
  // The flag is cleared as it is read, so only the first movement after hiding sets the mouse time
  // and runs the waiting events.
  if (!std::exchange(screen.PointerHidden, false)) return;
  screen.LastMouseTime = platform::SecondsOfDay();
  platform::RunPending();
}
