#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <system_error>

#include "platform/process.h"
#include "simulator/companion.h"

namespace simulator {
namespace {

constexpr int kNoProgram = 127;  // as a shell has it

}  // namespace

bool Companion::Start(const std::vector<std::string>& words) {
  std::vector<char*> pointers;
  for (const std::string& word : words) pointers.push_back(const_cast<char*>(word.c_str()));
  pointers.push_back(nullptr);
  if (access(pointers[0], X_OK) != 0) return false;
  folder = std::filesystem::canonical(pointers[0]).parent_path();
  platform::EndRequested();  // listens from the first call on
  // A program that replaces itself leaves the new one to this process, which then goes on with it.
  prctl(PR_SET_CHILD_SUBREAPER, 1);
  process = fork();
  if (process != 0) return process > 0;
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  execv(pointers[0], pointers.data());
  _exit(kNoProgram);
}

// The program until it has ended, and those of its folder: an update is installed by the programs there. Others that it
// has left behind, such as a session bus, live on by themselves.
std::set<int> Companion::Served() const {
  std::set<int> served;
  if (!code) served.insert(process);
  std::ifstream list(childList);  // also of those that others have left to this process
  for (int child; list >> child;)
    if (IsOfFolder(child)) served.insert(child);
  return served;
}

bool Companion::IsOfFolder(int child) const {
  std::error_code error;
  const std::filesystem::path file = std::filesystem::read_symlink("/proc/" + std::to_string(child) + "/exe", error);
  // One that has just ended may have left its successor. The next call knows.
  return error == std::errc::no_such_file_or_directory || file.parent_path() == folder;
}

std::optional<int> Companion::Ended() {
  if (process == 0) return {};
  int status = 0, ended = 0;
  while ((ended = waitpid(-1, &status, WNOHANG)) > 0) {
    if (ended == process) code = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
  }
  const std::set<int> served = Served();
  if (served.empty()) {
    process = 0;
    return code;
  }
  if (platform::EndRequested()) {
    for (const int child : served)
      if (asked.insert(child).second) kill(child, SIGTERM);
  }
  return {};
}

}  // namespace simulator
