// What the data cycle does to the windows: the page on display is built again, the screen goes dark with the unit's
// power, the FAIL lamp and the pointer follow.
#pragma once

#include <cstdint>

class Refresh {
 public:
  void Run(int32_t checkWord);  // of the simulator side; only looked at while the link is active

 private:
  void FollowPower(int32_t checkWord);
  void ShowPages();
};
