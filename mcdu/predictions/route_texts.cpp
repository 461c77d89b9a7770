/*
 * Writes the flight as lines of text into two files of the shared folder. Both begin with the same
 * speeds and airports and share the runway block; they differ in the flight data and in the legs
 * they list. Each text is built completely in memory before it is written. Arrival times come from
 * the time base of the last run, so the predictions have to be stored in the legs first.
 */
#include "mcdu/predictions/route_texts.h"

#include <string>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/flightplan/leg_list.h"
#include "mcdu/predictions/run/run_state.h"
#include "mcdu/predictions/state.h"
#include "mcdu/state/list.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"

namespace {

class Lines {
 public:
  void operator()(std::string_view line) { text_.append(line).append("\r\n"); }
  const std::string& Text() const { return text_; }

 private:
  std::string text_;
};

template <size_t N>
std::string Raw(const Text<N>& text) {
  // Keeps the blanks that fill the field, so columns line up and a reader can cut at fixed places:
  // "WPD" is written as "WPD     ".
  return std::string(text.Full());
}

void WriteHead(Lines& line) {
  line(";negative speeds are confirmed speeds");
  // A positive number or 0 has a blank where the sign would be, as in "vr= 0" beside "v1=-140".
  line("v1=" + SignedText(CduData.V1Entry));
  line("vr=" + SignedText(CduData.VrEntry));
  line("v2=" + SignedText(CduData.V2Entry));
  line("vref=" + SignedText(CduData.VappEntry));
  line(Raw(SetData.OrigIcao) + Raw(SetData.DestIcao));
}

void WriteRunways(Lines& line) {
  line(Raw(SetData.OrigRwy));
  line(LatTextPlain(SetData.OrigLat) + " " + LonTextPlain(SetData.OrigLon));
  line(Raw(SetData.DestRwy));
  line(LatTextPlain(SetData.DestLat) + " " + LonTextPlain(SetData.DestLon));
  line("[routelist]");
}

// The keys that only "route.bin" has. A field that begins with a blank or with entry boxes holds nothing.
void WriteFlight(Lines& line) {
  const auto unlessEmpty = [&line](const char* key, const auto& text) {
    if (text.First() > ' ') line(key + Raw(text));
  };
  line("crzalt=" + SignedText(CruiseAltOf(SetData)));
  line("lastwpt=" + SetData.LastWaypoint.Str());
  line("callsign=" + Raw(SetData.FlightNumber));
  unlessEmpty("coroute=", SetData.CoRouteName);
  unlessEmpty("orig=", SetData.OrigIcao);
  unlessEmpty("dest=", SetData.DestIcao);
}

std::string CourseDistanceTime(const LegRec& leg) {
  return FormatNum(leg.Course, "000.0") + ", " + FormatNum(leg.LegDist, "0000.0") + ", " +
         ZuluTime(ArrivalTime(leg.Eta));
}

std::string RouteText() {
  Lines line;
  WriteHead(line);
  WriteFlight(line);
  WriteRunways(line);
  const List<LegRec>& legs = plan.FlightLegs;
  // Legs before the active one are passed and left out. An active leg beyond the last one gives a
  // list without rows.
  for (int i = SetData.ActiveLeg; i <= legs.Last(); ++i) {
    const LegRec& leg = legs[i];
    line(Raw(leg.Ident) + "," + LatTextPlain(leg.Lat) + ", " + LonTextPlain(leg.Lon) + ", " + CourseDistanceTime(leg));
  }
  return line.Text();
}

// The plan as the LEGS page lists it, in decimal degrees and with speeds and altitudes.
std::string OutRouteText() {
  Lines line;
  WriteHead(line);
  WriteRunways(line);
  // Starts at the top of the list, not at the active leg.
  const LegList listed = ListPlan();
  for (const LegRec& leg : listed.Entries) {
    line(Raw(leg.Ident) + "," + FormatNum(leg.Lat, "#00.0000000") + ", " + FormatNum(leg.Lon, "#000.0000000") + ", " +
         CourseDistanceTime(leg) + ", " + FormatNum(leg.Speed, "00000") + ", " + FormatNum(leg.AltCstr, "00000"));
  }
  return line.Text();
}

}  // namespace

void WriteRouteTexts() {
  WriteBytes(settings.DataDir + "route.bin", RouteText(), platform::Lasts::thisRun);
  WriteBytes(settings.DataDir + "outroute.bin", OutRouteText(), platform::Lasts::thisRun);
}

double ArrivalTime(int eta) {
  // Eta counts in steps of 10 seconds: a base of 36000 and an Eta of 360 give 39600, or 11:00. The
  // sum is not wrapped at midnight, so 86000 and 100 give 87000.
  return runs.PredTimeBase + 10.0 * eta;
}
