// The second window's layout. It is worked out in twips of a window of the usual size and drawn out to the present one,
// so that letters, lines and what the user has moved keep their proportions at every size.
#include <algorithm>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/labels/columns.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"

namespace {

using F = ScreenFields;

constexpr int kLastLine = 6;
constexpr double kLabelHeight = 1.25, kAboveLetters = 0.3;  // in ems

// Tops of the labels, and the em of the large letters.
struct Rows {
  double title, first, distance, smallAbove, arrows, scratchpad, letters;
  double End() const { return scratchpad + kLabelHeight * letters; }
};

// Everything grows with the distance of the lines. What the user has moved stops where letters would touch.
Rows PlaceRows() {
  constexpr double kUsualTop = 1112, kUsualDistance = 980, kLineHeight = 259.5401 * 2.7, kLetters = 540;
  const double distance = settings.FullText.FullOffset, unit = distance / kUsualDistance;
  const double letters = kLetters * unit * LetterFactor(), smallAbove = 0.65 * letters;
  const double least = smallAbove + (kLabelHeight - kSmallText * kAboveLetters) * letters;  // from the row above
  const double first = std::max<double>(settings.FullText.FullTop, least), last = first + (kLastLine - 1) * distance;
  return {.title = std::clamp(first - kUsualTop * unit + settings.TitleLineY, 0.0, first - least),
          .first = first,
          .distance = distance,
          .smallAbove = smallAbove,
          .arrows = last + 1.2 * kLineHeight * unit,
          .scratchpad =
              last + std::max(2 * kLineHeight * unit - settings.ScratchpadY, (kLabelHeight - kAboveLetters) * letters),
          .letters = letters};
}

class SecondLayout {
 public:
  SecondLayout(F& fields, double across, double down)
      : fields(fields),
        rows(PlaceRows()),
        down(down),
        left(settings.FullText.FullLeft * across),
        width(settings.FullText.FullWidth * across),
        large(std::min(rows.letters * down, 2 * width / kScreenColumns) / kTwipsPerPoint) {}

  void Run() {
    for (int line = 0; line <= kLastLine; ++line) {
      const double top = line == 0 ? rows.title : rows.first + (line - 1) * rows.distance;
      const double smallTop = line == 0 ? top : top - rows.smallAbove;
      for (ScreenGroup group : {&F::tl, &F::mr, &F::tc, &F::ti, &F::tr}) Put((fields.*group)[line], top, 1);
      for (ScreenGroup group : {&F::sl, &F::sc, &F::si, &F::sr}) Put((fields.*group)[line], smallTop, kSmallText);
      Put(fields.sep[line], smallTop, 1);
    }
    Put(fields.title, rows.title, 1);
    Put(fields.page, rows.title, 1);
    Put(fields.UpDownText, rows.arrows, 1);
    Put(fields.LScratch, rows.scratchpad, 1);
    PlaceScratchpad(*fields.LScratch.operator->(), width);
    SetSmallShift(fields);
  }

 private:
  // Over the whole line: the columns of the texts come with each page.
  void Put(ScreenField& field, double top, double size) const {
    if (!field) return;
    field->Face(labels.MainFields->LScratch->Face());
    field->Size(size * large);
    field->Bold(settings.FontBold);
    field->Left(left);
    field->Top(top * down);
    field->Width(width);
    field->Height(kLabelHeight * size * large * kTwipsPerPoint);
    field.HomeTop = field->Top();
  }

  F& fields;
  const Rows rows;
  const double down, left, width;
  const double large;  // points
};

// The page on display may be one that adds to those before it, so drawing it again does not bring everything.
void CopyTexts(F& fields, const F& main) {
  const auto copy = [](const ScreenField& to, const ScreenField& from) {
    if (!to || !from) return;
    to->Text(from->Text());
    to->Colour(from->Colour());
  };
  for (ScreenGroup group : kTextGroups)
    for (int line = 0; line <= kLastLine; ++line) copy((fields.*group)[line], (main.*group)[line]);
  for (ScreenField F::*single : {&F::title, &F::page, &F::UpDownText}) copy(fields.*single, main.*single);
  for (int line = 1; line <= kLastLine; ++line) {
    copy(fields.sep[line], main.sep[line]);
    fields.sep[line]->Visible(main.sep[line]->Visible());
  }
}

}  // namespace

double LetterFactor() {
  constexpr double kMost = 1.05;  // larger letters would touch the line above
  const double factor = Val(settings.FontFactor);
  return factor > 0 ? std::min(factor, kMost) : 1;
}

double frmMax::Across() const {
  return window.InnerWidth() / kUsualWidth;
}

// A page that the user has moved or stretched too far down is drawn in to the window's edge.
double frmMax::Down() const {
  return window.InnerHeight() / std::max(kUsualHeight, PlaceRows().End());
}

void frmMax::MoveText(double right, double down, double wider, double apart) {
  constexpr double kLeastDistance = 10, kLeastWidth = 500;
  FullTextRec& text = settings.FullText;
  const double widest = kUsualWidth - text.FullLeft;
  Assign(text.FullWidth, std::max(std::min(text.FullWidth + wider / Across(), widest), kLeastWidth));
  Assign(text.FullLeft, std::clamp(text.FullLeft + right / Across(), 0.0, kUsualWidth - text.FullWidth));
  Assign(text.FullTop, PlaceRows().first + down / Down());
  Assign(text.FullOffset, std::max(text.FullOffset + apart / Down(), kLeastDistance));
}

void frmMax::Form_Resize() {
  if (!window.Visible() || window.WindowState() == platform::State::minimised || !labels.MainFields) return;
  SecondLayout(fields, Across(), Down()).Run();
  CopyTexts(fields, *labels.MainFields);
  CopyScratchpad();
  ground.Width(window.InnerWidth());
  ground.Height(window.InnerHeight());
  // Small texts, rules and the texts in the middle get their size and place from the page.
  if (!screen.ShownPageText.empty() && !PageGoesToRemoteCopy()) Display(std::string(screen.ShownPageText));
}
