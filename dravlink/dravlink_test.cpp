// The library as a host sees it: a copy in the test's folder, loaded and unloaded, with a server on the other end.
#include "dravlink/dravlink.h"

#include <dlfcn.h>
#include <gmock/gmock.h>
#include <poll.h>

#include <atomic>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <functional>
#include <iterator>
#include <set>
#include <thread>

#include "dravlink/test_server.h"
#include "platform/test_folder.h"

// Looks the function up in the loaded copy at each call, because a test may unload the library and
// load it again. The type comes from the declaration in the header. It needs a variable named
// library in scope.
#define CALL(name, ...) reinterpret_cast<decltype(&Dravlink_##name)>(dlsym(library, "Dravlink_" #name))(__VA_ARGS__)

namespace dravlink {
namespace {

namespace fs = std::filesystem;
using namespace std::chrono_literals;
using namespace std::string_literals;
using Clock = std::chrono::steady_clock;

// The suffix s keeps the zero bytes; as plain C strings both would be empty.
const std::string kClear = "\0\0\0\0\3"s, kSync = "\0\0\0\0\4"s;

// Asks every 2 ms for up to 20 s. The condition runs many times, so what it does besides asking
// must bear repetition.
bool Eventually(const std::function<bool()>& holds) {
  for (const auto end = Clock::now() + 20s; Clock::now() < end; std::this_thread::sleep_for(2ms))
    if (holds()) return true;
  return false;
}

// A text packet has 12 bytes of settings and one for the length, so the text begins at 13. Reading
// it as a C string drops the closing zero. Commands and a missing payload give "(no text)".
std::string TextOf(const std::optional<std::string>& payload) {
  return payload && payload->size() > 13 ? payload->c_str() + 13 : "(no text)";
}

// Linux shows one entry in this folder for each thread of the process.
long Threads() {
  return std::distance(fs::directory_iterator("/proc/self/task"), {});
}

// Offers the steps from a written settings file to an accepted connection, so that a test can stop
// at the stage it needs.
class Dravlink : public testing::Test {
 protected:
  // Runs before the members are destroyed, so the library is gone before its folder and its
  // server.
  ~Dravlink() override { Unload(); }

  // The capitals are deliberate in effect: the library has to find its settings under this
  // spelling too. The path is relative, as in Load, so the test's folder must be the working
  // directory.
  void Configure(const std::string& ini) { std::ofstream("beside/DRAVLINK.INI") << ini; }

  void Load(const std::string& ini = "") {
    fs::create_directory("beside");
    // A test may load several times, and the copy is then already there.
    fs::copy_file(LIBRARY, "beside/libdravlink.so", fs::copy_options::skip_existing);
    // The settings must be in place before dlopen, since building the library's global object
    // already uses them.
    Configure(ini);
    library = dlopen((folder.Path() / "beside/libdravlink.so").c_str(), RTLD_NOW);
    ASSERT_TRUE(library) << dlerror();
  }

  void Unload() {
    if (library) dlclose(library);
    // Lets the destructor call this again after a test has unloaded by itself.
    library = nullptr;
  }

  // The server listens before Init, so the library finds it at the first try. An ASSERT_ in here
  // leaves only this function, not the test that called it.
  void Connect(const std::string& ini = "") {
    ASSERT_TRUE(server.Listen());
    Load(ini);
    ASSERT_EQ(CALL(Init), kDone);
    ASSERT_TRUE(server.Accept());
  }

  // Waits for at least count keys but takes all there are, so a key too many shows up in the
  // caller's comparison.
  std::string TakeKeys(int count) {
    EXPECT_TRUE(Eventually([&] { return CALL(GetKeyNum) >= count; }));
    std::string codes;
    while (CALL(GetKeyNum) > 0) codes += static_cast<char>(CALL(GetKeyCode));
    return codes;
  }

