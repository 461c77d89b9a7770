/*
 * Drives a serial port through a descriptor that never blocks. Opening goes in stages: the name
 * becomes a device path, the device is opened and locked, the settings text is turned into a
 * termios, and that is applied and read back. The first stage that fails decides the step
 * returned, with its reason left in errno. Writing and draining run against a deadline that grows
 * with the number of bytes, while reading takes only what has already arrived.
 */
#include <fcntl.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <termios.h>
#include <unistd.h>

#include <cerrno>
#include <charconv>
#include <map>

#include "platform/files.h"
#include "platform/serial.h"
#include "platform/text.h"
#include "platform/wait_posix.h"

namespace platform {
namespace {

constexpr tcflag_t kFormat = CSIZE | PARENB | PARODD | CSTOPB;

int Number(std::string_view digits) {  // 0 for anything else
  int number = 0;
  const char* const end = digits.data() + digits.size();
  // The whole text must be digits: "12x" gives 0. On overflow from_chars also stops at the end,
  // but leaves number at its 0.
  return std::from_chars(digits.data(), end, number).ptr == end ? number : 0;
}

std::string Device(std::string name) {
  if (name.ends_with(':')) name.pop_back();
  if (const std::string mapped = Mapped(name); !mapped.empty()) return mapped;
  constexpr std::string_view kPrefix = "COM";
  const int number = Upper(name).starts_with(kPrefix) ? Number(name.substr(kPrefix.size())) : 0;
  // Ports count from 1 and devices from 0, so "COM3" becomes /dev/ttyS2. The empty path for other
  // names makes open fail.
  return number > 0 ? "/dev/ttyS" + std::to_string(number - 1) : "";
}

bool TakeSettings(const std::string& settings, termios& line) {
  const std::map<int, speed_t> speeds{{300, B300},     {600, B600},       {1200, B1200},    {2400, B2400},
                                      {4800, B4800},   {9600, B9600},     {19200, B19200},  {38400, B38400},
                                      {57600, B57600}, {115200, B115200}, {230400, B230400}};
  const std::map<char, tcflag_t> parities{{'N', 0}, {'E', PARENB}, {'O', PARENB | PARODD}},
      sizes{{'5', CS5}, {'6', CS6}, {'7', CS7}, {'8', CS8}}, stops{{'1', 0}, {'2', CSTOPB}};
  // Without a comma this is the full length, so that the substr below gives "" where npos would
  // make it throw.
  const size_t comma = std::min(settings.find(','), settings.size());
  const auto speed = speeds.find(Number(settings.substr(0, comma)));
  const std::string format = Upper(settings.substr(comma));  // ",N,8,1"
  if (speed == speeds.end() || format.size() != 6 || format[2] != ',' || format[4] != ',' ||
      !parities.contains(format[1]) || !sizes.contains(format[3]) || !stops.contains(format[5])) {
    errno = EINVAL;
    return false;
  }
  cfmakeraw(&line);
  line.c_iflag &= ~static_cast<tcflag_t>(IXON | IXOFF | IXANY);
  // The size is a field, not a single flag: CS7 set on top of the CS8 that cfmakeraw leaves would
  // still read as CS8.
  line.c_cflag &= ~(kFormat | CRTSCTS);
  line.c_cflag |= CLOCAL | CREAD | parities.at(format[1]) | sizes.at(format[3]) | stops.at(format[5]);
  cfsetspeed(&line, speed->second);
  return true;
}

// The system reports success when it has taken any one of the settings.
bool Apply(int descriptor, const termios& line) {
  termios taken{};
  if (tcsetattr(descriptor, TCSANOW, &line) != 0 || tcgetattr(descriptor, &taken) != 0) return false;
  if ((taken.c_cflag & kFormat) == (line.c_cflag & kFormat) && cfgetospeed(&taken) == cfgetospeed(&line)) return true;
  // No call has failed here, so errno needs a reason of its own.
  errno = EINVAL;
  return false;
}

// 100 bytes get 0.101 s; the extra one leaves 1 ms even for none.
Deadline TimeFor(size_t bytes) {
  return Deadline(0.001 * static_cast<double>(bytes + 1));
}

}  // namespace

Port::Step Port::Open(const std::string& name, const std::string& settings) {
  Close();
  descriptor = open(Device(name).c_str(), O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
  if (descriptor < 0) return Step::open;
  const Step reached = Prepare(settings);
  if (reached == Step::done) return reached;
  // close may overwrite errno, which has to reach the caller.
  const int failure = errno;
  close(descriptor);
  descriptor = -1;
  errno = failure;
  return reached;
}

Port::Step Port::Prepare(const std::string& settings) {
  termios line{};
  // The terminal's own exclusive mode does not keep root out; the lock does.
  if (tcgetattr(descriptor, &line) != 0 || flock(descriptor, LOCK_EX | LOCK_NB) != 0) return Step::open;
  if (!TakeSettings(settings, line)) return Step::settings;
  if (!Apply(descriptor, line)) return Step::apply;
  // Last, because the cleanup in Open does not take this mode back; Close does.
  ioctl(descriptor, TIOCEXCL);
  return Step::done;
}

bool Port::Gone() const {
  // poll reports hangups and errors without being asked, and skips a negative descriptor, so a
  // closed port is not gone.
  pollfd state{descriptor, 0, 0};
  return poll(&state, 1, 0) == 1 && (state.revents & (POLLHUP | POLLERR)) != 0;
}

size_t Port::Write(std::string_view bytes) {
  const auto put = [this](const char* from, size_t count) { return write(descriptor, from, count); };
  return TimeFor(bytes.size()).PutAll(descriptor, bytes, put);
}

std::string Port::Read(size_t most) {
  std::string bytes(most, 0);
  const ssize_t count = read(descriptor, bytes.data(), most);
  bytes.resize(count > 0 ? static_cast<size_t>(count) : 0);
  return bytes;
}

// Not by tcdrain, which waits for ever on an adapter that hangs.
void Port::Drain() {
  const auto waiting = [this] {
    int count = 0;
    // A failing query counts as an empty queue, which ends the wait when the device has vanished.
    return ioctl(descriptor, TIOCOUTQ, &count) == 0 ? static_cast<size_t>(count) : 0;
  };
  constexpr useconds_t kLookAgain = 1000;
  for (const Deadline end = TimeFor(waiting()); waiting() > 0 && end.Left() > 0;) usleep(kLookAgain);
}

void Port::Close() {
  // Makes a second call harmless: Open and the destructor call this in any state.
  if (descriptor < 0) return;
  ioctl(descriptor, TIOCNXCL);
  close(descriptor);
  descriptor = -1;
}

}  // namespace platform
