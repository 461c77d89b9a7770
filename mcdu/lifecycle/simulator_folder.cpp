// The simulator's folder, in which the family's programs find the shared data folder.
#include <cmath>
#include <string>

#include "mcdu/common/bytes.h"
#include "mcdu/common/cdu_link.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/text.h"

namespace {

constexpr float kSearchInterval = 30;  // s
constexpr char kPointerFile[] = "QXNetDir.txt", kTypeText[] = "CduType.txt";

// The simulator gives its folder as a text that ends with code 0, eight characters at a time. false: no folder.
bool ReadSimFolder() {
  constexpr int32_t textOffset = 0x3E00, textLength = 208;
  std::string text;
  for (int32_t at = 0; at < textLength && text.find('\0') == std::string::npos; at += 8) {
    double piece = 0;
    if (fsReadD(textOffset + at, piece) != 0) return false;
    if (DoubleToBytes(piece) == std::string(8, '\0')) break;
    text += DoubleToBytes(piece);
  }
  text = platform::Upper(text);
  if (const size_t end = text.find('\0'); end != std::string::npos) {
    text.resize(end);
    lifecycle.FsPath = text;
  }
  lifecycle.SimFolder = text;
  return !text.empty();
}

bool SimFolderWritable() {
  const std::string probe = lifecycle.SimFolder + "qxtest.txt";
  return WriteLine(probe, "XXX") && platform::Delete(probe);
}

// Tells the other programs that the folder has changed.
void Announce() {
  constexpr int32_t modeOffset = 0x0512;
  fsWriteB(modeOffset, 98);
  fsRequest();
  Sleep(1);
  fsWriteB(modeOffset, 99);
  fsRequest();
}

void Publish(const std::string& folder) {
  platform::MakeFolder(folder);
  if (!WriteLine(lifecycle.SimFolder + kPointerFile, folder))
    WriteLog(std::string(kPointerFile) + " cannot be written");
}

void GiveTypeTo(const std::string& folder) {
  if (FileExists(kTypeText)) platform::Copy(kTypeText, folder + kTypeText);
  SaveType();
  guidance.PredictionsDue = true;
}

}  // namespace

void getFSPath() {
  static float lastRun = 0;
  const float now = platform::SecondsOfDay();
  if (std::abs(now - lastRun) < kSearchInterval) return;
  lastRun = now;
  if (!lifecycle.SimFolder.empty() || !guidance.LinkActive || !ReadSimFolder()) return;
  LoadType();
  SaveType();
  if (!SimFolderWritable()) return SaveType();

  if (lifecycle.UseConfiguredDataDir) {
    Publish(lifecycle.DataDir);
    Sleep(1);
    GiveTypeTo(lifecycle.DataDir);
    lifecycle.UseConfiguredDataDir = false;
    Announce();
  } else if (lifecycle.DisableAutoNetDir) {
    platform::Delete(lifecycle.SimFolder + kPointerFile);
    lifecycle.SimFolder = "X";  // known, and not to be looked up again
  } else {
    lifecycle.DataDir = lifecycle.SimFolder + "QXData\\";
    Publish(lifecycle.DataDir);
    GiveTypeTo(lifecycle.DataDir);
    Announce();
    SaveType();
  }
}
