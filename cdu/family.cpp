// The words through which the family's programs talk to each other.
#include "cdu/accessor.h"

namespace cdu {

// Mode block 0x04E0, in every poll
ACCESSOR(fsMCPModes, kCached, Asks(), kDone, u16(0x04E4), u16(0x04E6), u16(0x04E0), u16(0x04E8), u16(0x04E2));
ACCESSOR(fsThrust, kCached, Asks(), kDone, Long(u16(0x04EA)), Long(u16(0x04EC)), Long(u16(0x04EE)));
ACCESSOR(fsPanelRead, kLinked, Asks(), kDone, u16(0x04F0), u16(0x04F2), u16(0x04F4), u16(0x04F6), u16(0x04F8),
         u16(0x04FA), u16(0x04FC), u16(0x04FE));
ACCESSOR(fsAPModesRead, kLinked, Asks(), kDone, u16(0x0500), u16(0x0502), u16(0x0504));
ACCESSOR(fsModesRead, kCached, Asks(), kDone, u16(0x0506), u16(0x0508), u16(0x050A));
// The same three words as fsModesRead, here through Long; fsMCPSwitch reads the last of them too.
ACCESSOR(fsEnginesWarn, kCached, Asks(), kDone, Long(u16(0x0506)), Long(u16(0x0508)), Long(u16(0x050A)));
ACCESSOR(fsMCPSwitch, kLinked, Asks(), kDone, u16(0x050A));
ACCESSOR(fsCDUData, kCached, Asks(), kDone, Long(u16(0x0514)), Long(u16(0x0512)));
ACCESSOR(fsCDUExtras, kCached, Asks(), kDone, Long(u16(0x0516)), Long(u16(0x0518)), Long(u16(0x051A)),
         Long(u16(0x052C)));
ACCESSOR(fsMCPFlags, kCached, Asks(), kDone, Long(u16(0x051C)));
ACCESSOR(fsCDUModes, kCached, Asks(), kDone, Long(u16(0x0520)), Long(u16(0x0522)), Long(u16(0x0524)), Long(u16(0x0526)),
         Long(u16(0x0528)), Long(u16(0x052A)));
ACCESSOR(fsCDUPath, kCached, Asks(), kDone, Long(u16(0x052E)));

// Key and command block 0x5400, in every poll, and the remote-unit block 0x5430
ACCESSOR(qxVersions, kLinked, Asks(), 100 + u16({0x3308, kFullPoll}), u16(0x5400), u16(0x5402), u16(0x5404));
ACCESSOR(fsMCPInputs, kLinked, Asks(), kDone, Long(u16(0x5406)), Long(u16(0x5408)), Long(u16(0x540A)),
         Long(u16(0x540C)), Long(u16(0x540E)));
ACCESSOR(fsMCPFlips, kLinked, Asks(), kDone, Long(s32(0x5410)), Long(s32(0x5414)), Long(s32(0x5418)),
         Long(s32(0x541C)));
ACCESSOR(qxKeyIn, kLinked, Asks(), kDone, u16(0x542A), u16(0x542C), u16(0x542E));
// The doubles do not lie at multiples of eight, and 0x543D is even odd. That works because Get
// copies the bytes instead of casting the pointer.
ACCESSOR(fsRemoteCDU, kLinked, Asks(), kDone, u16(0x5430), u16(0x5432), dbl(0x5434), dbl(0x543D), dbl(0x5446),
         dbl(0x544E), dbl(0x5456), u16(0x5428));

// Words of the products
ACCESSOR(fsStandAlone, kLinked, Asks(), kDone, u16(0x5550), u16(0x5552), u16(0x5554), u16(0x5556));
ACCESSOR(fsPanelReadEx, kLinked, Asks(), kDone, u16({0x5520, kFullPoll}), u16(0x5522), u16(0x5524), u16(0x5526),
         u16(0x5528), u16(0x552A), u16(0x552C), u16(0x552E));
// Shares its group with qxCDUValues, so one fetch serves both.
ACCESSOR(fsQXSpeeds, kLinked, Asks(0x5508), kDone, Long(u16(0x5510)), Long(u16(0x5512)), Long(u16(0x5514)),
         Long(u16(0x5516)), Long(u16(0x5518)), Long(u16(0x551A)));
ACCESSOR(qxCDUValues, kLinked, Asks(0x5508), kDone, Long(u16(0x550A)), Long(u16(0x550C)), Long(u16(0x5508)),
         Long(u16(0x550E)), Long(u16(0x551C)), Long(u16(0x551E)));
ACCESSOR(qxGetFix, kLinked, Asks(0x5460), kDone, dbl(0x5460), dbl(0x5468), dbl(0x5470));
ACCESSOR(qxFBW, kLinked, Asks(0x58FC), kDone, u16(0x58FC));
ACCESSOR(qxMip, kCached, Asks(0x5530, 0x58FC), kDone, u16({0x5530, 0x5530}), u16(0x56F7), u16(0x6DCE), u16(0x5544));
// The status is the word at 0x5535 from the full poll and not a fixed code. The first value is the
// same offset from the group's image, so the two can differ until both have been read again.
ACCESSOR(qxMipFBW, kCached, Asks(0x5530, 0x58FC, 0x5749), u16({0x5535, kFullPoll}), u16({0x5535, 0x5530}), u16(0x56F7),
         u16(0x5718), u16(0x5544));
ACCESSOR(qxFailures, kLinked, Asks(0x5749), kDone, u32(0x574A), u16(0x574E), u16(0x55EE), 4, byte(0x5749));
ACCESSOR(qxFailFlags, kLinked, Asks(0x5749), kDone, s32(0x55D0), s32(0x55D4), s32(0x55D8), s32(0x55DC));
// Answers 1 when linked, and 2 without a link. The version words come from the image of group
// 0x5749, not from the full poll's that fsAccel and qxVersions read.
ACCESSOR(getSimulator, kLinked, Asks(0x5749, 0x5570), 1, u16({0x3308, 0x5749}), u16({0x3306, 0x5749}), u16(0x3322),
         u16(0x6FFE), u32(0x574A), u16(0x55EE));
// Only the first two values come from the simulator; 3 to 6 are constants that fill the remaining
// variables.
ACCESSOR(getSimulator2, kLinked, Asks(0x5749, 0x5570), 1, u32(0x574A), u16(0x55EE), 3, 4, 5, 6);
ACCESSOR(qxTempQNH, kCached, Asks(0x5536), kDone, Long(u16(0x5536)), Long(u16(0x5538)));
ACCESSOR(qxSoundsData, kCached, Asks(0x55B0), kDone, u16(0x5562), byte(0x556D) != 0, u16(0x5560), u16(0x5564),
         byte(0x5568), byte({0x3122, 0x55B0}));
// 5 is the answer with and without a link.
ACCESSOR(qxSystemsData, kCached, Asks(0x5570), 5, u16(0x5570), u16(0x5572), u16(0x5574));
ACCESSOR(qxInstData, kCached, Asks(0x5580), kDone, u16(0x5580), u16(0x5582), u16(0x5584));
ACCESSOR(qxDimmer, kCached, Asks(0x55F0), kDone, Long(byte(0x55F0)), Long(byte(0x55F1)), Long(byte(0x55F2)),
         Long(byte(0x55F3)), Long(byte(0x55F4)), Long(byte(0x55F5)));
ACCESSOR(qxDimmer2, kCached, Asks(0x55F0), kDone, Long(byte(0x55F6)), Long(byte(0x55F7)), Long(byte(0x55F8)),
         Long(byte(0x55F9)), Long(byte(0x55FA)), Long(byte(0x55F5)));
ACCESSOR(qxSelex, kLinked, Asks(0x547A), kDone, u32(0x547A), u32(0x547A), u32(0x547A));
ACCESSOR(qxBrakes, kLinked, Asks(0x55B0), kDone, byte(0x55B0), byte(0x55B1), u16(0x55B2), u16(0x55B4), u16(0x55B6),
         u16(0x55B8), 0);
ACCESSOR(MCPFlowRead, kLinked, Asks(0x5480), kDone, dbl(0x5480), dbl(0x5488));
// Two doubles, each delivered twice. They come with group 0x5860, while qxFDValues reads the same
// offsets from a group of their own; a fetch of one does not refresh the other.
ACCESSOR(qxAutopilot, kLinked, Asks(0x5860), kDone, dbl({0x58B0, 0x5860}), dbl({0x58B8, 0x5860}), dbl({0x58B0, 0x5860}),
         dbl({0x58B8, 0x5860}));
ACCESSOR(qxFDValues, kLinked, Asks(0x58B0), kDone, dbl({0x58B0, 0x58B0}), dbl({0x58B8, 0x58B0}), dbl({0x58B8, 0x58B0}));
// This getter, the two after it and qxAutopilot use one group, so a request by any of them
// refreshes the values of all four.
ACCESSOR(getTVRKWaypoint, kLinked, Asks(0x5860), kDone, dbl(0x5860), dbl(0x5868), dbl(0x5870), dbl(0x5878));
ACCESSOR(getTVRKSettings, kLinked, Asks(0x5860), kDone, dbl(0x5880), dbl(0x5888), dbl(0x5890), dbl(0x5898));
ACCESSOR(getTVRKFlags, kLinked, Asks(0x5860), kDone, Long(s32(0x58A0)), Long(s32(0x58A4)), Long(s32(0x58A8)),
         Long(s32(0x58AC)));

// The second argument says whether the engines' type shall come with their number.
EXPORT fsCheck(int32_t* checkWord, int32_t* engineCode, int32_t* planCounter) {
  *checkWord = u16(0x0510);
  *engineCode = u16(0x0AEC) + (*engineCode > 10 ? 10 * byte(0x0609) : 0);
  *planCounter = u16(0x0514);
  // No link is needed. The second argument is overwritten, so a caller has to set it before each
  // call: 11 on entry, with 2 at 0x0AEC and 5 at 0x0609, leaves 2 + 50 = 52, which would itself
  // ask for the type next time.
  return kDone;
}

// These two blocks have one image for both ways: what is set here, the getter returns before any poll.
EXPORT qxSetFix(const double* first, const double* second, const double* third) {
  // Checked first, so that without a link neither the cache nor a flag is touched.
  if (!state.SimConnected) return kNotConnected;
  Put(0x5460, *first);
  Put(0x5468, *second);
  Put(0x5470, *third);
  // The values are in place before the flag is raised, and the next poll sends the three together.
  Ask(Sent(0x5460));
  return kDone;
}

EXPORT setTVRKWaypoint(const double* first, const double* second, const double* third, const double* fourth) {
  if (!state.SimConnected) return kNotConnected;
  Put(0x5860, *first);
  Put(0x5868, *second);
  Put(0x5870, *third);
  Put(0x5878, *fourth);
  // Sends the first four doubles only; the settings and flags behind them in the getters' group
  // are not set here.
  Ask(Sent(0x5860));
  return kDone;
}

EXPORT qxSimOverride(const double* mode, const double* first, const double* second, const double* third,
                     const double* fourth, const double* fifth, const double* sixth) {
  // Has to be a constant expression, because At and Group look offsets up at compile time.
  constexpr int kBlock = Sent(0x11000);
  if (!state.SimConnected) return kNotConnected;
  Put({0x11000, kBlock}, *first);
  Put({0x11008, kBlock}, *second);
  Put({0x11010, kBlock}, *third);
  // Put takes its width from the value's type. These three fields are four bytes apart, so the
  // casts to float are needed; a double would reach into the next field.
  Put({0x11018, kBlock}, static_cast<float>(*fourth));
  Put({0x1101C, kBlock}, static_cast<float>(*fifth));
  Put({0x11020, kBlock}, static_cast<float>(*sixth));
  // The mode is the first argument but the last byte of the block. Whole8 keeps the low eight
  // bits: 2.9 is sent as 2, and 257 as 1.
  Put({0x11024, kBlock}, Whole8(*mode));
  Ask(kBlock);
  return kDone;
}

}  // namespace cdu
