// What the lower folders ask of the unit above them: to show a page, post a message, press a key, let events run. The
// unit's folders define these procedures; nothing else goes up. Whoever calls one of them must expect that events have
// run meanwhile and that the plan, the page and the settings have changed.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// setup: enters the flight that another program has left in the shared data folder, if there is one
void SessionPresets();
void PlacePreset();  // after each complete poll: the simulator may have put the aircraft of a preset back into the air

// pages
void ShowPage(const std::string& page);  // builds and shows the page; dropped while another one is being built

// links: the serial unit
void ElanProc();                 // its poll: opens the port, shakes hands, presses one key that has come
void ElanShowFailure(bool lit);  // its FAIL annunciator

// display
void Display(const std::string& markup);        // draws page markup on every output
void RestoreLabels(const std::string& markup);  // a page that was shown before, on the labels and on no other output
void Sleep(double seconds);                     // waits while events go on
std::string ShownScratchpad();                  // what the scratchpad label of the main window shows
void HidePointer();                             // over both windows
void ShowSecondWindow();                        // and brings it back when it is minimised

// panel: scratchpad messages by number
void AddMsg(int number, int clearable);  // queued once; written into an empty scratchpad
void RemoveMsg(int number);
void RestoreScratchpad();                       // puts what waits into an empty scratchpad of the first side
void ShowError(const std::string& text);        // a text over the screen for a moment
void MacroCommand(int step);                    // runs a waiting macro
void PollFailures();                            // reads aircraft.FailureCode from the simulator side
constexpr int kShift = 1, kCtrl = 2, kAlt = 4;  // modifiers, added up
void Form_KeyDown(int code, int modifiers);     // a key of the PC keyboard
void ShowScratchpad();                          // the scratchpad line into its label, during a long calculation
void EmbedMainWindow(uint32_t host);            // into a window of another program; nothing happens without such a one

// panel: the keys that choose a page, and EXEC
void keyDIR_Click();
void keyPROG_Click();
void keyPERF_Click();
void keyINIT_Click();
void keyDATA_Click();
void keyLEGS_Click();  // F-PLN
void keyRADNAV_Click();
void keyFUELPRED_Click();
void keySECFPLN_Click();
void keyATCCOMM_Click();
void keyMENU_Click();  // MCDU MENU
void keyAIRPORT_Click();
void keyEXEC_Click();

// panel: the words by which a second unit follows this one. They go out with the next exchange; fsRequest makes one at
// once.
void SetRemoteLoad(int code);
void SetRemoteCommand(int command);
void SetRemotePage(std::string_view page);     // the first 8 characters
void SetRemoteScratch(std::string_view text);  // the first 24

// panel: the EXEC light, the MCDU MENU and FAIL annunciators, and the activity lamps, which their owners show while
// screen.ShowActivity is on, with the run time beside them
enum class Lamp { imgEXEC, imgMCDUMENU, imgfail, CalcIng, PosIng, RoutIng };
void ShowLamp(Lamp lamp, bool on);
void ShowRunTime(const std::string& seconds);  // label CalcTimer; hidden when empty, its text stays

// keys: a line-select key is pressed: 1-6 left, 7-12 right, from the top; 13 shows the second window
void bl_Click(int index);
constexpr int kSecondWindowKey = 13;

// keys: the state of a plan modification
enum class Exec { confirm, begin, erase };  // begin comes before the first change: it takes the copy for erase
void exec(Exec mode);
bool ifexec();  // one is waiting for EXEC on either side

// lifecycle
void LoadType();         // works out N1, flap and speed values of the aircraft type for the present weight
void SaveType();         // stores and publishes the type record
void StoreTypeRecord();  // stores it alone
void getFSPath();        // finds the simulator's and the shared data folder
void FlushAllData(bool silent = true);  // forgets the flight; shows "DATA FLUSHED" unless silent
void ApplyModelMode();  // applies SetData.Preflight: whether the pilot or the type tables give speeds and weights
void SaveSettings();    // writes what outlives the program, and closes the simulator link
// Tries to write into a folder, whose name ends in "\"; session.NetDirFailed when that fails.
void checknetdir(const std::string& folder);
void chkUpdate();         // installs a signed update that has arrived
void RegisterLocation();  // enters the program in the shared list of locations, once a run
void ExitProgram();       // orderly shut-down; one runs at a time

// Saves the record and works out what follows from it. In this order: the load begins with the stored record.
inline void KeepTypeRecord() {
  SaveType();
  LoadType();
}
