// PUSHBACK.
#include "mcdu/pages/system/pushback.h"

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/keys/handlers.h"

bool PushbackKeys(int key) {
  const auto command = [](Pushback way) { fsWriteL(offset::kPushbackCommand, way); };
  int16_t brake = 0;
  fsReadI(offset::kParkingBrake, brake);
  // The brake is read on each press, whichever key it is. Found set, it ends a push before R4
  // below may release it, so starting one again takes a further key.
  if (brake == kParkingBrakeSet) command(kPushOff);

  if (key == R4) fsWriteL(offset::kParkingBrake, 0);
  if (key == L1) command(kPushFaceLeft);
  if (key == R1) command(kPushFaceRight);
  if (key == L2) command(kPushStraight);
  if (key == L5) command(kPushOff);
  return true;
}
