/*
 * Draws shapes, text and other images into a picture in memory. Callers give colours with red in
 * the lowest byte and transparency in the highest; pixels hold alpha in the highest byte, then
 * red, green and blue already multiplied by it. ToPixel and At convert between the two. Fill,
 * Outline and Line build a Shape, which Render passes to FreeType; that calls DrawSpans back with
 * covered runs, coloured by an Ink. Text and images skip the shapes and go to the pixels directly.
 * The clip box bounds them all and keeps writes inside the memory.
 */
#include "platform/image.h"

#include <png.h>

#include <algorithm>
#include <cmath>

#include "platform/files.h"
#include "platform/font.h"

#include FT_STROKER_H

namespace platform {
namespace {

// All four bytes of a pixel times amount / 255, rounded.
uint32_t Scaled(uint32_t pixel, uint32_t amount) {
  // Two bytes are handled at once, each with 16 bits of room: 255 * 255 + 128 still fits, so
  // nothing carries into the neighbour. Adding the high byte before the shift makes this a rounded
  // division by 255: 200 * 100 + 128 = 20128, plus 78 is 20206, and shifted by 8 gives 78.
  uint32_t redBlue = (pixel & 0xFF00FF) * amount + 0x800080;
  uint32_t alphaGreen = (pixel >> 8 & 0xFF00FF) * amount + 0x800080;
  redBlue = (redBlue + (redBlue >> 8 & 0xFF00FF)) >> 8 & 0xFF00FF;
  // These bytes were shifted down by 8 beforehand, so the result is already in its final place and
  // only needs the mask.
  alphaGreen = (alphaGreen + (alphaGreen >> 8 & 0xFF00FF)) & 0xFF00FF00;
  return redBlue | alphaGreen;
}

// Expects colour already multiplied by alpha. No part of above may exceed its alpha; then each sum
// stays within 255 and no byte spills into the next.
void Blend(uint32_t& below, uint32_t above) {
  below = above + Scaled(below, 255 - (above >> 24));
}

// Swaps red and blue, turns transparency into alpha and multiplies the colour by it. Opaque red
// 0x000000FF becomes 0xFFFF0000; with transparency 0x80 the factor is 127 and the pixel
// 0x7F7F0000.
uint32_t ToPixel(uint32_t colour) {
  const uint32_t swapped = (colour & 0xFF) << 16 | (colour & 0xFF00) | (colour >> 16 & 0xFF);
  return Scaled(0xFF000000 | swapped, 255 - (colour >> 24));
}

}  // namespace

// A paint made ready: the pixel that it gives at a place.
class Ink {
 public:
  explicit Ink(const Paint& paint) : plain(paint.first == paint.last), pixel(ToPixel(paint.first)) {
    if (plain) return;
    // Colours are mixed before they are multiplied by alpha. The table is filled only for a paint
    // of two colours, and At doesn't touch it otherwise.
    for (int i = 0; i < kSteps; ++i) run[i] = ToPixel(Mixed(paint.first, paint.last, i / (kSteps - 1.0)));
    const double dx = paint.to.x - paint.from.x, dy = paint.to.y - paint.from.y;
    // This is the squared length. The lower bound avoids a division by zero when both points
    // coincide; the steps are then 0 and the first colour is used throughout.
    const double length = std::max(dx * dx + dy * dy, 1e-9);
    acrossX = dx / length * (kSteps - 1);
    acrossY = dy / length * (kSteps - 1);
    // Shifts the scale so that the starting point gives step 0 and the end point step 255.
    start = -(paint.from.x * acrossX + paint.from.y * acrossY);
  }

  bool SameAlongRow() const { return plain || acrossX == 0; }

