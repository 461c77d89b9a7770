/*
 * Reads "mcdu.ini" into the settings and writes it back so that the user's own lines survive. One
 * table, Lines, describes the file from top to bottom and serves both ways. ReadIni hands each
 * line to a Reader, which finds its key in the table, lets the setting take the value and notes
 * the original text in lifecycle.OwnLines. SaveIni walks the table again, asks the settings for
 * their values and puts a noted text back where it still holds. Lines that the table does not know
 * travel with the next known line below them.
 */
#include "mcdu/lifecycle/modSettings.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/switches.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/version.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/fixed_text.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/text.h"
#include "platform/trust.h"

namespace {

// Reader compares these with names in lower case. They must follow the names in Lines: if NetDir
// were renamed there alone, its folder would lose its capitals, and a renamed password would have
// its typed line kept.
constexpr char kNetDir[] = "netdir", kPassword[] = "lockmenupassword";

// Who changes a setting while the unit runs. A line that the user has written stays until he does.
enum class By {
  user,  // with keys
  unit,  // it corrects the value for the run, or takes that of the aircraft type
};

// How the file holds a setting. Without take a line is for the user's eyes only; a line whose value give cannot form is
// left out.
struct Setting {
  std::function<void(const std::string& value)> take;  // gets no capitals, but for NetDir
  // Asked after every take and again at each save, so it must form the value from the present
  // state and change nothing.
  std::function<std::optional<std::string>()> give;
  By changed = By::user;
};

// Both functions hold a reference to the switch, not a copy, so it must outlive the table. The
// globals used here do.
template <class T>
Setting Switch(T& on, By changed = By::user) {
  return {[&on](const std::string& value) { on = IsOn(value); }, [&on] { return SaveValue(on); }, changed};
}

// A number that Assign refuses leaves the earlier value in place, and give then returns that one.
template <class T>
Setting Numeric(T& number, By changed = By::user) {
  return {[&number](const std::string& value) { Assign(number, Val(value)); }, [&number] { return SignedText(number); },
          changed};
}

// The text arrives in lower case: "Printer=Office" sets "office". The file still keeps "Office",
// because the user's line is put back as long as the value is unchanged.
Setting Plain(std::string& text) {
  return {[&text](const std::string& value) { text = value; }, [&text] { return text; }};
}

// Without take, a number that the user types here is ignored, and the next save writes the present
// one over it.
template <class T>
Setting Shown(const T& number) {
  return {nullptr, [&number] { return SignedText(number); }};
}

void TakeWindowName(const std::string& value) {
  if (!labels.MainFields) return;
  // The standard title holds the word "Build" and is saved like any other. Read back, it is known
  // by that word and made anew, so it shows the number of the running build and not that of the
  // last save.
  const bool standard = value.empty() || value.find("build") != std::string::npos;
  labels.MainFields->Window.Title(standard ? "Orvane MCDU - Build " + SignedText(kBuildNumber)
                                           : platform::Upper(value));
}

std::optional<std::string> WindowName() {
  if (!labels.MainFields) return {};
  return labels.MainFields->Window.Title();
}

// For a user who has named none: this computer's share, or else the folder in which the unit runs.
std::string UsualDataDir() {
  // The computer's name must be known by now, or the share would have an empty one.
  const std::string share = "\\\\" + session.ComputerName + "\\Netdir\\";
  checknetdir(share);
  if (!session.NetDirFailed) return share;
  session.NetDirFailed = false;  // the FAIL lamp speaks of the folder in use
  return platform::CurrentFolder() + "\\";
}

// NetDir keeps what the user named, even nothing, while DataDir gets the folder in use. So a
// folder found by UsualDataDir never enters the file as if the user had chosen it.
void TakeNetDir(const std::string& value) {
  std::string& folder = settings.NetDir;
  folder = value;
  // Paths are made by putting a file name straight behind the folder, so "Z:\share" must become
  // "Z:\share\".
  if (!folder.empty() && folder.back() != '\\') folder += '\\';
  settings.DataDir = folder.empty() ? UsualDataDir() : folder;
  checknetdir(settings.DataDir);
}

// Files of older versions hold the password itself.
void TakePassword(const std::string& value) {
  settings.MenuLocked = !value.empty();
  settings.MenuLockPassword = value;
  if (value.empty() || platform::IsHash(value)) return;
  // The reader has put the value in lower case, so "Secret" arrives as "secret" and is hashed as
  // "SECRET". Whatever is compared with the hash must be in capitals as well.
  const std::string hash = platform::HashPassword(platform::Upper(value));
  if (!hash.empty()) settings.MenuLockPassword = hash;  // else the next start tries again
}

void TakeFlush(const std::string& value) {
  // The place of the value in "yeson" decides: "yes" is found at 0 and gives 1, "on" at 3 and
  // gives 4, while "no" and "off" are not found and give 0. An empty value is found at 0 too.
  const size_t position = std::string_view("yeson").find(value);
  settings.FlushPending = position == std::string_view::npos ? 0 : static_cast<int16_t>(position + 1);
  settings.FlushOnStart = settings.FlushPending != 0;
}

void TakeFailScrollLock(const std::string& value) {
  settings.FailScrollLock = IsOn(value);
  // Any line for this key switches the lights on, even one that says off. A KeyboardLights line
  // further down then has the last word.
  settings.KeyboardLights = true;
}

void TakeElanPort(const std::string& value) {
  Assign(settings.ElanPort, Val(value));
  // An ExperimentalComm line must therefore come after this one, as it does in Lines, or its port
  // would be lost.
  settings.ExperimentalPort = 0;
}

void TakeExperimentalPort(const std::string& value) {
  int16_t port = 0;
  // With ElanComm=0 and then ExperimentalComm=3 both ports become 3. A 0, or a number that Assign
  // refuses, leaves ElanPort as the ElanComm line has set it.
  if (Assign(port, Val(value)) && port != 0) settings.ElanPort = settings.ExperimentalPort = port;
}

void TakeEhid(const std::string& value) {
  settings.SfsComm = false;
  const bool address = value.find('.') != std::string::npos;
  if (address) settings.EhidHost = value;
  // A value with a dot counts as an address and switches the link on by itself; of the words, "on"
  // alone does. The host of an earlier address stays when the link is switched off.
  settings.EhidOn = address || value == "on";
  // The UseOpenGL line comes later in the file and also asks EhidOn, so an "off" there cannot undo
  // this.
  if (settings.EhidOn) settings.UseOpenGL = true;
}

std::string Ehid() {
  // The address comes back in place of the switch, since one line has to hold both.
  const bool address = settings.EhidOn && settings.EhidHost.find('.') != std::string::npos;
  return address ? settings.EhidHost : SaveValue(settings.EhidOn);
}

void TakeFullNoFrame(const std::string& value) {
  settings.FullNoFrame = IsOn(value);
  // The FullFrame line shows this word but takes none, so FullNoFrame is the one key that sets it
  // from the file.
  settings.FullText.FullFrameWord = settings.FullNoFrame ? -1 : -99;
}

std::optional<std::string> FontFactor() {
  // A factor that is not a number gives no value, and the FontFactor line is then missing from the
  // file.
  if (!IsNumber(settings.FontFactor)) return {};
  return SignedText(Val(settings.FontFactor));
}

// A line of the file: a key with its setting, or a text that stands alone.
struct Line {
  // In lower case this is the key under which Reader and FileText meet. An empty name makes a
  // blank line and is no key; a heading is one, so that the user's lines above it find their place
  // again.
  std::string name;
  Setting setting;
  std::vector<std::string> remarks;
};

// The file from top to bottom. The order matters where the line of one setting changes another one: EHIDComm switches
// SFSComm off, FailScrollLock switches KeyboardLights on, ElanComm clears ExperimentalComm.
std::vector<Line> Lines() {
  // The table is built anew for each read and each save. Its functions look at the globals when
  // they are called, but texts such as the name of the current printer are fixed here.
  FullTextRec& full = settings.FullText;
  const bool experimental = settings.ExperimentalPort != 0;
  return {
      {"[Orvane MCDU]", {}, {}},
      {"Build#" + NumText(kBuildNumber), {}, {}},
      {"", {}, {}},

      {"[Display]", {}, {}},
      {"", {}, {}},
      {"Title",
       {[](const std::string& value) {
          // "no" is found at 0 and "off" at 2, which both switch the bar off, as does an empty
          // value. Anything that is not part of "nooff", such as "yes" or "on", switches it on.
          settings.TitleBarOn = std::string_view("nooff").find(value) == std::string_view::npos;
        },
        [] { return SaveValue(settings.TitleBarOn); }},
       {"Enables/Disables Title Bar."}},
      {"WindowName", {TakeWindowName, WindowName}, {"You can set the name in the Title Bar here."}},
      {"Topmost", Switch(settings.TopMost), {"Will set the MCDU program on top of any other window."}},
      {"FSWindow", Switch(settings.FsWindow), {}},
      {"FSFocus",
       Switch(settings.FsFocus),
       {"Will try to be inside the FS window and give back the focus to FS after a key has been pressed"}},
      {"Minimized", Switch(settings.Minimized), {}},
      {"ThalesKeyboard", Switch(settings.ThalesKeyboardOn), {"Will reflect Thales Keyboard configuration (+/-) SP"}},
      {"ThalesInvert",
       Switch(settings.ThalesInvert),
       {"Switch may be needed if / and +- are inverted on Thales Keyboard"}},
      {"InvertSlash",
       Switch(settings.InvertSlash),
       {"Switch may be needed if / and +- are on the computer keyboard or keyboard encoder"}},
      {"CycleInfo1", Plain(settings.CycleInfo1), {}},
      {"CycleInfo2", Plain(settings.CycleInfo2), {}},
      {"", {}, {}},

      {"[Network]", {}, {}},
      {"", {}, {}},
      {"DisableAutoNetDir",
       Switch(settings.DisableAutoNetDir),
       {"Automatically creates the netdir entry when enabled"}},
      {"NetDir",
       {TakeNetDir, [] { return settings.NetDir; }},
       {"Sets the folder which shares data with the other programs"}},
      {"", {}, {}},

      {"[Flight]", {}, {}},
      {"", {}, {}},
      {"LimitFCUSpeed", Switch(settings.LimitFcuSpeed), {}},
      {"AutoFlapRetract", Switch(settings.AutoFlapRetract), {}},
      {"AutoFlapExtract",
       Switch(settings.AutoFlapExtract),
       {"FCU Speed limits set by MCDU, flap retraction auto or manual"}},
      {"DefAccAlt",
       Numeric(settings.DefAccAlt, By::unit),
       {"Default Acceleration Altitude, can also be set via the Aircraft Type File"}},
      {"", {}, {}},

      {"[User]", {}, {}},
      {"", {}, {}},
      {"Printer", Plain(settings.PrinterName), {}},
      {"PrinterMargin", Numeric(settings.PrinterMargin), {}},
      {"PrinterWidth",
       Numeric(settings.PrinterWidth, By::unit),
       {"Printer name to target print outputs", "Current printer is: " + platform::PrinterName()}},
      {"LockMenuPassword",
       {TakePassword, [] { return settings.MenuLockPassword; }},
       {"Will disable the MENU SETTINGS page (2 x Menu) if this password is not entered in the scratchpad"}},
      {"", {}, {}},
      {"Font",
       {nullptr, [] { return panel.FontName.empty() ? "Arial" : panel.FontName; }},
       {"Sets MCDU font (better use a justified font or leave this untouched"}},
      {"KeyDirAlt",
       {[](const std::string& value) { settings.KeyDirAlt = !IsOn(value); },
        [] { return SaveValue(!settings.KeyDirAlt); }},
       {"Inverts Up and Down Key direction (if needed)"}},
      {"FontBold", Switch(settings.FontBold), {"Sets the font to Bold."}},
      {"Log", Switch(settings.FlightPathLog), {"Logs flight path calculation."}},
      {"PreFlight",
       Switch(SetData.Preflight),
       {"When Preflight is On, you have to calculate and enter speeds and weights"}},
      {"Flush",
       {TakeFlush, [] { return SaveValue(settings.FlushOnStart); }},
       {"Flushes data from the MCDU on startup."}},
      {"AltKeyIn", Switch(settings.AltKeyIn), {"Alternate keyboard input (internal)"}},
      {"PageUpdate", Numeric(settings.PageUpdate, By::unit), {"Sets the update frequency of the remote CDU screen"}},
      {"RemotePageUpdate", Numeric(settings.RemotePageUpdate, By::unit), {}},
      {"Monochrome", Switch(settings.Monochrome), {"Changes all output colours to monochrome for monochrome screens"}},
      {"FailScrollLock",
       {TakeFailScrollLock, [] { return SaveValue(settings.FailScrollLock); }},
       {"FAIL light is linked to Scroll Lock (for some hardware)"}},
      {"KeyboardLights", Switch(settings.KeyboardLights), {"FAIL light Num Lock (default)"}},
      {"ShowComXpdr", Switch(settings.ShowComXpdr), {"Will display Com and Transponder input/setting in RADNAV page."}},
      {"InitBAlways",
       Switch(settings.InitBAlways),
       {"Will allow access to the INIT B page even when engines are running."}},
      {"AutoAlign", Switch(settings.AutoAlign), {"Will perform automatic alignment on the INIT page"}},
      {"SwapCaptFo", Switch(settings.SwapCaptFoOn), {"Swaps Captain and First Officer MENU settings"}},
      {"PresetPos", Switch(settings.PresetPos), {"Loads Preset Position and writes it into simulator"}},
      {"WriteTrim", Switch(settings.WriteTrim), {"Writes Perf Page TO Trim to simulator"}},
      {"InvertPlan", Switch(settings.InvertPlan), {"Inverts PLAN Page, Capt writes to F/O and vice versa"}},
      {"Case",
       {[](const std::string& value) {
          // Only a piece of "brown", the empty one included, chooses brown; every other word gives
          // grey.
          settings.CaseGrey = std::string_view("brown").find(value) == std::string_view::npos;
        },
        [] { return settings.CaseGrey ? "Grey" : "Brown"; }},
       {}},
      {"CfiSupport", Switch(settings.CfiSupport), {}},
      {"NoMessages", Switch(settings.NoMessages), {}},
      {"KeyLayout",
       {[](const std::string& value) {
          // An unknown layout falls back to N1, and the next save writes that in its place.
          settings.KeyLayout = value == "nr" || value == "di" ? platform::Upper(value) : "N1";
        },
        [] { return settings.KeyLayout; }},
       {}},
      {"UpdateKey", Plain(settings.UpdateKey), {}},
      {"AllowPowerOff",
       {[](const std::string& value) { settings.AllowPowerOff = value == "yes" || value == "on"; },
        [] { return SaveValue(settings.AllowPowerOff); }},
       {}},
      {"", {}, {}},

      {"[Hardware]", {}, {}},
      {"FSC1", Plain(settings.FscAddr1), {}},
      {"FSC2", Plain(settings.FscAddr2), {}},
      {"ElanComm",
       {TakeElanPort, [] { return SignedText(settings.ExperimentalPort != 0 ? 0 : settings.ElanPort); }},
       {"Set this to the comm port used if you are serially connecting an Elan MCDU"}},
      {"ExperimentalComm",
       {TakeExperimentalPort, [] { return SignedText(settings.ExperimentalPort); }},
       {experimental ? "Experimantal MCDU Hardware Communication" : "Experimental MCDU Hardware Communication"}},
      {"EHIDComm",
       {TakeEhid, Ehid},
       {"Ethernet Connected UDP MCDU Hardware Communication", "Set to On or specify IP Address"}},
      {"SFSComm", Switch(settings.SfsComm), {"Simflight Studio FMC Hardware Driver"}},
      {"", {}, {}},

      {"[OpenGL]", {}, {"This section is for OpenGL settings and OpenGL Full Screen Display"}},
      {"UseOpenGL",
       {[](const std::string& value) { settings.UseOpenGL = IsOn(value) || settings.EhidOn; },
        [] { return SaveValue(settings.UseOpenGL); }},
       {"Activates OpenGL Use"}},
      {"FontSmoothViaPolygons",
       Switch(settings.FontSmoothViaPolygons, By::unit),
       {"When set to on, font smoothing for display is done via polygons, if off, via blended outlines"}},
      {"UseOpenGLFull", Switch(settings.UseOpenGLFull), {"Removes Bitmap but keeps window mode"}},
      {"SetOpenGLFull", Switch(settings.SetOpenGLFull), {"Forces Full Screen Display (Maximized)"}},
      {"OpenGLFullX", Numeric(settings.OpenGLFullX), {}},
      {"OpenGLFullY", Numeric(settings.OpenGLFullY), {}},
      {"OpenGLFullZ", Numeric(settings.OpenGLFullZ), {}},
      {"OpenGLFullWidth", Numeric(settings.OpenGLFullWidth), {}},
      {"OpenGLFullHeight", Numeric(settings.OpenGLFullHeight), {}},
      {"OpenGLFullFontSize", Numeric(settings.OpenGLFullFontSize), {}},
      {"OpenGLFullScratchPad", Numeric(settings.OpenGLFullScratchpad), {}},
      {"OpenGLFullRotate", Numeric(settings.OpenGLFullRotate), {}},
      {"OpenGLFullTitleText", Numeric(settings.OpenGLFullTitleText), {}},
      {"", {}, {}},

      {"[KeyBoardCommands]",
       {},
       {"The keys can be re-defined (if non-zero) so they can be accessed without CTRL or SHIFT and re-assigned to "
        "other "
        "keys",
        "To monitor the key values, press MENU twice (Enter Key) and select MAINT, KEYPRESS"}},
      {"KeyDIR", Numeric(settings.PageKeyCodes[1]), {}},
      {"KeyPROG", Numeric(settings.PageKeyCodes[2]), {}},
      {"KeyPERF", Numeric(settings.PageKeyCodes[3]), {}},
      {"KeyINIT", Numeric(settings.PageKeyCodes[4]), {}},
      {"KeyDATA", Numeric(settings.PageKeyCodes[5]), {}},
      {"KeyFPLN", Numeric(settings.PageKeyCodes[6]), {}},
      {"KeyRADNAV", Numeric(settings.PageKeyCodes[7]), {}},
      {"KeyFUELPRED", Numeric(settings.PageKeyCodes[8]), {}},
      {"KeySECFPLN", Numeric(settings.PageKeyCodes[9]), {}},
      {"KeyATCCOMM", Numeric(settings.PageKeyCodes[10]), {}},
      {"KeyMENU", Numeric(settings.PageKeyCodes[11]), {}},
      {"KeyAIRP", Numeric(settings.PageKeyCodes[12]), {}},
      {"", {}, {}},

      {"[Full] - This is for full screen in NON OpenGL Mode, i.e. plain text",
       {},
       {"This section is for the old type of full screen display"}},
      {"Full",
       {[](const std::string& value) { settings.FullMode = settings.FullMode || IsOn(value); },
        [] { return SaveValue(settings.FullMode); }},
       {"Activates full screen/keyboardless display"}},
      {"FullNoFrame",
       {TakeFullNoFrame, [] { return SaveValue(settings.FullNoFrame); }},
       {"Disables the frame in full screen"}},
      {"FullTop", Shown(full.FullTop), {}},
      {"FullLeft", Shown(full.FullLeft), {}},
      {"FullWidth", Shown(full.FullWidth), {}},
      {"FullHeight", Shown(full.FullHeight), {"Full screen positions and settings"}},
      {"FullOffset", Shown(full.FullOffset), {}},
      {"FullFrame", Shown(full.FullFrameWord), {}},
      {"ScratchpadY", Numeric(settings.ScratchpadY), {}},
      {"TitleLineY", Numeric(settings.TitleLineY), {"Offset of the ScratchPad and title line in full mode"}},
      {"FontFactor",
       {[](const std::string& value) { settings.FontFactor = NumText(Val(value)); }, FontFactor},
       {"Font size set here in full screen mode"}},
      {"TextTop", Shown(full.FullTop), {}},
      {"TextLeft", Shown(full.FullLeft), {}},
      {"TextWidth", Shown(full.FullWidth), {}},
      {"TextOffset", Shown(full.FullOffset), {"Text position and spacing"}},
      {"", {}, {}},
  };
}

// Other spellings that the reader knows, with the names that the writer uses.
constexpr std::pair<const char*, const char*> kOtherNames[] = {{"titlebar", "title"},
                                                               {"udpcomm", "ehidcomm"},
                                                               {"fsccomm1", "fsc1"},
                                                               {"fsccomm2", "fsc2"},
                                                               {"nomessage", "nomessages"}};

// Also the mark by which the reader knows a remark of the unit. If it changes, the remarks in
// existing files count as the user's lines and stay beside the new ones.
const std::string kRemark = std::string(30, ' ') + "/ ";

// A remark below its key: pieces of at least 31 characters, broken at blanks; a last one of up to 20 stands whole.
std::string IniRemark(std::string_view text) {
  constexpr size_t kWhole = 20, kPiece = 30;
  std::string lines;
  for (text = TrimEnd(text); !text.empty(); text = TrimEnd(text)) {
    std::string piece;
    if (text.size() <= kWhole) {
      piece = text;
      text = {};
    }
    // "Will allow access to the INIT " has 30 characters, so one more word is taken and "B "
    // closes the piece at 32. The remaining 35 make a second piece, which ends where the text
    // does, whatever its length.
    while (!text.empty() && piece.size() <= kPiece) {
      const size_t word = std::min(text.find(' '), text.size());
      piece.append(text.substr(0, word)) += ' ';
      // The last word has no blank behind it, so the step is held to what is left.
      text.remove_prefix(std::min(word + 1, text.size()));
    }
    lines += kRemark + piece + "\r\n";
  }
  return lines;
}

// The lines of the file by their keys, in lower case.
class Reader {
 public:
  Reader() {
    for (const Line& line : lines)
      if (!line.name.empty()) keys[platform::Lower(line.name)] = &line;
    // The second name of each pair must be a key of the table in lower case. A wrong one would
    // enter a null pointer here, which Take would then follow.
    for (const auto& [other, name] : kOtherNames) keys[other] = keys[name];
  }

