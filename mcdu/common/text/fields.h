// Fields of a text and small text cleaners. Fields count from 1; a number below 1 means the first one, and blanks in a
// field stay.
#pragma once

#include <string>
#include <string_view>

// A field beyond the last is empty; two separators in a row have an empty field between them.
std::string ExtractSlash(std::string_view text, int n);  // separated by "/"
std::string PadText(std::string_view text, int n);       // words separated by single blanks
std::string GetField(std::string_view text, int n);      // separated by "="
std::string ExtractComma(std::string_view text, int n);  // separated by ","
std::string ExtractColon(std::string_view text,
                         int n);                        // separated by ":"; beyond the last field it gives the last one
int FieldCount(std::string_view text, char separator);  // an empty text has one

std::string_view Trim(std::string_view text);        // without blanks at both ends
std::string_view TrimStart(std::string_view text);   // without those at its beginning
std::string NoSpace(std::string_view text);          // without blanks and "."; a text without a blank stays as it is
std::string SingleSpaces(std::string_view text);     // one blank for several, and one at the end
std::string DotsToSpaces(std::string_view text);     // a blank for every ".", and one at the end
std::string TextBeforeDigit(std::string_view text);  // "" without a digit
