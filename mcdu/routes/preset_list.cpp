/*
 * Lists the presets by going through their folder, taking two airport codes from each file and
 * writing all lines in one go. Nothing is updated line by line, so a deletion is followed by a new
 * listing as well.
 */
#include "mcdu/routes/preset_list.h"

#include <vector>

#include "mcdu/common/files/file_names.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/state/records.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/settings.h"
#include "platform/files.h"

namespace {

bool PresetsListed = false;

std::string InFolder(const std::string& file) {
  return kPresetFolder + ("\\" + file);
}

// Origin and destination as they are stored: the flight data are the first block of a preset.
std::string Airports(const std::string& file) {
  constexpr int64_t kOriginAt = 98;
  std::string codes(2 * kIcaoLength, '\0');
  platform::Binary preset;
  if (preset.Open(InFolder(file))) preset.Read(kOriginAt, codes.data(), codes.size());
  // The codes stand side by side in the file: EDDFLOWW becomes EDDF LOWW.
  return codes.insert(kIcaoLength, " ");
}

// Deleting the last preset has to empty the list; in the other cases an empty folder leaves it as
// it was.
enum class WithoutPresets { keepList, emptyList };

void WriteList(WithoutPresets without) {
  const std::vector<platform::Found> files = platform::List(PresetPath("*"));
  if (files.empty() && without == WithoutPresets::keepList) return;
  std::string lines;
  for (const platform::Found& file : files)
    lines += file.name.substr(0, file.name.find('.')) + "/" + Airports(file.name) + "\r\n";
  WriteBytes(settings.DataDir + "presets.bin", lines, platform::Lasts::thisRun);
}

}  // namespace

std::string PresetPath(const std::string& name) {
  return InFolder(name + ".preset");
}

void ListPresets(bool force) {
  if (force) PresetsListed = false;
  if (PresetsListed || settings.DataDir.empty()) return;
  // Set only once a data folder is known, so calls before that do not use up the one listing of
  // the run.
  PresetsListed = true;
  WriteList(WithoutPresets::keepList);
}

void RefreshPresets() {
  if (settings.DataDir.empty()) return;
  WriteList(WithoutPresets::keepList);
  routes.PresetsDirty = false;
}

void DeletePreset(const std::string& name) {
  if (!IsPlainFileName(name) || !platform::Delete(PresetPath(name))) return;
  if (!settings.DataDir.empty()) WriteList(WithoutPresets::emptyList);
}
