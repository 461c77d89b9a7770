#include "cleaner/cleaner.h"

#include <cmath>
#include <sstream>
#include <vector>

#include "platform/clock.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/process.h"
#include "platform/text.h"
#include "platform/trust.h"

namespace {

// The files and updates of this program. Those of the family's other programs join them here.
constexpr const char* kCachedFiles[] = {"mcdu.dat"};

struct Update {
  const char* keyword;
  const char* file;
  const char* program;
};
constexpr Update kUpdates[] = {{"mcduupd", "mcdu.upd", "mcdu.exe"}};

void WaitSeconds(double seconds) {
  const float start = platform::SecondsOfDay();
  while (std::abs(start - platform::SecondsOfDay()) < seconds) {
    platform::RunPending();
    platform::WaitEvent(0.1);
  }
}

bool FileHasData(const std::string& path) {
  return !path.empty() && platform::Length(path) > 0;
}

void Trace(const std::string& text) {
  platform::TextOut log;
  if (log.Open("cleaner.log", true)) log.Line(platform::DateText() + " " + platform::TimeText() + " " + text);
}

// The key that updates must be signed for, found as the program itself finds it: the last such line counts.
std::string UpdateKey() {
  constexpr std::string_view kName = "updatekey=";
  platform::TextIn file;
  if (!file.Open("mcdu.ini")) return "";
  std::string key;
  for (std::string line; file.Line(line);) {
    line = platform::Lower(line);
    std::erase(line, ' ');
    if (line.starts_with(kName)) key = line.substr(kName.size());
  }
  return key;
}

void Install(const Update& update) {
  const std::optional<std::string> program = platform::Signed(update.file, UpdateKey());
  if (!program) return Trace(std::string(update.file) + " not installed: no valid signature");
  WaitSeconds(4);
  // In one step: until the new program stands complete in its place, the old one does.
  if (!platform::SaveProgram(update.program, *program))
    return Trace(std::string(update.program) + " could not be replaced");
  WaitSeconds(4);
  platform::Delete(update.file);
  platform::Delete(std::string(update.file) + ".sig");
  platform::Start({update.program});
}

std::vector<std::string> Words(const std::string& line) {
  std::istringstream in(line);
  std::vector<std::string> words;
  for (std::string word; in >> word;) words.push_back(word);
  return words;
}

}  // namespace

void Clean(const std::string& commandLine) {
  const std::string command = platform::Lower(commandLine);
  WaitSeconds(3);
  for (const char* file : kCachedFiles) platform::Delete(file);
  for (const Update& update : kUpdates)
    if (command == update.keyword && FileHasData(update.file)) Install(update);
  if (command.find("copy") == std::string::npos) return;
  WaitSeconds(3);
  platform::Start(Words(commandLine));
  WaitSeconds(3);
}
