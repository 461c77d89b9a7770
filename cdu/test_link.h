// For the tests of this library: its exports, linked to the test, and a simulator that keeps a log.
#pragma once

#include <gmock/gmock.h>

#include <array>
#include <string>
#include <utility>

#include "cdu/state.h"
#include "platform/clock.h"
#include "simulator/offset_server.h"

// An export, to be called by Call or Doubles. Its arguments stand where it is defined.
#define USES(name) extern "C" void name();

USES(fsInitialize)
USES(fsReadData)

namespace cdu {

using Export = void (*)();

// Hands over a pointer to each variable.
template <typename... Variable>
int32_t Call(Export name, Variable&&... variable) {
  return reinterpret_cast<int32_t (*)(std::add_pointer_t<Variable>...)>(name)(&variable...);
}

// All outputs of an export that gives doubles only.
template <size_t count>
std::array<double, count> Doubles(Export name) {
  std::array<double, count> outputs;
  outputs.fill(-12345);
  std::apply([&](auto&... output) { Call(name, output...); }, outputs);
  return outputs;
}

class LinkTest : public testing::Test {
 protected:
  LinkTest() {
    platform::ByHand({2024, 5, 31}, 0);  // the polls' pauses then cost no time
    state.LinkClient.Close();
    state.SimConnected = false;
    state.SimKind = state.ReadMask = state.LayerHeight = 0;
    state.OffsetCache.fill(0);
    state.RequestFlags.fill(0);
    EXPECT_EQ(Open(), 0);
  }

  int32_t Open() { return Call(fsInitialize, 1.0); }

  int32_t Poll() {
    std::apply([&](auto&... output) { status = Call(fsReadData, output...); }, polled);
    return status;
  }

  template <typename T>
  void Set(uint32_t offset, T value) {
    server.Put(offset, value);
  }

  simulator::TestServer server;
  int32_t status = 0;
  std::array<double, 13> polled{};  // latitude, longitude, altitude, magnetic heading, pitch, bank, IAS, TAS,
                                    // vertical speed, height, Mach, throttle, variation
};

}  // namespace cdu
