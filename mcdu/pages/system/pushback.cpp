// PUSHBACK: its state, the parking brake and the way pushed.
#include "mcdu/pages/system/pushback.h"

#include <cmath>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/screen.h"

namespace {

std::string Distance() {
  constexpr double kMetresPerMile = 1852;
  // A start latitude of 0 stands for no start stored, and then there is no distance to show.
  if (pages.PushStartLat == 0) return "";
  const double miles = RhumbDistance(pages.PushStartLat, pages.PushStartLon, aircraft.AcLat, aircraft.AcLon);
  // Cuts to tenths of a metre without rounding up: 0.01 miles are 18.52 m and show as 18.5.
  return "[sr5]DIST [tr5]" + FormatNum(std::floor(miles * kMetresPerMile * 10) / 10, "   0.0") + "M";
}

void FollowStart(int32_t state) {
  // The start is stored once, when a pushback is first seen, and stays until the state is off.
  if (state == kPushOff) {
    pages.PushStartLat = pages.PushStartLon = 0;
  } else if (pages.PushStartLat == 0) {
    pages.PushStartLat = aircraft.AcLat;
    pages.PushStartLon = aircraft.AcLon;
  }
}

std::string Status(int32_t state) {
  // Any mode bit outranks the pushback state.
  if (aircraft.SimModeBits != 0) return "FREEZE";
  switch (state) {
    case kPushStraight:
      return "PB STRAIGHT";
    case kPushFaceRight:
      return "PB FACE RIGHT";
    case kPushFaceLeft:
      return "PB FACE LEFT";
    case kPushOff:
      return "PB OFF";
  }
  return "";
}

}  // namespace

void BuildPushback() {
  std::string& text = screen.PageText;
  text = "[clr][tit]PUSHBACK[pag] [tl1]<FACE LEFT[tr1]FACE RIGHT>[tl2]<STRAIGHT[sr6]STATUS ";
  int16_t brake = 0;
  int32_t state = 0;
  // If either read fails, the page keeps its fixed labels and the stored start is not changed.
  if (fsReadI(offset::kParkingBrake, brake) != 0 || fsReadL(offset::kPushbackState, state) != 0) return;

  // The distance is taken before FollowStart, so the first build after the push ends still shows
  // the final distance.
  text += Distance() + (brake == kParkingBrakeSet ? "[tr4]PRK BRK ON" : "[tr4] ");
  FollowStart(state);
  text += "[tr6]" + Status(state);
  if (state != kPushOff) text += "[tl5]<STOP PUSHBACK";
}
