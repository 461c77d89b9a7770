// The only file that knows SDL, but for one question in foreign_window_posix.cpp: shows the finished pictures of the
// windows and hands on what the user does.
#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <utility>

#include "platform/foreign_window.h"
#include "platform/text.h"
#include "platform/view.h"

namespace platform {
namespace {

// A window manager moves a window about while it puts its frame around it. For this long after such a change the
// window goes where the program wants it; afterwards the user and the window manager decide.
constexpr Uint32 kSettling = 1000;  // ms

// The inner part of a window on the screen, in pixels.
struct Area {
  int x, y, width, height;
  bool operator==(const Area&) const = default;
};

Area AreaOf(const Window& window) {
  const auto pixels = [](double twips) { return static_cast<int>(std::lround(twips / TwipsPerPixel)); };
  return {pixels(window.Left()) + (window.Frame() ? kFrameSide : 0),
          pixels(window.Top()) + (window.Frame() ? kFrameTop : 0), std::max(pixels(window.InnerWidth()), 1),
          std::max(pixels(window.InnerHeight()), 1)};
}

// A window of the screen, and what it was last told or has reported.
struct Shown {
  SDL_Window* native = nullptr;
  Image picture{1, 1};
  bool whole = true;  // the picture has to be drawn and shown from scratch
  Area area{};
  State state = State::normal;
  bool visible = false, frame = true, topmost = false;
  std::string title;
  uint32_t host = 0;   // the window of another program that it stands in
  Uint32 settled = 0;  // SDL's clock

