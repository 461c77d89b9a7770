// Writers that move the aircraft or set its engines. All writes are queued at once, for the next exchange of any kind.
#include <cmath>
#include <cstddef>

#include "cdu/cache.h"
#include "cdu/export.h"

namespace cdu {
namespace {

constexpr double kMetres = 1 / static_cast<double>(3.281F);  // a foot
constexpr double kLatitudeUnits = 10001750 / 90.0;           // of a degree
constexpr double kAngleUnits = 4294967296 / 360.0;           // of a degree
constexpr double kEngineWord = 163.83F;                      // of a percent
constexpr double kEgtWord = 19.06F;

// The simulator's position block from 0x0560 on, in the order and width of its fields.
struct Position {
  uint64_t latitude, longitude, altitude;
  uint32_t pitch, bank, heading;
};
constexpr uint32_t kPosition = 0x0560;
constexpr uint32_t kPositionSize = 36;
static_assert(offsetof(Position, heading) + sizeof(uint32_t) == kPositionSize);

// One signed 64-bit number that counts 2^32 for one. What lies outside wraps, as the angles do.
uint64_t Fixed(double value) {
  const double whole = std::floor(value);
  return (static_cast<uint64_t>(Whole(whole)) << 32) + static_cast<uint64_t>(Whole((value - whole) * 4294967296));
}

Position PositionOf(double latitude, double longitude, double altitude, double heading) {
  return {Fixed(latitude * kLatitudeUnits), Fixed(longitude * kAngleUnits), Fixed(altitude * kMetres), 0, 0,
          Whole32(heading * kAngleUnits)};
}

}  // namespace

// A form of 99.0 sets position and speed; any other value goes to 0x055C, the control word of a position setting.
EXPORT fsWritePos(const double* latitude, const double* longitude, const double* altitude, const double* heading,
                  const double* airspeed, const double* form) {
  if (!state.SimConnected) return kNotConnected;
  const Position position = PositionOf(*latitude, *longitude, *altitude, *heading);
  const uint32_t knots = Whole32(*airspeed);
  if (*form == 99.0) {
    const bool queued = state.LinkClient.Write(kPosition, kPositionSize, &position) && WriteAt(0x02BC, knots * 128);
    return queued ? kDone : kFailed;
  }
  char block[8 + kPositionSize];
  const uint32_t control[] = {knots, Whole32(*form)};
  std::memcpy(block, control, sizeof control);
  std::memcpy(block + sizeof control, &position, kPositionSize);
  return state.LinkClient.Write(0x0558, sizeof block, block) ? kDone : kFailed;
}

EXPORT fsWriteLatLon(const double* latitude, const double* longitude) {
  if (!state.SimConnected) return kNotConnected;
  const Position position = PositionOf(*latitude, *longitude, 0, 0);
  return state.LinkClient.Write(kPosition, offsetof(Position, altitude), &position) ? kDone : kFailed;
}

// What is written here also stands in the cache, so that the accessors return it before the next poll.
EXPORT fsWriteData(const double* latitude, const double* longitude, const double* altitude, const double* heading,
                   const double* pitch, const double* bank, const double* ias, const double* tas,
                   const double* groundSpeed, const double* vertSpeed, const double* radarAlt, const double* mach,
                   const void* /*unused*/, const void* /*unused*/) {
  if (!state.SimConnected) return kNotConnected;
  Position position = PositionOf(*latitude, *longitude, *altitude, *heading);
  position.pitch = Whole32(-*pitch * kAngleUnits);
  position.bank = Whole32(-*bank * kAngleUnits);
  const At<kPositionSize> image = 0x0560;
  std::memcpy(image.Bytes(), &position, kPositionSize);
  Put(0x02B4, Whole32(*groundSpeed / 3600 * 1851.8744855851949 * 65536));
  Put(0x02B8, Whole32(*tas * 128));
  Put(0x02BC, Whole32(*ias * 128));
  Put(0x02C8, Whole16(*vertSpeed * 1.3004799583846414));
  Put(0x31A0, *vertSpeed / 60);
  Put(0x11C6, Whole16(*mach * 20480));
  Put(0x31E4, Whole32(*radarAlt * kMetres * 65536));

  IpcClient& client = state.LinkClient;
  if (!client.Write(kPosition, kPositionSize, image.Bytes())) return kFailed;
  client.Write(0x02B4, 10, At<10>(0x02B4).Bytes());  // speeds, of the last one the low word
  client.Write(0x02C8, 2, At<2>(0x02C8).Bytes());
  client.Write(0x31A0, 8, At<8>(0x31A0).Bytes());
  client.Write(0x11C6, 2, At<2>(0x11C6).Bytes());
  client.Write(0x31E4, 4, At<4>(0x31E4).Bytes());
  return kDone;
}

// The arguments stand where fsEngines gives the same values out.
EXPORT fsWriteEngines(const double* n1Engine1, const double* n2Engine1, const double* n1Engine2,
                      const double* n2Engine2, const void*, const void*, const double* double0918, const double* egt1,
                      const void*, const void*, const double* double09B0, const double* egt2,
                      const double* airTemperature) {
  if (!state.SimConnected) return kNotConnected;
  WriteAt(0x0896, Whole16(*n2Engine1 * kEngineWord));
  WriteAt(0x0898, Whole16(*n1Engine1 * kEngineWord));
  WriteAt(0x092E, Whole16(*n2Engine2 * kEngineWord));
  WriteAt(0x0930, Whole16(*n1Engine2 * kEngineWord));
  WriteAt(0x0918, *double0918);
  WriteAt(0x09B0, *double09B0);
  WriteAt(0x08BE, Whole16(*egt1 * kEgtWord));
  WriteAt(0x0956, Whole16(*egt2 * kEgtWord));
  Put(0x11D0, Whole16(*airTemperature * 256));
  WriteAt(0x11D0, Get<uint16_t>(0x11D0));
  return kDone;
}

EXPORT fsWriteEngines34(const double* n1Engine3, const double* n2Engine3, const double* n1Engine4,
                        const double* n2Engine4, const void*, const void*, const void*, const double* egt3, const void*,
                        const void*, const void*, const double* egt4, const void*) {
  if (!state.SimConnected) return kNotConnected;
  WriteAt(0x09C6, Whole16(*n2Engine3 * kEngineWord));
  WriteAt(0x09C8, Whole16(*n1Engine3 * kEngineWord));
  WriteAt(0x0A5E, Whole16(*n2Engine4 * kEngineWord));
  WriteAt(0x0A60, Whole16(*n1Engine4 * kEngineWord));
  WriteAt(0x09EE, Whole16(*egt3 * kEgtWord));
  WriteAt(0x0A86, Whole16(*egt4 * kEgtWord));
  return kDone;
}

}  // namespace cdu
