#include "dravlink/sender.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace dravlink {
namespace {

constexpr char kSection[] = "send etiquette";
constexpr int kUsualInterval = 2000, kShortestWait = 10;  // ms
constexpr uint32_t kEnoughEchoes = 2;
constexpr size_t kLongestScreen = 512;  // packets; more than one for each cell

uint32_t ThreadId() {
  return static_cast<uint32_t>(std::hash<std::thread::id>()(std::this_thread::get_id()));
}

}  // namespace

Sender::Sender(const IniFile& ini, CServerLink& link, MainLog& log)
    : link(link),
      log(log),
      ResendEnabled(ini.Number(kSection, "ResendEnabled", 0) != 0),
      ResendInterval(ini.Number(kSection, "ResendInterval", kUsualInterval)) {}

void Sender::Start() {
  running = true;
  if (ResendEnabled) thread = std::thread([this] { SenderThread(); });
}

void Sender::Stop() {
  running = false;
  if (thread.joinable()) {
    SenderWake.Set();
    thread.join();
  }
  const std::lock_guard lock(MapLock);
  PendingPackets.clear();
  screen.clear();
}

void Sender::Apply(const DisplayPacket& packet) {
  const std::string payload = Payload(packet);
  log.LogMain("Apply Wait[", ThreadId(), "]\n");
  std::unique_lock lock(MapLock);
  log.LogMain("Apply Entered[", ThreadId(), "]\n");
  KeepForScreen(payload);
  if (!ResendEnabled) {
    link.SendMessage(payload);
    return log.LogMain("Apply Left[", ThreadId(), "]\n");
  }
  PendingPackets[*KeyOf(payload)] = {payload, Clock::now()};
  log.LogMain("Apply Left\n");
  lock.unlock();
  SenderWake.Set();
}

void Sender::ClearScreen(bool flag) {
  const std::lock_guard lock(MapLock);
  PendingPackets.clear();
  screen = {Payload(Control::clearScreen, flag)};
  screenOpening = link.Openings();
  link.SendMessage(screen.front());
}

void Sender::Sync(bool flag) {
  const std::string payload = Payload(Control::sync, flag);
  const std::lock_guard lock(MapLock);
  KeepForScreen(payload);
  link.SendMessage(payload);
}

// A host that writes on and on without a clear has no screen that could be repeated.
void Sender::KeepForScreen(const std::string& payload) {
  if (screen.size() >= kLongestScreen) screen.clear();
  if (!screen.empty()) screen.push_back(payload);
}

void Sender::RepeatScreen() {
  const std::lock_guard lock(MapLock);
  const uint32_t opening = link.Openings();
  if (std::exchange(screenOpening, opening) == opening) return;
  for (const std::string& payload : screen)
    if (!link.SendMessage(payload)) return;
}

void Sender::CountEcho(const PacketKey& key) {
  if (!ResendEnabled) return;
  log.LogMain("\t\tRECV:WAIT.\n");
  const std::lock_guard lock(MapLock);
  log.LogMain("\t\tRECV:ENTER.\n");
  if (const auto found = PendingPackets.find(key); found != PendingPackets.end()) ++found->second.echoes;
  log.LogMain("\t\tRECV:LEFT.\n");
}

void Sender::SenderThread() {
  bool busy = false;
  while (running) {
    SenderWake.Wait(busy ? kShortestWait : std::max(ResendInterval, kShortestWait));
    if (!running) return;
    log.LogMain("\tSender: tries...\n");
    const std::unique_lock lock(MapLock, std::try_to_lock);
    busy = !lock;
    if (busy) {
      log.LogMain("sync busy.\n");
      continue;
    }
    log.LogMain("\tSender: Enter.\n");
    SenderPass();
    log.LogMain("\tSender:left.\n");
  }
}

void Sender::SenderPass() {
  if (PendingPackets.empty()) return log.LogMain("\t\tSender: nothing to do.\n");
  const auto oldest = Clock::now() - std::chrono::milliseconds(ResendInterval);
  std::erase_if(PendingPackets, [oldest](const auto& entry) {
    const Pending& packet = entry.second;
    return packet.sent && (packet.queued <= oldest || packet.echoes >= kEnoughEchoes);
  });
  for (auto& [key, packet] : PendingPackets) {
    if (!running) return;
    link.SendMessage(packet.payload);
    packet.sent = true;
  }
}

}  // namespace dravlink
