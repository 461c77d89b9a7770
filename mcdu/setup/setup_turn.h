// A route search, the load of a route and a session replay each replace the plan, and the first and the last let events
// run on their way. One that is asked for in such a pause is ignored:
//
//   const SetupTurn turn;
//   if (!turn) return;
//
// What the holder of the turn starts itself, also by pressing a key, is no second request and gets its turn too.
#pragma once

#include <optional>

#include "platform/loop.h"

class SetupTurn {
 public:
  SetupTurn() : first_(!holderDepth_) {
    if (first_) holderDepth_ = platform::EventDepth();
  }
  ~SetupTurn() {
    if (first_) holderDepth_.reset();
  }
  SetupTurn(const SetupTurn&) = delete;
  SetupTurn& operator=(const SetupTurn&) = delete;

  explicit operator bool() const { return holderDepth_ == platform::EventDepth(); }

 private:
  static inline std::optional<int> holderDepth_;  // none: nobody has the turn
  bool first_;
};
