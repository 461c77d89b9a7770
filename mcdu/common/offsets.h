// Writes into the simulator's offsets. They go out with the next exchange; fsRequest (cdu_link.h) makes one at once.
#pragma once

#include <cstdint>

void WriteOffsetI(int32_t offset,
                  double value);      // 16 bits, halves to the even number; one that does not fit is dropped
void WritePlanCounter(double value);  // tells the display programs that the plan files have changed

// The word for a VHF frequency in MHz: the digits behind its leading 1, as hexadecimal ones. 112.40 is 0x1240.
int FrequencyWord(double megahertz);
