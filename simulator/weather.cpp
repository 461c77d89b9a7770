/*
 * Answers a request file with a made-up METAR. AnswerWeatherRequest looks once and returns at once
 * when there is no request, so it has to be called again and again; Report derives the weather
 * from the letters of the station and takes only day and time from the clock.
 */
#include "simulator/weather.h"

#include <cstdio>
#include <fstream>
#include <string>

#include "platform/clock.h"

namespace simulator {
namespace {

std::string Report(const std::string& station) {
  unsigned seed = 0;
  // Unsigned, so that a long name wraps around in a defined way.
  for (const char letter : station) seed = seed * 31 + static_cast<unsigned char>(letter);
  const unsigned temperature = 8 + seed % 17;
  const int minutes = static_cast<int>(platform::SecondsOfDay()) / 60;
  char text[120];
  // The temperature is at least 8 and the dew point 1 to 7 degrees lower, so it is at least 1 and
  // needs no sign. The wind direction is in tens, 01 to 36, with a 0 printed behind it.
  std::snprintf(text, sizeof text,
                "METAR %.4s %02d%02d%02dZ %02u0%02uKT 9999 FEW%03u %02u/%02u Q%04u NOSIG=", station.c_str(),
                platform::Today().day, minutes / 60, minutes % 60, 1 + seed % 36, 3 + seed % 13, 20 + seed % 29,
                temperature, temperature - 1 - seed % 7, 1003 + seed % 23);
  return text;
}

}  // namespace

void AnswerWeatherRequest(const std::filesystem::path& folder) {
  const std::filesystem::path request = folder / "metarreq.txt", draft = folder / "metar.new";
  std::string station;
  if (!(std::ifstream(request) >> station)) return;
  std::error_code ignored;  // the pilot asks again
  // Taken away before the report is written, so that a request made in the meantime is not deleted
  // unanswered.
  std::filesystem::remove(request, ignored);
  // In one step, since the unit may be reading.
  if (std::ofstream(draft) << Report(station) << std::flush)
    std::filesystem::rename(draft, folder / "metar.txt", ignored);
}

}  // namespace simulator
