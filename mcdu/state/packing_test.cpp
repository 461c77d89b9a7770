/*
 * Checks literal bytes at fixed offsets, so a field that moves or changes size shows up even while
 * Pack and Unpack still agree; the last test covers stray List indexes.
 */
#include "mcdu/state/packing.h"

#include <gtest/gtest.h>

#include "mcdu/state/list.h"
#include "mcdu/state/records.h"

namespace {

using namespace std::string_literals;

TEST(Packing, ALegIsWrittenByteForByte) {
  LegRec leg;
  leg.Type = "FIX";
  leg.Offset = -2;
  leg.Ident = "DKB";
  leg.Lat = 1.0;
  leg.AltCstr = -5000;
  leg.Code = 529;
  leg.Speed = -250;

  const std::string bytes = Pack(leg);

  ASSERT_EQ(bytes.size(), 119u);
  EXPECT_EQ(bytes.substr(0, 3), "FIX");
  EXPECT_EQ(bytes.substr(3, 22), std::string(22, '\0')) << "never set";
  EXPECT_EQ(bytes.substr(25, 2), "\xFE\xFF");
  EXPECT_EQ(bytes.substr(33, 8), "DKB     ");
  // The s suffix keeps the zero bytes; a plain literal would end at the first one.
  EXPECT_EQ(bytes.substr(41, 8), "\0\0\0\0\0\0\xF0\x3F"s);
  EXPECT_EQ(bytes.substr(77, 4), "\0\x40\x9C\xC5"s);
  EXPECT_EQ(bytes.substr(105, 2), "\x11\x02");
  EXPECT_EQ(bytes.substr(117, 2), "\x06\xFF");
  EXPECT_EQ(Pack(Unpack<LegRec>(bytes)), bytes);
}

TEST(Packing, ATruthValueIsStoredAsMinusOneAndAForeignOneSurvives) {
  SetDataRec record;
  record.RouteActivated = true;
  std::string bytes = Pack(record);
  EXPECT_EQ(bytes.substr(17, 2), "\xFF\xFF");

  // The word becomes 1, which Flag must keep; passing it through bool would write -1 back.
  bytes[17] = 1;
  bytes[18] = 0;
  EXPECT_TRUE(Unpack<SetDataRec>(bytes).RouteActivated);
  EXPECT_EQ(Pack(Unpack<SetDataRec>(bytes)), bytes);
}

TEST(Packing, ACutRecordReadsZerosWhereTheBytesEnd) {
  LegRec leg;
  leg.Type = "VOR";
  leg.Lat = 50.5;
  leg.Speed = 250;
  // Lat begins at byte 41, so its four low bytes remain and the four high ones read as 0.
  const LegRec cut = Unpack<LegRec>(Pack(leg).substr(0, 45));
  EXPECT_EQ(cut.Type, "VOR");
  EXPECT_NE(cut.Lat, 50.5);
  EXPECT_EQ(cut.Speed, 0);
}

TEST(Packing, TheFirstIndexOfTheClimbTableRunsFastestInTheFile) {
  CduDataRec type;
  type.VsLearnTable[0][0][1] = 0x0102;  // second speed, first altitude
  // The table starts at byte 219, and one step of the last C++ index is one 2-byte word.
  EXPECT_EQ(Pack(type).substr(219 + 2, 2), "\x02\x01");
}

TEST(ListOfLegs, AnIndexOutsideReadsABlankElementAndWritesNowhere) {
  List<LegRec> legs(2);
  legs[2].Ident = "ABC";
  // Both stray writes land in one shared blank element, which the next access outside resets.
  legs[7].Ident = "LOST";
  legs[-1].Ident = "LOST";
  EXPECT_TRUE(legs[7].Ident.Blank());
  EXPECT_TRUE(legs[3].Ident.Blank());
  EXPECT_EQ(legs[2].Ident, "ABC");
  EXPECT_EQ(legs.Last(), 2);
}

}  // namespace
