// FULL MODE switches the full-screen display on and offers what fits it to the monitor.
#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"

namespace {

void SwitchOn() {
  if (!settings.UseOpenGL) {
    ShowSecondWindow();
  } else if (!settings.UseOpenGLFull) {
    PlaceGL(kFullScreen);
  }
}

std::string Prompts(const std::string& group) {
  const std::string moves = "[tl1]<MOVE UP[tl2]<MOVE DOWN[tl3]<MOVE LEFT[tl4]<MOVE RIGHT";
  const std::string stretches = "[tr1]STRETCH UP>[tr2]STRETCH DOWN>[tr3]STRETCH LEFT>[tr4]STRETCH RIGHT>[tr5]>";
  if (group == "TEXT") return moves + "[tl5]|sminop[tl6]<FONT" + stretches + "[tr6]FRAME>";
  if (group == "FRAME") return moves + "[tl5]<MAXIMIZE[tl6]<TEXT" + stretches + "[tr6]&yeFONT>";
  if (group != "FONT") return "";
  return std::string("[tl1]<SIZE-[tl2]<SIZE+[tl3]<SCRATCHP UP[tl4]<SCRATCHP DN[tl6]<FRAME") +
         (settings.Monochrome ? "[tl5]<COLOR" : "[tl5]<MONOCHROME") +
         "[tr1]TITLE UP>[tr2]TITLE DN>[tr3]>[tr4]>[tr5]>[tr6]&yeTEXT>";
}

}  // namespace

void BuildFullScreen() {
  // Shown again, it leaves the panel to the pilot who has brought it back.
  if (pages.PrevPage != side.CurrentPage) SwitchOn();
  if (screen.FullAdjustMode.empty()) screen.FullAdjustMode = "TEXT";

  std::string& text = screen.PageText;
  text = "[clr][pag]}[tit]&yeFULL MODE " + screen.FullAdjustMode + Prompts(screen.FullAdjustMode);
  for (const char* column : {"sl", "sr"})
    for (int line = 1; line <= 6; ++line) text += Tag(column, line) + "XXX";  // shows where the small lines fall
}
