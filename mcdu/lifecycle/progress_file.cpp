/*
 * Turns the progress of a flight under way into one string of bytes and back. Packing and
 * unpacking walk the same parts in the same order, so a change to one needs its twin in the other.
 * Unpacking refuses the whole when its digest is wrong, a list is cut short, the plan differs or
 * the values could not be flown. Both ways take the digest of the plan from the global plan and
 * SetData at the moment of the call, so the plan must be in place before unpacking.
 */
#include "mcdu/lifecycle/progress_file.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <tuple>
#include <utility>
#include <vector>

#include "mcdu/common/files/record_files.h"
#include "mcdu/setup/stored_flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

// FNV-1a.
uint32_t Digest(std::string_view bytes) {
  constexpr uint32_t kBasis = 2166136261, kPrime = 16777619;
  uint32_t digest = kBasis;
  // Without the cast a byte of 0x80 or more would, where char is signed, be widened with ones and
  // change the digest. The product wraps at 32 bits, as the algorithm needs.
  for (const char byte : bytes) digest = (digest ^ static_cast<uint8_t>(byte)) * kPrime;
  return digest;
}

// The active leg counts too: the same legs with another one active are another plan here.
uint32_t PlanDigest() {
  std::string bytes = PackAll(plan.FlightLegs);
  PutField(bytes, SetData.ActiveLeg);
  return Digest(bytes);
}

// The order of this array is the order of the lists in the bytes. A template, so that it serves a
// const progress for packing and a writable one for unpacking.
template <class Progress>
auto ListsOf(Progress& progress) {
  return std::array{&progress.MissedLegs, &progress.ApprPlanLegs, &progress.ApprMissedLegs};
}

// false: the bytes do not hold as many legs as they say.
bool TakeLegs(std::string_view& bytes, List<LegRec>& legs) {
  uint32_t count = 0;
  TakeField(bytes, count);
  const size_t size = count * PackedSize<LegRec>;
  // Packing counts element 0 as well, so a list of three legs says 4.
  if (count == 0 || size > bytes.size()) return false;
  legs = UnpackAll<LegRec>(bytes.substr(0, size));
  bytes.remove_prefix(size);
  return true;
}

// An upper limit as it is stored, with its role as one byte.
struct LimitRec {
  int32_t Row = 0;
  double Lat = 0, Lon = 0, Altitude = 0, Cruise = 0;
  uint8_t Role = 0;

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Row, r.Lat, r.Lon, r.Altitude, r.Cruise, r.Role);
  }
};

// false: the bytes are not a whole number of limits.
bool TakeLimits(std::string_view bytes, std::vector<UpperLimit>& limits) {
  // The limits have no count before them: they run to the end of the bytes and so must come last.
  // No bytes at all means no limits.
  if (bytes.size() % PackedSize<LimitRec> != 0) return false;
  while (!bytes.empty()) {
    LimitRec limit;
    TakeField(bytes, limit);
    const auto role = static_cast<UpperLimit::Role>(limit.Role);
    // The cast accepts whatever number the byte holds, so the range is tested here.
    if (role > UpperLimit::Role::leftBelow) return false;
    limits.push_back({limit.Row, limit.Lat, limit.Lon, limit.Altitude, limit.Cruise, role});
  }
  return true;
}

bool IsSound(const FlightProgress& progress) {
  // A NaN fails the comparison with this bound too and needs no test of its own.
  constexpr double kLargest = 1e6;  // in each of their units
  const HoldRec& hold = progress.HoldData;
  const std::array numbers{
      progress.LastAlt, progress.HoldLat, progress.HoldLon, progress.ArrIlsFreq, progress.ArrIlsCourse,
      hold.FixLat,      hold.FixLon,      hold.LegTime,     hold.LegDistance,    progress.ZeroFuelWeight};
  // IsFlyable takes a list, so the single leg is wrapped in one.
  List<LegRec> start;
  start[0] = progress.FromLeg;
  return progress.FlightPhase >= 0 && progress.FlightPhase <= kGoAroundPhase && IsFlyable(start) &&
         std::ranges::all_of(numbers, [](double number) { return std::abs(number) < kLargest; }) &&
         std::ranges::all_of(ListsOf(progress), [](const List<LegRec>* legs) { return IsFlyable(*legs); });
}

}  // namespace

std::string PackProgress(const FlightProgress& progress) {
  std::string bytes;
  PutField(bytes, PlanDigest());
  PutField(bytes, progress);
  for (const List<LegRec>* legs : ListsOf(progress)) {
    PutField(bytes, static_cast<uint32_t>(legs->Last() + 1));
    bytes += PackAll(*legs);
  }
  for (const UpperLimit& limit : progress.UpperLimits) {
    PutField(bytes,
             LimitRec{limit.Row, limit.Lat, limit.Lon, limit.Altitude, limit.Cruise, static_cast<uint8_t>(limit.role)});
  }
  return WithDigest(std::move(bytes));
}

std::optional<FlightProgress> UnpackProgress(std::string_view bytes) {
  // With fewer than four bytes, say 3, this gives 3 - 3 = 0 instead of a wrapped length. The
  // comparison below then fails, as the digest alone has four.
  std::string_view rest = bytes.substr(0, bytes.size() - std::min(bytes.size(), sizeof(uint32_t)));
  if (WithDigest(std::string(rest)) != bytes) return {};
  uint32_t planDigest = 0;
  FlightProgress progress;
  TakeField(rest, planDigest);
  TakeField(rest, progress);
  for (List<LegRec>* legs : ListsOf(progress))
    if (!TakeLegs(rest, *legs)) return {};
  if (!TakeLimits(rest, progress.UpperLimits) || planDigest != PlanDigest() || !IsSound(progress)) return {};
  return progress;
}

std::string WithDigest(std::string bytes) {
  // The digest is worked out before PutField appends it, so it covers the bytes without itself.
  PutField(bytes, Digest(bytes));
  return bytes;
}
