// An FSC unit. Put Setting() into "mcdu.ini" before the program starts.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/loop.h"
#include "platform/test_peers.h"
#include "tests/cockpit/unit_grid.h"

// Bytes from the program gather in received, and Serve cuts them into records that end with '^'.
// It runs on the timer and also at the start of Records and Screen, so a test sees whatever has
// arrived by then.
class FscPeer {
 public:
  explicit FscPeer(uint32_t number) : peer(1745, number), number(number) {
    timer.Interval(10);
    timer.Enable(true);
  }

  std::string Setting() const { return "FSC" + std::to_string(number) + "=" + peer.Address() + "\n"; }

  void Press(const std::string& codes) {  // and releases, key by key
    for (const char code : codes) peer.Send(std::string("!KeyP") + code + "^!KeyR" + code + "^");
  }

  std::vector<std::string> Records() {  // since the last call
    Serve();
    return std::exchange(records, {});
  }
  const UnitGrid& Screen() { return Serve(), grid; }                 // a colour is the letter of its code
  static std::string Expected() { return ModelPage("y^@", "~  "); }  // Screen().Page() as it must be

  platform::TcpPeer peer;
  bool hasKnob = true;  // and answers the question for it

 private:
  void Serve() {
    received += peer.Read();
    // A record without its '^' stays in received until a later read completes it.
    for (size_t end; (end = received.find('^')) != received.npos; received.erase(0, end + 1)) {
      records.push_back(received.substr(0, end + 1));
      if (records.back() == "!RdTr^" && hasKnob) peer.Send("!RdTr64^");
      // Two digits of row, then the text: "!Wr01abc^" has its '^' at 8, so the row is 1 and the
      // text is "abc".
      if (received.starts_with("!Wr")) Draw(std::stoi(received.substr(3, 2)), received.substr(5, end - 5));
    }
  }

  void Draw(int firstRow, const std::string& text) {
    // A record for row 1 brings a whole page and clears all rows but the last; any other clears
    // its own row.
    for (int row = firstRow; row <= (firstRow == 1 ? kScreenLines - 1 : firstRow); ++row) grid.Clear(row);
    UnitGrid::Cell pen;
    int place = 0;
    for (size_t at = 0; at < text.size(); ++at) {
      if (text[at] != '@') {
        pen.character = text[at];
        const int row = firstRow + place / kScreenColumns;
        if (row <= kScreenLines) grid.Put(row, place++ % kScreenColumns + 1, pen);
      } else if (const char code = text[++at]; code == 'b' || code == 's') {
        pen.small = code == 's';
      } else {
        pen.colour = code;
      }
    }
  }

  const uint32_t number;
  std::string received;
  std::vector<std::string> records;
  UnitGrid grid;
  // Declared last, so it is destroyed before the members that its callback uses.
  platform::Timer timer{[this] { Serve(); }};
};
