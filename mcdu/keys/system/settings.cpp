// The unit's switches: DISPLAY, SETTINGS, PROTECTION, AUTOBRAKES, and EXIT/SHUTDOWN.
#include "mcdu/pages/system/settings.h"

#include <algorithm>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/process.h"

namespace {

// Works for integer switches as well as bool: any non-zero value becomes 0, and 0 becomes 1.
template <class Switch>
void Invert(Switch& on) {
  on = !on;
}

void InvertAndLayOut(bool& on) {
  Invert(on);
  Form_Resize();
}

// A remote copy of the unit gets a second to see the code.
void TellRemoteCopy(int code) {
  constexpr int kServing = 5;
  if (!cockpit.SlowPoll) return;
  SetRemoteLoad(code);
  fsRequest();
  Sleep(1);
  // Puts the ordinary word back, so that the code is seen as a single event and not as a lasting
  // state.
  SetRemoteLoad(kServing);
  fsRequest();
}

void SwitchFont() {
  constexpr int kBoldFont = 26, kNormalFont = 27;
  InvertAndLayOut(settings.FontBold);
  // Shown before the remote copy is told, since that may pause for a second.
  ShowPage("DISPLAY");
  TellRemoteCopy(settings.FontBold ? kBoldFont : kNormalFont);
}

void UseUsualKeys() {
  constexpr int kUsualKeys = 30;
  settings.KeyLayout = "N1";
  Form_Resize();
  TellRemoteCopy(kUsualKeys);
}

void EnterFafMiles() {
  constexpr double kNearest = 2, kFarthest = 20;  // NM
  constexpr int16_t kFafMoved = 6;                // reason for new predictions
  const double miles = Val(TakeEntry());
  // A number outside the range is dropped without a word and the old distance stays; predictions
  // are asked for in either case.
  if (miles >= kNearest && miles <= kFarthest) Assign(SetData.FafMiles, miles);
  predictions.RecalcRequest = kFafMoved;
}

void EnterStandbyQnh() {
  if (side.ScratchText.empty()) return;
  // With QnhUnits set the entry is in hectopascals already, otherwise it is in inches and is
  // converted.
  const double hectopascals = Val(TakeEntry()) * (SetData.QnhUnits ? 1 : kStbyHpaPerInch);
  int16_t sixteenths = 0;
  // The simulator's word counts sixteenths: 1013 hPa is sent as 16208. This narrower field is
  // tested first, so a refused number changes neither the stored setting nor the simulator.
  if (!Assign(sixteenths, hectopascals * 16)) return Refuse();
  Assign(entries.StbyQnh, hectopascals);
  WriteOffsetI(offset::kStandbyQnh, sixteenths);
}

void EnterRunwayLength() {
  constexpr double kLongest = 15000;  // ft
  // A longer runway is cut to the limit, not refused: 18000 is stored as 15000.
  if (!Assign(CduData.RunwayLength, std::min(Val(TakeEntry()), kLongest))) return Refuse();
  SaveType();
}

// The autopilot panel hears it twice, in two words for the same.
void SwitchPressureUnit() {
  constexpr int kHectopascals = 63, kInches = 62, kFirstWord = 100;
  // Reads the switch when called, so the switch must be inverted first. For hectopascals the panel
  // gets 163 and, after the pause, 63.
  const auto tellPanel = [](int plus) {
    WriteOffsetI(offset::kPanelCommand, (SetData.QnhUnits ? kHectopascals : kInches) + plus);
    fsRequest();
  };
  Invert(SetData.QnhUnits);
  CduData.BaroUnitCode = SetData.QnhUnits ? 1 : 2;
  SaveType();
  tellPanel(kFirstWord);
  Sleep(1);
  tellPanel(0);
}

void SwitchWeightUnit() {
  LoadType();
  Invert(SetData.WeightUnits);
  // Both fields must agree before the record is stored; set means kilograms.
  CduData.WeightInKg = SetData.WeightUnits;
  SaveType();
}

// false: the key changes no setting.
bool ChangeSetting(int key) {
  // L6 and R3 do not get here, because SettingKeys handles them first. A refused number still
  // counts as handled, so the page is drawn again.
  switch (key) {
    case L1:
      Invert(SetData.AutoTuneNavs);
      break;
    case L2:
      EnterFafMiles();
      break;
    case L3:
      EnterStandbyQnh();
      break;
    case L4:
      EnterRunwayLength();
      break;
    case L5:
      Invert(settings.ShowComXpdr);
      break;
    case R1:
      SwitchPressureUnit();
      break;
    case R2:
      SwitchWeightUnit();
      break;
    case R4:
      Invert(SetData.Preflight);
      ApplyModelMode();
      break;
    case R5:
      Invert(settings.FlushOnStart);
      // Turning the switch on also flushes at once; turning it off flushes nothing.
      if (settings.FlushOnStart) FlushAllData(false);
      break;
    default:
      return false;
  }
  return true;
}

void SwitchOff() {
  WriteLog("power off");
  platform::PowerOff();
}

// Tells the simulator's computers to shut down; the word is sent three times, since one of them may be busy.
void SwitchAllOff() {
  const auto send = [] {
    // 0xABCD is above the largest int16_t; the cast keeps its bits, as -21555.
    fsWriteI(offset::kShutDown, static_cast<int16_t>(0xABCD));
    fsRequest();
  };
  // Saved before the first pause, while the program is certain to be still running.
  SaveSettings();
  fsInitialize(0.0);
  fsInitialize(1.0);
  Sleep(1);
  send();
  send();
  Sleep(1);
  send();
  Sleep(1);
  fsInitialize(0.0);
  Sleep(6);
  SwitchOff();
  Sleep(4);
  ExitProgram();
}

}  // namespace

