// LoadType: works out everything that follows from the aircraft type, the pilot's entries and the present conditions.
#include <cmath>
#include <functional>
#include <map>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/switches.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/flight_data.h"
#include "mcdu/guidance/vertical/flaps.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/lifecycle/type/economy_speeds.h"
#include "mcdu/lifecycle/type/speed_tables.h"
#include "mcdu/lifecycle/type/thrust_tables.h"
#include "mcdu/lifecycle/type/type_record.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/text.h"

namespace {

// What the rest of the load must know of the type file.
struct TypeText {
  bool there = false;
  bool costIndexTable = false;  // it has the section
  bool interpolate = false;     // between the rows of that table
  bool takeoffN1 = false;       // its table has given the takeoff N1
};

// Keeps a second load from starting inside a running one. The flag lapses after five seconds, so a
// load that broke off cannot block later ones. A start just before midnight also counts as stale,
// since the seconds of the day begin again at 0.
bool Loading() {
  constexpr float kStale = 5;  // s; a load that never ended
  return aircraftType.LoadBusy && std::abs(lifecycle.LoadStartTime - platform::SecondsOfDay()) <= kStale;
}

// Zero stands for "not set" here; a negative value is kept.
template <class T>
void Default(T& field, T value) {
  if (field == 0) field = value;
}

void FetchRecord() {
  FetchTypeRecord();
  CduData.WeightInKg = SetData.WeightUnits;
  CduData.EngineType = "";
  // Taken before the defaults and the type file change the record. SaveType compares against this
  // copy, so a thrust reduction altitude that was 0 and becomes 1500 here counts as new and is
  // announced.
  lifecycle.CduDataPublished = CduData;

  Default(CduData.N1FlexRef, 91.3f);
  Default<int16_t>(CduData.ThrRedAlt, 1500);
  Default(CduData.AccAlt, settings.DefAccAlt);
  Default(CduData.AccAlt1Eng, 1500);
  if (CduData.ToFlaps.First() == 0) CduData.ToFlaps = "";
  for (int16_t* percent : {&CduData.Spd1Pct, &CduData.Spd2Pct, &CduData.LimPct, &CduData.FlchPct})
    Default<int16_t>(*percent, 100);
}

// Returns false for a key it does not know, so that the caller can offer it to the next reader.
// The map is built once, on the first call, so its handlers may work on globals but must not
// capture anything from a call. The lookup is exact: keys have to arrive in lower case.
bool TakeSetting(const std::string& key, const std::string& value) {
  const auto kilograms = [](const std::string& v) { CduData.WeightInKg = SetData.WeightUnits = IsOn(v); };
  const auto ceiling = [](const std::string& v) { Assign(aircraftType.MaxCrzAlt, Val(v)); };
  const auto engine = [](const std::string& v) { CduData.EngineType = platform::Upper(v); };
  static const std::map<std::string, std::function<void(const std::string&)>> typeKeys = {
      {"n1mct",
       [](const std::string& v) {
         // Only a value without a minus sign gives way to the one in the file.
         if (CduData.N1FlexRef >= 0) Assign(CduData.N1FlexRef, Val(v));
       }},
      {"ceiling", ceiling},
      {"maxcrzalt", ceiling},
      {"defaccalt", [](const std::string& v) { Assign(settings.DefAccAlt, Val(v)); }},
      {"kgs", kilograms},
      {"kilos", kilograms},
      {"n1tablefactor", [](const std::string& v) { aircraftType.N1TableFactor = Val(v); }},
      {"n1tablefactorto", [](const std::string& v) { aircraftType.N1TableFactorTo = Val(v); }},
      {"maxmach", [](const std::string& v) { aircraftType.MaxMach = Val(v); }},
      {"togapitch", [](const std::string& v) { Assign(lifecycle.TogaPitch, Val(v)); }},
      {"togapitch1eng", [](const std::string& v) { Assign(lifecycle.TogaPitch1Eng, Val(v)); }},
      {"aircrafttype", [](const std::string& v) { CduData.AircraftType = platform::Upper(v); }},
      {"runwaylength", [](const std::string& v) { Assign(CduData.RunwayLength, Val(v)); }},
      {"engine", engine},
      {"engines", engine},
      {"enginesrate", [](const std::string& v) { CduData.EnginesRate = v; }},
  };
  const auto setting = typeKeys.find(key);
  if (setting == typeKeys.end()) return false;
  setting->second(value);
  return true;
}

void ReadTypeText(TypeText& text, SpeedTables& speeds) {
  TypeFile file;
  text.there = file.Open();
  if (text.there) aircraftType.MaxCrzAlt = kUsualCeiling;  // not that of the type before
  for (std::string key, value; text.there && file.NextKey(key, value);) {
    // The plain settings get the key first, then the speed tables, then the sections below. A
    // reader that takes a section also draws its rows from the same file, so the next key is
    // looked for behind them.
    if (TakeSetting(key, value) || speeds.Take(file, key, value)) continue;
    if (key == "costindex") {
      text.costIndexTable = true;
      ReadCostIndexTable(file);
    } else if (key == "costindexinterpolated") {
      text.interpolate = IsOn(value);
    } else if (key == "n1totable") {
      // The read stands first in the condition on purpose. With the operands swapped, a second
      // table would be skipped once the first had succeeded, and its rows would be left in the
      // file to be taken for keys.
      text.takeoffN1 = ReadN1Takeoff(file) || text.takeoffN1;
    } else if (key == "n1clbtable") {
      ReadN1ClbTable(file);
    } else if (key == "n1climb") {
      ReadN1Climb(file);
    } else if (key == "clb1-reduction" || key == "clb2-reduction") {
      // The fourth character of the key is the digit: "clb1-reduction" passes 1, "clb2-reduction"
      // passes 4.
      ReadReduction(file, aircraftType.ClbReduction, key[3] == '1' ? 1 : 4);
    }
  }
}

// A type file without a cost-index table gets one that the user can edit.
void AddCostIndexTable() {
  constexpr const char* kTypeFile = "cdutype.txt";
  const std::string text = ReadBytes(kTypeFile);
  if (text.empty()) return;  // it could not be read
  // The whole text is written back with the section behind it. The present load still works with
  // the standard rows; the next one finds the section and does not add another.
  WriteBytes(kTypeFile, text +
                            "\r\n \r\n"
                            "CostIndex\r\n"
                            "0 271/.760 270/.712 275/.784 2.5\r\n"
                            "50 283/.778 282/.778 270/.778 2.7\r\n"
                            "200 310/.793 310/.791 310/.794 3.1\r\n"
                            "999 335/.820 320/.820 330/.820 3.1\r\n"
                            "End\r\n"
                            "costindexinterpolated = on\r\n"
                            "\r\n");
}

// true: the preflight begins, the speeds have been cleared and nothing further is to be worked out.
bool BeginPreflight() {
  constexpr double kBegin = 2356;  // a mark in place of a zero-fuel weight
  if (CduData.ZeroFuelWeight != kBegin) return false;
  CduData.V1Entry = CduData.V2Entry = CduData.VrEntry = CduData.VappEntry = kNotEntered;
  return true;
}

// Any other negative speed is the pilot's.
void SetSpeeds() {
  if (CduData.VappEntry >= -10) CduData.VappEntry = aircraftType.VrefSpeed;
  if (CduData.V1Entry >= kNotEntered) CduData.V1Entry = aircraftType.V1Speed;
  if (CduData.V2Entry >= kNotEntered) CduData.V2Entry = aircraftType.V2Speed;
  if (CduData.VrEntry >= kNotEntered) CduData.VrEntry = aircraftType.VrSpeed;
  // VREF serves as a gate here. If it is positive, the entry just set from it is replaced by the
  // computed VAPP; if it is 0, the entry stays 0. An entry such as -140 passes both tests
  // untouched.
  if (CduData.VappEntry > 0) Assign(CduData.VappEntry, lifecycle.VappLanding);
}

void SetLimits() {
  if (aircraftType.MaxMach == 0) aircraftType.MaxMach = 0.85;
  // Bands are 2000 wide: a gross weight of 145900 gives 72.95 and so band 72.
  Assign(aircraftType.WeightBand, std::floor(SetData.GrossWeight / 2000.0));
}

}  // namespace

