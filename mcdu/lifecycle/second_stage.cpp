// Start-up from the settings to the running cycles.
#include <string>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/plan_files.h"
#include "mcdu/common/side.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/data_cycle.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/frmLoad.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/window.h"

namespace {

constexpr int kUsualHeight = 8970, kUsualWidth = 5715;  // twips
constexpr int kKeyR = 82, kCtrl = 2;

// What this program itself publishes for the display programs. Everything else in the shared folder belongs to others.
constexpr const char* kPublishedFiles[] = {"tmp.pln",       "sec.pln",      "pfd.pln",       "pfd.plt", "route.bin",
                                           "outroute.bin",  "route.txt",    "plan.bin",      "awy.tmp", "routeout.xml",
                                           "routeoutA.xml", "routexml.xml", "routexmlA.xml", "qm.txt",  "cont.bin"};

void PrepareWindow() {
  if (lifecycle.EhidOn) lifecycle.UseOpenGL = true;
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

// The holding comes back as it was set up, but nobody flies it.
void RestoreHold() {
  SetData.AutoVnav = false;
  guidance.HoldData = SetData.Hold;
  guidance.HoldData.LegTime = 1;
  guidance.HoldData.LegDistance = 0;
  guidance.HoldData.Active = false;
  guidance.HoldData.HoldKeyToggle = false;
  guidance.HoldData.Entry = " ";
  guidance.HoldData.Armed = 0;
}

void FillBlankSettings() {
  if (SetData.FafMiles == 0) SetData.FafMiles = 10;
  if (SetData.FlightNumber.First() == 0) SetData.FlightNumber = "AZA152";
}

void PlaceWindow() {
  WriteLog("resize");
  Form_Resize();
  RestorePlace();
  platform::RunPending();
}

void CleanSharedFolder() {
  if (lifecycle.DataDir.empty()) return;
  for (const char* name : kPublishedFiles) platform::Delete(lifecycle.DataDir + name);
}

void RestorePlan() {
  if (SetData.TransAlt == 0) {
    SetData.TransAlt = -18000;  // negative: not entered by the pilot
    SaveType();
    LoadType();
  }
  ReadPlan(lifecycle.NavDir + "cdu.rou");
  side.ScratchText.clear();
  keys.SavedLegs.Clear();
  keys.ApprPlanLegs.Clear();
}

void FlushAsConfigured() {
  if (lifecycle.FlushPending != 0) {
    FlushAllData(false);
    lifecycle.FlushPending = 0;
  }
  if (SetData.Preflight) LoadType();
  ApplyModelMode();
}

void OpenLink() {
  fsInitialize(0.0);
  fsInitialize(1.0);
}

void TakeOffTitleBar() {
  if (!lifecycle.TitleBarOn) ToggleTitleBar();
  panel.ResizeGuard = false;
  RestorePlace();  // the place counts for the window without its frame
}

void KeepPlace() {
  if (MainWindow()->window.WindowState() == platform::State::normal) RestorePlace();
}

void FinishSettings() {
  if (lifecycle.KeyLayout != "NR" && lifecycle.KeyLayout != "DI") lifecycle.KeyLayout = "N1";
  if (SetData.FirstStartDone != 0) return;
  Form_KeyDown(kKeyR, kCtrl);
  SetData.FirstStartDone = 1;
}

// A shared folder that takes files and keeps nothing in them gives way to this computer's own share.
void CheckNet() {
  const std::string probe = "xxx.xxx";
  if (!WriteLine(lifecycle.DataDir + probe, "xxx") || FileExists(lifecycle.DataDir + probe)) return;
  const std::string ownShare = "\\\\" + panel.ComputerName + "\\netdir\\";
  if (WriteLine(ownShare + probe, "xxx") && FileExists(ownShare + probe)) lifecycle.DataDir = ownShare;
}

void Finish() {
  if (lifecycle.Minimized) MainWindow()->window.WindowState(platform::State::minimised);
  lifecycle.LoadComplete = true;
}

}  // namespace

void SecondStage() {
  WriteLog("inidone");
  RunSteps({PrepareWindow, TellOfResetOptions, RestoreHold, [] { SimIoExec(); }, FillBlankSettings, PlaceWindow,
            CleanSharedFolder, RestorePlan, HideSplash, FlushAsConfigured, OpenLink, TakeOffTitleBar,
            StartCycles,  // not before: a cycle that saves the type must find what the last session stored
            startup, KeepPlace, StartDataCycle, FinishSettings, CheckNet, Finish});
  WriteLog("MCDU loaded ok");
}