  void Take(const std::string& text) {
    const std::string line = platform::NameFromLine(text);
    const std::string_view trimmed = Trim(line);
    // The writer puts blank lines, remarks and the build line in by itself. If they were kept as
    // the user's, every save would add another set. The mark is sought in the untrimmed line
    // because it begins with blanks.
    if (trimmed.empty() || line.starts_with(kRemark) || trimmed.starts_with("Build#")) return;  // SaveIni's own
    const size_t end = std::min(trimmed.find('='), trimmed.size());
    // A semicolon makes the whole line the user's comment, so "; Topmost=On" changes nothing and
    // is kept as it stands.
    const auto key = trimmed.front() == ';' ? keys.end() : keys.find(platform::Lower(Trim(trimmed.substr(0, end))));
    if (key == keys.end()) {
      // The text is kept as it was read, not as converted for the search, so that its bytes go
      // back into the file unchanged.
      above += text + "\r\n";
      return;
    }
    const Line& known = *key->second;
    const std::string name = platform::Lower(known.name);
    // The table's name is used and not the one in the line: what stands above "TitleBar" is kept
    // under "title", where FileText looks. A key may occur twice, so the lines are added to those
    // already there.
    lifecycle.OwnLines.Others[name] += std::exchange(above, {});
    // Headings and the lines that are only shown end here; they have served as a place for the
    // lines above them.
    if (!known.setting.take) return;
    // A line without "=" has end at its full length, and its value is empty.
    const std::string value(Trim(trimmed.substr(std::min(end + 1, trimmed.size()))));
    known.setting.take(name == kNetDir ? value : platform::Lower(value));
    // The value is asked back because take may have changed or refused it. The password is left
    // out: its noted line would hold the typed word beside the value of the hash, would pass for
    // unchanged, and would go back into the file at every save.
    if (const auto taken = known.setting.give(); taken && name != kPassword) found.push_back({name, {text, *taken}});
  }

