/*
 * Converts a position from degrees, feet and knots into the simulator's fixed-point units and
 * writes it there in slew mode. Write adds a value to a batch, and Send or fsRequest passes the
 * batch on, so the order of calls decides what arrives together. SetPosition stores its arguments
 * in placement and sends one batch. The stepwise procedures read their target from placement,
 * which a page can change during a Sleep. AnnounceNewAirport comes before PlaceAtTarget, which
 * ends the placement control and the pause begun there.
 */
#include "mcdu/setup/position.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/simulator_link.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/records.h"

PlacementState placement;

namespace {

constexpr double kSpeedUnits = 128;         // of a knot
constexpr double kFullCircle = 4294967296;  // units of an angle
constexpr int32_t kMiddleVersion = 9;       // newer simulators are told of a placement, older ones drop the aircraft

void Write(int32_t offset, double value) {
  fsWriteL(offset, Whole<int32_t>(value));
}

void Send(int32_t offset, double value) {
  Write(offset, value);
  fsRequest();
}

// A coordinate is a fraction, and four bytes further its whole part.
void WriteCoordinate(int32_t offset, double units) {
  constexpr double kFractionUnits = 65536;
  // Rounding down keeps the fraction positive for southern and western places too: -2.25 units
  // become the whole part -3 and the fraction 0.75, written as 49152.
  const double whole = std::floor(units);
  Write(offset, (units - whole) * kFractionUnits);
  Write(offset + 4, whole);
}

// An angle of 180 degrees fits 32 bits only as -180.
double SignedAngleUnits(double degrees) {
  // 270 degrees count as -90, which gives -1073741824 units.
  return (degrees < 180 ? degrees : degrees - 360) / 360 * kFullCircle;
}

// A heading less its variation may leave the circle: 10 less 15 is brought to 355 and then written
// as -5 degrees.
double HeadingUnits(double trueHeading) {
  return SignedAngleUnits(Norm360(trueHeading));
}

void WriteAltitude(double feet) {
  constexpr double kFeetPerMetre = 3.281;
  WriteCoordinate(offset::kAltitude, feet / kFeetPerMetre);
}

// An unknown latitude or longitude is not written, so the aircraft keeps its own. Nothing is sent
// here: the caller's next Send takes these values along.
void WritePlaceAndSpeed(const LegRec& target) {
  constexpr double kMetresTo45North = 5000875;
  if (target.Lat != kNoLatitude) WriteCoordinate(offset::kLatitude, target.Lat / 45 * kMetresTo45North);
  if (target.Lon != kNoLongitude) WriteCoordinate(offset::kLongitude, SignedAngleUnits(target.Lon));
  WriteAltitude(target.AltCstr);
  Write(offset::kIndicatedAirspeed, target.Speed * kSpeedUnits);
  Write(offset::kTrueAirspeed, target.Speed * kSpeedUnits);
}

void WritePause(bool paused) {
  Write(offset::kPauseCommand, paused);
  Write(offset::kPaused, paused);
}

// Lowers the aircraft by the height that the simulator reports, until it is near the ground.
void Settle(double altitude, double heading) {
  constexpr int kLongest = 60;        // rounds of a second
  constexpr double kNearGround = 60;  // ft
  // Each round takes the newly reported height off the same altitude, not off the one written
  // last: with 500 ft wanted and 300 ft reported, 200 ft is written.
  for (int round = 0; round < kLongest; ++round) {
    Sleep(1);
    PollAircraft();
    if (aircraft.AcRadarAlt < kNearGround) break;
    aircraft.AcAlt = altitude;
    WriteAltitude(altitude - aircraft.AcRadarAlt);
    Send(offset::kHeading, heading);
  }
  Sleep(2);
}

void WritePos(double lat, double lon, double altitude, double heading, double speed) {
  constexpr double kPositionAndSpeed = 99;
  fsWritePos(lat, lon, altitude, heading, speed, kPositionAndSpeed);
}

// Later than the speed that goes with the position, so it is the one that counts.
void WriteFlyingSpeed(float altitude, int16_t& speed) {
  constexpr float kLow = 2000;                                                     // ft
  constexpr int16_t kSlowest = 150, kSafe = 250, kFastest = 400, kStanding = 100;  // kt
  // 140 kt at 3000 ft become 250 kt, and the caller sees the change through the reference. On the
  // ground the altitude is already 0 here, so a standing aircraft is not sped up.
  if (altitude > kLow && speed < kSlowest) speed = kSafe;
  if (speed < 0) speed = 0;
  Write(offset::kIndicatedAirspeed, speed > kStanding ? std::min(speed, kFastest) * kSpeedUnits : 1);
}

}  // namespace

