// Every shared record, with its fields in the order of its file form. Speeds, altitudes and angles are in knots, feet
// and degrees where nothing else stands beside the field.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <tuple>

#include "mcdu/state/fixed_text.h"
#include "mcdu/state/packing.h"

constexpr char kBox = 8;  // drawn as an empty entry box; begins the ident of a discontinuity and of an airport not set

constexpr char kNoAirport[] = {kBox, kBox, kBox, kBox, 0};  // origin or destination until the pilot enters one

constexpr size_t kIcaoLength = 4;
constexpr double kNoLatitude = -99, kNoLongitude = -999;  // a position that is not known

// Bits of LegRec.Code.
enum LegCode : int16_t {
  kLegFromDatabase = 1,
  kLegDirectTo = 2,
  kLegAtDestination = 4,
  kLegDestinationEnd = 8,
  kLegAbove = 16,  // with kLegAboveToo: "at or above"
  kLegBelow = 32,  // "at or below"
  kLegOverfly = 64,
  kLegHold = 128,
  kLegAltitude = 256,  // ends at an altitude
  kLegAboveToo = 512,
  kLegHeading = 1024,
  kLegCourse = 2048,  // course or radial
  kLegDme = 4096,
  kLegLeftTurn = 8192,
  kLegRightTurn = 16384,
};

// Values of LegRec.Code that mark the legs behind a stored plan; looked for before any bit is tested.
constexpr int16_t kTrailerOrigin = 9991, kTrailerDestination = 9992, kTrailerRouteRow = 9999;

// LegRec.Kind: small values for SID and STAR, made of bits, and larger ones.
constexpr int16_t kSidBit = 1, kTransitionBit = 4, kStarBit = 8;
constexpr int16_t kKindSid = 1, kKindSidTransition = 3, kKindStar = 8, kKindStarTransition = 12;
constexpr int16_t kKindsPerAirway = 16;  // the first airway of a route has this kind, each further one so much more
constexpr int16_t kKindApproach = 1600, kKindMissedApproach = 3200;

// One leg of a plan; plan files are sequences of it.
struct LegRec {
  Text<3> Type;         // kind of the point: FIX, VOR, NDB
  Text<22> Name;        // label: "/aw" or "/tr" and a name, "/alt", ";ov" overfly, "*ISxx" direct-to
  int16_t Offset = 0;   // NM; lateral offset, left negative
  int16_t PredAlt = 0;  // 10 ft; altitude predicted where the constraint is missed, else 0
  int32_t Alt = 0;      // ft; predicted altitude
  Text<8> Ident;        // ident; first byte 8 = discontinuity
  double Lat = 0;       // deg, north positive; -99 = no position
  double Lon = 0;       // deg, east positive; -999 = no position
  float Freq = 0;       // MHz VOR, kHz NDB; 0 not looked up, -1 none
  double Heading = 0;   // deg; hold or runway course; heading in QsetTarget; radial of a radial direct-to, 0.1 deg
  float Course = 0;   // deg, never tenths; course on to the next leg, own course of a heading or radial leg; negative =
                      // chosen radial in DirToLeg, magnetic
  float Dme = 0;      // NM; DME distance or arc radius
  float AltCstr = 0;  // ft; negative = constraint, positive = known or predicted altitude
  float LegDist = 0;  // NM from the waypoint before; path file: NM flown
  Text<4> Spare;      // plan: notes on its parts and limits (flightplan/parts.h); path file: label "*DI" and so on
  int16_t Kind = 0;   // segment: 0 direct, 1-3 SID, 8 and 12 STAR, 16 x n airway, 1600 approach, 3200 missed approach
  float SegDist = 0;  // NM; length of the leg as guidance keeps it
  float CumDist = 0;  // NM from this waypoint to the destination (not a sum from the start)
  float DistToGo = 0;      // NM from the active leg to this waypoint; path file: NM flown
  int16_t Extra = 0;       // 0 in plans; listed on LEGS or DIR TO: number of legs behind it; path file: -1 = active leg
  int16_t Code = 0;        // bits of LegCode, or a trailer mark
  int16_t Eta = 0;         // 10 s; time to go, not time of day; in FromLeg time of day
  int16_t Phase = 0;       // 0 none, 1 climb, 2 cruise, 3 descent
  float MagVar = 0;        // deg, west positive
  int16_t InbdCourse = 0;  // 0.1 deg true, from this waypoint back to the one before
  int16_t Speed = 0;       // kt below 400, else Mach x 1000; negative = constraint

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Type, r.Name, r.Offset, r.PredAlt, r.Alt, r.Ident, r.Lat, r.Lon, r.Freq, r.Heading, r.Course,
                    r.Dme, r.AltCstr, r.LegDist, r.Spare, r.Kind, r.SegDist, r.CumDist, r.DistToGo, r.Extra, r.Code,
                    r.Eta, r.Phase, r.MagVar, r.InbdCourse, r.Speed);
  }
};

