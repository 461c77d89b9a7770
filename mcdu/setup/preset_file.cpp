/*
 * Turns a preset into the bytes of its file and back. PackPreset hands the records to a Writer,
 * which appends them as blocks and notes where each begins and, for legs, the last row.
 * UnpackPreset lets a Reader find the blocks through these tables and gives up at the first one
 * that does not fit, so a caller gets a complete preset or none.
 */
#include "mcdu/setup/preset_file.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <limits>
#include <tuple>

#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/setup/stored_flight.h"

namespace {

// The values are indexes into both tables and so part of the file's form: renumbering them would
// make saved presets unreadable. Entries 0 and 10 of the tables stay zero.
enum Block : size_t {
  kSetData = 1,
  kSecSetData,
  kCduData,
  kFlightLegs,
  kSecLegs,
  kMissedLegs,
  kAltnLegs,
  kRows,
  kFlapsThs
};

struct EntryRec {
  Text<24> Typed;

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Typed);
  }
};

// These 22 numbers of four bytes stand before the blocks, so the first block begins at position
// 89, counted from 1.
struct Tables {
  std::array<int32_t, 11> PresetOffsets{}, PresetCounts{};

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.PresetOffsets, r.PresetCounts);
  }
};

class Writer {
 public:
  template <Record T>
  void Put(Block block, const T& record) {
    Append(block, Pack(record));
  }
  void Put(Block block, const List<LegRec>& legs) {
    // Row 0 is packed as well, so a last row of 12 stands for 13 records, and Take adds the one
    // again.
    tables.PresetCounts[block] = legs.Last();
    Append(block, PackAll(legs));
  }
  std::string Bytes() const { return Pack(tables) + blocks; }

 private:
  void Append(Block block, const std::string& bytes) {
    // The position has to be noted before the bytes are appended, while the size of blocks is
    // still the beginning of the new one.
    tables.PresetOffsets[block] = static_cast<int32_t>(PackedSize<Tables> + blocks.size() + 1);
    blocks += bytes;
  }

  Tables tables;
  std::string blocks;
};

// Each Take says whether its block is there whole.
class Reader {
 public:
  // Keeps only a view, so the bytes must outlive the Reader, and they must be long enough for the
  // tables.
  explicit Reader(std::string_view file) : bytes(file), tables(Unpack<Tables>(file)) {}

  // A block that was never put keeps the position 0. Any other position counts as present, so a
  // damaged one is refused and not taken for a missing block.
  bool Lacks(Block block) const { return tables.PresetOffsets[block] == 0; }

  template <Record T>
  bool Take(Block block, T& record) const {
    const std::string_view part = Part(block, PackedSize<T>);
    if (!part.empty()) record = Unpack<T>(part);
    return !part.empty();
  }
  // The legs are already replaced when IsFlyable says no, so after false the list must not be
  // used.
  bool Take(Block block, List<LegRec>& legs) const {
    const int64_t count = int64_t{tables.PresetCounts[block]} + 1;
    const std::string_view part = Part(block, count * int64_t{PackedSize<LegRec>});
    if (part.empty()) return false;
    legs = UnpackLegs(part);
    return IsFlyable(legs);
  }

 private:
  std::string_view Part(Block block, int64_t size) const {
    const int64_t begin = int64_t{tables.PresetOffsets[block]} - 1;
    // Refuses a block that begins inside the tables, has no size or runs past the end. With 64
    // bits, even the largest stored position and count cannot overflow the sum.
    if (begin < int64_t{PackedSize<Tables>} || size <= 0 || begin + size > std::ssize(bytes)) return {};
    return bytes.substr(static_cast<size_t>(begin), static_cast<size_t>(size));
  }

  std::string_view bytes;
  Tables tables;
};

// The sign of these values is a mark, and the lowest number has no magnitude.
bool HasMagnitudes(const Preset& preset) {
  return std::min({preset.SetData.TransAlt, preset.SecSetData.TransAlt, preset.CduData.DhMda}) >
         std::numeric_limits<int32_t>::min();
}

}  // namespace

std::string PackPreset(const Preset& preset) {
  Writer file;
  file.Put(kSetData, preset.SetData);
  file.Put(kSecSetData, preset.SecSetData);
  file.Put(kCduData, preset.CduData);
  file.Put(kFlightLegs, preset.FlightLegs);
  file.Put(kSecLegs, preset.SecLegs);
  file.Put(kMissedLegs, preset.MissedLegs);
  file.Put(kAltnLegs, preset.AltnLegs);
  List<LegRec> rows;
  // The rows travel as legs, so they share the packing and the checks of the leg blocks.
  for (const RouteExtraRec& row : preset.RouteExtra) rows.Add(RowTrailer(row));
  if (!rows.Empty()) file.Put(kRows, rows);
  if (!preset.FlapsThs.empty()) file.Put(kFlapsThs, EntryRec{preset.FlapsThs});
  return file.Bytes();
}

std::optional<Preset> UnpackPreset(std::string_view bytes) {
  if (bytes.size() < PackedSize<Tables>) return std::nullopt;
  const Reader file(bytes);
  Preset preset;
  List<LegRec> rows;
  EntryRec flapsThs;
  // The first five blocks are required. The other four may be absent, but one that has a position
  // must also be readable.
  const bool whole =
      file.Take(kSetData, preset.SetData) && file.Take(kSecSetData, preset.SecSetData) &&
      file.Take(kCduData, preset.CduData) && file.Take(kFlightLegs, preset.FlightLegs) &&
      file.Take(kSecLegs, preset.SecLegs) && (file.Lacks(kMissedLegs) || file.Take(kMissedLegs, preset.MissedLegs)) &&
      (file.Lacks(kAltnLegs) || file.Take(kAltnLegs, preset.AltnLegs)) &&
      (file.Lacks(kRows) || file.Take(kRows, rows)) && (file.Lacks(kFlapsThs) || file.Take(kFlapsThs, flapsThs));
  if (!whole || !HasMagnitudes(preset)) return std::nullopt;
  if (!IsFlyable(preset.SetData) || !IsFlyable(preset.SecSetData)) return std::nullopt;
  for (const LegRec& row : rows) preset.RouteExtra.Add(RowOf(row));
  // A blank entry counts like a missing block and leaves FlapsThs empty.
  if (!flapsThs.Typed.Blank()) preset.FlapsThs = flapsThs.Typed.Str();
  return preset;
}
