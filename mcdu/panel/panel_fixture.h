// The panel's window with the unit in the state before start-up, for tests.
#pragma once

#include <memory>

#include "mcdu/guidance/state.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/links/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "tests/fresh_state.h"

// Puts a live frmCDU on top of globals that have just been cleared, and clears the same globals
// again afterwards, so that what one test leaves in them does not reach the next.
class PanelFixture {
 public:
  PanelFixture() {
    Forget();
    main = std::make_unique<frmCDU>();
  }
  ~PanelFixture() {
    // The window goes first, while the state it worked with still stands; Forget would otherwise
    // clear the globals under a live window.
    main.reset();
    Forget();
    // Has to follow Forget, which sets the clock by hand again.
    platform::ByClock();
  }

  std::unique_ptr<frmCDU> main;

 private:
  static void Forget() {
    platform::ByHand({2024, 5, 31}, 36000);
    side = otherSide = {};
    ForgetState();
    labels = {};
    guidance = {};
    links = {};
    pages = {};
    panel = {};
    SetData = {};
    CduData = {};
    settings.UseOpenGL = false;
    SetData.Brightness = 1;
    for (Lamp lamp : {Lamp::imgEXEC, Lamp::imgMCDUMENU, Lamp::imgfail, Lamp::CalcIng, Lamp::PosIng, Lamp::RoutIng})
      ShowLamp(lamp, false);
  }
};
