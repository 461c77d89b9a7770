/*
 * Keeps windows and their elements as plain state in twips, draws them into images and hands the
 * user's input to handlers. One Desk, shared by all windows, holds the current view, the active
 * window and the message that waits. Changes do not reach the screen from here: they gather in the
 * window as a changed area and as wishes for front and focus, until a view fetches them with
 * TakeNews. Input takes the other way, through methods such as MouseDown and Activated. Each
 * handler is copied before it is called, so it may replace itself while it runs. There are no
 * locks, so everything belongs on one thread.
 */
#include "platform/window.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>
#include <utility>

#include "platform/font.h"
#include "platform/text.h"
#include "platform/view.h"

namespace platform {
namespace {

// Areas that do not meet give a size of 0 rather than a negative one: 0 to 10 and 20 to 30 have
// left 20 and right 10, so the width is 0.
Rect Common(const Rect& a, const Rect& b) {
  const double left = std::max(a.left, b.left), top = std::max(a.top, b.top);
  const double right = std::min(a.left + a.width, b.left + b.width);
  const double bottom = std::min(a.top + a.height, b.top + b.height);
  return {left, top, std::max(right - left, 0.0), std::max(bottom - top, 0.0)};
}

// An empty area counts for nothing. Otherwise the cleared `changed` of a window, at 0, 0, would
// stretch each new area to the corner.
Rect Around(const Rect& a, const Rect& b) {
  if (a.width <= 0 || a.height <= 0) return b;
  if (b.width <= 0 || b.height <= 0) return a;
  const double left = std::min(a.left, b.left), top = std::min(a.top, b.top);
  const double right = std::max(a.left + a.width, b.left + b.width);
  const double bottom = std::max(a.top + a.height, b.top + b.height);
  return {left, top, right - left, bottom - top};
}

// CR LF, LF and CR all end a line.
std::vector<std::string_view> Lines(std::string_view text) {
  // The lines point into the text, which has to outlive them. An empty text gives one empty line,
  // and "a\r\n" gives "a" and an empty one.
  std::vector<std::string_view> lines;
  while (true) {
    const size_t end = text.find_first_of("\r\n");
    lines.push_back(text.substr(0, end));
    if (end == text.npos) return lines;
    text.remove_prefix(end + (text.substr(end, 2) == "\r\n" ? 2 : 1));
  }
}

// Windows without a display: the one shown or called last has the keyboard, as on a screen.
class HiddenView : public View {
 public:
  // Returns after the first window it activates, because the handlers may create or destroy
  // windows and so change the list under the loop. The news of a hidden window is taken and
  // dropped.
  bool Handle() override {
    for (Window* window : AllWindows()) {
      const News news = TakeNews(*window);
      if (!window->Visible() || !(news.front || news.focus)) continue;
      window->Activated();
      return true;
    }
    return false;
  }
  void Paint() override {}
  bool Wait(double seconds) override {
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
    return false;
  }
  Rect Screen() const override { return {0, 0, 1280, 1024}; }
  void Forget(Window&) override {}
};

// Never destroyed, since windows of static storage may outlive everything else.
struct Desk {
  // In the order of creation. Windows enter and remove themselves; the desk does not own them.
  std::vector<Window*> windows;
  std::unique_ptr<View> view;
  bool real = false;
  Window* active = nullptr;
  Window* box = nullptr;  // the message box that waits for its answer
  std::function<void(const std::string&, const std::string&)> recorder;

  // Null gives the hidden view, so `view` is set after each call. The event source gets a bare
  // pointer and must be told of each exchange.
  void Open(std::unique_ptr<View> screen) {
    real = screen != nullptr;
    view = real ? std::move(screen) : std::make_unique<HiddenView>();
    SetEventSource(view.get());
  }
};

// The first use opens the hidden view, so windows can be made before OpenDisplay is called.
Desk& TheDesk() {
  static Desk& desk = *new Desk;
  if (!desk.view) desk.Open(nullptr);
  return desk;
}

// A message with its OK button.
struct Box {
  Window window;
  bool closed = false;
  // Must stand after `window`, since members are initialised in the order of their declaration.
  // Messages inside messages form a chain in this way, which the destructor undoes one by one.
  Window* outer = std::exchange(TheDesk().box, &window);  // an earlier message that still waits

