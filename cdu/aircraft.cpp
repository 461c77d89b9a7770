// Accessors for the aircraft's general state, and the read mask.
#include "cdu/accessor.h"

namespace cdu {

// Hands out values that earlier polls left in state.OffsetCache and flags the groups that the next
// poll is to fetch. A call therefore answers with what is already there; what it asks for can be
// read only after a later poll. Accessors marked kLinked answer kNotConnected without a link,
// while the kCached ones go on returning the cache. fsProgSet and fsProgSetEx share SetMask, which
// also stores state.ReadMask; the engine accessors choose between two sources of a value by it.
ACCESSOR(fsGround, kCached, Asks(), kDone, u32(0x0020), u32(0x3324));
ACCESSOR(fsReadTime, kCached, Asks(), kDone, Long(u16(0x023B)));
// u16 at 0x023B takes two bytes: with 14 there and 30 at 0x023C, a little-endian machine gets 14 +
// 30 * 256 = 7694.
ACCESSOR(fsTime, kCached, Asks(), kDone, u16(0x023B), byte(0x023A), u16(0x0238), u16(0x0246));
ACCESSOR(fsExtras, kCached, Asks(0x11BA), kDone, u32(0x0574) * kFeet, u16(0x0C1A), u16(0x11BE), u16(0x0274));
// 0x2E98 is also in the group that fsdAngles asks for, so the image has to be named. The fourth
// variable gets a constant 0.
ACCESSOR(fsExtrasEx, kCached, Asks(0x11BA), kDone, dbl({0x2E98, 0x11BA}), dbl({0x2EA8, 0x11BA}), dbl({0x2EB8, 0x11BA}),
         0);
ACCESSOR(fsAngles, kCached, Asks(0x11BA), kDone, u16(0x11BE), dbl(0x2ED0), dbl(0x2ED8));
ACCESSOR(fsAnglesEx, kCached, Asks(0x11BA), kDone, u16(0x11BE), dbl(0x2ED0), dbl(0x2ED8), u16(0x11BA));
ACCESSOR(fsdAngles, kCached, Asks(0x2E98), kDone, dbl({0x2E98, 0x2E98}), dbl({0x2EA0, 0x2E98}), dbl({0x2EA8, 0x2E98}),
         dbl({0x2EB0, 0x2E98}), dbl({0x2EB8, 0x2E98}), dbl({0x2EC0, 0x2E98}));
ACCESSOR(fsSlipAoA, kCached, Asks(), kDone, byte(0x036E), s32({0x3101, kUnderBits1And2And64}));
// The shift drops eight fraction bits, so 25600 becomes 100. Two bytes of 1 make the last value 3.
ACCESSOR(fsWeights, kCached, Asks(0x30C0), kDone, dbl(0x30C0), u32(0x3BFC) >> 8, dbl(0x30C0),
         byte(0x036C) + 2 * byte(0x036D));
ACCESSOR(fsTick, kCached, Asks(), kDone, u16(0x337E));
ACCESSOR(fsTickMenu, kCached, Asks(), kDone, u16(0x337E), u16(0x3364));
ACCESSOR(fsCheckMessage, kCached, Asks(), kDone, Long(s32(0x3380)));
ACCESSOR(fsElectrical, kCached, Asks(0x2834), kDone, dbl(0x2834), 0, 0, 0);
ACCESSOR(fsLEFlaps, kCached, Asks(0x30E8), kDone, Long(u16(0x30E8)), Long(u16(0x30EA)), Long(u16(0x30EC)),
         Long(u16(0x30EE)));
ACCESSOR(fsRates, kLinked, Asks(0x0BEC), kDone, dbl(0x30A8), dbl(0x30B0), dbl(0x30B8));
ACCESSOR(fsAllGears, kLinked, Asks(0x0BEC), kDone, u32(0x0BEC), u32(0x0BF4), u32({0x0BF0, 0x0BEC}));
// The status is 1 with or without a link, so it says nothing about the values.
ACCESSOR(fsStbyGauges, kCached, Asks(0x553E), 1, Inches(u16(0x553E)), Inches(u16(0x553E)));
ACCESSOR(fsControls, kCached, Asks(0x0BB2), kDone, u16(0x0BE0), s16({0x0BD0, 0x0BB2}), s16(0x0BB2), s16(0x0BB6),
         s16(0x0BBA), s16(0x0BC0), u32({0x0BF0, kFullPoll}),
         u16({0x0BC8, kFullPoll}) != 0 ? u16({0x0BC8, kFullPoll}) : u16(0x0BCA), u16(0x029C), s32(0x5424), byte(0x2F80),
         s32(0x5420));
// Only the group at 0x0BC4 is asked for. 0x0BB2 begins another one, so its value is as old as the
// last poll that fetched that group.
ACCESSOR(fsControlsIn, kCached, Asks(0x0BC4), kDone, u16(0x0BDC), u16({0x0BD0, 0x0BC4}), s16(0x0BB2), s16(0x0BB6),
         s16({0x0C0A, 0x0BC4}), u16(0x0BC0), u16(0x0BE8), s16(0x0BC4), s16(0x0BC6), s16(0x0C08), s16({0x0BC8, 0x0BC4}),
         s32(0x5420));
// A nonzero override replaces its own value only: 0 at 0x584A and 500 at 0x584C give the word at
// 0x3328 and 500.
ACCESSOR(fsAxis, kLinked, Asks(0x3328), kDone, u16(0x584A) != 0 ? u16(0x584A) : u16(0x3328),
         u16(0x584C) != 0 ? u16(0x584C) : u16(0x332A), u16(0x332C), u16(0x310A), u16(0x332E));
ACCESSOR(fsAxisExtra, kLinked, Asks(0x55E0), kDone, u16(0x55E8), u16(0x55EA));
ACCESSOR(fsTrimEx, kLinked, Asks(0x2EC0), kDone, dbl({0x2EC0, 0x2EC0}), dbl({0x2EB0, 0x2EC0}), u16(0x0C04),
         u16(0x0C02));
ACCESSOR(fsRudderEx, kLinked, Asks(0x2EC0), 4, u32(0x0C0A), u16(0x573E), u16(0x5720), 0);
ACCESSOR(fsInterOthers, kLinked, Asks(0x3328), kDone, u16(0x5280), u16(0x32FC), u16(0x0D0C), u16(0x0D0C));

// Accelerations. 1, and nothing written, while the simulator's version word is 1.
EXPORT fsAccel(double* forwardKnots, double* upPerMinute, double* third, double* forward) {
  constexpr double kKnots = 3600 / 6076.0;  // of a foot per second
  if (!state.SimConnected) return kNotConnected;
  if (u16({0x3308, kFullPoll}) == 1) return 1;
  Ask(0x3060);
  Give({forwardKnots, upPerMinute, third, forward}, {dbl(0x3070) * kKnots, dbl(0x3068) * 60, dbl(0x3078), dbl(0x3070)});
  return kDone;
}

// A request of 0 asks for nothing, unless the simulator says that it has such data.
EXPORT fsGPSData(double* first, double* second, double* third, const double* request, double* zero, double* sixth,
                 double* available) {
  const bool has = s32(0x132C) != 0;
  // Ask stores the number itself and overwrites a flag already raised. Only its low 16 bits
  // remain: 2.9 asks with 2, but 65536 with 0.
  Ask(0x6004, has ? 1 : Whole16(*request));
  Give({first, second, third, zero, sixth, available}, {u32(0x6004), dbl(0x60AC), dbl(0x60B4), 0, dbl(0x6058), has});
  return kDone;
}

// The altitude as the second altimeter shows it, and that altimeter's setting.
EXPORT fsCopilotAlt(double* altitude, double* setting, double* word5532) {
  if (!state.SimConnected) return kNotConnected;
  const double feet = TrueAltitude() + AltimeterError(u16(0x552E));
  // The comparison is false for a NaN as well, so that too falls back to 0x3324.
  Give({altitude, setting, word5532},
       {feet < kNonsenseAltitude ? feet : s32(0x3324), Inches(u16(0x552E)), u16(0x5532)});
  return kDone;
}

namespace {

void SetMask(double mask, double* modeBits, double* groundSpeed) {
  constexpr double kKnots = 0.0005399934000840228 * 3600;  // of a metre per second
  int bits = u16(0x05DC);
  if (s16(0x0264) != 0) bits += 2;
  if (byte(0x3541) != 0) bits += 8;
  // A sum above 32 is given up as a whole: 1 + 2 + 8 stays 11, but 30 + 8 = 38 becomes 0.
  if (bits > 32) bits = 0;
  Ask(0x55B0);
  // The word has 16 fraction bits: 6553600 is 100 metres per second, about 194.4 knots.
  Give({modeBits, groundSpeed}, {bits, u32(0x02B4) / 65536.0 * kKnots});
  state.ReadMask = Whole16(mask);
}

}  // namespace

EXPORT fsProgSet(const double* mask, double* modeBits, double* groundSpeed) {
  if (!state.SimConnected) return kNotConnected;
  SetMask(*mask, modeBits, groundSpeed);
  return kDone;
}

EXPORT fsProgSetEx(const double* mask, double* modeBits, double* groundSpeed, double* word556A) {
  if (!state.SimConnected) return kNotConnected;
  SetMask(*mask, modeBits, groundSpeed);
  *word556A = u16(0x556A);
  return kDone;
}

}  // namespace cdu
