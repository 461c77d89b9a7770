// The unit's lamps; ShowLamp and ShowRunTime of common/unit.h switch them. The panel window shows them, and they keep
// their state whether or not there is one.
#pragma once

#include <functional>
#include <string>

#include "mcdu/common/unit.h"

bool LampLit(Lamp lamp);
std::string RunTimeText();                      // what ShowRunTime was given last; "" at first
void OnLampChange(std::function<void()> show);  // the window that shows them; empty: none
