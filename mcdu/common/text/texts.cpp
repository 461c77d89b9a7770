/*
 * Writes altitudes, positions and times as text and reads typed altitudes and positions. Split
 * takes a position apart, and LatDigits and LonDigits serve both the form with the degree mark and
 * the plain one; an unset position gives entry boxes instead. ParseAngle reads both coordinates
 * after CoordinateDigits has removed blanks and points, so the number of digits alone tells
 * minutes from tenths.
 */
#include "mcdu/common/text/texts.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "mcdu/common/text/fields.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/records.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

constexpr int kSecondsPerDay = 86400;
constexpr char kBoxes[] = "\b\b\b \b\b.\b";  // entry boxes in the shape of a position

struct Angle {
  double degrees, minutes, seconds;  // the first two whole
};

Angle Split(double value) {
  value = std::abs(value);
  const double degrees = std::floor(value);
  const double minutes = (value - degrees) * 60;
  const double seconds = (minutes - std::floor(minutes)) * 60;
  return {degrees, std::floor(minutes), seconds};
}

// "45 30.5" with the given mark in place of the blank. Latitudes cut their tenths and longitudes round them, as the
// units of the cockpit do; neither carries into the minutes.
std::string LatDigits(double lat, char mark) {
  const Angle angle = Split(lat);
  // The small addition lifts seconds that binary fractions left just below a multiple of 6:
  // 29.999999 counts as 30 and gives 5 tenths. The limit of 9 holds when it lifts them to 60.
  const double tenths = std::min(std::floor((angle.seconds + 0.00001) / 6), 9.0);
  return FormatNum(angle.degrees, "00") + mark + FormatNum(angle.minutes, "00") + "." + FormatNum(tenths, "0");
}

std::string LonDigits(double lon, char mark) {
  const Angle angle = Split(lon);
  // 33 seconds are 5.5 tenths and give 6, where a latitude gives 5. From 57 seconds on the
  // rounding would give 10, which is held at 9.
  const double tenths = std::min(RoundAway(std::floor(angle.seconds + 0.00001) / 6), 9.0);
  return FormatNum(angle.degrees, "000") + mark + FormatNum(angle.minutes, "00") + "." + FormatNum(tenths, "0");
}

char NorthSouth(double lat) {
  return lat < 0 ? 'S' : 'N';
}

char EastWest(double lon) {
  return lon < 0 ? 'W' : 'E';
}

std::string DegreesAndMinutes(double value) {
  const double degrees = std::floor(std::abs(value));
  return NumText(degrees) + "* " + Format((std::abs(value) - degrees) * 60, "0.00") + "'";
}

// The letter, so many digits of degrees, then nothing, minutes, or minutes and tenths.
std::optional<double> ParseAngle(std::string_view entry, size_t degreeDigits, char negative) {
  const std::string text = CoordinateDigits(entry);
  // The letter and all digits of degrees must be there, or the substr below could start beyond the
  // end. The search for other characters begins behind the letter.
  if (text.size() <= degreeDigits || text.find_first_not_of("0123456789", 1) != std::string::npos) return {};
  const std::string minutes = text.substr(1 + degreeDigits);
  if (minutes.size() == 1 || minutes.size() > 3) return {};
  // Three digits are tenths of a minute, 600 to the degree: N45305 is 45 + 305 / 600, about
  // 45.508.
  const double degrees = Val(text.substr(1, degreeDigits)) + Val(minutes) / (minutes.size() == 3 ? 600 : 60);
  return text.front() == negative ? -degrees : degrees;
}

}  // namespace

std::string FormatNum(Number value, std::string_view pattern) {
  // Padding first and then keeping the last characters gives exactly the width of the pattern. A
  // number that is too long loses its front: 1234 in "000" gives "234".
  const std::string text = std::string(pattern.size(), ' ') + Format(value, pattern);
  return text.substr(text.size() - pattern.size());
}

double FeetOf(double typed) {
  constexpr double kLowestAltitude = 1000;  // ft
  // Smaller entries count as hundreds of feet: 350 gives 35000, while 1000 stays 1000.
  return typed < kLowestAltitude ? typed * 100 : typed;
}

