/*
 * Builds the flight as an XML text with performance, airports and waypoints, in one of two forms
 * chosen by the variant. Writer collects the lines and leaves the form of each to XmlLine, so the
 * functions that supply the values are the same for both. The finished text goes to a local file
 * first, and the shared copies are made from that. Arrival times rest on the time base of the last
 * prediction run, as in the route texts.
 */
#include "mcdu/predictions/route_xml.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/leg_list.h"
#include "mcdu/predictions/route_texts.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"

namespace {

std::string Seven(double value) {
  return Format(value, "0.0000000");
}
std::string One(Number value) {
  return Format(value, "0.0");
}

// The texts of the elements, each line made in the form of the variant.
class Writer {
 public:
  explicit Writer(int variant) : variant_(variant) {}

  void Raw(std::string_view line) { text_.append(line).append("\r\n"); }
  // An empty value makes XmlLine write the bare tag. Closing tags come about in the same way, with
  // the slash as part of the name.
  void Open(int level, std::string_view tag) { Put(level, tag, ""); }
  void Put(int level, std::string_view tag, std::string_view value) { Raw(XmlLine(variant_, level, tag, value)); }
  template <size_t N>
  void Put(int level, std::string_view tag, const Text<N>& value) {
    // Passes the field with its filling blanks, which XmlLine trims off.
    Put(level, tag, value.Full());
  }
  const std::string& Text() const { return text_; }

 private:
  int variant_;
  std::string text_;
};

void WritePerformance(Writer& xml) {
  const auto number = [&xml](std::string_view tag, Number value) { xml.Put(2, tag, NumText(value)); };
  xml.Open(1, "performance");
  xml.Put(2, "manufacturer", "Airbus");
  xml.Put(2, "actype", CduData.AircraftType);
  xml.Put(2, "callsign", SetData.FlightNumber);
  number("v1", CduData.V1Entry);
  number("vr", CduData.VrEntry);
  number("v2", CduData.V2Entry);
  number("vref", CduData.VappEntry);
  number("zfw", CduData.ZeroFuelWeight);
  // A stored 36 is written as 35. Without the max a stored 0 would come out as -1.
  number("costindex", std::max(CduData.CostIndex - 1, 0.0F));  // the record holds one more, 0 is none
  number("crzalt", SetData.CruiseAlt);
  number("clbias", CduData.ClbSpeed);
  number("clbmach", CduData.ClbMach);
  number("crzias", CduData.CrzSpeed);
  number("crzmach", CduData.CrzMach);
  number("desias", CduData.DesSpeed);
  number("desmach", CduData.DesMach);
  xml.Open(1, "/performance");
}

bool IsOpen(const Text<4>& airport) {
  return airport.Full().find(kBox) != std::string_view::npos;
}

void WriteAirport(Writer& xml, const Text<4>& airport, const Text<4>& runway, double lat, double lon, double alt) {
  xml.Put(3, "airport", IsOpen(airport) ? "----" : airport.Full());
  xml.Put(3, "runway", runway);
  xml.Put(3, "lat", Seven(lat));
  xml.Put(3, "lon", Seven(lon));
  xml.Put(3, "alt", One(alt));
}

void WriteFlight(Writer& xml) {
  const SetDataRec& data = SetData;
  // One open airport is enough for the title "$NDEF", while WriteAirport judges each by itself and
  // still names the other.
  const bool open = IsOpen(data.OrigIcao) || IsOpen(data.DestIcao);
  xml.Open(1, "flightplan");
  xml.Put(2, "title", open ? "$NDEF" : std::string(data.OrigIcao.Full()) + " to " + std::string(data.DestIcao.Full()));
  xml.Put(2, "coroute", data.CoRouteName);
  xml.Open(2, "origin");
  WriteAirport(xml, data.OrigIcao, data.OrigRwy, data.OrigLat, data.OrigLon, data.OrigElevation);
  xml.Put(3, "modifying", ifexec() ? "1" : "0");
  xml.Open(2, "/origin");
  xml.Open(2, "destination");
  WriteAirport(xml, data.DestIcao, data.DestRwy, data.DestLat, data.DestLon, data.DestElevation);
  xml.Open(2, "/destination");
  xml.Open(1, "/flightplan");
}

void WriteWaypoint(Writer& xml, int row, const LegRec& leg) {
  xml.Open(2, "waypoint");
  xml.Put(3, "seq", NumText(row));
  xml.Put(3, "id", leg.Ident);
  xml.Put(3, "lat", Seven(leg.Lat));
  xml.Put(3, "lon", Seven(leg.Lon));
  xml.Put(3, "alt", One(leg.AltCstr));
  xml.Put(3, "pred_alt", One(leg.Alt));
  xml.Put(3, "spd", NumText(leg.Speed));
  xml.Put(3, "distance", One(leg.LegDist));
  // A negative value marks a constraint, which is written with its sign turned: -5000 gives
  // 5000.0. Without one the element is left out.
  if (leg.AltCstr < 0) xml.Put(3, "alt_constraint", One(-leg.AltCstr));
  if (leg.Speed < 0) xml.Put(3, "spd_constraint", One(-leg.Speed));
  xml.Put(3, "track", One(leg.Course));
  xml.Put(3, "eta", ZuluTime(ArrivalTime(leg.Eta)));
  xml.Put(3, "eta_epoch", NumText(DateSeconds(platform::Today(), ArrivalTime(leg.Eta))));
  xml.Open(2, "/waypoint");
}

}  // namespace

void WriteRouteXml(int variant) {
  Writer xml(variant);
  xml.Raw("");
  xml.Raw("<orvane>");
  WritePerformance(xml);
  WriteFlight(xml);
  xml.Open(1, "route");
  const List<LegRec> rows = ListPlan().Entries;
  // Rows count from 1, and the index also serves as the sequence number.
  for (int i = 1; i <= rows.Last(); ++i) WriteWaypoint(xml, i, rows[i]);
  xml.Open(1, "/route");
  xml.Raw("</orvane>");

  constexpr auto kLasts = platform::Lasts::thisRun;
  const std::string name = variant == 0 ? "routeout" : "routexml";
  // Without the local file there is nothing to copy, and without a shared folder the local one is
  // all that is made. The copy ending in A is tried only after the first has succeeded.
  if (!WriteBytes(name + ".xml", xml.Text(), kLasts) || settings.DataDir.empty()) return;
  if (platform::Copy(name + ".xml", settings.DataDir + name + ".xml", kLasts)) {
    platform::Copy(name + ".xml", settings.DataDir + name + "A.xml", kLasts);
  }
}

std::string XmlLine(int variant, int level, std::string_view tag, std::string_view value) {
  // A record field that was never filled begins with a zero character and an open one with an
  // entry box. Both give the bare tag, like an empty text.
  const bool set = !value.empty() && value[0] != 0 && value[0] != kBox;
  std::string line(static_cast<size_t>(level) * 3, ' ');
  line.append("<").append(Trim(tag));
  // Variant 0 puts the value in quotes behind the name, as in clbmach=".78", and writes no closing
  // tag. Other variants put it between an opening and a closing tag.
  if (set && variant == 0) {
    line.append("=\"").append(Trim(value)).append("\">");
  } else if (set) {
    line.append(">").append(Trim(value)).append("</").append(Trim(tag)).append(">");
  } else {
    line += '>';
  }
  // Replaces the commas of the whole line, so a decimal comma cannot reach the file. Commas inside
  // names and other texts become points as well.
  std::replace(line.begin(), line.end(), ',', '.');
  return line;
}
