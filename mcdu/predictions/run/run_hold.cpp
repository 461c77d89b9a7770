// Arrival at the fix of a hold leg, and the pattern, which is flown to its end within one pass.
#include <algorithm>

#include "mcdu/common/text/numbers.h"
#include "mcdu/flightplan/speeds.h"
#include "mcdu/flightplan/upper_limits.h"
#include "mcdu/predictions/air_data.h"
#include "mcdu/predictions/run/hold_flight.h"
#include "mcdu/predictions/run/run.h"

PredictionRun::Flow PredictionRun::Hold() {
  constexpr int kMostSteps = 10001;
  constexpr double kBank = 17, kAutopilotBank = 25;
  constexpr int kOwnAutopilot = 0x1000;  // of ApModeWord2: it flies the steeper turns
  if (DistToFix >= TurnAnticipation) return Flow::goOn;
  ArriveAtHold();

  const bool drawn = !ActiveIsDirect() || LegIdx > ActiveLeg();
  if (drawn) path.Append();
  path.OutRec.Ident = "";
  path.OutRec.Spare = Text<4>();  // four times code 0
  path.OutRec.Extra = 0;

  const bool ownAutopilot = Whole(in.aircraft.ApModeWord2) & kOwnAutopilot;
  const double magVar = in.aircraft.AcMagVar;
  HoldFlight holdFlight(*this, in.flight.HoldData, To(), ownAutopilot ? kAutopilotBank : kBank, magVar);
  int steps = 0;
  for (; steps < kMostSteps && !holdFlight.Done(); ++steps) {
    holdFlight.Steer();
    Advance(PosTrack - magVar);
    path.OutRec.Lat = PosLat;
    path.OutRec.Lon = PosLon;
    if (drawn) path.Append();
  }
  LongStepOk = !holdFlight.Done();
  PosAlt = AltitudeAfterHold(steps * TimeStep);
  StoreAltitude(PosAlt);
  if (To().Speed >= 0) To().Speed = in.flight.HoldData.Speed;
  return NextLeg(false);
}

// The pattern is drawn level, but the aircraft goes on to its level there.
double PredictionRun::AltitudeAfterHold(double seconds) {
  if (!Descending())
    return std::clamp(AltTarget, PosAlt - in.CduData.DesRate / 60.0 * seconds,
                      PosAlt + ClimbStep() / TimeStep * seconds);
  return std::clamp(LevelInHold(LegIdx), PosAlt - kSinkInHold / 60 * seconds, PosAlt);
}

double PredictionRun::LevelInHold(int hold) const {
  double path = PosAlt;
  for (int target = NextTarget[hold]; target <= PredLegs.Last(); target = NextTarget[target + 1])
    path = std::min(path, PathAt(hold, target));
  return std::max(path, LowerLimitAhead(PredLegs, hold));
}

void PredictionRun::ArriveAtHold() {
  constexpr int16_t kUsualSpeed = 200;  // kt
  int16_t& speed = in.flight.HoldData.Speed;
  if (speed == 0) speed = kUsualSpeed;
  HoldFlown = true;

  PosLat = To().Lat;
  PosLon = To().Lon;
  PredTas = AirData(KnotsOf(HoldSpeed(To(), in.flight.HoldData), PosAlt), PosAlt);
  TimeStep = 1;  // with longer steps a turn may never come near its aim
  StepDist = PredTas / 3600 * TimeStep;
  FillFixRecord();
  path.OutRec.Code = kLegHold;
}
