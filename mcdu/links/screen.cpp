#include "mcdu/links/screen.h"

#include <GL/gl.h>

#include <string>
#include <tuple>
#include <utility>

#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/links/gl_text.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/state.h"
#include "mcdu/panel/brightness.h"
#include "mcdu/panel/state.h"
#include "platform/gl.h"
#include "platform/window.h"

namespace {

// With two cockpit units connected the panel shows the first side only, and rests while the second unit is used.
bool SurfaceFollows() {
  if (!links.Fsc1Connected || !links.Fsc2Connected) return true;
  return links.FscActiveUnit != 2 && !guidance.SecondSide;
}

// Overwrites the beginning of the title line.
void ShowMacro(const std::string& what) {
  std::string& title = links.LargeLine[1];
  const std::string text = "(" + what + " " + panel.MacroName + ") ";
  title.replace(0, text.size(), text, 0, title.size());
}

// All that a frame depends on besides the size of the surface.
auto FrameContent() {
  const LifecycleState& set = lifecycle;
  return std::tuple(links.LargeLine, links.SmallLine, links.CellColor, SetData.Brightness, setBrite(0xFFFFFF),
                    set.FontBold, set.UseOpenGLFull, set.OpenGLFullX, set.OpenGLFullY, set.OpenGLFullZ,
                    set.OpenGLFullWidth, set.OpenGLFullHeight, set.OpenGLFullFontSize, set.OpenGLFullTitleText,
                    set.OpenGLFullScratchpad, set.OpenGLFullRotate);
}

// One key press calls for several frames, most of them alike: only a new one is drawn.
void DrawFrame() {
  static decltype(FrameContent()) drawn;
  static platform::Picture picture;
  auto content = FrameContent();
  if (!links.dcOpenGL || (picture && picture == links.dcOpenGL->Content() && content == drawn)) return;
  drawn = std::move(content);
  lifecycle.FontSmoothViaPolygons = false;  // outlines smooth the characters

  constexpr float kEyeDistance = 300;  // the text plane, 600 units wide, fills the surface
  glLoadIdentity();
  glClear(GL_COLOR_BUFFER_BIT);
  glTranslatef(0, 0, -kEyeDistance - (lifecycle.UseOpenGLFull ? lifecycle.OpenGLFullZ : 0));
  for (int row = 1; row <= kScreenLines; ++row) {
    GLPrint(links.LargeLine[row], row, false);
    GLPrint(links.SmallLine[row], row, true);
  }
  picture = platform::gl::Swap();
  links.dcOpenGL->Content(picture);
}

}  // namespace

void ShowScreen() {
  if (!lifecycle.UseOpenGL || !links.PixelFormatSet) return;
  BuildScreen();
  if (guidance.DarkScreen) {
    links.LargeLine.fill(std::string(kScreenColumns, ' '));
    links.SmallLine.fill(std::string(kScreenColumns, ' '));
  } else if (panel.MacroRunning) {
    ShowMacro("RUN");
  } else if (panel.MacroRecording) {
    ShowMacro("REC");
  }
  // The model is complete: every output takes the screen from it, here and in this order.
  if (SurfaceFollows()) DrawFrame();
}
