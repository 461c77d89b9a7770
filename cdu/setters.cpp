// Setters. Staged ones leave a value for the next fsReadData, which sends the last one left; the others queue their
// write at once, and the next exchange of any kind carries it.
#include "cdu/cache.h"
#include "cdu/export.h"

namespace cdu {
namespace {

// Fills the block exactly: 8 bytes of the double as it is, then eight 16-bit words. A ninth word
// would run past the 24 bytes.
void PutPanelBlock(At<24> block, const double* first, std::initializer_list<double> words) {
  std::memcpy(block.Bytes(), first, sizeof *first);
  char* next = block.Bytes() + sizeof *first;
  for (const double word : words) {
    const uint16_t whole = Whole16(word);
    std::memcpy(next, &whole, sizeof whole);
    next += sizeof whole;
  }
}

}  // namespace

// Staged

EXPORT setAPHdg(const double* heading) {
  // The pattern of the staged setters: put the value into the image of the row that writes, then
  // ask for that group. Sent names this image; 0x07CC also lies in the block read from 0x07BC,
  // which is a different image.
  if (!state.SimConnected) return kNotConnected;
  // A full circle is 65536, so 90 becomes about 16380; fsAutoPilotRead converts back with 360.088.
  Put({0x07CC, Sent(0x07CC)}, Whole32(*heading * 0.0027770988334625494 * 65536));  // 1 / 360.088
  Ask(Sent(0x07CC));
  return kDone;
}

EXPORT setAPAlt(const int32_t* altitude) {
  if (!state.SimConnected) return kNotConnected;
  // Both values belong to the row known by 0x07D8, so one Ask sends them together, the 0 first.
  // For 10,000 feet the second is about 3048.005 * 65536 = 199,754,087.
  Put<uint32_t>({0x07D8, Sent(0x07D8)}, 0);
  Put({0x07D4, Sent(0x07D8)}, Whole32(*altitude * 0.30480054766562403 * 65536));  // 1 / 3.280834
  Ask(Sent(0x07D8));
  return kDoneUnconfirmed;
}

EXPORT setAPVS(const uint16_t* vertSpeed) {
  if (!state.SimConnected) return kNotConnected;
  Put<uint32_t>({0x07EC, Sent(0x07EC)}, 1);
  // A descent comes as its 16-bit pattern, 65036 for -500, and is passed on unchanged.
  Put({0x07F2, Sent(0x07EC)}, *vertSpeed);
  Ask(Sent(0x07EC));
  return kDone;
}

EXPORT setAPIAS(const double* speed) {
  if (!state.SimConnected) return kNotConnected;
  // Stored 32 bits wide, to fill the 4 bytes that the row sends.
  Put({0x07E2, Sent(0x07E2)}, Whole32(*speed));
  Ask(Sent(0x07E2));
  return kDoneUnconfirmed;
}

EXPORT setAPMach(const double* mach) {
  if (!state.SimConnected) return kNotConnected;
  // Mach 0.78 becomes 51117.
  Put({0x07E8, Sent(0x07E8)}, Whole32(*mach * 65535));
  Ask(Sent(0x07E8));
  return kDoneUnconfirmed;
}

EXPORT setAPFlags(const uint8_t* flags) {
  if (!state.SimConnected) return kNotConnected;
  // The row writes a single byte, although polls read two at this offset.
  Put({0x310A, Sent(0x310A)}, *flags);
  Ask(Sent(0x310A));
  return kDone;
}

EXPORT myAPHdgControls(const double* a1, const double* a2, const double* a3, const double* a4, const double* a5,
                       const double* a6, const double* a7, const double* a8, const double* a9, const double* a10) {
  if (!state.SimConnected) return kNotConnected;
  // Factor 256 puts a value into the high byte: a2 = 5 and a3 = 2 share the first word as 517. The
  // order is part of the layout: a8 goes to 0x0728, ahead of a7 at 0x072A.
  PutPanelBlock({0x0718, Sent(0x0718)}, a1,
                {*a3 * 256 + *a2, *a4 * 256, *a5 * 256, *a6 * 256, *a8 * 256, *a7 * 256, *a9, *a10});
  Ask(Sent(0x0718));
  return kDone;
}

EXPORT myAPAltControls(const double* a1, const double* a2, const double* a3, const double* a4, const double* a5,
                       const double* a6, const double* a7, const double* a8, const double* a9, const double* a10) {
  if (!state.SimConnected) return kNotConnected;
  // Same layout as the heading block, which begins at 0x0718, right where these 24 bytes end.
  PutPanelBlock({0x0700, Sent(0x0700)}, a1,
                {*a3 * 256 + *a2, *a4 * 256, *a5 * 256, *a6 * 256, *a8 * 256, *a7 * 256, *a9, *a10});
  Ask(Sent(0x0700));
  return kDone;
}

EXPORT fsAPModesSet(const double* word0500, const double* word0502, const double* word0504) {
  if (!state.SimConnected) return kNotConnected;
  Put({0x0500, Sent(0x0500)}, Whole16(*word0500));
  Put({0x0502, Sent(0x0500)}, Whole16(*word0502));
  Put({0x0504, Sent(0x0500)}, Whole16(*word0504));
  Ask(Sent(0x0500));
  return kDone;
}

// Also without a link: the limits go out with the first poll that succeeds.
EXPORT fsN1LimitsSet(const uint16_t* word04EC, const uint16_t* word04EE) {
  Put({0x04EC, Sent(0x04EC)}, *word04EC);
  Put({0x04EE, Sent(0x04EC)}, *word04EE);
  Ask(Sent(0x04EC));
  return kDone;
}

// Returns the word for the levers, 16383 for 100 percent.
EXPORT fsThrottleSet(const double* percent) {
  if (!state.SimConnected) return kNotConnected;
  const uint16_t lever = Whole16(*percent * 163.83F);
  // The four offsets are blocks of one row, known by its first, 0x0A54. Each Put has to name that
  // group, not its own offset, and a single Ask then sends all four.
  Put({0x0A54, Sent(0x0A54)}, lever);
  Put({0x09BC, Sent(0x0A54)}, lever);
  Put({0x0924, Sent(0x0A54)}, lever);
  Put({0x088C, Sent(0x0A54)}, lever);
  Ask(Sent(0x0A54));
  return lever;
}

EXPORT setAileAxis(const uint16_t* word0BB6, const uint16_t* word0BBA) {
  if (!state.SimConnected) return kNotConnected;
  Put({0x0BB6, Sent(0x0BB6)}, *word0BB6);
  Put({0x0BBA, Sent(0x0BB6)}, *word0BBA);
  Ask(Sent(0x0BB6));
  return kDone;
}

EXPORT setElevAxis(const uint16_t* word0BC0, const uint16_t* word0BB2) {
  if (!state.SimConnected) return kNotConnected;
  Put({0x0BC0, Sent(0x0BC0)}, *word0BC0);
  // This image of 0x0BB2 belongs to the 0x0BC0 row and is separate from the one setElevAxisEx
  // fills. If both setters run before a poll, both writes go out, and the one from setElevAxisEx
  // comes later in the chain and stays.
  Put({0x0BB2, Sent(0x0BC0)}, *word0BB2);
  Ask(Sent(0x0BC0));
  return kDone;
}

EXPORT setElevAxisEx(const uint16_t* word0BB2, const void* /*unused*/) {
  if (!state.SimConnected) return kNotConnected;
  Put({0x0BB2, Sent(0x0BB2)}, *word0BB2);
  Ask(Sent(0x0BB2));
  return kDone;
}

// Queued at once

EXPORT fsModesSet(const double* word0506, const double* word0508, const double* word050A) {
  if (!state.SimConnected) return kNotConnected;
  WriteAt(0x0506, Whole16(*word0506));
  WriteAt(0x0508, Whole16(*word0508));
  WriteAt(0x050A, Whole16(*word050A));
  return kDone;
}

EXPORT setNDCaptain(const double* value) {
  if (!state.SimConnected) return kNotConnected;
  // One byte only: a wider write would also change 0x051F, which setNDCopilot sets.
  WriteAt(0x051E, Whole8(*value));
  return kDone;
}

EXPORT setNDCopilot(const double* value) {
  if (!state.SimConnected) return kNotConnected;
  WriteAt(0x051F, Whole8(*value));
  return kDone;
}

EXPORT setAPHdgHold(const double* on) {
  if (!state.SimConnected) return kNotConnected;
  WriteAt(0x07C8, Whole32(*on));
  return kDone;
}

EXPORT setAPMaster(const double* on) {
  // Callers get the same result with or without a link, so it cannot tell them whether anything
  // was queued.
  if (state.SimConnected) WriteAt(0x07BC, Whole32(*on));
  return kDoneUnconfirmed;
}

EXPORT setAPAltHold(const double* on) {
  if (!state.SimConnected) return kNotConnected;
  // Clears 0x07D8 ahead of the switch itself, as setAPAlt does ahead of its altitude.
  WriteAt<uint32_t>(0x07D8, 0);
  WriteAt(0x07D0, Whole32(*on));
  return kDoneUnconfirmed;
}

// The autothrottle's switches lie elsewhere in simulators of kind 1.

EXPORT setAPAT(const double* on) {
  if (!state.SimConnected) return kNotConnected;
  // Any kind other than 1, 0 included, takes the second offset.
  WriteAt(state.SimKind == 1 ? 0x0810 : 0x080C, Whole32(*on));
  return kDone;
}

// Mode 1 switches the first of the pair on and the second off, mode 2 the reverse.
EXPORT setAPATMode(const double* mode) {
  const int64_t wanted = Whole(*mode);
  // A mode other than 1 or 2 queues nothing and gives the same result as a missing link.
  if (!state.SimConnected || (wanted != 1 && wanted != 2)) return kNotConnected;
  const uint32_t first = state.SimKind == 1 ? 0x07DC : 0x07D8;
  const uint32_t second = first + 8;
  // The switch to turn off is queued first, so the pair is not on together in between. Mode 2 with
  // kind 1 writes 0 to 0x07DC, then 1 to 0x07E4.
  WriteAt<uint32_t>(wanted == 1 ? second : first, 0);
  WriteAt<uint32_t>(wanted == 1 ? first : second, 1);
  return kDoneUnconfirmed;
}

EXPORT setAPTOGA(const double* on) {
  // 0x080C is this switch for kind 1 but the one setAPAT uses for the other kinds, so SimKind has
  // to be right before either is called.
  if (state.SimConnected) WriteAt(state.SimKind == 1 ? 0x080C : 0x0808, Whole32(*on));
  return kDoneUnconfirmed;
}

// Without effect; kept for programs that call them.

EXPORT fsAutoPilotSet(const void*, const void*, const void*, const void*, const void*, const void*, const void*,
                      const void*) {
  return kDone;
}

EXPORT fsAPHdgSet(const void*) {
  return kDone;
}

EXPORT fsAPAltSet(const void*) {
  return kDone;
}

EXPORT fsAPSpeedSet(const void*) {
  return kDone;
}

EXPORT fsAPVSSet(const void*) {
  return kDone;
}

EXPORT setPage(const void*) {
  return kDone;
}

// Ignores its arguments and only tells whether there is a link.
EXPORT MCPFlow(const void*, const void*) {
  return state.SimConnected ? kDone : kNotConnected;
}

}  // namespace cdu
