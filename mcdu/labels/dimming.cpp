/*
 * Scales the three bytes of a colour by the stored brightness, which it first raises to a floor.
 * While cockpit hardware shows the screen, the colour and the stored brightness both stay as they
 * are.
 */
#include "mcdu/labels/dimming.h"

#include <algorithm>

#include "mcdu/common/elan_port.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kLowestShown = 0.3;

// Cockpit units dim for themselves.
bool CockpitUnitShowsScreen() {
  return settings.EhidOn || settings.SfsComm || ElanPortInUse() != 0 || settings.ExperimentalPort != 0 ||
         cockpit.Fsc1Connected;
}

}  // namespace

int32_t setBrite(int32_t colour) {
  if (CockpitUnitShowsScreen()) return colour;
  SetData.Brightness = std::max(SetData.Brightness, kLowestShown);
  // Not 0, which in a Segment means that the label keeps its own colour.
  if (screen.DarkScreen) return 1;
  auto part = [colour](int shift) {
    return static_cast<int32_t>(RoundEven((colour >> shift & 0xFF) * SetData.Brightness)) << shift;
  };
  return part(0) | part(8) | part(16);
}
