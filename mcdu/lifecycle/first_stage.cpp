// Start-up until the settings are read. The main window exists and is hidden.
#include <string>

#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/version.h"
#include "mcdu/lifecycle/frmLoad.h"
#include "mcdu/lifecycle/installation.h"
#include "mcdu/lifecycle/modSettings.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/saved_state.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/remote_words.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/process.h"

namespace {

// Two copies would write each other's files. One of this name may run elsewhere, and one in this folder may have
// another name or another user.
void EndSecondCopy() {
  const std::string name = platform::ExecutableName();
  const bool nameTaken = !platform::Alone(name) && platform::Running(name) != 0;
  if (!nameTaken && platform::TakeFolder()) return;
  Tell("the unit is running already; close its window first");
  platform::End();
}

void SetStartValues() {
  session.LoadTime = platform::SecondsOfDay();
  SetData.AltnIcao = "----";
  SetData.AltnText = "--------";
  for (int16_t phase = 1; phase <= 3; ++phase)
    for (int16_t level = 1; level <= 5; ++level)
      entries.WindTable[static_cast<size_t>(level)][static_cast<size_t>(phase)] = {phase, 0, 0, level * 5000};
}

void DeleteWorkFiles() {
  const std::string trace = platform::ExecutableName() + ".log";  // each run's trace starts empty
  for (const std::string& name : {std::string("udp.log"), std::string("sfs.txt"), std::string("mcdu.dat"), trace})
    if (FileExists(name)) platform::Delete(name);
}

void RecoverConfiguration() {
  WriteLog("first init");
  WriteLog("checked ver");
  RecoverFromDelivery();
  WriteLog("checked ini");
}

void LearnSurroundings() {
  WriteLog("getcomputer");
  GetStationName();
  WriteLog("showthread ini");
  screen.ShowActivity = FileExists("showthread.txt");
  WriteLog("init 2");
}

void PrepareData() {
  WriteLog("init 2");
  platform::MakeFolder("Data");
  platform::MakeFolder("Presets");
  navdata.NavDir = platform::CurrentFolder() + "\\Data\\";
  WriteLog("before movedata");
  MoveDataFiles();
  WriteLog("after movedata");
  navdata.AirwaysPresent = FileExists(navdata.NavDir + "cdu.awi");
  WriteLog("init 3");
}

void Welcome() {
  if (platform::CommandLine().find("/silent") != std::string::npos) return;
  ShowSplash();
  platform::RunPending();
  Sleep(2);
  platform::RunPending();
}

void ReadType() {
  WriteLog("init 5");
  LoadType();
  MainWindow()->window.Title("Orvane Build" + SignedText(kBuildNumber));
}

// A first run that ends with the power leaves flight data and no configuration.
void ReadSavedSettings() {
  const bool configured = FileExists("mcdu.ini");
  if (!configured && !FileExists("mcdu.set")) return;
  settings.NoMessages = configured;
  WriteLog("init 5.1");
  ReadSettings();
  ReadIni();
}

}  // namespace

void FirstStage() {
  InstallUpdateCopy();
  EndSecondCopy();
  MakeMainWindow();
  RunSteps({SetStartValues, CheckInstall, DeleteWorkFiles, ReadUserPages, RecoverConfiguration, LearnSurroundings,
            PrepareData, Welcome, [] { WriteLog("init 4"); }, RecoverFromBackup, ReadType, ReadSavedSettings,
            ReadFullText, MakeSecondWindow,
            chkUpdate});  // not before: the settings hold the key that an update must be signed for
}
