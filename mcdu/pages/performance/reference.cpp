// TAKEOFF REF and APPROACH REF: thrust, flaps, speeds and weight for the two ends of the flight.
#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/weights.h"
#include "mcdu/flightplan/runways.h"
#include "mcdu/guidance/vertical/flaps.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/performance/perf.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

// Builds two reference pages in screen.PageText from fixed labels and from fields that the helpers
// return as markup. The take-off page draws on the stored entries and the measured temperature;
// the approach page also looks up the landing runway and its ILS at each drawing and leaves out
// what it does not find. Stored values carry marks: a negative speed is the pilot's, a negative N1
// is a manual one, and the selected temperature has 100 added.
constexpr char kFrame[] = "[se6][tl6]< INDEX[pag]1/1";
constexpr int16_t kMissing = -1;   // a speed or weight that the pilot has yet to enter
constexpr size_t kDesignator = 3;  // characters of a runway's name

double Fahrenheit(double celsius) {
  return RoundEven(1.8 * celsius + 32);
}

std::string OutsideTemperature() {
  constexpr double kRamRise = 7592;  // square knots for one degree
  // Takes off the warming by the airstream, which grows with the square of the true airspeed: at
  // 275 kt, 75625 / 7592 is about 10 degrees. At a standstill nothing is taken off.
  const double celsius = aircraft.OutsideAirTemp - aircraft.AcTAS * aircraft.AcTAS / kRamRise;
  // Fahrenheit is derived from the unrounded Celsius value, so the two figures shown need not
  // convert exactly into each other.
  return NumText(Whole(celsius)) + " C " + NumText(Whole(Fahrenheit(celsius))) + " F";
}

std::string N1Text(float n1) {
  return Format(std::abs(n1), "0.0") + "%";
}

// Lines 2 and 3.
std::string TakeoffThrust() {
  constexpr int kNone = 70;  // and below, as stored
  // A stored 145 means 45 C and shows with 113 F. At 70 or less, which would be -30 C, no
  // temperature counts as selected.
  const bool reduced = SetData.N1TempEntry > kNone;
  const int celsius = SetData.N1TempEntry - kStoredTempOffset;
  // A manual N1 goes before a reduced one, so with both the label is MAN.
  const std::string kind = CduData.N1FlexRef < 0 ? "MAN " : reduced ? "RED " : "";
  return "[tl2]" + (reduced ? NumText(celsius) + " C +" + Format(Fahrenheit(celsius), "00") + " F" : "-- C") +
         "[sl3]_3_" + kind + PlainText(CduData.EnginesRate.Str()) + " N1[tl3]" + N1Text(CduData.N1FlexRef);
}

// The entry, without one the lever.
std::string Flaps(const Text<2>& entry) {
  constexpr int kSlatsAndFlaps = 11;
  // A text whose first character is code 0 is as empty as a blank one, so both fall back on the
  // lever.
  const std::string setting = entry.Blank() || entry.First() == 0 ? FlapLeverText() : std::string(entry.Full());
  // The first step with slats and flaps can arrive as 11 or as "1+"; both show as 1+F.
  return Val(setting) == kSlatsAndFlaps || setting == "1+" ? "1+F" : PlainText(setting);
}

// A computed speed stands in the middle, the pilot's at the key.
std::string Speed(int line, int speed) {
  // 140 goes to the middle, -140 to the key as 140.
  return Tag(speed > 0 ? "mr" : "tr", line) + NumText(std::abs(speed));
}

std::string TakeoffSpeed(int line, int speed) {
  // Both 0 and -1 mean no speed. Without this test -1 would show as a pilot's speed of 1.
  return speed == 0 || speed == kMissing ? Tag("tr", line) + Dashes(3) : Speed(line, speed);
}

std::string WeightUnit() {
  return SetData.WeightUnits ? "  K G" : "  L B";
}

std::string_view Designator(std::string_view name) {
  // Cuts the name to three characters and trims it, so that "09" with and without padding compares
  // equal and "27L" stays whole. A shorter or empty name is no problem for substr.
  return TrimEnd(name.substr(0, kDesignator));
}

std::string LandingRunway() {
  // The airport has to match as well, because many airports share the same runway names.
  const auto runway = std::ranges::find_if(navdata.Runways, [](const RunwayRec& r) {
    return r.Airport == SetData.DestIcao && Designator(r.Name.Trim()) == Designator(SetData.DestRwy.Trim());
  });
  if (runway == navdata.Runways.end()) return "";
  return "[sl4]_3_" + Plain(SetData.DestIcao) + " " + Plain(SetData.DestRwy) + "[tl4]" +
         NumText(Whole(runway->Length)) + " FT";
}

std::string LandingIls() {
  if (SetData.DestIcao.Blank()) return "";
  const NavaidRec* const ils = FindRunwayIls(SetData.DestIcao.Trim(), Designator(SetData.DestRwy.Trim()));
  if (!ils) return "";
  const std::string_view name = ils->Name.Full();
  return "[sl5]_3_ILS " + Plain(SetData.DestRwy) + "[tl5]" + Format(ils->Freq, "000.00") + " " +
         PlainText(std::string(name.substr(0, name.find(' ') + 1))) + "[sr5]FRONT CRS_3_[tr5]" +
         Format(MagneticCourse(*ils), "000");
}

}  // namespace

void BuildTakeoffRef() {
  // The weight is demanded as boxes before the flight alone; later the gross weight is shown even
  // without an entry.
  const bool weightMissing = SetData.Preflight && CduData.ZeroFuelWeight == kMissing;
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_TAKEOFF REF[sl1]_3_OAT[sl2]_3_SEL TEMP[sl4]_3_FLAPS[sr1]VSPDS     V1_3_[sr2]VR_3_[sr3]V2_3_";
  text += kFrame;
  text += "[tl1]" + OutsideTemperature() + TakeoffThrust() + "[tl4]" + Flaps(CduData.ToFlaps);
  text += TakeoffSpeed(1, CduData.V1Entry) + TakeoffSpeed(2, CduData.VrEntry) + TakeoffSpeed(3, CduData.V2Entry);
  text += "[sr4]GWT" + WeightUnit() + "[tr4]";
  text += weightMissing ? Boxes(3) + "." + Boxes(1) : WeightText(SetData.GrossWeight);
}

void BuildApproachRef() {
  if (CduData.LdgConf == "DE") CduData.LdgConf = "";  // what is left of "DELETE"
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_APPROACH REF[sl2]_3_GA N1[si1]F L A P S[sr1]VREF_3_";
  text += kFrame;
  // 0 means no approach speed. Otherwise the sign decides the place, as for the take-off speeds.
  text += "[tl2]" + N1Text(CduData.N1ToRef) + (CduData.VappEntry == 0 ? "[mr1]---" : Speed(1, CduData.VappEntry));
  text += "[sr4]F L A P / S P E E D_3_[tr4]- - / - - -[ti1]" + Flaps(CduData.LdgConf);
  text += "[sl1]_3_G R O S S   W T" + WeightUnit() + "[tl1]" + WeightText(SetData.GrossWeight);
  text += LandingRunway() + LandingIls();
}
