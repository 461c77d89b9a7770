/*
 * Divides the fields of SetData and CduData between the flight and the unit, so that one share can
 * be replaced without the other. Each list is a tuple of references into a record, and assigning
 * one tuple to another copies just those fields. The checks at compile time make sure that no
 * field is forgotten or listed twice. ForgetPerformance works without the lists and puts single
 * entries back to their initial values.
 */
#include "mcdu/flightplan/flight_data.h"

#include <tuple>

#include "mcdu/state/entries.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"

namespace {

// ActiveLeg and SelectedLeg are among them. They are row numbers in a list of legs that is not
// part of the record, so they make sense only with the legs of the same flight.
constexpr auto OfTheFlight(SetDataRec& r) {
  return std::tie(r.GrossWeight, r.ZeroFuelWeight, r.OrigIcao, r.DestIcao, r.RouteActivated, r.RouteModified,
                  r.ActiveLeg, r.SelectedLeg, r.PlanEndLeg, r.TransAlt, r.Spare12, r.Spare13, r.CruiseAlt,
                  r.LastWaypoint, r.Spare18, r.Spare19, r.OrigLat, r.DestLat, r.OrigLon, r.DestLon, r.OrigRwyCourse,
                  r.DestRwyCourse, r.OrigElevation, r.DestElevation, r.SpdLimSpeed, r.SpdLimAlt, r.OrigRwyLength,
                  r.DestRwyLength, r.CoRouteName, r.FlightNumber, r.FlightBegun, r.Hold, r.ProcFlags, r.N1TempEntry,
                  r.AltnIndex, r.AltnIcao, r.SidName, r.SidTrans, r.StarName, r.StarTrans, r.AltnText, r.OrigRwy,
                  r.DestRwy, r.CruiseTemp, r.IsaDev, r.CruiseWindDir, r.CruiseWindSpeed, r.ApprName, r.ApprViaChosen,
                  r.ApprVia, r.PresetLat, r.PresetLon, r.PresetAlt, r.PresetHdg, r.PresetSpeed, r.PresetValue1,
                  r.PresetValue2, r.PresetValue3, r.PresetTable);
}

// No function copies by this list. It accounts for the remaining fields, so that the check below
// can tell a field left out on purpose from a forgotten one.
constexpr auto OfTheUnit(SetDataRec& r) {
  return std::tie(
      // The windows and the settings
      r.Tag, r.MainTop, r.MainLeft, r.MainHeight, r.MainWidth, r.MaxTop, r.MaxLeft, r.MaxHeight, r.MaxWidth,
      r.Brightness, r.FirstStartDone, r.FafMiles, r.ClockOffset, r.AutoTuneNavs, r.SimIoSwitches, r.QnhUnits,
      r.WeightUnits, r.Preflight, r.AutoVnav, r.SimViaMcp, r.LegsPage,
      // Used by nothing
      r.Spare15, r.Spare16, r.Spare31, r.Spare44, r.Spare45, r.Spare47, r.Spare51, r.Spare58, r.Spare59, r.Spare60,
      r.Spare61, r.Spare64, r.Spare71, r.Spare79, r.Spare80, r.Spare81, r.Spare82, r.Spare88, r.Spare89, r.Spare90,
      r.Spare99);
}

// The economy speeds and the descent angle follow from the flight's cost index.
constexpr auto OfTheFlight(CduDataRec& r) {
  return std::tie(r.RteRsvFuel, r.ClbSpeed, r.ClbMach, r.CrzSpeed, r.CrzMach, r.DesSpeed, r.DesMach, r.V1Entry,
                  r.V2Entry, r.VrEntry, r.VappEntry, r.ZeroFuelWeight, r.ThrRedAlt, r.LdgConf, r.TypeSelTemp,
                  r.TransAltHundreds, r.DescentAngleRec, r.CostIndex, r.TripWind, r.BlockFuel, r.FlexTemp, r.TaxiFuel,
                  r.DhMda, r.AccAlt, r.ApprQnh, r.ApprTemp, r.ApprTransLvl, r.ZfwCg, r.LdgWindDir, r.LdgWindSpeed,
                  r.ApproachType, r.SpeedLimit, r.SpeedLimitAlt, r.AccAlt1Eng, r.ApprTransValue);
}

// What exists only once, whatever the type is.
constexpr auto OfEveryType(CduDataRec& r) {
  return std::tie(
      // The aircraft as it flies now: radios, flaps, selected speed and phase
      r.Vor1CourseSet, r.Vor2CourseSet, r.Vor1Manual, r.Vor2Manual, r.ToFlaps, r.PreselSpeed, r.FlightPhaseCopy,
      r.GoAroundWord,
      // Copies of the unit's settings
      r.WeightInKg, r.BaroUnitCode, r.PreflightCopy, r.ClockOffsetCopy);
}

// Contains OfEveryType, so those fields must not be named again here: they would count twice and
// the build would stop.
constexpr auto OfTheUnit(CduDataRec& r) {
  return std::tuple_cat(
      OfEveryType(r),
      std::tie(
          // The type and its thrust
          r.TypeTag, r.TypeName, r.AircraftType, r.EngineType, r.EnginesRate, r.RunwayLength, r.ClbRate, r.DesRate,
          r.N1ClbRef, r.N1CrzRef, r.N1ToRef, r.N1FlexRef, r.ThrustWord,
          // Learnt in flight
          r.FuelFlowClimb, r.FuelFlowCruise, r.FuelFlowDescent, r.FuelFlowNow, r.WeightSample, r.VsLearnTable,
          r.VsLearnSpare,
          // Its settings
          r.Spd1Pct, r.Spd2Pct, r.LimPct, r.FlchPct, r.FdSenLowPct, r.FdSenHighPct, r.SpeedProtectRec,
          // Used by nothing
          r.Spare15, r.Spare29, r.Spare30, r.GuidanceWord32, r.GuidanceWord33, r.GuidanceWord34, r.Spare35, r.Spare57,
          r.Spare61, r.Spare63, r.Spare64, r.Spare65, r.Spare66, r.Spare73, r.Spare77));
}

// Compares addresses rather than values, as fields of different types and equal contents have to
// be told apart.
constexpr int TimesListed(const void* field, const auto& list) {
  return std::apply([field](const auto&... listed) { return ((&listed == field ? 1 : 0) + ...); }, list);
}

// Takes each field that Rec::Fields names and counts it in both lists; the sum has to be 1. A
// missing field gives 0, one that is in both lists gives 2.
template <class Rec>
constexpr bool EachFieldHasOneOwner() {
  Rec r;
  const auto flight = OfTheFlight(r);
  const auto unit = OfTheUnit(r);
  const auto once = [&](const void* field) { return TimesListed(field, flight) + TimesListed(field, unit) == 1; };
  return std::apply([&](const auto&... field) { return (once(&field) && ...); }, Rec::Fields(r));
}

// A field newly added to Fields has to go into one of the lists before this compiles again.
static_assert(EachFieldHasOneOwner<SetDataRec>());
static_assert(EachFieldHasOneOwner<CduDataRec>());

}  // namespace

