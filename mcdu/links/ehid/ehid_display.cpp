/*
 * Builds text with escape codes for the unit and sends it in one of two ways. AnsiLine collects
 * runs in AnsiBuffer until EhidDisplay takes and sends the lot, which is how EhidScreen draws.
 * EhidText sends the bottom row at once through EhidLine, which also empties the buffer, so a call
 * between AnsiLine and EhidDisplay loses the collected runs. Both ways end in SendText and need a
 * known EhidDisplayId.
 */
#include "mcdu/links/ehid/ehid_display.h"

#include <algorithm>
#include <utility>

#include "mcdu/common/text/bytes.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/labels/markup.h"
#include "mcdu/links/ehid/state.h"
#include "mcdu/links/unit_frame.h"
#include "mcdu/links/unit_text.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "platform/loop.h"

namespace {

constexpr char kEscape = 27;
constexpr int kWhite = 34, kAmber = 38, kSmall = 50, kLarge = 51;
// Overfly, entry bracket, degree mark, the four arrows and the entry box; then the two ways to write an escape.
constexpr std::string_view kSymbols = "y`\xB0}{^$\b|\x1B", kCodes = "@['bacd#\x1B\x1B";

std::string AnsiBuffer;

std::string Attribute(int number) {
  return number == 0 ? "" : std::string{kEscape, '['} + NumText(number) + "m";
}

// The order is size, colour, position, text: column 3, row 5, size 51 and attribute 0 give
// ESC[51m, ESC[3;5H and the text.
std::string Run(const std::string& text, int column, int row, int attribute, int size) {
  std::string position;
  if (column + row != 0 && !text.empty())
    position = std::string{kEscape, '['} + NumText(column == -1 ? 0 : column) + ";" + NumText(row) + "H";
  return Attribute(size) + Attribute(attribute) + position + text;
}

// The length at the end counts the closing code and the NUL but not the display id: "AB" gives 2 +
// 8 + 1 = 11.
void SendText(std::string text) {
  text += std::string("\x1B[31;51m") + '\0';
  EhidSend(EhidRequest::screenText,
           LongToBytesBE(ehid.EhidDisplayId) + text + IntToBytesBE(static_cast<int16_t>(text.size())));
}

void EhidLine(const std::string& text, int column, int row, int attribute, int size) {
  AnsiBuffer.clear();
  if (ehid.EhidDisplayId != 0) SendText(Run(text, column, row, attribute, size));
}

}  // namespace

void AnsiLine(const std::string& text, int column, int row, int attribute, int size) {
  AnsiBuffer += Run(UnitText(text, kSymbols, kCodes), column, row, attribute, size);
}

void EhidDisplay() {
  // Emptied before the checks, so that runs which cannot be sent do not pile up and turn up in a
  // later screen.
  const std::string text = std::exchange(AnsiBuffer, "");
  if (!ehid.EhidConnected) return;
  if (ehid.EhidDisplayId == 0) return WriteLog("EHID Display Undefined");
  SendText(text);
}

void EhidText(const std::string& scratchpad) {
  constexpr size_t kLength = 23;  // with the colour code of a message
  constexpr int kRow = 22;
  const bool amber = IsAmberLine(scratchpad) && !settings.Monochrome;
  // What is typed or copied into the scratchpad holds no escape.
  const std::string text = UnitText(WithoutAmberCode(scratchpad), kSymbols.substr(0, kSymbols.find('|')), kCodes);
  std::string line = amber ? Attribute(kAmber) + text : text;
  // Pads or cuts to 23 bytes. In an amber line ESC[38m takes 5 of them and leaves 18 for the text;
  // the code for white is added outside the count.
  line.resize(kLength, ' ');
  EhidLine((amber ? std::string{kEscape} : Attribute(kWhite)) + line + " ", -1, kRow, 0, kLarge);
}

void EhidFollowScratchpad(const std::string& caption) {
  static std::string LastEhidScratch;
  if (!ehid.EhidConnected || caption == LastEhidScratch) return;
  TraceTyped("scr: " + caption);
  if (!settings.EhidOn || ehid.EhidDisplayId == 0) return;
  // Remembered only when it can be sent, so a caption that came while the display was unknown is
  // tried again.
  LastEhidScratch = caption;
  EhidText(caption == "CLR" ? "     CLR" : caption);
}

void EhidSwitchPower(bool dark) {
  constexpr int kShort = 100, kLong = 500;  // ms
  if (!ehid.EhidConnected) return;
  if (ehid.EhidVersionBase != 0) ehid.EhidPowerId = ehid.EhidVersionBase + device::kPower;
  const int32_t value = dark ? device::kOff : device::kOn;
  EhidSet(ehid.EhidPowerId, value);
  // Power changes before the backlight in both directions; only the waits swap, 100 then 500 ms
  // into the dark and 500 then 100 ms out of it.
  platform::Hold(dark ? kShort : kLong);
  EhidSet(ehid.EhidUnitBase + device::kBacklight, value);
  platform::Hold(dark ? kLong : kShort);
  if (!dark) side.CurrentPage = "MENU";
}

bool EhidScreenOwed() {
  return settings.EhidOn && !ehid.EhidScreenSent;
}

void EhidScreen() {
  if (!ehid.EhidConnected) return;
  // Without a display id EhidDisplay drops the screen, so it stays owed.
  if (ehid.EhidDisplayId != 0) ehid.EhidScreenSent = true;
  AnsiLine("|[2J", 0, 0, 0, 0);
  for (const FrameRun& run : FrameRuns(FrameFor::ehid))
    AnsiLine(run.text, run.column, run.line, 0, run.large ? kLarge : kSmall);
  EhidDisplay();
}
