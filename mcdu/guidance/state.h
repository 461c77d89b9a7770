// What the cycles of this folder remember from one pass to the next.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/state/records.h"

// Where the active leg begins. It counts for the way from that FROM waypoint to that leg.
struct LegBeginning {
  LegRec From, Leg;
  GeoPoint Place;
  bool Missed = false;  // the aircraft has passed the end too far aside and is on its way back
  double TurnLeft = 0;  // deg; of the turn to the fix that the aircraft has begun, 0 = none
};

// What the guidance cycle remembers from one pass to the next.
struct GuidanceMemory {
  int64_t RunningSince = 0;  // ticks of the clock; 0 = no cycle is running
  LegBeginning Beginning;
  bool TurnPending = false;         // the active leg begins with a turn to the side that it names
  bool LastLegPassed = false;       // the aircraft is beyond the end of the plan
  double Detour = 0;                // NM flown to the active leg's fix beyond the distance to it, as in a turn
  bool HeadingAsked = false;        // the pilot has been told that there is no path,
  bool HeadingKept = false;         // and the autopilot
  double DmeDistance = -1;          // NM; from the station of an active DME leg, -1 = not measured yet
  double HoldLat = 0, HoldLon = 0;  // deg; where the present phase of the hold began
  bool ParallelReturn = false;      // the turn inbound follows a parallel entry
  double LastAlt = 0;               // ft; of the last cycle
  int16_t TookOff = 0;              // 10 s; time of day of the take-off, 0 = not known
  double LastLat = 0, LastLon = 0;  // deg; as last polled: without a simulator predictions put the aircraft elsewhere
  double Bank = 0;                  // deg; as last polled
  double LastHeading = 0;           // deg true; of the last cycle
  GeoPoint LastPlace;               // of the last cycle; 0, 0 = not known
  double LastHeight = 0;            // ft above the ground; the same
  bool Stood = false;               // the same
  bool OutOfSight = false;          // the simulator has been silent since then
  bool Placed = false;              // the simulator has put the aircraft there since then, in the air
  GeoPoint Obeyed;                  // where the aircraft has last flown or turned as commanded,
  double OffTrack = 0;              // deg; and how far it has been off that heading since then
  bool LeavesFinal = false;         // the way to go has begun on the final on which the aircraft still is
  bool OnFinal = false;             // the aircraft is there, on its way to the runway
  bool HighAboveDest = false;       // the aircraft has been well above the approach since DecelPassed was last set
  int64_t StoppingSince = 0;        // ticks; slow on the ground after a flight, 0 = not
  int64_t AirborneSince = 0;        // ticks; well above the ground, before the flight counts as begun; 0 = not
  bool FlightSeen = false;          // this run has seen the aircraft fly, or found it landed
  bool TakenBack = false;           // a new goal has been typed in this descent of the pilot
  double HighestInClimb = 0;        // ft; since the climb began, or the pilot has typed a new goal
  GeoPoint Landed;                  // where, in a flight that is not over; 0, 0 = not, or well in the air again
  bool RollsOut = false;            // on the ground after a flight that is not over
  bool NextPlanned = false;         // there the pilot has entered a plan for the next one
  GeoPoint TookOffAt;               // where the flight has begun; 0, 0 = a fix has been passed since, or not known
  std::array<std::string, 2> PlansFlown;  // as the plan was when the flight ended; a later one is for the next flight
  std::array<double, 3> OptAltInputs{};   // Mach, ft, kt; what OptAlt was worked out from
  bool WordsWritten = false;              // Words has reached the simulator over the present link
  std::array<int32_t, 7> Words{};         // command words as last written

  // The pilot's edits, after which the phase is judged anew
  int KeysAtWork = 0;      // line keys that have not ended yet
  bool Edited = false;     // one has ended since then
  bool NewGoal = false;    // a cruise level has been typed, or another destination inserted
  bool TopPassed = false;  // the aircraft is beyond the top of its descent; before the edit
};

// A value that goes to the simulator only when it changes.
class ToldValue {
 public:
  // The simulator does not know this value yet; the caller writes it.
  bool IsNews(double value) {
    const bool news = value != last || (doubted && value != 0);
    last = value;
    doubted = false;
    return news;
  }
  void Doubt() { doubted = true; }  // the simulator may be a new one, in which every word is 0

 private:
  double last = 0;
  bool doubted = false;
};

struct GuidanceState {
  std::string RemoteScratchText;  // scratchpad last read from the remote-unit words
  std::string WrittenRemotePage;  // page name last written to them
  std::string LastRemoteText;     // markup last pushed; emptied to have the next page pushed whatever it is
  double RemoteLoadWord = 0;      // load word 0x5430 last read
  int32_t LastSimCheck = -1;      // check word of the link last seen
  double WindFrom = 0;            // deg true; as last polled
  double WindSpeed = 0;           // kt
  float FlapChangeTime = 0;       // s; last change; 0 = none
  int32_t FlapsPos = 0;           // aircraft.FlapsPosRaw once it stood still for 1.5 s
  bool GoAroundToga = false;      // the lever position that began the go-around still stands
  ToldValue N1LimitWord, Minimums, DestElevation;  // 0.1 %, ft, ft
  GuidanceMemory Memory;
};
extern GuidanceState guidance;
