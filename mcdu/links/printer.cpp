/*
 * Cuts report lines into pieces no wider than the paper and sends the same pieces to two places:
 * first a text file, then the printer. A file that cannot be written ends the job before the
 * printer is asked. The printer's refusal arrives through a callback, so it does not change what
 * PrintPage returned.
 */
#include "mcdu/links/printer.h"

#include <algorithm>
#include <string_view>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/messages.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "platform/process.h"
#include "platform/text.h"

namespace {

constexpr int32_t kUsualWidth = 80;  // characters

// Divided at CR LF, LF or CR, and where the paper ends.
void AddPieces(std::vector<std::string>& pieces, std::string_view text) {
  // Must be at least 1, which PrintPage sees to: at 0 no character would be taken and the loop
  // would not end.
  const auto width = static_cast<size_t>(settings.PrinterWidth);
  while (true) {
    const size_t end = std::min({text.find_first_of("\r\n"), text.size(), width});
    pieces.emplace_back(text.substr(0, end));
    text.remove_prefix(end);
    if (text.empty()) return;
    // A break right behind a full piece goes with it: at width 80, 80 characters, a line feed and
    // more text give no blank line between.
    const size_t lineBreak = text.starts_with("\r\n") ? 2 : text[0] == '\r' || text[0] == '\n' ? 1 : 0;
    text.remove_prefix(lineBreak);
  }
}

std::string WithMargin(const std::vector<std::string>& pieces, std::string_view lineEnd) {
  // Comes on top of the width: margin 5 and width 80 reach column 85.
  const std::string margin(static_cast<size_t>(std::max(settings.PrinterMargin, 0)), ' ');
  std::string text;
  for (const std::string& piece : pieces) text.append(margin).append(piece).append(lineEnd);
  return text;
}

void AnswerRefusedJob() {
  WriteLog("Printer " + settings.PrinterName + " has refused the job");
  screen.LateAnswer = kNotAllowed;
}

}  // namespace

bool PrintPage(const std::vector<std::string>& lines) {
  if (settings.PrinterWidth < 1) settings.PrinterWidth = kUsualWidth;
  std::vector<std::string> pieces;
  for (const std::string& line : lines) AddPieces(pieces, line);
  if (!WriteBytes("printed.txt", WithMargin(pieces, "\r\n"))) return false;

  if (settings.PrinterName.empty() || !platform::Same(settings.PrinterName, platform::PrinterName())) return true;
  if (platform::Print(WithMargin(pieces, "\r\n\r\n"), AnswerRefusedJob)) return true;  // paper is double-spaced
  WriteLog("Printer " + settings.PrinterName + " takes nothing");
  return false;
}

std::string InColumns(std::string line) {
  constexpr size_t kCodeLength = 3;
  for (size_t at; (at = line.find('@')) != std::string::npos;) {
    // In "AB@10C" the code at 2 becomes 8 blanks, and C stands at 10. If the column is already
    // passed, three blanks remain.
    const auto column = Whole<size_t>(Val(line.substr(at + 1, 2)));
    line.replace(at, kCodeLength, std::max(column, at + kCodeLength) - at, ' ');
  }
  return line;
}
