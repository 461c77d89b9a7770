// This program, other copies of it, and what it asks of the computer.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace platform {

std::string CommandLine();  // the arguments, joined by single blanks
int ProcessId();
std::string ExecutableName();  // "mcdu" for "mcdu.exe"
std::string ComputerName();    // upper case, first label, at most 15 characters

// The folder for locks and sockets of this user, as a path of the system; "" when it cannot be made or belongs to
// another user.
std::string RunFolder();
std::string RunFolderPlace();  // where it is or should be

// Takes the instance lock until this process ends. false: another one has it (see Running), or there is no run folder.
bool Alone(const std::string& name);
int Running(const std::string& name);  // the process that holds the lock; 0: nobody
bool TakeFolder();                     // the current one, until this process ends. false: another process has taken it
void Stop(int id);                     // ends that process and waits until it is gone

// Starts a program with its arguments, without a shell, and does not wait for it. A first word without a folder is
// looked for in the current folder, then where the system keeps its programs. false: it could not be started.
bool Start(const std::vector<std::string>& words);

[[noreturn]] void End();  // at once: no further events, no destructors

// The user or the system has asked this process to end. Until the first call such a request ends it at once.
bool EndRequested();

// Asks for the computer to be switched off and returns. Nothing happens unless the program's main function has handed
// over, by ArmPowerOff, what does it.
void PowerOff();
void ArmPowerOff(std::function<void()> switchOff);

// Lamps of the keyboard by key code, kept here only: the real ones belong to the user.
bool LockLight(int code);
void SetLockLight(int code, bool on);

std::string PrinterName();  // "" without a printer

// Hands the text to "lp" and does not wait for it. false: no printer, or no "lp". When "lp" ends with an error, the
// loop calls refused.
bool Print(
    const std::string& text, std::function<void()> refused = [] {});

// Tests: each of these, where set, is called in place of the real thing. The one for End must throw, a type of its own
// that no handler's error guard catches.
struct Recorders {
  std::function<bool(const std::vector<std::string>& words)> start;
  std::function<void()> end;
  std::function<void()> powerOff;
  std::function<bool(const std::string& text)> print;
};
void Record(Recorders recorders);  // {} for the real things again

}  // namespace platform
