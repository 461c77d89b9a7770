// An Elan unit on a serial line. Put Mapping() into "platform.txt" and "ElanComm=12" into "mcdu.ini" before the program
// starts; in the rig, call platform::ReadMappings as main does.
#pragma once

#include <string>
#include <utility>

#include "platform/loop.h"
#include "platform/test_peers.h"
#include "tests/cockpit/unit_grid.h"

// Plays an Elan unit on a serial line. What the program writes is kept twice: as raw bytes for a
// test to compare, and as a queue that is cut into codes, which move a pen and fill a grid of
// cells. Bytes() and Screen() serve the line first, so they are up to date between ticks of the
// timer.
class ElanUnit {
 public:
  ElanUnit() {
    timer.Interval(10);
    timer.Enable(true);
  }

  std::string Mapping() const { return "COM12=" + peer.Device() + "\n"; }

  std::string Bytes() {  // since the last call
    Serve();
    return std::exchange(bytes, "");
  }
  const UnitGrid& Screen() { return Serve(), grid; }

  platform::SerialPeer peer;
  bool answers = true;  // the handshake

 private:
  void Serve() {
    const std::string fresh = peer.Read();
    bytes += fresh;
    waiting += fresh;
    for (size_t length; !waiting.empty() && (length = NextLength()) <= waiting.size(); waiting.erase(0, length))
      Obey(waiting.substr(0, length));
  }

  size_t NextLength() const {
    // Without an end mark the result is one more than there is: five waiting bytes give 6, so the
    // loop in Serve() stops until the rest arrives.
    if (waiting[0] == 2) return std::min(waiting.find('\3'), waiting.size()) + 1;
    if (waiting[0] == 0x11) return 3;
    return std::string_view("#$\x1B\x14").find(waiting[0]) != std::string_view::npos ? 2 : 1;
  }

  void Obey(const std::string& code) {
    // These two answers complete the handshake. With answers off the unit listens and draws, but
    // stays silent.
    if (code[0] == 5 && answers) peer.Send("\6");
    if (code[0] == '%' && answers) peer.Send("\1");
    if (code[0] == 0x13) grid.Clear();
    if (code[0] == 0x1B) pen.colour = code[1];
    if (code[0] == 0x14) pen.small = code[1] == 1;
    if (code[0] == 0x11) column = code[1], row = code[2];
    if (code[0] != 2) return;
    // Leaves out the marks at both ends. The column moves on with each character, so a later text
    // without a place follows this one.
    for (const char character : code.substr(1, code.size() - 2)) {
      pen.character = character;
      grid.Put(row, column++, pen);
    }
  }

  std::string bytes, waiting;
  UnitGrid grid;
  UnitGrid::Cell pen;
  int row = 1, column = 1;
  platform::Timer timer{[this] { Serve(); }};
};
