// The cockpit units that show the screen model.
#pragma once

// Sends each what is new to it. The last step of ShowScreen; it may show a page, and so lead back there.
void ShowOnUnits();
