// The one orderly way out.
#include <string>

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"
#include "mcdu/guidance/data_cycle.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/configuration.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/links/screen.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/remote_words.h"
#include "mcdu/panel/state.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/process.h"
#include "platform/window.h"

namespace {

constexpr char kFarewell[] = "[cls][tit]PROGRAM EXIT[tl1]SAVING SETTINGS";

platform::Window& Window() {
  return display.MainFields->Window;
}

void NotePlace() {
  if (Window().WindowState() == platform::State::minimised) return WriteLog("Is Minimized");
  WriteLog("Not minimized Saving Position");
  Assign(SetData.MainTop, Window().Top());
  Assign(SetData.MainLeft, Window().Left());
  Assign(SetData.MainWidth, Window().Width());
  Assign(SetData.MainHeight, Window().Height());
}

void SaveAll() {
  NotePlace();
  WriteLog("Saving Settings");
  SaveSettings();
  SaveIni();
  WriteLog("Settings Saved");
}

void DeletePublishedFiles() {
  platform::Delete(lifecycle.DataDir + "route.txt");
  if (lifecycle.DisableAutoNetDir) platform::Delete(lifecycle.SimFolder + "qxnetdir.txt");
}

void WriteExitWord(double value) {
  WriteOffsetI(0x052A, value);
  fsRequest();
}

// The remote unit and the other programs learn of the end: first 9999, then 0 twice.
void SayGoodbye() {
  WriteLog("Closing FS Connection");
  fsInitialize(0.0);
  fsInitialize(1.0);
  constexpr int remoteUnitEnds = 7;
  SetRemoteLoad(remoteUnitEnds);
  WriteExitWord(9999);
  Sleep(1);
  WriteExitWord(0);
  platform::RunPending();
  Sleep(1);
  WriteExitWord(0);
  platform::RunPending();
}

}  // namespace

void ExitProgram() {
  static bool running = false;
  if (running) return;  // asked again by an event of its own pauses
  running = true;
  WriteLog("Program Exit");
  SaveAll();
  Display(kFarewell);
  DeletePublishedFiles();
  platform::RunPending();
  Window().Visible(false);
  lifecycle.Exiting = true;
  lifecycle.HaltCycles = true;
  StopCycles();
  platform::CloseAll();
  SayGoodbye();
  if (!panel.FontResourceFile.empty()) platform::RemoveFont(panel.FontResourceFile);
  Display(kFarewell);
  Sleep(1);
  StopDataCycle();
  fsInitialize(0.0);
  guidance.LinkActive = false;
  platform::RunPending();
  CloseGL();
  platform::End();
}