  ~Shown() { SDL_DestroyWindow(native); }
};

struct Key {
  int from, code;
};

// Keys that go by the sign on them, wherever it lies on the keyboard.
constexpr Key kSigns[] = {{';', 0xBA}, {'=', 0xBB}, {'+', 0xBB}, {',', 0xBC},  {'-', 0xBD}, {'.', 0xBE},
                          {'/', 0xBF}, {'`', 0xC0}, {'[', 0xDB}, {'\\', 0xDC}, {']', 0xDD}, {'\'', 0xDE}};

constexpr Key kPlaces[] = {
    {SDL_SCANCODE_BACKSPACE, 0x08},   {SDL_SCANCODE_TAB, 0x09},          {SDL_SCANCODE_RETURN, 0x0D},
    {SDL_SCANCODE_LSHIFT, 0x10},      {SDL_SCANCODE_RSHIFT, 0x10},       {SDL_SCANCODE_LCTRL, 0x11},
    {SDL_SCANCODE_RCTRL, 0x11},       {SDL_SCANCODE_LALT, 0x12},         {SDL_SCANCODE_RALT, 0x12},
    {SDL_SCANCODE_PAUSE, 0x13},       {SDL_SCANCODE_CAPSLOCK, 0x14},     {SDL_SCANCODE_ESCAPE, 0x1B},
    {SDL_SCANCODE_SPACE, 0x20},       {SDL_SCANCODE_PAGEUP, 0x21},       {SDL_SCANCODE_PAGEDOWN, 0x22},
    {SDL_SCANCODE_END, 0x23},         {SDL_SCANCODE_HOME, 0x24},         {SDL_SCANCODE_LEFT, 0x25},
    {SDL_SCANCODE_UP, 0x26},          {SDL_SCANCODE_RIGHT, 0x27},        {SDL_SCANCODE_DOWN, 0x28},
    {SDL_SCANCODE_PRINTSCREEN, 0x2C}, {SDL_SCANCODE_INSERT, 0x2D},       {SDL_SCANCODE_DELETE, 0x2E},
    {SDL_SCANCODE_0, 0x30},           {SDL_SCANCODE_KP_ENTER, 0x0D},     {SDL_SCANCODE_KP_0, 0x60},
    {SDL_SCANCODE_KP_MULTIPLY, 0x6A}, {SDL_SCANCODE_KP_PLUS, 0x6B},      {SDL_SCANCODE_KP_MINUS, 0x6D},
    {SDL_SCANCODE_KP_PERIOD, 0x6E},   {SDL_SCANCODE_KP_DIVIDE, 0x6F},    {SDL_SCANCODE_NUMLOCKCLEAR, 0x90},
    {SDL_SCANCODE_SCROLLLOCK, 0x91},  {SDL_SCANCODE_SEMICOLON, 0xBA},    {SDL_SCANCODE_EQUALS, 0xBB},
    {SDL_SCANCODE_COMMA, 0xBC},       {SDL_SCANCODE_MINUS, 0xBD},        {SDL_SCANCODE_PERIOD, 0xBE},
    {SDL_SCANCODE_SLASH, 0xBF},       {SDL_SCANCODE_GRAVE, 0xC0},        {SDL_SCANCODE_LEFTBRACKET, 0xDB},
    {SDL_SCANCODE_BACKSLASH, 0xDC},   {SDL_SCANCODE_RIGHTBRACKET, 0xDD}, {SDL_SCANCODE_APOSTROPHE, 0xDE}};

// 0: a key without a code.
int KeyCode(const SDL_Keysym& key) {
  if (key.sym >= 'a' && key.sym <= 'z') return key.sym - 'a' + 'A';
  if (key.sym >= '0' && key.sym <= '9') return key.sym;
  for (const Key& sign : kSigns) {
    if (sign.from == key.sym) return sign.code;
  }
  const auto within = [&](int first, int last) { return key.scancode >= first && key.scancode <= last; };
  if (within(SDL_SCANCODE_1, SDL_SCANCODE_9)) return key.scancode - SDL_SCANCODE_1 + '1';
  if (within(SDL_SCANCODE_F1, SDL_SCANCODE_F12)) return key.scancode - SDL_SCANCODE_F1 + 0x70;
  if (within(SDL_SCANCODE_KP_1, SDL_SCANCODE_KP_9)) return key.scancode - SDL_SCANCODE_KP_1 + 0x61;
  for (const Key& place : kPlaces) {
    if (place.from == key.scancode) return place.code;
  }
  return 0;
}

Button ButtonOf(Uint8 button) {
  if (button == SDL_BUTTON_LEFT) return Button::left;
  if (button == SDL_BUTTON_RIGHT) return Button::right;
  return button == SDL_BUTTON_MIDDLE ? Button::middle : Button::none;
}

int Modifiers(Uint16 state) {
  return ((state & KMOD_SHIFT) ? 1 : 0) + ((state & KMOD_CTRL) ? 2 : 0) + ((state & KMOD_ALT) ? 4 : 0);
}

class ScreenView : public View {
 public:
  ScreenView() {
    const Uint8 nothing[8] = {};
    cursors[0] = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_ARROW);
    cursors[1] = SDL_CreateSystemCursor(SDL_SYSTEM_CURSOR_WAIT);
    cursors[2] = SDL_CreateCursor(nothing, nothing, 8, 8, 0, 0);
  }
  ~ScreenView() override {
    windows.clear();
    for (SDL_Cursor* cursor : cursors) SDL_FreeCursor(cursor);
    SDL_Quit();
  }

  bool Handle() override;
  void Paint() override;
  bool Wait(double seconds) override {
    return SDL_WaitEventTimeout(nullptr, static_cast<int>(std::ceil(seconds * 1000))) != 0;
  }
  Rect Screen() const override {
    SDL_Rect bounds{0, 0, 1280, 1024};
    SDL_GetDisplayUsableBounds(0, &bounds);
    return {static_cast<double>(bounds.x), static_cast<double>(bounds.y), static_cast<double>(bounds.w),
            static_cast<double>(bounds.h)};
  }
  void Forget(Window& window) override {
    FollowHost(window);
    windows.erase(&window);
  }
  void BringToForeground(uint32_t foreign) override { wantedInFront = foreign; }