  // Another line of the file may have changed a setting since; then its own says no longer what it is. And a second
  // line for the setting may have changed nothing: Full stays on, and a number that is too large is not taken.
  void Finish() {
    // What follows the last known line has no key below it and is kept under the empty name, which
    // no line of the table uses as a key.
    lifecycle.OwnLines.Others[""] = above;
    // With ElanComm=2 and ExperimentalComm=3 the first line was noted with 2, but now gives 0, so
    // it is dropped and written anew. Of two lines that both still hold, the upper one is kept.
    for (const auto& [name, line] : found)
      if (keys[name]->setting.give() == line.value) lifecycle.OwnLines.Settings.try_emplace(name, line);
  }

 private:
  // The keys point to the elements of this vector, so it must stay as it is for the reader's whole
  // life.
  const std::vector<Line> lines = Lines();
  std::unordered_map<std::string, const Line*> keys;
  std::vector<std::pair<std::string, IniLines::Line>> found;
  std::string above;  // the user's lines since the last known one
};

// As the file holds its own texts. What code page 1252 lacks is in UTF-8 there too.
std::string InFile(const std::string& text) {
  // Only texts that the unit makes pass through here; the user's lines are already in the form of
  // the file.
  return lifecycle.OwnLines.InCodePage && platform::Legible(text) == text ? text : platform::ToUtf8(text);
}

std::string FileText() {
  const IniLines& written = lifecycle.OwnLines;
  std::string text(written.ByteOrderMark ? platform::kByteOrderMark : "");
  for (const Line& line : Lines()) {
    const std::string name = platform::Lower(line.name);
    const auto above = written.Others.find(name);
    // The table has many blank lines. Without the test for an empty name each of them would repeat
    // the lines from the end of the file.
    if (!name.empty() && above != written.Others.end()) text += above->second;
    if (line.setting.give) {
      const std::optional<std::string> value = line.setting.give();
      const auto own = written.Settings.find(name);
      // The user's spelling goes back if the value is still the same, or if only the unit may have
      // changed it. So DefAccAlt keeps the typed number even after the aircraft type has set
      // another; with no typed line, the present number is written.
      if (own != written.Settings.end() && (line.setting.changed == By::unit || value == own->second.value))
        text += own->second.text + "\r\n";
      else if (value)
        text += InFile(line.name + "=" + *value + "\r\n");
    } else {
      text += line.name + "\r\n";
    }
    for (const std::string& remark : line.remarks) text += InFile(IniRemark(remark));
  }
  const auto last = written.Others.find("");
  return last == written.Others.end() ? text : text + last->second;
}

}  // namespace

