// The key codes between the receive thread and the host.
#pragma once

#include <cstdint>
#include <deque>
#include <mutex>
#include <optional>
#include <string_view>

#include "platform/pipe.h"

namespace dravlink {

class KeyQueue {
 public:
  void PushKeys(std::string_view codes);  // the oldest give way beyond 1023; sets the event, also for no code at all
  int32_t Count();
  int32_t Take();  // 0: none

  bool HasEvent();
  intptr_t EventHandle();  // makes the event when there is none; -1: the system has none to give
  void Reset();            // no codes, no event

 private:
  std::mutex KeyLock;
  std::deque<uint8_t> queued;
  std::optional<platform::Event> KeyEvent;
};

}  // namespace dravlink