// One entry of the navigation database: "cdu.nav" and "cdu.sup".
struct NavaidRec {
  Text<3> Kind;            // ICA, FIX, VOR, NDB, ILS, HLD, CYC; in FoundNavs also WPT, WPD
  Text<30> Name;           // name, or coded text (HLD, CYC, ILS)
  Text<5> Ident;           // ident; first byte 0 = deleted
  double Lat = 0;          // deg; -99 = unset
  double Lon = 0;          // deg; -999 = unset
  float Freq = 0;          // MHz VOR and ILS, kHz NDB
  double Course = 0;       // ILS: deg true, front course; ICA: transition altitude, 100 ft
  float NavElevation = 0;  // ft; elevation of a VOR, NDB or ILS station
  float Elevation = 0;     // ICA: ft, airport elevation; VOR, NDB: class figure, above 80 = HI

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Kind, r.Name, r.Ident, r.Lat, r.Lon, r.Freq, r.Course, r.NavElevation, r.Elevation);
  }
};

// One runway: "cdu.rwy".
struct RunwayRec {
  Text<3> Kind;         // not examined
  Text<30> Name;        // designator in bytes 1-3, the opposite one in 5-7: 09L/27R
  Text<5> Ident;        // not examined
  double Lat = 0;       // deg; threshold
  double Lon = 0;       // deg
  float Elevation = 0;  // ft
  double Course = 0;    // deg, direction of the first designator
  float Width = 0;      // width
  float Length = 0;     // ft
  Text<4> Airport;      // ICAO code of the airport

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Kind, r.Name, r.Ident, r.Lat, r.Lon, r.Elevation, r.Course, r.Width, r.Length, r.Airport);
  }
};

// A holding pattern.
struct HoldRec {
  Flag HoldKeyToggle;         // toggle of the HOLD key
  Flag Active;                // aircraft flies the hold
  int16_t InboundCourse = 0;  // deg magnetic
  Text<5> Fix;                // ident of the fix
  double FixLat = 0;          // deg
  double FixLon = 0;          // deg
  double Spare27 = 0;         // carried through
  int16_t Speed = 0;          // kt
  double LegTime = 0;         // min; 0 = by distance; starts at 1.0
  Text<1> Turn;               // L or R
  double LegDistance = 0;     // NM; 0 = by time
  Text<7> Spare54;            // carried through
  Text<1> Entry;              // D, P, T; blank = to be worked out
  double Armed = 0;           // -1.0 while the plan holds a hold leg
  int16_t Phase = 0;          // step in the hold, 1-6
  int16_t Spare72 = 0;        // carried through
  double Spare74 = 0;         // same
  double Spare82 = 0;         // same
  double Spare90 = 0;         // same

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.HoldKeyToggle, r.Active, r.InboundCourse, r.Fix, r.FixLat, r.FixLon, r.Spare27, r.Speed,
                    r.LegTime, r.Turn, r.LegDistance, r.Spare54, r.Entry, r.Armed, r.Phase, r.Spare72, r.Spare74,
                    r.Spare82, r.Spare90);
  }
};

