/*
 * Starts the unit, runs its event loop until an end is requested and then shuts it down. The
 * handlers for failures and power-off are set before Form_Load, so they also cover the loading.
 */
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/shut_down.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/process.h"
#include "platform/window.h"

int main() {
  platform::ReadMappings("platform.txt");
  platform::OnFailure([](const std::exception& failure) { WriteLog(std::string("failure: ") + failure.what()); });
  platform::ArmPowerOff([] {
    if (settings.AllowPowerOff) platform::Start({"/usr/bin/systemctl", "poweroff"});
  });
  if (!platform::OpenDisplay(true)) {
    Tell("there is no display, so there will be no window");
    platform::RecordMessages(
        [](const std::string& caption, const std::string& text) { WriteLog(caption + ": " + text); });
  }
  Form_Load();
  platform::OnDisplayLost([] {
    // An exit under way is left to finish without a second save from here.
    if (!session.Exiting) SaveEverything();
  });
  platform::Run(platform::EndRequested);
  ExitProgram();
}
