// For the tests of the system pages: the way to them, and what they send to the simulator.
#pragma once

#include <initializer_list>
#include <string>

#include "mcdu/common/unit.h"
#include "mcdu/state/side.h"
#include "tests/rig.h"

class SystemPages : public Unit {
 protected:
  void Keys(std::initializer_list<const char*> keys) {
    for (const char* key : keys) Press(key);
  }

  // When all that is queued has arrived.
  int Word(uint32_t offset) {
    Pass(0.3);
    return server->Get<uint16_t>(offset);
  }

  // What the key writes to the offset, "value/bytes " for each write.
  std::string Sent(const std::string& key, uint32_t offset) {
    server->log.clear();
    Press(key);
    Pass(0.3);
    std::string sent;
    for (const simulator::Request& request : server->log) {
      if (!request.write || request.offset != offset) continue;
      uint32_t value = 0;
      request.bytes.copy(reinterpret_cast<char*>(&value), sizeof value);
      sent += std::to_string(value) + "/" + std::to_string(request.size) + " ";
    }
    return sent;
  }
};

class WithoutLink : public SystemPages {
  void Prepare() override { simulatorRuns = false; }
};
