// TCP connections to cockpit units. Handles are the layer's own numbers from 1 up and never come twice; 0, -1 and a
// closed one fail at once. Time limits count real time. Nothing here runs events.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

namespace platform::net {

constexpr uint32_t kNoAddress = 0xFFFFFFFF;
uint32_t Address(const std::string& text);  // in network byte order; kNoAddress: not a dotted address

// One echo over at most 3 hops, within 1 s. Where the system refuses echoes to programs every address counts as
// reachable, and Connect decides.
bool Reachable(uint32_t address);

int Create();  // -1: the system gives no socket
bool Connect(int handle, uint32_t address, uint16_t port, double seconds);

// A closed peer is a failure, not a signal. After `late` a part of the bytes may have gone out.
enum class Sent { all, late, failed };
Sent Send(int handle, const std::string& bytes, double seconds);

std::string Receive(int handle, size_t most);  // never waits; nothing there, an error and a closed peer all give ""
bool Ended(int handle);                        // the peer has closed the connection, or it is broken; never waits

void Close(int handle);
void CloseAll();

}  // namespace platform::net
