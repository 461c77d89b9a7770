#include "mcdu/guidance/passed_points.h"

#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

// Past the point on the way to the end of its leg. An aircraft that still turns onto the leg, or has left it, flies
// another way, and so a point abeam tells nothing.
bool Passed(const LegRec& point) {
  if (point.Code != SetData.ActiveLeg) return point.Code < SetData.ActiveLeg;
  const LegRec& fix = plan.FlightLegs[point.Code];
  const double heading = aircraft.AcMagHdg - aircraft.AcMagVar;
  const double onwards = HasPosition(fix) ? CourseTo(point.Lat, point.Lon, fix.Lat, fix.Lon) : heading;
  const double fromPoint = CourseTo(point.Lat, point.Lon, aircraft.AcLat, aircraft.AcLon);
  return std::abs(AngleDiff(heading, onwards)) < 90 && std::abs(AngleDiff(fromPoint, onwards)) < 90;
}

}  // namespace

void DropPassedPoints() {
  // While a run is due or a modification waits for EXEC, they belong to another plan than the one being flown.
  if (aircraft.OnGround || predictions.PredictionsDue || ifexec()) return;
  List<LegRec>& points = predictions.PublishedPseudoLegs;
  for (int i = points.Last(); i >= 1; --i) {
    if (Passed(points[i])) points.Remove(i);
  }
}