 private:
  Window* Find(Uint32 id);
  void HandleWindow(Window& window, const SDL_WindowEvent& event);
  void HandleMove(Window& window, const SDL_MouseMotionEvent& event);
  void TakeReport(Window& window, Shown& shown);
  void Update(Window& window);
  void FollowHost(Window& window);
  void Create(Window& window, Shown& shown);
  void Dress(Window& window, Shown& shown);
  void Place(Window& window, Shown& shown);
  void DrawChanges(Window& window, Shown& shown, const Rect& changed);

  std::map<Window*, Shown> windows;
  uint32_t wantedInFront = 0;  // of another program
  SDL_Cursor* cursors[3];      // by Pointer
};

Window* ScreenView::Find(Uint32 id) {
  for (auto& [window, shown] : windows) {
    if (SDL_GetWindowID(shown.native) == id) return window;
  }
  return nullptr;
}

// ---- From the user

bool ScreenView::Handle() {
  SDL_Event event;
  if (SDL_PollEvent(&event) == 0) return false;
  // All events handled here carry their window at the same place.
  Window* window = Find(event.window.windowID);
  if (!window) return true;
  switch (event.type) {
    case SDL_WINDOWEVENT:
      HandleWindow(*window, event.window);
      break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      if (const int code = KeyCode(event.key.keysym)) {
        const int modifiers = Modifiers(event.key.keysym.mod);
        event.type == SDL_KEYDOWN ? window->KeyDown(code, modifiers) : window->KeyUp(code, modifiers);
      }
      break;
    case SDL_MOUSEMOTION:
      HandleMove(*window, event.motion);
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      const Button button = ButtonOf(event.button.button);
      const double x = event.button.x * TwipsPerPixel, y = event.button.y * TwipsPerPixel;
      if (button == Button::none) break;
      if (event.type == SDL_MOUSEBUTTONDOWN) {
        if (window->Host() != 0) window->Focus();  // no window manager does it
        window->MouseDown(button, x, y);
      } else {
        window->MouseUp(button, x, y, event.button.clicks % 2 == 0 ? 2 : 1);
      }
      break;
    }
    default:
      break;
  }
  return true;
}

void ScreenView::HandleWindow(Window& window, const SDL_WindowEvent& event) {
  Shown& shown = windows.at(&window);
  switch (event.event) {
    case SDL_WINDOWEVENT_MOVED:
    case SDL_WINDOWEVENT_SIZE_CHANGED:
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED:
      TakeReport(window, shown);
      break;
    case SDL_WINDOWEVENT_EXPOSED:
      shown.whole = true;
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      window.Activated();
      break;
    case SDL_WINDOWEVENT_CLOSE:
      window.Close();
      break;
    default:
      break;
  }
}

// A handler may drag the window along with the mouse. Moves that waited meanwhile are out of date, and so is a place
// that was measured from where the window stood before.
void ScreenView::HandleMove(Window& window, const SDL_MouseMotionEvent& event) {
  SDL_Event next;
  if (SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 && next.type == SDL_MOUSEMOTION &&
      next.motion.windowID == event.windowID) {
    return;
  }
  int x = event.x, y = event.y;
  if (event.state != 0) {
    const Area wanted = AreaOf(window), present = windows.at(&window).area;
    int left = 0, top = 0;
    SDL_GetGlobalMouseState(&x, &y);
    SDL_GetWindowPosition(windows.at(&window).native, &left, &top);
    x -= left + wanted.x - present.x;
    y -= top + wanted.y - present.y;
  }
  window.MouseMove(x * TwipsPerPixel, y * TwipsPerPixel);
}

