// The aircraft's radios: each receiver gives the ident of the station that it is tuned to.
#pragma once

#include <string>
#include <vector>

#include "simulator/offset_server.h"

namespace simulator {

struct Station {
  std::string ident;
  double frequency;            // MHz, for an NDB kHz
  double latitude, longitude;  // degrees
};

void SwitchRadiosOn(OffsetServer& offsets);  // the frequencies and the transponder code at the start

// Writes the idents of NAV 1, NAV 2 and the ADF: the nearest station on the frequency within 200 NM, or none.
void Receive(OffsetServer& offsets, const std::vector<Station>& stations, double latitude, double longitude);

}  // namespace simulator
