/*
 * Tests the serial control against a simulated peer, with the test itself making each poll, so
 * that no timer is involved. Message boxes and both callbacks are written into one list of events,
 * which shows their order as well as their number.
 */
#include "mcdu/links/serial/ARCComm.h"

#include <gmock/gmock.h>

#include <vector>

#include "platform/files.h"
#include "platform/test_folder.h"
#include "platform/test_peers.h"
#include "platform/window.h"

namespace {

using testing::ElementsAre;
using testing::StartsWith;

class SerialControl : public testing::Test {
 protected:
  SerialControl() {
    // The default port name of the control leads to this peer, so InitCom without arguments opens
    // it.
    platform::Map("COM2", peer.Device());
    platform::RecordMessages([this](const std::string&, const std::string& text) { events.push_back(text); });
    control.DataIn = [this] { events.push_back("data"); };
    control.SendAndReceived = [this](const std::string& sent, const std::string& received, const std::string& awaited) {
      events.push_back(sent + "/" + received + "/" + awaited);
    };
  }
  // The recorder refers to this fixture and must be gone before its members are.
  ~SerialControl() override { platform::RecordMessages(nullptr); }

  void Poll(int times) {
    while (times-- > 0) control.CommTime_Tick();
  }

  platform::TestFolder folder;
  platform::SerialPeer peer;
  ARCComm control;
  std::vector<std::string> events;
};

TEST_F(SerialControl, RefusedSettingsBringOneBoxARun) {
  // A missing port leaves no event, so the only box comes from the first refusal below.
  EXPECT_FALSE(control.InitCom("COMX:", "57600,N,8,1"));
  for (int attempt = 0; attempt < 3; ++attempt) EXPECT_FALSE(control.InitCom("COM2:", "57600,E,7,1"));
  EXPECT_THAT(events, ElementsAre("Unable to set Comm DCB 57600,E,7,1 Error: 22"));
  // A new control has its own flag and shows a box again.
  EXPECT_FALSE(ARCComm().InitCom("COM2:", "fast"));
  EXPECT_THAT(events.back(), StartsWith("Unable to build Comm DCB fast Error: "));
  EXPECT_FALSE(control.FinCom());
}

TEST_F(SerialControl, AFullBufferDropsWhatComesAndEndsTheBurst) {
  ASSERT_TRUE(control.InitCom());
  // The buffer grows to 270, over its limit of 255. The last 5 are dropped, and that poll ends the
  // burst.
  for (const size_t length : {250u, 20u, 5u}) {
    peer.Send(std::string(length, 'x'));
    Poll(1);
  }
  Poll(2);
  EXPECT_THAT(events, ElementsAre("data"));
  EXPECT_EQ(control.GetData().size(), 270u);
  EXPECT_EQ(control.GetData(), "");
}

TEST_F(SerialControl, ATextIsSentAgainUntilItsAnswerComesOrTheRetriesAreSpent) {
  control.WriteAndWaitFor("?", "OK");  // the port is closed
  ASSERT_TRUE(control.InitCom());
  control.WriteAndWaitFor("?", "OK");
  // Two empty polls repeat the text twice. Of the next four, the first takes the answer and the
  // second recognises it.
  Poll(2);
  peer.Send("is OK");
  Poll(4);
  EXPECT_EQ(peer.Read(), "???");
  EXPECT_EQ(control.GetData(), "");

  control.WriteAndWaitFor("!", "NO");
  Poll(20);
  EXPECT_EQ(peer.Read(), std::string(12, '!'));
  EXPECT_THAT(events, ElementsAre("//OK", "?/is OK/OK", "//NO"));
}

}  // namespace
