#include <fcntl.h>
#include <sys/mman.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/un.h>
#include <unistd.h>

#include <algorithm>
#include <charconv>
#include <cstring>
#include <utility>

#include "platform/process.h"
#include "platform/simlink.h"
#include "platform/wait_posix.h"

namespace platform {
namespace {

constexpr int kClasses = 2;
constexpr int kTitleWait = 500;   // ms
constexpr int kClientWait = 100;  // ms; a client sends its question right after it has connected
constexpr size_t kLongestText = 256;
constexpr char kWindowQuestion[] = "window";

struct {
  Carrier carrier;
  int server = 0;
  std::string title;
  uint32_t window = 0;
} inProcess;

class Handle {
 public:
  explicit Handle(int number = -1) : number(number) {}
  Handle(Handle&& other) noexcept : number(std::exchange(other.number, -1)) {}
  Handle& operator=(Handle&& other) noexcept {
    std::swap(number, other.number);
    return *this;
  }
  ~Handle() {
    if (number >= 0) close(number);
  }
  int operator*() const { return number; }
  int Release() { return std::exchange(number, -1); }
  explicit operator bool() const { return number >= 0; }

 private:
  int number;
};

// Sockets keep the borders between messages. None of them ever blocks, so that a server that hangs cannot hold a
// client.
Handle NewSocket() {
  return Handle(socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC | SOCK_NONBLOCK, 0));
}

bool Address(int server, sockaddr_un& address) {
  const std::string folder = RunFolder();
  const std::string path = folder + "/simulator" + std::to_string(server);
  if (folder.empty() || path.size() >= sizeof address.sun_path) return false;
  address = {};
  address.sun_family = AF_UNIX;
  path.copy(address.sun_path, path.size());
  return true;
}

// The socket file of a server that crashed stays behind, so only an accepted connection counts.
Handle Connect(int server) {
  sockaddr_un address;
  if (!Address(server, address)) return Handle();
  Handle connection = NewSocket();
  if (connect(*connection, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) return Handle();
  return connection;
}

bool WaitInput(int descriptor, int ms) {
  return Deadline(ms / 1000.0).Await(descriptor, POLLIN);
}

// A text, with a descriptor that the receiver gets its own copy of, or without one (-1).
bool SendText(int connection, const std::string& text, int descriptor) {
  iovec part{const_cast<char*>(text.data()), text.size()};
  alignas(cmsghdr) char room[CMSG_SPACE(sizeof(int))] = {};
  msghdr message{};
  message.msg_iov = &part;
  message.msg_iovlen = 1;
  if (descriptor >= 0) {
    message.msg_control = room;
    message.msg_controllen = sizeof room;
    cmsghdr* header = CMSG_FIRSTHDR(&message);
    header->cmsg_level = SOL_SOCKET;
    header->cmsg_type = SCM_RIGHTS;
    header->cmsg_len = CMSG_LEN(sizeof(int));
    std::memcpy(CMSG_DATA(header), &descriptor, sizeof descriptor);
  }
  return sendmsg(connection, &message, MSG_NOSIGNAL) >= 0;
}

// false: the other end has closed the connection or sent nothing.
bool ReceiveText(int connection, std::string& text, Handle& descriptor) {
  text.resize(kLongestText);
  iovec part{text.data(), text.size()};
  alignas(cmsghdr) char room[CMSG_SPACE(sizeof(int))] = {};
  msghdr message{};
  message.msg_iov = &part;
  message.msg_iovlen = 1;
  message.msg_control = room;
  message.msg_controllen = sizeof room;
  const ssize_t length = recvmsg(connection, &message, MSG_CMSG_CLOEXEC);
  text.resize(std::max<ssize_t>(length, 0));
  const cmsghdr* header = length >= 0 ? CMSG_FIRSTHDR(&message) : nullptr;
  if (header && header->cmsg_type == SCM_RIGHTS) {
    int number = -1;
    std::memcpy(&number, CMSG_DATA(header), sizeof number);
    descriptor = Handle(number);
  }
  return length > 0;
}

// A client that gave up closes its connection. Its block may hold new requests by now and is left alone.
bool StillWaits(int connection) {
  pollfd peer{connection, POLLRDHUP, 0};
  return poll(&peer, 1, 0) == 0;
}

std::optional<uint32_t> Carry(int block, const std::string& name, const Carrier& carrier) {
  struct stat status {};
  const bool fixedSize = (fcntl(block, F_GET_SEALS) & F_SEAL_SHRINK) != 0;  // else the client could pull it away
  if (!fixedSize || fstat(block, &status) != 0) return {};
  const auto size = static_cast<size_t>(status.st_size);
  void* data = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED, block, 0);
  if (data == MAP_FAILED) return {};
  const auto answer = carrier(name, static_cast<char*>(data), size);
  munmap(data, size);
  return answer;
}

// "" when the server does not say.
std::string Inquire(int server, const std::string& question) {
  const Handle connection = Connect(server);
  std::string answer;
  Handle none;
  if (connection && SendText(*connection, question, -1) && WaitInput(*connection, kTitleWait)) {
    ReceiveText(*connection, answer, none);
  }
  return answer;
}

}  // namespace

