/*
 * Finds localizers and runways in navdata and converts single values of their records. The
 * searches return pointers into its tables, not copies.
 */
#include "mcdu/flightplan/runways.h"

#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/navdata.h"

const NavaidRec* FindRunwayIls(std::string_view airport, std::string_view designator) {
  if (TrimEnd(designator).empty()) return nullptr;  // no runway is chosen yet
  // Element 0 holds the count; the entries from 1 on are positions in Navaids.
  for (int i = 1; i <= navdata.IlsIndex[0]; ++i) {
    const NavaidRec& ils = navdata.Navaids[navdata.IlsIndex[i]];
    if (ils.Kind == "ILS" && Contains(ils.Name, TrimEnd(airport)) && Contains(ils.Name, TrimEnd(designator)))
      return &ils;
  }
  return nullptr;
}

double MagneticCourse(const NavaidRec& station) {
  return Norm360(RoundAway(station.Course + GetMagVar(station.Lat, station.Lon)));
}

const RunwayRec* FindRunwayNamedIn(std::string_view text, const Text<4>& airport) {
  // The added space lets a designator such as "18 " match at the end of the text too, as in
  // "RW18".
  const std::string padded = std::string(text) + " ";
  for (const RunwayRec& runway : navdata.Runways) {
    if (runway.Airport == airport && Contains(padded, runway.Name.Full().substr(0, 3))) return &runway;
  }
  return nullptr;
}

double PlannedCourse(const RunwayRec& runway) {
  constexpr double kBogotaCorrection = 6.4;  // deg
  return runway.Course - (runway.Airport == "SKBO" ? kBogotaCorrection : 0);
}

double PlannedElevation(const RunwayRec& runway) {
  // A field below sea level counts as 1 ft, while 0 stays 0.
  return runway.Elevation < 0 ? 1.0 : runway.Elevation;
}

float PlannedLength(const RunwayRec& runway) {
  return static_cast<float>(runway.Length / kFeetPerMile);
}
