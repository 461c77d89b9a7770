/*
 * Measures and draws text with FreeType, using the compiled-in display font and fonts added from
 * files. A Font holds an index into the shared Faces plus size, weight and pitch; its measures
 * come from values in em that Take stores once per face. Glyph renders a picture on first use and
 * keeps it in drawn, whose key packs what the picture depends on. Faces are shared between Fonts
 * and hold one size and one glyph slot, so an outline lasts until the next load.
 */
#include "platform/font.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fstream>
#include <iterator>
#include <memory>
#include <unordered_map>

#include FT_ADVANCES_H

#include "platform/files.h"
#include "platform/text.h"
#include "platform/window.h"

namespace platform {

// The display font, compiled in by the build.
extern const unsigned char kDisplayFont[];
extern const unsigned int kDisplayFontLength;

namespace {

constexpr unsigned kDotsPerInch = 96;
constexpr double kPixelsPerPoint = kDotsPerInch / 72.0;
constexpr double kWidestPitch = 1000;  // pixels; in sixteenths it fits its 14 bits of a glyph's key
constexpr size_t kMostGlyphs = 20000;  // some 3 MB; a window that is being resized asks for ever new sizes

struct LoadedFace {
  std::string name, path;
  std::string bytes;  // the file may be deleted while its face is in use
  FT_Face face = nullptr;
  int size = 0;  // as last set
  double ascent = 0, lineHeight = 0, capitalHeight = 0;
  std::array<double, 256> advances{};  // all in em
};

// Leaves the outline in the face's glyph slot. False: no glyph for this code.
bool LoadOutline(FT_Face face, char code, FT_Int32 flags) {
  // Glyph 0 is the font's mark for a missing character and counts as none here.
  const FT_UInt glyph = FT_Get_Char_Index(face, Unicode(code));
  return glyph != 0 && FT_Load_Glyph(face, glyph, flags) == 0 && face->glyph->format == FT_GLYPH_FORMAT_OUTLINE;
}

struct Faces {
  FT_Library library = nullptr;
  // The substitute first. A removed face leaves its place empty, since drawn glyphs are filed under these numbers.
  std::vector<std::unique_ptr<LoadedFace>> all;
  std::unordered_map<uint64_t, GlyphPicture> drawn;

  Faces() {
    FT_Init_FreeType(&library);
    auto loaded = std::make_unique<LoadedFace>();
    loaded->bytes.assign(reinterpret_cast<const char*>(kDisplayFont), kDisplayFontLength);
    Take(std::move(loaded));
    all[0]->name = "substitute";
  }

  bool Take(std::unique_ptr<LoadedFace> loaded) {
    const auto* bytes = reinterpret_cast<const FT_Byte*>(loaded->bytes.data());
    FT_Face& face = loaded->face;
    // FreeType reads from these bytes as long as the face lives and makes no copy. Passing on the
    // unique_ptr leaves them at their address.
    if (FT_New_Memory_Face(library, bytes, static_cast<FT_Long>(loaded->bytes.size()), 0, &face) != 0) return false;
    if (!FT_IS_SCALABLE(face)) {
      FT_Done_Face(face);
      return false;
    }
    loaded->name = face->family_name ? face->family_name : "";
    const double em = face->units_per_EM;
    loaded->ascent = face->ascender / em;
    loaded->lineHeight = face->height / em;
    if (LoadOutline(face, 'H', FT_LOAD_NO_SCALE)) loaded->capitalHeight = face->glyph->metrics.horiBearingY / em;
    for (int code = 0; code < 256; ++code) {
      FT_Fixed advance = 0;
      const FT_UInt glyph = FT_Get_Char_Index(face, Unicode(static_cast<char>(code)));
      if (FT_Get_Advance(face, glyph, FT_LOAD_NO_SCALE, &advance) == 0) loaded->advances[code] = advance / em;
    }
    all.push_back(std::move(loaded));
    return true;
  }

