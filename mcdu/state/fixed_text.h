// Texts of a fixed number of single-byte characters, as the record files hold them.
#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

// The text without blanks at its end (blanks alone: codes 0 and 8 stay).
constexpr std::string_view TrimEnd(std::string_view text) {
  return text.substr(0, text.find_last_not_of(' ') + 1);
}

// N characters: an assigned text is padded with blanks or cut; one never assigned holds code 0 throughout.
template <size_t N>
class Text {
 public:
  constexpr Text() = default;
  constexpr Text(std::string_view text) { *this = text; }
  constexpr Text(const char* text) { *this = std::string_view(text); }
  Text(const std::string& text) { *this = std::string_view(text); }

  constexpr Text& operator=(std::string_view text) {
    bytes_.fill(' ');
    std::copy_n(text.begin(), std::min(text.size(), N), bytes_.begin());
    return *this;
  }
  constexpr Text& operator=(const char* text) { return *this = std::string_view(text); }
  Text& operator=(const std::string& text) { return *this = std::string_view(text); }

  constexpr std::string_view Full() const { return {bytes_.data(), N}; }  // all N characters, blanks and code 0 too
  // Without blanks at the end; a text never assigned is empty.
  constexpr std::string_view Trim() const {
    const std::string_view text = TrimEnd(Full());
    return text.substr(0, text.find_last_not_of('\0') + 1);
  }
  std::string Str() const { return std::string(Trim()); }
  constexpr char First() const { return bytes_[0]; }  // tells code 0 (never set), 8 (entry boxes) and a real text apart
  constexpr bool Blank() const { return Trim().empty(); }

  constexpr char* Data() { return bytes_.data(); }
  constexpr char operator[](size_t i) const { return bytes_[i]; }
  constexpr char& operator[](size_t i) { return bytes_[i]; }

  // Equal without regard to padding; case counts.
  friend constexpr bool operator==(const Text& a, const Text& b) { return a.Trim() == b.Trim(); }
  friend constexpr bool operator==(const Text& a, std::string_view b) { return a.Trim() == TrimEnd(b); }
  friend constexpr bool operator==(const Text& a, const char* b) { return a == std::string_view(b); }
  friend bool operator==(const Text& a, const std::string& b) { return a == std::string_view(b); }

 private:
  std::array<char, N> bytes_{};
};

constexpr bool Contains(std::string_view text, std::string_view part) {
  return text.find(part) != std::string_view::npos;
}
template <size_t N>
constexpr bool Contains(const Text<N>& text, std::string_view part) {
  return Contains(text.Full(), part);
}
