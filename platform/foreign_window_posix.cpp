/*
 * Reaches windows of other programs through Xlib, on the connection SDL already holds for its own
 * window. The constructor keeps that connection only under X11; otherwise it stays null and the
 * methods find or do nothing. PlaceOf doubles as the test whether a window exists, and Lost and
 * BringToForeground build on it.
 */
#include <SDL2/SDL_syswm.h>
#include <X11/Xlib.h>

#include "platform/foreign_window.h"

namespace platform {

NativeWindow::NativeWindow(SDL_Window* window) {
  SDL_SysWMinfo about;
  // SDL compares this version with its own before it fills the structure, so it has to be set
  // first.
  SDL_VERSION(&about.version);
  if (SDL_GetWindowWMInfo(window, &about) == SDL_FALSE || about.subsystem != SDL_SYSWM_X11) return;
  connection = about.info.x11.display;
  number = static_cast<uint32_t>(about.info.x11.window);
}

std::optional<Rect> NativeWindow::PlaceOf(uint32_t other) const {
  XWindowAttributes about;
  if (!connection || other == 0 || XGetWindowAttributes(static_cast<Display*>(connection), other, &about) == 0)
    return {};
  return Rect{static_cast<double>(about.x), static_cast<double>(about.y), static_cast<double>(about.width),
              static_cast<double>(about.height)};
}

bool NativeWindow::MoveInto(uint32_t host, int x, int y) const {
  if (!connection) return false;
  auto* const display = static_cast<Display*>(connection);
  XReparentWindow(display, number, host, x, y);
  ::Window root = 0, parent = 0, *children = nullptr;
  unsigned count = 0;
  // Reparenting reports no result of its own. This query waits for the server's answer, by which
  // time the move has been handled, and the parent shows whether it worked.
  XQueryTree(display, number, &root, &parent, &children, &count);
  if (children) XFree(children);
  return parent == host;
}

bool NativeWindow::Lost() const {
  if (!connection || PlaceOf(number)) return false;
  // Closing a window may wait for the news that it has left the screen, and none comes for one that went this way.
  XEvent event{};
  event.xunmap.type = UnmapNotify;
  event.xunmap.display = static_cast<Display*>(connection);
  event.xunmap.event = event.xunmap.window = number;
  // Puts the event at the head of the queue, so it is the next one read.
  XPutBackEvent(event.xunmap.display, &event);
  return true;
}

void NativeWindow::BringToForeground(uint32_t other) const {
  // Also empty without a connection, so the display used below exists.
  if (!PlaceOf(other)) return;
  auto* const display = static_cast<Display*>(connection);
  // A window manager is asked; without one the two calls do it.
  constexpr long kOnBehalfOfUser = 2;
  XEvent event{};
  event.xclient.type = ClientMessage;
  event.xclient.window = other;
  event.xclient.message_type = XInternAtom(display, "_NET_ACTIVE_WINDOW", False);
  event.xclient.format = 32;
  event.xclient.data.l[0] = kOnBehalfOfUser;
  XSendEvent(display, DefaultRootWindow(display), False, SubstructureRedirectMask | SubstructureNotifyMask, &event);
  XRaiseWindow(display, other);
  XSetInputFocus(display, other, RevertToParent, CurrentTime);
  // None of the requests above waits for an answer, so they could otherwise stay in Xlib's buffer.
  XFlush(display);
}

}  // namespace platform
