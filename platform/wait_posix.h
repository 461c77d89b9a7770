// Waiting for a descriptor that never blocks by itself. For the layer's own *_posix.cpp.
#pragma once

#include <poll.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdint>
#include <string_view>

namespace platform {

// A moment in real time, also while a test moves the clock by hand.
class Deadline {
 public:
  explicit Deadline(double seconds)
      : end(Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(seconds))) {}

  int Left() const {  // ms
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now()).count();
    return static_cast<int>(std::max<int64_t>(left, 0));
  }

  // Until the descriptor is ready for POLLIN or POLLOUT, or has failed. false: the time is over.
  bool Await(int descriptor, short event) const {
    pollfd waiting{descriptor, event, 0};
    int ready = 0;
    do ready = poll(&waiting, 1, Left());
    while (ready < 0 && errno == EINTR);
    if (ready == 0) errno = ETIMEDOUT;
    return ready > 0;
  }

  // Hands the bytes to `put`, which works like write, and returns how many it took. When that is not all, errno tells
  // why: ETIMEDOUT when the time is over.
  template <typename Put>
  size_t PutAll(int descriptor, std::string_view bytes, Put put) const {
    size_t done = 0;
    while (done < bytes.size()) {
      const auto count = put(bytes.data() + done, bytes.size() - done);
      if (count > 0) {
        done += static_cast<size_t>(count);
      } else if (count < 0 && errno != EAGAIN && errno != EINTR) {
        break;
      } else if (Left() == 0 || !Await(descriptor, POLLOUT)) {
        errno = ETIMEDOUT;
        break;
      }
    }
    return done;
  }

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point end;
};

}  // namespace platform
