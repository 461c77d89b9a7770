// FULL MODE: the same keys adjust the OpenGL screen in the main window or, without OpenGL, the second window.
#include <algorithm>
#include <array>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "platform/window.h"

namespace {

constexpr double kStep = 50;  // twips

// The keys act in pairs: -1 for the upper key of the pair, 1 for the one below it, 0 for all others.
int Way(int key, Lsk upper) {
  // Way(L1, L1) is -1, Way(L2, L1) is 1 and Way(R1, L1) is 0. This relies on the two keys of a
  // pair having consecutive numbers.
  return key == upper ? -1 : key == upper + 1 ? 1 : 0;
}

// The pairs do not overlap, so one key changes at most one measure. L1 moves the window up by 50
// twips and L2 down; R1 makes it lower and R2 higher.
void AdjustFrame(platform::Window& window, int key) {
  if (const int way = Way(key, L1)) window.Top(window.Top() + way * kStep);
  if (const int way = Way(key, L3)) window.Left(window.Left() + way * kStep);
  if (const int way = Way(key, R1)) window.Height(window.Height() + way * kStep);
  if (const int way = Way(key, R3)) window.Width(window.Width() + way * kStep);
}

void AdjustMainFrame(platform::Window& window, int key) {
  using platform::State;
  // Position and size are changed only in the normal state. L5 works in every state: a maximised
  // window goes back to normal, any other is maximised.
  if (window.WindowState() == State::normal) AdjustFrame(window, key);
  if (key == L5) window.WindowState(window.WindowState() == State::maximised ? State::normal : State::maximised);
}

// OpenGL counts upwards.
void AdjustOpenGl(const std::string& group, int key) {
  // The sign of by sets the direction. For L1 with -1, Way gives -1 and the product is +1, so the
  // text moves up as FullY grows.
  const auto step = [key](float& value, Lsk upper, int by) { value += static_cast<float>(Way(key, upper) * by); };
  if (group == "TEXT") {
    step(settings.OpenGLFullY, L1, -1);
    step(settings.OpenGLFullX, L3, 1);
    step(settings.OpenGLFullHeight, R1, 1);
    step(settings.OpenGLFullWidth, R3, 1);
  } else if (group == "FRAME") {
    // FRAME concerns the main window itself, since OpenGL draws inside it; without MainFields the
    // key changes nothing.
    if (labels.MainFields) AdjustMainFrame(labels.MainFields->Window, key);
  } else {
    // Every group other than TEXT and FRAME ends up here, in practice FONT. L1 takes 5 off the
    // font size and L2 adds 5.
    step(settings.OpenGLFullFontSize, L1, 5);
    step(settings.OpenGLFullScratchpad, L3, -5);
    step(settings.OpenGLFullTitleText, R1, -5);
  }
}

void AdjustSecondWindow(frmMax& second, const std::string& group, int key) {
  constexpr int kLineStep = 10, kPlaceStep = 25;  // twips
  constexpr double kFontStep = 0.05;
  if (group == "TEXT") {
    // The values go in the order of the L3, L1, R3 and R1 pairs. The R1 pair moves by 10 twips
    // where the others move by 50.
    second.MoveText(Way(key, L3) * kStep, Way(key, L1) * kStep, Way(key, R3) * kStep, Way(key, R1) * kLineStep);
  } else if (group == "FRAME") {
    AdjustFrame(second.window, key);
  } else {
    // As a float, so that the steps leave no tail of digits.
    if (const int way = Way(key, L1))
      settings.FontFactor = NumText(static_cast<float>(LetterFactor() + way * kFontStep));
    // The two signs differ: L3 raises ScratchpadY by 25, while R1 lowers TitleLineY by 25.
    settings.ScratchpadY -= static_cast<float>(Way(key, L3) * kPlaceStep);
    settings.TitleLineY += static_cast<float>(Way(key, R1) * kPlaceStep);
  }
  // Comes last, so that the window is laid out with the values just changed.
  second.Form_Resize();
}

void TurnGroup(int key) {
  static constexpr std::array kGroups{"TEXT", "FONT", "FRAME"};
  std::string& group = screen.FullAdjustMode;
  if (group.empty()) group = "TEXT";
  // A name that is not in the list gives the size of the list; the group then stays as it is.
  const auto at = static_cast<size_t>(std::find(kGroups.begin(), kGroups.end(), group) - kGroups.begin());
  if (at == kGroups.size()) return;
  if (key == L6) group = kGroups[(at + 1) % kGroups.size()];
  // Adding the size first keeps the unsigned index from falling below 0: from TEXT, (0 + 3 - 1) %
  // 3 is 2, which is FRAME.
  if (key == R6) group = kGroups[(at + kGroups.size() - 1) % kGroups.size()];
}

}  // namespace

bool FullScreenKeys(int key) {
  // A copy of the group before TurnGroup changes it, so the key adjusts what the page was showing
  // when it was pressed.
  const std::string group = screen.FullAdjustMode;
  // L5 has a second meaning: in FRAME with OpenGL it maximises the window, so the colour switch
  // leaves that group out.
  if (key == L5 && group != "TEXT" && group != "FRAME") settings.Monochrome = !settings.Monochrome;
  if (settings.UseOpenGL) {
    AdjustOpenGl(group, key);
  } else if (frmMax* const second = SecondWindow()) {
    // Without OpenGL and without a second window nothing is adjusted, but the group can still be
    // turned and the page is drawn.
    AdjustSecondWindow(*second, group, key);
  }
  TurnGroup(key);
  side.ScratchText = "SCRATCHPAD";  // so that its place shows
  ShowPage("FULL");
  return true;
}