  int Find(const std::string& name) const {
    // Backwards, so that of two faces with one name the one added last wins. Place 0 is left out,
    // as 0 is also the answer for a name not found.
    for (size_t i = all.size() - 1; i > 0; --i) {
      if (all[i] && Same(all[i]->name, name)) return static_cast<int>(i);
    }
    return 0;
  }
};

Faces& TheFaces() {
  static Faces& faces = *new Faces;  // never destroyed: windows may still draw while the program ends
  return faces;
}

// The glyph's own advance and the pitch are pixels.
void FitToPitch(FT_Outline& outline, double advance, double pitch) {
  constexpr double kWidest = 1.5;
  if (pitch == 0 || advance == 0) return;
  // For an advance of 8 and a pitch of 16 the stretch stops at 1.5: the glyph grows to 12 and
  // moves right by 2 pixels, 128 in FreeType's 64ths, to stand in the middle.
  const double stretch = std::min(pitch / advance, kWidest);
  const FT_Matrix across{std::lround(stretch * 0x10000), 0, 0, 0x10000};
  FT_Outline_Transform(&outline, &across);
  FT_Outline_Translate(&outline, std::lround((pitch - stretch * advance) / 2 * 64), 0);
}

GlyphPicture DrawGlyph(FT_Face face, char code, bool bold, int quarter, double advance, double pitch) {
  GlyphPicture picture;
  // The light mode fits heights to whole pixels and leaves widths alone, so that columns stay in line.
  if (!LoadOutline(face, code, FT_LOAD_TARGET_LIGHT | FT_LOAD_FORCE_AUTOHINT)) return picture;
  FT_Outline& outline = face->glyph->outline;
  FitToPitch(outline, advance, pitch);
  if (bold) {
    // The strength is a twentieth of the em, in 64ths of a pixel: 64 for an em of 20 pixels, with
    // 21 for the height. Moving back by half keeps the thicker glyph centred.
    const FT_Pos strength = FT_MulFix(face->units_per_EM, face->size->metrics.y_scale) / 20;
    FT_Outline_EmboldenXY(&outline, strength, strength / 3);
    FT_Outline_Translate(&outline, -strength / 2, -strength / 6);
  }
  FT_Outline_Translate(&outline, quarter * 16, 0);
  if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return picture;
  const FT_Bitmap& bitmap = face->glyph->bitmap;
  picture.left = face->glyph->bitmap_left;
  // FreeType counts upwards from the baseline, the picture downwards.
  picture.top = -face->glyph->bitmap_top;
  picture.width = static_cast<int>(bitmap.width);
  picture.height = static_cast<int>(bitmap.rows);
  for (int row = 0; row < picture.height; ++row) {
    // Rows of the bitmap may be padded, so they are copied one by one without the padding.
    const unsigned char* from = bitmap.buffer + row * bitmap.pitch;
    picture.coverage.insert(picture.coverage.end(), from, from + picture.width);
  }
  return picture;
}

}  // namespace

// 12 points give a size of 768 64ths and an em of 16 pixels. em and pitch are computed from the
// member size, so it must be declared before them.
Font::Font(const std::string& face, double points, bool bold, double pitch)
    : index(TheFaces().Find(face)),
      size(FontSize(points)),
      em(size / 64.0 * kPixelsPerPoint),
      bold(bold),
      pitch(size > 0 && pitch > 0 ? std::min(pitch, kWidestPitch) : 0) {}

double Font::Ascent() const {
  return TheFaces().all[index]->ascent * em;
}

double Font::LineHeight() const {
  return TheFaces().all[index]->lineHeight * em;
}

double Font::CapitalHeight() const {
  return TheFaces().all[index]->capitalHeight * em;
}

double Font::Advance(char code) const {
  return pitch > 0 ? pitch : OwnAdvance(code);
}

double Font::OwnAdvance(char code) const {
  return TheFaces().all[index]->advances[static_cast<unsigned char>(code)] * em;
}

double Font::Width(std::string_view text) const {
  double width = 0;
  for (char code : text) width += Advance(code);
  return width;
}

const GlyphPicture& Font::Glyph(char code, int quarter) const {
  static const GlyphPicture none;
  if (size == 0) return none;
  Faces& faces = TheFaces();
  // Lowest first: 8 bits of code, 2 of quarter, 1 of bold, 16 of size, which is at most 64000,
  // then the pitch in sixteenths, and the index from bit 43. A quarter outside 0 to 3 would spill
  // into its neighbours and fetch the wrong picture.
  const uint64_t key = static_cast<uint64_t>(index) << 43 | static_cast<uint64_t>(pitch * 16) << 27 |
                       static_cast<uint64_t>(size) << 11 | static_cast<uint64_t>(bold) << 10 |
                       static_cast<uint64_t>(quarter) << 8 | static_cast<unsigned char>(code);
  auto found = faces.drawn.find(key);
  if (found != faces.drawn.end()) return found->second;

  // This ends the references given out before, so a caller should be done with a picture before it
  // asks for the next.
  if (faces.drawn.size() >= kMostGlyphs) faces.drawn.clear();
  LoadedFace& loaded = *faces.all[index];
  if (loaded.size != size) FT_Set_Char_Size(loaded.face, 0, size, kDotsPerInch, kDotsPerInch);
  loaded.size = size;
  return faces.drawn[key] = DrawGlyph(loaded.face, code, bold, quarter, OwnAdvance(code), pitch);
}

int FontSize(double points) {
  constexpr double kMost = 1000;  // points; keeps a mistaken size from asking for gigabytes
  return points > 0 ? static_cast<int>(std::floor(std::min(points, kMost) * 64)) : 0;
}

FT_Library FontLibrary() {
  return TheFaces().library;
}

FT_Outline* SubstituteOutline(char code, double& unitsPerEm) {
  FT_Face face = TheFaces().all[0]->face;
  unitsPerEm = face->units_per_EM;
  // The outline lives in the face's one glyph slot, in font units; the next load from the
  // substitute overwrites it.
  return LoadOutline(face, code, FT_LOAD_NO_SCALE) ? &face->glyph->outline : nullptr;
}

bool AddFont(const std::string& path) {
  if (Length(path) < 0) return false;  // a folder could be opened, and reading it would throw
  std::ifstream file(Native(path), std::ios::binary);
  auto loaded = std::make_unique<LoadedFace>();
  loaded->path = path;
  loaded->bytes.assign(std::istreambuf_iterator<char>(file), {});
  return TheFaces().Take(std::move(loaded));
}

void RemoveFont(const std::string& path) {
  for (auto& loaded : TheFaces().all) {
    if (!loaded || loaded->path.empty() || !Same(loaded->path, path)) continue;
    // The face goes before the bytes it reads from. A Font that holds this index must not be used
    // afterwards, as its place is empty.
    FT_Done_Face(loaded->face);
    loaded.reset();
  }
}

std::string RealFace(const std::string& face) {
  return TheFaces().Find(face) > 0 ? face : TheFaces().all[0]->name;
}

double TextWidth(std::string_view text, const std::string& face, double size, bool bold) {
  return Font(face, size, bold).Width(text) * TwipsPerPixel;
}

}  // namespace platform