// Flight data and settings: "mcdu.set".
struct SetDataRec {
  Text<1> Tag;                 // "C"
  int32_t GrossWeight = 0;     // lb
  int32_t ZeroFuelWeight = 0;  // nothing sets it; the real one is CduData.ZeroFuelWeight
  Text<4> OrigIcao;            // origin; four bytes 8 = not set
  Text<4> DestIcao;            // destination; same
  Flag RouteActivated;         // route activated
  Flag RouteModified;          // plan edited into the active route
  int16_t ActiveLeg = 0;       // index in FlightLegs of the leg flown; flightplan/legs.h says who may set it
  int16_t SelectedLeg = 0;     // index of the leg that a revision or insertion acts on
  int16_t PlanEndLeg = 0;      // last row of the plan; after a LEGS build the last entry of its list
  int16_t LegsPage = 0;        // page number of LEGS, from 1; 0 = LEGS draws nothing
  int32_t TransAlt = 0;        // ft; negative = default or database value
  double Spare12 = 0;
  double Spare13 = 0;
  int32_t CruiseAlt = 0;  // ft; 0 = not entered
  int32_t Spare15 = 0;
  float Spare16 = 0;
  Text<8> LastWaypoint;  // nothing fills it
  int32_t Spare18 = 0;
  Text<8> Spare19;
  double OrigLat = 0;        // deg
  double DestLat = 0;        // deg
  double OrigLon = 0;        // deg
  double DestLon = 0;        // deg
  double OrigRwyCourse = 0;  // deg
  double DestRwyCourse = 0;  // deg
  double OrigElevation = 0;  // ft
  double DestElevation = 0;  // ft
  int16_t SpdLimSpeed = 0;   // kt; climb speed limit, 250
  int32_t SpdLimAlt = 0;     // ft; its altitude, 10000
  Flag SimViaMcp;            // flown through the autopilot panel
  int32_t Spare31 = 0;
  float OrigRwyLength = 0;  // NM
  float DestRwyLength = 0;  // NM
  Text<10> CoRouteName;     // company route; file name under "routes\\"
  int32_t MainTop = 0;      // twips; main window
  int32_t MainLeft = 0;     // twips
  int32_t MainHeight = 0;   // twips
  int32_t MainWidth = 0;    // twips
  Text<10> FlightNumber;
  int32_t MaxTop = 0;     // twips; second window
  int32_t MaxLeft = 0;    // twips
  int32_t MaxHeight = 0;  // twips
  int32_t MaxWidth = 0;   // twips
  int32_t Spare44 = 0;
  int16_t Spare45 = 0;
  int16_t FafMiles = 0;  // NM; final approach fix to runway, 10
  int16_t Spare47 = 0;
  double ClockOffset = 0;    // s added to the simulator clock; 0 after every start
  int32_t FlightBegun = 0;   // 1 = the aircraft has taken off on this flight; set by the guidance
  int16_t AutoTuneNavs = 0;  // 1 = automatic navaid tuning
  int16_t Spare51 = 0;
  std::array<Flag, 6> SimIoSwitches{};  // 1 visibility, 2 surface winds, 3 gear lights, 4 external power, 5 start-up
  Flag QnhUnits;                        // hPa, else inches of mercury
  Flag WeightUnits;                     // shown in kilograms (stored in lb)
  HoldRec Hold;                         // copy of HoldData, taken before each save
  Flag AutoVnav;
  int16_t ProcFlags = 0;  // bits: 1 SID, 2 SID transition, 4 STAR transition, 8 STAR legs present
  int16_t Spare58 = 0;
  int16_t Spare59 = 0;
  int16_t Spare60 = 0;
  int16_t Spare61 = 0;
  Flag Preflight;           // pilot enters speeds and weights
  int16_t N1TempEntry = 0;  // deg C + 100; assumed takeoff temperature, 0 = none
  Text<12> Spare64;
  int32_t AltnIndex = 0;  // index of the alternate in Navaids; 0 = none
  Text<4> AltnIcao;       // alternate; "----" = none
  Text<8> SidName;
  Text<8> SidTrans;
  Text<8> StarName;
  Text<8> StarTrans;
  int16_t Spare71 = 0;
  Text<8> AltnText;             // company route to the alternate; "--------" = none
  Text<4> OrigRwy;              // departure runway
  Text<4> DestRwy;              // arrival runway
  int16_t CruiseTemp = 0;       // deg C + 100; FUEL PRED entry, 0 = none
  int16_t IsaDev = 0;           // deg C + 100; 0 = none
  int16_t CruiseWindDir = 0;    // deg; 0 = none
  int16_t CruiseWindSpeed = 0;  // kt
  int16_t Spare79 = 0;
  int16_t Spare80 = 0;
  int16_t Spare81 = 0;
  int16_t Spare82 = 0;
  double Brightness = 0;  // 0.25-1.0; 0 read as 1.0
  int16_t FirstStartDone = 0;
  Text<9> ApprName;    // approach
  Flag ApprViaChosen;  // STAR page lists the vias
  Text<9> ApprVia;     // via of the approach
  Text<20> Spare88;
  Text<20> Spare89;
  Text<2> Spare90;
  float PresetLat = 0;       // deg
  float PresetLon = 0;       // deg
  float PresetAlt = 0;       // ft; -99 = on the ground
  float PresetHdg = 0;       // deg magnetic
  int16_t PresetSpeed = 0;   // kt
  int32_t PresetValue1 = 0;  // 0
  int32_t PresetValue2 = 0;  // fsControls output 1
  int32_t PresetValue3 = 0;  // fsControls output 6
  int32_t Spare99 = 0;
  std::array<int32_t, 11> PresetTable{};  // engine and fuel values

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Tag, r.GrossWeight, r.ZeroFuelWeight, r.OrigIcao, r.DestIcao, r.RouteActivated, r.RouteModified,
                    r.ActiveLeg, r.SelectedLeg, r.PlanEndLeg, r.LegsPage, r.TransAlt, r.Spare12, r.Spare13, r.CruiseAlt,
                    r.Spare15, r.Spare16, r.LastWaypoint, r.Spare18, r.Spare19, r.OrigLat, r.DestLat, r.OrigLon,
                    r.DestLon, r.OrigRwyCourse, r.DestRwyCourse, r.OrigElevation, r.DestElevation, r.SpdLimSpeed,
                    r.SpdLimAlt, r.SimViaMcp, r.Spare31, r.OrigRwyLength, r.DestRwyLength, r.CoRouteName, r.MainTop,
                    r.MainLeft, r.MainHeight, r.MainWidth, r.FlightNumber, r.MaxTop, r.MaxLeft, r.MaxHeight, r.MaxWidth,
                    r.Spare44, r.Spare45, r.FafMiles, r.Spare47, r.ClockOffset, r.FlightBegun, r.AutoTuneNavs,
                    r.Spare51, r.SimIoSwitches, r.QnhUnits, r.WeightUnits, r.Hold, r.AutoVnav, r.ProcFlags, r.Spare58,
                    r.Spare59, r.Spare60, r.Spare61, r.Preflight, r.N1TempEntry, r.Spare64, r.AltnIndex, r.AltnIcao,
                    r.SidName, r.SidTrans, r.StarName, r.StarTrans, r.Spare71, r.AltnText, r.OrigRwy, r.DestRwy,
                    r.CruiseTemp, r.IsaDev, r.CruiseWindDir, r.CruiseWindSpeed, r.Spare79, r.Spare80, r.Spare81,
                    r.Spare82, r.Brightness, r.FirstStartDone, r.ApprName, r.ApprViaChosen, r.ApprVia, r.Spare88,
                    r.Spare89, r.Spare90, r.PresetLat, r.PresetLon, r.PresetAlt, r.PresetHdg, r.PresetSpeed,
                    r.PresetValue1, r.PresetValue2, r.PresetValue3, r.Spare99, r.PresetTable);
  }
};

