/*
 * Paints the panel into images, in pixels, from the places in a PanelPlan. PanelPicture lays down
 * the case first and then the glass, the keys and the dark lamps, since later fills cover earlier
 * ones. Pressed keys and lit lamps are small images of their own that are laid over the same
 * places, so the large picture stays as it is when one of them changes. PanelArtist does the
 * drawing for nearly all of them and measures edges, corners and shadows in the plan's unit, so
 * that they grow with the window.
 */
#include "mcdu/panel/face/panel_picture.h"

#include <algorithm>
#include <cmath>

namespace {

using platform::Image;
using platform::Paint;
using platform::Point;
using platform::Rect;

// The top byte is transparency, not opacity: 0 is solid. An opacity of 0.4 gives 0.6 * 255 = 153.
// Blue, green and red follow, with red in the lowest byte.
constexpr uint32_t Rgb(uint32_t red, uint32_t green, uint32_t blue, double opacity = 1) {
  return static_cast<uint32_t>((1 - opacity) * 255 + 0.5) << 24 | blue << 16 | green << 8 | red;
}
constexpr uint32_t Black(double opacity) {
  return Rgb(0, 0, 0, opacity);
}
constexpr uint32_t White(double opacity) {
  return Rgb(255, 255, 255, opacity);
}

struct Skin {
  uint32_t caseTop, caseBottom;  // colour of the case from top to bottom
  uint32_t keyTop, keyBottom;
};
constexpr Skin kGrey{Rgb(124, 132, 140), Rgb(94, 101, 109), Rgb(62, 66, 71), Rgb(38, 41, 45)};
constexpr Skin kBrown{Rgb(134, 118, 99), Rgb(101, 87, 71), Rgb(64, 60, 56), Rgb(40, 37, 34)};

constexpr char kFace[] = "zereriz";
constexpr uint32_t kLegend = Rgb(240, 240, 236);
constexpr uint32_t kUnlit = Rgb(24, 25, 27);
// An inch has 96 pixels or 72 points.
constexpr double kPointsPerPixel = 0.75;

Paint Downwards(const Rect& area, uint32_t top, uint32_t bottom) {
  return Paint(Point{0, area.top}, top, Point{0, area.top + area.height}, bottom);
}

Rect Grown(const Rect& area, double by) {
  return {area.left - by, area.top - by, area.width + 2 * by, area.height + 2 * by};
}

Rect Moved(const Rect& area, double across, double down) {
  return {area.left + across, area.top + down, area.width, area.height};
}

// One size for all legends of the panel, in pixels: two lines of five characters fit on a function key.
double LegendEm(const PanelPlan& layout) {
  // Relies on the plan holding at least one function key; the first one sets the size for all.
  const auto key = std::find_if(layout.keys.begin(), layout.keys.end(),
                                [](const PanelKey& key) { return key.style == KeyStyle::function; });
  // Five characters of half an em need 2.5 em, and 1.6 em are allowed for two lines. A key of 41
  // by 29 at unit 1 gives min(35 / 2.5, 21 / 1.6) = 13.1 pixels, so here the height decides.
  return std::min((key->face.width - 6 * layout.unit) / 2.5, (key->face.height - 8 * layout.unit) / 1.6);
}

// Holds references to the plan, the skin and the image, so all three must outlive it.
class PanelArtist {
 public:
  PanelArtist(const PanelPlan& layout, const Skin& skin, Image& image) : layout(layout), skin(skin), image(image) {}

  void Case() {
    const Rect all{0, 0, layout.width, layout.height};
    image.Fill(all, Downwards(all, skin.caseTop, skin.caseBottom));
    // Light falls from the upper left on a rounded edge.
    const double edge = std::max(1.0, std::round(1.5 * u));
    image.Fill({0, 0, layout.width, edge}, White(0.35));
    image.Fill({0, 0, edge, layout.height}, White(0.2));
    image.Fill({0, layout.height - edge, layout.width, edge}, Black(0.45));
    image.Fill({layout.width - edge, 0, edge, layout.height}, Black(0.3));
    for (double x : {11 * u, layout.width - 11 * u})
      for (double y : {11 * u, layout.height - 11 * u}) Screw({x, y});
  }

  void Glass(const Rect& area, double rim) {
    const Rect frame = Grown(area, rim);
    // The light copy lies one unit lower, and the frame then covers all but a thin strip of it,
    // which stays as a highlight along the lower edge.
    image.Fill(Moved(frame, 0, u), White(0.22), 5 * u);
    image.Fill(frame, Downwards(frame, Rgb(20, 21, 23), Rgb(46, 48, 51)), 5 * u);
    image.Fill(area, Rgb(0, 0, 0), 2 * u);
  }

  void Key(const PanelKey& key, bool pressed) {
    const Rect& face = key.face;
    // A key that is missing from this layout has an empty face and leaves no trace.
    if (face.width <= 0) return;
    const double radius = (key.style == KeyStyle::line ? 2.5 : 3.5) * u;
    // Only a key at rest throws a shadow. A pressed one has its gradients turned round instead,
    // and its image, no larger than the face, would have no room for a shadow.
    if (!pressed) {
      image.Fill(Moved(Grown(face, 0.8 * u), 0, 1.4 * u), Black(0.4), radius + u);
      image.Fill(Grown(face, 0.7 * u), Black(0.55), radius + 0.7 * u);
    }
    image.Fill(face,
               pressed ? Downwards(face, skin.keyBottom, skin.keyTop) : Downwards(face, skin.keyTop, skin.keyBottom),
               radius);
    image.Outline(face, std::max(1.0, u), Downwards(face, White(pressed ? 0.05 : 0.32), White(pressed ? 0.2 : 0.04)),
                  radius);
    if (key.style == KeyStyle::line) return Dash(face);
    Legend(key.legend, face);
  }

