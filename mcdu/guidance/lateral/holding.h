// Flying a holding pattern: the entry, the circuits and the way out. flight.HoldData describes the pattern.
#pragma once

#include "mcdu/guidance/lateral/steering.h"
#include "mcdu/state/records.h"

// Keeps HoldData in step with the plan: fills it for the first hold ahead, works out the entry, and takes the hold off
// the pages when the plan holds none any more.
void PrepareHold();

// The hold at the active leg, which is entered from the direction of the start.
class HoldPattern {
 public:
  HoldPattern(const LegRec& leg, const GeoPoint& start);
  LegFlight Fly();

 private:
  // Values of HoldData.Phase; none = on the way to the fix.
  enum Phase : int16_t { none, turnOutbound, outbound, turnInbound, inbound, parallel, teardrop };

  LegFlight Approach();
  LegFlight ReturnAtOnce();
  double TurnOutbound();
  double FlyOutbound(double track);
  double TurnInbound();
  LegFlight FlyInbound();
  LegFlight Leave(double track);
  void Begin(Phase phase);
  double Outbound() const;
  PathSteering InboundTrack() const;  // its end is the fix

  const GeoPoint fix, start;
  const double inboundCourse;  // deg true
  const int side;              // 1 right turns, -1 left turns
};