  uint32_t At(int x, int y) const {
    if (plain) return pixel;
    // Projects the pixel's centre onto the line between the points. From (0, 0) to (100, 0) a
    // column adds 2.55 steps, so x = 50 gives 128.8 and entry 129. Places beyond either end take
    // the colour of that end.
    const double step = start + (x + 0.5) * acrossX + (y + 0.5) * acrossY;
    return run[static_cast<int>(std::clamp(step, 0.0, kSteps - 1.0) + 0.5)];
  }

 private:
  static constexpr int kSteps = 256;

  static uint32_t Mixed(uint32_t first, uint32_t last, double part) {
    uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8) {
      const double from = first >> shift & 0xFF, to = last >> shift & 0xFF;
      mixed |= static_cast<uint32_t>(std::lround(from + (to - from) * part)) << shift;
    }
    return mixed;
  }

  bool plain;
  uint32_t pixel, run[kSteps];
  double acrossX = 0, acrossY = 0, start = 0;
};

// A shape of straight lines and curves, in pixels, y downwards.
class Shape {
 public:
  void Corner(Point at) { Add(at, FT_CURVE_TAG_ON); }
  // Continues from the last point added, so a corner or another curve has to come first.
  void Curve(Point control1, Point control2, Point to) {
    Add(control1, FT_CURVE_TAG_CUBIC);
    Add(control2, FT_CURVE_TAG_CUBIC);
    Add(to, FT_CURVE_TAG_ON);
  }
  // FreeType wants the index of a contour's last point, not a count, so the points must have been
  // added before.
  void Close() { ends.push_back(static_cast<short>(points.size() - 1)); }

  void RoundedRect(const Rect& area, double radius) {
    const double left = area.left, top = area.top, right = left + area.width, bottom = top + area.height;
    // At most half the shorter side: a radius of 50 on 100 by 20 becomes 10. Both sides must be
    // positive here, or the upper limit would fall below the lower one. A negative radius gives
    // square corners.
    const double r = std::clamp(radius, 0.0, std::min(area.width, area.height) / 2);
    if (r <= 0) {
      for (Point corner : {Point{left, top}, {right, top}, {right, bottom}, {left, bottom}}) Corner(corner);
      return Close();
    }
    // The distance of the control points from the corner. With r = 10 it is 4.477, so each lies
    // 5.523 from the end of its straight side.
    const double k = r * (1 - 0.5523);  // a cubic curve this flat comes nearest to a quarter of a circle
    Corner({left + r, top});
    Corner({right - r, top});
    Curve({right - k, top}, {right, top + k}, {right, top + r});
    Corner({right, bottom - r});
    Curve({right, bottom - k}, {right - k, bottom}, {right - r, bottom});
    Corner({left + r, bottom});
    Curve({left + k, bottom}, {left, bottom - k}, {left, bottom - r});
    Corner({left, top + r});
    Curve({left, top + k}, {left + k, top}, {left + r, top});
    Close();
  }

