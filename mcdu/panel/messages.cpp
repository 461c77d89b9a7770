#include "mcdu/panel/messages.h"

#include <algorithm>
#include <map>

#include "mcdu/common/side.h"
#include "mcdu/common/unit.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"
#include "platform/loop.h"

namespace {

constexpr int kNotInDataBase = 1, kRouteNotFound = 2;

std::string MessageFor(int number) {
  static const std::map<int, std::string> texts{{kNotInDataBase, "NOT IN DATA BASE"},
                                                {kRouteNotFound, "ROUTE NOT FOUND"},
                                                {3, "NO ACTIVE ROUTE"},
                                                {4, "POSITION UNCERTAINTY"},
                                                {5, "USING RESERVE FUEL"},
                                                {6, "UNABLE CRZ ALT"},
                                                {7, "WPT ABOVE CRZ ALT"},
                                                {8, "CHECK TRIM"},
                                                {9, "RESET MCP ALT"},
                                                {10, "DRAG REQUIRED"},
                                                {16, "ROUTE DISCONTINUITY"},
                                                {22, "NETWORK ERROR"}};
  const auto text = texts.find(number);
  return text == texts.end() ? "NO MESSAGE DEFINED" : text->second;
}

void TakeOutOfScratchpad(const std::string& message) {
  if (side.ScratchText.find(message) != std::string::npos) side.ScratchText.clear();
}

void RefreshMessagePage() {
  if (side.CurrentPage == "MESSAGE") ShowPage("MESSAGE");
}

}  // namespace

void AddMsg(int number, int clearable) {
  if (number == kNotInDataBase) side.ScratchText.clear();  // it answers the entry that stands there
  if (!side.ScratchText.empty()) return;                   // whoever watches a condition posts it again
  if (number != kNotInDataBase && !panel.MsgList.insert(static_cast<int16_t>(number)).second) return;

  const std::string text = MessageFor(number);
  // The first two answer an entry of the pilot and are written even when messages are kept out of the scratchpad.
  const bool answer = number == kNotInDataBase || number == kRouteNotFound;
  if (number > 0 && (answer || !lifecycle.NoMessages)) {
    side.ScratchText = "*" + text + "*";
    panel.MsgShown = true;
    platform::RunPending();
  }
  if (number != 0) {
    panel.MsgQueue.Add({static_cast<int16_t>(number), text, clearable != 0 && number != kNotInDataBase});
  }
  RefreshMessagePage();
}

void ClearMsg(int number) {
  for (MsgRec& message : panel.MsgQueue) {
    if (message.Number != number) continue;
    message.Clearable = false;
    TakeOutOfScratchpad(message.Text);
  }
  RefreshMessagePage();
}

void RemoveMsg(int number) {
  if (!panel.MsgList.contains(static_cast<int16_t>(number))) return;
  bool found = false;
  for (MsgRec& message : panel.MsgQueue) {
    if (message.Number != number) continue;
    message.Number = 0;  // the MESSAGE page drops it when it is built next
    TakeOutOfScratchpad(message.Text);
    found = true;
  }
  if (std::ranges::none_of(panel.MsgQueue, [](const MsgRec& message) { return message.Number > 0; }))
    panel.MsgQueue.Clear();
  panel.MsgList.erase(static_cast<int16_t>(number));
  if (found) RefreshMessagePage();
}
