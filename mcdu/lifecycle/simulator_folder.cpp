// The simulator's folder, in which the family's programs find the shared data folder.
#include <cmath>
#include <string>

#include "mcdu/common/files/file_names.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/bytes.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/text.h"

namespace {

constexpr float kSearchInterval = 30;  // s
constexpr char kPointerFile[] = "QXNetDir.txt", kTypeText[] = "CduType.txt";

// The simulator gives its folder as a text that ends with code 0, eight characters at a time. false: no folder.
bool ReadSimFolder() {
  constexpr int32_t kTextLength = 208;
  std::string text;
  for (int32_t at = 0; at < kTextLength && text.find('\0') == std::string::npos; at += 8) {
    double piece = 0;
    if (fsReadD(offset::kSimFolder + at, piece) != 0) return false;
    if (DoubleToBytes(piece) == std::string(8, '\0')) break;
    text += DoubleToBytes(piece);
  }
  text = platform::Upper(text);
  if (const size_t end = text.find('\0'); end != std::string::npos) {
    text.resize(end);
    session.FsPath = text;
  }
  session.SimFolder = text;
  return !text.empty();
}

bool SimFolderWritable() {
  const std::string probe = session.SimFolder + "qxtest.txt";
  return WriteLine(probe, "XXX") && platform::Delete(probe);
}

// Tells the other programs that the folder has changed.
void Announce() {
  fsWriteB(offset::kTypeCounter, 98);
  fsRequest();
  Sleep(1);
  fsWriteB(offset::kTypeCounter, 99);
  fsRequest();
}

void Publish(const std::string& folder) {
  platform::MakeFolder(folder);
  if (!WriteLine(session.SimFolder + kPointerFile, folder)) WriteLog(std::string(kPointerFile) + " cannot be written");
}

void GiveTypeTo(const std::string& folder) {
  if (FileExists(kTypeText)) platform::Copy(kTypeText, folder + kTypeText);
  SaveType();
  predictions.PredictionsDue = true;
}

}  // namespace

void getFSPath() {
  static float lastRun = 0;
  const float now = platform::SecondsOfDay();
  if (std::abs(now - lastRun) < kSearchInterval) return;
  lastRun = now;
  if (!session.SimFolder.empty() || !aircraft.LinkActive || !ReadSimFolder()) return;
  LoadType();
  SaveType();
  if (!SimFolderWritable()) return SaveType();

  if (session.UseConfiguredDataDir) {
    Publish(settings.DataDir);
    Sleep(1);
    GiveTypeTo(settings.DataDir);
    session.UseConfiguredDataDir = false;
    Announce();
  } else if (settings.DisableAutoNetDir) {
    platform::Delete(session.SimFolder + kPointerFile);
    session.SimFolder = "X";  // known, and not to be looked up again
  } else {
    settings.DataDir = session.SimFolder + kAutomaticNetDir;  // the pilot has asked for it
    if (settings.NetDir.empty()) settings.NetDir = settings.DataDir;
    Publish(settings.DataDir);
    GiveTypeTo(settings.DataDir);
    Announce();
    SaveType();
  }
}
