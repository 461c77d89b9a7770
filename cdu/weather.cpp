// Accessors for the weather around the aircraft and for the traffic around it.
#include <algorithm>
#include <cstring>

#include "cdu/accessor.h"

namespace cdu {
namespace {

struct Layer {
  int ceiling, speed, direction;
};

Layer GetLayer(int number) {
  switch (number) {
    case 1:
      return {u16(0x0EE2), u16(0x0EE6), u16(0x0EE8)};
    case 2:
      return {u16(0x0ED6), u16(0x0EDA), u16(0x0EDC)};
    default:
      return {u16(0x0ECA), u16(0x0ECE), u16(0x0ED0)};
  }
}

// From the upper layer (1) to the lower one (3), the first whose ceiling is above the aircraft; 0: none.
int LayerHere() {
  for (int number = 1; number <= 3; ++number) {
    if (GetLayer(number).ceiling > state.LayerHeight) return number;
  }
  return 0;
}

double WindSpeed() {
  const int speed = u16(0x0E90);
  return speed > 60000 ? 65535 - speed : speed;
}

// The simulator's table of other aircraft. A call asks for one entry and gives out the entry that the exchange before
// brought.
constexpr uint32_t kTrafficTable = 0xF080;
constexpr size_t kLabel = 22;  // position in a record
constexpr size_t kLabelSize = 18;
char trafficRecord[40];
char closeTrafficRecord[52];

struct TrafficOutputs {
  int32_t* id;
  double *latitude, *longitude, *altitude;
  int32_t *heading, *speed, *vertSpeed;
};

template <typename T>
T Field(const char* record, size_t position) {
  T value;
  std::memcpy(&value, record + position, sizeof value);
  return value;
}

int32_t GiveTraffic(uint32_t entry, char* record, uint32_t size, const TrafficOutputs& outputs) {
  if (!state.SimConnected) return kNotConnected;
  state.LinkClient.Read(kTrafficTable + entry, size, record);
  *outputs.id = Field<int32_t>(record, 0);
  *outputs.latitude = Field<float>(record, 4);
  *outputs.longitude = Field<float>(record, 8);
  *outputs.altitude = Field<float>(record, 12);
  *outputs.heading = Field<uint16_t>(record, 16);
  *outputs.speed = Field<uint16_t>(record, 18);
  *outputs.vertSpeed = Field<int16_t>(record, 20);
  return kDone;
}

}  // namespace

ACCESSOR(fsWind, kCached, Asks(0x0E90), kDone, u16(0x0E92), WindSpeed());
ACCESSOR(LayerTop, kCached, Asks(0x0E90), kDone, u16(0x0EEE) * kFeet);
ACCESSOR(getTCASHeader, kLinked, Asks(), kDone, Long(u16(0xF004)), Long(u16({0x5520, kUnderBit1})));

EXPORT fsWX(double* direction, double* speed) {
  Ask(0x0E90);
  const int number = LayerHere();
  *direction = number ? GetLayer(number).direction : 0;
  *speed = number ? GetLayer(number).speed : 0;
  return kDone;
}

// The layer's number is written only when there is one.
EXPORT fsWXLayer(double* direction, double* speed, double* word0E8A, int32_t* layer) {
  fsWX(direction, speed);
  *word0E8A = u16(0x0E8A);
  if (const int number = LayerHere()) *layer = number;
  return kDone;
}

// Walks the layers, one a call: an index of 0 gives an empty one, 1 to 3 the layers from the top.
EXPORT fsWXCheck(double* direction, double* speed, double* ceiling, int32_t* index) {
  Ask(0x0E90);
  if (*index < 0 || *index > 3) return kDone;
  const Layer layer = *index == 0 ? Layer{} : GetLayer(*index);
  Give({direction, speed, ceiling}, {layer.direction, layer.speed, layer.ceiling});
  ++*index;
  return kDone;
}

// The block of an external weather program.
EXPORT callActiveSky(int32_t* long8628, int32_t* long862C, int16_t* word8630, int32_t* word8602,
                     const void* /*unused*/) {
  constexpr int32_t kNoWeatherProgram = 12345;
  if (!state.SimConnected) return kNoWeatherProgram;
  Ask(0x8600);
  Give({long8628, long862C, word8630, word8602},
       {Long(s32(0x8628)), Long(s32(0x862C)), Short(u16(0x8630)), Long(u16(0x8602))});
  return byte(0x8600);
}

EXPORT getTCAS(const uint32_t* entry, int32_t* id, double* latitude, double* longitude, double* altitude,
               int32_t* heading, int32_t* speed, int32_t* vertSpeed) {
  return GiveTraffic(*entry, trafficRecord, sizeof trafficRecord,
                     {id, latitude, longitude, altitude, heading, speed, vertSpeed});
}

EXPORT getTCASclose(const uint32_t* entry, int32_t* id, double* latitude, double* longitude, double* altitude,
                    int32_t* heading, int32_t* speed, int32_t* vertSpeed) {
  return GiveTraffic(*entry, closeTrafficRecord, sizeof closeTrafficRecord,
                     {id, latitude, longitude, altitude, heading, speed, vertSpeed});
}

// The buffer holds at least 19 bytes.
EXPORT getTCASLabel(char* label) {
  const char* begin = trafficRecord + kLabel;
  const char* end = std::find(begin, begin + kLabelSize, '\0');
  *std::copy(begin, end, label) = '\0';
  return kDone;
}

}  // namespace cdu
