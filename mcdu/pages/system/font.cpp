// FONT shows every character of the display font in both sizes.
#include <string>

#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/records.h"
#include "mcdu/state/screen.h"

// Fills the page with the character set, one group to a line, each written once in the small row
// and once in the large.
void BuildFontPage() {
  std::string& text = screen.PageText;
  text = "[cls][tit]320 FONT PAGE[pag] [tl1]&wh123456789012345678901234[sl1]&wh1234567890";
  const std::string marks = std::string(":=<>.+-/()%") + screen.DegreeMark + kBox;
  int line = 2;
  for (const std::string& characters :
       {std::string("ABCDEFGHIJ"), std::string("KLMNOPQRST"), std::string("UVWXYZ"), marks, std::string("y*`]^$}{")}) {
    text += Tag("sl", line) + "&wh" + characters + Tag("tl", line) + "&wh" + characters;
    ++line;
  }
}