  platform::TestFolder folder;
  TestServer server;
  void* library = nullptr;
};

TEST_F(Dravlink, HasItsExportsAndNoOthers) {
  // NM and LIBRARY are string literals from the build, joined here into one shell command.
  std::FILE* const list = popen("'" NM "' -D --defined-only --format=just-symbols '" LIBRARY "'", "r");
  int count = 0;
  for (char name[512]; std::fgets(name, sizeof name, list); ++count)
    EXPECT_THAT(name, testing::StartsWith("Dravlink_"));
  pclose(list);
  // The number of functions declared in the header. A new export has to be counted here as well.
  EXPECT_EQ(count, 26);
}

// The first round makes the calls before any Init, the second after a Destroy. Both must refuse
// them alike.
TEST_F(Dravlink, RefusesCallsOutsideInitAndDestroyAndKeepsTheCurrentPacket) {
  ASSERT_TRUE(server.Listen());
  Load();
  intptr_t handle = 5;
  for (int round = 0; round < 2; ++round) {
    for (const int32_t result : {CALL(SetFont, 1), CALL(GetFontSize), CALL(SetFontColor, 1), CALL(WriteTextA, "A"),
                                 CALL(CLS, 0), CALL(SYNC, 0), CALL(GetKeyNum), CALL(GetKeyEventHandle, &handle),
                                 CALL(SetBackLight, 1, 1), CALL(SetArrowToDraw, 1, 1), CALL(Destroy)})
      EXPECT_EQ(result, E_ACCESSDENIED);
    // The refused call has replaced the 5 by 0.
    EXPECT_EQ(handle, 0);
    EXPECT_EQ(CALL(GetKeyCode), 0);
    EXPECT_EQ(CALL(Init), kDone);
    EXPECT_EQ(CALL(Init), E_FAIL);
    // The 9 stored in the first round has outlasted Destroy and reads as 9 - 16 = -7. The refused
    // SetFont of the second round has not replaced it.
    EXPECT_EQ(CALL(GetFont), round == 0 ? 0 : -7);
    CALL(SetFont, 9);
    EXPECT_EQ(CALL(Destroy), kDone);
  }
  ASSERT_TRUE(server.Accept());
  EXPECT_EQ(server.Next(0), std::nullopt);
}

TEST_F(Dravlink, SendsExactPackets) {
  Connect();
  // Several values are too large on purpose: 18 keeps its low four bits, 2, and 3 its lowest bit,
  // and the colour loses its top byte.
  CALL(SetFont, 18), CALL(SetFontPositionType, 3), CALL(SetFontSize, 32), CALL(SetFontColor, 0xAA336699);
  CALL(SetTextPositionX, 0x0102), CALL(SetTextPositionY, 0x0304);
  EXPECT_THAT((std::vector{CALL(GetFont), CALL(GetFontPositionType), CALL(GetFontSize), CALL(GetFontColor),
                           CALL(GetTextPositionX), CALL(GetTextPositionY)}),
              testing::ElementsAre(2, -1, 32, 0x336699, 0x0102, 0x0304));
  EXPECT_EQ(CALL(SetBackLight, 1, 9), E_FAIL);
  EXPECT_EQ(CALL(WriteText, nullptr), kInvalidParameter);

  // The twelve bytes in front of the length. Colours stand as red, green, blue, and positions have
  // the low byte first: 0x0102 becomes 2, 1.
  const std::string current = "\x15\0\0\0\x20\x99\x66\x33\2\1\4\3"s, lengthy(300, 'x');
  // The calls run while this array is filled, in order, so all packets are under way before the
  // first is compared. The length counts the closing zero: "ABCDEF" has 7 and the long text 255
  // (FF), but 254 (FE) without the zero in the Ex call.
  const struct {
    int32_t result;
    std::string payload;
  } calls[] = {{CALL(CLS, 0), kClear},
               {CALL(WriteTextA, "ABCDEF"), current + "\7ABCDEF\0"s},
               {CALL(WriteTextEx, 1, 1, 2, 3, 4, 5, 6, u""), "\x81\0\0\0\6\1\2\3\5\0\4\0\0"s},
               {CALL(WriteText, u"\u00B0\u20ACZ"), current + "\4\xB0?Z\0"s},
               {CALL(WriteTextA, lengthy.c_str()), current + "\xFF" + lengthy.substr(0, 254) + '\0'},
               {CALL(WriteTextExA, 0, 0, 0, 0, 0, 0, 0, lengthy.c_str()),
                "\1\0\0\0\0\0\0\0\0\0\0\0\xFE"s + lengthy.substr(0, 254)},
               {CALL(SYNC, 2), "\x80\0\0\0\4"s}};
  for (const auto& call : calls) {
    EXPECT_EQ(call.result, kDone);
    EXPECT_EQ(server.Next(), call.payload);
  }
}

TEST_F(Dravlink, TakesKeysInSingleBytesAndAmongJunk) {
  Connect();
  intptr_t handle = 0;
  ASSERT_EQ(CALL(GetKeyEventHandle, &handle), kDone);
  pollfd event{static_cast<int>(handle), POLLIN, 0};
  EXPECT_EQ(poll(&event, 1, 0), 0);
  // The pauses make the packets arrive in pieces, which the library must put together again.
  for (const char byte : TestServer::Keys("AB")) {
    server.Send({byte});
    std::this_thread::sleep_for(1ms);
  }
  EXPECT_EQ(poll(&event, 1, TestServer::kPatience), 1);
  // Each is framed correctly but holds no valid keys, and wherever a key could be mistaken it is
  // X. One X in the result would show that junk was accepted.
  for (const std::string& junk :
       {""s, "\0\0\0\0\1"s, "\0\0\0\0\2\1\0X"s, "\2\0\0\0\1\1\0X"s, "\1"s, "\0\0\0\0\1\1\0X"s + std::string(9000, 1)})
    server.Send(TestServer::Framed(junk));
  // The second payload has an X behind its only key, which must be left out. Both come after the
  // junk and so show that the stream is still in step.
  server.Send(TestServer::Framed("\0\0\0\0\1\xFF\0C"s) + TestServer::Framed("\0\0\0\0\1\1\0DX"s));
  EXPECT_EQ(TakeKeys(4), "ABCD");

  // Sends 4 * 200 + 255 = 1055 keys, of which the newest 1023 stay. The 32 oldest are lost, which
  // leaves 200 - 32 = 168 times "a".
  for (const char code : "abcde"s) server.Send(TestServer::Keys(std::string(code == 'e' ? 255 : 200, code)));
  EXPECT_EQ(TakeKeys(1023), std::string(168, 'a') + std::string(200, 'b') + std::string(200, 'c') +
                                std::string(200, 'd') + std::string(255, 'e'));
}

TEST_F(Dravlink, FindsAServerThatComesLateAndOneThatComesBack) {
  Load();
  ASSERT_EQ(CALL(Init), kDone);
  for (int life = 0; life < 3; ++life) {
    // No Dravlink_CLS has been called, so there is no screen to repeat, and this text must not
    // reach the next server.
    EXPECT_EQ(CALL(WriteTextA, "LOST"), kDone);
    ASSERT_TRUE(server.Listen());
    ASSERT_TRUE(server.Accept()) << "without any write";
    // The second packet is cut after 9 bytes. The piece must be forgotten with the connection, or
    // it would spoil the first key of the next life.
    server.Send(TestServer::Keys("K") + TestServer::Keys("HALF").substr(0, 9));
    EXPECT_EQ(TakeKeys(1), "K");
    CALL(WriteTextA, "SEEN");
    EXPECT_EQ(TextOf(server.Next()), "SEEN");
    server.Close();
  }
}

TEST_F(Dravlink, AServerThatIsNewGetsThePresentScreenOnce) {
  Load();
  ASSERT_EQ(CALL(Init), kDone);
  // The second round clears the screen of the first, so BEFORE must not be repeated.
  for (const char* text : {"BEFORE", "PRESENT"}) CALL(CLS, 0), CALL(WriteTextA, text), CALL(SYNC, 0);
  for (int life = 0; life < 2; ++life) {
    ASSERT_TRUE(server.Listen() && server.Accept());
    EXPECT_EQ(server.Next(), kClear);
    EXPECT_EQ(TextOf(server.Next()), "PRESENT");
    EXPECT_EQ(server.Next(), kSync);
    // Waits a little to show that nothing is sent twice.
    EXPECT_EQ(server.Next(200), std::nullopt);
    server.Close();
  }
}

TEST_F(Dravlink, AServerThatStopsReadingHoldsNoCallForLongAndIsServedAgain) {
  Connect();
  const std::string line(254, 'x');
  int held = 0;
  // The server accepts but never reads, so more than 2.5 MB fill the buffers until a call has to
  // wait.
  for (int call = 0; call < 10'000; ++call) {
    const auto before = Clock::now();
    CALL(WriteTextA, line.c_str());
    ASSERT_LT(Clock::now() - before, 5s);
    // Adds 1 for a call that took longer than 900 ms. At least one must wait, or the test has not
    // filled the buffers.
    held += Clock::now() - before > 900ms;
  }
  EXPECT_THAT(held, testing::AllOf(testing::Ge(1), testing::Le(10)))
      << "once for each client that the server lets wait";
  // Each try accepts a waiting client, if any, and sends a new SYNC, until one arrives.
  EXPECT_TRUE(Eventually([&] {
    server.Accept(0);
    CALL(SYNC, 0);
    return server.Next(20) == kSync;
  }));
}

TEST_F(Dravlink, ANewInitTakesAnotherHost) {
  Connect();
  CALL(Destroy);
  const std::string host(33, 'H');  // the longest
  // Written while the library is loaded, so the next Init must take the host afresh. The host of
  // another section must be ignored, and blanks, case, quotes and CR LF must not matter.
  Configure("[Other]\nHost=X\n[ baseserver ]\r\n host = \"" + host + "\"\r\n");
  TestServer other;
  ASSERT_TRUE(other.Listen("\\\\" + host + "\\pipe\\CDU_COMM"));
  CALL(Init), CALL(SYNC, 0);
  ASSERT_TRUE(other.Accept());
  EXPECT_EQ(other.Next(), kSync);
  EXPECT_FALSE(server.Send("x")) << "the old pipe is closed";
}

TEST_F(Dravlink, ResendsTheNewestTextUntilItIsEchoedTwiceOrTheScreenIsCleared) {
  Connect("[send etiquette]\nResendEnabled=1\nResendInterval=100000\n");
  // Packets go out by rising X, so the text at the highest X so far ends a pass.
  uint16_t x = 0;
  // The latest packet with the text A, kept so that it can be echoed byte for byte.
  std::string kept;
  // Writes a text at a new highest X and collects what arrives before it: the older texts that
  // were sent again. A payload that does not come ends the loop too.
  const auto pass = [&](const std::string& text) {
    std::set<std::string> texts;
    CALL(SetTextPositionX, ++x), CALL(WriteTextA, text.c_str());
    for (auto payload = server.Next(); payload && TextOf(payload) != text; payload = server.Next()) {
      texts.insert(TextOf(payload));
      if (TextOf(payload) == "A") kept = *payload;
    }
    return texts;
  };
  // The key travels behind the echo on the same connection. Once it has been taken, the library
  // has handled the echo.
  const auto echo = [&] {
    server.Send(TestServer::Framed(kept) + TestServer::Keys("K"));
    TakeKeys(1);
  };
  // Both texts go to the same position, so A takes the place of OLD, which must not come in a
  // later pass.
  CALL(WriteTextA, "OLD"), CALL(WriteTextA, "A");
  pass("B");
  echo();
  // After a single echo A is still sent again.
  EXPECT_THAT(pass("C"), testing::ElementsAre("A", "B"));
  echo();
  CALL(SYNC, 0);
  while (server.Next().value_or(kSync) != kSync) continue;
  // The result is not checked; only the pass after it has to be free of A.
  pass("D");
  EXPECT_THAT(pass("E"), testing::ElementsAre("B", "C", "D"));

  CALL(CLS, 0);
  while (server.Next().value_or(kClear) != kClear) continue;
  // The drained queue ends at the clearing, so any older text found now would have been sent after
  // it.
  EXPECT_THAT(pass("F"), testing::IsEmpty());
  const auto before = Clock::now();
  CALL(Destroy);
  // Destroy must not wait for the long interval to pass.
  EXPECT_LT(Clock::now() - before, 10s);
}

TEST_F(Dravlink, ResendModeLosesNoTextHoweverShortItsLife) {
  Connect("[send etiquette]\nResendEnabled=1\nResendInterval=0\n");
  // Every text has its own X, so none replaces another, and they must arrive in order and once
  // each.
  for (uint16_t x = 0; x < 100; ++x) CALL(SetTextPositionX, x), CALL(WriteTextA, std::to_string(x).c_str());
  for (int x = 0; x < 100; ++x) ASSERT_EQ(TextOf(server.Next()), std::to_string(x));
  EXPECT_EQ(server.Next(100), std::nullopt);
}

TEST_F(Dravlink, LogsFromLoadToUnload) {
  TestServer log;
  // The log needs its server before the load, because loading already writes a line.
  ASSERT_TRUE(log.Listen(R"(\\LOGS\pipe\MAIN)"));
  Connect("[Log]\nLogging=1\nLogPipeName=MAIN\nLogHost=LOGS\n");
  CALL(SetFontColor, 0xFFBB00);
  // No Dravlink_Destroy here: the lines about it show that unloading does the same work.
  Unload();
  ASSERT_TRUE(log.Accept());
  for (const std::string line : {"$$LOGNAME=Dravlink main log", "Dravlink.dll loaded\n", "in Dravlink_Init(void).\n",
                                 "Dravlink_SetFontColor(dwFontColor=0x00FFBB00)\n", "in Dravlink_Destroy(void).",
                                 "Cleanup.\n", "Dravlink.dll unloaded\n", "disconnect"}) {
    // The log sends two bytes for each character and a closing zero, hence size + 1. Widening byte
    // by byte is enough for ASCII.
    const std::u16string wide(line.begin(), line.end());
    EXPECT_EQ(log.Next(), std::string(reinterpret_cast<const char*>(wide.c_str()), 2 * (wide.size() + 1)));
  }
}

TEST_F(Dravlink, StartsAndEndsUnderAFloodAndLeavesNoThread) {
  std::atomic<bool> end = false;
  ASSERT_TRUE(server.Listen());
  // Accepts, sends keys and echoes every packet while the library is started and stopped, and
  // renews its listening every 200 rounds. It uses the server, so it must be joined before the
  // fixture goes.
  std::thread flood([&] {
    for (int round = 1; !end; ++round) {
      server.Accept(round % 50 == 0 ? 1 : 0);
      server.Send(TestServer::Keys("KEYS"), 1);
      while (const auto payload = server.Next(0)) server.Send(TestServer::Framed(*payload), 1);
      if (round % 200 == 0) server.Listen();
    }
  });
  // Counted with the flood already running, so that only threads of the library can exceed it.
  const long threads = Threads();
  for (int load = 0; load < 4; ++load) {
    // Resending is off for the even loads and on for the odd ones.
    Load("[send etiquette]\nResendInterval=20\nResendEnabled=" + std::to_string(load % 2));
    for (int round = 0; round < 5; ++round) {
      // In the first round there is nothing to destroy and the call is refused. The last Init has
      // no Destroy, which leaves the ending to Unload.
      CALL(Destroy), CALL(Init);
      intptr_t handle = 0;
      CALL(GetKeyEventHandle, &handle);
      for (uint16_t x = 0; x < 40; ++x) CALL(SetTextPositionX, x), CALL(WriteTextA, "TEXT"), CALL(GetKeyCode);
      EXPECT_TRUE(Eventually([&] { return CALL(GetKeyNum) > 0; }));
      CALL(CLS, 0);
    }
    Unload();
    EXPECT_TRUE(Eventually([&] { return Threads() <= threads; }));
    // RTLD_NOLOAD loads nothing and gives null only when the library is no longer in memory, so
    // this proves that it was really unloaded.
    EXPECT_EQ(dlopen((folder.Path() / "beside/libdravlink.so").c_str(), RTLD_NOW | RTLD_NOLOAD), nullptr);
  }
  end = true;
  // Destroying a thread that has not been joined ends the program. The checks since its start are
  // therefore EXPECT_, which do not leave the test early.
  flood.join();
}

}  // namespace
}  // namespace dravlink
