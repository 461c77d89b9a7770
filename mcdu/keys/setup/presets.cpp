// PRESETS and PRESET SELECT.
#include "mcdu/setup/presets.h"

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/destination.h"
#include "mcdu/editing/plan_edits.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/name_list.h"
#include "mcdu/routes/preset_list.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"

namespace {

// An entry the list lacks is ignored and CLR stays in the scratchpad; after a deletion the
// scratchpad is emptied, so the next key loads instead of deleting.
void DeleteListed(int entry) {
  if (!routes.PresetList.Has(entry)) return;
  DeletePreset(routes.PresetList[entry]);
  side.ScratchText.clear();
  ShowPage("LPRESET");
}

void LoadListed(int entry) {
  if (!routes.PresetList.Has(entry)) return;
  ShowPage("CLEAR");
  // LoadPreset takes no argument and finds its preset through routes.PresetName, so the name has
  // to be set before the call.
  routes.PresetName = routes.PresetList[entry];
  LoadPreset();
  ShowPage("INIT");
}

}  // namespace

bool PresetKeys(int key) {
  const bool named = !side.ScratchText.empty();
  // The entry is taken whatever the key, so even R2 or R5 turns a typed text into the preset name;
  // named remembers that there was one.
  if (named) routes.PresetName = TakeEntry();
  switch (key) {
    case L1:
      named ? SavePreset() : Refuse("&amNO NAME SPECIFIED");
      break;
    case R1:
      // R1 without a name opens the list. With one it goes on to INIT only if the preset loads;
      // otherwise the page stays.
      if (!named) {
        ShowPage("LPRESET");
      } else if (LoadPreset()) {
        ShowPage("INIT");
      }
      break;
    case R2:
      settings.PresetPos = !settings.PresetPos;
      break;
    case R4:
      side.CurrentPage = "LOADSAV";  // the next refresh draws it
      break;
    case R5:
      BeginFlight();
      break;
    case R6:
      FlushRoute();
      break;
  }
  return true;
}

bool PresetListKeys(int key) {
  if (key == L6) ShowPage("INIT");
  if (!IsNameKey(key)) return true;
  const int entry = EntryAtKey(key, side.PresetPage);
  // CLR turns the choice of a line into its deletion; anything else in the scratchpad, or nothing,
  // loads it.
  side.ScratchText == "CLR" ? DeleteListed(entry) : LoadListed(entry);
  return true;
}
