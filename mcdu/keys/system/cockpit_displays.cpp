// Remote control of the cockpit's displays. The keys write command words, which the family's display programs read.
#include <array>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/pages/state.h"

namespace {

using Codes = std::array<int, 13>;  // by key; 0: it sends nothing

// The key is the index, so the check for a line key keeps the access inside the 13 places. Shorter
// lists in the calls leave the remaining keys at 0.
int CodeOf(int key, const Codes& codes) {
  return IsLineKey(key) ? codes[static_cast<size_t>(key)] : 0;
}

// The base tells the two sides apart: with a base of 100, code 5 goes out as 105.
void QueueEfisCommand(int code) {
  WriteOffsetI(offset::kDisplayCommand, pages.EfisCommandBase + code);
}

// L6 leaves the page, the other keys send their codes.
bool CommandEfis(int key, const Codes& codes, const char* back) {
  // L6 is dealt with before the lookup, so its place in the tables stays 0.
  if (key == L6) {
    ShowPage(back);
    return true;
  }
  const int code = CodeOf(key, codes);
  // Nothing is written for a key without a code, and false tells the caller that the key did
  // nothing.
  if (code == 0) return false;
  QueueEfisCommand(code);
  fsRequest();
  return true;
}

}  // namespace

bool EfisKeys(int key) {
  static constexpr std::array kLeadsTo{"ND", "TCAS", "WXR", "TERRAIN"};
  constexpr int kDataOverview = 60;
  if (key >= L2 && key <= L5) {
    // L2 is the first key with a page, hence the shift: L4 gives place 2, WXR.
    ShowPage(kLeadsTo[static_cast<size_t>(key - L2)]);
    return true;
  }
  if (key == R5) {
    QueueEfisCommand(kDataOverview);
    return true;
  }
  return CommandEfis(key, {0, 0, 0, 0, 0, 0, 0, 10, 11, 12, 13}, "MENU");
}

bool NdKeys(int key) {
  return CommandEfis(key, {0, 5, 3, 2, 1, 4, 0, 48, 49}, "MENU");
}

bool WeatherRadarKeys(int key) {
  return CommandEfis(key, {0, 70, 71}, "EFISL");
}

bool TerrainKeys(int key) {
  // The zeros at places 6 and 8 belong to L6, which leaves the page, and R2, which sends nothing.
  return CommandEfis(key, {0, 80, 81, 83, 84, 85, 0, 86, 0, 95, 96}, "EFISL");
}

bool TcasKeys(int key) {
  constexpr int kModes = 650, kRanges = 640, kFilters = 610;  // the words, plus the number of the choice
  // Keeps the choice for the page and sends it at once: L2 stores mode 2 and writes 652. The base
  // for the side is not added here.
  const auto choose = [](int16_t& choice, int number, int words) {
    choice = static_cast<int16_t>(number);
    WriteOffsetI(offset::kDisplayCommand, words + number);
  };
  if (key >= L1 && key <= L5) choose(pages.TcasMode, key, kModes);
  if (key >= R1 && key <= R4) choose(pages.TcasRange, LineOf(key), kRanges);
  // Steps through 1 to 4 and round again: 2 gives 3, and 4 gives 4 % 4 + 1 = 1.
  if (key == R5) choose(pages.TcasFilter, pages.TcasFilter % 4 + 1, kFilters);
  ShowPage("TCAS");
  return true;
}

bool PfdKeys(int) {
  return false;
}

bool EicasKeys(int key) {
  if (key == L6) ShowPage("MENU");
  // L6 has no bit in this table, so leaving the page writes nothing to the simulator.
  if (const int bit = CodeOf(key, {0, 4, 8, 0, 1, 2}); bit != 0) {
    WriteOffsetI(offset::kEicasControl, bit);
    fsRequest();
  }
  return true;
}
