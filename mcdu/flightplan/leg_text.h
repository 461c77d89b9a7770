// How constraints and paths of a leg are written, in scratchpad entries and in leg lines alike.
#pragma once

#include <optional>
#include <string_view>

#include "mcdu/flightplan/parts.h"
#include "mcdu/state/records.h"

// The whole text as a number without a sign: digits with at most one ".". None of a leg has ten digits.
std::optional<double> PlainNumber(std::string_view text);

enum class AltitudeLimit { at, above, below };
struct AltitudeText {
  double feet = 0;  // 0 = no constraint
  AltitudeLimit limit = AltitudeLimit::at;
};

// "5000", "FL120", and with a last letter "A" or "B" at or above and at or below. Pilots write flight levels without
// "FL" too: with shortLevels a number below 1000 is one. None: no such text, or more than five digits of feet.
std::optional<AltitudeText> ReadAltitude(std::string_view text, bool shortLevels);

// A speed that a leg can be flown at, 120 to 370 kt or Mach .40 to .86, as a leg holds it. None: any other text.
std::optional<double> ReadSpeed(std::string_view text);

struct Constraint {
  double speed = 0;  // 0 = none
  AltitudeText altitude;

  bool Empty() const { return speed == 0 && altitude.feet == 0; }
  // The pilot may enter it there. Another altitude would move the end of a leg that ends at one.
  bool Fits(const LegRec& leg) const { return altitude.feet == 0 || !(leg.Code & kLegAltitude); }
  void PutOn(LegRec& leg, Part part = Part::route) const;  // by that part; the pilot's own are the route's
};

// The two fields of "250/FL120B" as the pilot types them; either may be empty. None: one of them is not readable.
std::optional<Constraint> ReadConstraint(std::string_view speed, std::string_view altitude);

// A constraint takes the place of the leg's old one; 0 leaves the leg as it is.
void SetAltitudeConstraint(LegRec& leg, const AltitudeText& altitude);
void SetSpeedConstraint(LegRec& leg, double knots);
void ClearAltitudeConstraint(LegRec& leg);  // with its "at or above" and "at or below"

// The path to the leg: ".CRS090" course, ".RAD270" inbound on a radial, ".HDG180" heading (magnetic degrees), ".DME12"
// distance, ".LF" and ".RT" turn; several may follow each other. false: not readable, and the leg stays as it was.
bool SetPath(LegRec& leg, std::string_view tokens);
