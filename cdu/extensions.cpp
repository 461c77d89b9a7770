// Larger bundles for the family's other programs: switches and panel words, and the block of a server with extensions.
#include "cdu/accessor.h"

namespace cdu {
namespace {

// Bundles panel switches, autopilot switches and plain values for single calls. Switches and
// AutopilotSwitches pack the lowest bits of many cache bytes into one number each, and fsGAStuff
// delivers both among its other values. The accessors here are all linked, and those with an empty
// Asks() depend on groups that others have fetched.
int Switches() {
  const auto bit = [](int byte, int value) { return (byte & 1) * value; };
  const int byte3125 = byte({0x3125, kUnderBit64});
  // With 1 at 0x3101 and 0x3103 and 3 at 0x3125 the sum is 1 + 4 + 8 + 256 = 269. No switch
  // carries 512.
  return bit(byte({0x3101, kFullPoll}), 1) + bit(byte({0x3102, kFullPoll}), 2) + bit(byte({0x3103, kFullPoll}), 4) +
         bit(byte3125, 8) + bit(byte({0x08B2, kUnderBit64}), 16) + bit(byte(0x028C), 32) + bit(byte(0x0281), 64) +
         bit(byte(0x0280), 128) + ((byte3125 & 2) ? 256 : 0) + bit(byte(0x0B6A), 1024) + bit(byte(0x0B71), 2048) +
         bit(byte(0x0B73), 4096) + bit(byte(0x3B78), 8192) + bit(byte(0x3AB8), 16384);
}

// The constant 1 keeps the number odd: no switch gives 1, all four give 31. The weights do not
// follow the offsets, as 0x0780 has the highest.
int AutopilotSwitches() {
  return 1 + 2 * (byte(0x0778) & 1) + 4 * (byte(0x0784) & 1) + 8 * (byte(0x0788) & 1) + 16 * (byte(0x0780) & 1);
}

}  // namespace

// 0x0C6C is delivered twice, from two images that can differ in age. The words at 0x092A and
// 0x0892 share one number: 1 and 1 give 257.
ACCESSOR(fsGAStuff, kLinked, Asks(0x0C59), kDone, Long(Switches()), Long(u16({0x0C59, 0x0C59})),
         Long(u16({0x0C6C, 0x0C59})), Long(u16({0x08C8, kUnderBit64})), Long(u16(0x037C)), u16(0x0AF8), dbl(0x2880),
         dbl(0x0B18), u16({0x0890, kUnderBit64}), Long(u16({0x092A, kUnderBit64}) * 256 + u16({0x0892, kUnderBit64})),
         Long(u16(0x0C3E)), Long(AutopilotSwitches()), dbl(0x02CC), Long(u16({0x0960, kUnderBit64})), Long(s32(0x08F4)),
         Long(u16({0x0C6C, kUnderBit64})), dbl(0x3548), dbl(0x2EE8), dbl(0x2EF0));
ACCESSOR(fsGAStuffEx, kLinked, Asks(0x0C59), kDone, dbl(0x3548), dbl(0x2EE8), dbl(0x2EF0));
ACCESSOR(fsGAStuffEx2, kLinked, Asks(0x0C59), kDone, dbl({0x2EC0, 0x2EC0}), dbl(0x2EF0), dbl(0x3548));
ACCESSOR(fsxNew, kLinked, Asks(0x0B50), kDone, Long(byte(0x0B51)), f32(0x0B54), f32(0x0B58));
// Reads nothing from the cache, but still needs a link to answer 0.
ACCESSOR(gaTest, kLinked, Asks(), kDone, Long(16));
ACCESSOR(fsExtendXP, kLinked, Asks(0x5BA0), kDone, u16(0x5BC2), u32(0x5BCC), u32(0x5BC8));
ACCESSOR(xpAutopilot, kLinked, Asks(), kDone, u32(0x5BA0), u16(0x5BB8));
// Eight sets of three values, 16 bytes apart; the last four bytes of each set are left out. These
// 24 pointers are as many as the export test passes.
ACCESSOR(xpAI, kLinked, Asks(), kDone, s32(0x7010), s32(0x7014), s32(0x7018), s32(0x7020), s32(0x7024), s32(0x7028),
         s32(0x7030), s32(0x7034), s32(0x7038), s32(0x7040), s32(0x7044), s32(0x7048), s32(0x7050), s32(0x7054),
         s32(0x7058), s32(0x7060), s32(0x7064), s32(0x7068), s32(0x7070), s32(0x7074), s32(0x7078), s32(0x7080),
         s32(0x7084), s32(0x7088));

}  // namespace cdu