// Aircraft type and performance state: "CduType.bin". Negative speeds and N1 values are the pilot's entries.
struct CduDataRec {
  Text<1> TypeTag;         // "B"
  Text<16> TypeName;       // type file name without extension
  int32_t RteRsvFuel = 0;  // lb; route reserve
  int16_t ClbSpeed = 0;    // kt
  float ClbMach = 0;       // Mach
  int32_t ClbRate = 0;     // ft/min
  int16_t CrzSpeed = 0;    // kt
  float CrzMach = 0;       // Mach
  int16_t DesSpeed = 0;    // kt
  float DesMach = 0;       // Mach
  int32_t DesRate = 0;     // ft/min
  float N1ClbRef = 0;      // %; climb N1
  float N1CrzRef = 0;      // %; cruise N1
  float N1ToRef = 0;       // %; TOGA N1
  float N1FlexRef = 0;     // %; flex takeoff and MCT N1
  Text<4> Spare15;
  int16_t V1Entry = 0;    // kt
  int16_t V2Entry = 0;    // kt
  int16_t VrEntry = 0;    // kt
  int16_t VappEntry = 0;  // kt
  Text<12> AircraftType;
  Text<12> EngineType;
  Text<8> EnginesRate;       // engine rating text
  double FuelFlowClimb = 0;  // per hour
  double FuelFlowCruise = 0;
  double FuelFlowDescent = 0;
  double FuelFlowNow = 0;
  double WeightSample = 0;    // lb
  double ZeroFuelWeight = 0;  // lb; -1.0 = not entered
  double Spare29 = 0;
  double Spare30 = 0;
  double ClockOffsetCopy = 0;  // s
  int16_t GuidanceWord32 = 0;  // nothing uses it
  int16_t GuidanceWord33 = 0;  // same
  int16_t GuidanceWord34 = 0;  // same
  int16_t Spare35 = 0;
  Flag WeightInKg;         // copy of SetData.WeightUnits
  int16_t ThrRedAlt = 0;   // ft; thrust reduction, 1500
  int16_t ThrustWord = 0;  // climb reduction: 1 first, 2 second
  Flag PreflightCopy;
  Text<2> ToFlaps;               // takeoff flaps; "11" = 1+F
  Text<2> LdgConf;               // "3" or "4" (FULL)
  int16_t Spd1Pct = 0;           // %; below 11000 ft
  int16_t Spd2Pct = 0;           // %; above 11000 ft
  int16_t LimPct = 0;            // %; thrust limit
  int16_t FlchPct = 0;           // %; level change
  int16_t TypeSelTemp = 0;       // copy of SetData.N1TempEntry
  int16_t GoAroundWord = 0;      // 9992 or 9991 during a go-around, else 0
  int16_t FdSenLowPct = 0;       // %
  int16_t FdSenHighPct = 0;      // %
  int16_t TransAltHundreds = 0;  // 100 ft
  int16_t BaroUnitCode = 0;      // 1 hPa, 2 inches
  std::array<std::array<std::array<int16_t, 21>, 11>, 11>
      VsLearnTable{};  // 10 ft/min; learnt climb rates, first index fastest in the file
  std::array<std::array<std::array<int16_t, 21>, 11>, 11> VsLearnSpare{};
  double DescentAngleRec = 0;  // deg
  float CostIndex = 0;         // cost index + 1; 0 = not entered
  Flag SpeedProtectRec;
  Text<24> Spare57;
  int16_t TripWind = 0;   // kt, -200 to 200
  int32_t BlockFuel = 0;  // lb; below 10 = not entered
  int16_t FlexTemp = 0;   // deg C; 0 = none
  int16_t Spare61 = 0;
  float TaxiFuel = 0;  // 1000 lb
  int16_t Spare63 = 0;
  double Spare64 = 0;
  double Spare65 = 0;
  Text<10> Spare66;
  int32_t DhMda = 0;   // ft; positive DH, negative MDA, 0 none
  Flag Vor1CourseSet;  // VOR 1 course entered
  Flag Vor2CourseSet;  // same, VOR 2
  Flag Vor1Manual;     // VOR 1 tuned by an entry
  Flag Vor2Manual;     // same, VOR 2
  int32_t AccAlt = 0;  // ft; acceleration
  int16_t Spare73 = 0;
  int16_t PreselSpeed = 0;  // kt; 0 = managed
  float ApprQnh = 0;        // inches of mercury; 0 = none
  int16_t ApprTemp = 0;     // deg C + 50; 0 or less = none
  int16_t Spare77 = 0;
  int16_t ApprTransLvl = 0;  // ft; positive = pilot entry, negative = database value
  int32_t RunwayLength = 0;  // ft; minimum of the type
  float ZfwCg = 0;           // % MAC; below 3 = not entered
  int16_t LdgWindDir = 0;    // deg magnetic
  int16_t LdgWindSpeed = 0;  // kt; 0 none, 999 direction only
  Text<10> ApproachType;     // copy of SetData.ApprName
  int16_t SpeedLimit = 0;    // kt; descent speed limit, 250
  int16_t FlightPhaseCopy = 0;
  int32_t SpeedLimitAlt = 0;   // ft; its altitude, 10000
  int32_t AccAlt1Eng = 0;      // ft; engine-out acceleration, 1500
  int32_t ApprTransValue = 0;  // ft; transition level that PERF APPR worked out

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.TypeTag, r.TypeName, r.RteRsvFuel, r.ClbSpeed, r.ClbMach, r.ClbRate, r.CrzSpeed, r.CrzMach,
                    r.DesSpeed, r.DesMach, r.DesRate, r.N1ClbRef, r.N1CrzRef, r.N1ToRef, r.N1FlexRef, r.Spare15,
                    r.V1Entry, r.V2Entry, r.VrEntry, r.VappEntry, r.AircraftType, r.EngineType, r.EnginesRate,
                    r.FuelFlowClimb, r.FuelFlowCruise, r.FuelFlowDescent, r.FuelFlowNow, r.WeightSample,
                    r.ZeroFuelWeight, r.Spare29, r.Spare30, r.ClockOffsetCopy, r.GuidanceWord32, r.GuidanceWord33,
                    r.GuidanceWord34, r.Spare35, r.WeightInKg, r.ThrRedAlt, r.ThrustWord, r.PreflightCopy, r.ToFlaps,
                    r.LdgConf, r.Spd1Pct, r.Spd2Pct, r.LimPct, r.FlchPct, r.TypeSelTemp, r.GoAroundWord, r.FdSenLowPct,
                    r.FdSenHighPct, r.TransAltHundreds, r.BaroUnitCode, r.VsLearnTable, r.VsLearnSpare,
                    r.DescentAngleRec, r.CostIndex, r.SpeedProtectRec, r.Spare57, r.TripWind, r.BlockFuel, r.FlexTemp,
                    r.Spare61, r.TaxiFuel, r.Spare63, r.Spare64, r.Spare65, r.Spare66, r.DhMda, r.Vor1CourseSet,
                    r.Vor2CourseSet, r.Vor1Manual, r.Vor2Manual, r.AccAlt, r.Spare73, r.PreselSpeed, r.ApprQnh,
                    r.ApprTemp, r.Spare77, r.ApprTransLvl, r.RunwayLength, r.ZfwCg, r.LdgWindDir, r.LdgWindSpeed,
                    r.ApproachType, r.SpeedLimit, r.FlightPhaseCopy, r.SpeedLimitAlt, r.AccAlt1Eng, r.ApprTransValue);
  }
};

