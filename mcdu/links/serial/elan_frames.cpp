/*
 * Turns the labels' texts directly into byte frames for a cockpit unit, without the grid of the
 * screen model. A frame opens with '#' and closes with '$', each followed by the frame number, and
 * carries cursor, size and colour codes between its texts. Size and colour are sent when they
 * change, so the order of the texts matters; in each row a left text as wide as the screen goes
 * first and the others are laid over it. The frame number and the last told size outlive a frame,
 * while the last colour belongs to one.
 */
#include "mcdu/links/serial/elan_frames.h"

#include <algorithm>
#include <array>
#include <string_view>
#include <utility>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/labels/dimming.h"
#include "mcdu/labels/markup.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/screen_model.h"
#include "mcdu/links/unit_text.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/side.h"

namespace {

constexpr char kTextBegins = 0x02, kTextEnds = 0x03, kCursor = 0x11, kClearScreen = 0x13, kSize = 0x14, kColour = 0x1B;
constexpr char kWhite = 7;
// Entry bracket, entry box, degree mark and the four arrows.
constexpr std::string_view kSymbols = "`\b\xB0}{^$", kGlyphs = "[\x18\x17\x13\x12\x10\x11";

// The values go out as bytes after kSize.
enum Size : char { small = 1, large = 2 };
enum class Align { left, centre, right };

char ElanFrameToggle = 0;
// The size codes that NewScreen and Addition write themselves are not noted here, so the first
// large text may repeat the code.
Size toldSize = small;  // as the records last told it

// Cuts a longer text and fills a shorter one with blanks.
std::string Fitted(std::string text, size_t length) {
  text.resize(length, ' ');
  return text;
}

bool Blank(const ScreenField& field) {
  return TrimEnd(field->Text()).empty();
}

int Length(const ScreenField& field) {
  return static_cast<int>(field->Text().size());
}

// Of colours that are equal the unit takes the last code. Where the palette is all white, white it must stay.
std::string ColourCodes(int32_t colour) {
  if (colour == setBrite(labels.ColWhite)) return {kColour, kWhite};
  const std::array<std::pair<int32_t, char>, 7> palette{{{labels.ColLightBlue, 3},
                                                         {labels.ColBlue, 1},
                                                         {labels.ColRed, 4},
                                                         {labels.ColAmber, 8},
                                                         {labels.ColYellow, 6},
                                                         {labels.ColGreen, 2},
                                                         {labels.ColMagenta, 5}}};
  std::string codes;
  // Every entry that matches adds its code, so the order of the table decides: if amber and green
  // are set alike, 8 is followed by 2 and the unit shows green. A colour outside the palette gives
  // no code, and the one in force stays.
  for (const auto& [value, code] : palette)
    if (setBrite(value) == colour) codes += {kColour, code};
  return codes;
}

class Frame {
 public:
  // A new screen has the next number, and begins in large white characters.
  static Frame NewScreen(bool clear) {
    // Must change before the frame is made, since the constructor already puts the number behind
    // '#'. It alternates between 0 and 1.
    ElanFrameToggle = static_cast<char>(1 - ElanFrameToggle);
    Frame frame;
    if (clear) frame.bytes += kClearScreen;
    // ElanLastColour stays 0 in spite of this white, so the first text with a colour of its own
    // still sends its code.
    frame.bytes += {kColour, kWhite, kSize, large};
    return frame;
  }
  // Belongs to the screen already shown: the number stays, and no colour is told.
  static Frame Addition() {
    Frame frame;
    frame.bytes += {kSize, large};
    return frame;
  }

  void TellSize(Size size) {
    bytes += {kSize, size};
    toldSize = size;
  }

  void Put(int column, int row, const std::string& text) {
    bytes += std::string{kCursor, static_cast<char>(column), static_cast<char>(row), kTextBegins} + text + kTextEnds;
  }

  // A text with its symbols, size and colour; colour 0 keeps the one in force. Only Align::left takes the column. A
  // text that would begin left of column 0 is left out.
  void ElanText(int column, int row, uint32_t colour, Align align, Size size, std::string text) {
    constexpr std::string_view kMargin = "     ";
    // Five trailing blanks are dropped, so such a text moves to the right edge: "1234" with five
    // blanks behind it begins at column 21, not 16. A text of just these five blanks stays as it
    // is.
    if (align == Align::right && text.size() > kMargin.size() && text.ends_with(kMargin))
      text.resize(text.size() - kMargin.size());
    const int length = static_cast<int>(text.size());
    if (align == Align::centre) column = kScreenColumns / 2 - length / 2;
    if (align == Align::right) column = kScreenColumns + 1 - length;
    // Comes before the codes, so a text left out changes neither the size nor the colour in force.
    // A right-aligned text may have 25 characters, which begin at column 0.
    if (column < 0) return;
    if (size != toldSize) TellSize(size);
    // The test for 0 comes first, so a text without a colour does not disturb the remembered one.
    if (colour != 0 && colour != std::exchange(ElanLastColour, colour))
      bytes += ColourCodes(static_cast<int32_t>(colour));
    Put(column, row, UnitText(text, kSymbols, kGlyphs));
  }

  // Repeats the number of the opening, as it does not change while a frame is being filled.
  std::string End() const { return bytes + '$' + ElanFrameToggle; }

