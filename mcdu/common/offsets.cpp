#include "mcdu/common/offsets.h"

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/numbers.h"

void WriteOffsetI(int32_t offset, double value) {
  int16_t word;
  if (Assign(word, value)) fsWriteI(offset, word);
}

void WritePlanCounter(double value) {
  constexpr int32_t planCounterOffset = 0x0514;
  WriteOffsetI(planCounterOffset, value);
}
