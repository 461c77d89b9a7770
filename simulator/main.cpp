// Takes the place of a flight simulator: programs that look for its offset server find one simple aircraft here.
#include <algorithm>
#include <cstdio>

#include "data/magnetic_model.h"
#include "platform/clock.h"
#include "platform/process.h"
#include "platform/simlink.h"
#include "simulator/companion.h"
#include "simulator/console.h"
#include "simulator/log_port.h"
#include "simulator/options.h"
#include "simulator/terminal.h"
#include "simulator/weather.h"

namespace {

using namespace simulator;

constexpr int64_t kMillisecond = 1'000'000;   // nanoseconds
constexpr int64_t kBeat = 50 * kMillisecond;  // between two movements of the aircraft

// Returns when the companion ends, with its exit code.
int Run(platform::Server& server, OffsetServer& offsets, Aircraft& aircraft, Companion& companion,
        const std::string& weatherFolder) {
  const auto carrier = [&](const std::string& client, char* data, size_t size) {
    return offsets.Carry(client, data, size);
  };
  Console console;
  std::string line;
  int64_t last = platform::Ticks();
  while (true) {
    // Measured anew after each Serve, so requests that are answered between two beats neither
    // shorten nor delay the next one.
    const int64_t left = last + kBeat - platform::Ticks();
    if (left > 0) {
      // The division cuts off, so 1 is added: with 0.4 ms left the wait is 1 ms and not 0, which
      // would make the loop spin until the beat is due.
      server.Serve(static_cast<int>(left / kMillisecond) + 1, carrier);
      continue;
    }
    const int64_t now = platform::Ticks();
    if (const std::optional<int> code = companion.Ended()) return *code;
    // The aircraft moves by the time that really passed, not by a fixed 50 ms: after a beat that
    // came 80 ms late in the loop's work, 0.13 s pass. So no simulated time is lost when the
    // computer is slow.
    aircraft.Pass(static_cast<double>(now - last) / 1e9);
    last = now;
    if (!weatherFolder.empty()) AnswerWeatherRequest(weatherFolder);
    while (console.Line(line)) {
      std::puts(Answer(line, offsets, aircraft).c_str());
      std::fflush(stdout);
    }
  }
}

}  // namespace

int main(int count, char** words) {
  Options options;
  // Set before the options are read, because --variation replaces it with one fixed value.
  options.start.variationAt = MagneticVariation;
  if (!ReadOptions({words + 1, words + count}, options)) {
    // ReadOptions has no case for --help. Standing last, it has no value and comes back as an
    // option that was not understood, which is how it is recognised here.
    if (options.notUnderstood == "--help") {
      std::fprintf(stderr, "%sWhile it runs, type:\n%s\n", kUsage, kTerminalHelp);
    } else {
      std::fprintf(stderr, "Not understood: %s. --help lists the options.\n", options.notUnderstood.c_str());
    }
    return 2;
  }
  platform::Server server;
  // Opened before the log port and the companion, so a second simulator ends here without having
  // started anything.
  if (!server.Open(1, "Simulator", options.window)) {
    if (platform::FindServer() != 0) {
      std::fputs("A simulator is running already. End that one first.\n", stderr);
    } else {
      std::fprintf(stderr, "The folder %s cannot be used. Does it belong to another user?\n",
                   platform::RunFolderPlace().c_str());
    }
    return 1;
  }
  LogPort log;
  if (options.logPort != 0 && !log.Open(options.logPort)) {
    std::fprintf(stderr, "Port %d is taken.\n", options.logPort);
    return 1;
  }
  OffsetServer offsets;
  offsets.mode = options.mode;
  Aircraft aircraft(offsets, options.start);
  // Runs for reads as well as writes, after the entry was carried out, so the offsets already hold
  // a written value when the aircraft obeys. The aircraft and the log are held by reference and
  // must live as long as requests are served.
  offsets.onRequest = [&](const Request& request) {
    aircraft.Obey(request);
    log.Write(ToText(request));
  };
  Companion companion;
  // Only now, with the server open and the aircraft in place, so that the program can find a
  // simulator as soon as it looks for one.
  if (!options.program.empty() && !companion.Start(options.program)) {
    std::fprintf(stderr, "%s cannot be started.\n", options.program[0].c_str());
    return 1;
  }
  return Run(server, offsets, aircraft, companion, options.weatherFolder);
}
