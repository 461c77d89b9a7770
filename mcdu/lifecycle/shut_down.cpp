// The one orderly way out.
#include "mcdu/lifecycle/shut_down.h"

#include <string>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/guidance/cycle/simulator_link.h"
#include "mcdu/lifecycle/modSettings.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/saved_state.h"
#include "mcdu/links/ehid/ehid_link.h"
#include "mcdu/links/fsc/fsc_link.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/links/serial/elan_link.h"
#include "mcdu/links/sfs/modSFS.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/remote_words.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/net.h"
#include "platform/process.h"

namespace {

void NotePlace() {
  const platform::Window& window = MainWindow()->window;
  // A minimised window has no place worth keeping; SetData then keeps the one noted before.
  if (window.WindowState() == platform::State::minimised) return WriteLog("Is Minimized");
  WriteLog("Not minimized Saving Position");
  Assign(SetData.MainTop, window.Top());
  Assign(SetData.MainLeft, window.Left());
  Assign(SetData.MainWidth, window.Width());
  Assign(SetData.MainHeight, window.Height());
}

void SaveFlight() {
  WriteLog("Saving Settings");
  SaveSettings();
}

void SaveConfiguration() {
  if (!session.StartupDone) return;  // it may not have been read yet
  SaveIni();
  WriteLog("Settings Saved");
}

void ShowFarewell() {
  Display("[cls][tit]PROGRAM EXIT[tl1]SAVING SETTINGS");
}

void DeletePublishedFiles() {
  platform::Delete(settings.DataDir + "route.txt");
  if (settings.DisableAutoNetDir) platform::Delete(session.SimFolder + "qxnetdir.txt");
}

void StopWork() {
  platform::RunPending();
  MainWindow()->window.Visible(false);
  // Both flags are on before the cycles stop and the windows close, so that whatever these calls
  // set off finds them so.
  session.Exiting = true;
  session.HaltCycles = true;
  StopCycles();
  platform::CloseAll();
}

void WriteExitWord(double value) {
  WriteOffsetI(offset::kPlanLeg, value);
  // Sends the word at once, so that it is out before the pause that follows.
  fsRequest();
}

// The remote unit and the other programs learn of the end: first 9999, then 0 twice.
void SayGoodbye() {
  WriteLog("Closing FS Connection");
  // The link is closed and opened again, so that the last words go over a fresh one.
  fsInitialize(0.0);
  fsInitialize(1.0);
  PollAircraft();
  constexpr int kRemoteUnitEnds = 7;
  SetRemoteLoad(kRemoteUnitEnds);
  WriteExitWord(9999);
  // Programs that read the word only from time to time need this pause to see 9999 before the 0
  // replaces it.
  Sleep(1);
  WriteExitWord(0);
  platform::RunPending();
  Sleep(1);
  WriteExitWord(0);
  platform::RunPending();
}

void HideSecondWindow() {
  if (SecondWindow()) SecondWindow()->window.Visible(false);
}

void ReleaseFont() {
  if (!panel.FontResourceFile.empty()) platform::RemoveFont(panel.FontResourceFile);
}

void CloseLink() {
  Sleep(1);
  // The data cycle stops before the link closes, or it could still ask over a closed one.
  StopDataCycle();
  fsInitialize(0.0);
  if (cockpit.SfsOpened) SfsClose();
  aircraft.LinkActive = false;
}

void CloseSockets() {
  // Events already waiting are served while the sockets are still open.
  platform::RunPending();
  platform::net::CloseAll();
}

}  // namespace

void SaveEverything() {
  // NotePlace must come first: it only puts the place into SetData, which SaveFlight then writes
  // to the file. Should it throw, the rest is saved all the same, with the place noted before.
  RunSteps({NotePlace, SaveFlight, SaveConfiguration});
}

// Saves first, while the windows and their places still exist, then stops the cycles, tells the
// other programs and closes the links. A step that throws does not keep the later ones from
// running, so the end is reached in any case.
void ExitProgram() {
  static bool running = false;
  if (running) return;  // asked again by an event of its own pauses
  // Stays on for good, as the process ends below. It must be set before the first step, since the
  // pauses in the steps let events through that may call this again.
  running = true;
  WriteLog("Program Exit");
  // StoreClimbSpeed has to follow StopWork: while cycles still ran, one could put the cruise speed
  // back into the type record. It writes the type only when the speed there differs.
  RunSteps({SaveEverything, ShowFarewell, DeletePublishedFiles, ElanClose, StopWork,
            StoreClimbSpeed,  // once more: the cycles have run since everything was saved
            SayGoodbye, HideSecondWindow, ReleaseFont, ShowFarewell, CloseLink, FscClose, EhidClose, CloseSockets,
            CloseGL});
  platform::End();
}
