#include <fcntl.h>
#include <poll.h>
#include <signal.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <utility>

#include "platform/files.h"
#include "platform/loop.h"
#include "platform/process.h"
#include "platform/text.h"

extern "C" {  // the header of Debian 12 forgets it
#include <sys/pidfd.h>
}

namespace platform {
namespace {

constexpr int kEndWait = 2000;  // milliseconds for a program to end after each signal

Recorders recorders;
std::function<void()> switchOffComputer;
std::map<int, bool> lockLights;
// The system frees a lock when any descriptor of its file is closed, so these stay open until the process ends.
std::map<std::string, int> heldLocks;

std::string LockFile(const std::string& name) {
  const std::string folder = RunFolder();
  return folder.empty() ? "" : folder + '/' + ToUtf8(Lower(name)) + ".lock";
}

struct flock WholeFile() {
  struct flock range {};
  range.l_type = F_WRLCK;
  range.l_whence = SEEK_SET;
  return range;
}

// Replaces this process, a fresh copy of the caller. Only calls that are safe beside other threads.
[[noreturn]] void Become(char* const* words, int report) {
  signal(SIGPIPE, SIG_DFL);
  execvp(words[0], words);
  const int failure = errno;
  (void)!write(report, &failure, sizeof failure);
  _exit(127);
}

// Starts a program that lives on by itself: the process between it and this one ends at once, so that the system takes
// care of it and no dead entry stays behind.
bool Launch(const std::vector<std::string>& words) {
  std::vector<char*> pointers;
  for (const std::string& word : words) pointers.push_back(const_cast<char*>(word.c_str()));
  pointers.push_back(nullptr);
  int report[2];
  if (pipe2(report, O_CLOEXEC) != 0) return false;
  const pid_t between = fork();
  if (between == 0) {
    setsid();
    const pid_t program = fork();
    if (program == 0) Become(pointers.data(), report[1]);
    _exit(program < 0 ? 1 : 0);
  }
  const int forkFailure = errno;
  close(report[1]);
  int status = 1, failure = 0;
  if (between > 0) waitpid(between, &status, 0);
  // Ends without a byte as soon as the program has taken over.
  const bool failed = read(report[0], &failure, sizeof failure) > 0;
  close(report[0]);
  if (!failed && status == 0) return true;
  errno = failed ? failure : between < 0 ? forkFailure : EAGAIN;
  return false;
}

// The runs of "lp" that have not ended. One may take as long as its server does, so a timer looks after them.
class PrintJobs {
 public:
  PrintJobs() { timer.Interval(kLookInterval); }

  bool Begin(std::string printer, int page, std::function<void()> refused) {
    char program[] = "lp", option[] = "-d";
    char* const words[] = {program, option, printer.data(), nullptr};
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, page, STDIN_FILENO);
    pid_t id = 0;
    errno = posix_spawnp(&id, program, &actions, nullptr, words, environ);
    const bool started = errno == 0;
    posix_spawn_file_actions_destroy(&actions);
    if (!started) return false;
    running[id] = std::move(refused);
    timer.Enable(true);
    return true;
  }

 private:
  static constexpr int kLookInterval = 100;  // ms

  void TakeOneThatEnded() {
    for (const auto& job : running) {
      int status = 0;
      if (waitpid(job.first, &status, WNOHANG) == 0) continue;
      const auto ended = running.extract(pid_t{job.first});
      timer.Enable(!running.empty());
      if (status != 0) ended.mapped()();
      return;
    }
  }

  std::map<pid_t, std::function<void()>> running;
  Timer timer{[this] { TakeOneThatEnded(); }};
};

// Programs that arrive as plain files lack the right to execute; here the name alone makes a program.
void AllowToRun(const std::string& native) {
  struct stat state;
  if (Same(std::filesystem::path(native).extension().native(), ".exe") && stat(native.c_str(), &state) == 0 &&
      !(state.st_mode & S_IXUSR)) {
    chmod(native.c_str(), (state.st_mode & 0777) | S_IXUSR);
  }
}

}  // namespace

std::string CommandLine() {
  std::ifstream file("/proc/self/cmdline", std::ios::binary);
  std::string line, word;
  std::getline(file, word, '\0');  // the program
  while (std::getline(file, word, '\0')) {
    if (!line.empty()) line += ' ';
    line += NameFromUtf8(word);
  }
  return line;
}

int ProcessId() {
  return getpid();
}

std::string ExecutableName() {
  std::error_code error;
  std::string name = std::filesystem::read_symlink("/proc/self/exe", error).filename().native();
  constexpr std::string_view kReplaced = " (deleted)";  // added by the system when an update took the file's place
  if (name.ends_with(kReplaced)) name.resize(name.size() - kReplaced.size());
  name.resize(std::min(name.size(), name.rfind('.')));
  return NameFromUtf8(name);
}

