/*
 * Builds the plan text in one string: a head from SetData, then the origin, the legs and the
 * destination as numbered waypoints. The helpers ask NewForm again for each part, so SimVersion
 * must stay the same while a text is built. Nothing is stored here; the caller gets the string.
 */
#include "mcdu/common/text/texts.h"
#include "mcdu/setup/sim_plan_file.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

// The form with a version line, which names the region of a waypoint and its ident twice.
bool NewForm() {
  // A SimVersion of 0 (not read) or -1 (none) falls below this and gives the old form.
  constexpr int32_t kFirstVersion = 7;
  return aircraft.SimVersion >= kFirstVersion;
}

std::string Place(double lat, double lon, double elevation) {
  return LatToStr(lat) + ", " + LonToStr(lon) + ", " + Format(elevation, "000000.00");
}

std::string Names(const std::string& ident) {
  return NewForm() ? ident + ", , " + ident : ident;
}

// Freq 113.5 gives "V", 350 gives "N" and 0 gives "I". In the old form the reader strips the "AA"
// before an ident only if it finds "+LOCWAY" here.
std::string KindOf(const LegRec& leg) {
  constexpr double kFirstNdbFrequency = 120;  // below it MHz, else kHz
  const std::string letter = leg.Freq >= kFirstNdbFrequency ? "N" : leg.Freq > 0 ? "V" : "I";
  return NewForm() ? letter : letter + "+LOCWAY";
}

std::string AirwayOf(const LegRec& leg) {
  std::string airway;
  // The last row with the leg's tag wins; a leg of Kind 0 gets an empty airway.
  for (const RouteExtraRec& row : plan.RouteExtra) {
    if (leg.Kind != 0 && row.RowTag == leg.Kind) airway = row.Via.Str();
  }
  return airway;
}

std::string DeparturePosition() {
  // Code 0 (never set) and code 8 (entry boxes) lie below this bound and give "UNKNOWN".
  constexpr char kLastUnset = 30;
  return NewForm() && SetData.OrigRwy.First() > kLastUnset ? SetData.OrigRwy.Str() : "UNKNOWN";
}

}  // namespace

std::string SimPlanText() {
  const std::string origin = SetData.OrigIcao.Str(), destination = SetData.DestIcao.Str();
  const std::string originPlace = Place(SetData.OrigLat, SetData.OrigLon, SetData.OrigElevation);
  const std::string destinationPlace = Place(SetData.DestLat, SetData.DestLon, SetData.DestElevation);
  std::string text;
  const auto put = [&text](const std::string& line) { text += line + "\r\n"; };
  put("[flightplan]");
  if (NewForm()) put("AppVersion=9.0.30612");
  put("title=" + origin + " to " + destination);
  put("description=" + origin + ", " + destination);
  put("type=IFR");
  put("routetype=3");
  put("cruising_altitude=" + NumText(SetData.CruiseAlt));
  put("departure_ID=" + origin + ", " + originPlace);
  put("departure_position=" + DeparturePosition());
  put("destination_ID=" + destination + ", " + destinationPlace);
  put("departure_name=" + origin);
  put("destination_name=" + destination);

  int number = 0;
  // The number rises only with a written line, so a leg left out makes no gap.
  const auto putWaypoint = [&](const std::string& fields) { put("waypoint." + NumText(number++) + "=" + fields); };
  putWaypoint((NewForm() ? "," : "") + Names(origin) + ", A, " + originPlace + (NewForm() ? ", \"" : ","));
  for (int i = 1; i < plan.FlightLegs.Last(); ++i) {  // the destination stands for the last leg
    const LegRec& leg = plan.FlightLegs[i];
    if (!HasPosition(leg)) continue;
    putWaypoint((NewForm() ? "AA, " : "AA") + Names(leg.Ident.Str()) + ", " + KindOf(leg) + ", " +
                Place(leg.Lat, leg.Lon, 0) + ", " + AirwayOf(leg));
  }
  // Must come last: the reader accepts the plan only if its last waypoint bears the ident in
  // destination_ID.
  putWaypoint((NewForm() ? ", " : "") + Names(destination) + ", A, " + destinationPlace + ",");
  return text;
}
