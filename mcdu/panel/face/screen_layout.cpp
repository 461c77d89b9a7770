#include "mcdu/panel/face/screen_layout.h"

#include <algorithm>
#include <cmath>

#include "mcdu/labels/columns.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/panel/face/panel_plan.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/settings.h"

namespace {

using platform::Rect;
using platform::TwipsPerPixel;
using F = ScreenFields;

constexpr double kMargin = 0.0145;   // of the glass's width, on both sides
constexpr double kEm = 0.0723;       // of its height: 13 points in a window of 8800 twips
constexpr double kTitleSmall = 0.9;  // of the large size
constexpr double kTitle = 1;         // line of the screen; 2k and 2k + 1 are the small and the large line k

class ScreenLayout {
 public:
  ScreenLayout(ScreenFields& fields, const Rect& glass)
      : fields(fields),
        glass(glass),
        left(glass.left + kMargin * glass.width),
        width(glass.width * (1 - 2 * kMargin)),
        large(std::min(kEm * glass.height, 2 * width / kScreenColumns) / kTwipsPerPoint) {}

  void Run() {
    for (int line = 0; line <= 6; ++line) {
      const double largeLine = line == 0 ? kTitle : 2 * line + 1, smallLine = line == 0 ? kTitle : 2 * line;
      const double smallSize = line == 0 ? kTitleSmall : kSmallText;
      for (auto group : {&F::tl, &F::mr, &F::tc, &F::ti, &F::tr, &F::blocktext})
        Put((fields.*group)[line], largeLine, 1);
      for (auto group : {&F::sl, &F::sc, &F::si, &F::sr}) Put((fields.*group)[line], smallLine, smallSize);
      Put(fields.sep[line], smallLine, 1);  // its dashes are large ones
    }
    Put(fields.title, kTitle, 1);
    Put(fields.page, kTitle, 1);
    Put(fields.UpDownText, kScratchpadLine, 1);
    Put(fields.LScratch, kScratchpadLine, 1);
    SetSmallShift(fields);
  }

 private:
  // Over the whole line: the columns of the texts in the middle come with each page.
  void Put(ScreenField& field, double line, double size) const {
    if (!field) return;
    constexpr double kLineHeight = 1.25;  // in ems
    field->Face(panel.FontName);
    field->Size(size * large);
    field->Bold(settings.FontBold);
    const double baseline = std::round((glass.top + ScreenBaseline(line) * glass.height) / TwipsPerPixel);
    field->Left(left);
    field->Top(baseline * TwipsPerPixel - Ascent(field->Size()));
    field->Width(width);
    field->Height(kLineHeight * size * large * kTwipsPerPoint);
    field.HomeTop = field->Top();
  }

  ScreenFields& fields;
  const Rect glass;
  const double left, width;  // of the lines, twips
  const double large;        // points; a character is half an em wide
};

}  // namespace

void LayOutScreen(ScreenFields& fields, const Rect& glass) {
  ScreenLayout(fields, glass).Run();
}
