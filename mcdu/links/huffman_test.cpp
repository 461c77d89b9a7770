/*
 * Checks the compressor against fixed streams, byte for byte, and by decoding generated texts with
 * the reader of the test tools.
 */
#include "mcdu/links/huffman.h"

#include <gtest/gtest.h>

#include <random>

#include "tests/cockpit/remote_reader.h"

namespace {

using namespace std::string_literals;

TEST(Huffman, GivesTheBytesThatRemoteUnitsExpect) {
  // The suffix s keeps the zero bytes; a plain literal would end at the first.
  const std::pair<std::string, std::string> cases[] = {
      {"", "HE0\r"},
      {"aaaa", "HE0\raaaa"},
      {"abc", "HE3\r\x60\3\0\0\0\3\0a\2b\2c\1\x0D\x0D"s},
      {"aab", "HE3\r\x62\3\0\0\0\2\0a\1b\1\2\4"s},
      // c takes the place of a, the first of two equal ones: c = 10, b = 11, a = 0.
      {"aabbc", "HE3\r\x63\5\0\0\0\3\0a\1b\2c\2\x0E\x7C"s}};
  for (const auto& [text, stream] : cases) EXPECT_EQ(HuffEncodeString(text), stream) << text;
}

TEST(Huffman, EveryTextComesBack) {
  std::mt19937 random(7);
  for (unsigned values = 2; values <= 256; values += 2) {
    std::string text, rest;
    for (unsigned value = 0; value < values; ++value) text += static_cast<char>(value);
    // The inner remainder favours low values, so the counts differ and the codes get different
    // lengths. The fixed seed repeats the same texts.
    for (unsigned more = random() % 600; more > 0; --more)
      text += static_cast<char>(random() % (1 + random() % values));
    EXPECT_EQ(HuffDecode(HuffEncodeString(text), &rest), text);
    EXPECT_EQ(rest, "");
  }
}

}  // namespace
