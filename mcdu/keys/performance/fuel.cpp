// INIT B and FUEL PRED: weights, fuel and reserves. Each entry says whether it was allowed.
#include <algorithm>
#include <cmath>
#include <optional>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/times.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/weights.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/keys/performance/tanks.h"
#include "mcdu/pages/performance/perf.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int16_t kFuelLoaded = 84;              // reason for new predictions
constexpr double kLeastAircraft = 1000;          // a smaller entry is meant in thousands
constexpr double kForemost = 10, kAftmost = 90;  // % MAC

// The argument is worked out before the call, so the page is drawn with the new values, and after
// a refusal as well.
bool Shown(bool allowed) {
  ShowPage(side.CurrentPage);
  return allowed;
}

// The limit holds for both signs, and 200 itself is still taken. CLR reads as 0 and stores no
// wind.
bool EnterTripWind(const std::string& entry) {
  constexpr double kStrongest = 200;  // kt
  if (std::abs(Val(entry)) > kStrongest) return false;
  Assign(CduData.TripWind, Val(entry));
  SaveType();
  return true;
}

// Entries out of range are replaced, not refused, unless they are negative: 5 becomes 0.4, 0
// becomes 0.2, and 1.5 stays.
bool TaxiKey(const std::string& entry) {
  constexpr float kUsual = 0.4f, kLeast = 0.2f, kMost = 2;  // thousands
  const double typed = Val(entry);
  if (typed < 0) return false;
  Assign(CduData.TaxiFuel, entry.empty() ? kUsual : ToPounds(typed > kMost ? kUsual : typed == 0 ? kLeast : typed));
  SaveType();
  return entry.empty() || Shown(true);
}

constexpr double kLeastReserve = 100;  // a smaller entry is meant in thousands

// "2.5", "/0045" or both; the time counts then.
bool EnterFinalReserve(const std::string& entry) {
  // The time is hours and minutes in four digits: "/0130" gives 60 * 1 + 30 = 90 minutes. Its
  // length is tested first, so a bad time leaves the fuel unchanged too.
  const std::string fuel = ExtractSlash(entry, 1), time = ExtractSlash(entry, 2);
  if (!time.empty() && time.size() != 4) return false;
  if (!fuel.empty()) {
    if (Val(fuel) < 0 || !Assign(entries.FinalFuel, EnteredWeight(Val(fuel), kLeastReserve) / 1000)) return false;
    // Fuel and time exclude each other: storing one sets the other to 0. With both typed the fuel
    // is stored first, and the time then clears it.
    entries.FinalTime = 0;
  }
  if (time.empty()) return true;
  Assign(entries.FinalTime, 60 * Val(time.substr(0, 2)) + Val(time.substr(2)));
  entries.FinalFuel = 0;
  return true;
}

// "2.5", "/5" percent of the fuel on board, or both; the percentage counts then. CLR takes the reserve away.
bool EnterRouteReserve(const std::string& entry) {
  const double weight = Val(ExtractSlash(entry, 1)), percent = Val(ExtractSlash(entry, 2));
  // Without fuel on board a percentage has no base, so "2.5/5" then falls back on the weight.
  const bool byPercent = percent > 0 && SimulatorFuel() > 0;
  // An entry with nothing usable keeps the old reserve and still counts as allowed.
  if (!byPercent && weight <= 0 && entry != "CLR") return true;
  int16_t wholePercent = 0;
  if (byPercent && !Assign(wholePercent, percent)) return false;
  // With 20000 pounds on board "/5" gives 1000 pounds. The amount is fixed now and does not follow
  // the fuel as it burns.
  const double pounds = byPercent ? SimulatorFuel() * percent / 100 : EnteredWeight(weight, kLeastReserve);
  if (!Assign(CduData.RteRsvFuel, pounds)) return false;
  // Written only once the pounds have fitted, so that the two agree. A reserve by weight sets the
  // percentage to 0.
  entries.RteRsvPct = wholePercent;
  SaveType();
  return true;
}

// The speeds and limits of the type follow the weight at once. false: no aircraft weighs that, and nothing is changed.
bool SetWeight(double zeroFuel, double centreOfGravity) {
  // The gross weight goes first because it is the one that may not fit. A negative zero fuel
  // weight comes from a gross weight smaller than the fuel on board.
  if (zeroFuel < 0 || !Assign(SetData.GrossWeight, zeroFuel + SimulatorFuel())) return false;
  CduData.ZeroFuelWeight = zeroFuel;
  Assign(CduData.ZfwCg, centreOfGravity);
  KeepTypeRecord();
  return true;
}

// The block fuel gets -2 here, unlike the -1 that BlockKey stores for CLR.
void ClearWeights() {
  CduData.ZeroFuelWeight = -1;
  CduData.ZfwCg = -1;
  CduData.BlockFuel = -2;
  KeepTypeRecord();
}

// "60/25" sets weight and centre, "60" keeps the centre, and "/25" keeps the weight. ClrKey is
// asked first because TakeEntry empties the scratchpad.
bool ZeroFuelWeightKey() {
  const bool deleted = ClrKey();
  const std::string entry = TakeEntry(), weight = ExtractSlash(entry, 1);
  if (deleted) {
    ClearWeights();
    return Shown(true);
  }
  if (entry.empty()) return Shown(SetWeight(aircraft.WeightValues[kZeroFuelWeight], 0));
  double centre = CduData.ZfwCg;
  if (Contains(entry, "/")) {
    const double typed = Val(ExtractSlash(entry, 2));
    // A centre below 10 becomes 0, one above 90 becomes 90.
    centre = typed < kForemost ? 0 : std::min(typed, kAftmost);
  }
  if (!weight.empty()) return Shown(SetWeight(EnteredWeight(Val(weight), kLeastAircraft), centre));
  Assign(CduData.ZfwCg, centre);
  SaveType();
  return true;
}

