// The unit's main window: the panel with its screen, keys and lamps.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "mcdu/common/unit.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/panel/face/panel_plan.h"
#include "platform/loop.h"
#include "platform/window.h"

// Makes the window with all its elements, hidden and in its usual size; it needs no display. There is one at a time:
// labels.MainFields, links.dcOpenGL and the procedures below mean it while it lives.
class frmCDU {
 public:
  frmCDU();
  ~frmCDU();

  // Clicks on a key of the panel as the mouse does: "L1" to "R6", "A" to "Z", "0" to "9", "CLR", and what else is
  // written on the keys, on one line: "F-PLN", "MCDU MENU"; "UP" and "DOWN" are the slew keys. false: the panel has no
  // such key, or something covers it.
  bool Press(const std::string& key);
  bool Lit(Lamp lamp) const;  // the panel shows the lamp

  void Layout();      // to the window's present size, with the case, the keys and the font as they are set
  void Refresh();     // lamps, LNAV, run time and scratchpad as the unit has them now
  void ShowStatus();  // how the flight stands, over the screen until a double click

  platform::Window window;

 private:
  struct Drag {
    bool on = false;
    double x = 0, y = 0;            // where the surface was seized, twips
    double seenX = -1, seenY = -1;  // where the mouse was last seen
  };

  platform::Element& Add(platform::Align alignment = platform::Align::left);
  std::vector<platform::Element*> AddKeys();
  std::map<Lamp, platform::Element*> AddLamps();
  void LetDim(platform::Element& key, bool up);
  void StepBrightness();
  void LetDrag(platform::Element& surface);
  void NoteMouse();
  void PlaceKeys();
  void PlaceLamps();
  void PlaceAnnunciators();
  void PlaceScreen();
  void LScratch_Change();

  PanelPlan layout;
  platform::Element& Picture1;  // the drawn panel
  ScreenFields fields{window, ScreenFields::Lines::main};
  platform::Element& scratchpad;  // LScratch as the pilot sees it, without the code that makes it amber
  platform::Element &Label2, &cmdLNAV, &CalcTimer;  // Label2 takes the clicks beside LNAV, for the status
  platform::Element& secondWindowKey;
  std::vector<platform::Element*> keys;  // in the order of the plan
  std::map<Lamp, platform::Element*> lamps;
  platform::Element &dcOpenGL, &dcopenglb;  // above the keys, which a full OpenGL screen covers
  platform::Element& TraceText;

  const platform::Element* pressed = nullptr;  // key that the mouse went down on last
  Drag drag;
  bool brighter = false;  // which brightness key is held
  platform::Timer brightnessTimer{[this] { StepBrightness(); }};
};

// What keyboard, pages, cycles and start-up do with the main window. Without one they do nothing.
void Form_Resize();          // lays both windows out again, after a change of the case, the keys or the font
void RefreshPanel();         // lamps and labels after a change of the state that they show
void TestFont();             // makes the display font known and lays the panel out with it
void SetTopMost(bool on);    // above all other windows
void ReturnFocus();          // to the simulator's window, with the setting FsFocus
void ToggleTitleBar();       // the panel keeps its size
void FitPanelProportions();  // as wide as its height wants, at the top left corner of the screen
void ResetPanelWindow();     // usual size, full brightness, bold screen text; shows the window
