// What a poll asks of the simulator: the request chain, row by row in its order. Each read has an image of its own in
// the offset cache, also where two of them cover the same offset; cache.h finds them.
#pragma once

#include <iterator>

namespace cdu {

// Bits of the read mask. The others, which the rows name by value, bring in further blocks.
constexpr int kShortPoll = 32;       // leaves out every row marked "full"
constexpr int kOtherAxisWord = 128;  // 0x3330 in place of 0x332E

enum Poll : bool { every, full };

struct Block {
  int offset = 0;
  int size = 0;         // bytes
  bool shared = false;  // one image for all blocks of the same offset and size that are marked so
  int otherOffset = 0;  // read in its place under kOtherAxisWord, into the same image
};

constexpr Block Shared(int offset, int size, int otherOffset = 0) {
  return {offset, size, true, otherOffset};
}

// A group is what an export asks for, or sends, together. It is known by the offset of its first block; groups that are
// written carry this mark besides.
constexpr int kStaged = 1 << 24;

struct Condition {
  int group = 0;               // only after somebody asked for this group
  bool once = false;           // asked for anew each time; else asked for once, read for good
  int bits = 0;                // only while the read mask has one of these bits
  int otherGroup = 0;          // only while this group is asked for as well
  bool (*test)() = nullptr;    // only when this holds
  void (*action)() = nullptr;  // queues what no table can tell

  constexpr Condition Under(int mask) const {
    Condition condition = *this;
    condition.bits = mask;
    return condition;
  }
  constexpr Condition With(int other) const {
    Condition condition = *this;
    condition.otherGroup = other;
    return condition;
  }
};

constexpr Condition Always;
constexpr Condition Once(int group) {
  return {.group = group, .once = true};
}
constexpr Condition Standing(int group) {
  return {.group = group};
}
constexpr Condition Staged(int group) {
  return {.group = group | kStaged, .once = true};
}
constexpr Condition Under(int bits) {
  return {.bits = bits};
}
constexpr Condition When(bool (*test)()) {
  return {.test = test};
}
constexpr Condition Does(void (*action)()) {
  return {.action = action};
}

bool EngineTypeIs3();
bool HasExtension();
void QueuePendingWrite();
void QueueReadSlots();

constexpr int kMostBlocks = 27;

struct Row {
  Poll poll;
  Condition condition;
  Block blocks[kMostBlocks];

