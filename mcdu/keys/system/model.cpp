// MODEL SELECT: another aircraft type takes the place of the one in use.
#include <string>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/files/type_library.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/flight_data.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/name_list.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"

namespace {

void PutRecordAside() {
  const std::string file = TypeLibraryFile(CduData.TypeName.Str(), ".bin");
  if (!file.empty()) platform::Copy("CduType.bin", file);
}

// false: the type in use stays.
bool TakeTypeText(const std::string& type) {
  const std::string file = TypeLibraryFile(type, ".txt");
  if (!FileExists(file) || !platform::Copy(file, "CduType.txt")) return false;
  if (!settings.DataDir.empty()) platform::Copy(file, settings.DataDir + "CduType.txt");
  return true;
}

// A type that has not been flown yet begins with the present record. The name is as long as the record holds it.
void TakeRecord(const decltype(CduDataRec::TypeName)& type) {
  const std::string file = TypeLibraryFile(type.Str(), ".bin");
  if (FileExists(file)) TakeTypeData(Unpack<CduDataRec>(ReadBytes(file)));
  CduData.TypeName = type;
  StoreTypeRecord();
  PutRecordAside();
}

bool Select(int entry) {
  constexpr int16_t kNewType = 8;  // reason for new predictions
  const std::string type = pages.ModelList[entry];
  if (type.empty()) return true;
  BackToPrimaryPlan();  // the type record is stored only with the flight being flown
  ShowPage("CLEAR");
  if (SetData.Preflight) ApplyModelMode();
  PutRecordAside();
  if (!TakeTypeText(type)) {
    ShowPage("MODEL");
    return false;
  }
  TakeRecord(type);
  LoadType();
  predictions.RecalcRequest = kNewType;
  ApplyModelMode();
  Sleep(2);
  if (side.CurrentPage == "CLEAR") ShowPage("IDENT");  // else the pilot has chosen a page meanwhile
  return true;
}

}  // namespace

bool ModelKeys(int key) {
  if (key != L6) return IsNameKey(key) && Select(EntryAtKey(key, side.ModelPage));
  BackToPrimaryPlan();
  ShowPage("MENU");
  return true;
}
