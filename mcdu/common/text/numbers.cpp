/*
 * Rounds, reads and writes numbers by decimal rules. For output, NumText and Format pass a value
 * through Rounded, which removes the dust of binary fractions, and then through Plain, which
 * writes its digits without an exponent. Val checks how a text begins before it hands it to the
 * converter, while IsNumber only counts characters. The conversions use the charconv functions,
 * which ignore the locale.
 */
#include "mcdu/common/text/numbers.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstdint>

#include "mcdu/state/fixed_text.h"

namespace {

constexpr int kDoubleDigits = 15, kFloatDigits = 7;  // decimal digits that a value holds

// The value with so many significant decimal digits, which takes the dust of binary fractions away: 0.1 + 0.2 is 0.3.
double Rounded(double value, int digits) {
  std::array<char, 32> text;
  // Scientific form has one digit before the point, so digits - 1 decimals give the wanted number
  // of significant digits.
  const auto end =
      std::to_chars(text.data(), text.data() + text.size(), value, std::chars_format::scientific, digits - 1).ptr;
  std::from_chars(text.data(), end, value);
  return value;
}

// Without an exponent and with no more digits than the value needs.
std::string Plain(double value) {
  // Large enough for the largest double, which has 309 digits in this form.
  std::array<char, 512> text;
  return {text.data(), std::to_chars(text.data(), text.data() + text.size(), value, std::chars_format::fixed).ptr};
}

bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}

bool IsPlace(char c) {
  return c == '0' || c == '#';
}

}  // namespace

double RoundEven(double value) {
  // Relies on the default floating-point rounding mode, which takes halves to the even number.
  return std::nearbyint(value);
}

double RoundAway(double value) {
  return std::round(value);
}

double Val(std::string_view text) {
  std::string number(text);
  std::erase(number, ' ');
  const char* begin = number.data();
  const char* end = begin + number.size();
  if (number.size() > 1 && begin[0] == '&') {
    // Setting bit 0x20 makes an upper-case letter lower case, so "&H" and "&h" are alike.
    const char base = begin[1] | 0x20;
    uint32_t whole = 0;
    if (base == 'h' || base == 'o') std::from_chars(begin + 2, end, whole, base == 'h' ? 16 : 8);
    return whole;
  }
  // from_chars does not accept a plus sign, so it is skipped. The minus is then no longer allowed:
  // "+-5" gives 0.
  if (begin != end && *begin == '+') ++begin;
  // Only digits begin a number here; the converter would also know "inf" and "nan".
  const char* digit = begin;
  if (digit != end && *digit == '-' && begin == number.data()) ++digit;
  if (digit != end && *digit == '.') ++digit;
  if (digit == end || !IsDigit(*digit)) return 0;
  double value = 0;
  // On overflow from_chars leaves value alone, so "1E999" gives 0.
  std::from_chars(begin, end, value);
  return value;
}

bool IsNumber(std::string_view text) {
  text = TrimEnd(text);
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  if (!text.empty() && (text.front() == '-' || text.front() == '+')) text.remove_prefix(1);
  const auto digits = std::count_if(text.begin(), text.end(), IsDigit);
  const auto points = std::count(text.begin(), text.end(), '.');
  return digits > 0 && points <= 1 && digits + points == std::ssize(text);
}

// Whole floats are kept exactly: 123456789.0f is 123456792 and would become 123456800 with 7
// digits.
Number::Number(float value) : value_(value == std::trunc(value) ? value : Rounded(value, kFloatDigits)) {}

std::string NumText(Number value) {
  if (!std::isfinite(value)) return {};
  if (value == 0) return "0";
  std::string text = Plain(Rounded(value, kDoubleDigits));
  const size_t zero = text.front() == '-' ? 1 : 0;
  if (text.compare(zero, 2, "0.") == 0) text.erase(zero, 1);
  return text;
}

std::string SignedText(Number value) {
  return value < 0 ? NumText(value) : " " + NumText(value);
}

std::string Format(Number value, std::string_view pattern) {
  const size_t point = std::min(pattern.find('.'), pattern.size());
  const auto decimals = static_cast<size_t>(std::count_if(pattern.begin() + point, pattern.end(), IsPlace));
  auto places = static_cast<size_t>(std::count_if(pattern.begin(), pattern.begin() + point, IsPlace));

  // All digits as one whole number, so that halves are those of the decimal number: 1.005 gives 1.01.
  const double shifted = RoundAway(Rounded(std::abs(value) * std::pow(10, decimals), kDoubleDigits));
  if (!std::isfinite(shifted)) return {};
  std::string digits = Plain(shifted);
  // Leaves at least one digit before the decimals: .78 in ".00" has the digits "78", which become
  // "078".
  if (digits.size() <= decimals) digits.insert(0, decimals + 1 - digits.size(), '0');
  std::string whole = digits.substr(0, digits.size() - decimals);
  std::string fraction = digits.substr(digits.size() - decimals);
  // A zero has no significant digit, so "#" shows nothing for it and "0" fills in its own.
  if (whole == "0") whole.clear();

  std::string text = value < 0 && shifted != 0 ? "-" : "";
  const auto surplus = [&] { return whole.size() > places ? whole.size() - places : 0; };
  for (size_t i = 0; i < point; ++i) {
    if (!IsPlace(pattern[i])) {
      text += pattern[i];
      continue;
    }
    // The first place also writes the digits that the pattern has no room for: 1234.5 in "0.0"
    // gives "123" here and then "4".
    text += whole.substr(0, surplus());
    whole.erase(0, surplus());
    // places still counts the current one, so it is at least 1 and whole is not empty here.
    if (whole.size() == places) {
      text += whole.front();
      whole.erase(0, 1);
    } else if (pattern[i] == '0') {
      text += '0';
    }
    --places;
  }
  if (point < pattern.size()) text += whole;  // a pattern such as ".00" has no place for them
  for (size_t i = point; i < pattern.size(); ++i) {
    if (!IsPlace(pattern[i])) {
      text += pattern[i];
      continue;
    }
    // A "#" shows its digit only while one other than 0 is left: 0.5 in "0.0#" gives "0.5".
    if (pattern[i] == '0' || fraction.find_first_not_of('0') != std::string::npos) text += fraction.front();
    fraction.erase(0, 1);
  }
  return text;
}

std::string HexText(uint32_t value) {
  constexpr std::string_view kDigits = "0123456789ABCDEF";
  // The recursion writes the higher digits first: 31 is HexText(1) followed by "F".
  return (value < kDigits.size() ? "" : HexText(value / kDigits.size())) + kDigits[value % kDigits.size()];
}
