// The OpenGL surface: its context, its place on the panel and over the whole window.
#include <GL/gl.h>

#include <algorithm>
#include <array>

#include "mcdu/common/text/numbers.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/gl_text.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/links/state.h"
#include "mcdu/state/settings.h"
#include "platform/gl.h"

namespace {

bool glyphsBuilt = false;  // they last as long as the context

int Pixels(double twips) {
  return std::max(Whole(twips / platform::TwipsPerPixel), 1);
}

void SetProjection() {
  constexpr double kNearest = 1, kFarthest = 6000;  // units of the text plane
  glMatrixMode(GL_PROJECTION);
  glLoadIdentity();
  glFrustum(-1, 1, -1, 1, kNearest, kFarthest);
  glMatrixMode(GL_MODELVIEW);
  glLoadIdentity();
}

// The outlines of the characters weigh the same at every size. Thinner than a pixel they would break.
void SetOutlineWidth() {
  constexpr float kPixelWide = 860;  // width of the viewport
  std::array<GLint, 4> viewport;
  glGetIntegerv(GL_VIEWPORT, viewport.data());
  glLineWidth(std::max(static_cast<float>(viewport[2]) / kPixelWide, 1.0f));
}

void Place(platform::Element& surface, double left, double top, double width, double height) {
  surface.Left(left);
  surface.Top(top);
  surface.Width(width);
  surface.Height(height);
}

// The labels that the drawn screen replaced.
void ShowLabels() {
  if (!labels.MainFields) return;
  const ScreenFields& fields = *labels.MainFields;
  for (FieldGroup ScreenFields::*group : {&ScreenFields::tl, &ScreenFields::sl, &ScreenFields::tr, &ScreenFields::sr})
    for (const ScreenField& field : fields.*group)
      if (field) field->Visible(true);
  fields.LScratch->Visible(true);
}

}  // namespace

void InitGL() {
  links.PixelFormatSet = true;  // without OpenGL too: the cockpit units need the screen model
  if (!links.dcOpenGL) return;
  platform::Element& surface = *links.dcOpenGL;
  surface.Opaque(true);
  surface.BackColour(0);
  surface.Content(nullptr);
  if (platform::gl::Open(Pixels(surface.Width()), Pixels(surface.Height()))) {
    SetProjection();
    SetOutlineWidth();
    if (!glyphsBuilt) BuildFont();
    glyphsBuilt = true;
  } else {
    CloseGL();
  }
  ShowScreen();
}

void PlaceGL(int mode) {
  if (mode == kFullScreen) {
    settings.UseOpenGL = settings.UseOpenGLFull = true;
  } else {
    settings.UseOpenGL = settings.UseOpenGLFull || !settings.UseOpenGL;
    settings.UseOpenGLFull = false;
  }
  if (links.dcOpenGL && links.dcopenglb && labels.MainFields) {
    const platform::Window& window = labels.MainFields->Window;
    const platform::Element& home = *links.dcopenglb;
    if (settings.UseOpenGLFull)
      Place(*links.dcOpenGL, 0, 0, window.InnerWidth(), window.InnerHeight());
    else
      Place(*links.dcOpenGL, home.Left(), home.Top(), home.Width(), home.Height());
    links.dcOpenGL->Visible(settings.UseOpenGL);
  }
  if (settings.UseOpenGL)
    InitGL();
  else
    ShowLabels();
}

void CloseGL() {
  platform::gl::Close();
  glyphsBuilt = false;
}
