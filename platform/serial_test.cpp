/*
 * Runs a Port against the far end of a pseudo-terminal that the fixture maps to COM1, so no serial
 * hardware is needed. Both ends share one thread, and the tests write and read in turn. The cases
 * cover the bytes themselves, the step where opening stops, exclusive use, and a far end that
 * stops reading or leaves.
 */
#include "platform/serial.h"

#include <gmock/gmock.h>

#include "platform/files.h"
#include "platform/test_peers.h"

namespace platform {
namespace {

using Step = Port::Step;
constexpr char kUsual[] = "57600,N,8,1";

class Serial : public testing::Test {
 protected:
  // The members are built before this body runs, so the peer already has a device to map.
  Serial() { Map("COM1", peer.Device()); }
  ~Serial() override { Map("COM1", ""); }
  SerialPeer peer;
  Port port;
};

TEST_F(Serial, EveryBytePassesUnchanged) {
  ASSERT_EQ(port.Open("Com1:", kUsual), Step::done);
  EXPECT_EQ(peer.Speed(), static_cast<speed_t>(B57600));
  std::string all;
  // All 256 values include those a terminal may treat specially, such as carriage return and the
  // flow control characters 17 and 19.
  for (int byte = 0; byte < 256; ++byte) all += static_cast<char>(byte);
  EXPECT_EQ(port.Write(all), all.size());
  port.Drain();
  EXPECT_EQ(peer.Read(), all);
  peer.Send(all);
  EXPECT_EQ(port.Read(1000), all);
  EXPECT_EQ(port.Read(1000), "");
  EXPECT_EQ(peer.Read(), "") << "no echo";
}

TEST_F(Serial, OpeningTellsWhereItStopped) {
  Map("COM2", "/dev/null");
  struct Case {
    const char *name, *settings;
    Step reached;
  };
  // The last row opens the same device after several failures, so it also shows that a failed
  // opening gives up its lock.
  for (const Case& test : {Case{"COM2:", kUsual, Step::open},
                           {"COMX:", kUsual, Step::open},
                           {"COM1:", "", Step::settings},
                           {"COM1:", "57601,N,8,1", Step::settings},
                           {"COM1:", "57600,N,9,1", Step::settings},
                           {"COM1:", "57600,E,7,1", Step::apply},  // too much for a pseudo-terminal
                           {"COM1:", "115200,n,8,2", Step::done}}) {
    EXPECT_EQ(port.Open(test.name, test.settings), test.reached) << test.name << test.settings;
    EXPECT_EQ(port.IsOpen(), test.reached == Step::done);
  }
  Map("COM2", "");
}

TEST_F(Serial, APortHasOneUserAtATime) {
  ASSERT_EQ(port.Open("COM1:", kUsual), Step::done);
  Port second;
  EXPECT_EQ(second.Open("COM1:", kUsual), Step::open);
  port.Close();
  EXPECT_EQ(second.Open("COM1:", kUsual), Step::done);
}

TEST_F(Serial, APeerThatReadsNothingOrIsGoneCannotHoldAWrite) {
  ASSERT_EQ(port.Open("COM1:", kUsual), Step::done);
  const std::string piece(100, 'x');
  int pieces = 0;
  while (pieces < 10000 && port.Write(piece) == piece.size()) ++pieces;
  // The limit of 1,000,000 bytes only ends the loop should writes never fall short.
  EXPECT_LT(pieces, 10000);
  peer.Leave();
  EXPECT_EQ(port.Write(piece), 0u);
  EXPECT_EQ(port.Read(10), "");
}

}  // namespace
}  // namespace platform
