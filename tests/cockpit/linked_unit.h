// What the tests of the cockpit units need beside the rig.
#pragma once

#include <string>

#include "mcdu/labels/markup.h"
#include "mcdu/state/settings.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/process.h"
#include "tests/plan/plan_in_flight.h"

class LinkedUnit : public PlanInFlight {
 protected:
  void SetPower(bool on) {
    constexpr uint32_t kCheckWord = 0x0510;
    server->Put<uint16_t>(kCheckWord, on ? 0 : 1);
    Pass(2);
  }

  int Traced(const std::string& text) const {  // how often
    const std::string log = ReadFile(platform::ExecutableName() + ".log");
    int count = 0;
    for (size_t at = log.find(text); at != log.npos; at = log.find(text, at + 1)) ++count;
    return count;
  }

  // The code of a key on the network units, by its legend on the panel.
  static uint8_t NetworkCode(const std::string& key, char clr) {
    if (key == "INIT") return 0x83;
    if (key == "F-PLN") return 0x86;
    if (key == "DOWN") return settings.FscAddr1.empty() ? 0x8F : 0xA1;
    if (key == "CLR") return static_cast<uint8_t>(clr);
    return static_cast<uint8_t>(key.size() == 2 ? 0x90 + key[1] - '1' : key[0]);
  }

  // Every character that one of the units takes for a symbol or a command, as a file might bring it.
  static void ShowOutsideText() { Display("[cls][tit]FILE[tl1]&gr" + PlainText("^@;|[y{$") + "[tr1]&bl}y"); }

  static std::string Junk(size_t length) {  // holds no key of any unit
    std::string junk;
    for (size_t i = 0; i < length; ++i) junk += static_cast<char>(0xC0 + i * 7 % 0x40);
    return junk;
  }
};
