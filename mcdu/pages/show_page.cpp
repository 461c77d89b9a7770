// The one road by which a page reaches the screen.
#include <exception>
#include <string>

#include "mcdu/common/messages.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/pages/state.h"
#include "mcdu/pages/system/menu.h"
#include "mcdu/pages/table.h"
#include "mcdu/pages/user_pages.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

namespace {

// While the simulator runs, the unit serves the system chosen on the MCDU MENU, and only the first one has pages.
bool FmgcSelected() {
  return !aircraft.LinkActive || screen.MenuState[kFmgc] == kSelected;
}

// A refusal stays while its page is shown again and goes with the page.
void ClearRefusal(const std::string& page) {
  if (side.ScratchText == kNotAllowed && side.LastPage != page) side.ScratchText.clear();
  side.LastPage = page;
}

// A page that fails is shown as far as it came.
void Build(const std::string& name) try {
  const Page* const page = FindPage(name);
  if (page) {
    page->build();
  } else {
    BuildUserPage(name);
  }
} catch (const std::exception& failure) {
  WriteLog("page " + name + ": " + failure.what());
}

// A page that keeps the content of the one before has the trailers of both, however often it is shown again.
void AddTrailer() {
  const std::string trailer = "[sys]" + std::string(TrimEnd(side.CurrentPage));
  if (!screen.PageText.ends_with(trailer)) screen.PageText += trailer;
}

}  // namespace

void KeepContent() {}

void ShowPage(const std::string& page) {
  screen.ScrollMarks.clear();
  const std::string name = FmgcSelected() ? page : "MENU";  // a copy: page may be CurrentPage itself
  if (pages.PageBusy) return;
  pages.PageBusy = true;
  struct End {
    ~End() { pages.PageBusy = false; }
  } end;
  screen.TvrkActive = screen.TvrkSettings[screen.SecondSide ? 4 : 3] != 0;
  pages.PrevPage = side.CurrentPage;
  side.CurrentPage = name;
  ClearRefusal(name);
  Build(name);
  AddTrailer();
  Display(screen.PageText + "[end]");
}
