// VOR 1, VOR 2 and the ILS follow the flight while the pilot has tuned nothing there.
#pragma once

#include <string>
#include <vector>

// An entry of `radios` holds the ident of a station, or a frequency that has none.
bool TunedByPilot(const std::string& entry);

void TuneArrivalIls();  // NAV 1, with its course

class RadioTuning {
 public:
  void Tune();

 private:
  struct Station {
    std::string ident;
    int word;  // its frequency
  };
  // What was last written to a radio. The simulator need not take it.
  struct Attempt {
    int word = 0;
    float time = 0;  // s
  };
  static std::vector<Station> FindStations();
  static bool Due(Attempt& attempt, int word, double present);
  void TuneVor2(const Station& station);
  void TuneIls();

  float lastTuning = 0;  // s
  Attempt vor2, ils;
};
