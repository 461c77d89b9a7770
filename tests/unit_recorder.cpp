#include "tests/unit_recorder.h"

#include "mcdu/common/unit.h"
#include "mcdu/guidance/guidance.h"

UnitRecorder unitRecorder;

static void Record(const std::string& call) {
  unitRecorder.calls.push_back(call);
}
static void Pause() {
  if (unitRecorder.duringPause) unitRecorder.duringPause();
}

void ShowPage(const std::string& page) {
  Record("ShowPage " + page);
}
void Display(const std::string& markup) {
  Record("Display " + markup);
}
void Sleep(double) {
  Pause();
}
void AddMsg(int number, int clearable) {
  Record("AddMsg " + std::to_string(number) + " " + std::to_string(clearable));
  Pause();
}
void RemoveMsg(int number) {
  Record("RemoveMsg " + std::to_string(number));
}
void RestoreScratchpad() {}
void ShowError(const std::string& text) {
  Record("ShowError " + text);
}
void MacroCommand(int) {}
void ElanProc() {}
void PollFailures() {}
void Form_KeyDown(int code, int modifiers) {
  Record("Form_KeyDown " + std::to_string(code) + " " + std::to_string(modifiers));
}
void ShowScratchpad() {}
void ShowLamp(Lamp, bool) {}
void ShowRunTime(const std::string&) {}
void exec(int mode) {
  Record("exec " + std::to_string(mode));
  unitRecorder.modificationPending = mode == 1;
}
bool ifexec() {
  return unitRecorder.modificationPending;
}
void LoadType() {
  Record("LoadType");
}
void SaveType() {
  Record("SaveType");
}
void StoreTypeRecord() {
  Record("StoreTypeRecord");
}
void getFSPath() {}
void FlushAllData(bool) {
  Record("FlushAllData");
}
void ExitProgram() {
  Record("ExitProgram");
}

// Gives way to the real guidance cycle wherever that is linked.
[[gnu::weak]] void UpdateGuidance(int flag) {
  Record("UpdateGuidance " + std::to_string(flag));
}
