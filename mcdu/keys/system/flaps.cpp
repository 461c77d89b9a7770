// MONITOR DATA with its two logs, and FLAP TOOL, which moves the flaps and writes their angles into the aircraft type.
#include "mcdu/pages/system/flaps.h"

#include <algorithm>
#include <optional>
#include <string>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/files/type_library.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/times.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/text.h"

namespace {

constexpr int16_t kLogWanted = 5, kTypeChanged = 8;  // reasons for new predictions

std::string RateField(int value) {
  constexpr size_t kWidest = 6;
  const std::string text = Format(value, " 000");
  return text.substr(text.size() - std::min(text.size(), kWidest));
}

// The climb rates learnt in flight: a column for each 10 kt from 180, a line for each 5000 ft.
bool ExportClimbRates() {
  const auto& rates = CduData.VsLearnTable[0];
  std::string text = std::string(CduData.AircraftType.Full()) + "\r\n----- ";
  for (size_t band = 0; band < rates[0].size(); ++band) text += RateField(180 + 10 * static_cast<int>(band));
  for (size_t band = 0; band < rates.size(); ++band) {
    text += "\r\n" + RateField(5000 * static_cast<int>(band));
    for (const int16_t tens : rates[band]) text += RateField(tens * 10);
  }
  return WriteBytes("ClbRates.txt", text + "\r\n");
}

// The entry is an angle, or the simulator's own units where it is too large for one. false: it is neither.
bool CommandFlaps() {
  if (side.ScratchText.empty()) return true;
  const double entry = Val(TakeEntry());
  if (entry < 0 || entry > kFullFlapUnits) return false;
  const double units = entry > kFullFlapAngle ? entry : entry / kFullFlapAngle * kFullFlapUnits;
  fsWriteL(offset::kFlapsCommand, Whole<int32_t>(units));
  return true;
}

// The line behind a "flppos" line names the lever position that the angle belongs to.
bool NamesSettingOf(int key, std::string_view line) {
  const size_t equals = line.find('=');
  if (equals == line.npos) return false;
  std::string_view setting = Trim(line.substr(equals + 1));
  setting = Trim(setting.substr(0, setting.find('\t')));
  if (key == R1) return setting == "1";
  if (key == R2) return platform::Same(setting, "1+F") || setting == "11";
  return key <= R5 && Val(setting) == key - R1;
}

struct ChangedType {
  std::string text;
  bool angleUsed = false;  // the type has the setting of the key
};

std::optional<ChangedType> WithAngle(const std::string& path, int key, const std::string& angle) {
  platform::TextIn file;
  if (!file.Open(path)) return {};
  ChangedType type;
  for (std::string line, setting; file.Line(line);) {
    line = platform::Lower(line.erase(0, line.find_first_not_of(' ')));
    if (Contains(line, "=") && Trim(GetField(line, 1)) == "flppos" && file.Line(setting)) {
      if (NamesSettingOf(key, setting)) {
        line = "flppos=" + angle;
        type.angleUsed = true;
      }
      line += "\r\n" + setting;
    }
    type.text += line + "\r\n";
  }
  return type;
}

// Into the type's file and the copies of it that are in use. false: a file is not written.
bool SaveAngle(int key) {
  const std::string name = CduData.TypeName.Str();
  const std::string file = TypeLibraryFile(name, ".txt"), copy = TypeLibraryFile(name, ".bak");
  if (!FileExists(file)) return true;

  const std::string entry = side.ScratchText;
  const auto type = WithAngle(file, key, entry.empty() ? SignedText(FlapAngle(aircraft.FlapsPosRaw)) : entry);
  if (!type || !WriteBytes(copy, type->text) || !platform::Copy(copy, file)) return false;
  if (type->angleUsed) side.ScratchText.clear();
  guidance.FlapChangeTime = Now();  // the data cycle then loads the type again
  return platform::Copy(file, "CduType.txt") &&
         (settings.DataDir.empty() || platform::Copy(file, settings.DataDir + "CduType.txt"));
}

}  // namespace

bool MonitorKeys(int key) {
  switch (key) {
    case L6:
      side.CurrentPage = "MENU";  // the periodic refresh shows it
      return true;
    case R5:
      return ExportClimbRates();
    case R6:
      settings.FlightPathLog = true;
      predictions.RecalcRequest = kLogWanted;
      predictions.PredictionsDue = true;
      return true;
  }
  return false;
}

bool FlapToolKeys(int key) {
  if (key < L6 || !IsLineKey(key)) return false;
  if (key == R6) return CommandFlaps();
  if (key != L6) {
    BackToPrimaryPlan();
    if (!SaveAngle(key)) return false;
    predictions.RecalcRequest = kTypeChanged;
    ApplyModelMode();
  }
  ShowPage("FLAPS");
  return true;
}