void ReadIni() {
  WriteLog("load INI");
  platform::TextIn file;
  if (!file.Open("mcdu.ini")) return;
  // Cleared before the reader starts, or a second read would add the user's lines to those of the
  // first and the next save would write them twice.
  lifecycle.OwnLines = {};
  Reader reader;
  std::string line;
  for (bool first = true; file.Line(line); first = false) {
    // The mark stands before the first line alone. It is taken off before the search, as it would
    // otherwise be part of the key, and is remembered so that FileText can put it back.
    if (first && line.starts_with(platform::kByteOrderMark)) {
      lifecycle.OwnLines.ByteOrderMark = true;
      line.erase(0, platform::kByteOrderMark.size());
    }
    // A line that does not come through the conversion unchanged is not UTF-8. One such line is
    // enough to treat the file as one in the code page.
    if (platform::ToUtf8(platform::NameFromUtf8(line)) != line) lifecycle.OwnLines.InCodePage = true;
    reader.Take(line);
  }
  reader.Finish();
}

// Takes the writer's name in lower case: "title", never "titlebar". The answer is also no for a
// line that another setting has overruled, and for the password, which is never noted.
bool Configured(const std::string& key) {
  return lifecycle.OwnLines.Settings.contains(key);
}

void SaveIni() {
  const std::string text = FileText();
  // The new text goes to a second file first, so a write that fails leaves the old settings whole.
  const bool written = platform::Save({{.path = "omcdu.ini", .bytes = text, .rightsOf = "mcdu.ini"}});
  if (written) Sleep(1);
  // The replacement is tried only after a complete write; either failure brings the same message.
  if (!written || !platform::Replace("omcdu.ini", "mcdu.ini"))
    Complain("the settings could not be saved: mcdu.ini cannot be written");
}
