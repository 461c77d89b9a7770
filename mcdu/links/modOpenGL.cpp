#include "mcdu/links/modOpenGL.h"

#include <GL/gl.h>

#include <string>
#include <tuple>
#include <utility>

#include "mcdu/labels/dimming.h"
#include "mcdu/links/gl_text.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/state.h"
#include "mcdu/links/unit_screens.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/gl.h"
#include "platform/window.h"

namespace {

// Overwrites the beginning of the title line.
void ShowMacro(const std::string& what) {
  std::string& title = links.LargeLine[1];
  const std::string text = "(" + what + " " + screen.MacroName + ") ";
  title.replace(0, text.size(), text, 0, title.size());
}

// All that a frame depends on besides the size of the surface.
auto FrameContent() {
  return std::tuple(links.LargeLine, links.SmallLine, links.CellColor, SetData.Brightness, setBrite(0xFFFFFF),
                    settings.FontBold, settings.UseOpenGLFull, settings.OpenGLFullX, settings.OpenGLFullY,
                    settings.OpenGLFullZ, settings.OpenGLFullWidth, settings.OpenGLFullHeight,
                    settings.OpenGLFullFontSize, settings.OpenGLFullTitleText, settings.OpenGLFullScratchpad,
                    settings.OpenGLFullRotate);
}

// One key press calls for several frames, most of them alike: only a new one is drawn.
void DrawFrame() {
  static decltype(FrameContent()) drawn;
  static platform::Picture picture;
  auto content = FrameContent();
  if (!links.dcOpenGL || (picture && picture == links.dcOpenGL->Content() && content == drawn)) return;
  drawn = std::move(content);
  settings.FontSmoothViaPolygons = false;  // outlines smooth the characters

  constexpr float kEyeDistance = 300;  // the text plane, 600 units wide, fills the surface
  glLoadIdentity();
  glClear(GL_COLOR_BUFFER_BIT);
  glTranslatef(0, 0, -kEyeDistance - (settings.UseOpenGLFull ? settings.OpenGLFullZ : 0));
  for (int row = 1; row <= kScreenLines; ++row) {
    GLPrint(links.LargeLine[row], row, false);
    GLPrint(links.SmallLine[row], row, true);
  }
  picture = platform::gl::Swap();
  links.dcOpenGL->Content(picture);
}

}  // namespace

void ShowScreen() {
  if (!settings.UseOpenGL || !links.PixelFormatSet) return;
  BuildScreen();
  if (screen.DarkScreen) {
    links.LargeLine.fill(std::string(kScreenColumns, ' '));
    links.SmallLine.fill(std::string(kScreenColumns, ' '));
  } else if (screen.MacroRunning) {
    ShowMacro("RUN");
  } else if (screen.MacroRecording) {
    ShowMacro("REC");
  }
  // The model is complete: every output takes the screen from it, here and in this order.
  if (!screen.SecondSide) DrawFrame();
  ShowOnUnits();
}
