// Start-up from the settings to the running cycles.
#include <string>

#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/sim_io.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/times.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/arrival.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/guidance/resumption.h"
#include "mcdu/lifecycle/frmLoad.h"
#include "mcdu/lifecycle/modSettings.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/saved_state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "mcdu/setup/stored_flight.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/library.h"
#include "platform/loop.h"
#include "platform/window.h"

namespace {

constexpr int kUsualHeight = 8970, kUsualWidth = 5715;  // twips
constexpr int kKeyR = 82;

// The database has been read now. After a go-around no plan names the approach, but the progress knows its ILS.
void FindArrival() {
  if (!ProgressWaits()) LookUpArrivalIls();
  SupplyMissedApproach(plan.MissedLegs, SetData);
}

// What this program itself publishes for the display programs. Everything else in the shared folder belongs to others.
constexpr const char* kPublishedFiles[] = {"tmp.pln",       "sec.pln",      "pfd.pln",       "pfd.plt", "route.bin",
                                           "outroute.bin",  "route.txt",    "plan.bin",      "awy.tmp", "routeout.xml",
                                           "routeoutA.xml", "routexml.xml", "routexmlA.xml", "qm.txt",  "cont.bin"};

void PrepareWindow() {
  if (settings.EhidOn) settings.UseOpenGL = true;
  WriteLog("fnt");
  TestFont();
  WriteLog("fntdone");
  if (SetData.MainHeight != 0) return;
  SetData.MainHeight = kUsualHeight;
  SetData.MainWidth = kUsualWidth;
}

void TellOfResetOptions() {
  if (!lifecycle.SettingsReset) return;
  FlushAllData(false);
  platform::MessageBox("TORVEX-FMC",
                       "Some MCDU Options have been reset.\rPlease check your MENU, CLB, CRZ, DES settings.");
}

// The holding comes back as it was set up, but nobody flies it until the flight is resumed.
void RestoreHold() {
  SetData.AutoVnav = false;
  flight.HoldData = SetData.Hold;
  flight.HoldData.LegTime = 1;
  flight.HoldData.LegDistance = 0;
  flight.HoldData.Active = false;
  flight.HoldData.HoldKeyToggle = false;
  flight.HoldData.Entry = " ";
  flight.HoldData.Armed = 0;
}

void FillBlankSettings() {
  if (SetData.FafMiles == 0) SetData.FafMiles = 10;
  if (SetData.FlightNumber.First() == 0) SetData.FlightNumber = "AZA152";
}

void PlaceWindow() {
  WriteLog("resize");
  Form_Resize();
  RestorePlace();
  RestoreSecondPlace();
  platform::RunPending();
}

void CleanSharedFolder() {
  if (settings.DataDir.empty()) return;
  for (const char* name : kPublishedFiles) platform::Delete(settings.DataDir + name);
}

// The plan's file has the airports too, but not the lengths of their runways: those alone must not cost a sound plan.
void DropDamagedFlight() {
  if (!IsFlyable(SetData)) SetData.OrigRwyLength = SetData.DestRwyLength = 0;
  if (IsFlyable(SetData) && IsFlyable(plan.FlightLegs)) return;
  Complain("the flight of the last session is damaged and has been dropped");
  FlushAllData();
}

void RestorePlan() {
  if (SetData.TransAlt == 0) {
    SetData.TransAlt = -18000;  // negative: not entered by the pilot
    KeepTypeRecord();
  }
  ReadPlan(navdata.NavDir + "cdu.rou");
  DropDamagedFlight();
  side.ScratchText.clear();
  plan.SavedLegs.Clear();
  flight.ApprPlanLegs.Clear();
}

// PERF CLB shows the stored speed, so it must be flown as well.
void RestoreClimbSpeed() {
  if (CduData.PreselSpeed != 0) entries.ClbSpeedEntry = NumText(CduData.PreselSpeed);
}

void FlushAsConfigured() {
  if (settings.FlushPending != 0) {
    FlushAllData(false);
    settings.FlushPending = 0;
  }
  if (SetData.Preflight) LoadType();
  ApplyModelMode();
}

// Until the simulator answers. Only a flight that was under way goes on in the air.
void PlaceAircraft() {
  aircraft.OnGround = !ProgressWaits();
}

void OpenLink() {
  if (!platform::Entry("cdu", "fsInitialize"))
    Complain("libcdu.so is missing beside the program or cannot be loaded: there is no link to the simulator");
  fsInitialize(0.0);
  fsInitialize(1.0);
}

void TakeOffTitleBar() {
  if (!settings.TitleBarOn) ToggleTitleBar();
  panel.ResizeGuard = false;
  RestorePlace();  // the place counts for the window without its frame
}

void KeepPlace() {
  RestoreSecondPlace();
  if (MainWindow()->window.WindowState() == platform::State::normal) RestorePlace();
}

void AwaitSerialUnit() {
  constexpr double kLongestWait = 10, kRound = 0.01;  // s
  if (settings.ElanPort == 0) return;
  for (const float start = Now(); !cockpit.ElanReady && !Older(start, kLongestWait); Sleep(kRound)) ElanProc();
  screen.ShownPageText.clear();
  ShowPage("MENU");
}

void FinishSettings() {
  if (SetData.FirstStartDone != 0) return;
  const bool bold = settings.FontBold;
  const platform::State shown = MainWindow()->window.WindowState();
  Form_KeyDown(kKeyR, kCtrl);
  MainWindow()->window.WindowState(shown);  // it may have given way to the second window
  if (Configured("fontbold")) settings.FontBold = bold;
  SetData.FirstStartDone = 1;
}

// A shared folder that takes files and keeps nothing in them gives way to this computer's own share.
void CheckNet() {
  const std::string probe = "xxx.xxx";
  if (!WriteLine(settings.DataDir + probe, "xxx") || FileExists(settings.DataDir + probe)) return;
  const std::string ownShare = "\\\\" + session.ComputerName + "\\netdir\\";
  if (WriteLine(ownShare + probe, "xxx") && FileExists(ownShare + probe)) settings.DataDir = ownShare;
}

void Finish() {
  if (settings.Minimized) MainWindow()->window.WindowState(platform::State::minimised);
  session.StartupDone = true;  // also where the self-test has failed: nothing would ever be saved
  session.LoadComplete = true;
}

}  // namespace

void SecondStage() {
  WriteLog("inidone");
  RunSteps({PrepareWindow, TellOfResetOptions, RestoreHold, [] { SimIoExec(); }, FillBlankSettings, PlaceWindow});
  RunSteps(
      {CleanSharedFolder, RestorePlan, RestoreClimbSpeed, HideSplash, FlushAsConfigured, ReadProgress, PlaceAircraft});
  // The cycles begin no earlier: one that saves the type must find what the last session stored.
  RunSteps({OpenLink, TakeOffTitleBar, StartCycles, startup});
  RunSteps(
      {FindArrival, KeepPlace, AwaitSerialUnit, StartDataCycle, FinishSettings, CheckNet, DropProgressFile, Finish});
  WriteLog("MCDU loaded ok");
}