 private:
  std::string bytes{'#', ElanFrameToggle};
  uint32_t ElanLastColour = 0;
};

// Where the middle texts of a row begin; the left and right ones need no entry.
struct Columns {
  int centre, inner;
};

Columns PageColumns() {
  if (side.CurrentPage == "LEGS") return {9, 15};
  if (side.CurrentPage == "PERF") return {7, 10};
  return {6, 17};
}

void PutTitleRow(Frame& frame, const ScreenFields& fields) {
  // Wipes the row, since a frame may be sent without clearing the screen.
  frame.Put(1, 1, std::string(kScreenColumns + 1, ' '));
  // Leading blanks count in the length but are not sent: a title of 10 characters, two of them
  // leading blanks, begins at column 7 with its first letter.
  frame.ElanText(Whole((kScreenColumns - Length(fields.title)) / 2.0), 1, fields.title->Colour(), Align::left, large,
                 std::string(TrimStart(fields.title->Text())));
  // Colour 0 leaves this text, and the page text after it, in the colour of the title.
  if (!Blank(fields.sl[0])) frame.ElanText(1, 1, 0, Align::left, large, fields.sl[0]->Text());
  if (!Blank(fields.page)) frame.ElanText(0, 1, 0, Align::right, large, std::string(TrimStart(fields.page->Text())));
}

void PutBottomRow(Frame& frame, const ScreenFields& fields) {
  // Put sends neither size nor colour, so the scratchpad appears in those the title row has left
  // in force.
  frame.Put(1, kScreenLines, UnitText(WithoutAmberCode(TrimEnd(fields.LScratch->Text()))));
  frame.ElanText(kScreenColumns - 1, kScreenLines, 0, Align::left, large, fields.UpDownText->Text());
}

// The left text fills its row, and so wipes out what stood there.
void PutLargeLine(Frame& frame, const ScreenFields& fields, int line, Columns columns) {
  const int row = 2 * line + 1;
  const auto put = [&](const ScreenField& field, int column, Align align, const std::string& text) {
    frame.ElanText(column, row, field->Colour(), align, field->Size() == fields.LScratch->Size() ? large : small, text);
  };
  const ScreenField &left = fields.tl[line], &further = fields.mr[line], &inner = fields.ti[line],
                    &centre = fields.tc[line], &right = fields.tr[line];
  // Sets the inner text directly before the right one: with 7 and 5 characters it begins at 13 and
  // ends at 19, and the right one begins at 20. The columns are a copy, so the next line is not
  // affected.
  if (side.CurrentPage == "INITB" && line == 1) columns.inner = kScreenColumns + 1 - Length(right) - Length(inner);
  frame.TellSize(large);
  // Must go first: its 24 characters would wipe out every other text of the row.
  put(left, 1, Align::left, Fitted(left->Text(), kScreenColumns));
  if (!Blank(further))
    frame.ElanText(columns.centre + 2, row, further->Colour(), Align::left, large,
                   std::string(TrimStart(further->Text())));
  if (!Blank(inner)) put(inner, columns.inner, Align::left, inner->Text());
  if (!Blank(centre)) put(centre, columns.centre, Align::left, centre->Text());
  put(right, 0, Align::right, right->Text());
}

void PutSmallLine(Frame& frame, const ScreenFields& fields, int line, Columns columns) {
  const auto put = [&](const ScreenField& field, int column, Align align, const std::string& text) {
    frame.ElanText(column, 2 * line, field->Colour(), align, small, text);
  };
  const ScreenField &left = fields.sl[line], &centre = fields.sc[line], &inner = fields.si[line],
                    &right = fields.sr[line];
  frame.TellSize(small);
  // As in the large line, the filled left text has to come before the rest.
  put(left, 1, Align::left, Fitted(left->Text(), kScreenColumns));
  if (!Blank(centre)) put(centre, columns.centre, Align::left, centre->Text());
  if (!Blank(inner)) put(inner, columns.inner, Align::left, inner->Text());
  put(right, 0, Align::right, right->Text());
}

// Lines on an empty screen, from row 6 on, in the colour of the title.
std::string Notice(std::initializer_list<const char*> lines) {
  // Without labels the colour is 0, and the notice keeps the white with which a new screen begins.
  const uint32_t colour = labels.MainFields ? labels.MainFields->title->Colour() : 0;
  Frame frame = Frame::NewScreen(true);
  int row = 6;
  for (const char* line : lines) {
    frame.ElanText(1, row, colour, Align::left, large, line);
    row += 2;
  }
  return frame.End();
}

}  // namespace

// Needs labels.MainFields to be set; only the notices do without it. With clear false the old
// characters stay until the rows written here cover them.
std::string ElanPageFrame(bool clear) {
  const ScreenFields& fields = *labels.MainFields;
  Frame frame = Frame::NewScreen(clear);
  PutTitleRow(frame, fields);
  PutBottomRow(frame, fields);
  for (int line = 1; line <= 6; ++line) {
    PutLargeLine(frame, fields, line, PageColumns());
    PutSmallLine(frame, fields, line, PageColumns());
  }
  return frame.End();
}

std::string ElanScratchpadFrame(const std::string& caption) {
  constexpr size_t kLength = 22;  // the arrows stand behind it
  Frame frame = Frame::Addition();
  // Filled up to 22 characters, the text wipes out a longer one before it and ends just short of
  // the arrows in column 23.
  frame.Put(1, kScreenLines, UnitText(Fitted(std::string(TrimStart(WithoutAmberCode(caption))), kLength)));
  return frame.End();
}

std::string ElanStartFrame() {
  return Notice({"ORVANE MCDU", "START"});
}

std::string ElanEndFrame() {
  return Notice({"ORVANE MCDU END"});
}

// Puts '!' behind each character, the last one included: "AB" becomes "A!B!". A text that already
// contains the mark gives an empty string.
std::string PutSpace(const std::string& text) {
  if (text.find('!') != text.npos) return "";
  std::string spaced;
  for (const char character : text) spaced += {character, '!'};
  return spaced;
}