// The present place counts, not that of the event, which may be older than what the program did since.
void ScreenView::TakeReport(Window& window, Shown& shown) {
  if (shown.host != 0) return;  // only the program moves it there, and the report counts from the screen's corner
  const Uint32 flags = SDL_GetWindowFlags(shown.native);
  const State state = (flags & SDL_WINDOW_MINIMIZED)   ? State::minimised
                      : (flags & SDL_WINDOW_MAXIMIZED) ? State::maximised
                                                       : State::normal;
  Area area{};
  SDL_GetWindowPosition(shown.native, &area.x, &area.y);
  SDL_GetWindowSize(shown.native, &area.width, &area.height);
  const Area before = std::exchange(shown.area, area);
  const State stateBefore = std::exchange(shown.state, state);
  if (area == before && state == stateBefore) return;
  // A minimised window is not moved: it goes where the program wants it once it is back.
  const bool back = stateBefore == State::minimised && state == State::normal;
  const bool newerWish = (!back && !(AreaOf(window) == before)) || window.WindowState() != stateBefore;
  const bool maximised = state == State::maximised && window.WindowState() == state;  // its size is not ours to choose
  const bool settling = !maximised && !SDL_TICKS_PASSED(SDL_GetTicks(), shown.settled);
  // A window that was hidden has been moved out of its frame, which may be reported when it is wanted back already.
  if (!window.Visible() || !shown.visible || newerWish || settling) return;
  if (back) return window.Arranged(window.Left(), window.Top(), window.InnerWidth(), window.InnerHeight(), state);

  // What stayed the same keeps its fraction of a pixel.
  const auto twips = [](int now, int then, double present) {
    return now == then ? present : present + (now - then) * TwipsPerPixel;
  };
  window.Arranged(twips(area.x, before.x, window.Left()), twips(area.y, before.y, window.Top()),
                  twips(area.width, before.width, window.InnerWidth()),
                  twips(area.height, before.height, window.InnerHeight()), state);
}

// ---- To the screen

void ScreenView::Paint() {
  for (Window* window : AllWindows()) Update(*window);
  if (wantedInFront != 0 && !windows.empty())
    NativeWindow(windows.begin()->second.native).BringToForeground(std::exchange(wantedInFront, 0));
  // One pointer serves all windows: it takes the shape of the one below it.
  SDL_Window* const below = SDL_GetMouseFocus();
  for (auto& [window, shown] : windows) {
    SDL_Cursor* const cursor = cursors[static_cast<int>(window->Shape())];
    if (shown.native == below && SDL_GetCursor() != cursor) SDL_SetCursor(cursor);
  }
}

void ScreenView::Update(Window& window) {
  const News news = TakeNews(window);
  FollowHost(window);
  if (!window.Visible()) {
    const auto found = windows.find(&window);
    if (found != windows.end() && std::exchange(found->second.visible, false)) SDL_HideWindow(found->second.native);
    return;
  }
  Shown& shown = windows[&window];
  if (!shown.native) Create(window, shown);
  Dress(window, shown);
  if (!std::exchange(shown.visible, true)) {
    SDL_ShowWindow(shown.native);
    shown.whole = true;
    shown.settled = SDL_GetTicks() + kSettling;
  }
  Place(window, shown);
  if (news.front && window.WindowState() != State::minimised) SDL_RaiseWindow(shown.native);
  if (news.focus) SDL_SetWindowInputFocus(shown.native);
  DrawChanges(window, shown, news.changed);
}

// A window changes its host by being made anew: a window manager would hold on to one that it has seen.
void ScreenView::FollowHost(Window& window) {
  const auto found = windows.find(&window);
  if (found == windows.end() || (found->second.host == 0 && window.Host() == 0)) return;
  const Shown& shown = found->second;
  const NativeWindow native(shown.native);
  if (shown.host != 0 && native.Lost()) {
    if (window.Host() == shown.host) window.Host(0);
  } else if (window.Host() == shown.host) {
    return;
  } else if (window.Host() != 0 && !native.PlaceOf(window.Host())) {
    return window.Host(shown.host);
  }
  windows.erase(found);
}

