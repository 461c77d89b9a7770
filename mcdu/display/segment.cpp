/*
 * Turns one tagged piece of markup into a Segment with selector, line, text, size and colour, and
 * fills the palette those colours come from. ReadSegment splits off the tag and passes the rest
 * through three readers, each of which cuts its own codes out of the text. SetColours has to run
 * before it whenever page, secondary plan, dark screen or monochrome changes, because a segment
 * takes its colour from the shared display state as it is read.
 */
#include "mcdu/display/segment.h"

#include <algorithm>
#include <array>

#include "mcdu/common/side.h"
#include "mcdu/display/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/brightness.h"

namespace {

constexpr size_t kTagLength = 5, kCodeLength = 3;
constexpr double kSmall = 0.7;  // of the large size

int Digit(char character) {
  return character >= '0' && character <= '9' ? character - '0' : 0;
}

// "_5_" makes blanks where an editor would lose them.
void ReadSpaceCode(std::string& text) {
  const size_t at = text.find('_');
  if (at == text.npos || at + kCodeLength > text.size()) return;
  text.replace(at, kCodeLength, Digit(text[at + 1]), ' ');
}

void ReadSizeCodes(Segment& segment) {
  // Each code is cut out after it is read, known or not, so the search always ends. The last size
  // wins: "|sm|lrA" gives a large "A".
  for (size_t at; (at = segment.text.find('|')) != std::string::npos; segment.text.erase(at, kCodeLength)) {
    const std::string code = segment.text.substr(at + 1, 2);
    if (code == "lr") segment.sizeFactor = 1;
    if (code == "sm") segment.sizeFactor = kSmall;
    if (code == "in") segment.innerFlush = true;
  }
}

struct ColourCode {
  std::string_view code;
  // A pointer to the member, not a colour, so the fixed table yields whatever SetColours stored
  // last.
  int32_t DisplayState::*colour;
  bool whiteOnSecondary;  // shown white while the secondary plan is on display
};
constexpr std::array<ColourCode, 11> kColourCodes{{{"bl", &DisplayState::ColBlue, false},
                                                   {"lb", &DisplayState::ColLightBlue, false},
                                                   {"gr", &DisplayState::ColGreen, false},
                                                   {"lg", &DisplayState::ColGreen, false},
                                                   {"lr", &DisplayState::ColRed, true},
                                                   {"re", &DisplayState::ColRed, true},
                                                   {"or", &DisplayState::ColAmber, true},
                                                   {"am", &DisplayState::ColAmber, true},
                                                   {"db", &DisplayState::ColBlue, true},
                                                   {"ye", &DisplayState::ColYellow, true},
                                                   {"ma", &DisplayState::ColMagenta, true}}};

// Any other code, "in" and "wh" among them, leaves the text white.
void ReadColourCode(Segment& segment) {
  const size_t at = segment.text.find('&');
  if (at == std::string::npos || at + kCodeLength > segment.text.size()) return;
  const std::string code = segment.text.substr(at + 1, 2);
  segment.text.erase(at, kCodeLength);
  // Set for an unknown code too. With the secondary plan shown, "&am" is cut out like any other
  // but finds no match below, and the text keeps the white that ReadSegment gave it.
  segment.hasColourCode = true;
  for (const ColourCode& known : kColourCodes)
    if (known.code == code && !(known.whiteOnSecondary && side.ShowSecondary))
      segment.colour = setBrite(display.*known.colour);
}

}  // namespace

Segment ReadSegment(std::string_view markup) {
  Segment segment;
  if (markup.size() < kTagLength) return segment;
  segment.colour = setBrite(display.ColWhite);
  // The title's tag would else read as an inner column's.
  segment.selector = markup.starts_with("[tit") ? "[tt" : markup.substr(0, 3);
  segment.line = Digit(markup[3]);
  segment.text = markup.substr(kTagLength);
  ReadSpaceCode(segment.text);
  ReadSizeCodes(segment);
  ReadColourCode(segment);
  std::replace(segment.text.begin(), segment.text.end(), ',', '.');
  return segment;
}

void SetColours() {
  constexpr int32_t kBlack = 0, kWhite = 0xFFFFFF, kCyan = 0xFFFF00, kMagenta = 0xFF00FF, kGreen = 0x00EE00,
                    kRed = 0x0000FF, kAmber = 0x3399FF, kYellow = 0x00FFFF;
  const std::string& page = side.CurrentPage;
  const bool secondary = side.ShowSecondary && (page == "LEGS" || page == "INIT" || page == "INITB");
  // Dark goes before monochrome and monochrome before the plan. On LEGS with the secondary plan
  // green becomes white, while blue and magenta stay as they are.
  auto scheme = [&](int32_t normal, int32_t onSecondary) {
    if (guidance.DarkScreen) return kBlack;
    if (lifecycle.Monochrome) return kWhite;
    return secondary ? onSecondary : normal;
  };
  display.ColWhite = scheme(kWhite, kWhite);
  display.ColGreen = scheme(kGreen, kWhite);
  display.ColBlue = scheme(kCyan, kCyan);
  display.ColLightBlue = scheme(kCyan, kCyan);
  display.ColRed = scheme(kRed, kWhite);
  display.ColAmber = scheme(kAmber, kWhite);
  display.ColYellow = scheme(kYellow, kWhite);
  display.ColMagenta = scheme(kMagenta, kMagenta);
}
