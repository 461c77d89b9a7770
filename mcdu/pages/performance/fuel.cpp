// INIT B and FUEL PRED, which show the same fuel planning: trip, reserves and what is left over.
#include <algorithm>
#include <cmath>
#include <optional>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/times.h"
#include "mcdu/common/weights.h"
#include "mcdu/editing/destination.h"
#include "mcdu/flightplan/leg_list.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/performance/perf.h"
#include "mcdu/predictions/predicted_fuel.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kLeastWeight = 10;  // lb; less marks a weight that is not entered
constexpr char kNoFuelAndTime[] = "--.-/----";

// An amount of fuel with the time that belongs to it. Both at zero means nothing is needed, which
// is not the same as a missing Reserve, used for an unknown alternate.
struct Reserve {
  double pounds = 0, seconds = 0;
};

std::string FuelAndTime(const Reserve& reserve) {
  return WeightText(reserve.pounds) + "/" + HoursMinutes(reserve.seconds);
}

bool WeightCleared() {
  // Exactly -1 marks a weight that was cleared. Weights needs no case of its own for it, as it is
  // below kLeastWeight in size.
  return CduData.ZeroFuelWeight == -1;
}

bool BlockEntered() {
  return CduData.BlockFuel >= kLeastWeight;
}

double SecondsToGo() {
  // Leg times are stored in tens of seconds: an Eta of 360 at the last leg is 3600 s, one hour.
  return 10.0 * plan.FlightLegs[plan.FlightLegs.Last()].Eta;
}

// Pounds an hour in the hold.
double HoldingFlow() {
  // 1240 kg an hour for each engine, turned into pounds.
  constexpr double kEngineFlow = 1240 / kKilogramsPerPound;
  // The last digit of the code is the number of engines, so a code ending in 2 gives 2480 kg an
  // hour. With a 0 there, a flat 1000 is used, which also keeps Holding from dividing by zero.
  const int engines = aircraft.EngineCode % 10;
  return engines != 0 ? engines * kEngineFlow : ToPounds(1000);
}

// Turns fuel into the time it lasts: half of the hourly flow gives 1800 s.
Reserve Holding(double pounds) {
  return {pounds, pounds / HoldingFlow() * 3600};
}

bool FuelReaches() {
  // Tells a flight that arrives with fuel left from one that is predicted to run dry or has no
  // prediction yet.
  return FuelPredicted() && FuelAtDestination() > 0;
}

// Pounds of the block fuel that are left at the destination, whatever the tanks hold. In flight only they know how
// much of it has been burnt.
double BlockAtDestination() {
  if (!BlockEntered()) return FuelAtDestination();
  // With a block of 20000 and a trip of 12000, 8000 is planned. If the tanks predict 7500 in
  // flight, the smaller 7500 counts.
  const double planned = CduData.BlockFuel - predictions.TripFuel;
  // The phase is tested as well because the aircraft is on the ground again after landing, when
  // the plan alone must no longer decide.
  const bool beforeTakeoff = aircraft.OnGround && flight.FlightPhase <= kClimbPhase;
  return beforeTakeoff ? planned : std::min<double>(planned, FuelAtDestination());
}

// A rule of thumb, with the same figure in either unit.
std::optional<Reserve> ToAlternate() {
  constexpr double kFuel = 12;  // weight for each NM
  const int alternate = AlternateAirport();
  // Airport number 0 means that there is no alternate; callers then show dashes or leave its fuel
  // out of the sum.
  if (alternate == 0) return std::nullopt;
  const NavaidRec& airport = navdata.Navaids[alternate];
  const double distance = GCDistance(airport.Lat, airport.Lon, SetData.DestLat, SetData.DestLon);
  // The way is the great circle between destination and alternate: 100 NM need 1200 of the chosen
  // weight unit, and time at kDiversionPace for each mile.
  return Reserve{ToPounds(distance * kFuel), distance * kDiversionPace};
}

