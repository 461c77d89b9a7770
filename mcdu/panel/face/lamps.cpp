/*
 * Keeps the lamps' states and the run time independently of any window, and calls the one
 * registered view after a change so that it reads them again.
 */
#include "mcdu/panel/face/lamps.h"

#include <set>
#include <utility>

namespace {

std::set<Lamp> lit;
std::string runTime;
std::function<void()> view;

}  // namespace

void ShowLamp(Lamp lamp, bool on) {
  if (LampLit(lamp) == on) return;
  if (on) {
    lit.insert(lamp);
  } else {
    lit.erase(lamp);
  }
  if (view) view();
}

bool LampLit(Lamp lamp) {
  return lit.contains(lamp);
}

void ShowRunTime(const std::string& seconds) {
  runTime = seconds;
  if (view) view();
}

std::string RunTimeText() {
  return runTime;
}

void OnLampChange(std::function<void()> show) {
  view = std::move(show);
}
