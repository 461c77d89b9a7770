/*
 * Turns typed constraints and path tokens into numbers and writes them into legs. The readers
 * return nothing for text outside their ranges and touch no leg; the setters store constraints as
 * negative numbers, with bits in Code for the kind of limit. SetPath reads and writes in one pass,
 * token by token, on a copy of the leg.
 */
#include "mcdu/flightplan/leg_text.h"

#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/state/flight_values.h"

namespace {

constexpr double kHighestAltitude = 99999;  // ft; all that a page can show
constexpr double kLargestNumber = 1e9;

bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}

bool TakePrefix(std::string_view& text, std::string_view prefix) {
  if (!text.starts_with(prefix)) return false;
  text.remove_prefix(prefix.size());
  return true;
}

// The number at the front of the tokens. A "." belongs to it only before a digit; else it begins the next token.
std::optional<double> TakeNumber(std::string_view& tokens) {
  size_t end = 0;
  const auto digits = [&] {
    while (end < tokens.size() && IsDigit(tokens[end])) ++end;
  };
  digits();
  // In "12.5.LF" the first point is followed by a digit and taken, the second is not, so ".LF" is
  // left for the next token.
  if (end + 1 < tokens.size() && tokens[end] == '.' && IsDigit(tokens[end + 1])) {
    ++end;
    digits();
  }
  const auto number = PlainNumber(tokens.substr(0, end));
  tokens.remove_prefix(end);
  return number;
}

void SetCourse(LegRec& leg, double course) {
  leg.Code |= kLegCourse;
  leg.Course = static_cast<float>(course);
  // The way back from the fix, true and in tenths of a degree: course 090 with a MagVar of 5 gives
  // 265.0, stored as 2650.
  leg.InbdCourse = Whole<int16_t>(10 * Norm360(course + 180 - leg.MagVar));
}

bool TakeToken(LegRec& leg, std::string_view& tokens) {
  // Turns have three characters and no number, so they are tried before the kinds of four
  // characters, which need one.
  if (TakePrefix(tokens, ".LF")) {
    leg.Code |= kLegLeftTurn;
    return true;
  }
  if (TakePrefix(tokens, ".RT")) {
    leg.Code |= kLegRightTurn;
    return true;
  }
  const std::string_view kind = tokens.substr(0, 4);
  tokens.remove_prefix(kind.size());
  const auto number = TakeNumber(tokens);
  if (!number) return false;
  if (kind == ".DME") {
    leg.Code |= kLegDme;
    leg.Dme = static_cast<float>(-*number);  // negative until the predictions have worked out the leg's end
    return true;
  }
  // Checked only after the distance, which may well be more than 360.
  if (*number > 360) return false;
  if (kind == ".CRS") {
    SetCourse(leg, *number);
  } else if (kind == ".RAD") {
    SetCourse(leg, Norm360(*number + 180));
  } else if (kind == ".HDG") {
    leg.Code |= kLegHeading;
    // Unlike a course, a heading is stored with the variation taken off: 180 with a MagVar of 5
    // becomes 175.
    leg.Course = static_cast<float>(Norm360(*number - leg.MagVar));
  } else {
    return false;
  }
  return true;
}

}  // namespace

std::optional<double> PlainNumber(std::string_view text) {
  if (!IsNumber(text) || text.find_first_not_of("0123456789.") != text.npos) return {};
  const double number = Val(text);
  return number <= kLargestNumber ? std::optional(number) : std::nullopt;
}

std::optional<AltitudeText> ReadAltitude(std::string_view text, bool shortLevels) {
  AltitudeText altitude;
  if (text.ends_with('A') || text.ends_with('B')) {
    altitude.limit = text.back() == 'A' ? AltitudeLimit::above : AltitudeLimit::below;
    text.remove_suffix(1);
  }
  const bool level = TakePrefix(text, "FL");
  const auto number = PlainNumber(text);
  if (!number) return {};
  altitude.feet = level ? *number * 100 : shortLevels ? FeetOf(*number) : *number;
  // Checked in feet, after levels are converted: "FL999" is 99900 and passes, "FL1000" is 100000
  // and does not.
  if (altitude.feet > kHighestAltitude) return {};
  return altitude;
}

std::optional<double> ReadSpeed(std::string_view text) {
  constexpr double kLowestMach = 0.4, kHighestMach = 0.86, kSlowest = 120, kFastest = 370;  // kt
  // Text that is no number becomes 0, which lies in neither range.
  const double speed = IsNumber(text) ? std::abs(Val(text)) : 0;
  if (speed >= kLowestMach && speed <= kHighestMach) return MachSpeed(speed);
  if (speed >= kSlowest && speed <= kFastest) return speed;
  return {};
}

std::optional<Constraint> ReadConstraint(std::string_view speed, std::string_view altitude) {
  // An empty field counts as no constraint, but one unreadable field rejects both. Two empty
  // fields give an empty constraint, not a failure.
  const auto readSpeed = speed.empty() ? 0 : ReadSpeed(speed);
  const auto readAltitude = altitude.empty() ? AltitudeText() : ReadAltitude(altitude, true);
  if (!readSpeed || !readAltitude) return {};
  return Constraint{*readSpeed, *readAltitude};
}

void Constraint::PutOn(LegRec& leg, Part part) const {
  SetSpeedConstraint(leg, speed);
  if (speed != 0) SetSpeedIsPilots(leg, part == Part::route);
  SetAltitudeConstraint(leg, altitude);
  // A speed alone claims the limits only where no altitude constraint stands, for that one would
  // be negative. An altitude already there keeps its part.
  if (altitude.feet != 0 || (speed != 0 && leg.AltCstr >= 0)) SetLimitsOf(leg, part);
}

void SetAltitudeConstraint(LegRec& leg, const AltitudeText& altitude) {
  if (altitude.feet == 0) return;
  // The old bits must go first, or "at or above" would outlast a new "at or below". "FL120B" ends
  // as -12000 with kLegBelow.
  ClearAltitudeConstraint(leg);
  leg.AltCstr = static_cast<float>(-altitude.feet);
  if (altitude.limit == AltitudeLimit::above) leg.Code |= kLegAbove | kLegAboveToo;
  if (altitude.limit == AltitudeLimit::below) leg.Code |= kLegBelow;
}

void ClearAltitudeConstraint(LegRec& leg) {
  leg.AltCstr = 0;
  leg.Code &= ~kAltitudeBits;
}

void SetSpeedConstraint(LegRec& leg, double knots) {
  if (knots != 0) Assign(leg.Speed, -knots);
}

bool SetPath(LegRec& leg, std::string_view tokens) {
  // A bad token after good ones must not leave half a path on the leg. Empty text succeeds and
  // changes nothing.
  LegRec changed = leg;
  while (!tokens.empty()) {
    if (!TakeToken(changed, tokens)) return false;
  }
  leg = changed;
  return true;
}
