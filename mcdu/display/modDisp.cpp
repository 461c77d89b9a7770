// Display, through which every page reaches the screens.
#include <array>

#include "mcdu/common/unit.h"
#include "mcdu/display/field_writers.h"
#include "mcdu/display/remote_page.h"
#include "mcdu/labels/columns.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/segment.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/links/serial/elan_link.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "platform/clock.h"

namespace {

using Single = ScreenField ScreenFields::*;
constexpr std::array<Single, 3> kSingles{&ScreenFields::title, &ScreenFields::page, &ScreenFields::UpDownText};

void ForgetMarks(ScreenFields& fields) {
  for (ScreenGroup group : kTextGroups)
    for (ScreenField& field : fields.*group) field.WrittenMark = false;
  for (ScreenGroup group : kRuleGroups)
    for (ScreenField& field : fields.*group) field.WrittenMark = false;
  for (Single single : kSingles) (fields.*single).WrittenMark = false;
}

ScreenFields* Mirror() {
  return labels.SecondFields && labels.SecondFields->Window.Visible() ? labels.SecondFields : nullptr;
}

// Texts of the main window's title row that stay until a page writes them.
bool Stays(const ScreenFields& window, ScreenGroup group, int line) {
  return &window == labels.MainFields && line == 0 &&
         (group == &ScreenFields::tc || group == &ScreenFields::ti || group == &ScreenFields::si);
}

// A full page leaves nothing of the page before. The marks stand on the main window only.
void EmptyUnwritten(ScreenFields& main, ScreenFields* mirror) {
  for (ScreenFields* window : {&main, mirror}) {
    if (!window) continue;
    for (int line = 0; line <= 6; ++line) {
      for (ScreenGroup group : kTextGroups) {
        const ScreenField& field = (window->*group)[line];
        if (field && !(main.*group)[line].WrittenMark && !Stays(*window, group, line)) field->Text("");
      }
      for (ScreenGroup group : kRuleGroups) {
        const ScreenField& field = (window->*group)[line];
        if (field && !(main.*group)[line].WrittenMark) field->Visible(false);
      }
    }
    if (!main.UpDownText.WrittenMark) window->UpDownText->Text("");
  }
  // Title and page number go from the second window even while it is hidden.
  for (Single single : {&ScreenFields::title, &ScreenFields::page}) {
    if ((main.*single).WrittenMark) continue;
    (main.*single)->Text("");
    if (labels.SecondFields) (labels.SecondFields->*single)->Text("");
  }
}

// true: the page replaces the screen.
bool Draw(const std::string& markup) {
  screen.ShownPageText = markup.ends_with("[end]") ? markup : markup + "[end]";
  if (!labels.MainFields) return false;
  ForgetMarks(*labels.MainFields);
  SetColours();
  Drawing drawing{*labels.MainFields, Mirror()};
  for (const Segment& segment : ReadSegments(markup)) WriteSegment(drawing, segment);
  if (drawing.ClearRequested) EmptyUnwritten(drawing.main, drawing.mirror);
  PlaceOnColumns(drawing.main);
  if (drawing.mirror) PlaceOnColumns(*drawing.mirror);
  return drawing.ClearRequested;
}

}  // namespace

void Display(const std::string& markup) {
  screen.LastDisplayTime = platform::SecondsOfDay();
  if (PageGoesToRemoteCopy()) return PushRemotePage(markup);
  const bool forSecondUnit = cockpit.SlowPoll && screen.SecondSide && cockpit.Fsc2Connected;
  if (markup.empty() && !forSecondUnit) return;
  const bool cleared = Draw(markup);
  // The page is on the labels: every further output takes it from there.
  ElanShowPage(cleared);
  if (settings.UseOpenGL && (!screen.SecondSide || cockpit.Fsc2Connected)) ShowScreen();
}

void RestoreLabels(const std::string& markup) {
  Draw("[cls]" + markup);
  screen.ShownPageText = markup;
}
