// PROG: the phase of the flight, its altitudes, and the way to a point of the pilot's choice.
#include <cmath>
#include <random>
#include <string>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/times.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"

namespace {

constexpr double kLowestLevel = 1000;  // ft; up to here an altitude counts as not set

double ProgAccEst = 0;  // NM
float ProgAccTime = 0;  // s; when it was drawn

std::string Title() {
  const int phase = flight.FlightPhase;
  // Climb is titled TO up to the acceleration altitude: with the origin at 300 ft and AccAlt at
  // 1500, below 1800 ft. The speed mode is left out until then.
  if (phase == kClimbPhase && aircraft.AcAlt < SetData.OrigElevation + CduData.AccAlt) return "[sl0][tit]&grTO    ";
  const std::string name = phase == kClimbPhase ? "CLIMB" : phase == kCruisePhase ? "CRZ" : "DESCENT";
  return std::string("[sl0]&gr    ") + (aircraft.SpdManaged ? "ECON" : "SPD ") + "[tit]&gr" + name;
}

std::string CruiseLevel() {
  if (plan.FlightLegs.Empty() || SetData.CruiseAlt <= kLowestLevel) return "&am" + Boxes(5);
  // A cruise altitude above the recommended maximum loses its blue and turns white.
  return (SetData.CruiseAlt > flight.RecMaxAlt ? "&wh" : "&bl") + AltText(SetData.CruiseAlt);
}

// Positive above the descent path.
std::string Deviation() {
  // AltDeviation has the opposite sign. Rounding goes down to tens of feet: -127 gives +120, and
  // 127 gives -130, whose minus comes from the number itself.
  const int feet = Whole(std::floor(-flight.AltDeviation / 10) * 10);
  return (feet < 0 ? "" : "+") + NumText(feet);
}

std::string Altitudes() {
  if (flight.FlightPhase > kCruisePhase) return "[sl1] CRZ[tl1]-----[ti2]VDEV=[tr2]&gr" + Deviation();
  return (flight.FlightPhase == kCruisePhase ? "[sl1] CRUISE[tl1]" : "[sl1] CRZ[tl1]") + CruiseLevel();
}

std::string BearingAndDistance() {
  // The chosen point is the first record of PathLegs; a blank ident, or one that begins with code
  // 0, means that none is chosen.
  const LegRec& point = predictions.PathLegs[1];
  if (point.Ident.Blank() || point.Ident.First() == 0)
    return std::string("[tl4]|sm  ---") + screen.DegreeMark + "/----[ti4]&wh|smTO[tr4]&bl`    ]";
  const double bearing = CourseTo(aircraft.AcLat, aircraft.AcLon, point.Lat, point.Lon);
  const double distance = GCDistance(aircraft.AcLat, aircraft.AcLon, point.Lat, point.Lon);
  return "[ti4]&wh|smTO[tr4]&bl" + PlainText(point.Ident.Str()) + "[tl4]|sm  " + Degrees(RoundEven(bearing)) + "/" +
         Format(distance, "000");
}

// The simulator's position is exact, so the figure is made up.
std::string EstimatedAccuracy() {
  constexpr double kHeld = 25;                 // s
  constexpr double kBest = 0.3, kWorst = 0.8;  // NM
  // Seeded from the clock once, at the first drawing.
  static std::minstd_rand random(static_cast<std::minstd_rand::result_type>(platform::Ticks()));
  // The figure is held for a while, since a new one at each redraw would make it flicker.
  if (Older(ProgAccTime, kHeld)) {
    ProgAccEst = std::uniform_real_distribution(kBest, kWorst)(random);
    ProgAccTime = Now();
  }
  return FormatNum(ProgAccEst, "0.0");
}

}  // namespace

void BuildProgress() {
  if (flight.FlightPhase == 0) flight.FlightPhase = kClimbPhase;
  std::string& text = screen.PageText;
  text = "[cls]" + Title() + "[pag]" + PlainText(SetData.FlightNumber.Str()) + Altitudes();
  text += "[sl4]  BRG/DIST" + BearingAndDistance();
  text += "[sc1]  OPT[tc1]" + (flight.OptAlt > kLowestLevel ? "&lg " + AltText(flight.OptAlt) : " -----");
  text += "[sr1]REC MAX[tr1]&ma" + AltText(flight.RecMaxAlt) + " ";
  text += "[sl3] UPDATE AT[tl3]&bl*`  ][sl5] PREDICTIVE[tl5]<GPS[tr5]GPS PRIMARY";
  text += "[sl6]REQUIRED[sr6]ACCUR ESTIMATED[tl6]|sm&bl1.0NM[tr6]|sm&gr HIGH     " + EstimatedAccuracy() + "NM";
}
