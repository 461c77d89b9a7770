// The second window's layout: every label from the anchor tl[1] and the distance of the lines. Lengths are twips.
#include <algorithm>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"

namespace {

using platform::Element;
using F = ScreenFields;

constexpr int kLastLine = 6;
constexpr double kLineHeight = 259.5401 * 2.7;
constexpr double kSmall = 0.7;  // of the large size
// Of the width of a line. Pages put a large inner text back to its home, which lies further left than the column.
constexpr double kCentreColumn = 0.3, kInnerHome = 0.45, kInnerColumn = 0.55;

double FontFactor() {
  const double factor = Val(settings.FontFactor);
  return factor > 0 ? factor : 1;
}

void Put(const ScreenField& field, double left, double top, double width, double height = kLineHeight) {
  if (!field) return;
  field->Left(left);
  field->Top(top);
  field->Width(width);
  field->Height(height);
}

void PlaceLine(F& fields, int line, double top, double smallTop) {
  const double left = fields.tl[1]->Left(), width = fields.tl[1]->Width();
  const double centre = left + kCentreColumn * width, inner = left + kInnerHome * width;
  for (ScreenGroup group : {&F::tl, &F::tr}) Put((fields.*group)[line], left, top, width);
  for (ScreenGroup group : {&F::sl, &F::sr, &F::sep}) Put((fields.*group)[line], left, smallTop, width);
  for (ScreenGroup group : {&F::tc, &F::mr}) Put((fields.*group)[line], centre, top, width - centre);
  Put(fields.sc[line], centre, smallTop, width - centre);
  Put(fields.ti[line], inner, top, width - inner);
  Put(fields.si[line], inner, smallTop, width - inner, kSmall * kLineHeight);

  constexpr size_t dashes = 70;
  fields.sep[line]->Text(std::string(dashes, '-'));
  fields.sep[line]->Visible(false);  // until a page asks for it
}

void PlaceGrid(F& fields) {
  const double left = fields.tl[1]->Left(), first = fields.tl[1].HomeTop, width = fields.tl[1]->Width();
  const double titleTop = std::max(first - 2 * kLineHeight + settings.TitleLineY, 0.0);
  const double smallAbove = FontFactor() * kLineHeight * 0.6;
  PlaceLine(fields, 0, titleTop, titleTop);
  for (int line = 1; line <= kLastLine; ++line) {
    const double top = first + (line - 1) * settings.FullText.FullOffset;
    PlaceLine(fields, line, top, top - smallAbove);
  }
  const double last = fields.tl[kLastLine]->Top();
  Put(fields.title, left, titleTop, width);
  Put(fields.page, left, titleTop, width);
  Put(fields.UpDownText, left, last + 1.2 * kLineHeight, width);
  Put(fields.LScratch, left, last + 2 * kLineHeight - settings.ScratchpadY, width);
  fields.tl[0]->Visible(false);
  fields.tr[0]->Visible(false);
}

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
}

void SizeFonts(F& fields) {
  constexpr double kPointsPerTwip = 16.0 / 3480 * 0.95;  // of the inner height
  const double large = fields.Window.InnerHeight() * kPointsPerTwip * 0.6 * FontFactor();
  for (Element* label : fields.Window.Elements()) label->Size(large);
  for (ScreenGroup group : {&F::sl, &F::sr, &F::sc, &F::si})
    for (const ScreenField& field : fields.*group)
      if (field) field->Size(fields.tl[1]->Size() * kSmall);
}

// The anchor keeps its top, so the next layout builds the grid from the same place.
void Stretch(F& fields, double across, double down) {
  const Element* const anchor = fields.tl[1].operator->();
  for (Element* label : fields.Window.Elements()) {
    if (label != anchor) label->Top(label->Top() * down);
    label->Width(label->Width() * across);
  }
}

void TakeFace(F& fields, const std::string& face) {
  for (Element* label : fields.Window.Elements()) {
    label->Face(face);
    label->Bold(settings.FontBold);
  }
}

void NoteHomes(F& fields) {
  for (int line = 0; line <= kLastLine; ++line) {
    for (ScreenGroup group : {&F::tl, &F::tr, &F::tc, &F::ti, &F::mr}) {
      ScreenField& field = (fields.*group)[line];
      if (!field) continue;
      field.HomeTop = RoundEven(field->Top());
      field.HomeLeft = field->Left();
    }
    const double column = fields.tl[line]->Left() + kInnerColumn * fields.tl[line]->Width();
    fields.si[line]->Left(column);
    if (fields.ti[line]) fields.ti[line]->Left(column);
  }
}

}  // namespace

void frmMax::Form_Resize() {
  if (!window.Visible() || window.WindowState() == platform::State::minimised || !labels.MainFields) return;
  PlaceGrid(fields);
  CopyTexts(fields, *labels.MainFields);
  CopyScratchpad();
  if (LastLayoutWidth == 0) LastLayoutWidth = window.Width();
  if (LastLayoutHeight == 0) LastLayoutHeight = window.Height();
  if (window.Width() > 0 && window.Height() > 0)
    Stretch(fields, window.Width() / LastLayoutWidth, window.Height() / LastLayoutHeight);
  if (!LayoutMoved) SizeFonts(fields);
  TakeFace(fields, labels.MainFields->LScratch->Face());
  NoteHomes(fields);
  ground.Width(window.InnerWidth());
  ground.Height(window.InnerHeight());
  LayoutMoved = false;
  LastLayoutWidth = window.Width();
  LastLayoutHeight = window.Height();
  // Small texts, rules and the inner column get their size and place from the page.
  if (!screen.ShownPageText.empty() && !PageGoesToRemoteCopy()) Display(std::string(screen.ShownPageText));
}