// Runs in a fixed order. The record is fetched before the file is read, because settings in the
// file overwrite it. SpeedTables is constructed before reading, as that clears the flap schedule,
// and Finish follows once all tables are in. SetSpeeds needs the VAPP from Finish, and SaveType
// comes last to store and publish the result.
void LoadType() {
  if (plan.SecondaryShown) return;  // the tables serve the aircraft's own plan
  if (Loading()) return;
  aircraftType.LoadBusy = true;
  lifecycle.LoadStartTime = platform::SecondsOfDay();

  FindFlapRow();
  lifecycle.N1ClimbCount = 0;
  FetchRecord();

  TypeText text;
  SpeedTables speeds;
  ReadTypeText(text, speeds);
  // The list may still hold the rows of the type before, so the flag is tested too. The test for
  // an empty list catches a section without rows.
  if (lifecycle.CostIndexTable.Empty() || !text.costIndexTable) {
    UseStandardCostIndexTable();
    text.interpolate = true;
  }
  if (text.there && !text.costIndexTable) AddCostIndexTable();
  speeds.Finish();
  SetEconomySpeeds(text.interpolate);

  if (SetData.Preflight && BeginPreflight()) {
    // This exit must clear the flag as well, or loads would be refused for the next five seconds.
    // The record is neither stored nor published on this path.
    aircraftType.LoadBusy = false;
    return;
  }
  SetSpeeds();
  SetLimits();
  if (text.takeoffN1 && side.CurrentPage == "TAKEOFF") ShowPage("TAKEOFF");
  aircraftType.LoadBusy = false;
  SaveType();
}
