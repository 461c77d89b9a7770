#include "mcdu/lifecycle/modSettings.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <functional>
#include <map>
#include <sstream>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/test_folder.h"
#include "platform/text.h"
#include "platform/trust.h"
#include "tests/fresh_state.h"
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
    Restart();
    labels.MainFields = nullptr;
    platform::ByClock();
  }

  void Restart() {
    ForgetState();
    lifecycle = {};
    SetData = {};
    session.ComputerName = "UNIT";
    labels.MainFields = &fields;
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
  Invert({&settings.TitleBarOn,
          &settings.TopMost,
          &settings.FsWindow,
          &settings.FsFocus,
          &settings.Minimized,
          &settings.ThalesKeyboardOn,
          &settings.ThalesInvert,
          &settings.InvertSlash,
          &settings.LimitFcuSpeed,
          &settings.DisableAutoNetDir,
          &settings.AutoFlapRetract,
          &settings.AutoFlapExtract,
          &settings.KeyDirAlt,
          &settings.FontBold,
          &settings.FlightPathLog,
          &settings.FlushOnStart,
          &settings.AltKeyIn,
          &settings.Monochrome,
          &settings.ShowComXpdr,
          &settings.FailScrollLock,
          &settings.InitBAlways,
          &settings.AutoAlign,
          &settings.SwapCaptFoOn,
          &settings.PresetPos,
          &settings.WriteTrim,
          &settings.InvertPlan,
          &settings.CaseGrey,
          &settings.CfiSupport,
          &settings.NoMessages,
          &settings.AllowPowerOff,
          &settings.SfsComm,
          &settings.UseOpenGLFull,
          &settings.SetOpenGLFull,
          &settings.FullMode,
          &settings.FullNoFrame,
          &settings.UseOpenGL,
          &settings.FontSmoothViaPolygons});
  SetData.Preflight = true;
  window.Title("LEFT SEAT");
  float single = 0.25;
  for (float* number : {&settings.PageUpdate, &settings.RemotePageUpdate, &settings.OpenGLFullX, &settings.OpenGLFullY,
                        &settings.OpenGLFullZ, &settings.OpenGLFullWidth, &settings.OpenGLFullHeight,
                        &settings.OpenGLFullFontSize, &settings.OpenGLFullScratchpad, &settings.OpenGLFullRotate,
                        &settings.OpenGLFullTitleText, &settings.ScratchpadY, &settings.TitleLineY})
    *number = -(single *= 1.7f);
  settings.DefAccAlt = -1;
  settings.PrinterMargin = 70000;
  settings.PrinterWidth = 132;
  for (int16_t key = 1; key <= 12; ++key)
    settings.PageKeyCodes[static_cast<size_t>(key)] = static_cast<int16_t>(200 - key);
  std::string text = "text";
  for (std::string* words : {&settings.CycleInfo1, &settings.CycleInfo2, &settings.PrinterName, &settings.FscAddr1,
                             &settings.FscAddr2, &settings.UpdateKey})
    *words = text += '=';
  settings.KeyLayout = "DI";
  settings.FontFactor = "1.05";
  settings.NetDir = platform::Lower(platform::CurrentFolder() + "\\shared\\");
  settings.MenuLockPassword = platform::HashPassword("SECRET");
  settings.ElanPort = 3;
  settings.FullText = {1, 2, 3, 4, 5, -1};
}