// Nothing while neither its fuel nor its time is set.
Reserve FinalReserve() {
  // Entered fuel goes before entered time. It is kept in thousands, so 2.5 becomes 2500 and
  // Holding adds the time.
  if (entries.FinalFuel != 0) return Holding(Number(entries.FinalFuel) * 1000);
  // The other way round, minutes give the fuel: 30 min are half of the hourly flow and 1800 s.
  return {HoldingFlow() * entries.FinalTime / 60, entries.FinalTime * 60.0};
}

std::string RouteReserveText() {
  // Without reserve fuel a stored percentage is not shown either; with fuel but no percentage only
  // the right half is dashes.
  if (CduData.RteRsvFuel <= 0) return "&bl--.-/--.-";
  return "&bl" + WeightText(CduData.RteRsvFuel) + "/" +
         (entries.RteRsvPct != 0 ? Format(entries.RteRsvPct, "0.0") : "--.-");
}

// Without an entry the line shows once what is left at the destination, and the usual reserve from then on.
std::string FinalText() {
  constexpr float kUsualTime = 30;  // min
  if (entries.FinalFuel != 0 || entries.FinalTime != 0) return "&bl" + FuelAndTime(FinalReserve());
  // Storing the time here is what makes the next build take the branch above. It happens before
  // the returns below, so it also holds when nothing can be predicted yet.
  entries.FinalTime = kUsualTime;
  if (!FuelPredicted()) return "";
  const double left = FuelAtDestination();
  if (left <= 0) return std::string("&re") + kNoFuelAndTime;
  // With no trip fuel yet, the weight stands alone, without a holding time.
  return "&bl" + (predictions.TripFuel != 0 ? FuelAndTime(Holding(left)) : WeightText(left));
}

std::string ExtraText(double atDestination, const Reserve& finalReserve) {
  if (WeightCleared() || !FuelReaches()) return kNoFuelAndTime;
  // Taxi fuel is stored in thousands, the others in pounds. A reserve of 600, taxi 0.3, final 2700
  // and alternate 1200 make 4800, so 9000 at the destination leave 4200 extra. An unknown
  // alternate adds nothing.
  const double needed = CduData.RteRsvFuel + Number(CduData.TaxiFuel) * 1000 + finalReserve.pounds +
                        ToAlternate().value_or(Reserve()).pounds;
  const double extra = atDestination - needed;
  return extra > 0 ? "|sm&gr" + FuelAndTime(Holding(extra)) : kNoFuelAndTime;
}

// INIT B

// Held back while the predictions catch up with a new block fuel.
std::string TripText() {
  constexpr double kCatchUp = 3;  // s
  if (WeightCleared()) return kNoFuelAndTime;
  // Zero means that the wait has not begun. The test for a cleared weight comes first, so the wait
  // does not start without a weight.
  if (entries.BlockEntryTime == 0) entries.BlockEntryTime = Now();
  if (!Older(entries.BlockEntryTime, kCatchUp)) {
    // Asks for new predictions at every build during the wait, and the field stays empty
    // meanwhile.
    predictions.PredictionsDue = true;
    return "";
  }
  return FuelReaches() ? "|sm&gr" + FuelAndTime({predictions.TripFuel, SecondsToGo()}) : "";
}

