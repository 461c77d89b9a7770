// A stand-in for the family's weather program.
#pragma once

#include <filesystem>

namespace simulator {

// When the folder holds a request "metarreq.txt", it is taken away and "metar.txt" gets a report for that station. The
// weather is made up, and always the same for one station.
void AnswerWeatherRequest(const std::filesystem::path& folder);

}  // namespace simulator
