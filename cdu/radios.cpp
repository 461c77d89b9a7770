// Accessors for the radios, the landing system's transmitter and the simulator's own autopilot panel.
#include "cdu/accessor.h"

namespace cdu {
namespace {

// BCD: the main word holds three digits, the extension word the thousands above and the tenths below them.
int AdfFrequency(int main, int extension) {
  // Times 16 moves the three digits up one place for the tenths: main 0x234 with extension 0x105
  // gives 0x2340 + 5 + 0x10000 = 0x12345, that is 1234.5.
  return main * 16 + (extension & 0xFF) + ((extension & 0x100) ? 0x10000 : 0);
}

// Signed metres, 10001750 of them to 90 degrees: 5000875 gives 45, and south is negative.
double Latitude(int32_t word) {
  return word * 0.5 * 1.7996850691729345e-5;
}

// The two factors make 360 / 2^32, so 2^30 gives 90 and west is negative.
double Longitude(int32_t word) {
  return word * 0.00390625 * 2.1457671599556263e-5;
}

double Reciprocal(int course) {
  return course * kDegrees65536 + 180;
}

// The slope is stored as a negative angle that wraps at 65536: 64990 is 357 degrees, which gives
// 3.
double GlideSlope(int slope) {
  return 360 - slope * kDegrees65536;
}

// Both flags together give 129.
int ReceiverStatus(int receiving, int second) {
  const int flags = u16(0x3300);
  return ((flags & receiving) ? 128 : 0) + ((flags & second) ? 1 : 0);
}

// 1 outer, 2 middle, 3 inner; the last one that is received.
int Marker() {
  if (u16(0x0BB0) != 0) return 3;
  if (u16(0x0BAE) != 0) return 2;
  return u16(0x0BAC) != 0 ? 1 : 0;
}

// The word is read unsigned, so a descent of 500 arrives as 65036 and 65036 - 65536 restores -500.
int VerticalSpeed(int word) {
  return word > 32000 ? word - 65536 : word;
}

// Metres with 16 fraction bits, turned into whole feet with the reciprocal of the factor in
// setAPAlt, so both must change together.
double TargetAltitude() {
  return static_cast<double>(Whole(u32(0x07D4) / 65536.0 * 3.280834F));
}

}  // namespace

// All of this lies in the row of 0x3300 except 0x0330, which an unconditional row reads. A value
// from another conditional row would need its group in Asks.
ACCESSOR(fsNavs, kLinked, Asks(0x3300), kDone, ReceiverStatus(2, 64), u16(0x0350), Long(byte(0x0C4B)),
         Long(u16(0x0C4E)), u32(0x0C29), u16(0x0C50) * kDegrees182, u16(0x0C48), byte(0x0C4C), ReceiverStatus(4, 4096),
         u16(0x0352), Long(byte(0x0C5B)), Long(u16(0x0C5E)), u32(0x0C33), u16(0x0C60) * kDegrees182,
         AdfFrequency(u16(0x034C), u16(0x0356)), u16(0x0C6A) * kDegrees182, Marker(), Inches(u16(0x0330)));
ACCESSOR(fsNavIDs, kCached, Asks(0x3300), kDone, dbl(0x3000), dbl(0x301F), dbl(0x303E));
ACCESSOR(fsComXpdr, kCached, Asks(0x3300), kDone, u16(0x034E), u16(0x0354));
// 0x3118 belongs to the row of 0x311E, hence the second group.
ACCESSOR(fsComXpdrEx, kCached, Asks(0x311E, 0x3300), kDone, u16(0x034E), u16(0x0354), u16(0x3118),
         AdfFrequency(u16(0x02D4), u16(0x02D6)));
ACCESSOR(fsAdf2, kCached, Asks(0x3300), kDone, AdfFrequency(u16(0x02D4), u16(0x02D6)), u16(0x02D8) * kDegrees182);
// Asks for nothing, so its blocks are read only once another accessor, such as fsNavs, has asked
// for 0x3300. The pair picks the image of 0x0C59 inside that group's 26 bytes from 0x0C48, not the
// one in the row of 0x0C59. High byte 1 and low byte 44 make 300.
ACCESSOR(fsLoc2, kLinked, Asks(), kDone, byte(0x0C6E) * 256 + byte({0x0C59, 0x3300}), byte(0x0C6F), u16(0x0C48),
         u16(0x3300));
ACCESSOR(Vor0, kLinked, Asks(0x5494), 55, u16(0x5494), u16(0x5496));
ACCESSOR(Vor0Sim, kLinked, Asks(0x5494), kDone, u16(0x5494), u16(0x5496), u16(0x5498), u16(0x549A), u16(0x549C),
         u16(0x549E));
ACCESSOR(fsNavss, kLinked, Asks(0x5494), kDone, u16(0x5494), u16(0x5496), u16(0x5498), u16(0x549A), u16(0x549C),
         u16(0x549E));
// No group is needed: the unconditional row with 56 bytes from 0x0844 covers these offsets, though
// a short poll leaves it out.
ACCESSOR(fsILS, kLinked, Asks(), kDone, Latitude(s32(0x085C)), Longitude(s32(0x0864)), u32(0x086C) * kFeetExactly,
         Reciprocal(u16(0x0870)), GlideSlope(u16(0x0872)));
ACCESSOR(fsILSEx, kCached, Asks(), kDone, Latitude(s32(0x085C)), Longitude(s32(0x0864)), u32(0x086C) * kFeetExactly,
         Reciprocal(u16(0x0870)), GlideSlope(u16(0x0872)), Latitude(s32(0x0874)), Longitude(s32(0x0878)));
ACCESSOR(fsILS2Ex, kCached, Asks(), kDone, Latitude(s32(0x0858)), Longitude(s32(0x0860)), u32(0x0854) * kFeetExactly,
         Reciprocal(u16(0x0844)), GlideSlope(u16(0x0846)), Latitude(s32(0x084C)), Longitude(s32(0x0850)));
ACCESSOR(fsStandby, kLinked, Asks(0x311E), kDone, Long(u16(0x3118)), Long(u16(0x311A)), Long(u16(0x311C)),
         Long(u16({0x311E, 0x311E})), Long(u16({0x3120, 0x311E})), Long(u16({0x311E, 0x311E})),
         Long(byte({0x3122, 0x311E})), Long(0));
// The 0x07BC row is read once per asking, so a call returns what an earlier poll brought and
// orders fresh values for the next.
ACCESSOR(fsAutoPilotRead, kCached, Asks(0x07BC), kDone, s32(0x07BC),
         Bits({s32(0x07C8) != 0, s32(0x07D0) != 0, s32(0x07C4) != 0, s32(0x07FC) != 0, s32(0x0800) != 0,
               s32(0x0808) != 0, u16(0x0366) != 0, s32(0x2EE0) != 0}),
         u32(0x07CC) / 65536.0 * 360.088, TargetAltitude(), VerticalSpeed(u16(0x07F2)),
         Bits({s32(0x0810) != 0, s32(0x07DC) != 0, s32(0x07E4) != 0, s32(0x080C) != 0}), u16(0x07E2), u32(0x07E8));
ACCESSOR(AirbusExtra, kCached, Asks(0x48F0), kDone, Long(u16(0x48F0)), Long(u16(0x48F2)), Long(u16(0x48F6)),
         Long(u16(0x48FC)));
ACCESSOR(AirbusExtraEx, kCached, Asks(0x48F0), kDone, Long(u16(0x48F0)), Long(u16(0x48F2)), Long(u16(0x48F6)),
         Long(u16(0x48FC)), Long(s32(0x5490)));

}  // namespace cdu
