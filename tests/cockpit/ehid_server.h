// An EHID server with its unit. Put Setting() into "mcdu.ini" before the program starts.
#pragma once

#include <cstdio>
#include <string>
#include <utility>
#include <vector>

#include "platform/loop.h"
#include "platform/test_peers.h"
#include "tests/cockpit/unit_grid.h"

// Plays the server of the unit over TCP. A timer reads the stream, cuts it into records, answers
// the request for the version, notes each record and draws the display texts into a grid.
// Records(), LastText() and Screen() serve the stream first, so they include what came after the
// last tick. The static builders make the records that a test sends the other way.
class EhidServer {
 public:
  static constexpr int kWhite = 34, kAmber = 38;

  EhidServer() {
    timer.Interval(10);
    timer.Enable(true);
  }

  std::string Setting() const { return "EHIDComm=" + peer.Address() + "\n"; }

  // The high byte goes first, and bytes beyond the count are dropped: Number(300, 2) gives 01 2C.
  static std::string Number(uint32_t value, int bytes = 4) {
    return bytes == 0 ? "" : Number(value >> 8, bytes - 1) + static_cast<char>(value);
  }
  // The length counts its own four bytes of header, so a key with a payload of eight says 12.
  static std::string Record(uint32_t type, const std::string& payload) {
    return Number(type, 2) + Number(static_cast<uint32_t>(payload.size()) + 4, 2) + payload;
  }
  static std::string Key(uint32_t code) { return Record(0x81, Number(0x31184001) + Number(code)); }
  static std::string Keys(const std::string& codes) {
    std::string records;
    for (const char code : codes) records += Key(code);
    return records;
  }

  // The records since the last call: type and numbers in hexadecimal, "1 31189001 FF", or "text" for the display.
  std::vector<std::string> Records() {
    Serve();
    return std::exchange(records, {});
  }
  const std::string& LastText() { return Serve(), text; }
  const UnitGrid& Screen() { return Serve(), grid; }
  static std::string Expected() { return ModelPage("y`\xB0}{^$\b", "@['bacd#"); }  // Screen().Page() as it must be

  platform::TcpPeer peer{21843, 0};
  std::string reply = Record(0x381, "\x01\x02\x01\x2C");  // to the request for the version: 1.2, build 300

 private:
  // Reads a number with its high byte first: 01 2C gives 1 * 256 + 44 = 300. A place beyond the
  // stream throws.
  uint32_t Read(size_t at, size_t bytes) const {
    return bytes == 0 ? 0 : Read(at, bytes - 1) << 8 | received.at(at + bytes - 1);
  }

  void Serve() {
    received += peer.Read();
    // A record that is still incomplete stays in received until the next call.
    while (received.size() >= 4 && received.size() >= Read(2, 2)) {
      const uint32_t type = Read(0, 2), length = Read(2, 2);
      if (type == 0x301) peer.Send(reply);
      // The text stands between eight bytes in front and two behind, which repeat its size: a
      // record of 30 is drawn if its last two bytes say 20.
      if (type == 2 && Read(length - 2, 2) == length - 10) Draw(received.substr(8, length - 10));
      records.push_back(type == 2 ? "text" : Described(type, length));
      received.erase(0, length);
    }
  }

  std::string Described(uint32_t type, size_t length) const {
    char number[16];
    std::string described(number, std::snprintf(number, sizeof number, "%X", type));
    for (size_t at = 4; at < length; at += 4)
      described.append(number, std::snprintf(number, sizeof number, " %X", Read(at, 4)));
    return described;
  }

  // The runs of a line lie over each other, so a blank wipes nothing.
  void Draw(const std::string& bytes) {
    text = bytes;
    for (size_t at = 0; at < text.size() && text[at] != 0; ++at) {
      if (text[at] != 27) {
        pen.character = text[at];
        if (pen.character != ' ') grid.Put(row, column, pen);
        ++column;
      } else if (text[at + 1] == '[') {
        // The numbers stand between the bracket and the command letter. The loop's own step then
        // goes past that letter.
        const size_t end = text.find_first_of("HJm", at);
        Obey(text.substr(at + 2, end - at - 2), text[end]);
        at = end;
      }
    }
  }

  // J clears all but the bottom line. H takes the column first and both from 0, so "3;4H" is
  // column 4 of row 5, while row 22 means the bottom line and clears it. In "31;51m" the 31 is the
  // colour and 51 ends small type. A number left out stays 0 and changes no pen.
  void Obey(const std::string& numbers, char command) {
    constexpr int kScratchpadRow = 22;
    int first = 0, second = 0;
    std::sscanf(numbers.c_str(), "%d;%d", &first, &second);
    if (command == 'J') {
      for (int line = 1; line < kScreenLines; ++line) grid.Clear(line);
      row = column = 1;
    } else if (command == 'H') {
      column = first + 1;
      row = second == kScratchpadRow ? kScreenLines : second + 1;
      if (second == kScratchpadRow) grid.Clear(row);
    } else {
      for (const int number : {first, second}) {
        if (number >= 50) pen.small = number == 50;
        if (number > 0 && number < 50) pen.colour = number;
      }
    }
  }

  std::string received, text;
  std::vector<std::string> records;
  UnitGrid grid;
  UnitGrid::Cell pen;
  int row = 1, column = 1;
  platform::Timer timer{[this] { Serve(); }};
};
