// The self-test page, behind which the navigation database is read, and the DATA CHECK page.
#include <string>

#include "mcdu/common/files/nav_files.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/guidance/cycle/simulator_link.h"
#include "mcdu/labels/dimming.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/segment.h"
#include "mcdu/labels/state.h"
#include "mcdu/lifecycle/database.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/user_waypoints.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/loop.h"

namespace {

// One element of a page; only the first clears the screen.
void Show(const std::string& markup) {
  screen.PageText = markup;
  Display(screen.PageText + "[end]");
}

platform::Window& Window() {
  return MainWindow()->window;
}

void WhitenBlocks(ScreenFields& fields) {
  // A block may be missing from the array, hence the test.
  for (ScreenField& block : fields.blocktext)
    if (block) block->Colour(static_cast<uint32_t>(setBrite(labels.ColWhite)));
}

void Dress() {
  predictions.PathLegs = List<LegRec>(4);
  SetColours();
  WhitenBlocks(*labels.MainFields);
  // The light stays on during the self-test; startup puts it out once the database is read.
  ShowLamp(Lamp::imgEXEC, true);
}

void ShowOpenGlScreen() {
  if (!settings.UseOpenGL) return;
  Window().Visible(true);
  InitGL();
  RestorePlace();
  // InitGL runs with this on, PlaceGL with it off. UseOpenGLFull is likewise turned over before
  // PlaceGL, so during that call it says the opposite of the place asked for.
  settings.UseOpenGL = false;
  if (settings.UseOpenGLFull) {
    settings.UseOpenGLFull = false;
    PlaceGL(kFullScreen);
    if (settings.SetOpenGLFull) Window().WindowState(platform::State::maximised);
  } else {
    settings.UseOpenGLFull = true;  // PlaceGL leaves it with the OpenGL screen in its place on the panel
    PlaceGL(2);
  }
}

void ShowWindows() {
  Window().Visible(true);
  RestorePlace();
  // Without a second window the main one stays up, even in full mode; with one, the main window is
  // minimised and the second takes over.
  if (!settings.FullMode || !SecondWindow()) return;
  WhitenBlocks(*labels.SecondFields);
  Window().WindowState(platform::State::minimised);
  ShowSecondWindow();
}

void EnterSimulatorWindow() {
  int32_t handle = 0;
  // The link is closed and opened anew because it is the opening by fsInitializeH that fills in
  // the window handle.
  fsInitialize(0.0);
  fsInitializeH(1.0, handle);
  panel.SimWindowHandle = static_cast<uint32_t>(handle);
  PollAircraft();
  // Without a live link there is no simulator window to go into, and the main window stays where
  // it is.
  if (!aircraft.LinkActive) return;
  EmbedMainWindow(panel.SimWindowHandle);
  platform::BringToForeground(panel.SimWindowHandle);
}

// The user may have put a window away during the self-test.
void PresentWindows() {
  frmMax* const full = settings.FullMode ? SecondWindow() : nullptr;
  if (!full) Window().Visible(true);
  if (settings.FsWindow) EnterSimulatorWindow();
  if (!full) return;
  // Comes last because EnterSimulatorWindow may have brought the simulator to the front.
  full->window.WindowState(platform::State::normal);
  full->window.ToFront();
}

// Each text is shown before the reading that follows it, and RunPending lets waiting events
// through, as the long reads do not. BuildIndexes comes after all the readers, so that it finds
// their data in memory.
void ReadDatabase() {
  ReadRunways();
  Show("[tr2]&yeSYSTEMS");
  Sleep(1);
  Show("[tr3]&yeLOADING");
  platform::RunPending();
  Show("[tr4]&yeNAVDATA");
  platform::RunPending();
  Window().Shape(platform::Pointer::wait);
  ReadNavaids();
  ReadCycleTexts();
  ReadSupNavaids();
  LoadUserData();
  BuildIndexes();
}

void Check(const std::string& label, const std::string& line, const std::string& file) {
  Show(label);
  // Looks only whether the file exists, not at what it holds. A missing one does not stop the
  // start; it holds the page 5 s longer, so that FAIL can be read. With all five files the page
  // takes 1 + 3 = 4 s, with none of them 29 s.
  const bool present = FileExists(navdata.NavDir + file);
  Show("[tr" + line + "]" + (present ? "OK" : "FAIL"));
  if (!present) Sleep(5);
}

void ShowDataCheck() {
  Show("[clr][tit] [pag] [tl1]DATA CHECK");
  Sleep(1);
  Check("[tl2]NAVDATA", "2", "cdu.nav");
  Check("[tl3]AIRWAYS", "3", "cdu.awo");
  Check("[tl4]MAGVAR", "4", "cdu.mag");
  Show("[tl5]TERMINAL");
  Check("[ti5]SID", "5", "siddata.txt");
  Check("[ti6]STAR", "6", "stardata.txt");
  Sleep(3);
}

void ShowMenu() {
  ShowPage("MENU");
  screen.MenuUnlocked = false;
}

// The restored plan is in force, as if the pilot had pressed EXEC on it.
void ConfirmPlan() {
  ShowLamp(Lamp::imgEXEC, true);  // without its light the key does nothing
  keyEXEC_Click();
}

}  // namespace

// The database is read before the plan is confirmed, so EXEC works with the navigation data in
// memory. MENU is shown twice: once before the windows are presented, and again because DATA CHECK
// has overwritten it.
void startup() {
  Dress();
  Window().Shape(platform::Pointer::wait);
  ShowOpenGlScreen();
  ShowWindows();
  if (settings.TopMost) SetTopMost(true);

  Show("[clr][tit] [pag] [tr1]&yeTEST[tl1]|sm");
  Sleep(1);
  ReadDatabase();
  Window().Shape(platform::Pointer::arrow);
  ShowLamp(Lamp::imgEXEC, false);
  Show("[tr5]PASSED");
  Sleep(1);
  ShowMenu();
  PresentWindows();
  ShowDataCheck();
  ShowMenu();
  ConfirmPlan();
  // Set at the very end: until then SaveSettings writes nothing, so a start that is cut off leaves
  // the files of the last session whole.
  session.StartupDone = true;
}
