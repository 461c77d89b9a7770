// Where the parts of the panel stand, what is written on its keys and what they do. The picture of the panel and the
// areas that take the mouse both come from this plan.
#pragma once

#include <string>
#include <vector>

#include "platform/image.h"

enum class KeyStyle {
  line,       // beside the screen, without a legend
  function,   // with up to two lines
  character,  // of the scratchpad
};

struct PanelKey {
  std::string name;    // how frmCDU::Press finds it
  std::string legend;  // "\n" between its lines; "^", "$" and "}" are arrows in the display font
  KeyStyle style;
  platform::Rect face;
  void (*press)(int);  // nullptr: a brightness key, which acts while it is held
  int index;           // for press
};

// The plan for one size of the window. All places are whole pixels.
struct PanelPlan {
  // alternative: keys as some keypads have them, see AlternativeLayout.
  PanelPlan(double width, double height, bool alternative);

  double width, height;
  double unit;  // what a pixel of the usual window has become; for corners and line widths
  platform::Rect annunciators, screen;
  platform::Rect failLamp, fmgcLamp, menuLamp, execLamp;
  platform::Rect secondWindowKey;  // not drawn: the lower half of the FAIL lamp
  std::vector<PanelKey> keys;      // the same keys in the same order in every plan; one that is missing has no face

 private:
  // A place in the usual window. The size is rounded by itself, so that equal parts stay equal.
  platform::Rect Place(const platform::Rect& usual) const;
  void AddLineKeys();
  void AddFunctionKeys();
  void AddSlewKeys(bool alternative);
  void AddCharacterKeys(bool alternative);
  void AddKey(const char* name, const char* legend, const platform::Rect& cell, void (*press)(int));
};
