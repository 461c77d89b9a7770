// Writes into the simulator's offsets. They go out with the next exchange; fsRequest (cdu_link.h) makes one at once.
#pragma once

#include <cstdint>

void WriteOffsetI(int32_t offset,
                  double value);      // 16 bits, halves to the even number; one that does not fit is dropped
void WritePlanCounter(double value);  // tells the display programs that the plan files have changed
