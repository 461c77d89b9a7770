#include "mcdu/lifecycle/installation.h"

#include <string>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/text.h"
#include "platform/window.h"

namespace {

constexpr char kConfiguration[] = "mcdu.ini";
constexpr char kPagesFolder[] = ".\\cms\\";
constexpr size_t kFilesOfAnUpdate = 5;
constexpr const char* kDataFiles[] = {"thrust.bin",   "torvex.max",    "cdu.sup",      "cdu.mag",     "cdu.tip",
                                      "cdu.rou",      "pfd.pln",       "cdu.nav",      "cdu.rwy",     "cdu.awp",
                                      "cdu.awo",      "cdu.awi",       "cdu.awn",      "siddata.txt", "stardata.txt",
                                      "siddata2.txt", "stardata2.txt", "userdata.txt", "appdata.txt"};

constexpr char kLocations[] = "qxloc.bin";  // in the shared data folder

// This program's line in the list of locations. The other computers of the cockpit find "Z:\unit" at \\NAME\Z\unit.
std::string LocationLine() {
  std::string folder = platform::CurrentFolder() + "\\";
  if (folder[1] == ':') folder = "\\\\" + session.ComputerName + "\\" + folder.erase(1, 1);
  return platform::Lower(folder + platform::ExecutableName() + ".exe\r\n");
}

void AppendLines(const std::string& path) {
  platform::TextIn file;
  if (!file.Open(path)) return;
  for (std::string line; file.Line(line);) session.UserPageLines.Add(platform::NameFromLine(line));
}

}  // namespace

void CheckInstall() {
  if (platform::List("*.*").size() > kFilesOfAnUpdate) return;
  platform::MessageBox("Orvane",
                       "Please copy these files into a full installation of the software.\r\n"
                       "These are *update* files only");
  platform::End();
}

void RecoverFromDelivery() {
  if (FileExists(kConfiguration)) {
    if (FileExists("_mcdu.ini") && platform::Copy("_mcdu.ini", "mcdu.bni")) platform::Delete("_mcdu.ini");
    return;
  }
  for (const char* copy : {"_mcdu.ini", "mcdu.bni"})  // the second wins where there are both
    if (FileExists(copy)) platform::Copy(copy, kConfiguration);
}

void RecoverFromBackup() {
  if (!FileExists(kConfiguration) && FileExists("bmcdu.ini")) platform::Copy("bmcdu.ini", kConfiguration);
}

void MoveDataFiles() {
  for (const std::string name : kDataFiles) {
    const std::string target = navdata.NavDir + name;
    if (!FileExists(name) || platform::Replace(name, target)) continue;
    if (platform::Copy(name, target)) platform::Delete(name);  // the data folder lies on another disk
  }
}

void ReadUserPages() {
  session.UserPageLines.Clear();
  AppendLines(std::string(kPagesFolder) + "MCDUPage.txt");
  const int listed = session.UserPageLines.Last();  // the files that it names cannot name further ones
  for (int i = 1; i <= listed; ++i) {
    const std::string line = session.UserPageLines[i];
    if (platform::Upper(line).find("LOADFILE=") != std::string::npos) AppendLines(kPagesFolder + GetField(line, 2));
  }
}

void RegisterLocation() {
  static bool registered = false;
  if (registered || settings.DataDir.empty() || session.ComputerName.empty()) return;
  registered = true;
  const std::string list = settings.DataDir + kLocations;
  const std::string line = LocationLine();
  std::string text = platform::IsLink(list) ? "" : ReadShared(list);  // or any file of the user could be drawn there
  if (text.empty()) text = "\"ini";
  // The program's own line moves to the end; the list is in lower case from then on.
  if (const size_t own = platform::Lower(text).find(line); own != std::string::npos)
    text = platform::Lower(text).erase(own, line.size());
  WriteBytes(list, text + line);
}
