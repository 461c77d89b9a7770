#include "mcdu/setup/presets.h"

#include <array>
#include <cmath>
#include <optional>
#include <string>
#include <tuple>
#include <utility>

#include "mcdu/common/files/file_names.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/arrival.h"
#include "mcdu/editing/destination.h"
#include "mcdu/editing/joining.h"
#include "mcdu/flightplan/flight_data.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/routes/preset_list.h"
#include "mcdu/setup/position.h"
#include "mcdu/setup/preset_file.h"
#include "mcdu/setup/setup_turn.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/loop.h"

namespace {

bool stood = false;  // the aircraft has been seen on the ground since the preset was loaded

void NotePosition() {
  constexpr double kSlowestFlight = 120, kSafeSpeed = 250;  // kt
  Assign(SetData.PresetLat, aircraft.AcLat);
  Assign(SetData.PresetLon, aircraft.AcLon);
  Assign(SetData.PresetAlt, aircraft.OnGround ? kOnTheGround : aircraft.ExtrasValues[0]);
  Assign(SetData.PresetHdg, aircraft.AcMagHdg);
  Assign(SetData.PresetSpeed, aircraft.OnGround ? 0 : aircraft.AcIAS < kSlowestFlight ? kSafeSpeed : aircraft.AcIAS);
}

// For other readers of the file: no load uses them.
void NoteControlsAndFuel() {
  std::array<double, 6> fuel{};
  std::apply(fsEngines, aircraft.EngineValues);
  std::apply(fsFuelEx, fuel);
  SetData.PresetValue1 = 0;
  Assign(SetData.PresetValue2, aircraft.ControlsValues[0]);
  Assign(SetData.PresetValue3, aircraft.ControlsValues[5]);
  auto& table = SetData.PresetTable;
  table[0] = 1;
  Assign(table[1], aircraft.EngineValues[kFuelLeftPercent]);
  Assign(table[2], aircraft.EngineValues[kFuelRightPercent]);
  for (size_t i = 0; i < fuel.size(); ++i) Assign(table[3 + i], fuel[i]);
}

void TakePerformance(const CduDataRec& record) {
  constexpr float kUsualCostIndex = 20 + 1;  // the record holds one more
  TakeFlightData(record);
  if (CduData.CostIndex == 0) CduData.CostIndex = kUsualCostIndex;
  // Flaps and climb speed are entered anew, as the flush has taken them back. The record has two characters for flaps.
  entries.FlapsThs = record.ToFlaps == "1+" ? "1+F" : record.ToFlaps.Str();
  if (record.PreselSpeed == 0) return;
  CduData.PreselSpeed = record.PreselSpeed;
  entries.ClbSpeedEntry = NumText(record.PreselSpeed);
}

// The file has its legs and its flight data. Weights, speeds and limits are those of the flight, as after COPY ACTIVE,
// and so is the missed approach behind the same approach.
void TakeSecondary(const Preset& preset) {
  if (!preset.SecLegs.Empty()) CopyToSecondary();
  plan.SecLegs = preset.SecLegs;
  plan.SecSetData = preset.SecSetData;
  const auto approach = [](const SetDataRec& data) {
    return data.DestIcao.Str() + " " + data.DestRwy.Str() + " " + data.ApprName.Str();
  };
  if (approach(preset.SecSetData) == approach(preset.SetData)) plan.SecMissedLegs = preset.MissedLegs;
  if (!preset.SecLegs.Empty()) SupplyMissedApproach(plan.SecMissedLegs, preset.SecSetData);
}

void TakeFlight(const Preset& preset) {
  TakeFlightData(preset.SetData);
  TakePerformance(preset.CduData);
  if (!preset.FlapsThs.empty()) entries.FlapsThs = preset.FlapsThs;
  SetData.AltnIndex = AlternateAirport();
  flight.HoldData = SetData.Hold;
  TakeSecondary(preset);
  plan.FlightLegs = preset.FlightLegs;
  plan.RouteExtra = preset.RouteExtra;
  plan.MissedLegs = preset.MissedLegs;
  plan.AltnLegs = preset.AltnLegs;
  LookUpArrivalIls();
  SupplyMissedApproach(plan.MissedLegs, SetData);
}

bool HasPlace() {
  constexpr float kNoPosition = 1;  // deg; a preset saved without a simulator has latitude 0
  return std::abs(SetData.PresetLat) > kNoPosition && IsOnGlobe(SetData.PresetLat, SetData.PresetLon);
}

// In the air the flight goes on where it was saved. On the ground, and as long as nobody knows, nothing of it has been
// flown.
void TakeUpFlight() {
  stood = false;
  const bool savedInFlight = SetData.PresetAlt != kOnTheGround, putBack = settings.PresetPos && HasPlace();
  if (aircraft.LinkActive && (putBack ? savedInFlight : !aircraft.OnGround)) return;
  const LegRec flownTo = plan.FlightLegs[SetData.ActiveLeg];
  BeginAtOrigin();
  if (savedInFlight) flight.PresetFix = flownTo;
}

void MoveAircraft() {
  if (!settings.PresetPos || !HasPlace()) return;
  SetPosition(SetData.PresetLat, SetData.PresetLon, SetData.PresetAlt, SetData.PresetSpeed, SetData.PresetHdg);
}

std::optional<Preset> ReadPreset(const std::string& name) {
  if (!IsPlainFileName(name)) {
    Refuse();
    return std::nullopt;
  }
  const std::string path = PresetPath(name);
  std::optional<Preset> preset = UnpackPreset(FileExists(path) ? ReadBytes(path) : "");
  if (!preset) Refuse("PRESET FILE NOT FOUND");
  return preset;
}

}  // namespace

