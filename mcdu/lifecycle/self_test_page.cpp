// The self-test page, behind which the navigation database is read, and the DATA CHECK page.
#include <string>

#include "mcdu/common/nav_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/segment.h"
#include "mcdu/display/state.h"
#include "mcdu/lifecycle/database.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/lifecycle/user_waypoints.h"
#include "mcdu/links/screen.h"
#include "mcdu/pages/state.h"
#include "mcdu/panel/brightness.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "mcdu/predictions/state.h"
#include "platform/loop.h"

namespace {

// One element of a page; only the first clears the screen.
void Show(const std::string& markup) {
  pages.PageText = markup;
  Display(pages.PageText + "[end]");
}

platform::Window& Window() {
  return MainWindow()->window;
}

void Dress() {
  predictions.PathLegs = List<LegRec>(4);
  SetColours();
  for (ScreenField& block : display.MainFields->blocktext)
    if (block) block->Colour(static_cast<uint32_t>(setBrite(display.ColWhite)));
  ShowLamp(Lamp::imgEXEC, true);
}

void ShowOpenGlScreen() {
  if (!lifecycle.UseOpenGL) return;
  Window().Visible(true);
  InitGL();
  RestorePlace();
  lifecycle.UseOpenGL = false;
  if (lifecycle.UseOpenGLFull) {
    lifecycle.UseOpenGLFull = false;
    PlaceGL(FULL_SCREEN);
    if (lifecycle.SetOpenGLFull) Window().WindowState(platform::State::maximised);
  } else {
    lifecycle.UseOpenGLFull = true;  // PlaceGL leaves it with the OpenGL screen in its place on the panel
    PlaceGL(2);
  }
}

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
  const bool present = FileExists(lifecycle.NavDir + file);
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
  panel.MenuUnlocked = false;
}

// The restored plan is in force, as if the pilot had pressed EXEC on it.
void ConfirmPlan() {
  ShowLamp(Lamp::imgEXEC, true);  // without its light the key does nothing
  keyEXEC_Click();
}

}  // namespace

void startup() {
  Dress();
  Window().Shape(platform::Pointer::wait);
  ShowOpenGlScreen();
  Window().Visible(true);
  RestorePlace();
  if (lifecycle.TopMost) SetTopMost(true);

  Show("[clr][tit] [pag] [tr1]&yeTEST[tl1]|sm");
  Sleep(1);
  ReadDatabase();
  Window().Shape(platform::Pointer::arrow);
  ShowLamp(Lamp::imgEXEC, false);
  Show("[tr5]PASSED");
  Sleep(1);
  ShowMenu();
  ShowDataCheck();
  ShowMenu();
  ConfirmPlan();
  lifecycle.StartupDone = true;
}
