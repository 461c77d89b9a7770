#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "platform/process.h"
#include "simulator/companion.h"

namespace simulator {
namespace {

constexpr int kNoProgram = 127;  // as a shell has it

// Of this process.
std::vector<int> Children() {
  std::vector<int> children;
  std::ifstream list("/proc/thread-self/children");
  for (int child; list >> child;) children.push_back(child);
  return children;
}

}  // namespace

bool Companion::Start(const std::vector<std::string>& words) {
  std::vector<char*> pointers;
  for (const std::string& word : words) pointers.push_back(const_cast<char*>(word.c_str()));
  pointers.push_back(nullptr);
  if (access(pointers[0], X_OK) != 0) return false;
  platform::EndRequested();  // listens from the first call on
  // A program that replaces itself leaves the new one to this process, which then goes on with it.
  prctl(PR_SET_CHILD_SUBREAPER, 1);
  process = fork();
  if (process != 0) return process > 0;
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  execv(pointers[0], pointers.data());
  _exit(kNoProgram);
}

std::optional<int> Companion::Ended() {
  if (process == 0) return {};
  if (platform::EndRequested()) {
    for (const int child : Children())
      if (asked.insert(child).second) kill(child, SIGTERM);
  }
  int status = 0, ended = 0;
  while ((ended = waitpid(-1, &status, WNOHANG)) > 0) {
    if (ended == process) code = WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
  }
  if (ended == 0) return {};  // one is left
  process = 0;
  return code;
}

}  // namespace simulator
