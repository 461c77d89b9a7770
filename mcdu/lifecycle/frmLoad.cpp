#include "mcdu/lifecycle/frmLoad.h"

#include <cmath>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/version.h"
#include "mcdu/lifecycle/shut_down.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/process.h"
#include "platform/text.h"
#include "platform/trust.h"
#include "platform/window.h"

namespace {

constexpr char kProgram[] = "mcdu", kProgramFile[] = "mcdu.exe";
constexpr char kUpdate[] = "mcdu.update", kUpdateCopy[] = "mcdu_u.exe";
constexpr double kOldProgramEnds = 20;  // s

std::unique_ptr<platform::Window> splash;

void AddLine(const std::string& text, double top, double size, uint32_t colour, double shift = 0) {
  platform::Element& line = splash->Add();
  line.Left(shift);
  line.Top(top + shift);
  line.Width(splash->InnerWidth());
  line.Height(size * 30);
  line.Size(size);
  line.Alignment(platform::Align::centre);
  line.Colour(colour);
  line.Text(platform::Upper(text));  // the display font has another sign in the place of "y"
}

// An update that nobody has signed for this installation stays where it is; one trace line a run says so.
std::optional<std::string> SignedUpdate() {
  static bool refused = false;
  std::optional<std::string> program = platform::Signed(kUpdate, settings.UpdateKey);
  if (!program && !std::exchange(refused, true)) WriteLog("update not installed: no valid signature");
  return program;
}

}  // namespace

void ShowSplash() {
  session.FailLightState = false;
  session.SplashLoaded = true;
  splash = std::make_unique<platform::Window>();
  platform::Window& window = *splash;
  window.Frame(false);
  window.Shape(platform::Pointer::wait);
  window.InnerWidth(6000);
  window.InnerHeight(2400);
  platform::Element& ground = window.Add();
  ground.Width(window.InnerWidth());
  ground.Height(window.InnerHeight());
  ground.Opaque(true);
  ground.BackColour(0x40302A);
  const std::string build = "Airbus-Type MCDU Build" + SignedText(kBuildNumber);
  AddLine(build, 800, 16, 0x000000, 20);  // its shadow
  AddLine(build, 800, 16, 0xFFFFFF);
  AddLine("Loading", 1500, 11, 0xC0C0C0);
  window.Visible(true);
}

void HideSplash() {
  splash.reset();
}

void InstallUpdateCopy() {
  if (platform::Lower(platform::ExecutableName()) != std::string(kProgram) + "_u") return;
  WriteLog("isupdate");
  if (const int old = platform::Running(kProgram)) platform::Stop(old);
  const float start = platform::SecondsOfDay();
  while (platform::Running(kProgram) && std::abs(platform::SecondsOfDay() - start) <= kOldProgramEnds) {
    platform::RunPending();
    platform::WaitEvent(0.1);
  }
  // The copy takes the program's place in one step: whatever fails, there is a program to start.
  const std::string program = ReadBytes(kUpdateCopy);
  if (program.empty() || !platform::SaveProgram(kProgramFile, program)) Complain("the program could not be replaced");
  WriteLog("run");
  platform::Start({platform::CurrentFolder() + "\\" + kProgramFile});
  WriteLog("shell run");
  platform::End();
}

void chkUpdate() {
  static bool waiting = false, failed = false;
  if (waiting || failed) return;  // an earlier call is about to start the copy, or could not make it
  const bool arrived = FileExists(kUpdate);
  const std::optional<std::string> program = arrived ? SignedUpdate() : std::nullopt;
  if (arrived && !program) return;
  if (FileExists(kUpdateCopy)) platform::Delete(kUpdateCopy);
  if (!arrived) return;
  WriteLog("exists");
  // Whoever delivered the file may still write to it. One that cannot be deleted would be installed again and again.
  failed = !platform::SaveProgram(kUpdateCopy, *program) || !platform::Delete(kUpdate);
  if (failed)
    return Complain(
        "the update could not be installed and waits for the next start: mcdu_u.exe cannot be written, or "
        "mcdu.update not deleted");
  WriteLog("rename");
  platform::Delete(std::string(kUpdate) + ".sig");
  WriteLog("delete");
  WriteLog("run");
  waiting = true;
  Sleep(3);
  SaveEverything();
  waiting = false;
  WriteLog("shell run");
  if (!platform::Start({platform::CurrentFolder() + "\\" + kUpdateCopy})) return;
  WriteLog("end");
  platform::End();
}