TEST_F(Configuration, EveryValueWrittenAtExitReadsBackAtTheNextStart) {
  platform::MakeFolder("shared");
  // Settings that exclude each other take turns.
  const std::map<std::string, std::function<void()>> variants = {
      {"serial and display unit", [] {}},
      {"experimental protocol", [] { settings.ElanPort = settings.ExperimentalPort = 4; }},
      {"network unit", [] { settings.UseOpenGL = settings.EhidOn = true; }},
      {"network unit by address",
       [] {
         settings.UseOpenGL = settings.EhidOn = true;
         settings.EhidHost = "10.0.0.5";
       }},
      {"num lock", [] { settings.KeyboardLights = true; }},
  };
  const auto standard = Saved();
  std::map<std::string, std::string> changed;
  for (const auto& [name, choose] : variants) {
    SCOPED_TRACE(name);
    Restart();
    ChangeAll(window);
    choose();
    const SettingsState before = settings;
    const auto written = Saved();
    for (const auto& [key, value] : written)
      if (value != standard.at(key)) changed[key] = value;

    Restart();
    settings.FullText = before.FullText;  // comes from "torvex.max"
    ReadIni();
    EXPECT_EQ(Saved(), written);
    EXPECT_EQ(settings.KeyDirAlt, before.KeyDirAlt);
    EXPECT_EQ(settings.PageUpdate, before.PageUpdate);
    EXPECT_EQ(settings.EhidOn, before.EhidOn);
    EXPECT_EQ(settings.SfsComm, before.SfsComm);
    EXPECT_TRUE(settings.MenuLocked);
    EXPECT_FALSE(session.NetDirFailed);
  }
  // Every line has taken part. The reader has no key for the font.
  for (const auto& [key, value] : standard) EXPECT_TRUE(changed.count(key) || key == "Font") << key;
}

TEST_F(Configuration, TheReadersRulesForSpecialKeys) {
  struct Case {
    std::string lines;
    std::function<bool()> holds;
  };
  for (const Case& test : std::initializer_list<Case>{
           {"useopengl=no\rehidcomm=on", [&] { return settings.UseOpenGL && settings.EhidOn; }},
           {"sfscomm=yes\rudpcomm=yes", [&] { return !settings.SfsComm && !settings.EhidOn; }},
           {"ehidcomm=1.2.3.4\rsfscomm=yes",
            [&] { return settings.SfsComm && settings.EhidOn && settings.EhidHost == "1.2.3.4"; }},
           {"elancomm=3\rexperimentalcomm=0", [&] { return settings.ElanPort == 3 && settings.ExperimentalPort == 0; }},
           {"elancomm=3\rexperimentalcomm=4", [&] { return settings.ElanPort == 4 && settings.ExperimentalPort == 4; }},
           {"KeyDirAlt = YES", [&] { return !settings.KeyDirAlt; }},
           {"title=", [&] { return !settings.TitleBarOn; }},
           {"titlebar=off", [&] { return !settings.TitleBarOn; }},
           {"title=yes", [&] { return settings.TitleBarOn; }},
           {"case=grey", [&] { return settings.CaseGrey; }},
           {"case=", [&] { return !settings.CaseGrey; }},
           {"windowname=my unit", [&] { return window.Title() == "MY UNIT"; }},
           {"windowname=my build", [&] { return window.Title() == "Orvane MCDU - Build  1"; }},
           {"windowname", [&] { return window.Title() == "Orvane MCDU - Build  1"; }},
           {"keydir=2.5\rkeyprog=3.5\rkeyperf=70000",
            [&] {
              return settings.PageKeyCodes[1] == 2 && settings.PageKeyCodes[2] == 4 && settings.PageKeyCodes[3] == 0;
            }},
           {"pageupdate=0,5", [&] { return settings.PageUpdate == 0; }},
           {"full=yes\rfull=no", [&] { return settings.FullMode; }},
           {"fullnoframe=no", [&] { return settings.FullText.FullFrameWord == -99; }},
           {"flush", [&] { return settings.FlushPending == 1 && settings.FlushOnStart; }},
           {"flush=on", [&] { return settings.FlushPending == 4; }},
           {"allowpoweroff=", [&] { return !settings.AllowPowerOff; }},
           {"failscrolllock=no", [&] { return settings.KeyboardLights && !settings.FailScrollLock; }},
           {"  ; monochrome=on\rfont bold=on", [&] { return !settings.Monochrome && !settings.FontBold; }},
           {"topmost=on\nmonochrome=on", [&] { return settings.TopMost && settings.Monochrome; }},
           {"netdir=z:\\nowhere", [&] { return settings.DataDir == "z:\\nowhere\\" && session.NetDirFailed; }},
           {"netdir=", [&] { return settings.DataDir == platform::CurrentFolder() + "\\" && !session.NetDirFailed; }},
       }) {
    Restart();
    Read(test.lines);
    EXPECT_TRUE(test.holds()) << test.lines;
  }
}

