/*
 * Pins the byte order of each conversion and the results for input that is too short or too long.
 */
#include "mcdu/common/text/bytes.h"

#include <gtest/gtest.h>

namespace {

using namespace std::string_literals;

TEST(Bytes, ByteOrders) {
  // The s suffix keeps the zero bytes; a plain literal would end at the first one.
  EXPECT_EQ(DoubleToBytes(1.0), "\0\0\0\0\0\0\xF0\x3F"s);
  EXPECT_EQ(BytesToDouble("\0\0\0\0\0\0\xF0\x3F"s), 1.0);
  EXPECT_EQ(LongToBytes(258), "\x02\x01\0\0"s);
  EXPECT_EQ(IntToBytesBE(258), "\x01\x02");
  EXPECT_EQ(BytesBEToInt("\x01\x02"), 258);
  EXPECT_EQ(BytesBEToInt("\xFF\xFF"), -1);
  EXPECT_EQ(BytesBEToInt("\x05"), 0x0505);
  EXPECT_EQ(BytesBEToInt(""), 0);
  EXPECT_EQ(LongToBytesBE(-2), "\xFF\xFF\xFF\xFE");
  EXPECT_EQ(BytesBEToLong("\0\0\x01\0 and more"s), 256);
  EXPECT_EQ(BytesBEToLong("\0\0\x01"s), std::nullopt);
}

}  // namespace
