// Faces and their glyphs, for the drawing inside this layer. Lengths are pixels.
#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <cstdint>
#include <string>
#include <vector>

namespace platform {

// A drawn glyph. Left and top place it against the pen's pixel on the baseline; coverage is 0 to 255, row by row.
struct GlyphPicture {
  int left = 0, top = 0, width = 0, height = 0;
  std::vector<uint8_t> coverage;
};

class Font {
 public:
  // The face if it was added, else the substitute. A size below 1/64 point draws nothing and has no width.
  // With a pitch every character takes that much room: its glyph is squeezed into it, or widened by half at most.
  Font(const std::string& face, double points, bool bold, double pitch = 0);
  double Ascent() const;      // from the top of a line to its baseline
  double LineHeight() const;  // from one line to the next
  double CapitalHeight() const;
  double Advance(char code) const;
  double Width(std::string_view text) const;
  // The pen stands at a quarter of a pixel, 0 to 3. Good until the next call.
  const GlyphPicture& Glyph(char code, int quarter) const;

 private:
  double OwnAdvance(char code) const;

  int index, size;
  double em;
  bool bold;
  double pitch;
};

int FontSize(double points);  // in 1/64 point, cut down, never negative

FT_Library FontLibrary();

// The shape of a glyph of the substitute face, in units of which unitsPerEm make one em; nullptr: the face has none for
// this code. Good until the next call into this module.
FT_Outline* SubstituteOutline(char code, double& unitsPerEm);

}  // namespace platform
