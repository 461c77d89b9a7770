// The second window, which repeats the screen in large plain text, and its timer.
#pragma once

#include "mcdu/guidance/cycle/flight_watch.h"
#include "mcdu/labels/screen_fields.h"
#include "platform/loop.h"
#include "platform/window.h"

// Made hidden, after the main window. There is one at a time: labels.SecondFields and SecondWindow mean it while it
// lives. ShowSecondWindow shows it, a double click hides it.
class frmMax {
 public:
  frmMax();
  ~frmMax();

  // Inside, twips: the size in which settings.FullText counts.
  static constexpr double kUsualWidth = 7460, kUsualHeight = 8400;

  // Lays the labels out for the present size and draws the page on display again. Does nothing while the window is
  // hidden or minimised.
  void Form_Resize();
  // Moves the text and stretches it, as far as the window has room: its width and the distance of its lines. Twips of
  // the present size; shows with the next layout.
  void MoveText(double right, double down, double wider, double apart);
  void CopyScratchpad();  // from the main window, while this one is shown

  platform::Window window;

 private:
  void ToggleFrame();
  void KeyDown(int code, int modifiers);
  bool Adjust(int code, int modifiers);  // false: not a key that moves or stretches
  void WakePointer();
  double Across() const;  // how far the layout is drawn out
  double Down() const;

  platform::Element& ground;  // takes the mouse
  ScreenFields fields;
};

frmMax* SecondWindow();  // nullptr until start-up has made it
double LetterFactor();   // the user's size for its letters, by settings.FontFactor, as far as the lines leave room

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
