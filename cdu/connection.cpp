// Opens and closes the link, and tells the kinds of simulator apart.
#include <string>

#include "cdu/cache.h"
#include "cdu/export.h"

namespace cdu {

State state;

namespace {

constexpr uint32_t kChainSize = 65536;  // bytes
constexpr uint32_t kTimeout = 500;      // ms

int32_t Initialize(double open, uint32_t bytes, uint32_t timeout, int32_t* window) {
  const bool wasConnected = state.SimConnected;
  if (open != 1.0) {
    state.LinkClient.Close();
    state.SimConnected = false;
    return kDone;
  }
  state.SimConnected = false;
  state.SimWindow = platform::FindServer();
  if (state.SimWindow == 0) return kFailed;
  if (window) *window = static_cast<int32_t>(platform::WindowOf(state.SimWindow));
  const std::string title = platform::Title(state.SimWindow);
  state.SimTitle = title.empty() ? 0 : static_cast<int8_t>(title[0]);

  // After a lost link the server just found is another one than before.
  if (!wasConnected) state.LinkClient.Close();
  if (!state.LinkClient.IsOpen() && !state.LinkClient.Open(state.SimWindow, bytes, timeout)) return kFailed;
  state.LinkClient.Begin();
  state.SimConnected = true;
  return kDone;
}

}  // namespace

EXPORT fsInitialize(const double* open) {
  return Initialize(*open, kChainSize, kTimeout, nullptr);
}

EXPORT fsInitializeH(const double* open, int32_t* window) {
  return Initialize(*open, kChainSize, kTimeout, window);
}

EXPORT fsInitializeEx(const double* open, const uint32_t* bytes, const uint32_t* timeout, int32_t* window) {
  return Initialize(*open, *bytes, *timeout, window);
}

// Kind 2 has the word 0x1278 set and a title that does not begin with "W"; the family can force kind 1.
EXPORT whichFS(const void* /*unused*/) {
  constexpr int kForced1 = 2;
  state.SimKind = 0;
  if (state.SimTitle > 0) state.SimKind = u16(0x1278) != 0 && state.SimTitle != 'W' ? 2 : 1;
  if (byte(0x050E) & kForced1) state.SimKind = 1;
  return state.SimKind;
}

EXPORT setFS(const double* kind) {
  state.SimKind = Whole16(*kind);
  return kDoneUnconfirmed;
}

}  // namespace cdu
