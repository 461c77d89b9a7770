/*
 * Replaces the functions of the unit that flight management calls, so that it can be linked and
 * tested without pages, keys or remote outputs. Many calls add their name and arguments to one
 * list, in the order they come; others do nothing. A test reads that list, and can set a hook that
 * runs while the tested code waits. The recorder is one global object that nothing here clears, so
 * calls from an earlier test stay until a test resets it.
 */
#include "tests/unit_recorder.h"

#include "mcdu/common/unit.h"
#include "mcdu/state/side.h"

UnitRecorder unitRecorder;

static void RecordCall(const std::string& call) {
  unitRecorder.calls.push_back(call);
}
// An empty std::function throws when called, hence the check.
static void Pause() {
  if (unitRecorder.duringPause) unitRecorder.duringPause();
}

void ShowPage(const std::string& page) {
  RecordCall("ShowPage " + page);
}
void Display(const std::string& markup) {
  RecordCall("Display " + markup);
}
// Leaves no entry in the list, like the other empty functions below.
void RestoreLabels(const std::string&) {}
void ElanProc() {}
void ElanShowFailure(bool) {}
// Returns at once, whatever the time asked for.
void Sleep(double) {
  Pause();
}
std::string ShownScratchpad() {
  return side.ScratchText;
}
void HidePointer() {
  RecordCall("HidePointer");
}
void ShowSecondWindow() {
  RecordCall("ShowSecondWindow");
}
void EmbedMainWindow(uint32_t host) {
  RecordCall("EmbedMainWindow " + std::to_string(host));
}
void AddMsg(int number, int clearable) {
  // Recorded before the hook runs, so calls made by the hook come after it in the list.
  RecordCall("AddMsg " + std::to_string(number) + " " + std::to_string(clearable));
  Pause();
}
void RemoveMsg(int number) {
  RecordCall("RemoveMsg " + std::to_string(number));
}
void RestoreScratchpad() {}
void ShowError(const std::string& text) {
  RecordCall("ShowError " + text);
}
void MacroCommand(int) {}
void PollFailures() {}
void Form_KeyDown(int code, int modifiers) {
  RecordCall("Form_KeyDown " + std::to_string(code) + " " + std::to_string(modifiers));
}
void ShowScratchpad() {}
// The entry is the handler's own name, such as keyDIR_Click.
#define PAGE_KEY(name) \
  void name() {        \
    RecordCall(#name); \
  }
PAGE_KEY(keyDIR_Click)
PAGE_KEY(keyPROG_Click)
PAGE_KEY(keyPERF_Click)
PAGE_KEY(keyINIT_Click)
PAGE_KEY(keyDATA_Click)
PAGE_KEY(keyLEGS_Click)
PAGE_KEY(keyRADNAV_Click)
PAGE_KEY(keyFUELPRED_Click)
PAGE_KEY(keySECFPLN_Click)
PAGE_KEY(keyATCCOMM_Click)
PAGE_KEY(keyMENU_Click)
PAGE_KEY(keyAIRPORT_Click)
PAGE_KEY(keyEXEC_Click)
void SetRemoteLoad(int code) {
  RecordCall("SetRemoteLoad " + std::to_string(code));
}
void SetRemoteCommand(int command) {
  RecordCall("SetRemoteCommand " + std::to_string(command));
}
void SetRemotePage(std::string_view page) {
  RecordCall("SetRemotePage " + std::string(page));
}
void SetRemoteScratch(std::string_view text) {
  RecordCall("SetRemoteScratch " + std::string(text));
}
void ShowLamp(Lamp, bool) {}
void ShowRunTime(const std::string&) {}
void bl_Click(int index) {
  RecordCall("bl_Click " + std::to_string(index));
}
void exec(Exec mode) {
  RecordCall("exec " + std::to_string(static_cast<int>(mode)));
  // Any mode other than begin ends the modification, and ifexec answers accordingly.
  unitRecorder.modificationPending = mode == Exec::begin;
}
bool ifexec() {
  return unitRecorder.modificationPending;
}
void LoadType() {
  RecordCall("LoadType");
}
void SaveType() {
  RecordCall("SaveType");
}
void StoreTypeRecord() {
  RecordCall("StoreTypeRecord");
}
void getFSPath() {}
// The argument is not recorded.
void FlushAllData(bool) {
  RecordCall("FlushAllData");
}
// Returns to its caller, so the tested code runs on after it.
void ExitProgram() {
  RecordCall("ExitProgram");
}
