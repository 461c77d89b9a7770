/*
 * Checks that the decoders follow the configured keyboard, with one table of settings, decoder,
 * code and expected key.
 */
#include "mcdu/links/network_keys.h"

#include <gmock/gmock.h>

#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"

namespace {

TEST(NetworkKeys, SomeFollowTheKeyboardThatIsConfigured) {
  enum Keyboard { usual, thales, inverted, fscUnitOne };
  struct Case {
    Keyboard keyboard;
    UnitKey (*decode)(int);
    int code;
    UnitKey key;
  };
  // Code 0x8F shows the difference between the decoders: with FscAddr1 set it is down for EhidKey
  // and up for FscKey. With the Thales keys 0x8D loses its meaning. 0x85 lies in a gap between the
  // page keys, and 0x9C is the first code after the line keys.
  for (const Case& test : std::initializer_list<Case>{{usual, EhidKey, 0x8F, UnitKey::down},
                                                      {thales, EhidKey, 0x8F, UnitKey::up},
                                                      {fscUnitOne, EhidKey, 0x8F, UnitKey::down},
                                                      {usual, EhidKey, 0xA0, {}},
                                                      {thales, EhidKey, 0x8D, {}},
                                                      {usual, EhidKey, '+', UnitKey::Scratchpad(kKeyPlus)},
                                                      {inverted, EhidKey, '+', UnitKey::Scratchpad(kKeySlash)},
                                                      {inverted, EhidKey, '/', UnitKey::Scratchpad(kKeyMinus)},
                                                      {usual, FscKey, 0x8F, UnitKey::down},
                                                      {thales, FscKey, 0x8F, UnitKey::up},
                                                      {fscUnitOne, FscKey, 0x8F, UnitKey::up},
                                                      {usual, FscKey, 0x85, {}},
                                                      {usual, FscKey, 0x9C, {}}}) {
    // The settings are global, so they are cleared before each case; otherwise one keyboard would
    // carry over into the next.
    settings = {};
    settings.ThalesKeyboardOn = test.keyboard == thales;
    settings.ThalesInvert = test.keyboard == inverted;
    if (test.keyboard == fscUnitOne) settings.FscAddr1 = "127.0.0.1";
    EXPECT_EQ(test.decode(test.code), test.key) << test.keyboard << " " << test.code;
  }
  // Leaves the defaults behind for tests that run later in the same process.
  settings = {};
}

}  // namespace