std::string AltText(Number altitude) {
  const double shown = std::min<double>(altitude, aircraftType.MaxCrzAlt);
  if (shown == 0) return "-----";
  // Adding 45 before the cut moves the step to the next level: 34954 gives FL349 and 34955 gives
  // FL350.
  if (shown > std::abs(static_cast<double>(SetData.TransAlt))) return "FL" + NumText(std::floor((shown + 45) / 100));
  return NumText(RoundEven(shown));
}

std::string LatText(double lat) {
  return lat == kNoLatitude ? kBoxes : LatDigits(lat, screen.DegreeMark) + NorthSouth(lat);
}

std::string LonText(double lon) {
  return lon == kNoLongitude ? kBoxes : LonDigits(lon, screen.DegreeMark) + EastWest(lon);
}

std::string LatTextPlain(double lat) {
  return lat == kNoLatitude ? kBoxes : NorthSouth(lat) + LatDigits(lat, ' ');
}

std::string LonTextPlain(double lon) {
  return lon == kNoLongitude ? kBoxes : EastWest(lon) + LonDigits(lon, ' ');
}

std::string LatToStr(double lat) {
  return NorthSouth(lat) + DegreesAndMinutes(lat);
}

std::string LonToStr(double lon) {
  return EastWest(lon) + DegreesAndMinutes(lon);
}

std::string ZuluTime(double seconds) {
  // A time before midnight belongs to the previous day: -60 becomes 86340 and gives "2359.0z".
  if (seconds < 0) seconds += kSecondsPerDay;
  // Takes off up to three whole days: 90000 becomes 3600 and gives "0100.0z".
  for (int day = 0; day < 3; ++day) {
    if (seconds > kSecondsPerDay) seconds -= kSecondsPerDay;  // midnight itself stays 2400
  }
  if (seconds < 0) seconds += kSecondsPerDay;
  const double hours = std::floor(seconds / 60 / 60);
  const double minutes = seconds / 60 - 60 * hours;
  const double tenths = std::floor((minutes - std::floor(minutes)) * 10);
  return Format(hours, "00") + Format(std::floor(minutes), "00") + "." + Format(tenths, "0") + "z";
}

int32_t DateSeconds(const platform::Date& day, double secondsOfDay) {
  const std::chrono::year_month_day date{std::chrono::year(day.year), std::chrono::month(day.month),
                                         std::chrono::day(day.day)};
  const auto days = std::chrono::sys_days(date).time_since_epoch().count();
  // The days count from 1970-01-01. A sum that int32_t cannot hold becomes 0 in Whole.
  return Whole<int32_t>(static_cast<double>(days) * kSecondsPerDay + std::floor(secondsOfDay));
}

std::string CoordinateDigits(std::string_view text) {
  std::string digits = NoSpace(text);
  // NoSpace keeps the points of a text without blanks, so they are removed here: "N4530.5" gives
  // "N45305".
  std::erase(digits, '.');
  return digits;
}

std::optional<double> ParseLat(std::string_view text) {
  return ParseAngle(text, 2, 'S');
}

std::optional<double> ParseLon(std::string_view text) {
  return ParseAngle(text, 3, 'W');
}

bool IdentSet(std::string_view ident) {
  // The test for an empty text has to come first, because front() needs a character.
  return !ident.empty() && ident != "NONE" && ident != "----" && ident.front() != kBox && ident.front() != 0;
}

bool IsIlsFreq(Number freq) {
  const std::string text = NumText(freq);
  const size_t point = text.find('.');
  // Below 112 the first decimal decides, and it has to be odd: 110.35 counts, 110.2 does not. A
  // whole number has no point in its text and fails.
  return freq < 112 && point != std::string::npos && (text[point + 1] - '0') % 2 == 1;
}

std::string HoursMinutes(double seconds) {
  // The first four characters are hours and minutes, so "2359.0z" gives "2359".
  return ZuluTime(seconds).substr(0, 4);
}
