#include <X11/Xlib.h>

#include <cstdlib>

#include "platform/view.h"

namespace platform {

bool FindScreen() {
  // Requests and answers cross on their way. An error about a window that was closed meanwhile would end the program.
  XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
  return std::getenv("DISPLAY") != nullptr;
}

}  // namespace platform
