/*
 * Packs a text with a Huffman code made from its own byte counts. CodesFor counts the bytes, joins
 * nodes into a tree with Merge and reads the codes off it with HuffCodes. HuffEncodeString then
 * packs the text through BitPacker and puts the table of codes in front. The nodes name their
 * children by index, so the links survive when the growing vector moves.
 */
#include "mcdu/links/huffman.h"

#include <array>
#include <vector>

#include "mcdu/common/text/bytes.h"

namespace {

constexpr int kNone = -1, kValues = 256;

struct Node {
  size_t weight;
  int value = kNone, child0 = kNone, child1 = kNone;
  bool merged = false;
};
using Bits = std::vector<bool>;
using Codes = std::array<Bits, kValues>;

// Joins the two lightest nodes. Which of equal ones are taken, and which becomes the 0, decides the stream's bytes.
void Merge(std::vector<Node>& nodes) {
  int first = kNone, second = kNone;
  for (int index = 0; index < static_cast<int>(nodes.size()); ++index) {
    if (nodes[index].merged) continue;
    if (second == kNone) {
      (first == kNone ? first : second) = index;
      continue;
    }
    // On a tie it is first that gives way, and a newcomer as light as the heavier one stays out.
    // For "abc" this joins a and b and leaves c for the next round.
    int& heavier = nodes[first].weight < nodes[second].weight ? second : first;
    if (nodes[index].weight < nodes[heavier].weight) heavier = index;
  }
  nodes[first].merged = nodes[second].merged = true;
  nodes.push_back({nodes[first].weight + nodes[second].weight, kNone, first, second});
}

void HuffCodes(const std::vector<Node>& nodes, const Node& node, Bits code, Codes& codes) {
  if (node.value != kNone) {
    codes[node.value] = code;
    return;
  }
  // The code is a copy, so changing its last bit below leaves the caller's prefix as it was.
  code.push_back(false);
  HuffCodes(nodes, nodes[node.child0], code, codes);
  code.back() = true;
  HuffCodes(nodes, nodes[node.child1], code, codes);
}

// A value that does not occur has no bits, nor has the only one of a text.
Codes CodesFor(std::string_view text) {
  std::array<size_t, kValues> counts{};
  for (const char byte : text) ++counts[static_cast<unsigned char>(byte)];
  std::vector<Node> nodes;
  for (int value = 0; value < kValues; ++value)
    if (counts[value] > 0) nodes.push_back({counts[value], value});
  // A merge turns two roots into one, so the node added last is the root of the whole tree.
  for (size_t roots = nodes.size(); roots > 1; --roots) Merge(nodes);
  Codes codes;
  if (!nodes.empty()) HuffCodes(nodes, nodes.back(), {}, codes);
  return codes;
}

struct BitPacker {
  std::string bytes;
  size_t count = 0;

  void Add(const Bits& bits) {
    for (const bool bit : bits) {
      if (count % 8 == 0) bytes += '\0';
      // The codes 10, 11 and 0 of "abc" give the bits 1 0 1 1 0, from the lowest up 1 + 4 + 8 =
      // 0x0D.
      bytes.back() = static_cast<char>(bytes.back() | bit << count++ % 8);
    }
  }
};

}  // namespace

std::string HuffEncodeString(std::string_view text) {
  const Codes codes = CodesFor(text);
  BitPacker data;
  char checksum = 0;
  for (const char byte : text) {
    data.Add(codes[static_cast<unsigned char>(byte)]);
    checksum ^= byte;
  }
  // Without any bits the text is empty or repeats one byte, which has no code.
  if (data.bytes.empty() || data.bytes.size() > text.size()) return "HE0\r" + std::string(text);

  std::string lengths;
  BitPacker table;
  for (int value = 0; value < kValues; ++value) {
    if (codes[value].empty()) continue;
    lengths += {static_cast<char>(value), static_cast<char>(codes[value].size())};
    table.Add(codes[value]);
  }
  const std::string size = LongToBytes(static_cast<int32_t>(text.size()));
  const std::string values = LongToBytes(static_cast<int32_t>(lengths.size() / 2)).substr(0, 2);
  return std::string("HE3\r") + checksum + size + values + lengths + table.bytes + data.bytes;
}
