// What the link to the EHID server knows of its unit, and the records that it sends. For this folder only.
#pragma once

#include <cstdint>
#include <string>

struct EhidState {
  int Socket = 0;
  bool EhidConnected = false;
  int32_t EhidDisplayId = 0, EhidLightsId = 0, EhidPowerId = 0;  // 0 until the unit has named them
  int32_t EhidUnitBase = 0;                                      // of the unit's devices
  int32_t EhidVersionBase = 0;                                   // the same, but only after a version record
  bool EhidScreenSent = false;                                   // a whole screen, since the link has connected
};
extern EhidState ehid;

// A record is its type and its whole length, two bytes each, and a payload. High bytes come first.
enum class EhidRequest : int16_t {
  setDevice = 0x0001,
  screenText = 0x0002,
  firstOfUnit = 0x0101,  // the server wants these two for a unit before it is used
  secondOfUnit = 0x0105,
  deviceList = 0x0203,
  version = 0x0301,
  aircraft = 0x0302,
  device = 0x0403,
};
constexpr size_t kEhidHeader = 4;  // bytes

// Devices, as offsets from the base of their unit. Of those with a number for a name only the server knows the use.
namespace device {
constexpr int32_t k06001 = 0x06001, kFailLight = 0x82102, k82501 = 0x82501, k82503 = 0x82503, kLights = 0x82504,
                  kDisplay = 0x83301, kBacklight = 0x88101, kPower = 0x89001;
constexpr int32_t kOn = 255, kOff = 0;
}  // namespace device

bool EhidSend(EhidRequest type, const std::string& payload = "");  // false: not sent
void EhidSet(int32_t device, int32_t value);