std::string FuelColumn() {
  constexpr float kUsualTaxiFuel = 0.3f;  // 1000 lb
  // Zero counts as not entered. The default must be stored before ExtraText and, later in the same
  // build, TakeoffAndLandingWeight subtract it.
  if (CduData.TaxiFuel == 0) CduData.TaxiFuel = kUsualTaxiFuel;
  const std::optional<Reserve> alternate = ToAlternate();
  // Taken before FinalText fills in the usual time, so the first build without an entry works out
  // the extra fuel with no final reserve. Moving it below would change that figure.
  const Reserve finalReserve = FinalReserve();

  std::string text = "[sl1]TAXI[tl1]&bl|sm" + Format(ShownWeight(Number(CduData.TaxiFuel)), "0.0");
  text += "[sl2]TRIP/TIME[tl2]" + TripText();
  text += "[sl3]RTE RSV/%[tl3]" + RouteReserveText();
  text += "[sl4]ALTN/TIME[tl4]" + (alternate ? "|sm" + FuelAndTime(*alternate) : kNoFuelAndTime);
  text += "[sl5]FINAL/TIME[tl5]" + (WeightCleared() ? kNoFuelAndTime : FinalText());
  return text + "[sl6]EXTRA/TIME[tl6]" + ExtraText(BlockAtDestination(), finalReserve);
}

std::string WeightBoxes() {
  // WeightUnits is true for kilograms, where two digits before the point are enough; pounds need
  // three.
  return "&am" + Boxes(SetData.WeightUnits ? 2 : 3) + "." + Boxes(1);
}

std::string TakeoffAndLandingWeight() {
  const double zeroFuel = CduData.ZeroFuelWeight;
  const std::string takeoff = std::string(SetData.WeightUnits ? "&gr" : "&gr|sm") +
                              WeightText(zeroFuel + CduData.BlockFuel - Number(CduData.TaxiFuel) * 1000);
  if (!FuelPredicted()) return takeoff;
  // A flight that does not reach its destination has no landing weight, so dashes fill that half,
  // as wide as the unit needs.
  if (!FuelReaches() || BlockAtDestination() <= 0) return takeoff + (SetData.WeightUnits ? "/--.-" : "/---.-");
  return takeoff + "/" + WeightText(zeroFuel + BlockAtDestination());
}

std::string Weights() {
  const bool kilograms = SetData.WeightUnits;
  // Three stages: no zero fuel weight, weight without block fuel, and both. The size is compared,
  // so the -1 of a cleared weight ends up here too.
  if (std::abs(CduData.ZeroFuelWeight) < kLeastWeight) {
    return "[ti1]" + WeightBoxes() + "/[tr4]" + (kilograms ? "--.-/--.-" : "---.-/---.-") + "[tr2]" + WeightBoxes() +
           "[tr5]--.-[tr6]-----[sr2]BLOCK";
  }
  if (!BlockEntered()) {
    return "[sr2]BLOCK[tr2]" + WeightBoxes() + "[ti1]&bl" + WeightText(CduData.ZeroFuelWeight) + "/[tr4]&gr" +
           (kilograms ? "--.-/--.-" : "---.-/--.-");
  }
  return "[sr2]BLOCK[tr2]&bl" + WeightText(CduData.BlockFuel) + "[ti1]&bl" + WeightText(CduData.ZeroFuelWeight) +
         "/[tr4]" + TakeoffAndLandingWeight();
}

std::string CentreOfGravity() {
  constexpr float kLeast = 3;  // % MAC
  // Anything under 3 % counts as not entered and gives boxes.
  return std::abs(CduData.ZfwCg) < kLeast ? "&am" + Boxes(2) + "." + Boxes(1) : "|in|sm" + Format(CduData.ZfwCg, "0.0");
}

std::string TripWind() {
  if (CduData.TripWind == 0) return Dashes(5);
  // The sign is written here, so SignedText gets only the size. A wind of 0 counts as no entry.
  return (CduData.TripWind > 0 ? "+" : "-") + SignedText(std::abs(CduData.TripWind));
}

// FUEL PRED

// Behind the destination by the way to that airport, where it is known.
std::string Arrival(int line, const Text<4>& airport, const std::optional<Reserve>& further) {
  const std::string text = Tag("tl", line) + "&gr" + Icao(airport);
  // An airport whose further way is unknown shows its code alone, without time or fuel.
  if (!FuelPredicted() || !further) return text;
  // Arrival time is the present time plus the time to the destination plus the way beyond it. Fuel
  // is held at 0, so a diversion that needs more than is left does not show a negative weight.
  return text + Tag("tc", line) + "&gr  " + HoursMinutes(aircraft.SimTime + SecondsToGo() + further->seconds) +
         Tag("tr", line) + "&gr" + WeightText(std::max(FuelAtDestination() - further->pounds, 0.0));
}

