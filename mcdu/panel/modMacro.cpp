/*
 * Records key presses as lines of a text file, plays them back, and obeys commands typed into the
 * scratchpad. Each call of MacroCommand plays at most one line while a macro runs and then looks
 * at the scratchpad if it has changed since the last call. "/REC" switches recording on, after
 * which the lines that key handlers pass to MacroRecord are written; "/RUN" loads the named blocks
 * into player, and playback calls key handlers in turn. Playback lets events run while it waits,
 * so a call may come in before the last one is done; player.begun guards against that.
 */
#include "mcdu/panel/modMacro.h"

#include <cmath>
#include <functional>
#include <map>

#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/panel/remote_words.h"
#include "mcdu/panel/scratchpad.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/list.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/text.h"

namespace {

constexpr char kFile[] = "macro.txt";
constexpr char kCostIndexNotice[] = "USING COST INDEX 000";
constexpr int kKeyF1 = 0x70;
constexpr double kLongestWait = 5;     // s, for predictions, a route or a type to be ready
constexpr int kHoldAfterLine = 100;    // ms
constexpr int kHoldOnPlanPages = 300;  // ms; these pages are drawn several times

struct Player {
  List<std::string> lines;     // the loaded blocks; each begins with its MACROSTART line
  int next = 0;                // line to play next; 0: from the start
  int begun = 0;               // line whose playing began last; none is begun twice
  std::string recordedPage;    // of the last SYSTEM line that a key press wrote
  std::string seenScratchpad;  // as the last tick left it
} player;

// Lets events run while the condition holds, but not for ever: who ends it may be a handler that pauses below this one.
void WaitWhile(const std::function<bool()>& condition) {
  const float start = platform::SecondsOfDay();
  // The seconds start again at midnight: from 86399 to 1 the difference is 86398 after abs, which
  // ends the wait early instead of prolonging it.
  while (condition() && std::abs(platform::SecondsOfDay() - start) <= kLongestWait) {
    platform::RunPending();
    platform::WaitEvent(0.01);
  }
}

void PressFunctionKey(int n) {
  Form_KeyDown(kKeyF1 + n - 1, 0);
}

void Enter(const std::string& text, int functionKey) {
  side.ScratchText = text;
  PressFunctionKey(functionKey);
}

void PressTwice(int functionKey) {
  PressFunctionKey(functionKey);
  platform::RunPending();
  PressFunctionKey(functionKey);
}

void SetUpAfterSplash() {
  side.ScratchText.clear();
  ShowPage("INIT");
  PressFunctionKey(9);
  ShowPage("INIT");
  Enter("42", 5);
  ShowPage("INITB");
  Enter("", 7);
  Enter("/25.5", 7);
  ShowPage("PERF");
  for (int key = 1; key <= 3; ++key) PressTwice(key);
  KeepTypeRecord();
  side.ScratchText.clear();
}

void SetUpSilently() {
  side.ScratchText.clear();
  ShowPage("POS");
  PressFunctionKey(2);
  PressFunctionKey(10);
  ShowPage("PERF");
  Enter("", 1);
  Enter("2", 4);
  Enter("30", 5);
  Enter("25000", 7);
  ShowPage("TAKEOFF");
  Enter("5", 1);
  Enter("23", 3);
  platform::Hold(2);
  // The minus sign marks a speed as entered; abs first keeps one that is already negative from
  // turning positive.
  for (int16_t* speed : {&CduData.V1Entry, &CduData.V2Entry, &CduData.VrEntry})
    *speed = static_cast<int16_t>(-std::abs(*speed));  // as if the pilot had entered the computed speeds
  ShowPage("TAKEOFF");
  Enter(NumText(std::abs(CduData.V2Entry)), 9);
  platform::Hold(2);
  KeepTypeRecord();
  otherSide.CurrentPage = "IDENT";
  SetRemotePage("IDENT");
  side.ScratchText.clear();
}

// Collects every block of that name, in file order; the names in the file are turned to upper
// case, so the given one must be upper case already. MACROEND is tested before the line is added
// and stays out. An unknown name loads nothing, and MacroRun then ends at once with "MACRO END".
bool Load(const std::string& name) {
  player.lines.Clear();
  player.next = player.begun = 0;
  platform::TextIn file;
  if (!file.Open(kFile)) return false;
  bool inside = false;
  for (std::string line; file.Line(line);) {
    const std::string word = platform::Lower(PadText(line, 1));
    if (word == "macroend") inside = false;
    if (word == "macrostart" && platform::Upper(PadText(line, 2)) == name) inside = true;
    if (inside) player.lines.Add(line);
  }
  screen.MacroRunning = true;
  side.ScratchText.clear();
  return true;
}

void Record(const std::string& name) {
  screen.MacroName = name;
  screen.MacroRecording = true;
  MacroRecord("MACROSTART " + name);
  MacroRecord("SYSTEM " + side.CurrentPage);
  side.ScratchText.clear();
}

// The scratchpad begins with "/": it may hold a command. false: the macro file cannot be opened.
bool ObeyCommand() {
  // A reference to the live scratchpad: a command that empties it keeps the tests further down
  // from matching.
  std::string& text = side.ScratchText;
  if (text == "/INIT") session.SplashLoaded ? SetUpAfterSplash() : SetUpSilently();
  if (text == "/FLUSH") {
    FlushAllData();
    text.clear();
    KeepTypeRecord();
    text.clear();
  }
  if (text == "/READY" || text == "/RDY") {
    FlushAllData();
    text.clear();
    ShowPage("INIT");
  }
  // "/REC" and "/RUN" end with the name and a "." or "/".
  if (text.size() > 5 && (text.ends_with('.') || text.ends_with('/'))) {
    // Drops the four characters of the command and the closing one: "/RECABC." has 8, so 3 are
    // taken from position 4, which gives "ABC". The size test above ensures a name of at least one
    // character.
    const std::string name = text.substr(4, text.size() - 5);
    if (text.starts_with("/REC")) {
      Record(name);
    } else if (text.starts_with("/RUN")) {
      MacroRecord("MACROEND " + text.substr(4));
      screen.MacroName = name;
      if (!Load(name)) return false;
    }
  }
  if (text.starts_with("/END")) {
    MacroRecord("MACROEND " + screen.MacroName);
    screen.MacroRecording = false;
    text.clear();
  }
  return true;
}

void PlayDirectTo() {
  BackToPrimaryPlan();
  side.DirToMode = true;
  Display("[clr][end]");
  ShowPage("LEGS");
  side.CurrentPage = "LEGS";
  ShowPage("LEGS");
}

void PlayLineSelectKey(const std::string& word) {
  const std::string digit = word.substr(3, 1);
  // Undoes the naming of MacroRecordLsk: "LSK3L" is key 3 and "LSK3R" is 3 + 6 = 9. The digit is
  // read as hexadecimal.
  bl_Click(static_cast<int>(Val("&h" + digit)) + (word.size() > 4 && word[4] == 'R' ? 6 : 0));
  for (int round = 0; round < 2; ++round) {  // the second one waits for what the first sets going
    WaitWhile([] { return predictions.CalcIng; });
    WaitWhile([] { return plan.RouteLoading; });
    predictions.PredictionsDue = true;
    UpdateGuidance();
  }
}

// A word that matches nothing, such as MACROSTART, does nothing, though MacroRun still pauses
// after it.
void PlayLine(const std::string& line) {
  const std::string word = platform::Upper(PadText(line, 1)), argument = platform::Upper(PadText(line, 2));
  static const std::map<std::string, void (*)()> keys{{"DIRTO", PlayDirectTo},
                                                      {"KEYNEXT", keyNEXT_Click},
                                                      {"KEYPREV", keyPREV_Click},
                                                      {"KEYUP", keyMOVEUP_Click},
                                                      {"KEYDOWN", keyMOVEDOWN_Click},
                                                      {"KEYEXEC", keyEXEC_Click},
                                                      {"KEYCLR", [] { lett_Click(kKeyClr); }},
                                                      {"KEYDELETE", [] { lett_Click(kKeyClr); }},
                                                      {"FLUSH", [] { FlushAllData(); }}};
  if (word == "SYSTEM" || word == "SYS") {
    side.CurrentPage = argument;
    ShowPage(argument);
  } else if (word == "SCRATCH") {
    side.ScratchText = argument;
    ShowPage(side.CurrentPage);
  } else if (word.starts_with("LSK")) {
    PlayLineSelectKey(word);
  } else if (const auto key = keys.find(word); key != keys.end()) {
    key->second();
  }
}

void MacroRun() {
  if (plan.RouteLoading) return;  // by a handler that goes on only after this tick
  if (player.next == 0) {
    side.ScratchText.clear();
    player.next = 1;
  }
  if (player.begun == player.next) return;
  // Set before the line plays, while next moves on only after the waits. A call that comes in
  // meanwhile finds the two equal and returns.
  player.begun = player.next;
  if (player.next > player.lines.Last()) {
    side.ScratchText = "MACRO END";
    screen.MacroRunning = false;
    player.next = 0;
    return;
  }
  PlayLine(player.lines[player.next]);
  WaitWhile([] { return aircraftType.LoadBusy; });
  WaitWhile([] { return plan.RouteLoading; });
  // The page name is searched for within one joined string, so "SID" and "STAR" match, and so does
  // an empty name.
  if (std::string("LEGSROUTEPERFSIDSTARDEPARR").find(side.CurrentPage) != std::string::npos) {
    predictions.PredictionsDue = true;
    UpdateGuidance();
    platform::Hold(kHoldOnPlanPages);
  } else {
    platform::Hold(kHoldAfterLine);
  }
  ++player.next;
}

}  // namespace

