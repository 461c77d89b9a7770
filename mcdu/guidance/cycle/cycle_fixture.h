// For the tests of the data cycle: the example database, the simulator's link, and time that moves by hand.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <optional>
#include <string>

#include "cdu/state.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/loop.h"
#include "platform/test_folder.h"
#include "simulator/aircraft.h"
#include "simulator/linked_cdu.h"
#include "tests/example_database.h"
#include "tests/unit_recorder.h"

class CycleTest : public testing::Test {
 protected:
  CycleTest() {
    platform::ByHand({2026, 5, 1}, 12 * 3600);
    cdu::state.LinkClient.Close();
    cdu::state.SimConnected = false;
    cdu::state.OffsetCache.fill(0);
    cdu::state.RequestFlags.fill(0);
    simulator::ProvideCdu();
    example::Load();
    otherSide = {};
    unitRecorder = {};
    side.CurrentPage = "INIT";
    CduData.CostIndex = 31;
  }
  ~CycleTest() override { platform::ByClock(); }

  // An aircraft of 130,000 lb that stands at 50N 8E.
  void StartSimulator() {
    server.emplace();
    standIn.emplace(*server, simulator::Start{});
    server->onRequest = [this](const simulator::Request& request) { standIn->Obey(request); };
  }
  void TakeOff() {
    server->Put<int16_t>(0x088C, 16000);
    standIn->Pass(60);
  }

  static void Pass(double seconds) {
    platform::Timer end([&] { end.Enable(false); });
    end.Interval(static_cast<int>(seconds * 1000));
    end.Enable(true);
    platform::Run([&] { return !end.Enabled(); });
  }

  // Sends what the tested step has written.
  template <class T = uint16_t>
  T Sent(uint32_t offset) {
    fsRequest();
    return server->Get<T>(offset);
  }
  void Connect() {
    StartSimulator();
    fsInitialize(1.0);
  }

  // What the unit was asked since the last call, but for what the guidance cycle asks.
  static std::vector<std::string> Calls(const std::vector<std::string>& kinds) {
    std::vector<std::string> calls;
    for (const std::string& call : unitRecorder.calls)
      for (const std::string& kind : kinds)
        if (call.starts_with(kind)) calls.push_back(call);
    unitRecorder.calls.clear();
    return calls;
  }

  platform::TestFolder folder;
  std::optional<simulator::TestServer> server;
  std::optional<simulator::Aircraft> standIn;
};
