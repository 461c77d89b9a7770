/*
 * Works out which station each receiver hears and writes its ident to the offsets. Receive reads
 * the tuned frequencies, which are kept as binary-coded decimals, turns them into MHz or kHz and
 * lets IdentOn search the stations. It keeps no state, so a newly tuned frequency or a new
 * position shows at the next call.
 */
#include "simulator/radios.h"

#include <array>
#include <cmath>
#include <numbers>

namespace simulator {
namespace {

constexpr double kRange = 200;           // NM
// Frequencies put together from digits can differ from the typed ones in the last bits, so they
// are not compared for equality.
constexpr double kSameChannel = 0.004;   // MHz or kHz
using IdentField = std::array<char, 6>;  // ended by code 0

int Decimal(uint16_t bcd) {
  // Each group of four bits is one decimal digit: 0x2280 gives 2280.
  return (bcd >> 12) * 1000 + (bcd >> 8 & 15) * 100 + (bcd >> 4 & 15) * 10 + (bcd & 15);
}

double Megahertz(uint16_t word) {
  // The leading 1 is not stored: 0x0810 gives 810 and so 108.10.
  return 100 + Decimal(word) / 100.0;
}

IdentField IdentOn(double frequency, const std::vector<Station>& stations, double latitude, double longitude) {
  IdentField field{};
  double least = kRange;
  for (const Station& station : stations) {
    if (std::abs(station.frequency - frequency) > kSameChannel) continue;
    // The remainder takes the short way across the date line: from 179.9 to -179.9 it is 0.2
    // degrees and not 359.8. The cosine allows for the meridians drawing together.
    const double east =
        std::remainder(station.longitude - longitude, 360) * std::cos(latitude * std::numbers::pi / 180);
    // One degree of latitude is 60 NM. The earth is taken as flat here.
    const double distance = 60 * std::hypot(station.latitude - latitude, east);
    if (distance > least) continue;
    least = distance;
    // Cleared again, or a shorter ident would keep the last letters of the one before. The copy
    // leaves at least one code 0 at the end.
    field = {};
    station.ident.copy(field.data(), field.size() - 1);
  }
  return field;
}

}  // namespace

void SwitchRadiosOn(OffsetServer& offsets) {
  offsets.Put<uint16_t>(0x0350, 0x0810);  // NAV 1, 108.10
  offsets.Put<uint16_t>(0x0352, 0x0800);  // NAV 2, 108.00
  offsets.Put<uint16_t>(0x034E, 0x2280);  // COM 1, 122.80
  offsets.Put<uint16_t>(0x0354, 0x2000);  // transponder
}

void Receive(OffsetServer& offsets, const std::vector<Station>& stations, double latitude, double longitude) {
  const auto receive = [&](uint32_t identOffset, double frequency) {
    offsets.Put(identOffset, IdentOn(frequency, stations, latitude, longitude));
  };
  receive(0x3000, Megahertz(offsets.Get<uint16_t>(0x0350)));
  receive(0x301F, Megahertz(offsets.Get<uint16_t>(0x0352)));
  // The word holds the whole kHz and the byte the tenths: 0x0340 and 5 give 340.5.
  receive(0x303E, Decimal(offsets.Get<uint16_t>(0x034C)) + offsets.Get<uint8_t>(0x0356) / 10.0);
}

}  // namespace simulator