int FindServer() {
  if (inProcess.carrier) return inProcess.server;
  for (int server = 1; server <= kClasses; ++server) {
    if (Connect(server)) return server;
  }
  return 0;
}

std::string Title(int server) {
  return inProcess.carrier ? inProcess.title : Inquire(server, "title");
}

uint32_t WindowOf(int server) {
  if (inProcess.carrier) return inProcess.window;
  const std::string text = Inquire(server, kWindowQuestion);
  uint32_t window = 0;
  std::from_chars(text.data(), text.data() + text.size(), window);
  return window;
}

bool Block::Create(const std::string& blockName, size_t bytes) {
  if (data || bytes == 0) return false;
  Handle memory(memfd_create(blockName.c_str(), MFD_CLOEXEC | MFD_ALLOW_SEALING));
  if (!memory || ftruncate(*memory, static_cast<off_t>(bytes)) != 0) return false;
  // Neither side can cut off memory that the other one reads.
  if (fcntl(*memory, F_ADD_SEALS, F_SEAL_SHRINK | F_SEAL_GROW | F_SEAL_SEAL) != 0) return false;
  void* view = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_SHARED, *memory, 0);
  if (view == MAP_FAILED) return false;
  name = blockName;
  data = static_cast<char*>(view);
  size = bytes;
  descriptor = memory.Release();
  return true;
}

void Block::Close() {
  if (data) munmap(data, size);
  if (descriptor >= 0) close(descriptor);
  data = nullptr;
  size = 0;
  descriptor = -1;
}

bool Ask(int server, const Block& block, int ms, uint32_t& answer) {
  if (inProcess.carrier) {
    const auto reply = inProcess.carrier(block.Name(), block.Data(), block.Size());
    if (reply) answer = *reply;
    return reply.has_value();
  }
  // A fresh connection for each question: on a kept one, a late answer would pass for the answer to the next.
  const Handle connection = Connect(server);
  return connection && SendText(*connection, block.Name(), block.Descriptor()) && WaitInput(*connection, ms) &&
         recv(*connection, &answer, sizeof answer, 0) == sizeof answer;
}

void Answer(Carrier carrier, int server, const std::string& title, uint32_t window) {
  inProcess = {std::move(carrier), server, title, window};
}

struct Server::State {
  Handle listener;
  Handle unanswered;  // stays open, so that its client waits in vain as it would for a server that hangs
  std::string title;
  uint32_t window = 0;
  std::string path;
};

Server::Server() : state(std::make_unique<State>()) {}

Server::~Server() {
  if (state->listener) unlink(state->path.c_str());
}

bool Server::Open(int which, const std::string& title, uint32_t window) {
  sockaddr_un address;
  if (state->listener || !Address(which, address) || Connect(which)) return false;
  unlink(address.sun_path);
  Handle listener = NewSocket();
  if (bind(*listener, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) return false;
  if (listen(*listener, SOMAXCONN) != 0) return false;
  state->listener = std::move(listener);
  state->title = title;
  state->window = window;
  state->path = address.sun_path;
  return true;
}

bool Server::Serve(int ms, const Carrier& carrier) {
  if (!WaitInput(*state->listener, ms)) return false;
  Handle client(accept4(*state->listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK));
  std::string text;
  Handle block;
  if (!client || !WaitInput(*client, kClientWait) || !ReceiveText(*client, text, block)) return true;
  if (!block) {
    SendText(*client, text == kWindowQuestion ? std::to_string(state->window) : state->title, -1);
  } else if (StillWaits(*client)) {
    if (const auto answer = Carry(*block, text, carrier)) {
      send(*client, &*answer, sizeof *answer, MSG_NOSIGNAL);
    } else {
      state->unanswered = std::move(client);
    }
  }
  return true;
}

}  // namespace platform