void SetPosition(float lat, float lon, float& altitude, int16_t& speed, float heading) {
  constexpr int32_t kGearDown = 16384;
  // Stored before altitude and speed are adjusted, so the target keeps kOnTheGround while the
  // caller gets 0 back.
  LegRec& target = placement.QsetTarget;
  target.Lat = lat;
  target.Lon = lon;
  target.AltCstr = altitude;
  target.Speed = speed;
  target.Heading = heading;
  if (!aircraft.LinkActive) return;

  const double trueHeading = Norm360(heading - GetMagVar(lat, lon));
  Write(offset::kSlew, 1);
  if (altitude == kOnTheGround) {
    altitude = 0;
    Write(offset::kGearLever, kGearDown);
    Write(offset::kPauseCommand, 1);
    WriteOffsetI(offset::kParkingBrake, 1);
    WritePos(lat, lon, altitude, trueHeading, speed);
  } else {
    Write(offset::kGearLever, 0);
    WriteOffsetI(offset::kParkingBrake, 0);
    WritePos(lat, lon, altitude, trueHeading, speed);
    Write(offset::kPauseCommand, 1);
    WriteLog("Pause via PutPos FS");
  }
  Write(offset::kSlew, 0);
  WriteFlyingSpeed(altitude, speed);
  fsRequest();
}

void SlewToTarget() {
  const LegRec& target = placement.QsetTarget;
  const bool placed = target.Lat != kNoLatitude && target.Lon != kNoLongitude;
  const double variation = placed ? GetMagVar(target.Lat, target.Lon) : aircraft.AcMagVar;
  // Worked out before the first Sleep, as is all else that depends on the target, so a page drawn
  // meanwhile cannot mix two targets.
  const double heading = HeadingUnits(target.Heading - variation);
  WritePlaceAndSpeed(target);
  Send(offset::kSlew, 1);
  Sleep(1);
  Send(offset::kHeading, heading);
  Sleep(1);
  Send(offset::kSlew, 0);
}

void PlaceAtTarget() {
  // In sixteenths of a hectopascal: 1013.2 times 16 is about 16211.
  constexpr double kStandardPressure = 16211;  // 1013.2 hPa
  constexpr float kHighAirport = 9000;         // ft
  if (placement.QsetTarget.Speed == 1) placement.QsetTarget.Speed = 0;
  const LegRec target = placement.QsetTarget;  // a copy: POS replaces it whenever that page is drawn
  const double heading = HeadingUnits(target.Heading);
  // Read once, so that a pause set below is also lifted if the mode changes during a Sleep.
  const bool pauses = aircraft.StandAloneMode;

  Write(offset::kSlew, 1);
  if (pauses) WritePause(true);
  WriteOffsetI(offset::kAltimeterPressure, kStandardPressure);
  fsRequest();
  Sleep(1);

  WritePlaceAndSpeed(target);
  Write(offset::kSlew, 1);
  if (aircraft.SimVersion > kMiddleVersion && target.AltCstr >= kHighAirport) Write(offset::kGroundElevation, 0);
  Send(offset::kHeading, heading);
  Sleep(1);
  Send(offset::kHeading, heading);
  Send(offset::kPlacementControl, 0);

  // Version 9 itself gets neither this descent nor the ground elevation above. With all its
  // rounds, Settle can take a minute.
  if (aircraft.SimVersion < kMiddleVersion && aircraft.OnGround) Settle(target.AltCstr, heading);
  fsRequest();
  if (pauses) {
    Sleep(2);
    WritePause(false);
  }
  Send(offset::kSlew, 0);
}

// For versions up to 9 this returns at once: nothing is written and no events run.
void AnnounceNewAirport() {
  if (aircraft.SimVersion <= kMiddleVersion) return;
  if (aircraft.StandAloneMode) {
    WriteLog("QXSA SETPOS Pause");
    WritePause(true);
  }
  fsRequest();
  const LegRec target = placement.QsetTarget;
  Sleep(1);
  placement.QsetTarget = target;  // POS may have been drawn meanwhile
  Write(offset::kPlacementSpeed, 0);
  Send(offset::kPlacementControl, 1);
}
