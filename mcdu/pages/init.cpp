// INIT, where the pilot opens a flight, and IRS INIT, the position to which the inertial reference is aligned.
#include <cmath>
#include <string>

#include "mcdu/common/numbers.h"
#include "mcdu/common/state.h"
#include "mcdu/common/texts.h"
#include "mcdu/display/markup.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/state.h"
#include "mcdu/routes/state.h"
#include "platform/clock.h"

namespace {

// Marks a temperature that is still open; CruiseLevel replaces it with the standard one as soon as
// a cruise altitude is known.
constexpr double kNotEntered = 999;          // of pages.CrzTemp
constexpr int32_t kUsualTropopause = 36090;  // ft

std::string Boxes(size_t count) {
  return std::string(count, kBox);
}

template <size_t N>
std::string Plain(const Text<N>& text) {
  return PlainText(std::string(text.Full()));
}

bool BothAirportsSet() {
  return IdentSet(SetData.OrigIcao) && IdentSet(SetData.DestIcao);
}

// A status of the automatic route goes before any name. The boxes appear only while an airport is
// missing and no name is there; with both airports set, the name field is shown as it stands, even
// blank.
std::string CompanyRoute() {
  if (!routes.AutoRouteStatus.empty()) return "&ye" + PlainText(routes.AutoRouteStatus);
  const Text<10>& name = SetData.CoRouteName;
  const bool missing = name.First() == kBox || name.Blank();
  return !BothAirportsSet() && missing ? "&am" + Boxes(8) : "&bl" + Plain(name);
}

// A route that is blank or starts with "-" counts as none. Only a real route name gets the "01"
// behind it.
std::string Alternate() {
  if (!IdentSet(SetData.AltnIcao)) return "----/--------";
  const Text<8>& route = SetData.AltnText;
  const bool none = route.First() == '-' || route.Blank();
  return "&lb" + Plain(SetData.AltnIcao) + "/" + (none ? "--------" : Plain(route) + "01");
}

std::string FlightNumber() {
  return SetData.FlightNumber.Blank() ? "&am" + Boxes(8) : "&bl" + PlainText(SetData.FlightNumber.Str());
}

// With automatic alignment the reference is ready a moment after the page has first been looked at.
void AlignByItself() {
  constexpr float kAlignTime = 5;  // s
  const float now = platform::SecondsOfDay();
  // Zero means that no wait is running. The first call notes the time and a later call ends the
  // wait, so the page has to be built again for the alignment to complete.
  if (pages.AlignStartTime == 0) {
    // The clock starts again at midnight. A start at 86399 s seen at 1 s gives a difference of
    // 86398, so the wait then ends at once instead of hanging.
    pages.AlignStartTime = now;
  } else if (std::abs(pages.AlignStartTime - now) > kAlignTime) {
    pages.AlignStartTime = 0;
    pages.IrsAligned = true;
  }
}

std::string AlignmentRequest() {
  constexpr double kSurelyFlying = 100;  // ft above the ground
  // Height is tested first, so an aircraft already in the air counts as aligned even without a
  // link and is not asked for it.
  if (guidance.AcRadarAlt >= kSurelyFlying) pages.IrsAligned = true;
  if (pages.IrsAligned || !guidance.LinkActive) return "";
  // If this call completes the alignment, the request is still returned once and goes away with
  // the next build.
  if (lifecycle.AutoAlign) AlignByItself();
  return "[tr2]&amREQUEST [sr2]&amINIT ";
}

std::string CostIndex() {
  // The stored value is the entry plus one, which leaves 0 free for "not entered": stored 1 shows
  // 0, stored 36 shows 35.
  if (CduData.CostIndex <= 0) return "&am" + Boxes(3);
  if (CduData.CostIndex == 1) return "|sm&bl0";
  // The record holds one more. As a float again, the difference is the short number that the pilot entered.
  return "&bl" + NumText(static_cast<float>(Number(CduData.CostIndex) - 1));
}

std::string CruiseLevel() {
  if (!BothAirportsSet() || SetData.CruiseAlt == 0) return "&am" + Boxes(5) + "/" + Boxes(3);
  // At 35000 ft this gives 15 - 69.3 = -54.3, of which the page shows -54.
  const double standardTemp = 15 - 1.98 * SetData.CruiseAlt / 1000;  // deg C
  // Filled in only while the mark 999 is there; after that the value stays, also when the cruise
  // altitude changes.
  if (pages.CrzTemp == kNotEntered) pages.CrzTemp = standardTemp;
  const int degrees = Whole(std::floor(std::abs(pages.CrzTemp)));
  return (SetData.CruiseAlt > guidance.RecMaxAlt ? "&wh" : "&bl") + AltText(SetData.CruiseAlt) + "/" +
         NumText(-degrees) + common.DegreeMark;
}

std::string Airport(const Text<4>& icao) {
  return IdentSet(icao) ? Plain(icao) : Boxes(4);
}

std::string Tropopause() {
  // Zero means not set, and the usual height is then stored, not just shown. An entry of exactly
  // 36090 looks the same as the default.
  if (pages.TropoAlt == 0) pages.TropoAlt = kUsualTropopause;
  return pages.TropoAlt == kUsualTropopause ? "&bl|sm36090" : "&bl" + SignedText(pages.TropoAlt);
}

}  // namespace

void BuildInit() {
  // Building this page also changes the route state: both flags are set at each build, and the
  // cruise altitude is dropped while an airport is missing.
  SetData.RouteModified = true;
  SetData.RouteActivated = true;
  if (!BothAirportsSet()) SetData.CruiseAlt = 0;

  std::string& text = pages.PageText;
  text = "[cls][tit]&whINIT[pag]&wh}";
  text += "[sl1] CO RTE[tl1]" + CompanyRoute();
  text += "[sl2]ALTN/CO RTE[tl2]" + Alternate();
  text += "[sl3]FLT NBR[tl3]" + FlightNumber();
  text += AlignmentRequest() + "[tr3]IRS INIT>";
  text += "[sl5]COST INDEX[tl5]" + CostIndex();
  text += "[sl6]CRZ FL/TEMP[tl6]" + CruiseLevel();
  text += std::string("[sr1]FROM/TO [tr1]") + (BothAirportsSet() ? "&bl" : "&am") + Airport(SetData.OrigIcao) + "/" +
          Airport(SetData.DestIcao);
  text += "[tr5]WIND>[sr6]TROPO[tr6]" + Tropopause();
}

void BuildIrsInit() {
  pages.PageText = "[cls][tit]&whIRS INIT[pag] [sl2]LATI[sr2]LONG[tl6]<RETURN";
  // A latitude of exactly 0 stands for a position that is not set, and the longitude then gives
  // way to dashes too.
  pages.PageText += SetData.OrigLat == 0
                        ? "[tl2]----.--[tr2]-----.--"
                        : "[tl2]&bl|sm" + LatText(SetData.OrigLat) + "[tr2]&bl|sm" + LonText(SetData.OrigLon);
}
