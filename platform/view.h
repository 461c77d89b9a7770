// What stands between the window objects and a screen. A view reads the windows when the loop paints, so that of
// several changes in one handler only the last one reaches the screen.
#pragma once

#include <memory>
#include <vector>

#include "platform/loop.h"
#include "platform/window.h"

namespace platform {

class View : public EventSource {
 public:
  virtual Rect Screen() const = 0;          // what a maximised window fills, in pixels
  virtual void Forget(Window& window) = 0;  // it is being destroyed
  virtual void BringToForeground(uint32_t /*foreign*/) {}

 protected:
  struct News {
    Rect changed;  // pixels
    bool front, focus;
  };
  static News TakeNews(Window& window);  // since the last call
  static void Draw(const Window& window, Image& to, const Rect& changed) { window.Paint(to, changed); }
};

const std::vector<Window*>& AllWindows();

std::unique_ptr<View> OpenScreen();  // nullptr: no display
bool FindScreen();                   // makes the system ready for it; false: this session has none

// The frame that a window counts, in pixels.
constexpr int kFrameSide = 4, kFrameTop = 26;

}  // namespace platform
