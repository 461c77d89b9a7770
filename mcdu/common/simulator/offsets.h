// Writes into the simulator's offsets. They go out with the next exchange; fsRequest (cdu_link.h) makes one at once.
#pragma once

#include <cstdint>

// Every offset that the program touches by itself, in rising order. What the link library polls is in cdu_link.h.
namespace offset {
constexpr int32_t kGroundElevation = 0x0020;     // 32 bits, 1/256 m
constexpr int32_t kPauseCommand = 0x0262;        // 16 bits; 1 pauses the simulator
constexpr int32_t kPaused = 0x0264;              // 16 bits; 1 while it is paused
constexpr int32_t kTrueAirspeed = 0x02B8;        // 32 bits, 1/128 kt
constexpr int32_t kIndicatedAirspeed = 0x02BC;   // 32 bits, 1/128 kt
constexpr int32_t kAltimeterPressure = 0x0330;   // 16 bits, 1/16 hPa
constexpr int32_t kCom1FrequencyKind2 = 0x0336;  // 16 bits, BCD; COM 1 of a simulator of kind 2
constexpr int32_t kNav2FrequencyKind2 = 0x033A;  // 16 bits, BCD; NAV 2 of a simulator of kind 2
constexpr int32_t kTransponderKind2 = 0x033C;    // 16 bits, BCD; its transponder
constexpr int32_t kAdf1Kilohertz = 0x034C;       // 16 bits, BCD
constexpr int32_t kCom1Frequency = 0x034E;       // 16 bits, BCD
constexpr int32_t kNav1Frequency = 0x0350;       // 16 bits, BCD, see FrequencyWord
constexpr int32_t kNav2Frequency = 0x0352;       // 16 bits, BCD
constexpr int32_t kTransponder = 0x0354;         // 16 bits, BCD
constexpr int32_t kAdf1Tenths = 0x0356;          // 16 bits, 0.1 kHz
constexpr int32_t kTakeRadios = 0x0388;   // 16 bits; kAllRadios makes the simulator take what was written to its radios
constexpr int32_t kTakeComXpdr = 0x038A;  // 16 bits; 1 makes the simulator take COM 1, 15 the transponder
constexpr int32_t kPanelCommand = 0x04F2;    // 16 bits; command to the family's autopilot panel
constexpr int32_t kDisplayCommand = 0x04F4;  // 16 bits; command to the family's display programs
constexpr int32_t kMinimums = 0x04FA;        // 16 bits, 10 ft; negative: minimum descent altitude
constexpr int32_t kFactorReport = 0x050C;    // 16 bits; the autopilot program reports its factors
constexpr int32_t kTypeCounter = 0x0512;     // 8 bits; changes with the type data, 98 and 99 announce a new data folder
constexpr int32_t kPlanCounter = 0x0514;     // 16 bits; changes with the plan files
constexpr int32_t kN1Limit = 0x0516;         // 16 bits, 0.1 %
constexpr int32_t kTypeDataSignal = 0x051A;  // 16 bits; 1000 + thrust reduction altitude in 100 ft
constexpr int32_t kCommandSpeed = 0x0520;    // 16 bits; kt, or Mach x 1000 above 400
constexpr int32_t kCommandAltitude = 0x0522;   // 16 bits, 10 ft
constexpr int32_t kCommandVertSpeed = 0x0524;  // 16 bits, ft/min
constexpr int32_t kCommandMode = 0x0526;       // 16 bits; 1 lateral path, 2 descent path, 4 holding
constexpr int32_t kCommandTrack = 0x0528;      // 16 bits, 0.1 deg magnetic; 0 = none
constexpr int32_t kPlanLeg =
    0x052A;  // 16 bits; the leg that displays centre on; 9999 tells the family's programs to end
constexpr int32_t kPlacementSpeed = 0x0558;    // 32 bits, kt
constexpr int32_t kPlacementControl = 0x055C;  // 32 bits; 1 while the aircraft is put on an airport
constexpr int32_t kLatitude = 0x0560;          // 32 bits of fraction, then 32 of whole metres north
constexpr int32_t kLongitude = 0x0568;         // the same form; 2^32 whole ones are the full circle
constexpr int32_t kAltitude = 0x0570;          // the same form, m
constexpr int32_t kHeading = 0x0580;           // 32 bits, true; 2^32 are the full circle
constexpr int32_t kSlew = 0x05DC;              // 16 bits; 1 = on
constexpr int32_t kFuelWeight = 0x0AF4;        // 16 bits, 1/256 lb of a US gallon
constexpr int32_t kCentreLevel = 0x0B74;       // 32 bits like all tank levels, see kFullTank
constexpr int32_t kCentreCapacity = 0x0B78;    // 32 bits like all capacities, US gallons
constexpr int32_t kLeftMainLevel = 0x0B7C;
constexpr int32_t kLeftMainCapacity = 0x0B80;
constexpr int32_t kLeftAuxLevel = 0x0B84;
constexpr int32_t kLeftAuxCapacity = 0x0B88;
constexpr int32_t kLeftTipLevel = 0x0B8C;
constexpr int32_t kRightMainLevel = 0x0B94;
constexpr int32_t kRightAuxLevel = 0x0B9C;
constexpr int32_t kRightTipLevel = 0x0BA4;
constexpr int32_t kElevatorTrim = 0x0BC0;  // 16 bits, nose up positive; see TrimWord
constexpr int32_t kParkingBrake = 0x0BC8;  // 32767 = set
constexpr int32_t kSpoilers = 0x0BD0;      // 16 bits; 4800 = armed
constexpr int32_t kFlapsCommand = 0x0BDC;  // 32 bits; 0 up to 16383 full
constexpr int32_t kGearLever = 0x0BE8;     // 32 bits; 0 up, 16384 down
constexpr int32_t kSimRate = 0x0C1A;       // 16 bits, 1/256
constexpr int32_t kNav1Course = 0x0C4E;    // 16 bits, deg magnetic
constexpr int32_t kNav2Course = 0x0C5E;    // 16 bits, deg magnetic
constexpr int32_t kCentre2Level = 0x1244;
constexpr int32_t kCentre3Level = 0x124C;
constexpr int32_t kExternal1Level = 0x1254;
constexpr int32_t kExternal2Level = 0x125C;
constexpr int32_t kAutobrake = 0x2F80;             // 16 bits; 0 RTO, 1 off, 2 to 4 the steps
constexpr int32_t kPushbackState = 0x31F0;         // 32 bits
constexpr int32_t kPushbackCommand = 0x31F4;       // 32 bits
constexpr int32_t kSimVersion = 0x3308;            // kind of the simulator
constexpr int32_t kShutDown = 0x3320;              // 16 bits; 0xABCD tells the simulator's computers to shut down
constexpr int32_t kFlightFreeze = 0x3541;          // 8 bits; 255 holds the aircraft
constexpr int32_t kSimFolder = 0x3E00;             // text of up to 208 characters, ended by code 0
constexpr int32_t kThrustLever = 0x48F2;           // 8 bits; detent from 1 MAX REV to 6 TO GA
constexpr int32_t kBuild = 0x5404;                 // build number of this program
constexpr int32_t kEicasControl = 0x5424;          // 16 bits; one bit for each key
constexpr int32_t kRemoteLoad = 0x5430;            // 16 bits; state code for a remote unit
constexpr int32_t kRemoteCommand = 0x5432;         // 16 bits; its command
constexpr int32_t kRemotePage = 0x5434;            // 8 characters
constexpr int32_t kRemoteScratch = 0x5446;         // 24 characters
constexpr int32_t kVor1Frequency = 0x5494;         // 16 bits, BCD
constexpr int32_t kVor1Course = 0x5496;            // 16 bits, deg magnetic
constexpr int32_t kTransitionAltitude = 0x550E;    // 16 bits, 100 ft
constexpr int32_t kV1 = 0x5510;                    // 16 bits, kt
constexpr int32_t kVr = 0x5512;                    // 16 bits, kt
constexpr int32_t kV2 = 0x5514;                    // 16 bits, kt
constexpr int32_t kVapp = 0x5516;                  // 16 bits, kt
constexpr int32_t kFlapSpeedLimit = 0x551E;        // 16 bits, kt; 20 above the highest speed of the flap setting
constexpr int32_t kStandbyQnh = 0x553E;            // 16 bits, 1/16 hPa
constexpr int32_t kFlightPhase = 0x5546;           // 8 bits
constexpr int32_t kAdf2Frequency = 0x5554;         // 16 bits, 0.1 kHz; 0 = none
constexpr int32_t kHostWindow = 0x5556;            // 32 bits; the window that a command puts this program into
constexpr int32_t kDescentMinimum = 0x5564;        // 16 bits; 20000 + minimum descent altitude in 10 ft
constexpr int32_t kInstructorCommand = 0x5584;     // 16 bits
constexpr int32_t kDimmers = 0x55F0;               // six bytes, %
constexpr int32_t kGroundSupply = 0x562D;          // 8 bits; 1 power, 2 air
constexpr int32_t kDestinationElevation = 0x56AA;  // 16 bits, 10 ft
constexpr int32_t kChocks = 0x5722;                // 8 bits; 1 = in place
}  // namespace offset

constexpr int kAllRadios = 1023;
constexpr double kFullTank = 8388608;  // a tank level of 100 %

void WriteOffsetI(int32_t offset,
                  double value);      // 16 bits, halves to the even number; one that does not fit is dropped
void WritePlanCounter(double value);  // tells the display programs that the plan files have changed

// Radio words hold decimal digits as hexadecimal ones: 345 is 0x345.
int ToBcd(int number);
int FromBcd(int word);

// The word for a VHF frequency in MHz: the digits behind its leading 1, as hexadecimal ones. 112.40 is 0x1240.
int FrequencyWord(double megahertz);