TEST_F(Configuration, OnlyAFolderThatTheUserHasNamedIsStored) {
  const std::string here = platform::CurrentFolder() + "\\";
  WriteBytes("qxloc.bin", "\"ini\\\\pc7\\z\\old\\unit\\" + platform::ExecutableName() + ".exe\r\n");
  for (const auto& [line, inUse] : std::initializer_list<std::pair<std::string, std::string>>{
           {"", here}, {"Shared", "Shared\\"}, {here, here}, {"Z:\\old\\unit", "Z:\\old\\unit\\"}}) {
    Restart();
    Read("NetDir=" + line + "\r\n");
    EXPECT_EQ(settings.DataDir, inUse);
    EXPECT_EQ(Saved()["NetDir"], line);
  }
}

// In each case the lines stand in the file after two runs as they stood before, and mean the same.
TEST_F(Configuration, WhatTheUserHasWrittenStays) {
  struct Case {
    std::string lines;
    std::function<bool()> holds;
  };
  const std::string inRussian = "\u0417\u0430\u0433\u0440\u0443\u0437\u043A\u0438";
  for (const std::string& folderName : {std::string("\u00DCbung"), inRussian})
    std::filesystem::create_directory(folderName);
  const auto shared = [&](const std::string& name) {
    return !session.NetDirFailed && settings.DataDir == platform::NameFromUtf8(name) + "\\";
  };
  for (const Case& test : std::initializer_list<Case>{
           {"NetDir=\u00DCbung\nWindowName=M\u00FCller",
            [&] { return shared("\u00DCbung") && window.Title() == "M\xDCLLER"; }},
           {"NetDir=\xDC"
            "bung\r\nWindowName=M\xFCller\r\n",
            [&] { return shared("\u00DCbung") && window.Title() == "M\xDCLLER"; }},
           {"\xEF\xBB\xBFNetDir=" + inRussian, [&] { return shared(inRussian); }},
           {"WindowName=" + inRussian, [&] { return platform::ToUtf8(window.Title()) == inRussian; }},
           {"; the printer in the hall\nPrinter = Hall\n\n;elancomm=4\nPrnter=Hall\n[Mine]",
            [&] { return settings.PrinterName == "hall"; }},
           {"PageUpdate=0.3\nDefAccAlt=1500ft\nKeyLayout=other\ntitlebar=no", [&] { return !settings.TitleBarOn; }},
           {"full=no\nfull=yes", [&] { return settings.FullMode; }},
       }) {
    SCOPED_TRACE(test.lines);
    Restart();
    Read(test.lines);
    for (int run = 1; run <= 2; ++run) {
      EXPECT_TRUE(test.holds());
      settings.PageUpdate = 0.5;  // what the unit makes of it
      settings.DefAccAlt = 3000;
      SaveIni();
      Restart();
      ReadIni();
    }
    const std::string text = ReadBytes("mcdu.ini");
    std::istringstream lines(test.lines);
    for (std::string line; std::getline(lines, line);) {
      if (line.ends_with('\r')) line.pop_back();
      if (line.starts_with(platform::kByteOrderMark)) line.erase(0, platform::kByteOrderMark.size());
      EXPECT_TRUE(line == "full=no" || text.find(line + "\r\n") != std::string::npos) << text;
    }
    EXPECT_EQ(text.starts_with(platform::kByteOrderMark), test.lines.starts_with(platform::kByteOrderMark));
  }
}

