/*
 * Reads the shared state records anew at each call and keeps nothing itself. Each item becomes a
 * line of name, blank and value, closed by CR LF, while the hint at the end has no line break. The
 * values are therefore those that the guidance and the predictions last wrote.
 */
#include "mcdu/guidance/status_text.h"

#include <string_view>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/stored.h"

namespace {

std::string CommandWords() {
  std::string words;
  // Raw words, not converted: CmdAlt counts tens of feet, so 3300 means 33000 ft, and a CmdVS of
  // 8000 is no rate.
  for (const int word : {flight.CmdSpeed, flight.CmdAlt, flight.CmdVS, flight.CmdMode}) {
    words += (words.empty() ? "" : " ") + NumText(word);
  }
  return words;
}

}  // namespace

std::string StatusText() {
  const int active = SetData.ActiveLeg;
  std::string text;
  const auto line = [&text](std::string_view name, const std::string& value) {
    text.append(name).append(" ").append(value).append("\r\n");
  };
  line("Link", aircraft.LinkActive ? "active" : "not active");
  line("Position", LatTextPlain(aircraft.AcLat) + " " + LonTextPlain(aircraft.AcLon));
  line("Altitude", Format(aircraft.AcAlt, "0"));
  line("Speed", Format(aircraft.AcIAS, "0"));
  line("Phase", NumText(flight.FlightPhase));
  line("Active leg", NumText(active) + " " + plan.FlightLegs[active].Ident.Str());
  line("Track", Format(flight.GuidanceTrack, "0.0"));
  line("Command words", CommandWords());
  line("Last prediction run", ZuluTime(predictions.LastPredictionsTime));
  return text + "(double-click to hide)";
}
