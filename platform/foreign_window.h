// Windows of other programs on an X11 display, by their numbers. For the view. A number that names no window is no
// error: the call fails or does nothing.
#pragma once

#include <cstdint>
#include <optional>

#include "platform/image.h"

struct SDL_Window;

namespace platform {

// One of this program's windows. With another window system it sees no other windows.
class NativeWindow {
 public:
  explicit NativeWindow(SDL_Window* window);

  std::optional<Rect> PlaceOf(uint32_t other) const;  // pixels; nothing: no such window
  bool MoveInto(uint32_t host, int x, int y) const;   // before it is first shown
  // A window is destroyed with its host. When this has happened, it is also made ready for being closed.
  bool Lost() const;
  void BringToForeground(uint32_t other) const;

 private:
  void* connection = nullptr;
  uint32_t number = 0;
};

}  // namespace platform
