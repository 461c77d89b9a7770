// PERF TAKE OFF, APPR and GO AROUND.
#include <cmath>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/vertical/flap_speeds.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/pages/performance/perf.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"

namespace {

// Turns stored performance data and aircraft state into markup, one string per page, returned by
// the three functions at the end. The helpers above them yield single fields, where large blue
// marks a pilot's entry, small blue a default and amber boxes a value still due. Drawing also
// changes state: the flap speeds are set for the page's own rules, the landing wind direction is
// normalised in place, and a new transition level is stored and saved.
std::string Blue(bool entered) {
  return entered ? "&bl" : "&bl|sm";
}

// The white letter lies over the green one, so that only the figures are green.
std::string FlapSpeed(int line, const std::string& letter, int speed) {
  const std::string name = "  " + letter + "=";
  if (!ZeroFuelWeightKnown()) return Tag("tc", line) + name + Dashes(3);
  return Tag("mr", line) + "&lg" + name + Format(speed, "000") + Tag("tc", line) + name;
}

std::string FlapSpeeds(FlapSpeedRules rules) {
  // The speeds in aircraftType depend on the phase, so they are set here before they are read
  // below; without this a page could show those of another phase.
  SetFlapSpeeds(rules);
  const std::string clean = rules == FlapSpeedRules::takeOff ? "[sc3]   CLEAN" : "[sc3]  CLEAN";
  return "[sc1]FLP RETR[sc2]SLT RETR" + clean + FlapSpeed(1, "F", aircraftType.FlapRetractSpeed) +
         FlapSpeed(2, "S", aircraftType.SlatRetractSpeed) + FlapSpeed(3, "O", aircraftType.CleanSpeed);
}

constexpr char kHeightLabels[] = "[sl5]&whTHR RED/ACC[sr5]ENG OUT ACC";

// Line 5: the heights as altitudes.
std::string Heights(double elevation) {
  // One changed height is enough to show both as entered. What is stored is the height above the
  // airport: 1500 at an elevation of 300 ft shows as 1800.
  const bool usual = CduData.ThrRedAlt == kUsualHeight && CduData.AccAlt == settings.DefAccAlt;
  return "[tl5]" + Blue(!usual) + NumText(CduData.ThrRedAlt + elevation) + "/" + NumText(CduData.AccAlt + elevation) +
         "[tr5]" + Blue(CduData.AccAlt1Eng != kUsualHeight) + SignedText(CduData.AccAlt1Eng + elevation);
}

std::string Runway(const Text<4>& runway) {
  return runway.Blank() ? Dashes(3) : "&lg" + PlainText(runway.Str());
}

// A computed speed counts only once the pilot has confirmed it.
std::string TakeOffSpeed(int speed) {
  // The sign carries the confirmation: -145 shows as 145, while a computed 145 still shows boxes.
  // -1 and 0 mean that there is no speed.
  return speed < -1 ? "&bl" + NumText(-speed) : "&am" + Boxes(3);
}

std::string FlapsAndTrim() {
  const std::string& entry = entries.FlapsThs;
  // With a slash the entry is shown as it stands. Without one it is the flaps alone, so "2" is
  // followed by the slash and an open field for the trim.
  if (Contains(entry, "/")) return PlainText(entry);
  return (entry.empty() ? "`]" : PlainText(entry)) + "/`  ]";
}

std::string Qnh() {
  constexpr double kDue = 180;  // NM from the destination
  // The setting is stored in inches of mercury whatever unit is selected, and 0 means not entered.
  // In hectopascals 29.92 shows as 1013.
  if (CduData.ApprQnh != 0) {
    return "&bl" + (SetData.QnhUnits ? Format(CduData.ApprQnh * kHectopascalsPerInch, "0000")
                                     : Format(CduData.ApprQnh, "00.00"));
  }
  // Near the destination the missing value becomes due and shows as amber boxes; farther away it
  // is an optional blue field.
  const bool due = GCDistance(aircraft.AcLat, aircraft.AcLon, SetData.DestLat, SetData.DestLon) < kDue;
  return due ? "&am" + Boxes(4) : "&bl`   ]";
}

std::string Wind() {
  constexpr int kCircle = 360;
  int16_t& direction = CduData.LdgWindDir;
  // The remainder of a negative number is negative in C++, hence the added circle and the second
  // remainder: -10 becomes 350, and 360 becomes 0. The reference writes the result back to
  // CduData.
  direction = static_cast<int16_t>((direction % kCircle + kCircle) % kCircle);
  // 0 stands for no wind entry at all, so a direction without a speed needs its own mark, which is
  // shown as 0.
  const int speed = CduData.LdgWindSpeed;
  if (speed == 0) return std::string("` ]") + screen.DegreeMark + "/` ]";
  return Degrees(direction) + "/" + NumText(speed == kDirectionOnly ? 0 : speed);
}

// ft; the first level in steps of 500 ft that lies 1000 ft above the database's transition altitude at this QNH.
double ComputedTransitionLevel() {
  constexpr double kStandard = 1013.2, kFeetPerHectopascal = 30;
  constexpr double kLayer = 1007, kStep = 500, kTolerance = 10;  // ft
  // TransitionLevel calls this when the stored value is not positive, so the minus sign turns the
  // database's altitude into a positive one.
  double level = -CduData.ApprTransLvl;
  // Low pressure raises the level by 30 ft per hectopascal. Without a QNH the 1000 ft layer is
  // left out too, and the altitude is merely rounded.
  if (CduData.ApprQnh != 0)
    level += kLayer + (kStandard - CduData.ApprQnh * kHectopascalsPerInch) * kFeetPerHectopascal;
  // Rounds up to the next step but forgives an excess of less than 10 ft. An altitude of 5000 ft
  // at 29.92 gives about 6013, and with 490 added the 13th step, 6500; 6005 would stay at 6000.
  return std::floor((std::abs(level) + kStep - kTolerance) / kStep) * kStep;
}

std::string TransitionLevel() {
  // A positive value is the pilot's and is used as it is; otherwise the level is computed anew at
  // each drawing, so it follows the QNH.
  const bool entered = CduData.ApprTransLvl > 0;
  const double level = entered ? CduData.ApprTransLvl : ComputedTransitionLevel();
  // The comparison keeps a redraw with an unchanged level from saving again.
  if (level != CduData.ApprTransValue && Assign(CduData.ApprTransValue, level)) SaveType();
  return Blue(entered) + "FL" + NumText(level / 100);
}

std::string ApproachSpeeds() {
  constexpr int kLeastVapp = 70, kLeastForVls = 80;  // kt
  // A negative entry is the pilot's. The two thresholds differ: 75 shows as VAPP but leaves VLS
  // dashed.
  const int vapp = std::abs(CduData.VappEntry);
  return "[sl5] VAPP[tl5]" + (vapp > kLeastVapp ? Blue(CduData.VappEntry < 0) + NumText(vapp) : "&wh---") +
         "[sc5]   VLS[tc5]" +
         (vapp > kLeastForVls ? "&lb   " + Format(std::abs(aircraftType.VlsLanding), "000") : "&wh   ---");
}

std::string Minimums() {
  // One number serves both minimums: -500 is an MDA of 500, 200 is a DH of 200, and 0 leaves both
  // fields open.
  const double minimum = CduData.DhMda;
  const std::string mda = minimum < 0 ? SignedText(-minimum) : "`   ]";
  const std::string dh = minimum > 0 ? SignedText(minimum) : minimum < 0 ? "`  ]" : "`   ]";
  return "[sr2]MDA [sr3]DH [tr2]&bl" + mda + "[tr3]&bl" + dh;
}

}  // namespace