void MacroCommand(int) {
  if (screen.MacroRunning) MacroRun();
  std::string& text = side.ScratchText;
  // Text that stays the same is not obeyed twice. The notice has 20 characters; with D typed
  // behind it the text has 21 and becomes "D".
  if (text != player.seenScratchpad) {
    // A character typed behind the notice takes its place.
    if (player.seenScratchpad == kCostIndexNotice && text.size() == player.seenScratchpad.size() + 1)
      text = text.substr(text.size() - 1);
    if (text.starts_with('/') && !ObeyCommand()) return;  // tried again until the text changes
  }
  player.seenScratchpad = text;
}

void MacroRecord(const std::string& line) {
  if (!screen.MacroRecording) return;
  platform::TextOut file;
  if (file.Open(kFile, true)) file.Line(line);
}

// Has to run before the key acts, because it writes the page and the scratchpad as they stand. The
// page is written only if it differs from the last one written here. Keys 1 to 6 are the left
// ones: 6 gives "LSK6L", 7 gives "LSK1R".
void MacroRecordLsk(int index) {
  if (!screen.MacroRecording) return;
  if (side.CurrentPage != player.recordedPage) MacroRecord("SYSTEM " + side.CurrentPage);
  player.recordedPage = side.CurrentPage;
  MacroRecord("SCRATCH " + side.ScratchText);
  const bool right = index > 6;
  MacroRecord("LSK" + std::to_string(right ? index - 6 : index) + (right ? "R" : "L"));
}

void PollFailures() {
  double unused = 0;
  qxFailures(aircraft.FailureCode, unused, unused, unused, unused);
}
