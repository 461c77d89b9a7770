/*
 * Tests how ReadIni and SaveIni move the settings between global state and "mcdu.ini". Each test
 * fills the globals or the file, reads or saves, and then looks at the settings, the window title
 * or the bytes on disk. Restart between a save and a read plays the part of a new program start:
 * memory is forgotten, the file stays. The largest test demands that a second save equals the
 * first; the others pin down single rules of reader and writer.
 */
#include "mcdu/lifecycle/configuration.h"

#include <gmock/gmock.h>

#include <functional>
#include <map>
#include <sstream>

#include "mcdu/common/record_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/state.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/test_folder.h"
#include "platform/text.h"
#include "platform/trust.h"
#include "tests/full_disk.h"

namespace {

using testing::HasSubstr;
using testing::Not;

class Configuration : public testing::Test {
 protected:
  Configuration() {
    platform::ByHand({2024, 5, 31}, 36000);
    Restart();
  }
  ~Configuration() {
    // Restart points display.MainFields at fields again, so the pointer is cleared after it. In
    // the other order it would outlive the fixture.
    Restart();
    display.MainFields = nullptr;
    platform::ByClock();
  }

  // Assigns in place, so references to lifecycle taken earlier stay valid. The file is left alone,
  // and a later ReadIni sees what the last save wrote.
  void Restart() {
    lifecycle = {};
    panel = {};
    SetData = {};
    panel.ComputerName = "UNIT";
    display.MainFields = &fields;
    window.Title("Orvane Build 1");
  }

  static void Read(const std::string& lines) {
    WriteBytes("mcdu.ini", lines);
    ReadIni();
  }

  // The lines of the file by key.
  static std::map<std::string, std::string> Saved() {
    SaveIni();
    std::map<std::string, std::string> lines;
    std::istringstream text(ReadBytes("mcdu.ini"));
    for (std::string line; std::getline(text, line);) {
      const size_t end = line.find('=');
      // Splits at the first =, so a value may hold more of them, and drops the carriage return
      // that getline leaves. "Title=On\r" has 9 characters and its = at 5, so 9 - 5 - 2 = 2 are
      // kept: "On".
      if (end != std::string::npos) lines[line.substr(0, end)] = line.substr(end + 1, line.size() - end - 2);
    }
    return lines;
  }

