// The size of the main window and what stands around it.
#pragma once

#include "platform/window.h"

void SetUsualSize(platform::Window& window);  // one layout, whatever changes