  ~Box() { TheDesk().box = outer; }

  Box(const std::string& caption, const std::string& message) {
    constexpr double kMargin = 300, kButtonWidth = 1200, kButtonHeight = 405, kPoints = 10;  // the others twips
    // In capitals: the substitute face has symbols in the place of some small letters.
    const std::string text = Upper(message);
    // At least three buttons wide: a short text gives 3600 twips, or 4200 with both margins.
    double width = 3 * kButtonWidth, height = 0;
    for (std::string_view line : Lines(text)) {
      width = std::max(width, TextWidth(line, "", kPoints, false));
      height += Font("", kPoints, false).LineHeight() * TwipsPerPixel;
    }
    window.Title(caption);
    window.Topmost(true);
    // The size comes before the place, because centring needs the outer width and height.
    window.InnerWidth(width + 2 * kMargin);
    window.InnerHeight(height + kButtonHeight + 3 * kMargin);
    const Rect screen = TheDesk().view->Screen();
    // The screen is in pixels and the window in twips.
    window.Left((screen.left + screen.width / 2) * TwipsPerPixel - window.Width() / 2);
    window.Top((screen.top + screen.height / 2) * TwipsPerPixel - window.Height() / 2);

    // Elements are drawn in the order they are added, so the ground has to be the first.
    Element& ground = Put(0, 0, window.InnerWidth(), window.InnerHeight());
    ground.Opaque(true);
    ground.BackColour(0xF0F0F0);
    Element& label = Put(kMargin, kMargin, width, height);
    label.Size(kPoints);
    label.Text(text);
    // One margin lies above the text, one between text and button and one below, which makes the
    // three in the window's height.
    Element& button = Put(kMargin + (width - kButtonWidth) / 2, 2 * kMargin + height, kButtonWidth, kButtonHeight);
    button.Content(ButtonPicture(kButtonWidth / TwipsPerPixel, kButtonHeight / TwipsPerPixel, kPoints));
    // The handlers just set a flag. The box is destroyed after the loop in MessageBox has ended,
    // not in the middle of its own handler.
    button.onClick = [this](const Mouse&) { closed = true; };
    window.onClose = [this] { closed = true; };
    window.onKeyDown = [this](int code, int) {
      constexpr int kEnter = 0x0D, kEscape = 0x1B;
      if (code == kEnter || code == kEscape) closed = true;
    };
  }

  Element& Put(double left, double top, double width, double height) {
    Element& element = window.Add();
    element.Left(left);
    element.Top(top);
    element.Width(width);
    element.Height(height);
    return element;
  }

