// Pictures in memory and what is drawn into them. Lengths are pixels and may be fractions: edges are smoothed.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

enum class Align { left, right, centre };

struct Point {
  double x = 0, y = 0;
};

struct Rect {
  double left = 0, top = 0, width = 0, height = 0;
};

// What fills a shape. Colours are 0x00BBGGRR; the highest byte is the transparency, 0 for a solid colour and 255 for
// an invisible one.
struct Paint {
  Paint(uint32_t colour) : first(colour), last(colour) {}
  // A gradient: first up to the point from, last beyond the point to.
  Paint(Point from, uint32_t first, Point to, uint32_t last) : from(from), to(to), first(first), last(last) {}
  Point from, to;
  uint32_t first, last;
};

class Font;
class Ink;
class Shape;

class Image {
 public:
  Image(int width, int height);  // transparent; at least 1 x 1 pixels
  int Width() const { return width; }
  int Height() const { return height; }
  uint32_t At(int x, int y) const;  // 0xTTBBGGRR as in Paint; outside the picture invisible
  void Clear(const Rect& area);     // whole pixels back to transparent

  void Fill(const Rect& area, const Paint& paint, double radius = 0);                       // radius: of the corners
  void Outline(const Rect& area, double thickness, const Paint& paint, double radius = 0);  // wholly inside the area
  void Line(const std::vector<Point>& points, double thickness, const Paint& paint);        // round ends and corners
  // Lays a part of another picture over this one, stretched or shrunk to whole pixels.
  void Draw(const Image& source, const Rect& from, const Rect& to);
  void Draw(const Image& source, Point at);  // all of it, unscaled, at a whole pixel

  // One line of text, size in points. The point lies at the top of the line, at its left end, right end or centre.
  // A pitch above 0 is the room of each character, in place of the font's own.
  void Write(std::string_view text, const std::string& face, double size, Point at, const Paint& paint,
             bool bold = false, Align alignment = Align::left, double pitch = 0);
  // A legend: its lines centred in the area, the height of capitals counting.
  void Write(std::string_view text, const std::string& face, double size, const Rect& area, const Paint& paint,
             bool bold = false);
  void Clip(const Rect& area);  // from now on nothing outside these whole pixels changes
  void Unclip();

  bool SavePng(const std::string& path) const;  // false: could not be written

  // Rows from the top, each pixel 0xAARRGGBB with the colours already multiplied by the opacity AA.
  const uint32_t* Pixels() const { return pixels.data(); }
  uint32_t* Pixels() { return pixels.data(); }

 private:
  struct Box {
    int left, top, right, bottom;  // right and bottom lie outside
  };
  Box Inside(const Rect& area) const;
  void Render(Shape& shape, const Paint& paint);
  void WriteLine(std::string_view text, const Font& font, double left, double baseline, const Ink& ink);

  int width, height;
  Box clip;
  std::vector<uint32_t> pixels;
};

// Compared by identity: two pictures are the same when they are one object.
using Picture = std::shared_ptr<const Image>;

// Fonts. A face that was never added is drawn in the substitute, which is always there.
bool AddFont(const std::string& path);  // its face is known from now on; false: not a font file
void RemoveFont(const std::string& path);
std::string RealFace(const std::string& face);  // the face itself once it was added, else "substitute"
double TextWidth(std::string_view text, const std::string& face, double size, bool bold);  // twips, blanks included

}  // namespace platform
