/*
 * Converts values to 16-bit words and queues them for the simulator.
 */
#include "mcdu/common/offsets.h"

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/numbers.h"

void WriteOffsetI(int32_t offset, double value) {
  int16_t word;
  if (Assign(word, value)) fsWriteI(offset, word);
}

void WritePlanCounter(double value) {
  WriteOffsetI(offset::kPlanCounter, value);
}

int FrequencyWord(double megahertz) {
  int word = 0;
  // The lowest digit comes first: 1240 yields 0, then 4, 2 and 1, giving 0x1240.
  for (int digits = Whole(megahertz * 100 - 10000), shift = 0; digits > 0; digits /= 10, shift += 4)
    word |= digits % 10 << shift;
  return word;
}
