// INIT, where the pilot opens a flight, and IRS INIT, the position to which the inertial reference is aligned.
#include <cmath>
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/editing/destination.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"

namespace {

constexpr int32_t kUsualTropopause = 36090;  // ft

std::string CompanyRoute() {
  // A status text takes the place of the name for as long as it is not empty.
  if (!routes.AutoRouteStatus.empty()) return "&ye" + PlainText(routes.AutoRouteStatus);
  const Text<10>& name = SetData.CoRouteName;
  const bool missing = name.First() == kBox || name.Blank();
  // Boxes ask for a route just while an airport is missing as well. Once both are set, the name is
  // shown as it is, even if blank.
  return !BothAirportsSet() && missing ? "&am" + Boxes(8) : "&bl" + Plain(name);
}

std::string Alternate() {
  if (!IdentSet(SetData.AltnIcao)) return "----/--------";
  const Text<8>& route = SetData.AltnText;
  const bool none = route.First() == '-' || route.Blank();
  // The suffix 01 is added for display; AltnText itself does not change.
  return "&lb" + Plain(SetData.AltnIcao) + "/" + (none ? "--------" : Plain(route) + "01");
}

std::string FlightNumber() {
  return SetData.FlightNumber.Blank() ? "&am" + Boxes(8) : "&bl" + PlainText(SetData.FlightNumber.Str());
}

// With automatic alignment the reference is ready a moment after the page has first been looked at.
void AlignByItself() {
  constexpr float kAlignTime = 5;  // s
  const float now = platform::SecondsOfDay();
  // A start time of 0 means that no alignment is running. The first call starts it, and a later
  // one ends it and sets 0 again, so it depends on the page being built repeatedly.
  if (pages.AlignStartTime == 0) {
    // Start minus now is negative as time passes, hence the absolute value: 100 and 106 give 6,
    // which is over the limit. If midnight falls between, the difference is huge and the alignment
    // ends at once instead of hanging.
    pages.AlignStartTime = now;
  } else if (std::abs(pages.AlignStartTime - now) > kAlignTime) {
    pages.AlignStartTime = 0;
    flight.IrsAligned = true;
  }
}

std::string AlignmentRequest() {
  constexpr double kSurelyFlying = 100;  // ft above the ground
  // An aircraft this high is taken as aligned, even without a link or automatic alignment.
  if (aircraft.AcRadarAlt >= kSurelyFlying) flight.IrsAligned = true;
  if (flight.IrsAligned || !aircraft.LinkActive) return "";
  // The request is still returned when this call completes the alignment; it disappears the next
  // time the page is built.
  if (settings.AutoAlign) AlignByItself();
  return "[tr2]&amREQUEST [sr2]&amINIT ";
}

std::string CostIndex() {
  // Zero or less means that nothing was entered, while 1 is an entered 0. A stored 36 shows as 35.
  if (CduData.CostIndex <= 0) return "&am" + Boxes(3);
  if (CduData.CostIndex == 1) return "|sm&bl0";
  // The record holds one more. As a float again, the difference is the short number that the pilot entered.
  return "&bl" + NumText(static_cast<float>(Number(CduData.CostIndex) - 1));
}

std::string CruiseLevel() {
  if (!BothAirportsSet() || SetData.CruiseAlt == 0) return "&am" + Boxes(5) + "/" + Boxes(3);
  const double standardTemp = 15 - 1.98 * SetData.CruiseAlt / 1000;  // deg C
  // The standard temperature is stored, not just shown: 35000 ft gives 15 - 69.3 = -54.3. Later
  // calls keep that value until CrzTemp is kNoCruiseTemp again.
  if (entries.CrzTemp == kNoCruiseTemp) entries.CrzTemp = standardTemp;
  // Rounding without the sign makes -54.3 show as -54; rounding down with it would give -55.
  const int degrees = Whole(std::floor(std::abs(entries.CrzTemp)));
  return (SetData.CruiseAlt > flight.RecMaxAlt ? "&wh" : "&bl") + AltText(SetData.CruiseAlt) + "/" + NumText(-degrees) +
         screen.DegreeMark;
}

std::string Airport(const Text<4>& icao) {
  return IdentSet(icao) ? Plain(icao) : Boxes(4);
}

std::string Tropopause() {
  // The usual value is written to entries, so an entered 36090 looks the same as no entry.
  if (entries.TropoAlt == 0) entries.TropoAlt = kUsualTropopause;
  return entries.TropoAlt == kUsualTropopause ? "&bl|sm36090" : "&bl" + SignedText(entries.TropoAlt);
}

}  // namespace

// Building this page also changes state: it sets the route flags, may clear the cruise altitude,
// runs the alignment and fills in the standard temperature and tropopause.
void BuildInit() {
  SetData.RouteModified = true;
  SetData.RouteActivated = true;
  if (!BothAirportsSet()) SetData.CruiseAlt = 0;

  std::string& text = screen.PageText;
  text = "[cls][tit]&whINIT[pag]&wh}";
  text += "[sl1] CO RTE[tl1]" + CompanyRoute();
  text += "[sl2]ALTN/CO RTE[tl2]" + Alternate();
  text += "[sl3]FLT NBR[tl3]" + FlightNumber();
  text += AlignmentRequest() + "[tr3]IRS INIT>";
  text += "[sl5]COST INDEX[tl5]" + CostIndex();
  text += "[sl6]CRZ FL/TEMP[tl6]" + CruiseLevel();
  // The colour is shared, so one airport alone is still shown in &am beside the boxes of the
  // other.
  text += std::string("[sr1]FROM/TO [tr1]") + (BothAirportsSet() ? "&bl" : "&am") + Airport(SetData.OrigIcao) + "/" +
          Airport(SetData.DestIcao);
  text += "[tr5]WIND>[sr6]TROPO[tr6]" + Tropopause();
}

void BuildIrsInit() {
  screen.PageText = "[cls][tit]&whIRS INIT[pag] [sl2]LATI[sr2]LONG[tl6]<RETURN";
  // An OrigLat of exactly 0 stands for no position, and both fields then show dashes.
  screen.PageText += SetData.OrigLat == 0
                         ? "[tl2]----.--[tr2]-----.--"
                         : "[tl2]&bl|sm" + LatText(SetData.OrigLat) + "[tr2]&bl|sm" + LonText(SetData.OrigLon);
}
