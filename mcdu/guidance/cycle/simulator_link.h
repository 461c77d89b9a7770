// The link to the simulator. Each exchange brings everything that the program knows of the aircraft.
#pragma once

#include <cstdint>
#include <optional>

// What other programs leave for this one.
struct SimulatorWords {
  int command = 0;               // 0x5552
  int key = 0;                   // 0x04FE
  int32_t check = 0;             // 0x0510
  bool familyAutopilot = false;  // 0x0500: the family's autopilot flies
};

class SimulatorLink {
 public:
  // Reads the aircraft into guidance; aircraft.LinkActive tells whether it is there. Without it the values stay, and
  // the link is opened anew every two seconds.
  void Exchange();

  SimulatorWords words;

 private:
  void Poll();
  void TraceChange();
  void Reopen();
  void ReadAircraft();
  void ReadEngines();
  void ReadRadios();
  void ReadPanel();
  void ReadFamilyWords();

  float lastOpening = 0;       // s
  bool exchanged = false;      // start-up may have found the link active before the first exchange
  std::optional<bool> traced;  // whether the trace says that there is a simulator
};

void PollAircraft();  // one poll: position and speeds, and with them whether the link is active
