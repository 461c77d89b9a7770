// What no export reaches: the server's side of the link, and the link's own log.
#include "dravlink/server_link.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "dravlink/test_server.h"
#include "platform/test_folder.h"

namespace dravlink {
namespace {

using End = CServerLink::End;

// One Connect of the server has to do for both clients: the loop makes a new client for each name
// and never touches the server.
TEST(ServerLink, TheServerEndServesOneClientAfterAnother) {
  const platform::TestFolder folder;
  CServerLink server;
  // It captures nothing and gets the link through the context, so the answer goes out from the
  // server's own receive thread.
  const auto echo = [](void* context, std::string_view payload) {
    static_cast<CServerLink*>(context)->SendMessage("RE " + std::string(payload));
  };
  server.ConnectWithContext(nullptr, "", End::server, echo, &server);
  for (const std::string name : {"FIRST", "SECOND"}) {
    std::string answer;
    platform::Event answered;
    // Declared after the answer and the event that its receiver captures, so that it is destroyed
    // before them, also when ASSERT_TRUE leaves the test early.
    CServerLink client;
    client.Connect(nullptr, ".", End::client, [&](void*, std::string_view payload) {
      answer = payload;
      answered.Set();
    });
    EXPECT_TRUE(client.SendMessage(name));
    ASSERT_TRUE(answered.Wait(TestServer::kPatience));
    // Ends the receive thread, so that nothing writes the answer while it is compared.
    client.Disconnect();
    EXPECT_EQ(answer, "RE " + name);
  }
}

TEST(ServerLink, ItsLogGoesToThePipeOfTheSource) {
  const platform::TestFolder folder;
  TestServer log, server;
  ASSERT_TRUE(log.Listen(R"(\\.\pipe\LOG)") && server.Listen());
  CPipeChannel source;
  source.BuildPipeName("", "LOG");
  {
    platform::Event received;
    CServerLink link;
    link.Connect(&source, "", End::client, [&](void*, std::string_view) { received.Set(); });
    // The wait puts the arrival of the message before SendMessage, which is the order of the
    // expected lines.
    ASSERT_TRUE(server.Accept() && server.Send(TestServer::Keys("K")) && received.Wait(TestServer::kPatience));
    link.SendMessage("X");
  }
  // The link is destroyed by now, so its closing lines are there to be read too. Next(0) ends the
  // loop when no further message waits.
  ASSERT_TRUE(log.Accept());
  std::vector<std::string> lines;
  while (auto payload = log.Next(0)) {
    std::erase(*payload, 0);
    lines.push_back(*payload);
  }
  EXPECT_THAT(
      lines, testing::ElementsAre("$$LOGNAME=CDU<->SRV log", "Waiting for connection...", "success\n", "in RcvThread\n",
                                  "Data recieved\n", "CServerLink::SendMessage()\n", "Disconnecting from server\n",
                                  "disconnect", "Dravlink shutdown\n", "disconnect"));
}

}  // namespace
}  // namespace dravlink
