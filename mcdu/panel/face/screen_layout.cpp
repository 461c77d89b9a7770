#include "mcdu/panel/face/screen_layout.h"

#include <algorithm>
#include <cmath>

#include "mcdu/labels/screen_fields.h"
#include "mcdu/panel/face/panel_plan.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/settings.h"

namespace {

using platform::Rect;
using platform::TwipsPerPixel;

constexpr double kMargin = 0.0145;                          // of the glass's width, on both sides
constexpr double kEm = 0.0723;                              // of its height: 13 points in a window of 8800 twips
constexpr double kColumns = 24;                             // of half an em
constexpr double kCentreColumn = 0.3, kInnerColumn = 0.55;  // of the line's width
constexpr double kSmall = 0.7, kTitleSmall = 0.9;           // of the large size
constexpr double kTwipsPerPoint = 20;
constexpr double kTitle = 1;  // line of the screen; 2k and 2k + 1 are the small and the large line k

class ScreenLayout {
 public:
  ScreenLayout(ScreenFields& fields, const Rect& glass)
      : fields(fields),
        glass(glass),
        left(glass.left + kMargin * glass.width),
        width(glass.width * (1 - 2 * kMargin)),
        large(std::min(kEm * glass.height, 2 * width / kColumns) / kTwipsPerPoint) {}

  void Run() {
    for (int line = 0; line <= 6; ++line) {
      const double largeLine = line == 0 ? kTitle : 2 * line + 1, smallLine = line == 0 ? kTitle : 2 * line;
      const double smallSize = line == 0 ? kTitleSmall : kSmall;
      for (auto group : {&ScreenFields::tl, &ScreenFields::tr, &ScreenFields::blocktext})
        Put((fields.*group)[line], largeLine, 0, 1);
      for (auto group : {&ScreenFields::tc, &ScreenFields::mr}) Put((fields.*group)[line], largeLine, kCentreColumn, 1);
      Put(fields.ti[line], largeLine, kInnerColumn, 1);
      for (auto group : {&ScreenFields::sl, &ScreenFields::sr}) Put((fields.*group)[line], smallLine, 0, smallSize);
      Put(fields.sep[line], smallLine, 0, 1);  // its dashes are large ones
      Put(fields.sc[line], smallLine, kCentreColumn, smallSize);
      Put(fields.si[line], smallLine, kInnerColumn, smallSize);
    }
    Put(fields.title, kTitle, 0, 1);
    Put(fields.page, kTitle, 0, 1);
    Put(fields.UpDownText, kScratchpadLine, 0, 1);
    Put(fields.LScratch, kScratchpadLine, 0, 1);
    // The markup moves small text on a large line down by this part of the height, to the baseline.
    constexpr double partOfHeight = 3.5;
    fields.sl[1]->Height((Ascent(large) - Ascent(kSmall * large)) * TwipsPerPixel * partOfHeight);
  }

 private:
  // From the top of a label to the baseline of its text, in pixels as they are drawn.
  static double Ascent(double points) {
    constexpr double ascent = 0.965;  // of the display font, in ems
    return std::round(ascent * points * kTwipsPerPoint / TwipsPerPixel);
  }

  void Put(ScreenField& field, double line, double column, double size) const {
    if (!field) return;
    constexpr double lineHeight = 1.25;  // in ems
    field->Face(panel.FontName);
    field->Size(size * large);
    field->Bold(settings.FontBold);
    const double baseline = std::round((glass.top + ScreenBaseline(line) * glass.height) / TwipsPerPixel);
    field->Left(left + column * width);
    field->Top((baseline - Ascent(field->Size())) * TwipsPerPixel);
    field->Width((1 - column) * width);
    field->Height(lineHeight * size * large * kTwipsPerPoint);
    field.HomeLeft = field->Left();
    field.HomeTop = field->Top();
  }

  ScreenFields& fields;
  const Rect glass;
  const double left, width;  // of the lines, twips
  const double large;        // points
};

}  // namespace

void LayOutScreen(ScreenFields& fields, const Rect& glass) {
  ScreenLayout(fields, glass).Run();
}