// One line of a SID, STAR or approach file; element 0 of a list is its header.
struct ProcRec {
  Text<10> Name;    // procedure; in a transition the procedure it belongs to
  Text<5> Runway;   // runway, ALL, or the transition's name
  Text<4> Airport;  // header: airport
  Text<200> Legs;   // leg line for AddWpt
};

// One row of the ROUTE page; plan files carry it in a trailer leg.
struct RouteExtraRec {
  Text<15> Via;          // airway, DIRECT, or SID name
  Text<5> To;            // ident of the TO fix
  int16_t RowFlag = 0;   // 1 on the SID row and the row after it
  int16_t RowWord2 = 0;  // 0; carried through
  int16_t RowTag = 0;    // row x 16, or 1 for SID rows = LegRec.Kind of the row's legs
  int32_t FixRecNo = 0;  // record number - 1 of the TO fix in "cdu.awn" when the row was made; 0 = none
  double Lat = 0;        // deg
  double Lon = 0;        // deg
};

// One airway fix: "cdu.awn".
struct AwyFixRec {
  Text<5> Ident;
  int16_t Spare5 = 0;  // not read
  double Lat = 0;      // deg
  double Lon = 0;      // deg
  Text<1> Kind;        // V, N, X = node of the route finder, else a plain fix
  Text<1> Mark;        // X = marked in the lists
  Text<1> Spare25;     // not read

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Ident, r.Spare5, r.Lat, r.Lon, r.Kind, r.Mark, r.Spare25);
  }
};

