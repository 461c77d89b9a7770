// The second window, which repeats the screen in large plain text, and its timer.
#pragma once

#include "mcdu/guidance/cycle/flight_watch.h"
#include "mcdu/labels/screen_fields.h"
#include "platform/loop.h"
#include "platform/window.h"

// Made hidden, after the main window and with the text where settings.FullText has it. There is one at a time:
// labels.SecondFields and SecondWindow mean it while it lives. ShowSecondWindow shows it, a double click hides it.
class frmMax {
 public:
  frmMax();
  ~frmMax();

  // Lays the labels out from the anchor, the left text of line 1, and draws the page on display again. Does nothing
  // while the window is hidden or minimised.
  void Form_Resize();
  // Moves and widens the anchor, in twips; the other labels follow at the next layout. Its top is tl[1].HomeTop, since
  // small text stands lower.
  void MoveText(double right, double down, double wider);
  void CopyScratchpad();  // from the main window, while this one is shown

  platform::Window window;

 private:
  void ToggleFrame();
  void KeyDown(int code, int modifiers);
  bool Adjust(int code, int modifiers);  // false: not a key that moves or stretches
  void WakePointer();

  platform::Element& ground;  // takes the mouse
  ScreenFields fields;
  bool LayoutMoved = false;                          // by a key: the next layout leaves the font sizes alone
  double LastLayoutWidth = 0, LastLayoutHeight = 0;  // twips; 0 before the first
};

frmMax* SecondWindow();  // nullptr until start-up has made it

// It runs whether or not the window is shown, since much of the unit hangs on it: the MENU selection, the go-around,
// the ILS tuning, the update check.
class SecondWindowTimer {
 public:
  SecondWindowTimer();

 private:
  void Timer1_Timer();
  void CheckForUpdate();
  void KeepWindow();

  platform::Timer timer{[this] { Timer1_Timer(); }};
  float lastUpdateCheck = 0;  // s
  int FocusCount = 0;
  float LastFocusTime = 0;  // s
  FlightWatch watch;
};
