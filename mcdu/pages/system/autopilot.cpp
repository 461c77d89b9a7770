// What the autopilot is told and does: AUTOPILOT, AT FACTORS and FMC COMMAND.
#include "mcdu/pages/system/autopilot.h"

#include <cmath>
#include <string>
#include <tuple>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/simulator/outputs.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/times.h"
#include "mcdu/pages/builders.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/flight_values.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/stored.h"

namespace {

// The autopilot program reports one factor at a time, so the page gathers them.
struct Factors {
  // Each keeps its last reported value and shows 0 until its first report arrives.
  int PitchFactor = 0, BankFactor = 0, FcuCycle = 0;
  float FactorTime = 0;  // s; last report read
} factors;

// Takes at most one report a second. The thousands of the word tell which factor it carries and
// the rest is its value: 2015 sets BankFactor to 15, and 30012 sets FcuCycle to 12. The two other
// factors keep what they had.
void ReadFactorReport() {
  constexpr int kPitch = 1, kBank = 2, kCycle = 30;  // the thousands of the word
  if (!Older(factors.FactorTime, 1)) return;
  // 0 belongs to none of the three kinds, so it changes no factor.
  int16_t word = 0;
  fsReadI(offset::kFactorReport, word);
  if (word / 1000 == kPitch) factors.PitchFactor = word % 1000;
  if (word / 1000 == kBank) factors.BankFactor = word % 1000;
  if (word / 1000 == kCycle) factors.FcuCycle = word % 1000;
  factors.FactorTime = Now();
}

// Writes the left column that both autopilot pages share. Mach comes in hundredths and altitude in
// hundreds of feet, so 78 shows as 0.78 and 350 as 35000. Heading comes as finished text because
// the callers format it differently, while V/S is taken from aircraft.ApVS for both.
std::string Targets(double speed, double machHundredths, const std::string& heading, double altitudeHundreds) {
  std::string text = "[sl1]_3_IAS[tl1]" + Polled(NumText(speed));
  text += "[sl2]_3_MACH[tl2]" + Polled(Format(machHundredths / 100, "0.00")) + "[sl3]_3_HDG[tl3]" + Polled(heading);
  text += "[sl4]_3_ALTITUDE[tl4]" + Polled(NumText(altitudeHundreds * 100));
  return text + "[sl5]_3_V/S[tl5]" + Polled(NumText(aircraft.ApVS));
}

std::string PanelAutopilot() {
  const auto& panel = aircraft.McpModeValues;
  std::string text = "[clr][tit]_3_QX AUTOPILOT";
  text += Targets(panel[kMcpSpeed], panel[kMcpMach], NumText(panel[kMcpHeading]), panel[kMcpAltitude]);
  text += "[sr1]A/P MODE[tl6]<MENU";
  // The factors are shown only while the family's own autopilot is in command. Otherwise the page
  // ends here with the FS prompt.
  if (!OwnAutopilotInCommand()) return text + "[tr1]FS>";
  return text + "[tr1]QX>[sr2]PITCH FACTOR[tr2]" + SignedText(factors.PitchFactor) + "[sr3]BANK FACTOR[tr3]" +
         SignedText(factors.BankFactor) + "[sr4]FCU CYCLE[tr4]" + SignedText(factors.FcuCycle);
}

std::string SimulatorAutopilot() {
  constexpr int kHeadingMode = 1;  // bit of ApModeBits1
  const auto state = [](bool active) { return std::string(active ? "ACTIVE" : "INACTIVE"); };
  std::string text = "[clr][tit]_3_FS AUTOPILOT";
  // Altitude is rounded to whole hundreds before Targets multiplies it again: 34960 ft gives 350
  // and shows as 35000.
  text += Targets(aircraft.ApIAS, aircraft.ApMach, Format(RoundEven(aircraft.ApHdg), "000"),
                  RoundEven(aircraft.ApAlt / 100));
  text += "[sr1]A/P_3_[tr1]" + Polled(state(aircraft.ApMaster != 0));
  // Only the lowest bit of the mode word counts here; the other bits are masked off.
  text += "[sr2]HDG_3_[tr2]" + Polled(state(Whole(aircraft.ApModeBits1) & kHeadingMode));
  return text + "[sr3]QX LNAV_3_[tr3]" + state(flight.LnavOn);
}

}  // namespace

