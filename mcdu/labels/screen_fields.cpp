/*
 * Creates the labels of a window, works out where their text sits, and reads back what they show.
 * The constructor adds the labels in stacking order and leaves a field empty where the window has
 * no such label, which is why ShownText tests a field before reading it. DrawScratchpad copies the
 * main window's scratchpad line to another label. While a page goes to a remote copy, ShownText
 * reads the lines stored for it instead of the labels.
 */
#include "mcdu/labels/screen_fields.h"

#include <cmath>

#include "mcdu/labels/dimming.h"
#include "mcdu/labels/markup.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"

namespace {

constexpr uint32_t kGreen = 0x00FF00;

ScreenField MakeOne(platform::Window& window, platform::Align alignment) {
  ScreenField field(window.Add());
  field->Alignment(alignment);
  field->Colour(kGreen);
  return field;
}

void Make(platform::Window& window, FieldGroup& group, bool titleRow, platform::Align alignment) {
  for (size_t line = titleRow ? 0 : 1; line < group.size(); ++line) group[line] = MakeOne(window, alignment);
}

}  // namespace

ScreenFields::ScreenFields(platform::Window& window, Lines lines) : Window(window) {
  using platform::Align;
  const bool main = lines == Lines::main;
  // Rules and blocks lie below the texts.
  Make(window, sep, !main, Align::left);
  Make(window, blocktext, true, Align::left);
  for (ScreenField& field : sep)
    if (field) field->Visible(false);
  for (ScreenField& field : blocktext) {
    field->Visible(false);
    field->Opaque(true);
    field->Colour(0);
    field->BackColour(kGreen);
  }
  Make(window, tl, !main, Align::left);
  Make(window, mr, true, Align::left);  // PERF writes its beginning again in tc, in another colour
  Make(window, tc, main, Align::left);
  Make(window, tr, !main, Align::right);
  Make(window, ti, main, Align::left);
  Make(window, sl, true, Align::left);
  Make(window, sc, main, Align::left);
  Make(window, sr, false, Align::right);
  Make(window, si, true, Align::left);
  title = MakeOne(window, Align::left);
  page = MakeOne(window, Align::right);
  UpDownText = MakeOne(window, Align::right);
  LScratch = MakeOne(window, Align::left);
}

double Ascent(double points) {
  constexpr double kAscent = 0.965;  // of the display font, in ems
  // Rounded to whole pixels: with 15 twips to the pixel, 20 points give 386 twips or 25.7 pixels,
  // so the result is 26 pixels, 390 twips.
  return std::round(kAscent * points * kTwipsPerPoint / platform::TwipsPerPixel) * platform::TwipsPerPixel;
}

void SetSmallShift(const ScreenFields& fields) {
  // The height of sl[1] carries the shift: the ascent of the scratchpad's size less that of the
  // small size, times kSmallShift. Dividing by kSmallShift gives the drop back.
  fields.sl[1]->Height((Ascent(fields.LScratch->Size()) - Ascent(fields.sl[1]->Size())) * kSmallShift);
}

ScratchpadLine ReadScratchpad(const ScreenFields& main) {
  const std::string& text = main.LScratch->Text();
  return {WithoutAmberCode(text), setBrite(IsAmberLine(text) ? labels.ColAmber : labels.ColWhite)};
}

void DrawScratchpad(platform::Element& label) {
  if (!labels.MainFields) return;
  const ScratchpadLine shown = ReadScratchpad(*labels.MainFields);
  label.Text(shown.text);
  label.Colour(static_cast<uint32_t>(shown.colour));
}

bool PageGoesToRemoteCopy() {
  return cockpit.SlowPoll && screen.SecondSide && !cockpit.Fsc2Connected;
}

std::string ShownText(ScreenGroup group, int line) {
  if (line < 0 || line >= static_cast<int>(FieldGroup().size())) return "";
  std::string text;
  if (PageGoesToRemoteCopy()) {
    if (group == &ScreenFields::tl) text = labels.RemoteLeftLines[line];
    if (group == &ScreenFields::tr) text = labels.RemoteRightLines[line];
  } else if (labels.MainFields && (labels.MainFields->*group)[line]) {
    text = (labels.MainFields->*group)[line]->Text();
  }
  return FromPlainText(std::string(TrimEnd(text)));
}