TEST_F(Configuration, OfTwoLinesTheOneWhoseValueCountedStays) {
  const struct {
    const char *first, *second;
    bool firstStays;
  } cases[] = {{"Full=On", "full = Off ", true},
               {"full = Off ", "Full=On", false},
               {"Printer=B\u00FCro", "PRINTER = Hall", false},
               {"FSCComm1=10.0.0.1", "FSC1=", false},
               {"PrinterMargin=5", "PrinterMargin=99999999999", true},
               {"ExperimentalComm=4", "ExperimentalComm=0", true},
               {"EHIDComm=10.0.0.5", "UDPComm=On", true},
               {"EHIDComm=10.0.0.5", "EHIDComm=Off", false}};
  for (const auto& [first, second, firstStays] : cases) {
    SCOPED_TRACE(std::string(first) + " above " + second);
    Restart();
    Read(std::string(first) + "\r\n; mine\r\n" + second + "\r\n");
    const SettingsState before = settings;
    SaveIni();
    const std::string text = ReadBytes("mcdu.ini");
    const auto stays = [&text](const char* line) { return text.find(line + std::string("\r\n")) != text.npos; };
    EXPECT_EQ(stays(first), firstStays);
    EXPECT_EQ(stays(second), !firstStays);
    EXPECT_TRUE(stays("; mine"));
    Restart();
    ReadIni();
    EXPECT_EQ(settings.FullMode, before.FullMode);
    EXPECT_EQ(settings.EhidOn, before.EhidOn);
    EXPECT_EQ(settings.EhidHost, before.EhidOn ? before.EhidHost : "");
  }
}

TEST_F(Configuration, AKeyOfTheUnitChangesALine) {
  Read("; mine\nFontBold=no\nPrinter=B\u00FCro\nLimitFCUSpeed=yes");
  settings.LimitFcuSpeed = false;
  settings.NetDir =
      "Z:\\\xDC"
      "bung\\";
  const auto saved = Saved();
  EXPECT_EQ(saved.at("LimitFCUSpeed"), "Off");
  EXPECT_EQ(saved.at("FontBold"), "no");
  EXPECT_EQ(saved.at("NetDir"), "Z:\\\u00DCbung\\") << "in UTF-8, as the rest of the file";
}

TEST_F(Configuration, APlainPasswordOfAnOlderFileIsHashed) {
  Read("LockMenuPassword=Secret\r\n");
  EXPECT_TRUE(settings.MenuLocked);
  EXPECT_TRUE(platform::CheckPassword("SECRET", settings.MenuLockPassword));
  SaveIni();
  EXPECT_THAT(platform::Lower(ReadBytes("mcdu.ini")), Not(HasSubstr("secret")));
  Restart();
  ReadIni();
  EXPECT_TRUE(platform::CheckPassword("SECRET", settings.MenuLockPassword));
}

TEST_F(Configuration, TheFileExplainsItself) {
  settings.ExperimentalPort = 3;
  settings.FontFactor = "large";
  SaveIni();
  const std::string text = ReadBytes("mcdu.ini"), indent(30, ' ');
  EXPECT_EQ(text.rfind("[Orvane MCDU]\r\nBuild#1\r\n\r\n[Display]\r\n\r\nTitle=On\r\n" + indent +
                           "/ Enables/Disables Title Bar. \r\n",
                       0),
            0u);
  EXPECT_THAT(text, HasSubstr("[KeyBoardCommands]\r\n" + indent + "/ The keys can be re-defined (if \r\n" + indent +
                              "/ non-zero) so they can be accessed \r\n" + indent +
                              "/ without CTRL or SHIFT and re-assigned \r\n" + indent + "/ to other keys\r\n"));
  EXPECT_THAT(text, HasSubstr("ElanComm= 0\r\n"));
  EXPECT_THAT(text, HasSubstr("ExperimentalComm= 3\r\n"));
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
  EXPECT_EQ(ReadBytes("mcdu.ini"), "Printer=mine\r\n");
  SaveIni();
  EXPECT_THAT(ReadBytes("mcdu.ini"), HasSubstr("Printer=mine\r\n"));
  EXPECT_FALSE(FileExists("omcdu.ini"));
}

}  // namespace
