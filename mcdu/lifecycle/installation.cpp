#include "mcdu/lifecycle/installation.h"

#include <string>

#include "mcdu/common/fields.h"
#include "mcdu/common/record_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/text.h"
#include "platform/window.h"

namespace {

constexpr char kConfiguration[] = "mcdu.ini";
constexpr char kPagesFolder[] = ".\\cms\\";

// This program's file as the other computers of the cockpit name it: Z:\unit is \\NAME\Z\unit there.
std::string ProgramOnNetwork() {
  std::string folder = platform::CurrentFolder();
  if (folder.size() > 1 && folder[1] == ':') folder = "\\\\" + panel.ComputerName + "\\" + folder.erase(1, 1);
  return platform::Lower(folder + "\\" + platform::ExecutableName() + ".exe");
}

bool AppendLines(const std::string& path) {
  platform::TextIn file;
  if (!file.Open(path)) return false;
  for (std::string line; file.Line(line);) lifecycle.UserPageLines.Add(line);
  return true;
}

}  // namespace

void CheckInstall(int limit) {
  if (static_cast<int>(platform::List("*.*").size()) > limit) return;
  platform::MessageBox("Orvane",
                       "Please copy these files into a full installation of the software.\r\n"
                       "These are *update* files only");
  platform::End();
}

void RecoverConfiguration() {
  if (FileExists(kConfiguration)) {
    if (FileExists("_mcdu.ini") && platform::Copy("_mcdu.ini", "mcdu.bni")) platform::Delete("_mcdu.ini");
    return;
  }
  for (const char* copy : {"_mcdu.ini", "mcdu.bni"})  // the second wins where there are both
    if (FileExists(copy)) platform::Copy(copy, kConfiguration);
}

void RecoverConfigurationFromBackup() {
  if (!FileExists(kConfiguration) && FileExists("bmcdu.ini")) platform::Copy("bmcdu.ini", kConfiguration);
}

void MoveData(const std::string& name) {
  if (FileExists(name) && platform::Copy(name, lifecycle.NavDir + name)) platform::Delete(name);
}

void ReadUserPages() {
  lifecycle.UserPageLines.Clear();
  AppendLines(std::string(kPagesFolder) + "MCDUPage.txt");
  const int listed = lifecycle.UserPageLines.Last();  // the files that it names cannot name further ones
  for (int i = 1; i <= listed; ++i) {
    const std::string line = lifecycle.UserPageLines[i];
    if (platform::Upper(line).find("LOADFILE=") != std::string::npos) AppendLines(kPagesFolder + GetField(line, 2));
  }
}

void RegisterLocation() {
  static bool registered = false;
  if (registered || lifecycle.DataDir.empty() || panel.ComputerName.empty()) return;
  registered = true;
  const std::string list = lifecycle.DataDir + "qxloc.bin", line = ProgramOnNetwork() + "\r\n";
  std::string text = ReadBytes(list);
  if (text.empty()) text = "\"ini";
  // The program's own line moves to the end; the list is in lower case from then on.
  if (const size_t own = platform::Lower(text).find(line); own != std::string::npos)
    text = platform::Lower(text).erase(own, line.size());
  WriteBytes(list, text + line);
}
