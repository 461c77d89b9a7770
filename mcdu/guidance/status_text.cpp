#include "mcdu/guidance/status_text.h"

#include <string_view>

#include "mcdu/common/numbers.h"
#include "mcdu/common/texts.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"

namespace {

std::string CommandWords() {
  std::string words;
  for (const int word : {guidance.CmdSpeed, guidance.CmdAlt, guidance.CmdVS, guidance.CmdMode}) {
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
  line("Link", guidance.LinkActive ? "active" : "not active");
  line("Position", LatTextPlain(guidance.AcLat) + " " + LonTextPlain(guidance.AcLon));
  line("Altitude", Format(guidance.AcAlt, "0"));
  line("Speed", Format(guidance.AcIAS, "0"));
  line("Phase", NumText(guidance.FlightPhase));
  line("Active leg", NumText(active) + " " + flightplan.FlightLegs[active].Ident.Str());
  line("Track", Format(guidance.GuidanceTrack, "0.0"));
  line("Command words", CommandWords());
  line("Last prediction run", ZuluTime(panel.LastPredictionsTime));
  return text + "(double-click to hide)";
}
