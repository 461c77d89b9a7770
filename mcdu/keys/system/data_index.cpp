// The DATA INDEX pages, and POSITION MONITOR, which only leads on.
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/panel/page_keys.h"

// Keys that lead nowhere return false here and in PosMonKeys, while Data2Keys and Data3Keys return
// true for every key.
bool DataKeys(int key) {
  switch (key) {
    case L1:
      ShowPage("POSMON");
      return true;
    case L4:
      ShowAfresh("IDENT");
      return true;
    case R5:
      ShowPage("PRINTF");
      return true;
    case R6:
      ShowPage("AOCF");
      return true;
  }
  return false;
}

bool Data2Keys(int key) {
  if (key == R1) ShowAfresh("NAVDATA");
  return true;
}

bool Data3Keys(int key) {
  constexpr int kShowCommands = 411;
  if (key == R5) ShowAfresh("MONITOR");
  // The display command goes out before the CMD page is shown. It carries no base for the side, so
  // both sides send the same word.
  if (key == R6) {
    WriteOffsetI(offset::kDisplayCommand, kShowCommands);
    ShowAfresh("CMD");
  }
  return true;
}

bool PosMonKeys(int key) {
  if (key != R6) return false;
  ShowPage("SELNAV");
  return true;
}
