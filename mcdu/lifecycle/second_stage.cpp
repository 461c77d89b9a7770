// Start-up from the settings to the running cycles.
#include <string>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/plan_files.h"
#include "mcdu/common/side.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/data_cycle.h"
#include "mcdu/guidance/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/frmLoad.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/saved_state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/text.h"
#include "platform/window.h"

namespace {

constexpr int kUsualHeight = 8970, kUsualWidth = 5715;  // twips
constexpr int kKeyR = 82, kCtrl = 2;

// What this program itself publishes for the display programs. Everything else in the shared folder belongs to others.
constexpr const char* kPublishedFiles[] = {"tmp.pln",       "sec.pln",      "pfd.pln",       "pfd.plt", "route.bin",
                                           "outroute.bin",  "route.txt",    "plan.bin",      "awy.tmp", "routeout.xml",
                                           "routeoutA.xml", "routexml.xml", "routexmlA.xml", "qm.txt",  "cont.bin"};

platform::Window& Window() {
  return display.MainFields->Window;
}

void RestorePlace() {
  if (SetData.MainWidth == 0) return;
  Window().Top(SetData.MainTop);
  Window().Left(SetData.MainLeft);
  Window().Width(SetData.MainWidth);
  Window().Height(SetData.MainHeight);
}

void TellOfResetOptions() {
  if (!lifecycle.SettingsReset) return;
  FlushAllData(false);
  platform::MessageBox("TORVEX-FMC",
                       "Some MCDU Options have been reset.\rPlease check your MENU, CLB, CRZ, DES settings.");
}

// The holding comes back as it was set up, but nobody flies it.
void RestoreHold() {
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

bool WriteProbe(const std::string& folder) {
  platform::TextOut file;
  if (!file.Open(folder + "xxx.xxx")) return false;
  file.Line("xxx");
  return file.Close();
}

// Where the shared folder cannot be written, this computer's own share may serve.
void CheckNet() {
  if (lifecycle.DataDir.empty() || WriteProbe(lifecycle.DataDir)) return;
  const std::string ownShare = "\\\\" + panel.ComputerName + "\\netdir\\";
  if (WriteProbe(ownShare)) lifecycle.DataDir = ownShare;
}

}  // namespace

void SecondStage() {
  WriteLog("inidone");
  if (lifecycle.EhidOn) lifecycle.UseOpenGL = true;
  ShowLamp(Lamp::imgEXEC, true);
  WriteLog("fnt");
  panel.FontName = "zereriz";
  TestFont();
  WriteLog("fntdone");
  if (SetData.MainHeight == 0) {
    SetData.MainHeight = kUsualHeight;
    SetData.MainWidth = kUsualWidth;
  }
  TellOfResetOptions();
  SetData.AutoVnav = false;
  RestoreHold();
  SimIoExec();
  WriteLog("resize");
  FillBlankSettings();
  Form_Resize();
  RestorePlace();
  platform::RunPending();
  CleanSharedFolder();
  RestorePlan();
  HideSplash();
  FlushAsConfigured();
  fsInitialize(0.0);
  fsInitialize(1.0);
  if (!lifecycle.TitleBarOn) ToggleTitleBar();
  panel.ResizeGuard = false;
  RestorePlace();
  StartCycles();
  startup();
  if (Window().WindowState() == platform::State::normal) RestorePlace();
  StartDataCycle();
  if (lifecycle.KeyLayout != "NR" && lifecycle.KeyLayout != "DI") lifecycle.KeyLayout = "N1";
  if (SetData.FirstStartDone == 0) {
    Form_KeyDown(kKeyR, kCtrl);
    SetData.FirstStartDone = 1;
  }
  CheckNet();
  if (lifecycle.Minimized) Window().WindowState(platform::State::minimised);
  lifecycle.LoadComplete = true;
  WriteLog("MCDU loaded ok");
}
