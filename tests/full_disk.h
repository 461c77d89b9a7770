// While the object lives no file can grow beyond a few bytes, as on a full disk.
#pragma once

#include <signal.h>
#include <sys/resource.h>

class FullDisk {
 public:
  FullDisk() : handler(signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{100, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &usual);
    signal(SIGXFSZ, handler);
  }
  FullDisk(const FullDisk&) = delete;
  FullDisk& operator=(const FullDisk&) = delete;

 private:
  rlimit usual{};
  void (*handler)(int);
};
