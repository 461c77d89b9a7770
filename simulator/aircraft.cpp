/*
 * Moves an aircraft through simulated time, with the words of an offset server as its controls and
 * its instruments. Pass cuts the elapsed time into short steps that steer toward the targets and
 * change speed, place, fuel and levers, then writes the results back. The exact state lives in the
 * fields, and WriteState overwrites its words from them, so a client's write to such a word lasts
 * only if Obey takes it into a field. Headings are true inside and magnetic on the panel; speeds
 * are knots and heights feet.
 */
#include "simulator/aircraft.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <limits>
#include <numbers>

#include "simulator/atmosphere.h"

namespace simulator {
namespace {

constexpr double kStep = 0.05;    // seconds of simulated time
constexpr double kFeet = 3.281F;  // a metre, as the offsets' readers take it
constexpr double kTwo32 = 4294967296;
constexpr double kAngle = kTwo32 / 360;        // units of a degree
constexpr double kLatitude = 10001750 / 90.0;  // metres of a degree
constexpr double kRadians = std::numbers::pi / 180;
constexpr double kKnot = 1852 / 3600.0;  // metres per second

constexpr double kLiftOffSpeed = 145;   // knots
constexpr double kLandingHeight = 200;  // ft; below it the wings stay level
constexpr double kFlareHeight = 50;     // ft
constexpr double kFullWind = 20'000;    // ft above the ground
constexpr int kTakeOffThrust = 12000;   // of 16383
constexpr double kTakeOffTrim = 1.5;    // degrees nose up; nobody trims the aircraft later
constexpr double kTrimDegree = 1740;    // units of the trim word
constexpr double kFull = 16383;         // of flaps, gear and levers
constexpr double kLeverTime = 5;        // seconds from one end to the other

// Command and state of a pushback are 0 straight, 1 nose to the right, 2 nose to the left, or off.
constexpr uint32_t kNoseRight = 1, kNoseLeft = 2, kNoPushback = 3;
constexpr double kPushSpeed = 3;  // knots
constexpr double kPushTurn = 3;   // degrees a second

constexpr double kTank = 2500;                                // gallons
constexpr double kCentreTank = 2000;                          // gallons
constexpr double kGallon = 6.7;                               // pounds
// A level is a share of the full tank, whatever the tank holds: 4194304 is 1250 gallons in a wing
// tank but 1000 in the centre one.
constexpr double kFullTank = 8388608;                         // level word
constexpr double kZeroFuelWeight = 110'000;                   // pounds
constexpr uint32_t kTankLevels[] = {0x0B7C, 0x0B94, 0x0B74};  // left, right, centre

// About 318 ft for each NM, so the path is some 3,180 ft above the runway at 10 NM.
constexpr double kGlidePath = 6076 * 0.0524;  // ft in a NM; 3 degrees

constexpr uint32_t kPanel = 0x04F0;
constexpr uint16_t kTrackManaged = 64, kSpeedManaged = 0x2000;  // of the panel's word: the unit's targets count

// Goes at most this far toward the target and never past it. The limit must not be negative, as
// clamp needs its bounds in order.
double Toward(double value, double target, double most) {
  return value + std::clamp(target - value, -most, most);
}

// Brings an angle into the circle from 0 to 360: -10 becomes 350, 360 becomes 0.
double Turned(double angle) {
  return angle - 360 * std::floor(angle / 360);
}

// One signed number that counts 2^32 for one.
int64_t Fixed(double value) {
  return static_cast<int64_t>(value * kTwo32);
}

double FromFixed(int64_t value) {
  return static_cast<double>(value) / kTwo32;
}

// The step through a signed 64-bit number lets negative angles wrap: -90 degrees end up as three
// quarters of the circle. A direct conversion of a negative double to an unsigned type is
// undefined.
uint32_t Angle(double degrees) {
  return static_cast<uint32_t>(static_cast<int64_t>(degrees * kAngle));
}

// A client can put the aircraft at any speed and height: what then does not fit its word is held at the word's end.
template <typename T>
T Rounded(double value) {
  using Limits = std::numeric_limits<T>;
  // NaN would pass through clamp unchanged, so it is caught first. Clamping comes before the cast
  // because converting a value outside the type's range is undefined; 40000 becomes 32767 in a
  // signed 16-bit word.
  return std::isnan(value) ? 0 : static_cast<T>(std::clamp<double>(std::round(value), Limits::min(), Limits::max()));
}

// Asks for the word's first byte only: 8 bytes written from 0x0BD8 cover 0x0BDC, a write that
// starts at 0x0BDD does not.
bool Covers(const Request& request, uint32_t offset) {
  return request.offset <= offset && offset < request.offset + request.size;
}

}  // namespace

Aircraft::Aircraft(OffsetServer& server, const Start& start)
    : offsets(server),
      airports(start.airports),
      stations(start.stations),
      variation(start.variation),
      variationAt(start.variationAt),
      wind(start.wind),
      air(start.air),
      familyAutopilot(start.familyAutopilot),
      latitude(start.latitude),
      longitude(start.longitude),
      heading(start.heading),
      clock(start.clock) {
  // Ground takes the nearest airport and needs at least one, so the starting place stands in for
  // an empty list. This must come before the altitude is set.
  if (airports.empty()) airports.push_back({start.latitude, start.longitude, start.elevation});
  altitude = Ground();
  // Also fills the tanks, whose levels WriteState then publishes; hence the order.
  WriteConstants(start);
  WriteState();
}

void Aircraft::WriteConstants(const Start& start) {
  offsets.Put<uint16_t>(0x0AEC, 2);   // engines
  offsets.Put<uint8_t>(0x0609, 1);    // their type: jets
  offsets.Put<uint16_t>(0x3308, 10);  // version of the simulator
  offsets.Put<uint32_t>(0x0B80, kTank);
  offsets.Put<uint32_t>(0x0B98, kTank);
  offsets.Put<uint32_t>(0x0B78, kCentreTank);
  fuel = {kFullTank, kFullTank, 0};
  SwitchRadiosOn(offsets);
  offsets.Put<uint16_t>(0x0AF4, kGallon * 256);
  offsets.Put<uint32_t>(0x3BFC, kZeroFuelWeight * 256);
  offsets.Put<uint16_t>(0x0330, 16211);  // 1013.2 hPa
  offsets.Put<int16_t>(0x0BC0, kTakeOffTrim * kTrimDegree);
  // The lower bound keeps the word at 1 or more, since a rate of 0 would stop the simulated time.
  // Normal speed is 256.
  offsets.Put<uint16_t>(0x0C1A, std::clamp(start.rate, 1 / 256.0, 32.0) * 256);
  offsets.Put<uint32_t>(0x31F4, kNoPushback);
  for (uint32_t at = 0x3E00; const char letter : start.folder) offsets.Put(at++, letter);
  if (!familyAutopilot) return;
  offsets.Put<uint16_t>(0x0500, 1);
  offsets.Put<uint16_t>(0x0502, 0x1000);
  offsets.Put<uint16_t>(kPanel, kSpeedManaged | kTrackManaged);
}

// Takes real seconds; the rate turns them into simulated ones. While paused or slewing no step
// runs, but the words are still written, so clients go on seeing the present state.
void Aircraft::Pass(double seconds) {
  const bool paused = offsets.Get<uint16_t>(0x0262) != 0;
  const bool slew = offsets.Get<uint16_t>(0x05DC) != 0;
  offsets.Put<uint16_t>(0x0264, paused);
  // Limited again because clients can change the word, and a higher rate means more steps for each
  // call.
  const double rate = std::min(offsets.Get<uint16_t>(0x0C1A) / 256.0, 32.0);
  if (!paused && !slew) {
    // 0.1 seconds at rate 4 make 8 steps of 0.05. The last step takes what remains, and the small
    // threshold keeps rounding errors from adding another one.
    for (double left = seconds * rate; left > 1e-6; left -= kStep) Step(std::min(left, kStep));
  }
  WriteState();
  WritePanel();
}

void Aircraft::Step(double seconds) {
  clock = std::fmod(clock + seconds, 86'400);
  // Freezing holds place, speed and fuel, but the clock and the levers go on.
  const bool frozen = offsets.Get<uint8_t>(0x3541) != 0;
  if (!frozen) {
    if (onGround) {
      Roll(seconds);
    } else {
      // Must come before ReadTargets, which follows the approach only once it has been captured.
      CaptureIls();
      Fly(seconds, ReadTargets());
    }
    PushBack(seconds);
    // Read after Roll or Fly, so that the move uses the new speed and heading. Knots over 3600 are
    // NM a second.
    const Motion motion = OverGround();
    Move(motion.speed * seconds / 3600, motion.track);
    Burn(seconds);
  }
  MoveLevers(seconds);
}

// A minute of latitude counts as one NM; a minute of longitude shrinks with the cosine of the
// latitude. Negative miles move backwards along the course.
void Aircraft::Move(double miles, double course) {
  latitude += miles / 60 * std::cos(course * kRadians);
  longitude += miles / 60 * std::sin(course * kRadians) / std::cos(latitude * kRadians);
  if (std::abs(latitude) > 90) {  // over the pole, and down its other side
    // 90.1 becomes 89.9 and -90.1 becomes -89.9. Longitude and heading turn by half a circle, as
    // going straight on over the pole means flying away from it.
    latitude = std::copysign(180, latitude) - latitude;
    longitude += 180;
    heading = Turned(heading + 180);
  }
  longitude = std::remainder(longitude, 360);
}

void Aircraft::PushBack(double seconds) {
  if (!onGround || ias > 0) offsets.Put<uint32_t>(0x31F4, kNoPushback);  // the tug stays behind
  if (!Pushed()) return;
  const uint32_t way = PushbackState();
  heading = Turned(heading + (way == kNoseRight ? kPushTurn : way == kNoseLeft ? -kPushTurn : 0) * seconds);
  // The tug pushes the aircraft tail first, hence the minus. The heading has turned already, so a
  // curve is followed step by step.
  Move(-kPushSpeed * seconds / 3600, heading);
}

uint32_t Aircraft::PushbackState() const {
  // Clients can write any number here; those above 3 count as off.
  return onGround ? std::min(offsets.Get<uint32_t>(0x31F4), kNoPushback) : kNoPushback;
}

bool Aircraft::Pushed() const {
  constexpr uint16_t kBrakeSet = 32767;
  return PushbackState() != kNoPushback && offsets.Get<uint16_t>(0x0BC8) != kBrakeSet;
}

// A heading of -1 means that none is given, and a Mach above 0 takes precedence over the speed.
// Selections made through the methods below count with the family autopilot only.
Aircraft::Targets Aircraft::ReadTargets() const {
  Targets targets;
  if (familyAutopilot) {
    const int track = offsets.Get<uint16_t>(0x0528);     // magnetic, tenths of a degree
    const int commanded = offsets.Get<int16_t>(0x0520);  // knots, or Mach x 1000 above 400
    const int selected = offsets.Get<uint16_t>(0x04E0);  // knots, or Mach x 100 below 100
    const bool managed = SpeedManaged();
    // The two sources mark Mach differently: a managed 780 and a selected 78 both mean Mach 0.78,
    // while 250 is knots in either.
    if (managed ? commanded > 400 : selected < 100) {
      targets.mach = managed ? commanded / 1000.0 : selected / 100.0;
    } else {
      targets.speed = managed ? commanded : std::min(selected, 400);
    }
    targets.altitude = offsets.Get<int16_t>(0x0522) * 10.0;
    targets.vertSpeed = offsets.Get<int16_t>(0x0524);
    // A track of 0 counts as none, so magnetic north has to come as 3600.
    targets.heading = track == 0 ? -1 : Turned(track / 10.0 + variation);
    TakeSelected(targets);
    return targets;
  }
  const bool steered = offsets.Get<uint32_t>(0x07BC) != 0 && offsets.Get<uint32_t>(0x07C8) != 0;
  targets.speed = offsets.Get<uint16_t>(0x07E2);
  targets.altitude = offsets.Get<int32_t>(0x07D4) / 65536.0 * kFeet;
  targets.vertSpeed = offsets.Get<int16_t>(0x07F2);
  // 8000 asks WantedVertSpeed to choose the rate itself; a plain 0 would hold the altitude.
  if (targets.vertSpeed == 0) targets.vertSpeed = 8000;
  targets.heading = steered ? Turned(offsets.Get<uint32_t>(0x07CC) * 360 / 65536.0 + variation) : -1;
  return targets;
}

bool Aircraft::SpeedManaged() const {
  return (offsets.Get<uint16_t>(kPanel) & kSpeedManaged) != 0;
}

// Takes true degrees. Besides steering, it clears the managed bit so that the panel shows the
// track as selected; SteerByHand alone leaves the panel's word as it is. Both drop an armed or
// captured approach.
void Aircraft::SelectHeading(double degrees) {
  SteerByHand(degrees);
  offsets.Put<uint16_t>(kPanel, offsets.Get<uint16_t>(kPanel) & ~kTrackManaged);
}

void Aircraft::SteerByHand(double degrees) {
  selected.heading = Turned(degrees);
  selected.ils.reset();
}

// The rate's sign doesn't matter: TakeSelected points it toward the altitude.
void Aircraft::SelectAltitude(double feet, double rate) {
  selected.altitude = feet;
  selected.vertSpeed = rate;
}

void Aircraft::SelectSpeed(int knots) {
  // Without clearing this bit ReadTargets would ignore the selected speed, and WritePanel would
  // overwrite it. Knots must be 100 or more, since less is read as hundredths of Mach.
  offsets.Put<uint16_t>(kPanel, offsets.Get<uint16_t>(kPanel) & ~kSpeedManaged);
  offsets.Put(0x04E0, static_cast<uint16_t>(knots));
}

void Aircraft::ArmApproach(const Ils& ils) {
  selected.ils = ils;
  // A new approach has to be captured afresh. Until CaptureIls sets these, the earlier heading and
  // altitude stay in force.
  selected.onLocalizer = selected.onGlidePath = false;
}

void Aircraft::GiveBack() {
  selected = {};
  offsets.Put<uint16_t>(kPanel, offsets.Get<uint16_t>(kPanel) | kTrackManaged | kSpeedManaged);
}

void Aircraft::TakeSelected(Targets& targets) const {
  // The order sets the priority: selections replace the autopilot's targets, then a captured
  // localizer replaces the heading and a captured glide path the altitude and rate.
  if (selected.heading) targets.heading = *selected.heading;
  if (selected.altitude) {
    targets.altitude = *selected.altitude;
    targets.vertSpeed = std::copysign(selected.vertSpeed, targets.altitude - altitude);
  }
  if (!selected.ils || !selected.onLocalizer) return;
  constexpr double kJoining = 30;      // degrees to the centre line at most, and for each NM beside it
  constexpr double kCorrection = 4;    // ft/min for each foot beside the glide path
  constexpr double kLeastSink = -100;  // ft/min
  const auto [before, beside] = PlaceOn(*selected.ils);
  // Beside is positive to the right of the centre line. On a course of 90, half a NM to the right
  // gives 90 - 15 = 75; from 1 NM on the correction stays at 30 degrees.
  const double track = selected.ils->course - std::clamp(beside * kJoining, -kJoining, kJoining);
  // Shifts the heading by the error of the track, which allows for drift: heading 90 with a track
  // of 94 and a wanted 90 gives 86.
  targets.heading = Turned(heading + std::remainder(track - OverGround().track, 360));
  if (!selected.onGlidePath) return;
  const double path = selected.ils->elevation + before * kGlidePath;
  targets.altitude = selected.ils->elevation;
  // At 120 knots over the ground the path sinks 637 ft/min. Being 50 ft too low eases this to 437,
  // 50 ft too high makes it 837. The limit prevents a climb back to the path.
  targets.vertSpeed = std::min(kCorrection * (path - altitude) - OverGround().speed / 60 * kGlidePath, kLeastSink);
}

// From the side the aircraft needs the room of its turn.
void Aircraft::CaptureIls() {
  constexpr double kRange = 25;      // NM
  constexpr double kNearPath = 100;  // ft
  if (!selected.ils) return;
  const auto [before, beside] = PlaceOn(*selected.ils);
  const double angle = std::abs(std::remainder(OverGround().track - selected.ils->course, 360));
  // NM a second divided by radians a second. At 180 knots true the radius is about 1 NM.
  const double radius = Tas() / 3600 / (DegreesPerSecond() * kRadians);
  // The sideways distance used up by turning onto the course, plus a margin: with a radius of 1
  // NM, 0.6 NM at 60 degrees and 0.1 when already parallel.
  const double room = radius * (1 - std::cos(angle * kRadians)) + 0.1;
  if (angle < 90 && before > 0 && before < kRange && std::abs(beside) < room) selected.onLocalizer = true;
  const double path = selected.ils->elevation + before * kGlidePath;
  // The glide path is joined after the localizer, from above or below. Once set, both flags hold
  // even if the aircraft strays, until the approach is dropped or armed again.
  if (selected.onLocalizer && std::abs(altitude - path) < kNearPath) selected.onGlidePath = true;
}

// Turns the offset from the runway's reference into NM still to go along the course and NM to its
// right. On a course of 90, 5 NM to the west gives 5 before and 0 beside. The remainder keeps the
// difference small across the date line.
Aircraft::Place Aircraft::PlaceOn(const Ils& ils) const {
  const double north = (latitude - ils.latitude) * 60;
  const double east = std::remainder(longitude - ils.longitude, 360) * 60 * std::cos(latitude * kRadians);
  const double along = std::cos(ils.course * kRadians), across = std::sin(ils.course * kRadians);
  return {-(north * along + east * across), east * along - north * across};
}

// The windows of the autopilot panel show what the aircraft is aiming at.
void Aircraft::WritePanel() {
  const Targets targets = ReadTargets();
  const bool mach = targets.mach > 0;
  const double hundredths = 100 * (mach ? targets.mach : MachOf(targets.speed, altitude));
  // A selected speed is an input that lives in this word, so it is left alone. Otherwise the word
  // shows the target, Mach 0.78 as 78.
  if (SpeedManaged() || !familyAutopilot) offsets.Put(0x04E0, Rounded<uint16_t>(mach ? hundredths : targets.speed));
  // Without a target the window shows the present heading.
  offsets.Put(0x04E2, Rounded<uint16_t>(Turned((targets.heading < 0 ? heading : targets.heading) - variation)));
  offsets.Put(0x04E4, Rounded<uint16_t>(std::max(targets.altitude, 0.0) / 100));
  offsets.Put(0x04E8, Rounded<uint16_t>(hundredths));
  // The simulator's own autopilot takes its target from this word.
  if (familyAutopilot) offsets.Put(0x07F2, Rounded<int16_t>(onGround ? 0 : WantedVertSpeed(targets)));
}

// Gains or loses 4 knots a second, so lifting off takes about 36 seconds from rest. If the thrust
// word falls to the limit or below before that, the aircraft slows down and stays on the ground.
void Aircraft::Roll(double seconds) {
  const bool takeOff = offsets.Get<int16_t>(0x088C) > kTakeOffThrust;
  ias = std::max(0.0, ias + (takeOff ? 4 : -4) * seconds);
  onGround = !takeOff || ias < kLiftOffSpeed;
}

void Aircraft::Fly(double seconds, const Targets& targets) {
  const double speed = targets.mach > 0 ? IasOf(targets.mach, altitude) : targets.speed;
  // A target of 0 means none and leaves the speed alone. Otherwise it grows by up to 1.5 knots a
  // second and falls by up to 1.
  if (speed > 0) ias += std::clamp(speed - ias, -1.0 * seconds, 1.5 * seconds);

  vertSpeed = Toward(vertSpeed, WantedVertSpeed(targets), 300 * seconds);
  altitude += vertSpeed / 60 * seconds;
  if (targets.heading >= 0 && Height() >= kLandingHeight) Turn(seconds, targets.heading);
  // Just after lift-off the height is still about 0; the test for sinking keeps that from counting
  // as a landing.
  if (Height() <= 0 && vertSpeed <= 0) TouchDown();
}

void Aircraft::Turn(double seconds, double target) {
  const double most = DegreesPerSecond() * seconds;
  // The difference lies between -180 and 180, which picks the shorter way: from 350 to 10 it is
  // 20, not -340.
  const double left = Turned(target - heading + 180) - 180;
  heading = Turned(heading + std::clamp(left, -most, most));
}

double Aircraft::DegreesPerSecond() const {
  // The faster the aircraft, the slower it turns: about 2 degrees a second at 250 knots.
  // CaptureIls works out its room from the same figure.
  return 1091 * std::tan(25 * kRadians) / Tas();  // with 25 degrees of bank
}

double Aircraft::WantedVertSpeed(const Targets& targets) const {
  constexpr double kAsItLikes = 8000;
  // Landing is recognised by a target no more than 200 ft above the ground. The sink rate is then
  // fixed and eases at 50 ft, whatever the target says.
  if (Height() < kLandingHeight && targets.altitude <= Ground() + kLandingHeight) {
    return Height() < kFlareHeight ? -250 : -700;
  }
  const double left = targets.altitude - altitude;
  double wanted = targets.vertSpeed;
  if (wanted >= kAsItLikes) wanted = left < 0 ? -1500 : altitude > 28'000 ? 1200 : 2500;
  // A rate that leads away from the target altitude holds the present one. Otherwise the rate
  // fades over the last feet: with 100 ft left, at most 400 ft/min.
  if (wanted * left < 0) return 0;
  return std::clamp(wanted, -4 * std::abs(left), 4 * std::abs(left));
}

// It has come down with its nose into the wind, and turns it along the runway.
void Aircraft::TouchDown() {
  // Must be read before onGround is set, since OverGround leaves out the wind on the ground and
  // would return the old heading.
  heading = OverGround().track;
  onGround = true;
  altitude = Ground();
  vertSpeed = 0;
  offsets.Put<uint16_t>(0x088C, 0);  // the order to take off was for the last flight
  selected.ils.reset();
}

void Aircraft::Burn(double seconds) {
  constexpr double kClimbing = 300;  // ft/min
  if (onGround && ias == 0) return;  // parked
  const double poundsPerHour = vertSpeed > kClimbing ? 8400 : vertSpeed < -kClimbing ? 2400 : 4400;
  const double gallons = poundsPerHour / 3600 * seconds / kGallon;
  auto& [left, right, centre] = fuel;
  // The centre tank is used first; what it can't supply comes from the two wings in equal parts.
  // Gallons are turned into shares of each tank, and no level falls below 0.
  const double fromCentre = std::min(gallons, centre / kFullTank * kCentreTank);
  centre = std::max(0.0, centre - fromCentre / kCentreTank * kFullTank);
  for (double* level : {&left, &right}) *level = std::max(0.0, *level - (gallons - fromCentre) / 2 / kTank * kFullTank);
}

void Aircraft::MoveLevers(double seconds) {
  // Slow and sinking counts as landing and calls for full flaps and gear. Below 210 knots or on
  // the ground the flaps go halfway.
  const bool slow = ias < 160 && vertSpeed < 0;
  if (!flapsByHand) offsets.Put<uint32_t>(0x0BDC, slow ? kFull : onGround || ias < 210 ? 8192 : 0);
  if (!gearByHand) offsets.Put<uint32_t>(0x0BE8, onGround || slow ? kFull : 0);
  // About 164 units in a step of 0.05 seconds. The commanded value is limited first, as clients
  // may write more than full.
  const double most = kFull / kLeverTime * seconds;
  flaps = Toward(flaps, std::min<double>(offsets.Get<uint32_t>(0x0BDC), kFull), most);
  gear = Toward(gear, std::min<double>(offsets.Get<uint32_t>(0x0BE8), kFull), most);
}

// Expects the written bytes to be in the offsets already, since it reads the values from there.
// Each one goes into its field before WriteState can replace it.
void Aircraft::Obey(const Request& request) {
  if (!request.write) return;
  const bool partOfPosition = request.offset < 0x0584 && request.offset + request.size > 0x0560;
  if (partOfPosition) TakePosition();
  // A block of 44 bytes from here ends with the position, at 0x0584, and brings the speed in whole
  // knots; the word at 0x02BC holds 128ths.
  if (request.offset == 0x0558 && request.size == 44) ias = offsets.Get<uint32_t>(0x0558);
  if (Covers(request, 0x02BC)) ias = offsets.Get<uint32_t>(0x02BC) / 128.0;
  // From now on MoveLevers leaves the command to the client.
  if (Covers(request, 0x0BDC)) flapsByHand = true;
  if (Covers(request, 0x0BE8)) gearByHand = true;
  for (size_t tank = 0; tank < fuel.size(); ++tank) {
    const uint32_t level = kTankLevels[tank];  // a typed word may be its upper half
    if (Covers(request, level) || Covers(request, level + 2)) fuel[tank] = offsets.Get<uint32_t>(level);
  }
  if (Covers(request, 0x04F2)) {
    constexpr uint16_t kKeepHeading = 26, kFollowPlan = 27;
    const auto panel = offsets.Get<uint16_t>(kPanel);
    const auto word = offsets.Get<uint16_t>(0x04F2);
    if (word == kKeepHeading) offsets.Put<uint16_t>(kPanel, panel & ~kTrackManaged);
    if (word == kFollowPlan) GiveBack();
  }
}

void Aircraft::TakePosition() {
  constexpr double kWheels = 10;  // ft; lower than this it stands
  // Place first: Ground, used for the altitude below, depends on it.
  latitude = FromFixed(offsets.Get<int64_t>(0x0560)) / kLatitude;
  longitude = FromFixed(offsets.Get<int64_t>(0x0568)) / kAngle;
  // Undoes the expansion that WriteState applies. In air 10 degrees too warm, 1,040 ft above the
  // ground become 1,000 on the altimeter.
  altitude = Ground() + (FromFixed(offsets.Get<int64_t>(0x0570)) * kFeet - Ground()) / Expansion();
  heading = offsets.Get<uint32_t>(0x0580) / kAngle;
  vertSpeed = 0;
  onGround = Height() < kWheels;
  if (onGround) altitude = Ground();
}

void Aircraft::WriteState() {
  const double mach = MachOf(ias, altitude);
  // Moving air warms up when it is stopped, in proportion to its absolute temperature: -50 degrees
  // at Mach 0.78 give about -23.
  const double totalTemperature = (Temperature(altitude) + air + 273.15) * (1 + 0.2 * mach * mach) - 273.15;
  offsets.Put(0x0560, Fixed(latitude * kLatitude));
  offsets.Put(0x0568, Fixed(longitude * kAngle));
  offsets.Put(0x0570, Fixed((Ground() + Height() * Expansion()) / kFeet));
  offsets.Put<uint32_t>(0x0578, 0);
  offsets.Put<uint32_t>(0x057C, 0);
  offsets.Put(0x0580, Angle(heading));
  // Taken for the new place before the words that depend on it, WritePanel's magnetic heading
  // among them.
  if (variationAt) variation = variationAt(latitude, longitude);
  offsets.Put<uint16_t>(0x02A0, Rounded<int16_t>(variation * 182.04));
  // A pushed aircraft has no airspeed, so the tug's speed is reported instead.
  offsets.Put(0x02B4, Rounded<uint32_t>((Pushed() ? kPushSpeed : OverGround().speed) * kKnot * 65536));
  offsets.Put<uint32_t>(0x31F0, PushbackState());
  offsets.Put(0x02B8, Rounded<uint32_t>(Tas() * 128));
  offsets.Put(0x02BC, Rounded<uint32_t>(ias * 128));
  offsets.Put(0x02C8, Rounded<int16_t>(vertSpeed / kFeet / 60 * 256));
  offsets.Put(0x31A0, vertSpeed / 60);
  offsets.Put(0x11C6, Rounded<uint16_t>(mach * 20480));
  offsets.Put(0x31E4, Rounded<int32_t>(Height() * Expansion() / kFeet * 65536));
  offsets.Put(0x0020, Rounded<int32_t>(Ground() / kFeet * 256));
  offsets.Put(0x3324, Rounded<int32_t>(altitude));
  offsets.Put<uint16_t>(0x0366, onGround);
  offsets.Put(0x0E90, Rounded<uint16_t>(WindSpeed()));
  offsets.Put(0x0E92, static_cast<uint16_t>(Angle(wind.direction) >> 16));
  offsets.Put(0x11D0, Rounded<int16_t>(totalTemperature * 256));

  const int seconds = static_cast<int>(clock);
  offsets.Put<uint8_t>(0x023A, seconds % 60);
  offsets.Put<uint8_t>(0x023B, seconds / 3600);
  offsets.Put<uint8_t>(0x023C, seconds / 60 % 60);

  // The first match counts: parked comes before the other cases on the ground, which share the
  // climb's 95.
  const double n2 = onGround && ias < 1           ? 60
                    : vertSpeed > 300 || onGround ? 95
                    : vertSpeed < -300            ? 70
                                                  : 85;  // percent
  offsets.Put<uint16_t>(0x0896, n2 * 163.83);
  offsets.Put<uint16_t>(0x092E, n2 * 163.83);
  // The words drop the fractions, which the fields keep, so that small amounts burned add up.
  for (size_t tank = 0; tank < fuel.size(); ++tank) offsets.Put<uint32_t>(kTankLevels[tank], fuel[tank]);
  offsets.Put(0x30C0, kZeroFuelWeight + Fuel());
  offsets.Put<uint32_t>(0x0BE0, flaps);
  for (const uint32_t wheel : {0x0BEC, 0x0BF0, 0x0BF4}) offsets.Put<uint32_t>(wheel, gear);
  Receive(offsets, stations, latitude, longitude);
}

// Takes the elevation of the nearest airport, so the ground changes in a step between two of them.
// Distances are in degrees, enough for comparing.
double Aircraft::Ground() const {
  const auto distance = [this](const Airport& airport) {
    const double east = (airport.longitude - longitude) * std::cos(latitude * kRadians);
    return std::hypot(airport.latitude - latitude, east);
  };
  const auto nearer = [&](const Airport& a, const Airport& b) { return distance(a) < distance(b); };
  return std::min_element(airports.begin(), airports.end(), nearer)->elevation;
}

// Warm air takes more room, so that the aircraft is higher than its altimeter reads: by 4 ft in 1,000 for each degree.
// The altimeter is set to read the ground's elevation there.
double Aircraft::Expansion() const {
  return 1 + 0.004 * air;
}

double Aircraft::Tas() const {
  return TasOf(MachOf(ias, altitude), altitude, air);
}

double Aircraft::WindSpeed() const {
  // A quarter of the wind at the ground, all of it from 20,000 ft up: 40 knots become 25 at 10,000
  // ft.
  return wind.speed * std::lerp(0.25, 1, std::clamp(Height() / kFullWind, 0.0, 1.0));
}

Aircraft::Motion Aircraft::OverGround() const {
  if (onGround || wind.speed == 0) return {Tas(), heading};
  // The wind's direction is where it comes from, so it is subtracted. Heading north at 200 knots
  // with 50 from the west gives 206 knots on a track of 14.
  const double north = Tas() * std::cos(heading * kRadians) - WindSpeed() * std::cos(wind.direction * kRadians);
  const double east = Tas() * std::sin(heading * kRadians) - WindSpeed() * std::sin(wind.direction * kRadians);
  return {std::hypot(north, east), Turned(std::atan2(east, north) / kRadians)};
}

double Aircraft::Fuel() const {
  // Full wings and an empty centre tank make 5000 gallons, or 33,500 pounds.
  return ((fuel[0] + fuel[1]) * kTank + fuel[2] * kCentreTank) / kFullTank * kGallon;
}

std::string Aircraft::ToText() const {
  const int seconds = static_cast<int>(clock);
  char text[200];
  std::snprintf(
      text, sizeof text,
      "%02d:%02d:%02d  %.4f %.4f  %.0f ft  %+.0f ft/min  heading %03.0f  IAS %.0f  TAS %.0f  GS %.0f  %s  fuel %.0f lb",
      seconds / 3600, seconds / 60 % 60, seconds % 60, latitude, longitude, altitude, vertSpeed, heading, ias, Tas(),
      OverGround().speed, onGround ? "on the ground" : "in flight", Fuel());
  return text;
}

}  // namespace simulator
