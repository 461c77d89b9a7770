#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <utility>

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
  platform::EndRequested();  // listens from the first call on
  process = fork();
  if (process != 0) return process > 0;
  prctl(PR_SET_PDEATHSIG, SIGTERM);
  execv(pointers[0], pointers.data());
  _exit(kNoProgram);
}

std::optional<int> Companion::Ended() {
  if (process == 0) return {};
  if (platform::EndRequested() && !std::exchange(asked, true)) kill(process, SIGTERM);
  int status = 0;
  if (waitpid(process, &status, WNOHANG) != process) return {};
  process = 0;
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

}  // namespace simulator
