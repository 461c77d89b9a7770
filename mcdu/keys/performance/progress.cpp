// PROG: a new cruise level, and the point for bearing and distance.
#include <optional>
#include <string>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/keys/altitude_entry.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"

namespace {

void CruiseLevelKey(const std::string& entry) {
  if (!EnterCruiseLevel(ExtractSlash(entry, 1))) return;
  predictions.PredictionsDue = true;
  ConfirmOwnModification();
}

// The display programs draw it too. An ident that is not found, or none, leaves no point.
void ChoosePoint(const std::string& ident) {
  constexpr int16_t kPointChosen = 7;  // reason for new predictions
  predictions.PathLegs = List<LegRec>(1);
  predictions.RecalcRequest = kPointChosen;
  if (ident.empty()) return;
  const std::optional<NavaidRec> found = FindNearest(ident);
  if (!found) return;
  LegRec& point = predictions.PathLegs[1];
  point.Lat = found->Lat;
  point.Lon = found->Lon;
  point.Ident = ident;
}

void PointKey(const std::string& entry) {
  if (entry.empty()) {
    const std::string shown = ShownText(&ScreenFields::tr, 4);
    if (!Contains(shown, "]")) side.ScratchText = Trim(shown);
  } else if (entry == "CLR") {
    ChoosePoint("");
  } else {
    ChoosePoint(entry);
  }
}

}  // namespace

bool ProgressKeys(int key) {
  if (key == L1) {
    CruiseLevelKey(TakeEntry());
  } else if (key == R1) {
    predictions.PredictionsDue = true;
  } else if (key == R4) {
    PointKey(TakeEntry());
  } else {
    return true;
  }
  ShowPage("PROG");
  return true;
}