  platform::TestFolder folder;
  platform::Window window;
  ScreenFields fields{window, ScreenFields::Lines::main};
};

void Invert(std::initializer_list<bool*> switches) {
  for (bool* on : switches) *on = !*on;
}

// Gives every setting another value than the one it starts with.
void ChangeAll(platform::Window& window) {
  LifecycleState& l = lifecycle;
  // Flipping gives a change whatever the default is; setting all to true would miss those that
  // start as true.
  Invert({&l.TitleBarOn,
          &l.TopMost,
          &l.FsWindow,
          &l.FsFocus,
          &l.Minimized,
          &l.ThalesKeyboardOn,
          &l.ThalesInvert,
          &l.InvertSlash,
          &l.LimitFcuSpeed,
          &l.DisableAutoNetDir,
          &l.AutoFlapRetract,
          &l.AutoFlapExtract,
          &l.KeyDirAlt,
          &l.FontBold,
          &l.FlightPathLog,
          &l.FlushOnStart,
          &l.AltKeyIn,
          &l.Monochrome,
          &l.ShowComXpdr,
          &l.FailScrollLock,
          &l.InitBAlways,
          &l.AutoAlign,
          &l.SwapCaptFoOn,
          &l.PresetPos,
          &l.WriteTrim,
          &l.InvertPlan,
          &l.CaseGrey,
          &l.CfiSupport,
          &l.NoMessages,
          &l.AllowPowerOff,
          &l.SfsComm,
          &l.UseOpenGLFull,
          &l.SetOpenGLFull,
          &l.FullMode,
          &l.FullNoFrame,
          &l.UseOpenGL,
          &l.FontSmoothViaPolygons});
  SetData.Preflight = true;
  window.Title("LEFT SEAT");
  float single = 0.25;
  // Each number is 1.7 times the one before, with the sign turned: -0.425, -0.7225 and so on. As
  // no two are equal, a value read into the wrong field shows up.
  for (float* number : {&l.PageUpdate, &l.RemotePageUpdate, &l.OpenGLFullX, &l.OpenGLFullY, &l.OpenGLFullZ,
                        &l.OpenGLFullWidth, &l.OpenGLFullHeight, &l.OpenGLFullFontSize, &l.OpenGLFullScratchpad,
                        &l.OpenGLFullRotate, &l.OpenGLFullTitleText, &l.ScratchpadY, &l.TitleLineY})
    *number = -(single *= 1.7f);
  l.DefAccAlt = -1;
  // Does not fit into 16 bits, so a narrower type on the way would alter it.
  l.PrinterMargin = 70000;
  l.PrinterWidth = 132;
  for (int16_t key = 1; key <= 12; ++key) l.PageKeyCodes[static_cast<size_t>(key)] = static_cast<int16_t>(200 - key);
  std::string text = "text";
  // The text grows by one = per field: "text=", "text==" and so on. The values differ, and the
  // reader must split at the first = to restore them.
  for (std::string* words : {&l.CycleInfo1, &l.CycleInfo2, &l.PrinterName, &l.FscAddr1, &l.FscAddr2, &l.UpdateKey})
    *words = text += '=';
  l.KeyLayout = "DI";
  l.FontFactor = "1.05";
  // Ends in a backslash, as the reader leaves a folder. The test creates this folder, since a
  // missing one sets NetDirFailed.
  l.DataDir = platform::Lower(platform::CurrentFolder() + "\\shared\\");
  l.MenuLockPassword = platform::HashPassword("SECRET");
  l.ElanPort = 3;
  l.FullText = {1, 2, 3, 4, 5, -1};
}

TEST_F(Configuration, EveryValueWrittenAtExitReadsBackAtTheNextStart) {
  platform::MakeFolder("shared");
  // Settings that exclude each other take turns.
  const std::map<std::string, std::function<void()>> variants = {
      {"serial and display unit", [] {}},
      {"experimental protocol", [] { lifecycle.ElanPort = lifecycle.ExperimentalPort = 4; }},
      {"network unit", [] { lifecycle.UseOpenGL = lifecycle.EhidOn = true; }},
      {"network unit by address",
       [] {
         // Reading ehidcomm=on turns UseOpenGL on as well, so both are set here; otherwise the
         // settings could not come back as they were.
         lifecycle.UseOpenGL = lifecycle.EhidOn = true;
         lifecycle.EhidHost = "10.0.0.5";
       }},
      {"num lock", [] { lifecycle.KeyboardLights = true; }},
  };
  // The file of the defaults, taken before any change. A variant that writes a key absent here
  // makes standard.at throw and fails the test.
  const auto standard = Saved();
  std::map<std::string, std::string> changed;
  for (const auto& [name, choose] : variants) {
    SCOPED_TRACE(name);
    Restart();
    ChangeAll(window);
    choose();
    const LifecycleState before = lifecycle;
    const auto written = Saved();
    for (const auto& [key, value] : written)
      if (value != standard.at(key)) changed[key] = value;

    Restart();
    lifecycle.FullText = before.FullText;  // comes from "torvex.max"
    ReadIni();
    EXPECT_EQ(Saved(), written);
    // Equal files cannot show a setting that differs in memory yet is written the same, so some
    // are compared directly.
    EXPECT_EQ(lifecycle.KeyDirAlt, before.KeyDirAlt);
    EXPECT_EQ(lifecycle.PageUpdate, before.PageUpdate);
    EXPECT_EQ(lifecycle.EhidOn, before.EhidOn);
    EXPECT_EQ(lifecycle.SfsComm, before.SfsComm);
    EXPECT_TRUE(lifecycle.MenuLocked);
    EXPECT_FALSE(lifecycle.NetDirFailed);
  }
  // Every line has taken part. The reader has no key for the font.
  for (const auto& [key, value] : standard) EXPECT_TRUE(changed.count(key) || key == "Font") << key;
}

// Each case starts from the defaults and reads only its own lines, parted by a bare carriage
// return. A line feed alone ends no line, so in the topmost case neither switch comes on. Key
// codes at a half go to the even neighbour, 2.5 to 2 and 3.5 to 4, and 70000, too large for 16
// bits, gives 0. A window name with "build" in it yields the standard title. KeyDirAlt is
// reversed: YES clears it.
TEST_F(Configuration, TheReadersRulesForSpecialKeys) {
  struct Case {
    std::string lines;
    std::function<bool()> holds;
  };
  // Refers to the global itself, so a condition sees the values of the case being run.
  LifecycleState& l = lifecycle;
  for (const Case& test : std::initializer_list<Case>{
           {"useopengl=no\rehidcomm=on", [&] { return l.UseOpenGL && l.EhidOn; }},
           {"sfscomm=yes\rudpcomm=yes", [&] { return !l.SfsComm && !l.EhidOn; }},
           {"ehidcomm=1.2.3.4\rsfscomm=yes", [&] { return l.SfsComm && l.EhidOn && l.EhidHost == "1.2.3.4"; }},
           {"elancomm=3\rexperimentalcomm=0", [&] { return l.ElanPort == 3 && l.ExperimentalPort == 0; }},
           {"elancomm=3\rexperimentalcomm=4", [&] { return l.ElanPort == 4 && l.ExperimentalPort == 4; }},
           {"KeyDirAlt = YES", [&] { return !l.KeyDirAlt; }},
           {"title=", [&] { return !l.TitleBarOn; }},
           {"titlebar=off", [&] { return !l.TitleBarOn; }},
           {"title=yes", [&] { return l.TitleBarOn; }},
           {"case=grey", [&] { return l.CaseGrey; }},
           {"case=", [&] { return !l.CaseGrey; }},
           {"windowname=my unit", [&] { return window.Title() == "MY UNIT"; }},
           {"windowname=my build", [&] { return window.Title() == "Orvane MCDU - Build  1"; }},
           {"windowname", [&] { return window.Title() == "Orvane MCDU - Build  1"; }},
           {"keydir=2.5\rkeyprog=3.5\rkeyperf=70000",
            [&] { return l.PageKeyCodes[1] == 2 && l.PageKeyCodes[2] == 4 && l.PageKeyCodes[3] == 0; }},
           {"pageupdate=0,5", [&] { return l.PageUpdate == 0; }},
           {"full=yes\rfull=no", [&] { return l.FullMode; }},
           {"fullnoframe=no", [&] { return l.FullText.FullFrameWord == -99; }},
           {"flush", [&] { return l.FlushPending == 1 && l.FlushOnStart; }},
           {"flush=on", [&] { return l.FlushPending == 4; }},
           {"allowpoweroff=", [&] { return !l.AllowPowerOff; }},
           {"failscrolllock=no", [&] { return l.KeyboardLights && !l.FailScrollLock; }},
           {"  ; monochrome=on\rfont bold=on", [&] { return !l.Monochrome && !l.FontBold; }},
           {"topmost=on\nmonochrome=on", [&] { return !l.TopMost && !l.Monochrome; }},
           {"netdir=z:\\nowhere", [&] { return l.DataDir == "z:\\nowhere\\" && l.NetDirFailed; }},
           {"netdir=", [&] { return l.DataDir == platform::CurrentFolder() + "\\" && !l.NetDirFailed; }},
       }) {
    Restart();
    Read(test.lines);
    EXPECT_TRUE(test.holds()) << test.lines;
  }
}

TEST_F(Configuration, APlainPasswordOfAnOlderFileIsHashed) {
  Read("LockMenuPassword=Secret\r\n");
  EXPECT_TRUE(lifecycle.MenuLocked);
  EXPECT_TRUE(platform::CheckPassword("SECRET", lifecycle.MenuLockPassword));
  SaveIni();
  EXPECT_THAT(platform::Lower(ReadBytes("mcdu.ini")), Not(HasSubstr("secret")));
  // The second read meets the hash that SaveIni wrote. Were it hashed again like a plain password,
  // the check below would fail.
  Restart();
  ReadIni();
  EXPECT_TRUE(platform::CheckPassword("SECRET", lifecycle.MenuLockPassword));
}

TEST_F(Configuration, TheFileExplainsItself) {
  lifecycle.ExperimentalPort = 3;
  lifecycle.FontFactor = "large";
  SaveIni();
  const std::string text = ReadBytes("mcdu.ini"), indent(30, ' ');
  // rfind from position 0 can match only at the very start, so 0 means that the file begins with
  // this text.
  EXPECT_EQ(text.rfind("[Orvane MCDU]\r\nBuild#1\r\n\r\n[Display]\r\n\r\nTitle=On\r\n" + indent +
                           "/ Enables/Disables Title Bar. \r\n",
                       0),
            0u);
  EXPECT_THAT(text, HasSubstr("[KeyBoardCommands]\r\n" + indent + "/ The keys can be re-defined (if \r\n" + indent +
                              "/ non-zero) so they can be accessed \r\n" + indent +
                              "/ without CTRL or SHIFT and re-assigned \r\n" + indent + "/ to other keys\r\n"));
  EXPECT_THAT(text, HasSubstr("ElanComm= 0\r\n"));
  EXPECT_THAT(text, HasSubstr("ExperimentalComm= 3\r\n"));
  // A number has a blank in the place of its sign and no zero before the point: 0.8 becomes " .8".
  EXPECT_THAT(text, HasSubstr("PageUpdate= .8\r\n"));
  EXPECT_THAT(text, Not(HasSubstr("FontFactor")));  // no number: left out
  EXPECT_THAT(text, testing::EndsWith(indent + "/ Text position and spacing \r\n\r\n"));
}

TEST_F(Configuration, AFullDiskKeepsTheOldFile) {
  Read("Printer=mine\r\n");
  {
    FullDisk disk;
    SaveIni();
  }
  // A failed save must leave the old bytes whole. The setting is still in memory, so the next save
  // writes it.
  EXPECT_EQ(ReadBytes("mcdu.ini"), "Printer=mine\r\n");
  SaveIni();
  EXPECT_THAT(ReadBytes("mcdu.ini"), HasSubstr("Printer=mine\r\n"));
  EXPECT_FALSE(FileExists("omcdu.ini"));
}

}  // namespace