  // Takes pixels, unlike Put.
  static Picture ButtonPicture(double width, double height, double points) {
    auto picture = std::make_shared<Image>(static_cast<int>(width), static_cast<int>(height));
    const Rect all{0, 0, width, height};
    picture->Fill(all, Paint({0, 0}, 0xFFFFFF, {0, height}, 0xD8D8D8), 4);
    picture->Outline(all, 1, 0x909090, 4);
    picture->Write("OK", "", points, all, 0x000000);
    return picture;
  }
};

}  // namespace

// ---- Elements

template <class Value>
void Element::Set(Value& field, const Value& value) {
  // Marks the area before and after the change, as the old place needs painting too: an element 10
  // pixels wide that goes from 0 to 50 marks 0 to 60. An equal value costs no painting.
  if (field == value) return;
  Changed();
  field = value;
  Changed();
}

// A hidden element marks nothing, whatever is set on it.
void Element::Changed() const {
  if (visible) window.changed = Around(window.changed, Pixels());
}

void Element::Left(double twips) {
  Set(left, twips);
}
void Element::Top(double twips) {
  Set(top, twips);
}
void Element::Width(double twips) {
  Set(width, twips);
}
void Element::Height(double twips) {
  Set(height, twips);
}
void Element::Colour(uint32_t colour) {
  Set(this->colour, colour);
}
void Element::BackColour(uint32_t colour) {
  Set(backColour, colour);
}
void Element::Opaque(bool on) {
  Set(opaque, on);
}
void Element::Face(const std::string& face) {
  Set(this->face, face);
}
void Element::Size(double points) {
  // Rounded before the comparison, so sizes that come to the same font size cause no painting.
  Set(size, FontSize(points) / 64.0);
}
void Element::Bold(bool on) {
  Set(bold, on);
}
void Element::Pitch(double twips) {
  Set(pitch, twips);
}
void Element::Alignment(Align alignment) {
  Set(this->alignment, alignment);
}

// One of the two calls takes effect: the first when the element is being hidden, the second when
// it is being shown.
void Element::Visible(bool on) {
  if (on == visible) return;
  Changed();
  visible = on;
  Changed();
}

void Element::Text(const std::string& text) {
  // Tested here as well as in Set, because onChange must not run when nothing changed. This also
  // ends the recursion when a handler sets the same text again.
  if (text == this->text) return;
  Set(this->text, text);
  if (auto handler = onChange) handler();
}

void Element::Content(const Picture& picture) {
  if (picture == content) return;
  // DrawContent checks the stretched copy by its size alone and would go on showing the old
  // picture.
  stretched.reset();
  Set(content, picture);
}

Rect Element::Pixels() const {
  const double x = std::round(left / TwipsPerPixel), y = std::round(top / TwipsPerPixel);
  return {x, y, std::round((left + width) / TwipsPerPixel) - x, std::round((top + height) / TwipsPerPixel) - y};
}

void Element::Draw(Image& to, const Rect& changed) const {
  const Rect area = Pixels();
  const Rect seen = Common(area, changed);
  if (!visible || seen.width <= 0 || seen.height <= 0) return;
  // The parts below are laid out by the whole area; the clip keeps them to what changed.
  to.Clip(seen);
  if (opaque) to.Fill(area, backColour & 0xFFFFFF);
  if (content) DrawContent(to, area);
  if (!text.empty()) DrawText(to, area);
}

void Element::DrawContent(Image& to, const Rect& area) const {
  const int columns = static_cast<int>(area.width), rows = static_cast<int>(area.height);
  const auto fits = [&](const Picture& picture) {
    return picture && picture->Width() == columns && picture->Height() == rows;
  };
  if (fits(content)) return to.Draw(*content, {area.left, area.top});
  // The stretched copy is kept for later paintings and made anew when the element's size in pixels
  // changes.
  if (!fits(stretched)) {
    auto picture = std::make_shared<Image>(columns, rows);
    picture->Draw(*content, {0, 0, static_cast<double>(content->Width()), static_cast<double>(content->Height())},
                  {0, 0, area.width, area.height});
    stretched = picture;
  }
  to.Draw(*stretched, {area.left, area.top});
}

void Element::DrawText(Image& to, const Rect& area) const {
  const Font font(face, size, bold);
  Point at{area.left, area.top};
  if (alignment == Align::right) at.x += area.width;
  if (alignment == Align::centre) at.x += area.width / 2;
  for (std::string_view line : Lines(text)) {
    // Blanks at the open end of a text need no room.
    const size_t length = alignment == Align::left ? line.find_last_not_of(' ') + 1 : line.size();
    // The pitch, or less when the line would not fit: 20 characters in 1000 twips get 50 each,
    // even with a pitch of 60. A line of blanks has length 0, and the 1 prevents a division by
    // zero.
    const double room = std::min(pitch, width / static_cast<double>(std::max<size_t>(length, 1)));
    to.Write(line, face, size, at, colour & 0xFFFFFF, bold, alignment, room / TwipsPerPixel);
    at.y += font.LineHeight();
  }
}

// An element without mouse handlers lets the mouse through to what lies below. The right and
// bottom edges are excluded, so a point between two neighbours belongs to one of them.
bool Element::TakesMouse(double x, double y) const {
  const bool handles = onDown || onUp || onMove || onClick || onDoubleClick;
  return visible && handles && x >= left && y >= top && x < left + width && y < top + height;
}

// ---- Windows

Window::Window() {
  TheDesk().windows.push_back(this);
}

Window::~Window() {
  Desk& desk = TheDesk();
  // The view lets go of the window while it is still whole and on the list.
  desk.view->Forget(*this);
  std::erase(desk.windows, this);
  if (desk.active == this) desk.active = nullptr;
}

Element& Window::Add() {
  // Each element is allocated by itself, so references stay valid as more are added. The newest
  // lies on top.
  elements.emplace_back(new Element(*this));
  order.push_back(elements.back().get());
  return *order.back();
}

double Window::FrameWidth() const {
  return frame ? 2 * kFrameSide * TwipsPerPixel : 0;
}

double Window::FrameHeight() const {
  return frame ? (kFrameTop + kFrameSide) * TwipsPerPixel : 0;
}

void Window::Left(double twips) {
  // A maximised window ignores a new place or size. Moving does not go through Take, as it never
  // calls onResize.
  if (state != State::maximised) place.left = twips;
}

void Window::Top(double twips) {
  if (state != State::maximised) place.top = twips;
}

void Window::Width(double twips) {
  // The outer size is not stored but derived from the inner one and the frame.
  InnerWidth(twips - FrameWidth());
}

void Window::Height(double twips) {
  InnerHeight(twips - FrameHeight());
}

void Window::InnerWidth(double twips) {
  if (state != State::maximised) Take({place.left, place.top, std::max(twips, 0.0), place.innerHeight});
}

void Window::InnerHeight(double twips) {
  if (state != State::maximised) Take({place.left, place.top, place.innerWidth, std::max(twips, 0.0)});
}

// The new place is stored before onResize runs, so the handler reads the new size.
void Window::Take(const Place& place) {
  const bool resized = place.innerWidth != this->place.innerWidth || place.innerHeight != this->place.innerHeight;
  this->place = place;
  if (!resized) return;
  if (auto handler = onResize) handler();
}

void Window::WindowState(State state) {
  if (state == this->state) return;
  this->state = state;
  if (state == State::maximised) {
    // Kept if there is one already: on the way from maximised through minimised to maximised,
    // `place` still holds the full screen.
    if (!normalPlace) normalPlace = place;
    const Rect screen = TheDesk().view->Screen();
    Take({screen.left * TwipsPerPixel, screen.top * TwipsPerPixel, screen.width * TwipsPerPixel - FrameWidth(),
          screen.height * TwipsPerPixel - FrameHeight()});
  } else if (state == State::normal && normalPlace) {
    // Copied first, since the reset destroys the value.
    const Place before = *normalPlace;
    normalPlace.reset();
    Take(before);
  }
}

// Hiding drops open wishes and a held button, whose release may never arrive. With `active`
// cleared, the next activation calls onActivate again.
void Window::Visible(bool on) {
  if (on == visible) return;
  visible = on;
  wantsFront = on;
  wantsFocus = false;
  held = Button::none;
  if (!on && TheDesk().active == this) TheDesk().active = nullptr;
}

void Window::Frame(bool on) {
  // The place holds the inner size, so that stays and onResize does not run; the outer width and
  // height change.
  frame = on;
}
void Window::Topmost(bool on) {
  topmost = on;
}
void Window::Title(const std::string& title) {
  this->title = title;
}
void Window::Shape(Pointer shape) {
  this->shape = shape;
}
void Window::ToFront() {
  wantsFront = true;
}
void Window::Focus() {
  wantsFocus = true;
}

Image Window::Draw() {
  const Rect all{0, 0, std::round(place.innerWidth / TwipsPerPixel), std::round(place.innerHeight / TwipsPerPixel)};
  Image image(static_cast<int>(all.width), static_cast<int>(all.height));
  Paint(image, all);
  return image;
}

void Window::Paint(Image& to, const Rect& changed) const {
  to.Clip(changed);
  to.Fill(changed, 0x000000);
  // From back to front. Each element sets its own clip, so the last one has to be lifted at the
  // end.
  for (const Element* element : order) element->Draw(to, changed);
  to.Unclip();
}

// ---- What the user does

bool Window::Blocked() const {
  // With several messages open, just the latest takes input.
  const Window* box = TheDesk().box;
  return box && box != this;
}

Element* Window::At(double x, double y) const {
  // Backwards through the drawing order, so the topmost element wins.
  for (auto element = order.rbegin(); element != order.rend(); ++element) {
    if ((*element)->TakesMouse(x, y)) return *element;
  }
  return nullptr;
}

Mouse Window::Inside(const Element& element, Button button, double x, double y) const {
  return {button, x - element.left, y - element.top};
}

void Window::MouseDown(Button button, double x, double y) {
  if (Blocked()) return;
  // A second button goes to the owner of the first while that is held. The same button again means
  // its release was missed, so the owner is looked up anew.
  if (held == Button::none || held == button) {
    owner = At(x, y);
    held = button;
  }
  if (!owner) return;
  if (auto handler = owner->onDown) handler(Inside(*owner, button, x, y));
}

void Window::MouseMove(double x, double y) {
  if (Blocked()) return;
  // While a button is held its owner gets the moves, even outside its area, where the place may be
  // negative or beyond its size.
  const Element* element = held == Button::none ? At(x, y) : owner;
  if (!element) return;
  if (auto handler = element->onMove) handler(Inside(*element, held, x, y));
}

void Window::MouseUp(Button button, double x, double y, int clicks) {
  Element* element = held == Button::none ? nullptr : owner;
  // Before the test for a message: a release that comes while one is open must still end the hold.
  if (button == held) held = Button::none;
  if (!element || Blocked()) return;
  const Mouse mouse = Inside(*element, button, x, y);
  const bool clicked = At(x, y) == element;
  // Both clicks have to hit the same element. The second then calls onUp, onClick and
  // onDoubleClick in this order.
  const bool twice = clicked && clicks == 2 && lastClicked == element;
  lastClicked = clicked ? element : nullptr;
  if (auto handler = element->onUp) handler(mouse);
  if (!clicked) return;
  if (auto handler = element->onClick) handler(mouse);
  if (!twice) return;
  if (auto handler = element->onDoubleClick) handler(mouse);
}

void Window::KeyDown(int code, int modifiers) {
  if (Blocked()) return;
  if (auto handler = onKeyDown) handler(code, modifiers);
}

void Window::KeyUp(int code, int modifiers) {
  if (Blocked()) return;
  if (auto handler = onKeyUp) handler(code, modifiers);
}

void Window::Activated() {
  if (this == TheDesk().box) return;  // a message leaves the window behind it the active one
  Window*& active = TheDesk().active;
  const bool other = active != this;
  active = this;
  // onActivate runs when the active window changes, onFocus on each call.
  if (auto handler = onActivate; other && handler) handler();
  if (auto handler = onFocus) handler();
}

void Window::Close() {
  if (Blocked()) return;
  // With a handler the window stays until the handler hides it.
  if (auto handler = onClose) return handler();
  Visible(false);
}

void Window::Arranged(double left, double top, double innerWidth, double innerHeight, State state) {
  // Same rule as in WindowState, for changes made outside the program. A reported normal state
  // makes the reported place the normal one.
  if (state == State::maximised && !normalPlace) normalPlace = place;
  if (state == State::normal) normalPlace.reset();
  this->state = state;
  Take({left, top, innerWidth, innerHeight});
}

// ---- The display

const std::vector<Window*>& AllWindows() {
  return TheDesk().windows;
}

// Hands out each piece of news once; what changes afterwards waits for the next call.
View::News View::TakeNews(Window& window) {
  const News news{window.changed, window.wantsFront, window.wantsFocus};
  window.changed = {};
  window.wantsFront = window.wantsFocus = false;
  return news;
}

bool OpenDisplay(bool real) {
  Desk& desk = TheDesk();
  desk.Open(nullptr);  // closes the present one first
  // When OpenScreen returns null a hidden view takes over and the result is false.
  if (real) desk.Open(OpenScreen());
  return desk.real;
}

void BringToForeground(uint32_t number) {
  if (number != 0) TheDesk().view->BringToForeground(number);
}

void RecordMessages(std::function<void(const std::string&, const std::string&)> recorder) {
  TheDesk().recorder = std::move(recorder);
}

void MessageBox(const std::string& caption, const std::string& text) {
  Desk& desk = TheDesk();
  // With a recorder the call returns at once and shows no box.
  if (auto recorder = desk.recorder) return recorder(caption, text);
  // Without a display nobody could answer, and the loop below would not end.
  if (!desk.real) return;

  Box box(caption, text);
  box.window.Visible(true);
  Run([&] { return box.closed; });
  // The message never became the active window, so this is the one behind it, which gets the
  // keyboard back.
  if (desk.active) desk.active->Focus();
}

}  // namespace platform
