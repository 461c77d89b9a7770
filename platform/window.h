// Windows and their elements: plain objects that keep their values and raise their events with or without a display.
// Lengths are twips and keep their fractions, font sizes are points, colours 0x00BBGGRR.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/image.h"

namespace platform {

constexpr double TwipsPerPixel = 15;  // always 96 dots per inch

enum class State { normal, minimised, maximised };
enum class Pointer { arrow, wait, blank };
enum class Button { none, left, right, middle };

struct Mouse {
  Button button = Button::left;  // none: the mouse moves with no button held
  double x = 0, y = 0;           // inside the element, twips
};

class Window;

// A rectangle of a window that draws its background if it is opaque, then its picture, then its text.
class Element {
 public:
  double Left() const { return left; }
  double Top() const { return top; }
  double Width() const { return width; }
  double Height() const { return height; }
  bool Visible() const { return visible; }
  const std::string& Text() const { return text; }
  uint32_t Colour() const { return colour; }
  uint32_t BackColour() const { return backColour; }
  bool Opaque() const { return opaque; }
  const std::string& Face() const { return face; }
  double Size() const { return size; }  // as really used: cut down to 1/64 point
  bool Bold() const { return bold; }
  double Pitch() const { return pitch; }
  Align Alignment() const { return alignment; }
  const Picture& Content() const { return content; }

  void Left(double twips);
  void Top(double twips);
  void Width(double twips);
  void Height(double twips);
  void Visible(bool on);
  void Text(const std::string& text);  // runs onChange when the text differs; line ends begin a new line
  void Colour(uint32_t colour);
  void BackColour(uint32_t colour);
  void Opaque(bool on);
  void Face(const std::string& face);
  void Size(double points);
  void Bold(bool on);
  // The room of each character, less if the text would not fit otherwise; 0: as the font has it, and cut at the edge.
  void Pitch(double twips);
  void Alignment(Align alignment);
  void Content(const Picture& picture);  // stretched to the element; an empty one draws nothing

  // An element without any mouse handler lets the mouse through to the one below.
  std::function<void()> onChange;
  std::function<void(const Mouse&)> onDown, onUp, onMove, onClick, onDoubleClick;

 private:
  friend class Window;
  explicit Element(Window& window) : window(window) {}
  template <class Value>
  void Set(Value& field, const Value& value);
  void Changed() const;
  Rect Pixels() const;
  void Draw(Image& to, const Rect& changed) const;
  void DrawContent(Image& to, const Rect& area) const;
  void DrawText(Image& to, const Rect& area) const;
  bool TakesMouse(double x, double y) const;

  Window& window;
  double left = 0, top = 0, width = 0, height = 0;
  bool visible = true, opaque = false, bold = false;
  uint32_t colour = 0, backColour = 0xFFFFFF;
  double size = 8, pitch = 0;
  Align alignment = Align::left;
  std::string text, face;
  Picture content;
  mutable Picture stretched;  // the content at its present size on the screen
};

// A window starts hidden. It must outlive every handler that runs for it.
class Window {
 public:
  Window();
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  Element& Add();  // above all earlier ones; lives as long as the window
  const std::vector<Element*>& Elements() const { return order; }

  // Width and Height count the frame, InnerWidth and InnerHeight don't. A frame measures 4 pixels at the left, right
  // and bottom and 26 at the top, whatever is drawn around the window.
  double Left() const { return place.left; }
  double Top() const { return place.top; }
  double Width() const { return place.innerWidth + FrameWidth(); }
  double Height() const { return place.innerHeight + FrameHeight(); }
  double InnerWidth() const { return place.innerWidth; }
  double InnerHeight() const { return place.innerHeight; }
  State WindowState() const { return state; }
  bool Visible() const { return visible; }
  bool Frame() const { return frame; }
  bool Topmost() const { return topmost; }
  const std::string& Title() const { return title; }
  Pointer Shape() const { return shape; }

  // All take effect at once, onResize of a changed size included, hidden window or not. Place and size of a maximised
  // window stay as they are.
  void Left(double twips);
  void Top(double twips);
  void Width(double twips);
  void Height(double twips);
  void InnerWidth(double twips);
  void InnerHeight(double twips);
  void WindowState(State state);
  void Visible(bool on);
  void Frame(bool on);  // keeps the inner size
  void Topmost(bool on);
  void Title(const std::string& title);
  void Shape(Pointer shape);

  // Puts the window into one of another program, from whose corner Left and Top then count; 0 takes it out. On a
  // display, Host is the one before again when there is no such window, and 0 once it has gone.
  void Host(uint32_t number) { host = number; }
  uint32_t Host() const { return host; }

  void ToFront();
  void Focus();
  Image Draw();  // the inner part as it looks now, hidden or not

  // onActivate: this window becomes the active one of the program's windows, not when the focus merely comes back from
  // another program. onFocus: each time the keyboard comes to this window. Key codes: letters and digits by ASCII,
  // F1 0x70; modifiers: 1 Shift, 2 Ctrl, 4 Alt.
  std::function<void()> onResize, onActivate, onFocus, onClose;
  std::function<void(int code, int modifiers)> onKeyDown, onKeyUp;

  // What the user does, as the display reports it; tests call the same. Places are twips of the inner part.
  void MouseDown(Button button, double x, double y);
  void MouseMove(double x, double y);
  void MouseUp(Button button, double x, double y, int clicks = 1);  // clicks: 2 for the second of a double click
  void KeyDown(int code, int modifiers);
  void KeyUp(int code, int modifiers);
  void Activated();  // has the keyboard now
  void Close();      // without onClose the window hides
  void Arranged(double left, double top, double innerWidth, double innerHeight, State state);

 private:
  friend class Element;
  friend class View;
  struct Place {
    double left, top, innerWidth, innerHeight;
  };
  double FrameWidth() const;
  double FrameHeight() const;
  void Take(const Place& place);  // runs onResize when the size differs
  void Paint(Image& to, const Rect& changed) const;
  Element* At(double x, double y) const;
  Mouse Inside(const Element& element, Button button, double x, double y) const;
  bool Blocked() const;  // a message box waits for its answer

  std::vector<std::unique_ptr<Element>> elements;
  std::vector<Element*> order;
  Place place{0, 0, 4800, 3600};
  std::optional<Place> normalPlace;  // to return to from the maximised state
  State state = State::normal;
  bool visible = false, frame = true, topmost = false;
  std::string title;
  Pointer shape = Pointer::arrow;
  uint32_t host = 0;

  Button held = Button::none;
  Element* owner = nullptr;        // has the mouse while a button is held
  Element* lastClicked = nullptr;  // a double click counts on one element only

  // For the view, until it takes notice.
  Rect changed;  // pixels
  bool wantsFront = false, wantsFocus = false;
};

// Raises a window of another program and gives it the keyboard. Nothing happens for a number that names none.
void BringToForeground(uint32_t number);

// A box with OK, Enter or Escape closes it. Meanwhile timers and links go on and other windows get no input. Without a
// display, and whenever a recorder is set, caption and text go to the recorder instead and the call returns.
void MessageBox(const std::string& caption, const std::string& text);
void RecordMessages(std::function<void(const std::string& caption, const std::string& text)> recorder);

// Shows the windows on the screen. False: not wanted or no display; windows are then painted for Draw only, and a
// maximised one measures 1280 x 1024 pixels.
bool OpenDisplay(bool real);

// The display has gone while the program runs, as when its user logs out. After the handler, which may save but let no
// event run, the process ends.
void OnDisplayLost(std::function<void()> handler);

}  // namespace platform
