/*
 * Keeps the numbered messages of the unit from their posting to their removal. AddMsg notes the
 * number in panel.MsgList, writes the text between asterisks into the scratchpad and adds it to
 * screen.MsgQueue, which the MESSAGE page lists. ClearMsg takes the text out of the scratchpad but
 * leaves the number noted, so posting it again does nothing until RemoveMsg has dropped it.
 */
#include "mcdu/panel/messages.h"

#include <algorithm>
#include <map>

#include "mcdu/common/messages.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"

namespace {

std::string MessageFor(int number) {
  static const std::map<int, std::string> kTexts{{msg::kNotInDataBase, "NOT IN DATA BASE"},
                                                 {msg::kRouteNotFound, "ROUTE NOT FOUND"},
                                                 {msg::kNoActiveRoute, "NO ACTIVE ROUTE"},
                                                 {msg::kPositionUncertainty, "POSITION UNCERTAINTY"},
                                                 {msg::kUsingReserveFuel, "USING RESERVE FUEL"},
                                                 {msg::kUnableCruiseAlt, "UNABLE CRZ ALT"},
                                                 {msg::kWaypointAboveCruise, "WPT ABOVE CRZ ALT"},
                                                 {msg::kCheckTrim, "CHECK TRIM"},
                                                 {msg::kDragRequired, "DRAG REQUIRED"},
                                                 {msg::kNetworkError, "NETWORK ERROR"}};
  const auto text = kTexts.find(number);
  return text == kTexts.end() ? "NO MESSAGE DEFINED" : text->second;
}

// Looks for the text as a part, since AddMsg has put asterisks around it, and empties the
// scratchpad of either side that shows it.
void TakeOutOfScratchpad(const std::string& message) {
  for (std::string* text : {&side.ScratchText, &otherSide.ScratchText})
    if (text->find(message) != std::string::npos) text->clear();
}

void RefreshMessagePage() {
  if (side.CurrentPage == "MESSAGE") ShowPage("MESSAGE");
}

}  // namespace

void AddMsg(int number, int clearable) {
  if (number == msg::kNotInDataBase) side.ScratchText.clear();  // it answers the entry that stands there
  // Comes before the insertion below: a number turned away because of "DK" in the scratchpad must
  // not count as posted, or its next posting would be lost.
  if (!side.ScratchText.empty()) return;                        // whoever watches a condition posts it again
  // insert reports false for a number already noted. NOT IN DATA BASE is left out of the set, so
  // each wrong entry is answered anew.
  if (number != msg::kNotInDataBase && !panel.MsgList.insert(static_cast<int16_t>(number)).second) return;

  const std::string text = MessageFor(number);
  // The first two answer an entry of the pilot and are written even when messages are kept out of the scratchpad.
  const bool answer = number == msg::kNotInDataBase || number == msg::kRouteNotFound;
  if (number > 0 && (answer || !settings.NoMessages)) {
    const std::string shown = "*" + text + "*";
    answer ? Refuse(shown) : void(side.ScratchText = shown);
  }
  // Negative numbers are queued without showing in the scratchpad; 0 is not queued, as it marks a
  // removed entry.
  if (number != 0) {
    screen.MsgQueue.Add({static_cast<int16_t>(number), text, clearable != 0 && number != msg::kNotInDataBase});
  }
  RefreshMessagePage();
}

void ClearMsg(int number) {
  for (MsgRec& message : screen.MsgQueue) {
    if (message.Number != number) continue;
    message.Clearable = false;
    TakeOutOfScratchpad(message.Text);
  }
  RefreshMessagePage();
}

void RemoveMsg(int number) {
  if (!panel.MsgList.contains(static_cast<int16_t>(number))) return;
  bool found = false;
  for (MsgRec& message : screen.MsgQueue) {
    if (message.Number != number) continue;
    message.Number = 0;  // the MESSAGE page drops it when it is built next
    TakeOutOfScratchpad(message.Text);
    found = true;
  }
  // Entries already zeroed, or with negative numbers, do not keep the queue alive.
  if (std::ranges::none_of(screen.MsgQueue, [](const MsgRec& message) { return message.Number > 0; }))
    screen.MsgQueue.Clear();
  panel.MsgList.erase(static_cast<int16_t>(number));
  if (found) RefreshMessagePage();
}