  // An annunciator that is off.
  void DarkLamp(const Rect& area, const std::string& text) {
    image.Fill(Moved(area, 0, u), White(0.2), 1.5 * u);
    image.Fill(area, kUnlit, 1.5 * u);
    Stack(text, area, White(0.2));
  }

  // The letters of an annunciator, one below the other.
  void Stack(const std::string& text, const Rect& area, uint32_t colour) {
    // The extra 0.6 leaves 0.3 of a pitch free above and below the letters. FAIL in 12 by 54
    // pixels has a pitch of 54 / 4.6 = 11.7, which would allow an em of 16.3, so the width limits
    // it to 12.
    const double pitch = area.height / (text.size() + 0.6), em = std::min(area.width, pitch / 0.72);
    for (size_t i = 0; i < text.size(); ++i) {
      const Rect cell{area.left, area.top + pitch * (i + 0.3), area.width, pitch};
      image.Write(text.substr(i, 1), kFace, em * kPointsPerPixel, cell, colour, true);
    }
  }

 private:
  void Screw(Point at) {
    const double radius = 4.5 * u;
    // A square whose corner radius is half its side comes out as a disc.
    auto disc = [&](double r, const Paint& paint) { image.Fill({at.x - r, at.y - r, 2 * r, 2 * r}, paint, r); };
    disc(radius + u, Black(0.35));
    disc(radius,
         Paint({at.x - radius, at.y - radius}, Rgb(176, 178, 180), {at.x + radius, at.y + radius}, Rgb(84, 86, 88)));
    const double arm = 0.55 * radius;
    image.Line({{at.x - arm, at.y - arm}, {at.x + arm, at.y + arm}}, 1.3 * u, Black(0.75));
  }

  // The mark of a line key.
  void Dash(const Rect& face) {
    // Rounding to whole pixels keeps the mark sharp: a face 29 wide at unit 1 gets a dash of 12 by
    // 2.
    const double length = std::round(0.42 * face.width), thickness = std::max(1.0, std::round(2 * u));
    image.Fill({face.left + std::round((face.width - length) / 2), face.top + std::round((face.height - thickness) / 2),
                length, thickness},
               kLegend);
  }

  void Legend(const std::string& legend, const Rect& face) {
    const double em = LegendEm(layout), pitch = 0.84 * em;
    const size_t end = legend.find('\n');
    const double points = em * kPointsPerPixel;
    // A legend without a break is centred. Otherwise its two parts move half a pitch up and down
    // from the centre; the first part may be empty, which leaves the upper half free.
    if (end == legend.npos) return image.Write(legend, kFace, points, face, kLegend, true);
    image.Write(legend.substr(0, end), kFace, points, Moved(face, 0, -pitch / 2), kLegend, true);
    image.Write(legend.substr(end + 1), kFace, points, Moved(face, 0, pitch / 2), kLegend, true);
  }

  const PanelPlan& layout;
  const Skin& skin;
  Image& image;
  // Must stay declared after layout, because members are initialised in the order of their
  // declaration.
  const double u = layout.unit;
};

Image Blank(const Rect& size) {
  return Image(static_cast<int>(size.width), static_cast<int>(size.height));
}

}  // namespace

platform::Picture PanelPicture(const PanelPlan& layout, bool grey) {
  auto picture = std::make_shared<Image>(static_cast<int>(layout.width), static_cast<int>(layout.height));
  PanelArtist artist(layout, grey ? kGrey : kBrown, *picture);
  artist.Case();
  artist.Glass(layout.annunciators, 1.5 * layout.unit);
  artist.Glass(layout.screen, 3 * layout.unit);
  for (const PanelKey& key : layout.keys) artist.Key(key, false);
  artist.DarkLamp(layout.failLamp, "FAIL");
  artist.DarkLamp(layout.fmgcLamp, "FMGC");
  artist.DarkLamp(layout.menuLamp, "MCDU MENU");
  // Comes after the keys, because this bar lies on the face of EXEC and would be covered by it.
  picture->Fill(layout.execLamp, kUnlit, layout.unit);
  return picture;
}

platform::Picture PressedKeyPicture(const PanelPlan& layout, const PanelKey& key, bool grey) {
  auto picture = std::make_shared<Image>(Blank(key.face));
  PanelKey moved = key;
  // The image holds just this face, so the key moves to the origin. The legend's size still comes
  // from the whole plan and so matches the key at rest beneath.
  moved.face.left = moved.face.top = 0;
  PanelArtist(layout, grey ? kGrey : kBrown, *picture).Key(moved, true);
  return picture;
}

platform::Picture LampPicture(const PanelPlan& layout, const Rect& place, const std::string& text, uint32_t colour) {
  auto picture = std::make_shared<Image>(Blank(place));
  const Rect all{0, 0, place.width, place.height};
  // Same ground and corners as in DarkLamp, so that the lit picture covers the dark letters.
  picture->Fill(all, kUnlit, 1.5 * layout.unit);
  PanelArtist(layout, kGrey, *picture).Stack(text, all, colour);
  return picture;
}

platform::Picture LightBarPicture(const Rect& place, uint32_t colour) {
  auto picture = std::make_shared<Image>(Blank(place));
  const Rect all{0, 0, place.width, place.height};
  picture->Fill(all, colour, place.height / 4);
  return picture;
}
