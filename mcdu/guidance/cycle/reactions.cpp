#include "mcdu/guidance/cycle/reactions.h"

#include <cmath>
#include <utility>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/times.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/guidance/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kWeightStep = 500, kWeightBand = 2000;  // lb
constexpr double kSteadyTime = 1.5;                      // s that the flaps must have stood still
constexpr double kAnnounceDelay = 2;                     // s
constexpr double kFlowInterval = 60;                     // s

// LoadType begins with the record in its file, which lacks what was learnt in flight.
void ReloadType() {
  StoreTypeRecord();
  LoadType();
}

// The speeds that the type tables gave. A negative one is the pilot's.
void ForgetComputedSpeeds() {
  for (int16_t* speed : {&CduData.V1Entry, &CduData.V2Entry, &CduData.VrEntry, &CduData.VappEntry})
    if (*speed > 0) *speed = 0;
}

// ft, negative as a value of the database; 0: none.
int32_t TransitionOf(const Text<4>& airport, double latitude, double longitude) {
  constexpr double kHundreds = -100;
  const List<NavaidRec> found = SearchNavs(airport.Trim(), 1, "ICA", 0, latitude, longitude);
  return found.Empty() ? 0 : Whole(found[1].Course * kHundreds);
}

// The predictions climb by these rates.
void LearnClimbRate() {
  constexpr double kLeastRate = 300;  // ft/min
  if (aircraft.AcVS <= kLeastRate) return;
  auto& rates = CduData.VsLearnTable[0];
  const int speed = Whole((aircraft.AcIAS + 5 - 180) / 10), altitude = Whole(aircraft.AcAlt / 5000);
  if (altitude < 0 || altitude >= static_cast<int>(rates.size())) return;
  auto& row = rates[static_cast<size_t>(altitude)];
  if (speed < 0 || speed >= static_cast<int>(row.size())) return;
  int16_t& rate = row[static_cast<size_t>(speed)];
  if (rate == 0) Assign(rate, aircraft.AcVS / 10);
}

}  // namespace

int32_t GrossWeight() {
  constexpr double kLeastEntry = 1000;  // lb
  const double zeroFuelWeight = std::abs(CduData.ZeroFuelWeight);
  return Whole<int32_t>(zeroFuelWeight < kLeastEntry ? aircraft.WeightValues[kGrossWeight]
                                                     : RoundEven(zeroFuelWeight) + aircraft.FuelOnBoard);
}

void Reactions::Run() {
  FollowWeight();
  AnnounceType();
  FollowFlaps();
  FollowSpeedMode();
  FollowOrigin();
  FollowDestination();
  FindAlternate();
  LearnClimbRate();
  LearnFuelFlow();
}

void Reactions::FollowWeight() {
  const int32_t step = Whole(SetData.GrossWeight / kWeightStep);
  if (step != weightStep) {
    weightStep = step;
    constexpr int kLeastSpeed = 100;  // kt; a Mach number is kept as 0
    if (CduData.PreselSpeed < kLeastSpeed) CduData.PreselSpeed = 0;
    ReloadType();
  }
  const int32_t band = Whole(std::floor(SetData.GrossWeight / kWeightBand));
  if (band == aircraftType.WeightBand) return;
  aircraftType.WeightBand = band;  // a load that ends early leaves it as it was
  ForgetComputedSpeeds();
  KeepTypeRecord();
}

// The family's programs read the type data again when this byte changes.
void Reactions::AnnounceType() {
  constexpr uint8_t kStep = 2, kLast = 50;
  if (aircraftType.LastTypeSave == 0 || !Older(aircraftType.LastTypeSave, kAnnounceDelay)) return;
  typeCounter = typeCounter + kStep > kLast ? kStep : static_cast<uint8_t>(typeCounter + kStep);
  fsWriteB(offset::kTypeCounter, typeCounter);
  aircraftType.LastTypeSave = 0;
}

void Reactions::FollowFlaps() {
  if (aircraft.FlapsPosRaw != flapsBefore) {
    flapsBefore = aircraft.FlapsPosRaw;
    guidance.FlapChangeTime = Now();
  }
  if (guidance.FlapChangeTime == 0 || !Older(guidance.FlapChangeTime, kSteadyTime)) return;
  Assign(guidance.FlapsPos, aircraft.FlapsPosRaw);
  ReloadType();
  if (side.CurrentPage == "TAKEOFF" || side.CurrentPage == "APPR") screen.LastDisplayTime = 0;  // show it again
  guidance.FlapChangeTime = 0;
}

// A pilot who hands the speed back to the unit in the climb means the economy speed, not the one preselected on PERF.
void Reactions::FollowSpeedMode() {
  const bool handedBack = std::exchange(speedSelected, !aircraft.SpdManaged) && aircraft.SpdManaged;
  if (!handedBack || aircraft.OnGround || flight.FlightPhase != kClimbPhase) return;
  entries.ClbSpeedEntry.clear();
  CduData.PreselSpeed = 0;
  SaveType();
  predictions.PredictionsDue = true;
}

// An entry of the pilot stays, also when it has come with a stored flight. Who sets another origin takes it back.
void Reactions::FollowOrigin() {
  if (origin != SetData.OrigIcao) {
    origin = SetData.OrigIcao;
    originTransition = TransitionOf(*origin, SetData.OrigLat, SetData.OrigLon);
  }
  if (originTransition == 0) return;
  flight.OriginTransAlt = originTransition;
  if (SetData.TransAlt <= 0) SetData.TransAlt = originTransition;
}

void Reactions::FollowDestination() {
  if (destination == SetData.DestIcao && CduData.ApprTransLvl != 0) return;
  destination = SetData.DestIcao;
  flight.DestTransLevel = TransitionOf(*destination, SetData.DestLat, SetData.DestLon);
  if (CduData.ApprTransLvl <= 0) Assign(CduData.ApprTransLvl, flight.DestTransLevel);
}

void Reactions::FindAlternate() {
  const Text<4>& alternate = SetData.AltnIcao;
  if (SetData.AltnIndex != 0 || !IdentSet(alternate) || alternate == unknownAlternate) return;
  for (int i = 1; i <= navdata.Navaids.Last(); ++i) {
    const NavaidRec& record = navdata.Navaids[i];
    if (record.Kind != "ICA" || record.Ident != alternate.Trim()) continue;
    SetData.AltnIndex = i;
    return;
  }
  unknownAlternate = alternate;
}

void Reactions::LearnFuelFlow() {
  if (aircraft.OnGround) {
    flowTime = 0;
    return;
  }
  if (flowTime != 0 && !Older(flowTime, kFlowInterval)) return;
  const double weight = aircraft.WeightValues[kGrossWeight];
  const double flow = (CduData.WeightSample - weight) * 60;
  // The first sample of a flight has only that of an earlier one before it.
  if (flowTime != 0 && flow > 0) {
    enum { climb = 1, cruise };
    CduData.FuelFlowNow = flow;
    if (flight.FlightPhase == climb) CduData.FuelFlowClimb = flow;
    if (flight.FlightPhase == cruise) CduData.FuelFlowCruise = flow;
    if (flight.FlightPhase > cruise) CduData.FuelFlowDescent = flow;
  }
  CduData.WeightSample = weight;
  flowTime = Now();
}
