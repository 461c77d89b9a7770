/*
 * Cuts texts at a separator and cleans up blanks and dots. The functions that extract a field
 * share one walker, Field, and differ in the separator and in what a number beyond the last field
 * gives. Trim and TrimStart return views, so the caller's text must outlive the result; the other
 * cleaners return copies.
 */
#include "mcdu/common/text/fields.h"

#include <algorithm>

// Field n of the text; beyond the last one nothing, or the last one again.
static std::string Field(std::string_view text, int n, char separator, bool lastStays = false) {
  for (; n > 1; --n) {
    const size_t end = text.find(separator);
    if (end == std::string_view::npos) {
      if (lastStays) break;
      return {};
    }
    // Drops one field with its separator: for n = 3, "A//C" becomes "/C" and then "C".
    text.remove_prefix(end + 1);
  }
  return std::string(text.substr(0, text.find(separator)));
}

std::string ExtractSlash(std::string_view text, int n) {
  return Field(text, n, '/');
}

std::string PadText(std::string_view text, int n) {
  return Field(text, n, ' ');
}

std::string GetField(std::string_view text, int n) {
  return Field(text, n, '=');
}

std::string ExtractComma(std::string_view text, int n) {
  return Field(text, n, ',');
}

std::string ExtractColon(std::string_view text, int n) {
  return Field(text, n, ':', true);
}

int FieldCount(std::string_view text, char separator) {
  return static_cast<int>(std::ranges::count(text, separator)) + 1;
}

std::string_view Trim(std::string_view text) {
  text = TrimStart(text);
  // In a text of length 0, find_last_not_of gives npos, and adding 1 wraps to 0, so the result is
  // empty.
  return text.substr(0, text.find_last_not_of(' ') + 1);
}

std::string_view TrimStart(std::string_view text) {
  // An all-blank text gives npos, which is brought down to the size because substr throws beyond
  // it.
  return text.substr(std::min(text.find_first_not_of(' '), text.size()));
}

std::string NoSpace(std::string_view text) {
  std::string result(text);
  if (std::erase(result, ' ') > 0) std::erase(result, '.');
  return result;
}

std::string SingleSpaces(std::string_view text) {
  std::string result(text);
  // The added blank merges with those already at the end, so "A" and "A  " both give "A ".
  result += ' ';
  const auto bothBlank = [](char a, char b) { return a == ' ' && b == ' '; };
  result.erase(std::unique(result.begin(), result.end(), bothBlank), result.end());
  return result;
}

std::string DotsToSpaces(std::string_view text) {
  std::string result(text);
  result += ' ';
  std::replace(result.begin(), result.end(), '.', ' ');
  return result;
}

std::string TextBeforeDigit(std::string_view text) {
  const size_t digit = text.find_first_of("0123456789");
  return digit == std::string_view::npos ? std::string() : std::string(text.substr(0, digit));
}
