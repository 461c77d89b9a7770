/*
 * Hands each key to the one receiver that was set last, if any.
 */
#include "mcdu/links/unit_key.h"

namespace {

void (*receiver)(UnitKey) = nullptr;

}  // namespace

void PressUnitKey(UnitKey key) {
  if (receiver && key.kind != UnitKey::Kind::none) receiver(key);
}

void OnUnitKey(void (*newReceiver)(UnitKey)) {
  receiver = newReceiver;
}