std::string Arrivals() {
  // Both forms of an unset alternate are caught: an empty text and the four dashes.
  const bool alternate = SetData.AltnIcao.First() != 0 && SetData.AltnIcao != "----";
  // The destination passes a Reserve of zeros, as there is no further way to it; an empty optional
  // would hide its time and fuel.
  return "[sl1] AT[sc1]    UTC[sr1]EFOB" + Arrival(1, SetData.DestIcao, Reserve()) +
         (alternate ? Arrival(2, SetData.AltnIcao, ToAlternate()) : "[tl2]&gr----");
}

std::string PresentWeights() {
  if (CduData.ZeroFuelWeight < 1) return "[tl3]-.-/----[tr3]-.-/----[tl4]-.-/----";
  // These are the weights of the moment, from the gross weight and the simulator's tanks, not the
  // planned block fuel of INIT B.
  return "[tl3]&bl" + WeightText(SetData.GrossWeight) + "/" + Format(CduData.ZfwCg, "0.0") + "[tr3]&bl" +
         WeightText(SimulatorFuel()) + "/FF+FQ[tl4]" + RouteReserveText();
}

std::string CruiseTemperature() {
  constexpr int kColdest = 30;  // as stored
  // The temperature is stored with an offset that is taken off for display. Stored values up to 30
  // count as not set and show dashes.
  return (SetData.CruiseTemp > kColdest ? "&bl" + SignedText(SetData.CruiseTemp - kStoredTempOffset) : "&bl|sm---") +
         screen.DegreeMark + "/36090";
}

std::string CruiseWind() {
  const std::string direction =
      SetData.CruiseWindDir != 0 ? Format(SetData.CruiseWindDir, "000") : Dashes(3) + screen.DegreeMark;
  return direction + "/" + (SetData.CruiseWindSpeed != 0 ? SignedText(SetData.CruiseWindSpeed) : Dashes(3));
}

}  // namespace

void BuildInitB() {
  std::string& text = screen.PageText;
  text = BlockEntered() ? "[cls][tit]&whINIT FUEL PREDICTION [pag]&wh }" : "[cls][tit]&whINIT[pag]&wh}";
  // Comes before Weights because it fills in the taxi fuel that the takeoff weight needs.
  text += FuelColumn();
  text += "[sr1]ZFW/ZFWCG" + Weights() + "[tr1]" + CentreOfGravity();
  text += "[sr4]TOW/LW[sr5]MIN DEST FOB[sr6]TRIP WIND[tr6]" + TripWind();
}

void BuildFuelPred() {
  std::string& text = screen.PageText;
  text = "[cls][tit]FUEL PRED[pag] " + Arrivals();
  text += "[si3]     FOB[sl4] RTE RSV/%[sl5] FINAL/TIME[sl3] GW/CG" + PresentWeights();
  // Here FinalText runs ahead of FinalReserve, so the usual time is already stored when the extra
  // fuel is worked out, even at the first build.
  text += "[tl5]" + FinalText();
  // Extra fuel is reckoned from what the prediction leaves at the destination, while INIT B starts
  // from the block fuel.
  text += "[sl6]EXTRA/TIME[tl6]" + ExtraText(FuelAtDestination(), FinalReserve());
  text += "[sr4]CRZTEMP/TROPO[tr4]" + CruiseTemperature();
  text += "[sr5]CRZ WIND [tr5]&bl|sm" + CruiseWind() + " ";
  text += std::string("[sr6]ALTN WIND[tr6]|sm000") + screen.DegreeMark + "/000 ";
}
