#include "mcdu/labels/screen_fields.h"

#include <string_view>

#include "mcdu/labels/dimming.h"
#include "mcdu/labels/markup.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"

namespace {

constexpr uint32_t kGreen = 0x00FF00;

void Make(platform::Window& window, FieldGroup& group, bool titleRow, platform::Align alignment) {
  for (size_t line = titleRow ? 0 : 1; line < group.size(); ++line) {
    group[line] = ScreenField(window.Add());
    group[line]->Alignment(alignment);
    group[line]->Colour(kGreen);
  }
}

ScreenField MakeOne(platform::Window& window, platform::Align alignment) {
  ScreenField field(window.Add());
  field->Alignment(alignment);
  field->Colour(kGreen);
  return field;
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
  title = MakeOne(window, Align::centre);
  page = MakeOne(window, Align::right);
  UpDownText = MakeOne(window, Align::right);
  LScratch = MakeOne(window, Align::left);
}

void DrawScratchpad(platform::Element& label) {
  if (!labels.MainFields) return;
  constexpr std::string_view amberCode = "&am";
  const std::string& text = labels.MainFields->LScratch->Text();
  const bool amber = text.starts_with(amberCode);
  label.Text(amber ? text.substr(amberCode.size()) : text);
  label.Colour(static_cast<uint32_t>(setBrite(amber ? labels.ColAmber : labels.ColWhite)));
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
