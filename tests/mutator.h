// Chance for the tests that try to break the unit, and the one way in which they damage bytes. A seed gives the same
// run again: MCDU_RANDOM_SEED chooses it.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <limits>
#include <random>
#include <string>
#include <string_view>

// An unset variable gives the usual value. One that is set but does not begin with a number gives
// 0, as atoi does.
inline int FromEnvironment(const char* name, int usual) {
  const char* const value = std::getenv(name);
  return value ? std::atoi(value) : usual;
}

// Every choice draws from one generator through Place. An added or removed draw therefore shifts
// all later ones, and a seed then gives another run.
class Mutator {
 public:
  int Below(size_t limit) { return static_cast<int>(Place(limit)); }  // 0 without a choice
  bool Chance(int percent) { return Below(100) < percent; }
  template <class Choices>
  auto OneOf(const Choices& choices) {
    // Returns a copy. The choices must not be empty, since Place then gives 0 and element 0 would
    // be read.
    return std::data(choices)[Place(std::size(choices))];
  }

  // Mostly one or two faults, which get past a reader's first checks; now and then many. Half of the results keep the
  // length, as a file of records must.
  std::string Mutated(std::string bytes) {
    const bool keepsLength = Chance(50);
    // Four times in five there are 1 to 3 faults, otherwise 1 to 30.
    for (int faults = 1 + Below(Chance(80) ? 3 : 30); faults > 0; --faults) {
      keepsLength || Chance(30) ? Overwrite(bytes) : Rearrange(bytes);
    }
    return bytes;
  }

 private:
  // The standard fixes the output of mt19937 but not that of its distributions; the plain
  // remainder keeps a seed's run the same with every library. The test for 0 avoids a division by
  // zero.
  size_t Place(size_t limit) { return limit == 0 ? 0 : random() % limit; }

  void Overwrite(std::string& bytes) {
    if (bytes.empty()) return;
    const size_t at = Place(bytes.size());
    const int kind = Below(10);
    // The shift binds tighter than the exclusive or, so one bit flips: with bit 3, A (0x41)
    // becomes I (0x49).
    const std::string with = kind < 2   ? std::string(1, static_cast<char>(bytes[at] ^ 1 << Below(8)))
                             : kind < 4 ? std::string(1, static_cast<char>(Below(256)))
                             : kind < 7 ? PackedNumber()
                             : kind < 8 ? Word()
                                        : PieceOf(bytes);
    // Clipped at the end to keep the length: of eight bytes placed six before the end, six are
    // written.
    std::copy_n(with.begin(), std::min(with.size(), bytes.size() - at), bytes.begin() + static_cast<int>(at));
  }

  void Rearrange(std::string& bytes) {
    constexpr char kDigits[] = "0123456789";
    // May be the size itself, so that insertions also happen behind the last byte.
    const size_t at = Place(bytes.size() + 1);
    const int kind = Below(20);
    if (kind < 1) {
      bytes.resize(at);
    } else if (kind < 2) {
      const std::string piece = Chance(50) ? Word() : PieceOf(bytes);
      for (int times = Below(60); times > 0; --times) bytes.insert(at, piece);
    } else if (kind < 6) {
      bytes.erase(at, 1 + Place(20));
    } else if (kind < 10) {
      bytes.insert(at, PieceOf(bytes));
    } else if (const size_t number = bytes.find_first_of(kDigits, at); kind < 15 && number != bytes.npos) {
      // A place within a number replaces only the rest of it: in FL350/-54, place 3 gives up 50
      // and keeps the 3. If no digit follows the place, the branch below inserts a word instead.
      bytes.replace(number, bytes.find_first_not_of(kDigits, number) - number, WrittenNumber());
    } else {
      bytes.insert(at, Word());
    }
  }

  // An empty string gives an empty piece, and near the end the piece is shorter than asked.
  std::string PieceOf(const std::string& bytes) { return bytes.substr(Place(bytes.size()), 1 + Place(30)); }

  // What separates, ends or commands in one of the formats.
  std::string Word() {
    static constexpr const char* kWords[] = {
        " ",           "\r\n",  "\n",    "\t",    ":",     ",",     "/",      "\\",    "..\\",    "*",     "=",
        "\"",          "'",     "-",     "+",     ".",     "(",     ")",      "[",     "]",       "<",     ">",
        "@",           "@FL",   "&",     "&&",    "&am",   "|sm",   "^",      "!",     "%s",      "\b",    "\xB0",
        "\x1A",        "RW",    " .HLD", "[tl1]", "[end]", "[cls]", " EDDF ", " DKB ", " UM867 ", " DCT ", " N50E008 ",
        " DKB090020 ", " (0) ", " + ",   " &O ",  " / ",   "*>",    "1>"};
    // The zero byte is made separately, because as a C string it would be empty.
    return Chance(10) ? std::string(1, '\0') : Chance(15) ? WrittenNumber() : OneOf(kWords);
  }

  std::string WrittenNumber() {
    static constexpr const char* kNumbers[] = {"0",           "-1",    "90",    "-99",   "180",
                                               "360",         "999",   "32767", "32768", "2147483647",
                                               "-2147483648", "1E308", "1E999", ".0001", "99999999999999999999"};
    // The shift spreads the numbers over all magnitudes: 99999 shifted by 15 leaves 3.
    return Chance(30) ? std::to_string(Below(100000) >> Below(16)) : OneOf(kNumbers);
  }

  std::string PackedNumber() {
    switch (Below(4)) {
      case 0:
        return Extreme<int16_t>();
      case 1:
        return Extreme<int32_t>();
      case 2:
        return Extreme<float>();
      default:
        return Extreme<double>();
    }
  }

  template <class T>
  std::string Extreme() {
    using Limits = std::numeric_limits<T>;
    // For the integer types infinity and NaN are 0, so three of the ten values are 0 there. The
    // constants must fit int16_t, or the braces do not accept them.
    const T values[] = {
        0, 1, -1, 90, -99, 30000, Limits::max(), Limits::lowest(), Limits::infinity(), Limits::quiet_NaN()};
    const T value = OneOf(values);
    std::string bytes(sizeof value, 0);
    std::memcpy(bytes.data(), &value, sizeof value);
    return bytes;
  }

  // Each object begins the sequence anew, so one test's draws do not depend on which tests ran
  // before it.
  std::mt19937 random{static_cast<std::mt19937::result_type>(FromEnvironment("MCDU_RANDOM_SEED", 1))};
};
