// Numbers, altitudes, positions and times as the pages and the plan files show them, and positions as pilots type them.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "mcdu/common/text/numbers.h"
#include "mcdu/state/fixed_text.h"
#include "platform/clock.h"

// Format in exactly the pattern's width: blanks in front of a shorter text, a longer one loses its leading characters.
std::string FormatNum(Number value, std::string_view pattern);

double FeetOf(double typed);           // an altitude as pilots type it: a number below 1000 is a flight level
std::string AltText(Number altitude);  // "FL350" above the transition altitude, "1500" below it, "-----" for 0

// 45°30.5N and 008°45.2E, with screen.DegreeMark. Entry boxes for -99 and -999, "no position".
std::string LatText(double lat);
std::string LonText(double lon);
std::string LatTextPlain(double lat);  // N45 30.5
std::string LonTextPlain(double lon);  // E008 45.2
std::string LatToStr(double lat);      // N45* 30.50', for the simulator's flight plans
std::string LonToStr(double lon);      // E8* 45.20'

std::string ZuluTime(double seconds);                                     // time of day: 45296 is "1234.9z"
std::string HoursMinutes(double seconds);                                 // its first four digits: "1234"
int32_t DateSeconds(const platform::Date& day, double secondsOfDay = 0);  // since 1970-01-01 00:00, no time zone

// Degrees from an entry such as N45, N4530, N4530.5 or E008 45.2; nothing when the text has another shape. Only the
// letters "S" and "W" make it negative.
std::optional<double> ParseLat(std::string_view text);
std::optional<double> ParseLon(std::string_view text);
std::string CoordinateDigits(std::string_view text);  // such an entry without its blanks and points

// An ident field holds an ident: not "NONE", not "----", not entry boxes, and it has been set.
bool IdentSet(std::string_view ident);
template <size_t N>
bool IdentSet(const Text<N>& ident) {
  return IdentSet(ident.Full());
}

bool IsIlsFreq(Number freq);  // MHz; localizers have an odd tenths digit below 112
