// Accessors for engines, fuel and the systems around them.
#include "cdu/accessor.h"

namespace cdu {
namespace {

// Scales the engine, fuel, oil and hydraulic words of the cache and delivers them. The helpers
// convert raw words and choose between sources: UnderBit64 goes by the read mask that fsProgSet
// stores, HasOwnHydraulics by the family's own words. Each accessor asks for its groups but
// delivers what earlier polls brought, so a value whose image belongs to another group is only as
// fresh as that group. OverrideOil alone writes into the cache.
constexpr double kEpr = 1 / 16384.0 * 1.6F;
constexpr double kEgt = 0.052465897F;  // 1 / 19.06
constexpr double kLevel = 0.0011920930123587973;

bool UnderBit64() {
  return (state.ReadMask & kUnderBit64) != 0;
}

// Level words count 8388608 for a full tank.
double LevelPercent(uint32_t level) {
  return level * kLevel * 0.01;
}

// Pounds in a tank, from the weight of a gallon at 0x0AF4.
double Pounds(uint32_t level, uint32_t capacity) {
  // The cast must come first, because 8388608 * 1000 does not fit in 32 bits. A full tank of 1000
  // gallons with 1715 at 0x0AF4, which is 6.7 pounds a gallon, gives about 6699.
  return static_cast<double>(level) * capacity * (u16(0x0AF4) / 256.0) * kLevel * 0.0001;
}

double CentreTank2() {
  return Pounds(u32(0x1244), u32(0x1248));
}

// 32768 itself stays positive.
int Signed(int word) {
  // 65535 becomes -1 and 32769 becomes -32767; reading with s16 would differ at 32768 alone.
  return word <= 32768 ? word : word - 65536;
}

// The word is unsigned with eight fraction bits, and what lies above 128 stands for a negative
// number: 62976 / 256 = 246 gives -10, while 3840 gives 15.
double AirTemperature() {
  const double temperature = u16(0x11D0) / 256.0;
  return temperature > 128 ? temperature - 256 : temperature;
}

// With bit 64 clear the double comes from the image of group 0x55E0. fsEngines does not ask for
// that group, so the value moves only when another call has it fetched.
double FirstEngineDouble() {
  return UnderBit64() ? dbl({0x0918, kUnderBit64}) : dbl({0x0918, 0x55E0});
}

double SecondEngineDouble() {
  return UnderBit64() ? dbl({0x09B0, kUnderBit64}) : dbl({0x09B0, 0x55E0});
}

// Words with which another program of the family overrides the oil values. They stay until the poll reads the engines'
// blocks again.
void OverrideOil() {
  const auto replace = [](At<2> word, int override) {
    if (override != 0) Put<uint16_t>(word, override);
  };
  // The pairs cross: 0x5852 goes to 0x08BA and 0x5854 to 0x08B8, so the offsets must not be
  // matched in rising order.
  replace(0x08BA, u16(0x5852));
  replace(0x0952, u16(0x5856));
  replace(0x08B8, u16(0x5854));
  replace(0x0950, u16(0x5858));
}

// The hydraulic words of the family stand in for the simulator's as soon as one of them is set.
bool HasOwnHydraulics() {
  // One set word switches all four values: with 500 at 0x55E0 and 0 at 0x55E2, the second value is
  // 0 and not the word at 0x0970.
  return u16(0x55E0) + u16(0x55E2) + u16(0x55E4) + u16(0x55E6) != 0;
}

}  // namespace

ACCESSOR(fsThrottles, kCached, Asks(0x0924), kDone, u16(0x0924) * kPercent, u16(0x09BC) * kPercent,
         u16(0x0A54) * kPercent);
// The status is a byte from the cache and not a fixed code; a 2 in it looks like kNotConnected.
ACCESSOR(fsRealThrottles, kLinked, Asks(0x3330), byte(0x0888), u16({0x3330, 0x3330}), u16(0x3332), u16(0x3334),
         u16(0x3336));
ACCESSOR(ExtThrottle, kLinked, Asks(0x3330), byte(0x0888), u16(0x5910), u16(0x5914), u16(0x5916), u16(0x5918),
         u16(0x591A), u16(0x591C), u16(0x591E), u16(0x5920), u16(0x5922));
ACCESSOR(fsEngines, kCached, Asks(0x0898, 0x0AF4), kDone, u16(0x0898) * kPercentSingle, u16(0x0896) * kPercentSingle,
         u16(0x0930) * kPercentSingle, u16(0x092E) * kPercentSingle, Pounds(u32(0x0B7C), u16(0x0B80)),
         LevelPercent(u32(0x0B7C)), FirstEngineDouble(), u16(0x08BE) * kEgt, Pounds(u32(0x0B94), u16(0x0B98)),
         LevelPercent(u32(0x0B94)), SecondEngineDouble(), u16(0x0956) * kEgt, AirTemperature());
ACCESSOR(fsEngines34, kCached, Asks(0x55E0), kDone, u16(0x09C8) * kPercentSingle,
         UnderBit64() ? u32(0x0908) : u16(0x0A60) * kPercentSingle, u16(0x09C6) * kPercentSingle,
         u16(0x0A5E) * kPercentSingle, dbl(0x0A48), u16(0x09EE) * kEgt, dbl(0x0AE0), u16(0x0A86) * kEgt);
ACCESSOR(fsEnginesRJ, kCached, Asks(0x2028), kDone, dbl(0x08E8), dbl(0x2038), dbl(0x2028), dbl({0x37E8, 0x55E0}),
         dbl(0x0980), dbl(0x2138), dbl(0x2128), dbl({0x3728, 0x55E0}));
ACCESSOR(fsEnginesRJ34, kCached, Asks(0x2228), kDone, dbl(0x0A18), dbl(0x2238), dbl(0x2228), dbl({0x37E8, 0x2228}),
         dbl(0x0AB0), dbl(0x2338), dbl(0x2328), dbl({0x3728, 0x2228}));
// OverrideOil has to run before the words are read, as it changes them in place. Bit 64 gives the
// last four values other sources: 2048 at 0x08C0 then yields 2.0 as the fifth.
ACCESSOR(fsOils, kCached, (Asks(0x55E0), OverrideOil()), kDone, Signed(u16(0x08B8)), u16(0x08BA), Signed(u16(0x0950)),
         u16(0x0952), UnderBit64() ? u16({0x08C0, kUnderBit64}) / 1024.0 : Signed(u16(0x09E8)),
         UnderBit64() ? u16({0x0958, kUnderBit64}) / 1024.0 : u16(0x09EA),
         UnderBit64() ? dbl(0x37F0) : Signed(u16(0x0A80)), UnderBit64() ? dbl(0x3730) : u16(0x0A82));
ACCESSOR(fsOilsExtra, kCached, Asks(0x55E0), kDone, u32(0x08D4), u32(0x096C), u32(0x0A04), u32(0x0A9C), u16(0x08D0),
         u16(0x0968), u16(0x0A00), u16(0x0A98));
ACCESSOR(fsEPR, kCached, Asks(0x55E0), kDone, u16(0x08BC) * kEpr, u16(0x0954) * kEpr, u16(0x09EC) * kEpr,
         u16(0x0A84) * kEpr);
ACCESSOR(fsHydraulics, kCached, Asks(0x55E0), kDone, HasOwnHydraulics() ? u16(0x55E0) : u16(0x08D8),
         HasOwnHydraulics() ? u16(0x55E2) : u16(0x0970), HasOwnHydraulics() ? u16(0x55E4) : u16(0x0A08),
         HasOwnHydraulics() ? u16(0x55E6) : u16(0x0AA0), u16(0x08DC), u16(0x0974), u16(0x0A0C), u16(0x0AA4));
ACCESSOR(sysHyd, kLinked, Asks(0x56D8), kDone, u16(0x56DA), u16(0x56DC), u16(0x56DE), u16(0x56D8));
ACCESSOR(fsFuelTanks, kCached, Asks(0x0AF4), kDone, u16(0x0AF4) / 256.0, u16(0x0B80), u16(0x0B98), u16(0x0B78));
// The pounds are summed over two tanks each, but each percentage is that of the first of the two
// alone.
ACCESSOR(fsFuelEx, kCached, Asks(0x0AF4), kDone, Pounds(u32(0x0B84), u16(0x0B88)) + Pounds(u32(0x0B8C), u16(0x0B90)),
         LevelPercent(u32(0x0B84)), Pounds(u32(0x0B9C), u16(0x0BA0)) + Pounds(u32(0x0BA4), u16(0x0BA8)),
         LevelPercent(u32(0x0B9C)), Pounds(u32(0x0B74), u16(0x0B78)) + CentreTank2(), LevelPercent(u32(0x0B74)));
ACCESSOR(fsFuelExEx, kCached, Asks(0x0AF4), kDone, Pounds(u32(0x0B84), u16(0x0B88)), Pounds(u32(0x0B8C), u16(0x0B90)),
         Pounds(u32(0x0B9C), u16(0x0BA0)), Pounds(u32(0x0BA4), u16(0x0BA8)), Pounds(u32(0x0B74), u16(0x0B78)),
         CentreTank2());
ACCESSOR(fsPropRpm, kCached, Asks(0x2400), kDone, dbl(0x2400), dbl(0x2500), dbl(0x2600), dbl(0x2700));
ACCESSOR(fsPropRpmPct, kCached, Asks(0x2400), kDone, dbl(0x2408), dbl(0x2508), dbl(0x2608), dbl(0x2708));
// The first number counts any nonzero word, the other two only an exact 1, so a 2 at 0x0892 counts
// as unset.
ACCESSOR(fsStarterFlags, kCached, Asks(0x0890), kDone,
         Short(Bits({u16({0x0890, 0x0890}) != 0, u16({0x0928, 0x0890}) != 0, u16({0x09C0, 0x0890}) != 0,
                     u16({0x0A58, 0x0890}) != 0})),
         Short(Bits({u16({0x0892, 0x0890}) == 1, u16({0x092A, 0x0890}) == 1, u16({0x09C2, 0x0890}) == 1,
                     u16({0x0A5A, 0x0890}) == 1})),
         Short(Bits({u16({0x0894, 0x0890}) == 1, u16({0x092C, 0x0890}) == 1, u16({0x09C4, 0x0890}) == 1,
                     u16({0x0A5C, 0x0890}) == 1})));
// Exactly 16384 does not count as above the limit. The last four flags are inverted, so a cache
// full of zeros sets them.
ACCESSOR(fsEnginesFlags, kCached, Asks(0x0924), kDone,
         Bits({u16(0x088C) > 16384, u16(0x0924) > 16384, u16(0x09BC) > 16384, u16(0x0A54) > 16384,
               u16({0x08B2, 0x0924}) != 0, u16(0x094A) != 0, u16(0x09E2) != 0, u16(0x0A7A) != 0,
               u16({0x0890, 0x0924}) == 0, u16({0x0928, 0x0924}) == 0, u16({0x09C0, 0x0924}) == 0,
               u16({0x0A58, 0x0924}) == 0}),
         u16({0x09C0, 0x0924}), s32(0x0BCC) != 0);
ACCESSOR(fsOverrides, kCached, Asks(0x5800), kDone, u16(0x5800), u16(0x5802), u16(0x5804), u16(0x580A), u16(0x580C),
         u16(0x5812), u16(0x5814), u16(0x581A), u16(0x581C), u16(0x5822), u16(0x5824));

}  // namespace cdu