void SavePreset() {
  const std::string name = std::exchange(routes.PresetName, "");
  if (name.empty()) return;
  if (!IsPlainFileName(name)) return Refuse();
  BackToPrimaryPlan();
  if (aircraft.LinkActive) {
    NotePosition();
    NoteControlsAndFuel();
  } else {
    SetData.PresetLat = 0;
  }
  SetData.Hold = flight.HoldData;

  const std::string withTrim = Contains(entries.FlapsThs, "/") ? entries.FlapsThs : "";
  Preset preset{SetData,         plan.SecSetData, CduData,         plan.FlightLegs, plan.SecLegs,
                plan.MissedLegs, plan.AltnLegs,   plan.RouteExtra, withTrim};
  // Near the cruise level the record holds the cruise speed there, and a load takes it for the climb speed.
  preset.CduData.PreselSpeed = Whole<int16_t>(Val(entries.ClbSpeedEntry));
  platform::MakeFolder(kPresetFolder);
  if (!WriteBytes(PresetPath(name), PackPreset(preset))) return ShowError(kErrorSavingPlan);
  ListPresets(true);
  platform::RunPending();
  routes.PresetsDirty = true;
}

bool LoadPreset() {
  const SetupTurn turn;
  if (!turn) return false;
  const std::optional<Preset> preset = ReadPreset(routes.PresetName);
  if (!preset) return false;

  FlushAllData();
  TakeFlight(*preset);
  TakeUpFlight();
  exec(Exec::confirm);
  predictions.PredictionsDue = true;
  MoveAircraft();
  KeepTypeRecord();  // the preset's computed speeds may be those of another type
  flight.IrsAligned = true;
  screen.MsgCheckTime = 0;  // the request to align goes at once
  return true;
}

void PlacePreset() {
  constexpr double kHop = 100;     // ft above the ground
  constexpr double kPlaced = 500;  // ft; no aircraft climbs as far from one poll to the next
  if (!flight.PresetFix) return;
  stood = stood || aircraft.OnGround;
  if (aircraft.OnGround || (stood && aircraft.AcRadarAlt < kHop)) return;
  const LegRec fix = *std::exchange(flight.PresetFix, std::nullopt);
  if (stood && aircraft.AcRadarAlt < kPlaced) return;  // it has taken off
  WithOwnPlan([&] {
    if (const int row = FindWaypoint(plan.FlightLegs, fix, 1)) SetData.ActiveLeg = static_cast<int16_t>(row);
  });
  predictions.PredictionsDue = true;
}