// One point of an airway: "cdu.awp".
struct AwyPointRec {
  int32_t Fix = 0;     // fix index, from 0
  int16_t Airway = 0;  // record number in "cdu.awi", from 1
  Text<1> EndMark;     // X = stretch ends
  Text<1> NodeMark;    // X = may be scored
  Text<2> Spare8;      // not read

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Fix, r.Airway, r.EndMark, r.NodeMark, r.Spare8);
  }
};

// One airway: "cdu.awi".
struct AwyIndexRec {
  Text<6> Name;            // airway
  int32_t FirstPoint = 0;  // byte offset in "cdu.awp"
  Text<2> Spare10;         // not read

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Name, r.FirstPoint, r.Spare10);
  }
};

// Where a fix stands among the points: "cdu.awo".
struct AwyFixIndexRec {
  int16_t Fix = 0;          // fix index, from 0
  int32_t PointRecord = 0;  // record number in "cdu.awp", from 1

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.Fix, r.PointRecord);
  }
};

// A candidate of the AIRWAYS page.
struct AwyEntryRec {
  ::Text<5> Ident;
  ::Text<10> AirwayName;
  double Lat = 0;      // deg
  double Lon = 0;      // deg
  ::Text<50> Text;     // list line; the part before ">" is shown
  double Reserve = 0;  // not used
  double Turn = 0;     // deg; 999 = not scored
  double Cost = 0;     // NM
  double Dist = 0;     // NM
  ::Text<1> Kind;      // E entry point, A airway segment point
  Flag EndFlag;
  int32_t Score = 0;  // sort key
  int32_t FixNo = 0;  // record index in "cdu.awn", from 0
};