std::string PerfTakeOff() {
  std::string text = "[sl1]&wh V1[tl1]" + TakeOffSpeed(CduData.V1Entry);
  text += "[sl2]&wh VR[tl2]" + TakeOffSpeed(CduData.VrEntry);
  text += "[sl3]&wh V2[tl3]" + TakeOffSpeed(CduData.V2Entry);
  text += "[sl4]&whTRANS ALT[tl4]" + Blue(SetData.TransAlt > 0) + NumText(std::fabs(SetData.TransAlt));
  text += kHeightLabels;
  text += IdentSet(SetData.OrigIcao) ? Heights(SetData.OrigElevation) : "[tl5]&wh----/----[tr5]&wh----";
  text += FlapSpeeds(FlapSpeedRules::takeOff);
  text += "[sr1]RWY [tr1]" + Runway(SetData.OrigRwy);
  text += "[sr2]TO SHIFT [tr2]M&lb" + (entries.ToShift != 0 ? SignedText(entries.ToShift) : "`  ]");
  text += "[sr3]FLAPS/THS[tr3]&bl" + FlapsAndTrim();
  text += "[sr4]FLEX TO TEMP[tr4]&bl" + (CduData.FlexTemp > 0 ? Format(CduData.FlexTemp, "00") : "` ]");
  // The degree mark belongs to the FLEX temperature, so that field has to be the last one
  // appended.
  return text + screen.DegreeMark;
}

std::string PerfApproach() {
  // The offset keeps temperatures below zero positive in storage, so that 0 can mean no entry: 35
  // shows as -15.
  const std::string temperature = CduData.ApprTemp > 0 ? NumText(CduData.ApprTemp - kApprTempOffset) : "`  ]";
  std::string text = "[sl0]DEST[sl1] QNH[tl1]" + Qnh();
  text += "[sl2] TEMP[tl2]&bl" + temperature + screen.DegreeMark;
  text += "[sl3]MAG WIND[tl3]&bl" + Wind();
  text += "[sl4]TRANS LVL[tl4]" + TransitionLevel();
  text += FlapSpeeds(FlapSpeedRules::approach) + ApproachSpeeds();
  text += "[sr1]FINAL [tr1]" + Runway(SetData.DestRwy) + Minimums() + "[sr4]LDG CONF ";
  // The configuration in force is large, the other one small with a star. A value other than "4",
  // an empty one included, counts as CONF3.
  return text + (CduData.LdgConf == "4" ? "[tr4]&bl|smCONF3*[tr5]&blFULL" : "[tr4]&blCONF3[tr5]&bl|smFULL*");
}

std::string PerfGoAround() {
  // The same stored heights as for take-off, here added to the elevation of the destination.
  return FlapSpeeds(FlapSpeedRules::goAround) + kHeightLabels + Heights(SetData.DestElevation);
}
