/*
 * Turns the words of the command line into Options. ReadOptions first splits off the companion
 * program at "--", then takes the rest in pairs of name and value and hands each pair to
 * ReadOption, which stores the value and tells whether it is acceptable. ReadNumbers does the
 * parsing for nearly all numeric values. Values are often stored before they are checked, so after
 * a false the options may be partly filled and must not be used.
 */
#include "simulator/options.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <initializer_list>

namespace simulator {

const char* const kUsage =
    "simulator [options] [-- PROGRAM]\n"
    "  --position LAT,LON        start position, degrees (50,8)\n"
    "  --heading DEGREES         true (90)\n"
    "  --elevation FEET          of the ground (0)\n"
    "  --airport LAT,LON,FEET    may be repeated; the nearest one then gives the height of the ground\n"
    "  --station IDENT,FREQ,LAT,LON\n"
    "                            may be repeated; a VOR or ILS in MHz, an NDB in kHz, for the radios\n"
    "  --variation DEGREES       east positive, everywhere (that of each place)\n"
    "  --wind DIRECTION/SPEED    degrees true and knots; a quarter of it blows at the ground (0/0)\n"
    "  --air DEGREES             warmer than the standard atmosphere, negative for colder (0)\n"
    "  --autopilot family|own    who flies: the family's command words or the simulator's autopilot (family)\n"
    "  --clock HOURS,MINUTES     time of day (12,0)\n"
    "  --speed-up FACTOR         simulated seconds in one second, up to 32 (1)\n"
    "  --folder PATH             the simulator's folder as its computer names it: C:\\SIM\\\n"
    "  --weather FOLDER          answers \"metarreq.txt\" there with a made-up report in \"metar.txt\"\n"
    "  --log PORT                lists every request at this port of this computer\n"
    "  --window NUMBER           an X11 window that is reported as the simulator's own, decimal (none)\n"
    "  --answer 1|2|none         1 done, 2 failed, or no answer at all (1)\n"
    "  -- PROGRAM                is started too, and the simulator ends with it\n";

namespace {

// Numbers with commas or slashes between them; all of them must be there.
bool ReadNumbers(const std::string& text, std::initializer_list<double*> numbers, char between = ',') {
  const char* next = text.data();
  const char* const end = next + text.size();
  for (double* number : numbers) {
    // A separator is due before every number but the first. For "50" with two numbers wanted, the
    // text has ended here, and for "50 8" the blank is not the comma.
    if (number != *numbers.begin() && (next == end || *next++ != between)) return false;
    // Takes no leading blank or plus sign, whatever the locale, and stops at the first character
    // that does not fit.
    const auto [after, error] = std::from_chars(next, end, *number);
    if (error != std::errc()) return false;
    next = after;
  }
  // Anything left over refuses the value, such as the last comma of "50,8,".
  return next == end;
}

bool ReadOption(const std::string& name, const std::string& value, Options& options) {
  Start& start = options.start;
  if (name == "--position") return ReadNumbers(value, {&start.latitude, &start.longitude});
  if (name == "--heading") return ReadNumbers(value, {&start.heading});
  if (name == "--elevation") return ReadNumbers(value, {&start.elevation});
  if (name == "--variation") {
    // Drops the function that gives the variation of each place, so that the fixed number can hold
    // everywhere.
    start.variationAt = nullptr;
    return ReadNumbers(value, {&start.variation});
  }
  if (name == "--wind") {
    Wind& wind = start.wind;
    // The slash must stand between the two, so "270,60" is refused. The range checks are reached
    // only when both numbers were read.
    return ReadNumbers(value, {&wind.direction, &wind.speed}, '/') && wind.direction >= 0 && wind.direction <= 360 &&
           wind.speed >= 0 && wind.speed <= 250;
  }
  if (name == "--air") return ReadNumbers(value, {&start.air}) && std::abs(start.air) <= 50;
  // 0 is refused, since time would stand still; 32 itself is allowed.
  if (name == "--speed-up") return ReadNumbers(value, {&start.rate}) && start.rate > 0 && start.rate <= 32;
  if (name == "--airport") {
    // Each use of the option adds an airport. It is added before its numbers are read, and if they
    // are wrong the whole command line is refused anyway.
    Airport& airport = start.airports.emplace_back();
    return ReadNumbers(value, {&airport.latitude, &airport.longitude, &airport.elevation});
  }
  if (name == "--station") {
    Station& station = start.stations.emplace_back();
    // The ident is text, so only what follows the first comma goes to ReadNumbers.
    const size_t comma = value.find(',');
    station.ident = value.substr(0, comma);
    // The comma is tested first: without one, comma + 1 would wrap to 0 and the ident itself would
    // be read as numbers.
    return comma != std::string::npos && !station.ident.empty() &&
           ReadNumbers(value.substr(comma + 1), {&station.frequency, &station.latitude, &station.longitude});
  }
  if (name == "--folder") {
    constexpr size_t kLongest = 207;  // and code 0
    start.folder = value;
    return value.size() <= kLongest;
  }
  if (name == "--weather") {
    options.weatherFolder = value;
    return !value.empty();
  }
  if (name == "--autopilot") {
    start.familyAutopilot = value == "family";
    return value == "family" || value == "own";
  }
  if (name == "--clock") {
    double hours = 0, minutes = 0;
    const bool read = ReadNumbers(value, {&hours, &minutes});
    // Seconds since midnight: "7,30" gives 7 * 3600 + 30 * 60 = 27000, and "24,0" wraps to 0. If
    // the reading fails, the numbers that were not reached are still 0.
    start.clock = static_cast<int>(hours * 3600 + minutes * 60) % 86'400;
    return read && hours >= 0 && minutes >= 0;
  }
  if (name == "--log") {
    double port = 0;
    const bool read = ReadNumbers(value, {&port});
    options.logPort = static_cast<int>(port);
    return read && port >= 1 && port <= 65535;
  }
  if (name == "--window") {
    // Read straight into the unsigned 32-bit number, so a minus sign or a number that is too large
    // is an error.
    const auto [after, error] = std::from_chars(value.data(), value.data() + value.size(), options.window);
    return error == std::errc() && after == value.data() + value.size();
  }
  if (name == "--answer") {
    using Mode = OffsetServer::Mode;
    // Any other word also ends up as succeeds here, but the next line refuses it.
    options.mode = value == "2" ? Mode::fails : value == "none" ? Mode::silent : Mode::succeeds;
    return value == "1" || value == "2" || value == "none";
  }
  return false;
}

}  // namespace

// The names and values must come in pairs; when an option is repeated, the last value counts,
// except for airports and stations, which add up.
bool ReadOptions(const std::vector<std::string>& words, Options& options) {
  // Only the first "--" divides the words. A later one belongs to the program and is passed on to
  // it.
  const auto end = std::find(words.begin(), words.end(), "--");
  if (end != words.end()) options.program.assign(end + 1, words.end());
  for (auto word = words.begin(); word != end; word += 2) {
    // Counted up to the "--", so in "--heading -- ./mcdu.exe" the heading has no value and the
    // "--" is not taken for one. It also keeps the step of 2 from passing the end.
    const bool valued = end - word > 1;
    if (valued && ReadOption(word[0], word[1], options)) continue;
    options.notUnderstood = valued ? word[0] + " " + word[1] : word[0];
    return false;
  }
  return true;
}

}  // namespace simulator
