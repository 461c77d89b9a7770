// VERT REV: the fuel, the speed limit and the constraints at one waypoint of the plan.
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/weights.h"
#include "mcdu/labels/markup.h"
#include "mcdu/pages/builders.h"
#include "mcdu/predictions/predicted_fuel.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

std::string FuelLine() {
  // Besides the predictions as a whole, the selected leg needs an entry of its own; otherwise the
  // title line ends after the waypoint.
  if (!FuelPredicted() || !predictions.LegFuel.Has(SetData.SelectedLeg)) return "";
  const double fuel = predictions.LegFuel[SetData.SelectedLeg];
  // EXTRA is what will be burnt from here to the last leg: 12000 lb here and 9000 lb there leave
  // 3000 lb. At the last leg it is 0.
  return "[sl1]&gr  EFOB=" + WeightText(fuel) + " EXTRA=" + WeightText(fuel - FuelAtDestination());
}

std::string SpeedLimit(int speed, int32_t altitude) {
  constexpr int kUsual = 250;  // kt
  // 250 with an altitude of 10000 gets |sm; 240, or an altitude of 0, does not.
  return (altitude > 0 && speed == kUsual ? "&ma|sm" : "&ma") + NumText(speed) + "/" + NumText(altitude);
}

std::string SpeedConstraint(int speed) {
  // A constraint is stored as a negative number, and zero or more means there is none. If IsMach
  // accepts it, -780 shows as .78; otherwise -250 shows as 250.
  if (speed >= 0) return "&bl*`  ]";
  return "&ma" + (IsMach(speed) ? Format(-speed / 1000.0, ".00") : NumText(-speed));
}

}  // namespace

void BuildVertRev() {
  const LegRec leg = plan.FlightLegs[SetData.SelectedLeg];
  std::string& text = screen.PageText;
  text = "[cls][tit]VERT REV AT  [pag]&gr" + PlainText(leg.Ident.Str()) + "   " + FuelLine();
  // Every phase but the descent gets the climb limit. The two limits are kept in different
  // records.
  text += leg.Phase == kDescentPhase ? "[sl2] DES SPD LIM[tl2]" + SpeedLimit(CduData.SpeedLimit, CduData.SpeedLimitAlt)
                                     : "[sl2] CLB SPD LIM[tl2]" + SpeedLimit(SetData.SpdLimSpeed, SetData.SpdLimAlt);
  text += "[sl3] SPD CSTR[tl3]" + SpeedConstraint(leg.Speed);
  text += "[sl5] WIND[sr2]UTC CSTR [tr2]&bl`  ]*[sr3]ALT CSTR ";
  // The altitude follows the same rule as the speed: -5000 is a constraint at 5000.
  text += "[tr3]" + (leg.AltCstr < 0 ? "&ma" + AltText(-leg.AltCstr) : "&bl`    ]*");
  text += "[tr4]STEP PRED>[tl6]<RETURN";
}
