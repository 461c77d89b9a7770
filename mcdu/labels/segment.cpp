/*
 * Splits page markup into fields and turns each into a Segment with its place, colour, size and
 * text. ReadSegments cuts the page at each "[", and ReadSegment strips the tag and then the codes,
 * so that only the text to be shown is left. SetColours has to run first, because ReadSegment
 * takes its colours from the shared labels state and dims them at once.
 */
#include "mcdu/labels/segment.h"

#include <algorithm>
#include <array>

#include "mcdu/labels/dimming.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"

namespace {

constexpr size_t kTagLength = 5, kCodeLength = 3;

int Digit(char character) {
  return character >= '0' && character <= '9' ? character - '0' : 0;
}

// "_5_" makes blanks where an editor would lose them.
void ReadSpaceCode(std::string& text) {
  const size_t at = text.find('_');
  // Only the first code of a field is read. "_5_" becomes five blanks; a character that is no
  // digit counts as 0, so the code just vanishes.
  if (at == text.npos || at + kCodeLength > text.size()) return;
  text.replace(at, kCodeLength, Digit(text[at + 1]), ' ');
}

void ReadSizeCodes(Segment& segment) {
  // Each pass erases the code it has read, known or not, so the loop ends. When several set the
  // size, the last one wins. "|lr" means large here, while "&lr" is a colour.
  for (size_t at; (at = segment.text.find('|')) != std::string::npos; segment.text.erase(at, kCodeLength)) {
    const std::string code = segment.text.substr(at + 1, 2);
    if (code == "lr") segment.sizeFactor = 1;
    if (code == "sm") segment.sizeFactor = kSmallText;
    if (code == "in") segment.innerFlush = true;
  }
}

struct ColourCode {
  std::string_view code;
  // A pointer to the member and not a value: the table is constant, while SetColours changes the
  // colours.
  int32_t LabelsState::*colour;
  bool whiteOnSecondary;  // shown white while the secondary plan is on display
};
constexpr std::array<ColourCode, 11> kColourCodes{{{"bl", &LabelsState::ColBlue, false},
                                                   {"lb", &LabelsState::ColLightBlue, false},
                                                   {"gr", &LabelsState::ColGreen, false},
                                                   {"lg", &LabelsState::ColGreen, false},
                                                   {"lr", &LabelsState::ColRed, true},
                                                   {"re", &LabelsState::ColRed, true},
                                                   {"or", &LabelsState::ColAmber, true},
                                                   {"am", &LabelsState::ColAmber, true},
                                                   {"db", &LabelsState::ColBlue, true},
                                                   {"ye", &LabelsState::ColYellow, true},
                                                   {"ma", &LabelsState::ColMagenta, true}}};

// Any other code, "in" and "wh" among them, leaves the text white.
void ReadColourCode(Segment& segment) {
  const size_t at = segment.text.find('&');
  if (at == std::string::npos || at + kCodeLength > segment.text.size()) return;
  const std::string code = segment.text.substr(at + 1, 2);
  segment.text.erase(at, kCodeLength);
  segment.hasColourCode = true;
  for (const ColourCode& known : kColourCodes)
    if (known.code == code && !(known.whiteOnSecondary && side.ShowSecondary))
      segment.colour = setBrite(labels.*known.colour);
}

}  // namespace

Segment ReadSegment(std::string_view markup) {
  Segment segment;
  if (markup.size() < kTagLength) return segment;
  segment.colour = setBrite(labels.ColWhite);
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

std::vector<Segment> ReadSegments(std::string_view page) {
  std::vector<Segment> segments;
  for (size_t at = page.find('['); at != page.npos;) {
    // At the last field next is npos, and substr cuts the huge length down to the end of the page.
    const size_t next = page.find('[', at + 1);
    segments.push_back(ReadSegment(page.substr(at, next - at)));
    at = next;
  }
  return segments;
}

void SetColours() {
  // Red is the lowest byte: kAmber has red 0xFF, green 0x99 and blue 0x33.
  constexpr int32_t kBlack = 0, kWhite = 0xFFFFFF, kCyan = 0xFFFF00, kMagenta = 0xFF00FF, kGreen = 0x00EE00,
                    kLightGreen = 0x00FF00, kRed = 0x0000FF, kAmber = 0x3399FF, kYellow = 0x00FFFF;
  const std::string& page = side.CurrentPage;
  const bool secondary = side.ShowSecondary && (page == "LEGS" || page == "INIT" || page == "INITB");
  // The order of the tests sets the precedence: a dark screen beats monochrome, and monochrome
  // beats the colours of the secondary plan.
  auto scheme = [&](int32_t normal, int32_t onSecondary) {
    if (screen.DarkScreen) return kBlack;
    if (settings.Monochrome) return kWhite;
    return secondary ? onSecondary : normal;
  };
  labels.ColWhite = scheme(kWhite, kWhite);
  labels.ColGreen = scheme(kGreen, kWhite);
  labels.ColBlue = scheme(kCyan, kCyan);
  labels.ColLightBlue = scheme(kCyan, kCyan);
  labels.ColRed = scheme(kRed, kWhite);
  labels.ColAmber = scheme(kAmber, kWhite);
  labels.ColYellow = scheme(kYellow, kWhite);
  labels.ColMagenta = scheme(kMagenta, kMagenta);
  labels.ColMark = scheme(kLightGreen, kLightGreen);
}
