// The simulator-link library as this program sees it: one call for each of its exports that the program uses, under the
// export's own name. The library is loaded at the first call.
//
// Every call returns the export's status, as a rule 0 done, 1 exchange failed, 2 not connected; 2 also when there is no
// library. Outputs are written only when there is something to say: after a failure they hold what they held before.
// Accessors return what the last fsReadData brought and ask it to bring the values again.
//
// A std::array takes all outputs of one type at once: std::apply(fsEngines, aircraft.EngineValues).
// A "text of 8" is eight characters in the eight bytes of a double.
#pragma once

#include <array>
#include <cstdint>

// Connection
int32_t fsInitialize(const double& open);                    // 1.0 opens, anything else closes; 1: no simulator
int32_t fsInitializeH(const double& open, int32_t& window);  // the same, with the number of the simulator's window
int32_t whichFS(const double& unused = 0);                   // kind of simulator: 0, 1 or 2
int32_t fsProgSet(const double& readMask, double& modeBits,  // modeBits: 1 slew, 2 paused, 8 flight freeze
                  double& groundSpeed);                      // kt

// Exchanges. Units: deg, ft, kt, ft/min, %; magVar is positive west
int32_t fsReadData(double& latitude, double& longitude, double& altitude, double& magHeading, double& pitch,
                   double& bank, double& ias, double& tas, double& vertSpeed, double& radarAlt, double& mach,
                   double& throttle, double& magVar);  // 44: not connected
int32_t fsRequest(const double& unused = 0);           // sends at once what is queued

// Single offsets. Reads make an exchange of their own; writes go out with the next exchange of any kind
int32_t fsReadD(const int32_t& offset, double& value);
int32_t fsReadL(const int32_t& offset, int32_t& value);
int32_t fsReadI(const int32_t& offset, int16_t& value);
int32_t fsReadB(const int32_t& offset, int16_t& value);  // 0 to 255
int32_t fsWriteD(const int32_t& offset, const double& value);
int32_t fsWriteL(const int32_t& offset, const int32_t& value);
int32_t fsWriteI(const int32_t& offset, const int16_t& value);
int32_t fsWriteB(const int32_t& offset, const uint8_t& value);

// Aircraft
int32_t fsReadTime(int32_t& clock);                   // hours + 256 x minutes
int32_t fsGround(double& ground, double& altimeter);  // m x 256; the altimeter's reading, below 0 far too large
int32_t fsWind(double& direction, double& speed);     // 65536 for a full circle, kt
int32_t fsExtras(double& altitude, double& simRate, double& word11BE,
                 double& word0274);  // altitude in whole metres, given in ft
int32_t fsWeights(double& gross, double& zeroFuel, double& grossAgain, double& flags036C);  // lb
int32_t fsControls(double& flapsPos, double& word0BD0, double& elevator, double& aileron, double& word0BBA,
                   double& elevatorTrim, double& gear, double& word0BC8, double& word029C, double& long5424,
                   double& byte2F80, double& long5420);
int32_t fsControlsIn(double& flapsCommand, double& word0BD0, double& elevator, double& aileron, double& word0C0A,
                     double& elevatorTrim, double& word0BE8, double& word0BC4, double& word0BC6, double& word0C08,
                     double& word0BC8, double& long5420);
int32_t fsEngines(double& n1Engine1, double& n2Engine1, double& n1Engine2, double& n2Engine2, double& fuelLeft,
                  double& fuelLeftPercent, double& double0918, double& word08BE, double& fuelRight,
                  double& fuelRightPercent, double& double09B0, double& word0956, double& totalAirTemp);  // fuel in lb
int32_t fsFuelEx(double& left, double& leftPercent, double& right, double& rightPercent, double& centre,
                 double& centrePercent);
int32_t fsWritePos(const double& latitude, const double& longitude, const double& altitude, const double& heading,
                   const double& airspeed, const double& form);  // form 99.0: position and speed alone

// Radios and the simulator's own autopilot
int32_t fsNavs(double& nav1Status, double& nav1Frequency, int32_t& byte0C4B, int32_t& nav1Course, double& long0C29,
               double& word0C50, double& word0C48, double& byte0C4C, double& nav2Status, double& nav2Frequency,
               int32_t& byte0C5B, int32_t& nav2Course, double& long0C33, double& word0C60, double& adf1Frequency,
               double& word0C6A, double& marker, double& pressure);  // frequencies BCD
int32_t fsNavIDs(double& nav1, double& nav2, double& adf1);          // texts of 8
int32_t fsComXpdr(double& comFrequency, double& transponder);        // BCD
int32_t fsAutoPilotRead(double& master, double& modeBits1, double& heading, double& altitude, double& vertSpeed,
                        double& modeBits2, double& ias, double& mach);
int32_t setAPHdg(const double& heading);  // goes out with the next fsReadData
int32_t setAPMaster(const double& on);    // always 2

// Words shared with the family's other programs
int32_t fsMCPModes(double& altitude, double& vertSpeed, double& speed, double& mach, double& heading);
int32_t fsPanelRead(double& word04F0, double& word04F2, double& word04F4, double& word04F6, double& word04F8,
                    double& word04FA, double& word04FC, double& word04FE);
int32_t fsAPModesRead(double& word0500, double& word0502, double& word0504);
int32_t fsCheck(int32_t& checkWord, int32_t& engineCode,
                int32_t& planCounter);  // engineCode: above 10 asks for the type
int32_t AirbusExtra(int32_t& word48F0, int32_t& word48F2, int32_t& word48F6, int32_t& word48FC);
int32_t qxKeyIn(double& word542A, double& word542C, double& word542E);
int32_t fsRemoteCDU(double& loadWord, double& command, double& page, double& activePage, double& scratch1,
                    double& scratch2, double& scratch3, double& word5428);  // page to scratch3: texts of 8
int32_t fsStandAlone(double& word5550, double& command, double& adf2Frequency, double& word5556);
int32_t fsQXSpeeds(int32_t& word5510, int32_t& word5512, int32_t& word5514, int32_t& word5516, int32_t& greenDot,
                   int32_t& word551A);
int32_t qxInstData(double& station, double& word5582, double& word5584);
int32_t qxFailures(double& failure, double& word574E, double& word55EE, double& four, double& byte5749);
int32_t getTVRKSettings(double& value1, double& value2, double& value3, double& value4);
int32_t setTVRKWaypoint(const double& value1, const double& value2, const double& value3, const double& value4);

// Blocks: an out block goes out, and an in block is fetched, with the next fsReadData
int32_t PushRemote(const std::array<char, 700>& page);
