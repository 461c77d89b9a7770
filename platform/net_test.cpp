/*
 * Runs the TCP calls against a TcpPeer on a fixed port: bytes both ways, and then peers that are
 * full, slow or gone. The fixture holds the peer, and Connected gives a test a handle to it. The
 * fixture's destructor closes the handles before the peer member is destroyed, so no test closes
 * its own.
 */
#include "platform/net.h"

#include <gmock/gmock.h>

#include <cerrno>

#include "platform/clock.h"
#include "platform/files.h"
#include "platform/test_peers.h"

namespace platform::net {
namespace {

constexpr uint16_t kPort = 21843;

class Net : public testing::Test {
 protected:
  ~Net() override { CloseAll(); }
  int Connected() {
    const int handle = Create();
    EXPECT_TRUE(Connect(handle, Address(peer.Address()), kPort, 3));
    return handle;
  }
  TcpPeer peer{kPort, 0};
};

TEST_F(Net, BytesPassBothWaysAndReceivingNeverWaits) {
  const int handle = Connected();
  const std::string bytes("a\0\xFF\r\n", 5);
  EXPECT_EQ(Send(handle, bytes, 1), Sent::all);
  EXPECT_EQ(peer.Read(), bytes);
  peer.Send(std::string(3000, 'x'));
  // 3000 bytes come as 1024 + 1024 + 952; the fourth call finds nothing and returns an empty
  // string at once.
  for (const size_t length : {1024u, 1024u, 952u, 0u}) EXPECT_EQ(Receive(handle, 1024).size(), length);
}

TEST_F(Net, OnlyDottedAddressesWithAListenerAreReached) {
  EXPECT_FALSE(Reachable(Address("localhost")));
  EXPECT_TRUE(Reachable(Address(peer.Address())));
  EXPECT_FALSE(Connect(Create(), Address("localhost"), kPort, 3));
  peer.Leave();
  EXPECT_FALSE(Connect(Create(), Address(peer.Address()), kPort, 3));
  EXPECT_EQ(LastError(), ECONNREFUSED);
}

TEST_F(Net, AConnectThatNobodyAnswersEndsInTime) {
  TcpPeer full(kPort, 1, 0);
  ASSERT_TRUE(Connect(Create(), Address(full.Address()), kPort, 3));  // takes the one place in its queue
  const int64_t start = Ticks();
  EXPECT_FALSE(Connect(Create(), Address(full.Address()), kPort, 0.2));
  EXPECT_EQ(LastError(), ETIMEDOUT);
  EXPECT_GE(Ticks() - start, 200'000'000);
}

TEST_F(Net, APeerThatStopsReadingMakesASendLate) {
  EXPECT_EQ(Send(Connected(), std::string(64 << 20, 'x'), 0.1), Sent::late);
}

TEST_F(Net, AClosedPeerIsAFailureAndNoSignal) {
  const int handle = Connected();
  peer.Read();
  peer.Leave();
  EXPECT_EQ(Receive(handle, 10), "");
  // The result is left open: the local system may accept these bytes before the peer's refusal
  // arrives. Only the sends after it must fail.
  Send(handle, "the peer's system refuses this", 1);
  for (int again = 0; again < 2; ++again) EXPECT_EQ(Send(handle, "x", 1), Sent::failed);
}

TEST_F(Net, AClosedHandleNeverMeansAnotherConnection) {
  const int closed = Connected();
  Close(closed);
  // This connection is open while the old handle is tried. If its number were used again, the "x"
  // would reach the peer.
  Connected();
  for (const int none : {closed, 0, -1}) EXPECT_EQ(Send(none, "x", 1), Sent::failed);
  EXPECT_EQ(peer.Read(), "");
}

}  // namespace
}  // namespace platform::net
