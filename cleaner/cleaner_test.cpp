/*
 * Runs Clean in a folder of its own, with a clock set by hand and program starts recorded instead
 * of made. The constructor lays out an old program, an update and the settings with the public
 * key; a test signs or alters the update, calls Clean, and looks at the files and the recorded
 * starts.
 */
#include "cleaner/cleaner.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "platform/clock.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/process.h"
#include "platform/test_folder.h"
#include "platform/trust.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Cleaner : public testing::Test {
 protected:
  Cleaner() {
    // 43200 is noon, far from midnight, where the seconds of the day that WaitSeconds compares
    // start over.
    platform::ByHand({2026, 5, 1}, 43200);
    platform::Recorders recorders;
    recorders.start = [this](const std::vector<std::string>& words) {
      started.push_back(words);
      return true;
    };
    platform::Record(recorders);
    Write("mcdu.exe", "old program");
    Write("mcdu.upd", "new program");
    // Blanks and capitals are deliberate: UpdateKey has to find the line in spite of them.
    Write("mcdu.ini", "[User]\n UpdateKey = " + platform::PublicKey(key) + " \r\n");
  }
  ~Cleaner() override {
    // The recorder points to this object and must not outlive it.
    platform::Record({});
    platform::ByClock();
  }

  static void Write(const char* name, const std::string& bytes) { std::ofstream(name) << bytes; }
  static std::string Read(const char* name) {
    std::ifstream in(name);
    return {std::istreambuf_iterator<char>(in), {}};
  }

  platform::TestFolder folder;
  const std::string key = platform::NewSecretKey();
  std::vector<std::vector<std::string>> started;
};

TEST_F(Cleaner, ASignedUpdateTakesTheProgramsPlaceAndStarts) {
  platform::Sign("mcdu.upd", key);
  Clean("MCDUUPD");
  EXPECT_EQ(Read("mcdu.exe"), "new program");
  EXPECT_EQ(platform::Length("mcdu.upd"), -1);
  EXPECT_THAT(started, ElementsAre(ElementsAre("mcdu.exe")));
}

TEST_F(Cleaner, AnUpdateThatChangedAfterItWasSignedChangesNothing) {
  platform::Sign("mcdu.upd", key);
  Write("mcdu.upd", "bad program");
  Clean("mcduupd");
  EXPECT_EQ(Read("mcdu.exe"), "old program");
  EXPECT_EQ(Read("mcdu.upd"), "bad program");
  EXPECT_THAT(started, IsEmpty());
  EXPECT_GT(platform::Length("cleaner.log"), 0);
}

TEST_F(Cleaner, AnUpdateThatIsExchangedAfterItsCheckIsInstalledAsItWas) {
  namespace fs = std::filesystem;
  platform::Sign("mcdu.upd", key);
  fs::permissions("mcdu.upd", fs::perms{0666});
  fs::permissions("mcdu.exe", fs::perms{0775});
  platform::Timer exchange([] { Write("mcdu.upd", "bad program"); });
  // Falls between check and replacement: Clean waits 3 s, checks the signature, then waits until
  // second 7. What is installed must be the bytes that were checked.
  exchange.Interval(5000);
  exchange.Enable(true);
  Clean("mcduupd");
  EXPECT_EQ(Read("mcdu.exe"), "new program");
  // Neither the update's 0666 nor the old program's 0775 carries over.
  EXPECT_EQ(fs::status("mcdu.exe").permissions(), fs::perms{0755});
}

TEST_F(Cleaner, CachedFilesGoWhateverTheCommandLineSays) {
  Write("mcdu.dat", "cached");
  // Neither equals the keyword nor contains "copy".
  Clean("mcduupd now");
  EXPECT_EQ(platform::Length("mcdu.dat"), -1);
  EXPECT_EQ(Read("mcdu.exe"), "old program") << "the keyword stands alone";
}

TEST_F(Cleaner, ACopyCommandIsStartedWordByWordInItsOwnCase) {
  // The "copy" inside "xcopy" is enough, and the semicolon stays part of its word.
  Clean("xcopy From;rm To");
  EXPECT_THAT(started, ElementsAre(ElementsAre("xcopy", "From;rm", "To")));
}

}  // namespace
