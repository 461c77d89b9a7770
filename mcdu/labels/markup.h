// Page markup: a page is a row of fields "[tl3]&grTEXT", each a tag, codes for colour and size, and the text shown.
#pragma once

#include <string>

// Puts text that comes from outside (files, reports, names) into a page: it shows character for character, control
// characters as blanks, and can open no field. The length stays the same, so it can be cut and padded like any text.
// Codes of the page's own stand before it: "[tl1]&gr" + PlainText(name). The labels and the screen model hold it in
// this form, which only the display font knows.
std::string PlainText(const std::string& text);

// The text itself again, for outputs with a font of their own. ShownText gives it to keys and tests.
std::string FromPlainText(const std::string& plain);

// A scratchpad line without the code that makes it amber.
bool IsAmberLine(std::string_view line);
std::string WithoutAmberCode(std::string_view line);
