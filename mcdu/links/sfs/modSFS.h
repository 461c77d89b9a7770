// The driver of the hardware display unit behind libdravlink.so. Without the library or the unit's server every call
// passes without effect. What is sent is traced to "sfs.txt".
#pragma once

void SfsInit();  // blocks for up to 0.5 s
void SfsKeys();  // presses the keys that wait, the oldest first; events may run meanwhile
void SfsClose();

void SfsScreen();  // sends lines 1 to 13 of the screen model, between a clear and a sync
