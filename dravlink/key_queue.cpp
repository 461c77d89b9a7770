#include "dravlink/key_queue.h"

namespace dravlink {

void KeyQueue::PushKeys(std::string_view codes) {
  constexpr size_t kMostCodes = 1023;
  const std::lock_guard lock(KeyLock);
  queued.insert(queued.end(), codes.begin(), codes.end());
  while (queued.size() > kMostCodes) queued.pop_front();
  if (KeyEvent) KeyEvent->Set();
}

int32_t KeyQueue::Count() {
  const std::lock_guard lock(KeyLock);
  return static_cast<int32_t>(queued.size());
}

int32_t KeyQueue::Take() {
  const std::lock_guard lock(KeyLock);
  if (queued.empty()) return 0;
  const uint8_t code = queued.front();
  queued.pop_front();
  return code;
}

bool KeyQueue::HasEvent() {
  const std::lock_guard lock(KeyLock);
  return KeyEvent.has_value();
}

intptr_t KeyQueue::EventHandle() {
  const std::lock_guard lock(KeyLock);
  if (!KeyEvent) KeyEvent.emplace();
  const intptr_t handle = KeyEvent->Handle();
  if (handle < 0) KeyEvent.reset();
  return handle;
}

void KeyQueue::Reset() {
  const std::lock_guard lock(KeyLock);
  queued.clear();
  KeyEvent.reset();
}

}  // namespace dravlink
