// The rules by which the program rounds, converts, reads and writes numbers. The decimal point is always ".".
#pragma once

#include <cmath>
#include <concepts>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>

double RoundEven(double value);  // nearest whole number, halves to the even one: how values become whole numbers
double RoundAway(double value);  // nearest whole number, halves away from zero

// Stores the value, rounded by RoundEven where the target is a whole number. false: it does not fit (or is not a
// number), and the target stays as it was.
template <class T>
requires std::is_arithmetic_v<T>
bool Assign(T& target, double value) {
  if constexpr (std::integral<T>) {
    value = RoundEven(value);
    // The upper limit plus 1 is a power of two, which a double holds exactly.
    const double limit = std::ldexp(1.0, std::numeric_limits<T>::digits);
    if (!(value >= static_cast<double>(std::numeric_limits<T>::min()) && value < limit)) return false;
  } else if (!(std::abs(value) <= static_cast<double>(std::numeric_limits<T>::max()))) {
    return false;
  }
  target = static_cast<T>(value);
  return true;
}

// The same as an expression; 0 when the value does not fit: Whole<int16_t>(speed * 1.5).
template <std::integral T = int>
T Whole(double value) {
  T whole = 0;
  Assign(whole, value);
  return whole;
}

// The number at the start of the text, 0 when there is none: "12.5KT" is 12.5. Blanks count as not there, a sign and an
// exponent belong to it, "&h" and "&o" begin a hexadecimal and an octal whole number.
double Val(std::string_view text);

// The whole text is one decimal number, perhaps with a sign and blanks around it.
bool IsNumber(std::string_view text);

// What the writing procedures take: any number. A float counts as the decimal number that it stands for, so 0.1f is
// written as 0.1 and not as 0.100000001.
class Number {
 public:
  Number(double value) : value_(value) {}
  Number(float value);
  template <std::integral T>
  Number(T value) : value_(static_cast<double>(value)) {}
  operator double() const { return value_; }

 private:
  double value_;
};

std::string NumText(Number value);     // shortest decimal text: "250", "-3", ".5", "-.5"; "" for what is no number
std::string SignedText(Number value);  // the same with a blank before a number that is not negative: " 250", "-3"
std::string HexText(uint32_t value);   // upper case, without leading zeros

// The value in a pattern: "0" a digit with leading and trailing zeros, "#" a digit shown when significant, "." the
// decimal point, all else stands for itself. Halves round away from zero; more digits than the pattern has are all
// shown; a negative number gets a leading "-". " 000" gives " 007". See FormatNum for a fixed width.
std::string Format(Number value, std::string_view pattern);