void BuildAutopilot() {
  // Spreads the elements of McpModeValues as separate arguments of fsMCPModes. This must come
  // before PanelAutopilot, which reads them.
  std::apply(fsMCPModes, aircraft.McpModeValues);
  // The word arrives unsigned, so a negative value has to be brought back: 65036 becomes -500.
  if (double& word = aircraft.McpModeValues[kMcpSignedWord]; word > 32768) word -= 65536;

  const bool viaPanel = FlownViaPanel();
  screen.PageText = viaPanel ? PanelAutopilot() : SimulatorAutopilot();
  // Read after the text has been built, so a new factor appears when the page is next built.
  if (viaPanel) ReadFactorReport();
  screen.PageText += "[sr5]CONTROL_3_[tr5]";
  // VIA FCU needs both the setting and a live link. With a link alone the simulator's autopilot is
  // named, and without a link NOT CONN.
  screen.PageText += viaPanel ? "VIA FCU" : aircraft.LinkActive ? "FS A/P" : "NOT CONN";
}

void BuildAtFactors() {
  std::string& text = screen.PageText;
  text = "[clr][tit]_5_AT FACTORS[pag] ";
  text += "[sl1]_3_SPD PCT < 11000 FT[tl1]" + SignedText(CduData.Spd1Pct);
  text += "[sl2]_3_SPD PCT > 11000 FT[tl2]" + SignedText(CduData.Spd2Pct);
  text += "[sl3]_3_THR LIMIT PCT[tl3]" + SignedText(CduData.LimPct);
  text += "[sl4]_3_LVL CHNG PCT[tl4]" + SignedText(CduData.FlchPct);
}

void BuildCommand() {
  constexpr int kNoVertSpeed = 8000;  // ft/min, and above
  std::string& text = screen.PageText;
  text =
      "[clr][tit]_5_FMC COMMAND[sl1]IAS/MACH[sl2]ALTITUDE[sl3]HEADING[tl6]<MENU[sl4]V/S[sl5]MODE"
      "[sr1]FLIGHT PHASE[sr2]1=CLB 2=CRZ[tr2]|sm3=DES 4=APP[sr5]VDEV";
  // The sign is turned before rounding down, so a deviation of 12.3 shows as -13 and one of -12.3
  // as 12.
  text += "[tr5]" + SignedText(Whole(std::floor(-flight.AltDeviation)));
  // A speed of 0 or less is not put to the Mach test and shows as a plain number. A Mach number
  // has its digits set behind a point, so 78 reads .78.
  const bool mach = flight.CmdSpeed > 0 && IsMach(flight.CmdSpeed);
  text += "[tl1]&ma" + (mach ? " ." + NumText(flight.CmdSpeed) : SignedText(flight.CmdSpeed));
  // CmdAlt counts tens of feet: 3500 shows as 35000.
  text += "[tl2]&ma" + SignedText(flight.CmdAlt * 10);
  // Cut down to the tenth, not rounded, so 359.97 shows as 359.9 and never as 360.0.
  text += "[tl3]&ma " + Format(std::floor(flight.GuidanceTrack * 10) / 10.0, "000.0");
  // Values from kNoVertSpeed upwards mean that no vertical speed is commanded and show as dashes.
  text += "[tl4]&ma" + (flight.CmdVS < kNoVertSpeed ? SignedText(flight.CmdVS) : " ----");
  text += "[tl5]&ma" + SignedText(flight.CmdMode) + "[tr1]&lb" + SignedText(flight.FlightPhase);
}
