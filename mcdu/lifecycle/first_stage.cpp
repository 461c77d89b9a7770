// Start-up until the settings are read. The main window exists and is hidden.
#include <string>

#include "mcdu/common/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/version.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/configuration.h"
#include "mcdu/lifecycle/frmLoad.h"
#include "mcdu/lifecycle/installation.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/saved_state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/remote_words.h"
#include "mcdu/panel/state.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/process.h"

namespace {

constexpr int kFilesOfAnUpdate = 5;
constexpr const char* kWorkFiles[] = {"udp.log", "sfs.txt", "mcdu.dat"};
constexpr const char* kDataFiles[] = {"thrust.bin",   "torvex.max",    "cdu.sup",      "cdu.mag",     "cdu.tip",
                                      "cdu.rou",      "pfd.pln",       "cdu.nav",      "cdu.rwy",     "cdu.awp",
                                      "cdu.awo",      "cdu.awi",       "cdu.awn",      "siddata.txt", "stardata.txt",
                                      "siddata2.txt", "stardata2.txt", "userdata.txt", "appdata.txt"};

void SetStartValues() {
  lifecycle.LoadTime = platform::SecondsOfDay();
  SetData.AltnIcao = "----";
  SetData.AltnText = "--------";
  for (int16_t phase = 1; phase <= 3; ++phase)
    for (int16_t level = 1; level <= 5; ++level)
      pages.WindTable[static_cast<size_t>(level)][static_cast<size_t>(phase)] = {phase, 0, 0, level * 5000};
  lifecycle.ErrorTrapOn = platform::ExecutableName() == "vudava";
}

void DeleteWorkFiles() {
  for (const char* name : kWorkFiles) platform::Delete(name);
  platform::Delete(platform::ExecutableName() + ".log");  // each run's trace starts empty
}

void MakeFolder(const std::string& name) {
  const std::string folder = platform::CurrentFolder() + "\\" + name;
  if (platform::List(folder + "\\*.*").empty()) platform::MakeFolder(folder);
}

void MoveDataFiles() {
  MakeFolder("Data");
  MakeFolder("Presets");
  lifecycle.NavDir = platform::CurrentFolder() + "\\Data\\";
  WriteLog("before movedata");
  for (const char* name : kDataFiles) MoveData(name);
  WriteLog("after movedata");
  lifecycle.AirwaysPresent = FileExists(lifecycle.NavDir + "cdu.awi");
}

void Welcome() {
  lifecycle.ServerModeOn = false;
  if (platform::CommandLine().find("/silent") != std::string::npos) return;
  ShowSplash();
  platform::RunPending();
  Sleep(2);
  platform::RunPending();
}

void SetColours() {
  display.ColMagenta = 0xFF00FF;
  display.ColGreen = 0x00EE00;
  display.ColLightBlue = 0xFFFF00;
  display.ColBlue = 0xFFBB00;
  display.ColWhite = 0xFFFFFF;
  display.ColRed = 0x0000FF;
  display.ColAmber = 0x3399FF;
  display.ColYellow = 0x00FFFF;
}

// Both the flight data and the configuration count only where there is a configuration.
void ReadSavedSettings() {
  if (!FileExists("mcdu.ini")) return;
  const platform::Window& window = display.MainFields->Window;
  panel.FrameHeight = static_cast<float>(window.Height() - window.InnerHeight());
  panel.FrameWidth = static_cast<float>(window.Width() - window.InnerWidth());
  lifecycle.NoMessages = true;
  WriteLog("init 5.1");
  ReadSettings();
  ReadIni();
}

}  // namespace

void FirstStage() {
  InstallUpdateCopy();
  if (!platform::Alone("mcdu")) platform::End();
  MakeMainWindow();
  SetStartValues();
  CheckInstall(kFilesOfAnUpdate);
  DeleteWorkFiles();
  ReadUserPages();
  WriteLog("first init");
  WriteLog("checked ver");
  RecoverConfiguration();
  WriteLog("checked ini");
  WriteLog("getcomputer");
  GetStationName();
  WriteLog("showthread ini");
  panel.ShowActivity = FileExists("showthread.txt");
  WriteLog("init 2");
  MoveDataFiles();
  WriteLog("init 3");
  Welcome();
  WriteLog("init 4");
  RecoverConfigurationFromBackup();
  WriteLog("init 5");
  ShowLamp(Lamp::imgEXEC, true);  // so that the EXEC press at the end of start-up counts
  LoadType();
  display.MainFields->Window.Title("Orvane Build" + SignedText(kBuildNumber));
  SetColours();
  ReadSavedSettings();
  ReadFullText();
}
