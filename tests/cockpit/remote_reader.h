// How a remote unit reads the compressed page; written from the format, without any of the compressor's code.
#pragma once

#include <map>
#include <optional>
#include <string>

// The text of the stream at the beginning of `bytes`, and in `rest` what follows it. Nothing: not a sound coded stream.
inline std::optional<std::string> HuffDecode(const std::string& bytes, std::string* rest = nullptr) {
  if (!bytes.starts_with("HE3\r")) return {};
  const size_t length = bytes.at(5) | bytes.at(6) << 8 | bytes.at(7) << 16, values = bytes.at(9) | bytes.at(10) << 8;
  size_t bit = 8 * (11 + 2 * values);
  const auto next = [&] {
    const size_t at = bit++;
    return bytes.at(at / 8) >> at % 8 & 1 ? '1' : '0';
  };
  std::map<std::string, char> meaning;
  for (size_t value = 0; value < values; ++value) {
    std::string code;
    while (code.size() < bytes.at(12 + 2 * value)) code += next();
    meaning[code] = bytes.at(11 + 2 * value);
  }
  bit = (bit + 7) / 8 * 8;
  std::string text;
  char checksum = 0;
  while (text.size() < length) {
    std::string code;
    while (!meaning.contains(code)) code += next();
    text += meaning[code];
    checksum ^= text.back();
  }
  if (rest) *rest = bytes.substr((bit + 7) / 8);
  return checksum == bytes.at(4) ? std::optional(text) : std::nullopt;
}