// Cases that break have the page drawn again below; those that return have shown a page themselves
// or leave the display as it is.
bool DisplayOptionKeys(int key) {
  switch (key) {
    case L1:
      ShowPage("FULL");
      return true;
    case L2:
      Form_KeyDown('O', kCtrl);
      break;
    case L3:
      InvertAndLayOut(settings.ThalesKeyboardOn);
      break;
    case L4:
      InvertAndLayOut(settings.KeyDirAlt);
      break;
    case L5:
      SwitchFont();
      return true;
    case L6:
      ShowPage("MENU");
      return true;
    case R1:
      Invert(settings.InvertSlash);
      break;
    case R2:
      Invert(settings.ThalesInvert);
      break;
    case R3:
      UseUsualKeys();
      return true;
    case R4:
      SetData.Brightness = 1;
      return true;
    case R5:
      Form_KeyDown('R', kCtrl);
      break;
    default:
      return false;
  }
  ShowIfStillOnDisplay("DISPLAY");
  return true;
}

bool SettingKeys(int key) {
  BackToPrimaryPlan();  // the type record is stored only with the flight being flown
  if (key == L6 || key == R3) {
    ShowPage(key == L6 ? "MENU" : "AUTOBR");
    return true;
  }
  if (!ChangeSetting(key)) return false;
  // Some settings pause, as the pressure unit does, and the pilot may have left the page by then.
  ShowIfStillOnDisplay("SETTING");
  return true;
}

bool ProtectionKeys(int key) {
  if (key == L6) {
    ShowPage("SETTING");
    return true;
  }
  // Needed for the SaveType below; leaving with L6 stores nothing and so does without it.
  BackToPrimaryPlan();
  if (key == L1) Invert(settings.AutoFlapRetract);
  if (key == L2) Invert(settings.AutoFlapExtract);
  if (key == L4) Invert(settings.LimitFcuSpeed);
  SaveType();  // always with the speed protection on, so L3 cannot switch it off
  ShowPage("PROT");
  return true;
}

bool AutobrakeKeys(int key) {
  if (key >= L1 && key <= L5) {
    // L1 to L5 send 0 to 4. Every other key just returns to SETTING.
    WriteOffsetI(offset::kAutobrake, key - L1);
    fsRequest();
  }
  ShowPage("SETTING");
  return true;
}

// L1 ends the program, L4 also powers off this machine, and R5 takes the simulator's computers
// down first. R5 has no save here because SwitchAllOff does its own.
bool ExitKeys(int key) {
  if (key == L1) {
    SaveSettings();
    ExitProgram();
  } else if (key == L4) {
    SaveSettings();
    SwitchOff();
  } else if (key == R5) {
    SwitchAllOff();
  }
  return true;
}