// One row of the wind pages.
struct WindRec {
  int16_t WindPhase = 0;  // 1 climb, 2 cruise, 3 descent; in [0][0] the phase shown
  int16_t WindDir = 0;    // deg true
  int16_t WindSpeed = 0;  // kt; 0 = empty row
  int32_t WindAlt = 0;    // ft; 99999 = empty row
};

// A numbered scratchpad message.
struct MsgRec {
  int16_t Number = 0;  // message number; 0 = removed
  std::string Text;
  bool Clearable = false;  // offers "CLR >"
};

// Text geometry of the second window: "torvex.max".
struct FullTextRec {
  int16_t FullTop = 0;        // top of the second window's tl(1); 1112
  int16_t FullLeft = 0;       // its left; 570
  int16_t FullWidth = 0;      // its width; 6320
  int16_t FullHeight = 0;     // only stored
  int16_t FullOffset = 0;     // distance between lines; 980
  int16_t FullFrameWord = 0;  // -1 border off, 0 on, -99 as configured

  template <class Self>
  static constexpr auto Fields(Self& r) {
    return std::tie(r.FullTop, r.FullLeft, r.FullWidth, r.FullHeight, r.FullOffset, r.FullFrameWord);
  }
};

inline bool IsDiscontinuity(const LegRec& leg) {
  return leg.Ident.First() == kBox;
}

// A latitude of 0 or -99 means that the leg has no fix of its own (manual, heading and altitude legs).
inline bool HasPosition(const LegRec& leg) {
  return leg.Lat != 0 && leg.Lat != -99 && !IsDiscontinuity(leg) && leg.Ident.First() != 0;
}