bool EnterGrossWeight(const std::string& entry) {
  // An entry that reads as 0, such as CLR, goes back to the aircraft's own zero fuel weight and
  // keeps the centre.
  if (Val(entry) <= 0) return SetWeight(aircraft.WeightValues[kZeroFuelWeight], CduData.ZfwCg);
  if (!Contains(entry, "/")) return true;
  const double typed = Val(ExtractSlash(entry, 2));
  // A centre of 0 means the stored one, which is clamped as well: after ClearWeights its -1
  // becomes 10.
  const double centre = std::clamp<double>(typed != 0 ? typed : CduData.ZfwCg, kForemost, kAftmost);
  // What is kept is the weight without fuel: 150000 with 20000 on board gives 130000. SetWeight
  // adds the fuel again.
  return SetWeight(EnteredWeight(Val(entry), kLeastAircraft) - SimulatorFuel(), centre);
}

// Holds the key up for two seconds and two runs of the predictions. Without the wait the first run
// would use the fuel from before the loading.
void LoadBlockFuel(double pounds) {
  constexpr double kUntilPolled = 2;  // s; the predictions begin with the fuel that the simulator reports
  LoadTanks(pounds);
  predictions.RecalcRequest = kFuelLoaded;
  Sleep(kUntilPolled);
  CalcPredictions();
  CalcPredictions();  // a run builds on the top of descent of the one before
  predictions.PredictionsDue = true;
}

// What EnteredFuel cannot read is refused before anything changes. CLR and an empty entry store
// the marks -1 and 11 and leave the tanks alone.
bool BlockKey(const std::string& entry) {
  constexpr int32_t kCleared = -1, kLeftEmpty = 11;
  const std::optional<double> pounds = EnteredFuel(entry);
  if (!pounds) return false;
  entries.BlockEntryTime = Now();
  CduData.BlockFuel = entry == "CLR" ? kCleared : entry.empty() ? kLeftEmpty : Whole<int32_t>(*pounds);
  SaveType();
  if (entry == "CLR" || entry.empty()) return true;
  if (!plan.SecondaryShown) LoadBlockFuel(*pounds);  // the tanks belong to the flight under way
  // The loading takes seconds, and another page may have been chosen meanwhile.
  ShowIfStillOnDisplay("INITB");
  return true;
}

// Only asks for new predictions and does not wait for them, unlike BlockKey; the block fuel stays
// as entered.
bool FuelOnBoardKey(const std::string& entry) {
  if (entry.empty()) return true;
  const std::optional<double> pounds = EnteredFuel(entry);
  if (!pounds) return false;
  LoadTanks(*pounds);
  predictions.RecalcRequest = kFuelLoaded;
  return Shown(true);
}

// The record holds the temperature plus kStoredTempOffset, and a plain 0 where there is none.
bool EnterCruiseTemperature(const std::string& entry) {
  const bool deleted = entry.empty() || entry == "CLR";
  return Assign(SetData.CruiseTemp, deleted ? 0 : Val(entry) + kStoredTempOffset);
}

// "270/45", "270" or "/45".
bool EnterCruiseWind(const std::string& entry) {
  // Works on copies, so a speed that does not fit leaves the old direction in place too. The part
  // that is not typed keeps its stored value.
  int16_t direction = SetData.CruiseWindDir, speed = SetData.CruiseWindSpeed;
  if (entry.empty() || entry == "CLR") {
    direction = speed = 0;
  } else {
    if (entry.front() != '/' && !Assign(direction, Norm360(Val(entry)))) return false;
    if (Contains(entry, "/") && !Assign(speed, Val(ExtractSlash(entry, 2)))) return false;
  }
  SetData.CruiseWindDir = direction;
  SetData.CruiseWindSpeed = speed;
  return true;
}

}  // namespace

// TaxiKey, ZeroFuelWeightKey and BlockKey decide themselves whether to draw the page; the others
// are wrapped in Shown.
bool InitBKeys(int key) {
  switch (key) {
    case L1:
      return TaxiKey(TakeEntry());
    case L3:
      return Shown(EnterRouteReserve(TakeEntry()));
    case L5:
      return Shown(EnterFinalReserve(TakeEntry()));
    case R1:
      return ZeroFuelWeightKey();
    case R2:
      return BlockKey(TakeEntry());
    case R6:
      return Shown(EnterTripWind(TakeEntry()));
  }
  return false;
}

// The reserves are those of INIT B, entered by the same functions, so a change on one page holds
// on the other.
bool FuelPredKeys(int key) {
  switch (key) {
    case L3:
      return Shown(EnterGrossWeight(TakeEntry()));
    case L4:
      return Shown(EnterRouteReserve(TakeEntry()));
    case L5:
      return Shown(EnterFinalReserve(TakeEntry()));
    case R3:
      return FuelOnBoardKey(TakeEntry());
    case R4:
      return Shown(EnterCruiseTemperature(TakeEntry()));
    case R5:
      return Shown(EnterCruiseWind(TakeEntry()));
  }
  return false;
}
