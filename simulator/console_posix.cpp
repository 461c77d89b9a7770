/*
 * Gathers typed bytes without blocking and hands out one line per call; further lines wait for the
 * next calls.
 */
#include <poll.h>
#include <unistd.h>

#include "simulator/console.h"

namespace simulator {

bool Console::Line(std::string& line) {
  pollfd input{STDIN_FILENO, POLLIN, 0};
  char bytes[256];
  while (open && poll(&input, 1, 0) > 0) {
    const ssize_t count = read(STDIN_FILENO, bytes, sizeof bytes);
    // At its end, input still polls as readable, so reading stops for good.
    open = count > 0;
    if (open) waiting.append(bytes, count);
  }
  const size_t end = waiting.find('\n');
  if (end == std::string::npos) return false;
  line = waiting.substr(0, end);
  waiting.erase(0, end + 1);
  return true;
}

}  // namespace simulator
