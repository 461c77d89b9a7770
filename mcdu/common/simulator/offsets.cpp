/*
 * Converts numbers to the words that offsets hold and queues 16-bit writes; FrequencyWord takes
 * its digits from ToBcd.
 */
#include "mcdu/common/simulator/offsets.h"

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/text/numbers.h"

void WriteOffsetI(int32_t offset, double value) {
  int16_t word;
  if (Assign(word, value)) fsWriteI(offset, word);
}

void WritePlanCounter(double value) {
  WriteOffsetI(offset::kPlanCounter, value);
}

int ToBcd(int number) {
  int word = 0;
  // A number of 0 or below skips the loop and gives 0.
  for (int shift = 0; number > 0; number /= 10, shift += 4) word |= number % 10 << shift;
  return word;
}

int FromBcd(int word) {
  // 0x345 builds up from the top digit: 3, then 3 * 10 + 4 = 34, then 34 * 10 + 5 = 345.
  return word <= 0 ? 0 : FromBcd(word >> 4) * 10 + (word & 0xF);
}

int FrequencyWord(double megahertz) {
  return ToBcd(Whole(megahertz * 100 - 10000));
}