  // Turns the line through the corners so far into the shape of a pen's stroke along it.
  void Stroke(double thickness) {
    FT_Outline line = Outline();
    FT_Stroker stroker = nullptr;
    if (FT_Stroker_New(FontLibrary(), &stroker) != 0) return;
    // The stroker takes half the thickness, in 1/64 pixel: a thickness of 3 gives 96, which is 1.5
    // pixels.
    FT_Stroker_Set(stroker, std::lround(thickness * 32), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_UInt pointCount = 0, contourCount = 0;
    // Marked as open, so the last corner isn't joined to the first. The line refers to the arrays
    // of this shape, so it has to be parsed before they are overwritten below.
    FT_Stroker_ParseOutline(stroker, &line, true);
    FT_Stroker_GetCounts(stroker, &pointCount, &contourCount);
    points.assign(pointCount, {});
    tags.assign(pointCount, 0);
    ends.assign(contourCount, 0);
    // Taken anew, because resizing may have moved the arrays. The export appends after the counts
    // it finds, hence the zeros.
    FT_Outline stroke = Outline();
    stroke.n_points = stroke.n_contours = 0;  // filled by the export
    FT_Stroker_Export(stroker, &stroke);
    FT_Stroker_Done(stroker);
  }

  // Good as long as the shape stays as it is.
  FT_Outline Outline() {
    FT_Outline outline{};
    outline.n_contours = static_cast<short>(ends.size());
    outline.n_points = static_cast<short>(points.size());
    outline.points = points.data();
    outline.tags = tags.data();
    outline.contours = ends.data();
    // Without even-odd, areas covered twice in the same direction stay filled, such as where a
    // stroke crosses itself.
    outline.flags = hollow ? FT_OUTLINE_EVEN_ODD_FILL : FT_OUTLINE_NONE;
    return outline;
  }

  bool hollow = false;  // a contour inside another one is a hole

 private:
  void Add(Point at, int tag) {
    constexpr double kMost = 16000;  // pixels; the rasteriser counts in 16 bits
    // FreeType counts in 1/64 pixel: 10.5 becomes 672.
    points.push_back(
        {std::lround(std::clamp(at.x, -kMost, kMost) * 64), std::lround(std::clamp(at.y, -kMost, kMost) * 64)});
    tags.push_back(static_cast<char>(tag));
  }

  std::vector<FT_Vector> points;
  std::vector<char> tags;
  std::vector<short> ends;
};

namespace {

// What DrawSpans needs, passed through FreeType's user pointer. It owns nothing, so pixels and ink
// must outlive the rendering.
struct Target {
  uint32_t* pixels;
  int width;
  const Ink& ink;
};

// Called by FreeType with the covered runs of a row. There is no bounds check here: the clip box
// given in Render keeps the runs inside. Shapes have y downwards, so y is the row as it stands.
void DrawSpans(int y, int count, const FT_Span* spans, void* user) {
  const Target& target = *static_cast<Target*>(user);
  uint32_t* row = target.pixels + static_cast<ptrdiff_t>(y) * target.width;
  for (const FT_Span* span = spans; span != spans + count; ++span) {
    const int end = span->x + span->len;
    if (!target.ink.SameAlongRow()) {
      for (int x = span->x; x < end; ++x) Blend(row[x], Scaled(target.ink.At(x, y), span->coverage));
      continue;
    }
    const uint32_t pixel = Scaled(target.ink.At(span->x, y), span->coverage);
    // Reached only with full coverage and opaque ink; nothing below shows through, so the run can
    // be overwritten.
    if (pixel >> 24 == 255) {
      std::fill(row + span->x, row + end, pixel);
    } else {
      for (int x = span->x; x < end; ++x) Blend(row[x], pixel);
    }
  }
}

// For one pixel of a stretched row or column: the first pixel of the source that shares in it, and the shares.
struct Shares {
  int first;
  std::vector<float> weights;
};

// Shares out the source pixels by a triangle around each target pixel's centre. Enlarging, it
// reaches one source pixel to both sides; shrinking, it widens so that none is skipped. Four
// pixels onto two: the first centre is 1, the reach 2, and pixels 0 to 2 weigh 0.75, 0.75 and
// 0.25, scaled to 3/7, 3/7 and 1/7.
std::vector<Shares> Stretch(double from, double length, int limit, int count) {
  const double scale = length / count, reach = std::max(scale, 1.0);
  std::vector<Shares> all(count);
  for (int i = 0; i < count; ++i) {
    const double centre = from + (i + 0.5) * scale;
    const int first = std::clamp(static_cast<int>(std::floor(centre - reach)), 0, limit - 1);
    const int last = std::clamp(static_cast<int>(std::ceil(centre + reach)), first + 1, limit);
    all[i].first = first;
    double sum = 0;
    for (int at = first; at < last; ++at) {
      const double weight = std::max(0.0, 1 - std::abs(at + 0.5 - centre) / reach);
      all[i].weights.push_back(static_cast<float>(weight));
      sum += weight;
    }
    // The centre lies too far outside the source for any share, so the nearest edge pixel counts
    // alone.
    if (sum <= 0) {
      all[i].weights.assign(1, 1);
    } else {
      // At an edge part of the triangle is cut off; without this the picture would fade there.
      for (float& weight : all[i].weights) weight /= static_cast<float>(sum);
    }
  }
  return all;
}

}  // namespace

Image::Image(int width, int height) : width(std::max(width, 1)), height(std::max(height, 1)) {
  // The bare names are the arguments, not yet raised to 1. New pixels are 0, fully transparent.
  pixels.resize(static_cast<size_t>(this->width) * this->height);
  Unclip();
}

uint32_t Image::At(int x, int y) const {
  constexpr uint32_t kInvisible = 0xFF000000;
  if (x < 0 || y < 0 || x >= width || y >= height) return kInvisible;
  const uint32_t pixel = pixels[static_cast<size_t>(y) * width + x], alpha = pixel >> 24;
  if (alpha == 0) return kInvisible;
  // Divides the alpha out again, rounded: 0x7F7F0000 gives back 0x800000FF. The limit keeps a
  // colour part greater than its alpha within its byte.
  const auto whole = [&](int shift) {
    return std::min<uint32_t>(((pixel >> shift & 0xFF) * 255 + alpha / 2) / alpha, 255);
  };
  return (255 - alpha) << 24 | whole(0) << 16 | whole(8) << 8 | whole(16);
}

Image::Box Image::Inside(const Rect& area) const {
  const auto whole = [](double value, int low, int high) {
    return static_cast<int>(std::lround(std::clamp<double>(value, low, high)));
  };
  Box box;
  box.left = whole(area.left, clip.left, clip.right);
  box.top = whole(area.top, clip.top, clip.bottom);
  box.right = whole(area.left + area.width, box.left, clip.right);
  box.bottom = whole(area.top + area.height, box.top, clip.bottom);
  return box;
}

void Image::Clip(const Rect& area) {
  // Inside limits to the current clip, so without this a new clip could only shrink the old one.
  Unclip();
  clip = Inside(area);
}

void Image::Unclip() {
  clip = {0, 0, width, height};
}

// Makes the pixels transparent instead of blending, on whole pixels and within the clip.
void Image::Clear(const Rect& area) {
  const Box box = Inside(area);
  for (int y = box.top; y < box.bottom; ++y) {
    std::fill_n(pixels.begin() + static_cast<ptrdiff_t>(y) * width + box.left, box.right - box.left, 0);
  }
}

void Image::Fill(const Rect& area, const Paint& paint, double radius) {
  if (area.width <= 0 || area.height <= 0) return;
  Shape shape;
  shape.RoundedRect(area, radius);
  Render(shape, paint);
}

void Image::Outline(const Rect& area, double thickness, const Paint& paint, double radius) {
  // The borders would meet and leave no inside, as with a height of 10 and a thickness of 5.
  if (area.width <= 2 * thickness || area.height <= 2 * thickness) return Fill(area, paint, radius);
  Shape shape;
  // Both contours run the same way round, so without this the inside would be filled too.
  shape.hollow = true;
  shape.RoundedRect(area, radius);
  const Rect inner{area.left + thickness, area.top + thickness, area.width - 2 * thickness,
                   area.height - 2 * thickness};
  // The smaller radius keeps the border equally thick round the corners.
  shape.RoundedRect(inner, radius - thickness);
  Render(shape, paint);
}

void Image::Line(const std::vector<Point>& points, double thickness, const Paint& paint) {
  if (points.size() < 2 || thickness <= 0) return;
  Shape shape;
  for (Point point : points) shape.Corner(point);
  // The stroker works on contours, so even an open line needs its end recorded.
  shape.Close();
  shape.Stroke(thickness);
  Render(shape, paint);
}

void Image::Render(Shape& shape, const Paint& paint) {
  if (clip.left >= clip.right || clip.top >= clip.bottom) return;
  const Ink ink(paint);
  Target target{pixels.data(), width, ink};
  FT_Outline outline = shape.Outline();
  FT_Raster_Params parameters{};
  parameters.flags = FT_RASTER_FLAG_AA | FT_RASTER_FLAG_DIRECT | FT_RASTER_FLAG_CLIP;
  parameters.gray_spans = DrawSpans;
  parameters.user = &target;
  // In direct mode FreeType doesn't know the size of the picture; this box is what keeps DrawSpans
  // within the pixels.
  parameters.clip_box = {clip.left, clip.top, clip.right, clip.bottom};
  FT_Outline_Render(FontLibrary(), &outline, &parameters);
}

void Image::Draw(const Image& source, Point at) {
  const int left = static_cast<int>(std::lround(at.x)), top = static_cast<int>(std::lround(at.y));
  const int first = std::max(left, clip.left), last = std::min(left + source.width, clip.right);
  for (int y = std::max(top, clip.top); y < std::min(top + source.height, clip.bottom); ++y) {
    // Shifted by left, so that the same x serves for source and target.
    const uint32_t* from = source.pixels.data() + static_cast<ptrdiff_t>(y - top) * source.width - left;
    uint32_t* to = pixels.data() + static_cast<ptrdiff_t>(y) * width;
    for (int x = first; x < last; ++x) {
      const uint32_t pixel = from[x];
      // Both shortcuts give just what Blend would: opaque pixels replace, empty ones change
      // nothing.
      if (pixel >> 24 == 255) {
        to[x] = pixel;
      } else if (pixel != 0) {
        Blend(to[x], pixel);
      }
    }
  }
}

// Stretches in two passes: for each target row the source rows are summed into one line, then that
// line is summed for each column. As colours are multiplied by alpha, transparent pixels don't
// tint their neighbours. The result is built apart and then drawn, so clipping and blending happen
// in the other Draw.
void Image::Draw(const Image& source, const Rect& from, const Rect& to) {
  const int left = static_cast<int>(std::lround(to.left)), top = static_cast<int>(std::lround(to.top));
  const int columns = static_cast<int>(std::lround(to.left + to.width)) - left;
  const int rows = static_cast<int>(std::lround(to.top + to.height)) - top;
  if (columns <= 0 || rows <= 0 || from.width <= 0 || from.height <= 0) return;

  const std::vector<Shares> across = Stretch(from.left, from.width, source.width, columns);
  const std::vector<Shares> down = Stretch(from.top, from.height, source.height, rows);
  Image stretched(columns, rows);
  std::vector<float> line(static_cast<size_t>(source.width) * 4);
  for (int y = 0; y < rows; ++y) {
    std::fill(line.begin(), line.end(), 0.0F);
    for (size_t i = 0; i < down[y].weights.size(); ++i) {
      const uint32_t* pixel = source.pixels.data() + (down[y].first + i) * source.width;
      const float weight = down[y].weights[i];
      for (size_t at = 0; at < line.size(); at += 4, ++pixel) {
        for (int part = 0; part < 4; ++part) line[at + part] += weight * static_cast<float>(*pixel >> 8 * part & 0xFF);
      }
    }
    for (int x = 0; x < columns; ++x) {
      // The half rounds when the sum is cut down to a whole number. The weights add up to 1, so a
      // sum stays below 256.
      float sums[4] = {0.5F, 0.5F, 0.5F, 0.5F};
      const float* part = line.data() + static_cast<ptrdiff_t>(across[x].first) * 4;
      for (float weight : across[x].weights) {
        for (float& sum : sums) sum += weight * *part++;
      }
      uint32_t& pixel = stretched.pixels[static_cast<size_t>(y) * columns + x];
      for (int i = 0; i < 4; ++i) pixel |= static_cast<uint32_t>(sums[i]) << 8 * i;
    }
  }
  Draw(stretched, {static_cast<double>(left), static_cast<double>(top)});
}

void Image::Write(std::string_view text, const std::string& face, double size, Point at, const Paint& paint, bool bold,
                  Align alignment, double pitch) {
  const Font font(face, size, bold, pitch);
  double left = at.x;
  if (alignment == Align::right) left -= font.Width(text);
  if (alignment == Align::centre) left -= font.Width(text) / 2;
  // The given point is at the top of the line, while glyphs stand on the baseline.
  WriteLine(text, font, left, at.y + font.Ascent(), Ink(paint));
}

void Image::Write(std::string_view text, const std::string& face, double size, const Rect& area, const Paint& paint,
                  bool bold) {
  const Font font(face, size, bold);
  const Ink ink(paint);
  const double pitch = font.CapitalHeight() * 1.6;
  const auto further = std::count(text.begin(), text.end(), '\n');
  // Centres the block from the top of the first line's capitals to the last baseline. With a
  // height of 100, capitals of 10 and one line break, the pitch is 16 and the baselines lie at 47
  // and 63, leaving 37 above and below.
  double baseline = area.top + (area.height + font.CapitalHeight() - pitch * static_cast<double>(further)) / 2;
  // Equality lets an empty text or one ending in a line break have its empty last line; after the
  // last line begin is past the size and the loop ends.
  for (size_t begin = 0; begin <= text.size(); baseline += pitch) {
    const std::string_view line = text.substr(begin, text.find('\n', begin) - begin);
    WriteLine(line, font, area.left + (area.width - font.Width(line)) / 2, baseline, ink);
    begin += line.size() + 1;
  }
}

void Image::WriteLine(std::string_view text, const Font& font, double left, double baseline, const Ink& ink) {
  for (char code : text) {
    // The pen itself stays unrounded, so errors don't add up along the text. A pen at 10.3 gives
    // 41 quarters: pixel 10, quarter 1. Left of the picture it works too: -1 gives pixel -1,
    // quarter 3.
    const long quarters = std::lround(left * 4);
    left += font.Advance(code);
    // The picture is good only until the next call to the font, so the advance is taken before it.
    const GlyphPicture& glyph = font.Glyph(code, static_cast<int>(quarters & 3));
    const int x0 = static_cast<int>(quarters >> 2) + glyph.left;
    const int y0 = static_cast<int>(std::lround(baseline)) + glyph.top;
    const int first = std::max(x0, clip.left), last = std::min(x0 + glyph.width, clip.right);
    for (int y = std::max(y0, clip.top); y < std::min(y0 + glyph.height, clip.bottom); ++y) {
      const uint8_t* coverage = glyph.coverage.data() + static_cast<ptrdiff_t>(y - y0) * glyph.width - x0;
      uint32_t* row = pixels.data() + static_cast<ptrdiff_t>(y) * width;
      for (int x = first; x < last; ++x) {
        if (coverage[x] != 0) Blend(row[x], Scaled(ink.At(x, y), coverage[x]));
      }
    }
  }
}

bool Image::SavePng(const std::string& path) const {
  std::vector<uint8_t> bytes;
  bytes.reserve(pixels.size() * 4);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      // At has divided the alpha out, as PNG wants it, and gives transparency, which is turned
      // back into alpha below.
      const uint32_t colour = At(x, y);
      for (int shift : {0, 8, 16}) bytes.push_back(static_cast<uint8_t>(colour >> shift));
      bytes.push_back(static_cast<uint8_t>(255 - (colour >> 24)));
    }
  }
  png_image png{};
  // Without the version libpng refuses the structure.
  png.version = PNG_IMAGE_VERSION;
  png.width = static_cast<png_uint_32>(width);
  png.height = static_cast<png_uint_32>(height);
  png.format = PNG_FORMAT_RGBA;
  return png_image_write_to_file(&png, Native(path).c_str(), 0, bytes.data(), 0, nullptr) != 0;
}

}  // namespace platform
