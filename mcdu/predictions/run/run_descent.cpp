// From the top of descent to the destination's elevation.
#include <algorithm>
#include <cmath>

#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/run/run.h"

void PredictionRun::PlaceTopOfDescent() {
  if (!DescentDue || TodPassed || in.flight.FlightPhase >= kDescentPhase) return;
  PreDescentRun = kDescentBegun;
  DescentDue = false;
  TodPassed = true;
  FillRecord(PosAlt);
  path.OutRec.LegDist = static_cast<float>(DistFlown);
  AddPoint("(T/D)", PosAlt).Speed = SpeedShown();
  path.AppendPair("T/D");
  TodLat = PosLat;
  TodLon = PosLon;
  TodDistDone = DistFlown;
}

void PredictionRun::Descend() {
  PrevAlt = PosAlt;
  PeakAlt = std::max(PeakAlt, PosAlt);
  if (!Descending()) return;

  if (PosAlt > AltTarget) {
    DescendStep();
  } else {
    PeakAltCand = std::max(PeakAltCand, PosAlt);
  }
  PosAlt = std::max(PosAlt, in.SetData.DestElevation);
}

// Down the path angle of the type, 3 degrees to the destination, and from above that path as the guidance does it. An
// approach without a glide slope goes straight to the next altitude instead. On the way to a hold the aircraft goes no
// lower than it is flown there.
void PredictionRun::DescendStep() {
  const int target = NextTarget[LegIdx];
  const bool holdsNext = PredLegs[LegIdx + 1].Code & kLegHold;
  const double lowest = holdsNext ? std::min(PosAlt, LevelInHold(LegIdx + 1)) : 0;
  const std::string_view approach = in.SetData.ApprName.Trim();
  if (approach.empty() || approach.find("ILS") != std::string_view::npos) {
    const double slope = kFeetPerMile * SineTo(target), left = std::max(WayTo(target), 0.0);
    const double above = std::max(PosAlt - AltTarget - left * slope, 0.0), ofPath = PredTas * slope / 60;
    const double faster = SinkRate(ofPath, above, left / PredTas * 60) - ofPath;
    PosAlt = std::max({PosAlt - StepDist * slope - faster / 60 * TimeStep, AltTarget, lowest});
    return;
  }
  const double way = std::max(WayTo(target), StepDist);
  if (way > 0) PosAlt = std::max(PosAlt - (PosAlt - AltTarget) / way * StepDist, lowest);
}
