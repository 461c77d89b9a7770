// INIT / REF INDEX, the messages, LATERAL OFFSET and the identification.
#include <array>
#include <utility>

#include "mcdu/common/unit.h"
#include "mcdu/flightplan/closest_airports.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/pages/builders.h"
#include "mcdu/panel/messages.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"

namespace {

// The flight rests on the database, so it goes with it. false: not in the air.
bool ChangeDatabase() {
  // Without a link to the simulator the change is allowed whatever OnGround says.
  if (!aircraft.OnGround && aircraft.LinkActive) return false;
  BackToPrimaryPlan();
  // Exchanging the two texts keeps both, so a second change brings the first database back.
  std::swap(navdata.ActiveDbText, navdata.SecondDbText);
  flight.IrsAligned = false;
  screen.MsgCheckTime = 0;
  FlushAllData(true);
  return true;
}

}  // namespace

bool IndexKeys(int key) {
  // The key is the index: place 0 belongs to no key, then come L1 to L6 and R1 to R6. The order
  // must stay in step with the keys.
  static constexpr std::array<const char*, 13> kLeadsTo{
      "", "IDENT", "POS", "PERF", "TAKEOFF", "APPR", "OFFSET", "NAVDATA", "MESSAGE", "ALTERN", "N1", "MENU", "MAINT"};
  if (!IsLineKey(key)) return false;
  if (key == R2) side.MessagePage = 1;
  // The search runs before ALTERN is shown, so the page can draw its result.
  if (key == R3) FindClosest();
  ShowPage(kLeadsTo[static_cast<size_t>(key)]);
  return true;
}

bool MessageKeys(int key) {
  if (key >= R1 && key <= R5) {
    // The queue counts from 1: R1 on page 1 is entry 1, and R3 on page 2 is kMessagesOnPage + 3.
    const int entry = (side.MessagePage - 1) * kMessagesOnPage + key - R1 + 1;
    // A key beside an empty row is ignored. The message is cleared by its number, not by its place
    // in the queue.
    if (screen.MsgQueue.Has(entry)) ClearMsg(screen.MsgQueue[entry].Number);
    ShowPage("MESSAGE");
  } else if (key == L6) {
    ShowPage("INDEX");
  }
  return true;
}

bool OffsetKeys(int key) {
  if (key == L6) ShowPage("INDEX");
  return true;
}

bool IdentKeys(int key) {
  if (key == L1 || key == L6) ShowPage("MODEL");
  // The database is changed only for L3, so only that key can return false, namely in the air.
  return key != L3 || ChangeDatabase();
}
