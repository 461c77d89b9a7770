/*
 * Forwards each simulator call to the export of the same name in the "cdu" library. The functions
 * hold no state and no logic of their own: they hand their arguments to Call, which finds the
 * export, passes the addresses of the caller's variables and returns the export's status. Inputs
 * are const references and outputs plain ones, so the signature shows which way a value travels.
 * Argument order and types are the whole contract with the library.
 */
#include "mcdu/common/simulator/cdu_link.h"

#include "platform/library.h"

namespace {

// Shares the exports' own code for no connection, so a caller's check covers a missing library
// too.
constexpr int32_t kNotConnected = 2;

// Every argument of an export is a pointer to the caller's variable.
template <typename... Argument>
int32_t Call(const char* name, Argument&... argument) {
  // The pointer type is built from the deduced arguments, const included, and nothing compares it
  // with the library. A double declared where the export expects an int32_t would still compile,
  // and the export would then read or write the wrong number of bytes.
  const auto entry = reinterpret_cast<int32_t (*)(Argument * ...)>(platform::Entry("cdu", name));
  // Without an entry no address is handed out, so the outputs keep their values.
  return entry ? entry(&argument...) : kNotConnected;
}

}  // namespace

// __func__ is the function's own name and doubles as the export's name. Renaming a function here
// changes what is looked up, and the call would then return 2.
int32_t fsInitialize(const double& open) {
  return Call(__func__, open);
}
// The deduced types here are const double and int32_t, so the export is called with a const
// double* and an int32_t*.
int32_t fsInitializeH(const double& open, int32_t& window) {
  return Call(__func__, open, window);
}
// When the argument is left out, it binds to a temporary 0 that lives until the call has returned,
// so the export still gets a valid address.
int32_t whichFS(const double& unused) {
  return Call(__func__, unused);
}
int32_t fsProgSet(const double& readMask, double& modeBits, double& groundSpeed) {
  return Call(__func__, readMask, modeBits, groundSpeed);
}
// Thirteen doubles of one type: two swapped names, such as ias and tas, would compile and silently
// mix the values.
int32_t fsReadData(double& latitude, double& longitude, double& altitude, double& magHeading, double& pitch,
                   double& bank, double& ias, double& tas, double& vertSpeed, double& radarAlt, double& mach,
                   double& throttle, double& magVar) {
  return Call(__func__, latitude, longitude, altitude, magHeading, pitch, bank, ias, tas, vertSpeed, radarAlt, mach,
              throttle, magVar);
}
int32_t fsRequest(const double& unused) {
  return Call(__func__, unused);
}
int32_t fsReadD(const int32_t& offset, double& value) {
  return Call(__func__, offset, value);
}
int32_t fsReadL(const int32_t& offset, int32_t& value) {
  return Call(__func__, offset, value);
}
int32_t fsReadI(const int32_t& offset, int16_t& value) {
  return Call(__func__, offset, value);
}
// The byte arrives in an int16_t, so 255 stays 255 and does not turn negative.
int32_t fsReadB(const int32_t& offset, int16_t& value) {
  return Call(__func__, offset, value);
}
int32_t fsWriteD(const int32_t& offset, const double& value) {
  return Call(__func__, offset, value);
}
int32_t fsWriteL(const int32_t& offset, const int32_t& value) {
  return Call(__func__, offset, value);
}
// An int argument is converted into a temporary without a range check: 40000 would go out as
// -25536. WriteOffsetI tests the range before it calls this.
int32_t fsWriteI(const int32_t& offset, const int16_t& value) {
  return Call(__func__, offset, value);
}
// Takes a single byte, unlike fsReadB with its int16_t. A wider argument is cut down first: 256
// would go out as 0.
int32_t fsWriteB(const int32_t& offset, const uint8_t& value) {
  return Call(__func__, offset, value);
}
// 14:30 comes back as 14 + 256 x 30 = 7694, so the hours are the low byte and the minutes the one
// above.
int32_t fsReadTime(int32_t& clock) {
  return Call(__func__, clock);
}
int32_t fsGround(double& ground, double& altimeter) {
  return Call(__func__, ground, altimeter);
}
// A direction of 270 degrees reads 49152, three quarters of 65536.
int32_t fsWind(double& direction, double& speed) {
  return Call(__func__, direction, speed);
}
int32_t fsExtras(double& altitude, double& simRate, double& word11BE, double& word0274) {
  return Call(__func__, altitude, simRate, word11BE, word0274);
}
int32_t fsWeights(double& gross, double& zeroFuel, double& grossAgain, double& flags036C) {
  return Call(__func__, gross, zeroFuel, grossAgain, flags036C);
}
int32_t fsControls(double& flapsPos, double& word0BD0, double& elevator, double& aileron, double& word0BBA,
                   double& elevatorTrim, double& gear, double& word0BC8, double& word029C, double& long5424,
                   double& byte2F80, double& long5420) {
  return Call(__func__, flapsPos, word0BD0, elevator, aileron, word0BBA, elevatorTrim, gear, word0BC8, word029C,
              long5424, byte2F80, long5420);
}
// Twelve doubles like fsControls, but in another order from the fifth on: word0BC8 is eighth there
// and eleventh here. An array filled by one must not be read with the other's indexes.
int32_t fsControlsIn(double& flapsCommand, double& word0BD0, double& elevator, double& aileron, double& word0C0A,
                     double& elevatorTrim, double& word0BE8, double& word0BC4, double& word0BC6, double& word0C08,
                     double& word0BC8, double& long5420) {
  return Call(__func__, flapsCommand, word0BD0, elevator, aileron, word0C0A, elevatorTrim, word0BE8, word0BC4, word0BC6,
              word0C08, word0BC8, long5420);
}
// Since all thirteen are doubles, std::apply can unpack one std::array<double, 13> into them; its
// elements then follow this order.
int32_t fsEngines(double& n1Engine1, double& n2Engine1, double& n1Engine2, double& n2Engine2, double& fuelLeft,
                  double& fuelLeftPercent, double& double0918, double& word08BE, double& fuelRight,
                  double& fuelRightPercent, double& double09B0, double& word0956, double& totalAirTemp) {
  return Call(__func__, n1Engine1, n2Engine1, n1Engine2, n2Engine2, fuelLeft, fuelLeftPercent, double0918, word08BE,
              fuelRight, fuelRightPercent, double09B0, word0956, totalAirTemp);
}
int32_t fsFuelEx(double& left, double& leftPercent, double& right, double& rightPercent, double& centre,
                 double& centrePercent) {
  return Call(__func__, left, leftPercent, right, rightPercent, centre, centrePercent);
}
int32_t fsWritePos(const double& latitude, const double& longitude, const double& altitude, const double& heading,
                   const double& airspeed, const double& form) {
  return Call(__func__, latitude, longitude, altitude, heading, airspeed, form);
}
// Four int32_t outputs, the two courses and the two bytes 0C4B and 0C5B, stand among the doubles.
// One array of doubles therefore cannot be applied here, as an int32_t& does not bind to a double.
int32_t fsNavs(double& nav1Status, double& nav1Frequency, int32_t& byte0C4B, int32_t& nav1Course, double& long0C29,
               double& word0C50, double& word0C48, double& byte0C4C, double& nav2Status, double& nav2Frequency,
               int32_t& byte0C5B, int32_t& nav2Course, double& long0C33, double& word0C60, double& adf1Frequency,
               double& word0C6A, double& marker, double& pressure) {
  return Call(__func__, nav1Status, nav1Frequency, byte0C4B, nav1Course, long0C29, word0C50, word0C48, byte0C4C,
              nav2Status, nav2Frequency, byte0C5B, nav2Course, long0C33, word0C60, adf1Frequency, word0C6A, marker,
              pressure);
}
// The doubles carry characters, not numbers: copy their bytes out, and do not calculate with them
// or convert them.
int32_t fsNavIDs(double& nav1, double& nav2, double& adf1) {
  return Call(__func__, nav1, nav2, adf1);
}
int32_t fsComXpdr(double& comFrequency, double& transponder) {
  return Call(__func__, comFrequency, transponder);
}
int32_t fsAutoPilotRead(double& master, double& modeBits1, double& heading, double& altitude, double& vertSpeed,
                        double& modeBits2, double& ias, double& mach) {
  return Call(__func__, master, modeBits1, heading, altitude, vertSpeed, modeBits2, ias, mach);
}
int32_t setAPHdg(const double& heading) {
  return Call(__func__, heading);
}
// The status cannot tell a working call from a missing library, as both give 2.
int32_t setAPMaster(const double& on) {
  return Call(__func__, on);
}
int32_t fsMCPModes(double& altitude, double& vertSpeed, double& speed, double& mach, double& heading) {
  return Call(__func__, altitude, vertSpeed, speed, mach, heading);
}
int32_t fsPanelRead(double& word04F0, double& word04F2, double& word04F4, double& word04F6, double& word04F8,
                    double& word04FA, double& word04FC, double& word04FE) {
  return Call(__func__, word04F0, word04F2, word04F4, word04F6, word04F8, word04FA, word04FC, word04FE);
}
int32_t fsAPModesRead(double& word0500, double& word0502, double& word0504) {
  return Call(__func__, word0500, word0502, word0504);
}
int32_t fsCheck(int32_t& checkWord, int32_t& engineCode, int32_t& planCounter) {
  return Call(__func__, checkWord, engineCode, planCounter);
}
int32_t AirbusExtra(int32_t& word48F0, int32_t& word48F2, int32_t& word48F6, int32_t& word48FC) {
  return Call(__func__, word48F0, word48F2, word48F6, word48FC);
}
int32_t qxKeyIn(double& word542A, double& word542C, double& word542E) {
  return Call(__func__, word542A, word542C, word542E);
}
// The three scratch texts make up 24 characters, eight in each double.
int32_t fsRemoteCDU(double& loadWord, double& command, double& page, double& activePage, double& scratch1,
                    double& scratch2, double& scratch3, double& word5428) {
  return Call(__func__, loadWord, command, page, activePage, scratch1, scratch2, scratch3, word5428);
}
int32_t fsStandAlone(double& word5550, double& command, double& adf2Frequency, double& word5556) {
  return Call(__func__, word5550, command, adf2Frequency, word5556);
}
int32_t fsQXSpeeds(int32_t& word5510, int32_t& word5512, int32_t& word5514, int32_t& word5516, int32_t& greenDot,
                   int32_t& word551A) {
  return Call(__func__, word5510, word5512, word5514, word5516, greenDot, word551A);
}
int32_t qxInstData(double& station, double& word5582, double& word5584) {
  return Call(__func__, station, word5582, word5584);
}
int32_t qxFailures(double& failure, double& word574E, double& word55EE, double& four, double& byte5749) {
  return Call(__func__, failure, word574E, word55EE, four, byte5749);
}
int32_t getTVRKSettings(double& value1, double& value2, double& value3, double& value4) {
  return Call(__func__, value1, value2, value3, value4);
}
int32_t setTVRKWaypoint(const double& value1, const double& value2, const double& value3, const double& value4) {
  return Call(__func__, value1, value2, value3, value4);
}
// The address of the array is also that of its first character, so the export gets 700 plain
// bytes. No length goes along and no ending zero is added; the size rests on the type alone.
int32_t PushRemote(const std::array<char, 700>& page) {
  return Call(__func__, page);
}
