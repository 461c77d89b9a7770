// For tests: an X11 display of their own, and other programs on it. Include it last: the macros of X11 take names that
// other headers use.
#pragma once

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <X11/Xlib.h>

#include <array>
#include <csignal>
#include <cstdint>
#include <cstdlib>
#include <string>
#include <utility>
#include <vector>

namespace platform {

// Seconds, for "timeout": ends a helper program that a crashed test has left behind. No test runs so long.
constexpr char kHelperLife[] = "1200";

// 0: the program is not installed. Its output goes to the descriptor, if there is one.
inline pid_t Spawn(std::vector<std::string> words, int output = -1) {
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
  if (output >= 0) posix_spawn_file_actions_adddup2(&actions, output, STDOUT_FILENO);
  posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
  pid_t id = 0;
  if (posix_spawnp(&id, arguments[0], &actions, nullptr, arguments.data(), environ) != 0) id = 0;
  posix_spawn_file_actions_destroy(&actions);
  return id;
}

inline void Terminate(pid_t id) {
  if (id == 0) return;
  kill(id, SIGTERM);
  waitpid(id, nullptr, 0);
}

inline bool Tool(std::vector<std::string> words) {
  words.insert(words.begin(), "xdotool");
  const pid_t id = Spawn(words);
  int result = -1;
  return id != 0 && waitpid(id, &result, 0) == id && result == 0;
}

inline bool Installed(const std::string& program) {
  const pid_t id = Spawn({program, "--version"});
  return id != 0 && waitpid(id, nullptr, 0) == id;
}

// An Xvfb that answers. DISPLAY names it while the object lives.
class TestDisplay {
 public:
  TestDisplay() {
    if (const char* display = std::getenv("DISPLAY")) before = display;
    // A number of its own: servers that look for a free one take it from each other while they start and end.
    const std::string display = ":" + std::to_string(1000 + getpid());
    setenv("DISPLAY", display.c_str(), 1);
    std::array<int, 2> pipe{};
    if (pipe2(pipe.data(), O_CLOEXEC) != 0) return;
    // Without -noreset it starts anew whenever its last client leaves, and turns away who comes meanwhile.
    server = Spawn({"timeout", kHelperLife, "Xvfb", display, "-displayfd", "1", "-screen", "0", "1280x1024x24",
                    "-nolisten", "tcp", "-noreset"},
                   pipe[1]);
    close(pipe[1]);
    char answer = 0;  // a line with its number
    while (read(pipe[0], &answer, 1) == 1 && answer != '\n') continue;
    close(pipe[0]);
  }
  ~TestDisplay() {
    End();
    before.empty() ? unsetenv("DISPLAY") : setenv("DISPLAY", before.c_str(), 1);
  }
  TestDisplay(const TestDisplay&) = delete;
  TestDisplay& operator=(const TestDisplay&) = delete;

  void End() { Terminate(std::exchange(server, 0)); }

 private:
  pid_t server = 0;
  std::string before;
};

// The window of another program.
class HostWindow {
 public:
  HostWindow() {
    XMapWindow(display, number);
    XSync(display, False);
  }
  ~HostWindow() { XCloseDisplay(display); }

  std::vector<::Window> Children() const {
    ::Window root = 0, parent = 0, *children = nullptr;
    unsigned count = 0;
    XQueryTree(display, number, &root, &parent, &children, &count);
    const std::vector<::Window> all(children, children + count);
    if (children) XFree(children);
    return all;
  }

  void GiveFocusTo(::Window other) const {
    XSetInputFocus(display, other, RevertToNone, CurrentTime);
    XSync(display, False);
  }

  bool HasFocus() const {
    ::Window focus = 0;
    int revert = 0;
    XGetInputFocus(display, &focus, &revert);
    return focus == number;
  }

  Display* const display = XOpenDisplay(nullptr);
  const uint32_t number = XCreateSimpleWindow(display, DefaultRootWindow(display), 200, 100, 800, 600, 0, 0, 0);
};

}  // namespace platform
