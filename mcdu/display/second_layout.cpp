// The second window's layout: every label from the anchor tl[1] and the distance of the lines. Lengths are twips.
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

using platform::Element;
using F = ScreenFields;

constexpr int kLastLine = 6;
constexpr double kLineHeight = 259.5401 * 2.7;

double FontFactor() {
  const double factor = Val(settings.FontFactor);
  return factor > 0 ? factor : 1;
}

void Put(const ScreenField& field, double left, double top, double width) {
  if (!field) return;
  field->Left(left);
  field->Top(top);
  field->Width(width);
  field->Height(kLineHeight);
}

void PlaceLine(F& fields, int line, double top, double smallTop) {
  const double left = fields.tl[1]->Left(), width = fields.tl[1]->Width();
  // Over the whole line: the columns of the texts in the middle come with each page.
  for (ScreenGroup group : {&F::tl, &F::mr, &F::tc, &F::ti, &F::tr}) Put((fields.*group)[line], left, top, width);
  for (ScreenGroup group : {&F::sl, &F::sc, &F::si, &F::sr, &F::sep}) Put((fields.*group)[line], left, smallTop, width);

  constexpr size_t kDashes = 70;
  fields.sep[line]->Text(std::string(kDashes, '-'));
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
      if (field) field->Size(fields.tl[1]->Size() * kSmallText);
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
  for (ScreenGroup group : {&F::tl, &F::tr, &F::tc, &F::ti, &F::mr})
    for (ScreenField& field : fields.*group)
      if (field) field.HomeTop = RoundEven(field->Top());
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
  SetSmallShift(fields);
  PlaceScratchpad(*fields.LScratch.operator->(), fields.tl[1]->Width());
  NoteHomes(fields);
  ground.Width(window.InnerWidth());
  ground.Height(window.InnerHeight());
  LayoutMoved = false;
  LastLayoutWidth = window.Width();
  LastLayoutHeight = window.Height();
  // Small texts, rules and the texts in the middle get their size and place from the page.
  if (!screen.ShownPageText.empty() && !PageGoesToRemoteCopy()) Display(std::string(screen.ShownPageText));
}
