#include "mcdu/links/gl_text.h"

#include <GL/gl.h>

#include <string_view>

#include "mcdu/labels/dimming.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/state.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/gl.h"

namespace {

// A character's list is the base of its set plus its code.
constexpr int kFilledGlyphs = 1000, kGlyphOutlines = 1500;
constexpr int kFirstGlyph = 8, kLastGlyph = 255;

// Lengths in units of the text plane, glyph lengths in ems.
constexpr float kGlyphSize = 10, kLeftEdge = -291, kBaseline0 = 279, kLinePitch = 38;
constexpr float kGlyphAdvance = 0.5f, kSmallGap = 0.125f;  // small characters stand as far apart as large ones

// Lines of 0.1 and 0.3 pixels of the surface, which is drawn finer than it is shown: one fine pixel wide is the least
// that OpenGL draws, so they are fainter instead of thinner.
constexpr float kOutline = 0.3f, kBoldOutline = 0.9f;

constexpr int32_t kWhite = 0xFFFFFF;

// Moves and scales the glyphs' ems to their line on the text plane.
void PlaceLine(int row, bool small) {
  const float line = row == kScreenLines ? static_cast<float>(kScratchpadLine) : static_cast<float>(row);
  float widthFactor = 0.97f, heightFactor = 1;
  if (settings.UseOpenGLFull) {
    const float own = row == 1 ? settings.OpenGLFullTitleText : row == kScreenLines ? settings.OpenGLFullScratchpad : 0;
    widthFactor += settings.OpenGLFullWidth / 100;
    heightFactor += settings.OpenGLFullFontSize / 100;
    glRotatef(settings.OpenGLFullRotate, 0, 0, -1);
    glTranslatef(kLeftEdge + settings.OpenGLFullX,
                 kBaseline0 - (kLinePitch + settings.OpenGLFullHeight) * line + settings.OpenGLFullY + own, 0);
  } else {
    glTranslatef(kLeftEdge, kBaseline0 - kLinePitch * line, 0);
  }
  glScalef(kGlyphSize * widthFactor * (small ? 4 : 5), kGlyphSize * heightFactor * (small ? 3.5f : 5), 0);
}

// The labels' colours are dimmed already, unless a cockpit unit shows them too and dims for itself.
void SetGLColor(int32_t colour, double opacity) {
  const double brightness = setBrite(kWhite) == kWhite ? SetData.Brightness : 1;
  auto part = [&](int shift) { return (colour >> shift & 0xFF) / 255.0 * brightness; };
  glColor4d(part(0), part(8), part(16), opacity);
}

void DrawGlyphs(std::string_view text, int row, bool small, int set, double opacity, bool black = false) {
  glPushMatrix();
  PlaceLine(row, small);
  black ? glColor4d(0, 0, 0, opacity) : SetGLColor(setBrite(kWhite), opacity);
  for (size_t index = 0; index < text.size(); ++index) {
    if (const int32_t colour = links.CellColor[row][index + 1]; colour && !black) SetGLColor(colour, opacity);
    glCallList(set + text[index]);
    if (small) glTranslatef(kSmallGap, 0, 0);
  }
  glPopMatrix();
}

}  // namespace

void BuildFont() {
  for (int code = kFirstGlyph; code <= kLastGlyph; ++code) {
    for (int set : {kFilledGlyphs, kGlyphOutlines}) {
      glNewList(set + code, GL_COMPILE);
      platform::gl::Glyph(static_cast<char>(code), set == kFilledGlyphs);
      glTranslatef(kGlyphAdvance, 0, 0);
      glEndList();
    }
  }
}

void GLPrint(const std::string& text, int row, bool small) {
  const std::string_view shown = TrimEnd(text);
  if (shown.empty()) return;
  DrawGlyphs(shown, row, small, kFilledGlyphs, 1);
  // The outline sets characters apart from each other, or makes them heavier.
  glEnable(GL_BLEND);
  glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
  if (settings.FontBold)
    DrawGlyphs(shown, row, small, kGlyphOutlines, kBoldOutline);
  else
    DrawGlyphs(shown, row, small, kGlyphOutlines, kOutline, true);
  glDisable(GL_BLEND);
}
