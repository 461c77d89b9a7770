// The text labels that make up the unit's screen. Each window that shows the screen owns one ScreenFields; Display
// writes them, the panel's layout places them, line-select keys and tests read them back.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "platform/window.h"

// One label. A window that has no such label leaves the field empty: test it before use.
class ScreenField {
 public:
  ScreenField() = default;
  explicit ScreenField(platform::Element& label) : label(&label) {}
  explicit operator bool() const { return label; }
  platform::Element* operator->() const { return label; }

  bool WrittenMark = false;  // the page being drawn wrote it
  bool FlushRight = false;   // an inner text that ends where the right text of its line begins
  double HomeTop = 0;        // twips; the layout's place, to which a page puts the label back

 private:
  platform::Element* label = nullptr;
};

using FieldGroup = std::array<ScreenField, 7>;  // lines 1-6; 0 is the title row

struct ScreenFields {
  enum class Lines { main, second };  // the two windows have different labels on line 0

  // Makes the labels, above what the window holds already. The layout gives them place, size and face.
  ScreenFields(platform::Window& window, Lines lines);

  platform::Window& Window;
  FieldGroup tl, tc, tr, ti;  // large line: left, centre, right, inner column
  FieldGroup sl, sc, sr, si;  // small line above it: the same
  FieldGroup mr;              // a further centred text on the large line
  FieldGroup sep;             // dashed rules
  FieldGroup blocktext;       // inverse blocks
  ScreenField title, page, UpDownText;
  ScreenField LScratch;  // scratchpad line
};

using ScreenGroup = FieldGroup ScreenFields::*;
constexpr std::array<ScreenGroup, 9> kTextGroups{&ScreenFields::tl, &ScreenFields::tc, &ScreenFields::tr,
                                                 &ScreenFields::ti, &ScreenFields::sl, &ScreenFields::sc,
                                                 &ScreenFields::sr, &ScreenFields::si, &ScreenFields::mr};
constexpr std::array<ScreenGroup, 2> kRuleGroups{&ScreenFields::sep, &ScreenFields::blocktext};

// The baseline of a line of the screen, 1 (title) to 14 (scratchpad), as a part of the screen's height. OpenGL draws
// its lines there; the labels and the line keys keep to it.
constexpr double ScreenBaseline(double line) {
  return (21 + 38 * line) / 600;
}
constexpr double kScratchpadLine = 14.4;  // it stands a little apart

constexpr double kSmallText = 0.7;  // of the large size
constexpr double kTwipsPerPoint = 20;

// From the top of a label to the baseline of its text, in twips of whole pixels as they are drawn.
double Ascent(double points);

// Small text on a large line is moved down by a part of the height of sl[1]. A layout calls this once the labels have
// their sizes, so that it comes to stand on the baseline.
constexpr double kSmallShift = 3.5;
void SetSmallShift(const ScreenFields& fields);

// The main window's scratchpad line as the pilot reads it: a message in amber and without its code.
struct ScratchpadLine {
  std::string text;
  int32_t colour;
};
ScratchpadLine ReadScratchpad(const ScreenFields& main);
void DrawScratchpad(platform::Element& label);

// The page of the side in use is sent to a remote copy of the program and not drawn on the labels.
bool PageGoesToRemoteCopy();

// What a label shows, trailing blanks removed: ShownText(&ScreenFields::tl, 3) at the left of large line 3. Keys read
// it for the side that they work for; of a page that went to a remote copy only tl and tr are known. A line or label
// that does not exist reads empty.
std::string ShownText(ScreenGroup group, int line);