std::string ComputerName() {
  char name[256] = {};
  gethostname(name, sizeof name - 1);
  const std::string label = name;
  return Upper(label.substr(0, std::min<size_t>(label.find('.'), 15)));
}

std::string RunFolderPlace() {
  const char* const parent = std::getenv("XDG_RUNTIME_DIR");
  return parent && *parent ? std::string(parent) + "/mcdu" : "/tmp/mcdu-" + std::to_string(geteuid());
}

std::string RunFolder() {
  const std::string folder = RunFolderPlace();
  struct stat state;
  if (mkdir(folder.c_str(), 0700) != 0 && errno != EEXIST) return "";
  if (lstat(folder.c_str(), &state) != 0) return "";
  if (S_ISDIR(state.st_mode) && state.st_uid == geteuid()) {
    if ((state.st_mode & 0777) == 0700 || chmod(folder.c_str(), 0700) == 0) return folder;
  }
  errno = EPERM;
  return "";
}

bool Alone(const std::string& name) {
  const std::string path = LockFile(name);
  if (path.empty()) return false;
  if (heldLocks.contains(path)) return true;
  const int file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0600);
  if (file < 0) return false;
  struct flock range = WholeFile();
  if (fcntl(file, F_SETLK, &range) != 0) {
    const int failure = errno;
    close(file);
    errno = failure;
    return false;
  }
  heldLocks[path] = file;
  return true;
}

int Running(const std::string& name) {
  const std::string path = LockFile(name);
  if (heldLocks.contains(path)) return getpid();
  const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return 0;
  struct flock range = WholeFile();
  const bool known = fcntl(file, F_GETLK, &range) == 0 && range.l_type != F_UNLCK;
  close(file);
  return known ? range.l_pid : 0;
}

bool TakeFolder() {
  static int taken = -1;  // a lock on the folder itself needs no file in it
  if (taken >= 0) return true;
  const int folder = open(".", O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (flock(folder, LOCK_EX | LOCK_NB) == 0) {
    taken = folder;
    return true;
  }
  const bool free = errno != EWOULDBLOCK;  // some network disks know no locks
  close(folder);
  return free;
}

void Stop(int id) {
  // 0 and below would mean whole groups of processes.
  const int process = id > 0 ? pidfd_open(id, 0) : -1;
  if (process < 0) return;
  for (const int order : {SIGTERM, SIGKILL}) {
    pollfd ended{process, POLLIN, 0};
    if (pidfd_send_signal(process, order, nullptr, 0) != 0 || poll(&ended, 1, kEndWait) > 0) break;
  }
  close(process);
}

bool Start(const std::vector<std::string>& words) {
  if (recorders.start) return recorders.start(words);
  if (words.empty()) return false;
  std::vector<std::string> native;
  for (const std::string& word : words) native.push_back(ToUtf8(word));
  if (Length(words[0]) >= 0) {
    native[0] = Native(words[0]);
    if (native[0].find('/') == std::string::npos) native[0] = "./" + native[0];
    AllowToRun(native[0]);
  } else if (words[0].find_first_of("\\/") != std::string::npos) {
    errno = ENOENT;
    return false;
  }
  return Launch(native);
}

void End() {
  if (recorders.end) recorders.end();
  CloseAll();
  std::_Exit(0);
}

bool EndRequested() {
  static volatile sig_atomic_t requested = 0;
  static const bool listening = [] {
    for (const int request : {SIGTERM, SIGINT, SIGHUP}) signal(request, [](int) { requested = 1; });
    return true;
  }();
  return listening && requested != 0;
}

void PowerOff() {
  if (recorders.powerOff) {
    recorders.powerOff();
  } else if (switchOffComputer) {
    switchOffComputer();
  }
}

void ArmPowerOff(std::function<void()> switchOff) {
  switchOffComputer = std::move(switchOff);
}

bool LockLight(int code) {
  return lockLights[code];
}

void SetLockLight(int code, bool on) {
  lockLights[code] = on;
}

std::string PrinterName() {
  const char* const name = std::getenv("PRINTER");
  return NameFromUtf8(name ? name : "");
}

bool Print(const std::string& text, std::function<void()> refused) {
  if (recorders.print) return recorders.print(text);
  const std::string printer = PrinterName();
  const int page = printer.empty() ? -1 : memfd_create("page", MFD_CLOEXEC);
  if (page < 0) return false;
  const std::string utf8 = ToUtf8(text);
  static PrintJobs jobs;
  const bool done = write(page, utf8.data(), utf8.size()) == static_cast<ssize_t>(utf8.size()) &&
                    lseek(page, 0, SEEK_SET) == 0 && jobs.Begin(ToUtf8(printer), page, std::move(refused));
  close(page);
  return done;
}

void Record(Recorders functions) {
  recorders = std::move(functions);
}

}  // namespace platform
