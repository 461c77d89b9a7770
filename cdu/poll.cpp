// The polls: one exchange that fetches what the accessors asked for and sends what the setters left.
#include <algorithm>
#include <span>

#include "cdu/cache.h"
#include "cdu/export.h"
#include "cdu/units.h"
#include "platform/loop.h"

namespace cdu {

bool EngineTypeIs3() {
  return byte(0x0609) == 3;
}

bool HasExtension() {
  return u16(0x5BC2) != 0;
}

namespace {

constexpr int32_t kPollNotConnected = 44;
constexpr int kPause = 5;  // ms, before and after the exchange

bool Due(int row) {
  const Condition& condition = kRows[row].condition;
  if (kRows[row].poll == full && (state.ReadMask & kShortPoll)) return false;
  if (condition.bits && !(state.ReadMask & condition.bits)) return false;
  if (condition.group && !state.RequestFlags[kLayout.flag[row]]) return false;
  if (condition.otherGroup && !state.RequestFlags[kLayout.otherFlag[row]]) return false;
  return !condition.test || condition.test();
}

void Queue(int row) {
  const Condition& condition = kRows[row].condition;
  if (condition.once) state.RequestFlags[kLayout.flag[row]] = 0;
  if (condition.action) condition.action();
  for (int i = 0; i < kMostBlocks && kRows[row].blocks[i].size != 0; ++i) {
    const Block& block = kRows[row].blocks[i];
    const bool other = block.otherOffset && (state.ReadMask & kOtherAxisWord);
    const int offset = other ? block.otherOffset : block.offset;
    char* image = &state.OffsetCache[kLayout.position[row][i]];
    if (kRows[row].Writes()) {
      state.LinkClient.Write(offset, block.size, image);
    } else {
      state.LinkClient.Read(offset, block.size, image);
    }
  }
}

// Blocks that the reduced poll reads again, into the images that the full poll has for them.
struct Reread {
  consteval Reread(int blockOffset, int blockSize)
      : offset(blockOffset), size(blockSize), position(Find(blockOffset, blockSize, kAnyImage)) {}
  int offset, size, position;
};
constexpr Reread kReducedPoll[] = {{0x0020, 4}, {0x31E4, 4},  {0x029C, 2},  {0x02A0, 2}, {0x02B4, 12}, {0x02C8, 2},
                                   {0x0330, 2}, {0x04E0, 80}, {0x0560, 36}, {0x337E, 2}, {0x3364, 2}};
constexpr Reread kThirdEngine[] = {{0x0908, 4}};
constexpr Reread kFuel[] = {{0x0AF4, 2}, {0x0B74, 56}, {0x1244, 4}, {0x1248, 4}};
constexpr Reread kReducedPollEnd[] = {{0x11C6, 2}, {0x11D0, 2}, {0x3324, 4}, {0x5400, 48}, {0x5520, 20}};

void Queue(std::span<const Reread> blocks) {
  for (const Reread& block : blocks) {
    state.LinkClient.Read(block.offset, block.size, &state.OffsetCache[block.position]);
  }
}

// Sends the chain and begins a new one. After a failure the link counts as lost until it is initialised again.
bool Exchange() {
  platform::Hold(kPause);
  state.SimConnected = state.LinkClient.Process();
  if (!state.SimConnected) return false;
  platform::Hold(kPause);
  state.LinkClient.Begin();
  return true;
}

// The outputs of both polls, in order.
struct Aircraft {
  double *latitude, *longitude, *altitude, *magHeading, *pitch, *bank, *ias, *tas, *vertSpeed, *radarAlt, *mach,
      *throttlePct, *magVar;
};

constexpr double kDegrees = 360.0 / 4294967296;       // of an angle that fills 32 bits
constexpr double kLatitudeDegrees = 90 / 10001750.0;  // of a metre from the equator to the pole

// A signed 64-bit number that counts 2^32 for one.
double Fixed(At<8> at) {
  return static_cast<double>(Get<int64_t>(at)) / 4294967296;
}

// Pitch and bank: the simulator has them with the sign reversed.
double Attitude(uint32_t angle) {
  const double degrees = -(angle * kDegrees);
  return degrees < -180 ? degrees + 360 : degrees;
}

// West positive.
double Variation() {
  constexpr double kDegrees182 = 0.005493298F;  // 1 / 182.04
  const double variation = 360 - u16(0x02A0) * kDegrees182;
  return variation > 180 ? variation - 360 : variation;
}

// Also keeps the height for the weather layers.
double Altitude() {
  const double error = AltimeterError(u16(0x0330));
  const double corrected = TrueAltitude() + error;
  const double shown = corrected < kNonsenseAltitude ? corrected : s32(0x3324);
  const double altitude = corrected < kNonsenseAltitude ? TrueAltitude() : shown - error;

  double height = altitude - s32(0x0020) / 256.0 * kFeet;
  if (height == corrected) height = 0;
  if (HasExtension()) height = u32(0x5BCC) / 10;
  state.LayerHeight = Whole16(height / 256 * kFeet);
  return shown;
}

void Give(const Aircraft& aircraft) {
  *aircraft.latitude = Fixed(0x0560) * kLatitudeDegrees;
  *aircraft.longitude = Fixed(0x0568) * kDegrees;
  *aircraft.altitude = Altitude();
  const double variation = Variation();
  *aircraft.magVar = variation;
  *aircraft.magHeading = u32(0x0580) * kDegrees + variation;
  *aircraft.pitch = Attitude(u32(0x0578));
  *aircraft.bank = Attitude(u32(0x057C));
  *aircraft.ias = u32(0x02BC) / 128.0;
  *aircraft.tas = u32(0x02B8) / 128.0;
  *aircraft.radarAlt = (u32(0x31E4) >> 16) * kFeet;
  *aircraft.mach = u16(0x11C6) / 20478.0;
  *aircraft.throttlePct = u16(0x088C) * 100 / 16383.0;
}

int32_t FullPoll(const Aircraft& aircraft) {
  if (!state.SimConnected) return kPollNotConnected;
  for (int row = 0; row < kRowCount; ++row) {
    if (Due(row)) Queue(row);
  }
  if (!Exchange()) return kFailed;
  Give(aircraft);
  *aircraft.vertSpeed = std::clamp(dbl(0x31A0) * 60, -15000.0, 15000.0);
  if (*aircraft.ias > 10'000) *aircraft.ias = 0;
  if (*aircraft.radarAlt > 150'000) *aircraft.radarAlt = 0;
  return kDone;
}

int32_t ReducedPoll(const Aircraft& aircraft) {
  if (!state.SimConnected) return kPollNotConnected;
  Queue(kReducedPoll);
  if (EngineTypeIs3()) Queue(kThirdEngine);
  if (state.RequestFlags[Group(0x0AF4).flag]) Queue(kFuel);
  Queue(kReducedPollEnd);
  if (!Exchange()) return kFailed;
  Give(aircraft);
  const int word = u16(0x02C8);  // metres per second x 256
  *aircraft.vertSpeed = (word > 32'000 ? word - 65'536 : word) / 256.0 * 196.86F;
  return kDone;
}

}  // namespace

EXPORT fsReadData(double* latitude, double* longitude, double* altitude, double* magHeading, double* pitch,
                  double* bank, double* ias, double* tas, double* vertSpeed, double* radarAlt, double* mach,
                  double* throttlePct, double* magVar) {
  return FullPoll({latitude, longitude, altitude, magHeading, pitch, bank, ias, tas, vertSpeed, radarAlt, mach,
                   throttlePct, magVar});
}

EXPORT fsReadDataMin(double* latitude, double* longitude, double* altitude, double* magHeading, double* pitch,
                     double* bank, double* ias, double* tas, double* vertSpeed, double* radarAlt, double* mach,
                     double* throttlePct, double* magVar) {
  return ReducedPoll({latitude, longitude, altitude, magHeading, pitch, bank, ias, tas, vertSpeed, radarAlt, mach,
                      throttlePct, magVar});
}

// Sends what is queued. The one short read keeps the chain from being empty.
EXPORT fsRequest(const void* /*unused*/) {
  if (!state.SimConnected) return kNotConnected;
  state.LinkClient.Read(0x02C8, 2, At<2>(0x02C8).Bytes());
  if (!state.LinkClient.Process()) return kFailed;
  state.LinkClient.Begin();
  return kDone;
}

}  // namespace cdu