  constexpr bool Writes() const { return (condition.group & kStaged) != 0; }
};

// clang-format off
constexpr Row kRows[] = {
    {every, Does(QueuePendingWrite), {}},
    {every, Once(0x5F00), {{0x5F00, 64}}},
    {every, Staged(0x5C00), {{0x5C00, 700}}},
    {every, Once(0x5C00), {{0x5C00, 701}}},
    {every, Does(QueueReadSlots), {}},
    {every, Once(0x5B00), {{0x5B00, 128}}},
    {every, Staged(0x5B00), {{0x5B00, 128}}},
    {every, Once(0x5460), {Shared(0x5460, 24)}},
    {every, Once(0x58FC), {{0x58FC, 2}}},
    {every, Once(0x58B0), {{0x58B0, 8}, {0x58B8, 8}}},
    {every, Once(0x8600), {{0x8600, 1}, {0x8602, 2}, {0x8628, 4}, {0x862C, 4}, {0x8630, 2}}},
    {every, Once(0x5749), {{0x5749, 1}, {0x574A, 4}, {0x574E, 2}, {0x55D0, 16}, {0x3308, 2}, {0x3306, 4}, {0x3322, 2},
        {0x6FFE, 2}, {0x55EE, 2}, Shared(0x5860, 32), Shared(0x5880, 32), Shared(0x58A0, 32)}},
    {every, Staged(0x11000), {{0x11000, 37}}},
    {every, Once(0x5860), {Shared(0x5860, 32), Shared(0x5880, 32), Shared(0x58A0, 32)}},
    {every, Once(0x55B0), {{0x55B0, 10}, {0x3122, 1}, {0x5560, 16}, {0x05DC, 2}, {0x3541, 1}, {0x0264, 2},
        {0x0262, 2}}},
    {every, Once(0x5570), {{0x5570, 6}}},
    {every, Once(0x5580), {{0x5580, 6}}},
    {every, Once(0x55F0), {{0x55F0, 11}}},
    {every, Always, {{0x5400, 48}}},
    {full, Always, {{0x0020, 4}, {0x31E4, 4}, {0x023B, 2}, {0x0238, 2}, {0x023A, 1}, {0x0246, 2}, {0x0240, 2},
        {0x0274, 2}, {0x029C, 2}, {0x02A0, 2}, {0x0AEC, 2}, {0x0609, 1}, {0x337E, 2}, {0x3364, 2}, {0x02B4, 12},
        {0x02C8, 2}, {0x31A0, 8}, {0x0330, 2}}},
    {full, Standing(0x30C0), {{0x30C0, 8}, {0x3BFC, 4}, {0x036C, 1}, {0x036D, 1}}},
    {full, Once(0x2E98), {{0x2E98, 48}}},
    {full, Standing(0x48F0), {{0x48F0, 16}, {0x5490, 4}}},
    {full, Once(0x5536), {{0x5536, 4}}},
    {full, Once(0x5530), {{0x5530, 2}, {0x5535, 2}, {0x5544, 2}, {0x56F7, 2}, {0x6DCE, 2}, {0x5718, 2}}},
    {full, Always, {{0x5535, 2}}},
    {full, Once(0x553E), {{0x553E, 2}}},
    {full, Always, {{0x0366, 2}, {0x036E, 1}}},
    {every, Always, {{0x04E0, 80}, {0x0560, 36}}},
    {full, Once(0x07BC), {{0x07BC, 88}}},
    {full, Always, {{0x0844, 56}, {0x088C, 2}}},
    {full, Once(0x0924), {{0x0924, 2}, {0x09BC, 2}, {0x0A54, 2}, {0x08B2, 2}, {0x094A, 2}, {0x09E2, 2}, {0x0A7A, 2},
        {0x0890, 2}, {0x0928, 2}, {0x09C0, 2}, {0x0A58, 2}, {0x0BCC, 4}}},
    {full, Standing(0x0898), {{0x0898, 2}, {0x0930, 2}, {0x0896, 2}, {0x092E, 2}}},
    {full, Standing(0x55E0), {{0x55E0, 12}}},
    {full, Standing(0x56D8), {{0x56D8, 8}}},
    {full, Once(0x5800), {{0x5800, 41}, {0x5852, 8}}},
    {full, Once(0x0890), {{0x0890, 6}, {0x0928, 6}, {0x09C0, 6}, {0x0A58, 6}}},
    {full, Once(0x3330), {{0x3330, 8}, {0x5910, 20}, {0x0888, 1}}},
    {full, Once(0x0BEC), {{0x0BEC, 12}, {0x30A8, 24}}},
    {full, Once(0x5480), {{0x5480, 8}, {0x5488, 8}}},
    {full, Once(0x2834), {{0x2834, 8}}},
    {full, Once(0x30E8), {{0x30E8, 8}}},
    {full, Once(0x6004), {{0x6004, 4}, {0x60AC, 8}, {0x60B4, 8}, {0x6058, 8}}},
    {full, Under(1 | 512), {Shared(0x08B8, 38)}},
    {full, Standing(0x2400), {{0x2400, 8}, {0x2500, 8}, {0x2600, 8}, {0x2700, 8}, {0x2408, 8}, {0x2508, 8},
        {0x2608, 8}, {0x2708, 8}}},
    // engine blocks
    {full, Standing(0x2028).Under(1), {{0x2028, 24}, {0x2128, 24}, {0x08E8, 20}, {0x0980, 20}}},
    {full, Standing(0x2228).Under(1).With(0x2028), {{0x2228, 24}, {0x2328, 24}}},
    {full, Standing(0x55E0).Under(1), {Shared(0x08B8, 38), {0x0950, 38}}},
    {full, Standing(0x2228).Under(1).With(0x55E0), {{0x0A18, 20}, {0x0AB0, 20}, {0x37E8, 8}, {0x3728, 8}}},
    {full, Standing(0x55E0).Under(1), {{0x37E8, 8}, {0x3728, 8}}},
    {full, Once(0x55E0).Under(1), {{0x09E8, 38}, {0x0A80, 38}, {0x09C6, 2}, {0x09C8, 2}, {0x0A5E, 2}, {0x0A60, 2},
        {0x0918, 8}, {0x09B0, 8}, {0x0A48, 8}, {0x0AE0, 8}}},
    {full, When(EngineTypeIs3), {{0x0908, 4}}},
    {full, Standing(0x0AF4), {{0x0AF4, 2}, {0x0B74, 56}, {0x1244, 4}, {0x1248, 4}}},
    {full, Standing(0x0BB2), {{0x0BB2, 2}, {0x0BB6, 2}, {0x0BBA, 2}, {0x0BD0, 2}}},
    {full, Always, {{0x0BC8, 2}, {0x0BCA, 2}, {0x0BC0, 2}, {0x0BE0, 2}, {0x3101, 7}}},
    {full, Standing(0x0BC4), {{0x0BC4, 2}, {0x0BC6, 2}, {0x0C08, 2}, {0x0C0A, 2}, {0x0BC8, 2}, {0x0BDC, 2},
        {0x0BD0, 2}, {0x0BE8, 2}}},
    {full, Always, {{0x0BF0, 4}, {0x32FC, 2}}},
    {full, Standing(0x0C59), {{0x0C59, 2}, {0x0C6C, 2}, {0x3AB8, 4}, {0x3B78, 4}, {0x0778, 48}, {0x060C, 2}}},
    {full, Standing(0x547A), {{0x547A, 4}}},
    {full, Under(64), {{0x08C8, 2}, {0x0960, 2}, {0x08C0, 2}, {0x0958, 2}, {0x0918, 8}, {0x09B0, 8}, {0x037C, 2},
        {0x0B18, 8}, {0x0AF8, 2}, {0x2880, 8}, {0x0B6A, 1}, {0x0B71, 1}, {0x0B73, 1}, {0x02CC, 8}, {0x37F0, 8},
        {0x3730, 8}, {0x0892, 2}, {0x092A, 2}, {0x0890, 2}, {0x0C3E, 2}, {0x0C6C, 2}, {0x08B2, 2}, {0x3125, 2},
        {0x028C, 1}, {0x0281, 1}, {0x0280, 1}, {0x3548, 8}}},
    {full, Standing(0x0C59), {{0x2EE8, 8}, {0x2EF0, 8}}},
    {full, Standing(0x0B50), {{0x0B50, 16}}},
    {full, Standing(0x311E), {{0x311E, 2}, {0x3120, 2}, {0x3118, 16}}},
    {full, Standing(0x3300), {{0x3300, 2}, {0x0C48, 26}, {0x0C29, 4}, {0x0C33, 4}, {0x02D4, 2}, {0x02D6, 2},
        {0x02D8, 2}, {0x034C, 12}, {0x0C6A, 2}, {0x0C6E, 1}, {0x0C6F, 1}, {0x0BAC, 6}, {0x3000, 8}, {0x301F, 8},
        {0x303E, 8}}},
    {full, Once(0x5494), {{0x5494, 12}}},
    {full, Always, {{0x0EC6, 2}, {0x0E8A, 2}}},
    {full, Standing(0x0E90), {{0x0E90, 2}, {0x0E92, 2}, {0x0ECA, 34}, {0x0EEE, 2}}},
    {full, Once(0x11BA), {{0x11BA, 2}, {0x11BE, 2}, {0x2ED0, 8}, {0x2ED8, 8}, {0x2E98, 8}, {0x2EA8, 8}, {0x2EB8, 8}}},
    {full, Always, {{0x11C6, 2}, {0x11D0, 2}, {0x1278, 2}, {0x132C, 4}, {0x2EE0, 4}, {0x2F80, 1}, {0x3308, 2}}},
    {full, Standing(0x3060), {{0x3060, 32}}},
    {full, Always, {{0x3324, 4}}},
    {full, Standing(0x5BA0), {{0x5BA0, 48}}},
    {full, Always, {{0x5550, 8}}},
    {full, Standing(0x3328), {{0x3328, 2}, {0x332A, 2}, Shared(0x332C, 2), {0x584A, 2}, {0x584C, 2}, {0x5280, 2},
        Shared(0x332E, 2, 0x3330), Shared(0x310A, 2)}},
    {full, Standing(0x2EC0), {{0x2EC0, 8}, {0x2EB0, 8}, {0x0C04, 2}, {0x0C02, 2}, {0x0C0A, 4}, {0x5720, 2},
        {0x573E, 2}}},
    {full, Under(1 | 2 | 64), {{0x3101, 4}, {0x0D0C, 2}}},
    {full, Always, {{0x3380, 4}, {0x5520, 20}}},
    {every, Under(4 | kShortPoll), {{0x5430, 2}, {0x5432, 2}, {0x5434, 8}, {0x543D, 8}, {0x5446, 8}, {0x544E, 8},
        {0x5456, 8}}},
    {every, When(HasExtension), {{0x7010, 150}}},
    {every, Always, {{0x0C1A, 2}}},
    {every, Standing(0x5508), {{0x5508, 24}}},
    {every, Under(1), {{0x5520, 2}, {0xF004, 2}}},
    {every, Staged(0x07CC), {{0x07CC, 4}}},
    {every, Staged(0x0718), {{0x0718, 24}}},
    {every, Staged(0x0700), {{0x0700, 24}}},
    {every, Staged(0x04EC), {{0x04EC, 2}, {0x04EE, 2}}},
    {every, Staged(0x5860), {Shared(0x5860, 32)}},
    {every, Staged(0x5460), {Shared(0x5460, 24)}},
    {every, Staged(0x0A54), {{0x0A54, 2}, {0x09BC, 2}, {0x0924, 2}, {0x088C, 2}}},
    {every, Staged(0x310A), {{0x310A, 1}}},
    {every, Staged(0x07EC), {{0x07EC, 4}, {0x07F2, 2}}},
    {every, Staged(0x07E2), {{0x07E2, 4}}},
    {every, Staged(0x07E8), {{0x07E8, 4}}},
    {every, Staged(0x07D8), {{0x07D8, 4}, {0x07D4, 4}}},
    {every, Staged(0x0BB6), {{0x0BB6, 2}, {0x0BBA, 2}}},
    {every, Staged(0x0BC0), {{0x0BC0, 2}, {0x0BB2, 2}}},
    {every, Staged(0x0BB2), {{0x0BB2, 2}}},
    {every, Staged(0x0500), {{0x0500, 2}, {0x0502, 2}, {0x0504, 2}}},
    {every, Under(2), {Shared(0x332C, 2), Shared(0x332E, 2, 0x3330), Shared(0x310A, 2)}},
};
// clang-format on

constexpr int kRowCount = std::size(kRows);

}  // namespace cdu
