/*
 * Loads mcdu.ini into the program's state and writes it back, both from one table. Lines builds
 * that table at each call: the row of a setting pairs its key with a function that takes the text
 * from the file and one that gives the text to save. ReadIni maps the lower-case keys to the first
 * kind and applies the lines in the order in which the file has them. SaveIni walks the table from
 * top to bottom, so its order becomes that of the next load. The main window has to exist before
 * its title can be read or saved.
 */
#include "mcdu/lifecycle/configuration.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "mcdu/common/fields.h"
#include "mcdu/common/fixed_text.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/record_files.h"
#include "mcdu/common/switches.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/common/version.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/text.h"
#include "platform/trust.h"

namespace {

// How the file holds a setting. The reader lower-cases every line, so take gets no capitals. Without take a line is for
// the user's eyes only; a line whose value give cannot form is left out.
struct Setting {
  std::function<void(const std::string& value)> take;
  std::function<std::optional<std::string>()> give;
};

// The setting keeps a reference and no copy, so the variable has to outlive the table. The fields
// passed in Lines belong to global state.
template <class T>
Setting Switch(T& on) {
  return {[&on](const std::string& value) { on = IsOn(value); }, [&on] { return SaveValue(on); }};
}

// Assign refuses a value that does not fit the type. The number then keeps what it had, and the
// line has no effect.
template <class T>
Setting Numeric(T& number) {
  return {[&number](const std::string& value) { Assign(number, Val(value)); },
          [&number] { return SignedText(number); }};
}

// The text is stored in lower case, as the reader hands it over, and the next save writes it that
// way. A setting that needs capitals has to restore them itself, as KeyLayout does.
Setting Plain(std::string& text) {
  return {[&text](const std::string& value) { text = value; }, [&text] { return text; }};
}

// For values that are set elsewhere: ReadIni skips a setting without take, so editing such a line
// in the file changes nothing, and the next save overwrites it.
template <class T>
Setting Shown(const T& number) {
  return {nullptr, [&number] { return SignedText(number); }};
}

void TakeWindowName(const std::string& value) {
  if (!display.MainFields) return;
  // SaveIni writes the whole title, so a standard one comes back with the build number of the
  // program that saved it. Any name with "build" in it is therefore formed anew with the present
  // number; other names get their capitals back, all of them.
  const bool standard = value.empty() || value.find("build") != std::string::npos;
  display.MainFields->Window.Title(standard ? "Orvane MCDU - Build " + SignedText(kBuildNumber)
                                            : platform::Upper(value));
}

std::optional<std::string> WindowName() {
  if (!display.MainFields) return {};
  return display.MainFields->Window.Title();
}

// Settles the data folder, which ends in a backslash in every case so that file names can be
// appended to it. An empty value tries the share on this computer first and falls back to the
// current folder if the check fails; a folder named in the file is kept even if its check fails.
void TakeNetDir(const std::string& value) {
  std::string& folder = lifecycle.DataDir;
  folder = value;
  if (folder.empty()) {
    folder = "\\\\" + panel.ComputerName + "\\Netdir\\";
    checknetdir(folder);
    if (lifecycle.NetDirFailed) {
      folder = platform::CurrentFolder() + "\\";
      lifecycle.NetDirFailed = false;  // the FAIL lamp speaks of the folder in use
    }
  } else if (folder.back() != '\\') {
    folder += '\\';
  }
  // Checks the folder finally chosen, so that NetDirFailed does not describe the share that was
  // given up above.
  checknetdir(folder);
}

// Files of older versions hold the password itself.
void TakePassword(const std::string& value) {
  // The lock follows from the value alone: an empty password leaves the menu open, anything else
  // locks it.
  lifecycle.MenuLocked = !value.empty();
  lifecycle.MenuLockPassword = value;
  if (value.empty() || platform::IsHash(value)) return;
  // The reader has lower-cased the line, so the capitals are put back before hashing. The hash is
  // the same however the password was typed in the file.
  const std::string hash = platform::HashPassword(platform::Upper(value));
  if (!hash.empty()) lifecycle.MenuLockPassword = hash;  // else the next start tries again
}

void TakeFlush(const std::string& value) {
  // The value is looked up as a piece of "yeson", and its position plus one is stored: "yes" gives
  // 1 and "on" gives 4. "off" and "no" are not found and give 0. An empty value is found at
  // position 0 and so counts as 1.
  const size_t position = std::string_view("yeson").find(value);
  lifecycle.FlushPending = position == std::string_view::npos ? 0 : static_cast<int16_t>(position + 1);
  lifecycle.FlushOnStart = lifecycle.FlushPending != 0;
}

void TakeFailScrollLock(const std::string& value) {
  lifecycle.FailScrollLock = IsOn(value);
  // Switched on even when FailScrollLock is off. A KeyboardLights line further down in the file
  // still has the last word.
  lifecycle.KeyboardLights = true;
}

void TakeElanPort(const std::string& value) {
  Assign(lifecycle.ElanPort, Val(value));
  // An ExperimentalComm line has to come after this one, or its port is lost again.
  lifecycle.ExperimentalPort = 0;
}

void TakeExperimentalPort(const std::string& value) {
  int16_t port = 0;
  // A port of 0 or one that does not fit leaves the ElanComm port in force. Any other port goes
  // into both fields.
  if (Assign(port, Val(value)) && port != 0) lifecycle.ElanPort = lifecycle.ExperimentalPort = port;
}

// One line holds both the switch and the address: a value with a point is a host and switches EHID
// on, "on" switches it on with the host known so far, and anything else switches it off but keeps
// the host.
void TakeEhid(const std::string& value) {
  lifecycle.SfsComm = false;
  const bool address = value.find('.') != std::string::npos;
  if (address) lifecycle.EhidHost = value;
  lifecycle.EhidOn = address || value == "on";
  // EHID needs OpenGL. The UseOpenGL line, which is written further down, tests EhidOn as well, so
  // its "off" cannot undo this.
  if (lifecycle.EhidOn) lifecycle.UseOpenGL = true;
}

std::string Ehid() {
  const bool address = lifecycle.EhidHost.find('.') != std::string::npos;
  return address ? lifecycle.EhidHost : SaveValue(lifecycle.EhidOn);
}

void TakeFullNoFrame(const std::string& value) {
  lifecycle.FullNoFrame = IsOn(value);
  // The FullFrame line of the file only shows this word; it is the FullNoFrame line that changes
  // it.
  lifecycle.FullText.FullFrameWord = lifecycle.FullNoFrame ? -1 : -99;
}

// The factor is held as text. If that is no number, the line is left out of the file, so that the
// next load does not turn it into one.
std::optional<std::string> FontFactor() {
  if (!IsNumber(lifecycle.FontFactor)) return {};
  return SignedText(Val(lifecycle.FontFactor));
}

// A line of the file: a key with its setting, or a text that stands alone.
struct Line {
  std::string name;
  // With neither function, as for headings and blank lines, the name is written alone and ReadIni
  // ignores it.
  Setting setting;
  std::vector<std::string> remarks;
};

// The file from top to bottom. The order matters where the line of one setting changes another one: EHIDComm switches
// SFSComm off, FailScrollLock switches KeyboardLights on, ElanComm clears ExperimentalComm.
std::vector<Line> Lines() {
  // The lambdas bind to the global object behind this reference, so they still work after Lines
  // has returned.
  LifecycleState& l = lifecycle;
  FullTextRec& full = l.FullText;
  // A local value, so the lambda below has to copy it. While an experimental port is in use,
  // ElanPort merely repeats it and is saved as 0. With port 3 the file says ElanComm=0 and
  // ExperimentalComm=3, and reading these in turn sets both fields to 3 again.
  const bool experimental = l.ExperimentalPort != 0;
  // A few rows do not simply store their value. Full can switch the full mode on but not off,
  // KeyDirAlt stands in the file as the opposite of its flag, and AllowPowerOff accepts nothing
  // but "yes" and "on". A new row needs a key that no other row with a take function has, since
  // the later one would replace it in ReadIni's map.
  return {
      {"[Orvane MCDU]", {}, {}},
      {"Build#" + NumText(kBuildNumber), {}, {}},
      {"", {}, {}},

      {"[Display]", {}, {}},
      {"", {}, {}},
      {"Title",
       {[&l](const std::string& value) {
          // On unless the value is a piece of "nooff", so "no" and "off" switch the title bar off,
          // and so does an empty value. Unknown words leave it on.
          l.TitleBarOn = std::string_view("nooff").find(value) == std::string_view::npos;
        },
        [&l] { return SaveValue(l.TitleBarOn); }},
       {"Enables/Disables Title Bar."}},
      {"WindowName", {TakeWindowName, WindowName}, {"You can set the name in the Title Bar here."}},
      {"Topmost", Switch(l.TopMost), {"Will set the MCDU program on top of any other window."}},
      {"FSWindow", Switch(l.FsWindow), {}},
      {"FSFocus",
       Switch(l.FsFocus),
       {"Will try to be inside the FS window and give back the focus to FS after a key has been pressed"}},
      {"Minimized", Switch(l.Minimized), {}},
      {"ThalesKeyboard", Switch(l.ThalesKeyboardOn), {"Will reflect Thales Keyboard configuration (+/-) SP"}},
      {"ThalesInvert", Switch(l.ThalesInvert), {"Switch may be needed if / and +- are inverted on Thales Keyboard"}},
      {"InvertSlash",
       Switch(l.InvertSlash),
       {"Switch may be needed if / and +- are on the computer keyboard or keyboard encoder"}},
      {"CycleInfo1", Plain(l.CycleInfo1), {}},
      {"CycleInfo2", Plain(l.CycleInfo2), {}},
      {"", {}, {}},

      {"[Network]", {}, {}},
      {"", {}, {}},
      {"DisableAutoNetDir", Switch(l.DisableAutoNetDir), {"Automatically creates the netdir entry when enabled"}},
      {"NetDir",
       {TakeNetDir, [&l] { return l.DataDir; }},
       {"Sets the folder which shares data with the other programs"}},
      {"", {}, {}},

      {"[Flight]", {}, {}},
      {"", {}, {}},
      {"LimitFCUSpeed", Switch(l.LimitFcuSpeed), {}},
      {"AutoFlapRetract", Switch(l.AutoFlapRetract), {}},
      {"AutoFlapExtract", Switch(l.AutoFlapExtract), {"FCU Speed limits set by MCDU, flap retraction auto or manual"}},
      {"DefAccAlt",
       Numeric(l.DefAccAlt),
       {"Default Acceleration Altitude, can also be set via the Aircraft Type File"}},
      {"", {}, {}},

      {"[User]", {}, {}},
      {"", {}, {}},
      {"Printer", Plain(l.PrinterName), {}},
      {"PrinterMargin", Numeric(l.PrinterMargin), {}},
      {"PrinterWidth",
       Numeric(l.PrinterWidth),
       {"Printer name to target print outputs", "Current printer is: " + platform::PrinterName()}},
      {"LockMenuPassword",
       {TakePassword, [&l] { return l.MenuLockPassword; }},
       {"Will disable the MENU SETTINGS page (2 x Menu) if this password is not entered in the scratchpad"}},
      {"", {}, {}},
      {"Font",
       {nullptr, [] { return panel.FontName.empty() ? "Arial" : panel.FontName; }},
       {"Sets MCDU font (better use a justified font or leave this untouched"}},
      {"KeyDirAlt",
       {[&l](const std::string& value) { l.KeyDirAlt = !IsOn(value); }, [&l] { return SaveValue(!l.KeyDirAlt); }},
       {"Inverts Up and Down Key direction (if needed)"}},
      {"FontBold", Switch(l.FontBold), {"Sets the font to Bold."}},
      {"Log", Switch(l.FlightPathLog), {"Logs flight path calculation."}},
      {"PreFlight",
       Switch(SetData.Preflight),
       {"When Preflight is On, you have to calculate and enter speeds and weights"}},
      {"Flush", {TakeFlush, [&l] { return SaveValue(l.FlushOnStart); }}, {"Flushes data from the MCDU on startup."}},
      {"AltKeyIn", Switch(l.AltKeyIn), {"Alternate keyboard input (internal)"}},
      {"PageUpdate", Numeric(l.PageUpdate), {"Sets the update frequency of the remote CDU screen"}},
      {"RemotePageUpdate", Numeric(l.RemotePageUpdate), {}},
      {"Monochrome", Switch(l.Monochrome), {"Changes all output colours to monochrome for monochrome screens"}},
      {"FailScrollLock",
       {TakeFailScrollLock, [&l] { return SaveValue(l.FailScrollLock); }},
       {"FAIL light is linked to Scroll Lock (for some hardware)"}},
      {"KeyboardLights", Switch(l.KeyboardLights), {"FAIL light Num Lock (default)"}},
      {"ShowComXpdr", Switch(l.ShowComXpdr), {"Will display Com and Transponder input/setting in RADNAV page."}},
      {"InitBAlways", Switch(l.InitBAlways), {"Will allow access to the INIT B page even when engines are running."}},
      {"AutoAlign", Switch(l.AutoAlign), {"Will perform automatic alignment on the INIT page"}},
      {"SwapCaptFo", Switch(l.SwapCaptFoOn), {"Swaps Captain and First Officer MENU settings"}},
      {"PresetPos", Switch(l.PresetPos), {"Loads Preset Position and writes it into simulator"}},
      {"WriteTrim", Switch(l.WriteTrim), {"Writes Perf Page TO Trim to simulator"}},
      {"InvertPlan", Switch(l.InvertPlan), {"Inverts PLAN Page, Capt writes to F/O and vice versa"}},
      {"Case",
       {[&l](const std::string& value) {
          // Works like Title: "brown", a piece of it or an empty value gives brown, anything else
          // grey.
          l.CaseGrey = std::string_view("brown").find(value) == std::string_view::npos;
        },
        [&l] { return l.CaseGrey ? "Grey" : "Brown"; }},
       {}},
      {"CfiSupport", Switch(l.CfiSupport), {}},
      {"NoMessages", Switch(l.NoMessages), {}},
      {"KeyLayout",
       {[&l](const std::string& value) { l.KeyLayout = platform::Upper(value); }, [&l] { return l.KeyLayout; }},
       {}},
      {"UpdateKey", Plain(l.UpdateKey), {}},
      {"AllowPowerOff",
       {[&l](const std::string& value) { l.AllowPowerOff = value == "yes" || value == "on"; },
        [&l] { return SaveValue(l.AllowPowerOff); }},
       {}},
      {"", {}, {}},

      {"[Hardware]", {}, {}},
      {"FSC1", Plain(l.FscAddr1), {}},
      {"FSC2", Plain(l.FscAddr2), {}},
      {"ElanComm",
       {TakeElanPort, [&l, experimental] { return SignedText(experimental ? 0 : l.ElanPort); }},
       {"Set this to the comm port used if you are serially connecting an Elan MCDU"}},
      {"ExperimentalComm",
       {TakeExperimentalPort, [&l] { return SignedText(l.ExperimentalPort); }},
       {experimental ? "Experimantal MCDU Hardware Communication" : "Experimental MCDU Hardware Communication"}},
      {"EHIDComm",
       {TakeEhid, Ehid},
       {"Ethernet Connected UDP MCDU Hardware Communication", "Set to On or specify IP Address"}},
      {"SFSComm", Switch(l.SfsComm), {"Simflight Studio FMC Hardware Driver"}},
      {"", {}, {}},

      {"[OpenGL]", {}, {"This section is for OpenGL settings and OpenGL Full Screen Display"}},
      {"UseOpenGL",
       {[&l](const std::string& value) { l.UseOpenGL = IsOn(value) || l.EhidOn; },
        [&l] { return SaveValue(l.UseOpenGL); }},
       {"Activates OpenGL Use"}},
      {"FontSmoothViaPolygons",
       Switch(l.FontSmoothViaPolygons),
       {"When set to on, font smoothing for display is done via polygons, if off, via blended outlines"}},
      {"UseOpenGLFull", Switch(l.UseOpenGLFull), {"Removes Bitmap but keeps window mode"}},
      {"SetOpenGLFull", Switch(l.SetOpenGLFull), {"Forces Full Screen Display (Maximized)"}},
      {"OpenGLFullX", Numeric(l.OpenGLFullX), {}},
      {"OpenGLFullY", Numeric(l.OpenGLFullY), {}},
      {"OpenGLFullZ", Numeric(l.OpenGLFullZ), {}},
      {"OpenGLFullWidth", Numeric(l.OpenGLFullWidth), {}},
      {"OpenGLFullHeight", Numeric(l.OpenGLFullHeight), {}},
      {"OpenGLFullFontSize", Numeric(l.OpenGLFullFontSize), {}},
      {"OpenGLFullScratchPad", Numeric(l.OpenGLFullScratchpad), {}},
      {"OpenGLFullRotate", Numeric(l.OpenGLFullRotate), {}},
      {"OpenGLFullTitleText", Numeric(l.OpenGLFullTitleText), {}},
      {"", {}, {}},

      {"[KeyBoardCommands]",
       {},
       {"The keys can be re-defined (if non-zero) so they can be accessed without CTRL or SHIFT and re-assigned to "
        "other "
        "keys",
        "To monitor the key values, press MENU twice (Enter Key) and select MAINT, KEYPRESS"}},
      {"KeyDIR", Numeric(l.PageKeyCodes[1]), {}},
      {"KeyPROG", Numeric(l.PageKeyCodes[2]), {}},
      {"KeyPERF", Numeric(l.PageKeyCodes[3]), {}},
      {"KeyINIT", Numeric(l.PageKeyCodes[4]), {}},
      {"KeyDATA", Numeric(l.PageKeyCodes[5]), {}},
      {"KeyFPLN", Numeric(l.PageKeyCodes[6]), {}},
      {"KeyRADNAV", Numeric(l.PageKeyCodes[7]), {}},
      {"KeyFUELPRED", Numeric(l.PageKeyCodes[8]), {}},
      {"KeySECFPLN", Numeric(l.PageKeyCodes[9]), {}},
      {"KeyATCCOMM", Numeric(l.PageKeyCodes[10]), {}},
      {"KeyMENU", Numeric(l.PageKeyCodes[11]), {}},
      {"KeyAIRP", Numeric(l.PageKeyCodes[12]), {}},
      {"", {}, {}},

      {"[Full] - This is for full screen in NON OpenGL Mode, i.e. plain text",
       {},
       {"This section is for the old type of full screen display"}},
      {"Full",
       {[&l](const std::string& value) { l.FullMode = l.FullMode || IsOn(value); },
        [&l] { return SaveValue(l.FullMode); }},
       {"Activates full screen/keyboardless display"}},
      {"FullNoFrame",
       {TakeFullNoFrame, [&l] { return SaveValue(l.FullNoFrame); }},
       {"Disables the frame in full screen"}},
      {"FullTop", Shown(full.FullTop), {}},
      {"FullLeft", Shown(full.FullLeft), {}},
      {"FullWidth", Shown(full.FullWidth), {}},
      {"FullHeight", Shown(full.FullHeight), {"Full screen positions and settings"}},
      {"FullOffset", Shown(full.FullOffset), {}},
      {"FullFrame", Shown(full.FullFrameWord), {}},
      {"ScratchpadY", Numeric(l.ScratchpadY), {}},
      {"TitleLineY", Numeric(l.TitleLineY), {"Offset of the ScratchPad and title line in full mode"}},
      {"FontFactor",
       {[&l](const std::string& value) { l.FontFactor = NumText(Val(value)); }, FontFactor},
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

// A remark below its key: pieces of at least 31 characters, broken at blanks; a last one of up to 20 stands whole.
std::string IniRemark(std::string_view text) {
  // "Will set the MCDU program on top of any other window." gives two lines. Words are added until
  // the piece passes 30 characters, which "top" does with 33, its blank included. The rest, "of
  // any other window.", has exactly 20 and is taken whole.
  constexpr size_t kWhole = 20, kPiece = 30, kIndent = 30;
  std::string lines;
  for (text = TrimEnd(text); !text.empty(); text = TrimEnd(text)) {
    std::string piece;
    if (text.size() <= kWhole) {
      piece = text;
      text = {};
    }
    while (!text.empty() && piece.size() <= kPiece) {
      // Without a further blank, find returns npos, and the minimum makes the rest of the text the
      // last word. The same guard below keeps remove_prefix from going past the end.
      const size_t word = std::min(text.find(' '), text.size());
      piece.append(text.substr(0, word)) += ' ';
      text.remove_prefix(std::min(word + 1, text.size()));
    }
    lines += std::string(kIndent, ' ') + "/ " + piece + "\r\n";
  }
  return lines;
}

}  // namespace

// Settings without a line in the file keep their present values. If a key appears twice, both
// lines are applied, the later one last.
void ReadIni() {
  WriteLog("load INI");
  std::unordered_map<std::string, std::function<void(const std::string&)>> keys;
  for (const Line& line : Lines())
    if (line.setting.take) keys[platform::Lower(line.name)] = line.setting.take;
  // The second name has to be a lower-case key from Lines that takes a value. For any other, the
  // lookup would add an empty function, and calling that throws.
  for (const auto& [other, name] : kOtherNames) keys[other] = keys[name];

  platform::TextIn file;
  if (!file.Open("mcdu.ini", platform::Ends::cr)) return;
  for (std::string line; file.Line(line);) {
    // Makes keys match in any spelling, but lowers the value too; the take functions rely on this
    // when they compare with words such as "on".
    line = platform::Lower(line);
    const std::string_view text = Trim(line);
    if (text.empty() || text.front() == ';') continue;
    // Only the first "=" parts key and value, so a value may contain more of them. A line without
    // one is a key with an empty value; section headings and remarks match no key and drop out at
    // the lookup.
    const size_t end = std::min(text.find('='), text.size());
    const auto key = keys.find(std::string(Trim(text.substr(0, end))));
    // The minimum matters for a line without "=": end + 1 would lie beyond the text, and substr
    // would throw.
    if (key != keys.end()) key->second(std::string(Trim(text.substr(std::min(end + 1, text.size())))));
  }
}

// Writes the file anew from the table, so lines and comments that a user has added are not carried
// over.
void SaveIni() {
  std::string text;
  for (const Line& line : Lines()) {
    if (line.setting.give) {
      const std::optional<std::string> value = line.setting.give();
      if (value) text += line.name + "=" + *value + "\r\n";
    } else {
      text += line.name + "\r\n";
    }
    // Remarks are written even when the value above was left out. They begin with "/", so they
    // match no key on the next load.
    for (const std::string& remark : line.remarks) text += IniRemark(remark);
  }
  // The text goes to a second file first. If writing it fails, the function ends here and mcdu.ini
  // still holds the former settings.
  if (!WriteBytes("omcdu.ini", text)) return;
  Sleep(1);
  if (!platform::Replace("omcdu.ini", "mcdu.ini")) WriteLog("mcdu.ini could not be replaced");
}
