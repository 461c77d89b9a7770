// DATA LINK with its weather report, and the AOC and print functions.
#include <string>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"

namespace {

// Builds the data link, weather report, AOC and print pages. All but the weather report are fixed
// texts, with the request labels and the bottom line shared through these constants. The AOC pages
// end in a prompt for the print functions and the print pages in one for AOC. The report page
// takes its station from pages and its text from a file in the data folder.
constexpr char kRequests[] = "[tc1]|sm&grF-PLN INIT[tc2]|sm&grTO DATA[tc3]|sm&grWIND DATA";
constexpr char kToPrint[] = "[tl6]<RETURN[sr6]PRINT [tr6]FUNCTION>", kToAoc[] = "[tl6]<RETURN[sr6]AOC [tr6]FUNCTION>";

// As much of the report as lines 2 to 6 hold.
std::string ReportLines(const std::string& report) {
  constexpr size_t kWidth = 23;
  std::string text;
  size_t at = 0;
  for (int line = 2; line <= 6 && at < report.size(); ++line, at += kWidth)
    text += Tag("tl", line) + PlainText(report.substr(at, kWidth));
  return text;
}

}  // namespace

void BuildDataLink() {
  screen.PageText = "[clr][tit]DATA LINK[tl3]<METAR[tr5]PRINTER TEST>";
}

void BuildMetar() {
  std::string& text = screen.PageText;
  text = "[clr][tit]METAR";
  // Without a station the page only asks for one with four boxes, and the file is not read.
  if (pages.MetarIcao.empty()) {
    text += "[tl1]&bl" + Boxes(4);
    return;
  }
  // Looked for at each build, so an answer that arrives while the page is up appears when it is
  // next shown. Until the file exists, the page has just the station and the print prompt.
  if (const std::string answer = settings.DataDir + "metar.txt"; FileExists(answer)) {
    pages.MetarText = ReadShared(answer);
    text += ReportLines(pages.MetarText);
  }
  text += "[tr6]PRINT>[tl1]&bl" + PlainText(pages.MetarIcao);
}

void BuildAoc() {
  screen.PageText =
      std::string("[clr][tit]AOC FUNCTION[pag]1/2") + kRequests + "[tr1]&amREQ*[tr2]&amREQ*[tr3]&amREQ*" + kToPrint;
}

void BuildAoc2() {
  screen.PageText =
      "[clr][tit]AOC FUNCTION[pag]2/2[tc1]|sm&grF-PLN RPT[tc2]|sm&grPOSITION RPT[tr1]&amSEND*[tr2]&amSEND*";
  screen.PageText += kToPrint;
}

void BuildPrint() {
  screen.PageText = std::string("[clr][tit]PRINT FUNCTION[pag]1/2[sl1] AUTO[sr1]MANUAL [tl1]&bl*NO") + kRequests +
                    "[tl3]&bl*NO[tr1]&amPRINT [tr2]&amPRINT [tr3]&amPRINT " + kToAoc;
}

void BuildPrint2() {
  screen.PageText =
      "[clr][tit]PRINT FUNCTION[pag]2/2[sl1] AUTO[sr1]MANUAL [tl1]&bl NO[tl2]&bl NO[tl3]&bl*YES"
      "[tc1]|sm&grPREFLIGHT[tc2]|sm&grINFLIGHT[tc3]|sm&grPOSTFLIGHT[tc4]|sm&grSEC F-PLN"
      "[tr1]&amPRINT [tr2]&amPRINT [tr3]&amPRINT*[tr4]&amPRINT ";
  screen.PageText += kToAoc;
}