// The order within the list does not matter, since both sides use the same one. What OfTheUnit
// names keeps its present value.
void TakeFlightData(SetDataRec stored) {
  OfTheFlight(SetData) = OfTheFlight(stored);
}

void TakeFlightData(CduDataRec stored) {
  OfTheFlight(CduData) = OfTheFlight(stored);
}

// Works the other way round: the current flight and the fields that exist only once are written
// into the copy, which then replaces the whole record. So only the type, its thrust, what was
// learnt, its settings and the spares come from the stored record.
void TakeTypeData(CduDataRec stored) {
  OfTheFlight(stored) = OfTheFlight(CduData);
  OfEveryType(stored) = OfEveryType(CduData);
  // Has to come last, since the two lines above still read the old CduData.
  CduData = stored;
}

// Not a complete reset: block and taxi fuel, the trip wind and the climb, cruise and descent
// speeds in CduData stay, as do the weights in SetData.
void ForgetPerformance() {
  constexpr int32_t kLimitAlt = 10000;  // ft; below it the speed limit holds
  constexpr int16_t kLimitSpeed = 250;  // kt
  entries.RteRsvPct = 0;
  CduData.RteRsvFuel = 0;
  entries.FinalTime = 30;
  entries.ToShift = 0;
  entries.FlapsThs.clear();
  // A mark of its own rather than 0, whereas the cost index, the cruise altitude and the flex
  // temperature below go back to 0.
  CduData.V1Entry = CduData.V2Entry = CduData.VrEntry = CduData.VappEntry = kNotEntered;
  CduData.ZeroFuelWeight = kNotEntered;
  CduData.CostIndex = 0;
  SetData.CruiseAlt = 0;
  entries.CrzTemp = kNoCruiseTemp;
  CduData.FlexTemp = 0;
  CduData.ThrRedAlt = 1500;
  // Comes from the settings, unlike the thrust reduction altitude above, which is fixed at 1500.
  CduData.AccAlt = settings.DefAccAlt;
  CduData.LdgConf = "4";
  CduData.DhMda = 0;
  CduData.ApprQnh = 0;
  CduData.ApprTemp = -100;
  CduData.LdgWindDir = 0;
  CduData.LdgWindSpeed = 0;
  // Both records hold the limit, so altitude and speed are set in the two of them together;
  // otherwise they would disagree.
  CduData.SpeedLimitAlt = SetData.SpdLimAlt = kLimitAlt;
  CduData.SpeedLimit = SetData.SpdLimSpeed = kLimitSpeed;
}
