// Another program sets a flight up: it leaves lines "KEY=value" in "session.bin", and the unit enters them as the pilot
// would. The pages answer a bad value in the scratchpad, and the replay goes on.
#include <algorithm>
#include <iterator>
#include <string>
#include <string_view>

#include "mcdu/common/files/file_names.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/routes/preset_list.h"
#include "mcdu/setup/presets.h"
#include "mcdu/setup/setup_turn.h"
#include "mcdu/state/records.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/text.h"

namespace {

// A value that goes into a field of a page.
struct Field {
  std::string_view key;
  const char* page;
  const char* before;  // typed in front of the value
  int lineKey;         // as bl_Click counts
};

constexpr Field kFields[] = {
    {"FLTNBR", "INIT", "", 3}, {"CI", "INIT", "", 5},      {"CRZFL", "INIT", "FL", 6}, {"CRZTEMP", "INIT", "/", 6},
    {"ZFW", "INITB", "", 7},   {"ZFWCG", "INITB", "/", 7}, {"FOB", "INITB", "", 8},    {"V1", "PERF", "", 1},
    {"VR", "PERF", "", 2},     {"V2", "PERF", "", 3},      {"FLAPS", "PERF", "", 9},   {"FLEX", "PERF", "", 10},
};

void Press(const std::string& page, const std::string& entry, int lineKey) {
  side.CurrentPage = page;
  side.ScratchText = entry;
  bl_Click(lineKey);
}

// Gives the other cycles time to follow an entry.
void Wait() {
  UpdateGuidance();
  Sleep(1);
}

void Enter(const Field& field, const std::string& value) {
  const std::string page = field.page, entry = field.before + value;
  if (field.key == "CRZTEMP") {
    ShowPage(page);
    Press(page, entry, field.lineKey);
    UpdateGuidance();
  } else if (page == "INIT") {
    Press(page, entry, field.lineKey);
    ShowPage(side.CurrentPage);
  } else {
    ShowPage(page);
    UpdateGuidance();
    Press(page, entry, field.lineKey);
  }
  if (page != "PERF") Wait();
}

void Save(const std::string& name) {
  if (!IsPlainFileName(name)) return;
  routes.PresetName = name;
  SavePreset();
}

void TakeAlternate(const std::string& icao) {
  if (const int airport = FindAirport(icao.substr(0, kIcaoLength))) SetAlternate(airport);
}

class Replay {
 public:
  void Obey(const std::string& line) {
    const auto part = [&line](int n) { return platform::Upper(std::string(Trim(GetField(line, n)))); };
    const std::string key = part(1), value = part(2);
    // Before every line: the pilot's keys work during the waits.
    screen.MenuState[1] = 1;
    BackToPrimaryPlan();
    if (key == "SAVEPRESET") return Save(value);
    if (key == "PRESET") return Load(value);
    if (key == "ALTN") return TakeAlternate(value);
    if (key == "FROM") return From(value);
    if (key == "TO") return To(value);
    const Field* const field = std::ranges::find(kFields, key, &Field::key);
    if (field != std::end(kFields)) Enter(*field, value);
  }

 private:
  void Load(const std::string& name) {
    if (!IsPlainFileName(name) || !FileExists(PresetPath(name))) return;
    routes.PresetName = name;
    if (!LoadPreset()) return;
    ShowPage("INIT");
    presetLoaded = true;
  }

  void From(const std::string& icao) {
    if (presetLoaded) return;
    FlushAllData();
    side.CurrentPage = "INIT";
    origin = icao;
  }

  void To(const std::string& icao) {
    constexpr int kFromToKey = 7, kTidyingCycles = 3;
    if (presetLoaded) return;
    Press("INIT", origin + "/" + icao, kFromToKey);
    ShowPage(side.CurrentPage);
    for (int cycle = 0; cycle < kTidyingCycles; ++cycle) UpdateGuidance();
    side.ScratchText.clear();
    Wait();
  }

  std::string origin;         // of the last FROM line
  bool presetLoaded = false;  // its airports count, not those of later lines
};

}  // namespace

void SessionPresets() {
  constexpr char kWorkingCopy[] = "session.txt";
  const std::string delivered = settings.DataDir + "session.bin";
  const SetupTurn turn;
  if (!turn || !FileExists(delivered)) return;
  if (TooLargeToShare(delivered)) return WriteLog("session.bin is too large for a session, and is ignored");
  if (!platform::Copy(delivered, kWorkingCopy, platform::Lasts::thisRun)) return;
  platform::Delete(delivered);

  platform::TextIn file;
  if (!file.Open(kWorkingCopy)) return;
  Replay replay;
  for (std::string line; file.Line(line);) replay.Obey(line);
  file.Close();
  platform::Delete(kWorkingCopy);
}
