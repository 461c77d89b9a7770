// Where the answers of the poll are kept: worked out from its table when the library is compiled.
#pragma once

#include "cdu/poll_table.h"

namespace cdu {

struct Layout {
  int position[kRowCount][kMostBlocks];  // of each block's image in the cache
  int flag[kRowCount];                   // row that keeps the request flag of this row's group
  int otherFlag[kRowCount];              // the same for the other group
  int size;                              // bytes of all images
};

constexpr int FlagOf(int group) {
  for (int row = 0; row < kRowCount; ++row) {
    if (group != 0 && kRows[row].condition.group == group) return row;
  }
  return -1;
}

constexpr int SharedPosition(const Layout& layout, int beforeRow, const Block& block) {
  for (int row = 0; row < beforeRow; ++row) {
    for (int i = 0; i < kMostBlocks && kRows[row].blocks[i].size != 0; ++i) {
      const Block& other = kRows[row].blocks[i];
      if (other.shared && other.offset == block.offset && other.size == block.size) return layout.position[row][i];
    }
  }
  return -1;
}

consteval Layout MakeLayout() {
  Layout layout{};
  for (int row = 0; row < kRowCount; ++row) {
    layout.flag[row] = FlagOf(kRows[row].condition.group);
    layout.otherFlag[row] = FlagOf(kRows[row].condition.otherGroup);
    for (int i = 0; i < kMostBlocks && kRows[row].blocks[i].size != 0; ++i) {
      const Block& block = kRows[row].blocks[i];
      const int same = block.shared ? SharedPosition(layout, row, block) : -1;
      layout.position[row][i] = same >= 0 ? same : layout.size;
      if (same < 0) layout.size += block.size;
    }
  }
  return layout;
}

constexpr Layout kLayout = MakeLayout();

// Which of several images: the group's first offset, or the mask bits under which it is read.
constexpr int kAnyImage = -1;
constexpr int kFullPoll = 0;  // read by every full poll
constexpr int kUnderBit1 = 1;
constexpr int kUnderBit64 = 64;
constexpr int kUnderBits1And2And64 = 1 | 2 | 64;

// Defined nowhere: an offset that no poll reads, or that several images hold, stops the compiler with one of these
// names.
void NoSuchImage();
void SeveralImages();

// Position of the value in the cache. An image of just this value goes before a wider one of the same group.
consteval int Find(int offset, int width, int source) {
  int found = -1;
  for (int row = 0; row < kRowCount; ++row) {
    const Condition& condition = kRows[row].condition;
    const int rowSource = condition.group != 0 ? condition.group : condition.bits;
    if (source == kAnyImage ? kRows[row].Writes() : source != rowSource) continue;
    for (int i = 0; i < kMostBlocks && kRows[row].blocks[i].size != 0; ++i) {
      const Block& block = kRows[row].blocks[i];
      if (offset < block.offset || offset + width > block.offset + block.size) continue;
      const int position = kLayout.position[row][i] + offset - block.offset;
      if (source != kAnyImage && block.offset == offset && block.size == width) return position;
      if (found >= 0 && found != position) SeveralImages();
      found = position;
    }
  }
  if (found < 0) NoSuchImage();
  return found;
}

}  // namespace cdu
