// Which cockpit units are attached. Written by the link to each of them.
#pragma once

#include <cstdint>

struct CockpitState {
  bool SlowPoll = false;  // this unit serves a remote copy
  bool Fsc1Connected = false, Fsc2Connected = false;
  bool ElanRests = false;  // for this run, as a network unit is polled; see common/elan_port.h
  bool ElanReady = false;  // handshake done
  bool SfsOpened = false;  // display unit opened
};
extern CockpitState cockpit;