void ScreenView::Create(Window& window, Shown& shown) {
  shown.area = AreaOf(window);
  shown.native = SDL_CreateWindow("", shown.area.x, shown.area.y, shown.area.width, shown.area.height,
                                  SDL_WINDOW_HIDDEN | SDL_WINDOW_RESIZABLE);
  const NativeWindow native(shown.native);
  if (const auto host = native.PlaceOf(window.Host())) {
    if (shown.area.x < 0 || shown.area.y < 0 || shown.area.x >= host->width || shown.area.y >= host->height) {
      window.Left(0);  // nothing of it might be seen
      window.Top(0);
      shown.area = AreaOf(window);
    }
    if (native.MoveInto(window.Host(), shown.area.x, shown.area.y)) shown.host = window.Host();
  }
  window.Host(shown.host);
}

void ScreenView::Dress(Window& window, Shown& shown) {
  if (shown.title != window.Title()) {
    shown.title = window.Title();
    SDL_SetWindowTitle(shown.native, ToUtf8(shown.title).c_str());
  }
  if (shown.topmost != window.Topmost()) {
    shown.topmost = window.Topmost();
    SDL_SetWindowAlwaysOnTop(shown.native, shown.topmost ? SDL_TRUE : SDL_FALSE);
  }
  if (shown.frame != window.Frame()) {
    shown.frame = window.Frame();
    shown.settled = SDL_GetTicks() + kSettling;
    SDL_SetWindowBordered(shown.native, shown.frame ? SDL_TRUE : SDL_FALSE);
  }
}

void ScreenView::Place(Window& window, Shown& shown) {
  const Area wanted = AreaOf(window);
  if (shown.state != window.WindowState()) {
    shown.state = window.WindowState();
    shown.settled = SDL_GetTicks() + kSettling;
    if (shown.state == State::minimised) SDL_MinimizeWindow(shown.native);
    if (shown.state == State::normal) SDL_RestoreWindow(shown.native);
    if (shown.state == State::maximised) {
      SDL_MaximizeWindow(shown.native);
      shown.area = wanted;
    }
  }
  if (shown.state != State::normal) return;
  if (shown.area.width != wanted.width || shown.area.height != wanted.height) {
    SDL_SetWindowSize(shown.native, wanted.width, wanted.height);
  }
  if (shown.area.x != wanted.x || shown.area.y != wanted.y) {
    SDL_SetWindowPosition(shown.native, wanted.x, wanted.y);
  }
  shown.area = wanted;
}

void ScreenView::DrawChanges(Window& window, Shown& shown, const Rect& changed) {
  SDL_Surface* const surface = SDL_GetWindowSurface(shown.native);
  if (!surface) return;
  Image& picture = shown.picture;
  if (picture.Width() != surface->w || picture.Height() != surface->h) {
    picture = Image(surface->w, surface->h);
    shown.whole = true;
  }
  const Rect all{0, 0, static_cast<double>(surface->w), static_cast<double>(surface->h)};
  const Rect part = std::exchange(shown.whole, false) ? all : changed;
  SDL_Rect area{static_cast<int>(part.left), static_cast<int>(part.top), static_cast<int>(part.width),
                static_cast<int>(part.height)};
  const SDL_Rect bounds{0, 0, surface->w, surface->h};
  if (SDL_IntersectRect(&area, &bounds, &area) == SDL_FALSE) return;
  Draw(window, picture, part);
  SDL_Surface* const drawn = SDL_CreateRGBSurfaceWithFormatFrom(picture.Pixels(), picture.Width(), picture.Height(), 32,
                                                                picture.Width() * 4, SDL_PIXELFORMAT_RGB888);
  SDL_Rect to = area;
  SDL_BlitSurface(drawn, &area, surface, &to);
  SDL_FreeSurface(drawn);
  SDL_UpdateWindowSurfaceRects(shown.native, &area, 1);
}

}  // namespace

std::unique_ptr<View> OpenScreen() {
  if (!FindScreen()) return nullptr;
  // The accelerated surface would take over the thread's OpenGL context.
  SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the first click on a key counts while the simulator has focus
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  if (SDL_Init(SDL_INIT_VIDEO) != 0) return nullptr;
  SDL_StopTextInput();  // an input method would keep keys to itself
  return std::make_unique<ScreenView>();
}

}  // namespace platform
