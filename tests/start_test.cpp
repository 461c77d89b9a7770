// The unit from its start to its end, and what the next start finds.
#include <signal.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <fstream>
#include <limits>
#include <random>

#include "mcdu/common/elan_port.h"
#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/unit.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/guidance/cycle/simulator_link.h"
#include "mcdu/lifecycle/modSettings.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/lifecycle/saved_state.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/setup/stored_flight.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/library.h"
#include "platform/trust.h"
#include "tests/full_disk.h"
#include "tests/rig.h"

namespace {

namespace fs = std::filesystem;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

// Follows the unit through start, saving, end and restart, and damages or withholds what it relies
// on in between. Fixtures do their work in Prepare, which runs before the unit under test starts:
// they lay out files, take files away, or run a whole earlier session with SessionBefore. The
// tests then compare what the new start made of it with files, the log and the plan. Where the
// program is to end, the rig throws instead of ending the process, so such tests expect an
// exception and go on to read the files left behind.
int Count(const std::string& text, const std::string& piece) {
  int count = 0;
  for (size_t at = text.find(piece); at != std::string::npos; at = text.find(piece, at + 1)) ++count;
  return count;
}

TEST_F(Unit, StartsWithTheMenuAndTheDatabase) {
  EXPECT_EQ(Title(), "MCDU MENU") << Screen();
  EXPECT_EQ(Left(1), "<FMGC");
  EXPECT_GT(navdata.AirportIndex.Last(), 30);
  EXPECT_THAT(ReadFile("unit_test.log"),
              AllOf(StartsWith("2026-05-01 12:00:00 first init"), HasSubstr("MCDU loaded ok")));
}

TEST_F(Unit, APageKeyShowsItsPage) {
  Press("DATA");
  EXPECT_EQ(Title(), "DATA INDEX");
  Type("DKB");
  EXPECT_EQ(Scratchpad(), "DKB");
}

class InAnEmptyFolder : public Unit {
  void Prepare() override {
    simulatorRuns = false;
    for (const char* name : {"Data", "Types", "cms", "routes", "cdutype.txt"}) fs::remove_all(folder.Path() / name);
  }
};

TEST_F(InAnEmptyFolder, TheUnitReachesTheMenuAllTheSame) {
  EXPECT_EQ(Title(), "MCDU MENU");
  // The lists count from 1, so a last index of 0 means that no ident was loaded.
  EXPECT_EQ(navdata.IdentIndex.Last(), 0);
}

// What the pilot has set up: the plan, the flight, a few options and the place of the window.
std::string Session() {
  // Joins all that must survive into one string, so that two runs can be compared at once. A value
  // added here is checked by the tests of restart and of the full disk alike.
  std::string text;
  for (const LegRec& leg : plan.FlightLegs)
    text += leg.Ident.Str() + NumText(leg.Lat) + "/" + NumText(leg.Lon) + "/" + NumText(leg.AltCstr) + " ";
  for (const RouteExtraRec& row : plan.RouteExtra) text += row.Via.Str() + "-" + row.To.Str() + " ";
  text += SetData.OrigIcao.Str() + SetData.DestIcao.Str() + SetData.FlightNumber.Str() + NumText(SetData.CruiseAlt);
  text += NumText(CduData.CostIndex) + settings.PrinterName + NumText(settings.DefAccAlt);
  const platform::Window& window = MainWindow()->window;
  for (const double length : {window.Left(), window.Top(), window.Width(), window.Height()})
    text += " " + NumText(length);
  return text;
}

class AfterASession : public Unit {
 protected:
  void Prepare() override {
    SessionBefore([this] {
      for (const char* ident : {"KONAN", "DKB", "WLD"}) {
        LegRec leg;
        leg.Ident = ident;
        leg.Lat = 49;
        // Gives each leg a longitude of its own: 9, 10 and 11, as the plan grows from none to two
        // legs. Legs that changed places would show.
        leg.Lon = 9 + plan.FlightLegs.Last();
        leg.AltCstr = -12000;
        plan.FlightLegs.Add(leg);
      }
      RouteExtraRec row;
      row.Via = "Y100";
      row.To = "WLD";
      plan.RouteExtra.Add(row);
      SetData.OrigIcao = "EDDF";
      SetData.DestIcao = "EDDM";
      SetData.FlightNumber = "DLH94";
      SetData.CruiseAlt = 21000;
      CduData.CostIndex = 31;
      SaveType();
      settings.PrinterName = "cockpit";
      settings.DefAccAlt = 2500;
      platform::Window& window = MainWindow()->window;
      window.Left(750);
      window.Top(300);
      window.Width(6000);
      window.Height(9000);
      Pass(2);
      // Written by the first run itself, as the measure for the runs that follow.
      WriteFile("session.txt", Session());
    });
  }
};

TEST_F(AfterASession, TheUnitIsAsThePilotLeftIt) {
  EXPECT_EQ(Session(), ReadFile("session.txt"));
}

class AfterASessionOnAFullDisk : public AfterASession {
  void Prepare() override {
    AfterASession::Prepare();
    // Lives to the end of Prepare, so the second session starts, changes its values and tries to
    // save them with no room on the disk. The unit under test starts after the room is back.
    const FullDisk disk;
    SessionBefore([this] {
      EXPECT_EQ(Title(), "MCDU MENU");
      plan.FlightLegs.Clear();
      SetData.OrigIcao = "LIRF";
      settings.PrinterName.clear();
    });
  }
};

TEST_F(AfterASessionOnAFullDisk, TheSessionBeforeItIsStillThere) {
  EXPECT_EQ(Session(), ReadFile("session.txt"));
}

struct Damage {
  const char* name;
  void (*act)(std::string& bytes);
};

void PrintTo(const Damage& damage, std::ostream* out) {
  *out << damage.name;
}

void FillWithJunk(std::string& bytes, size_t from) {
  // The fixed seed gives the same junk in each run, so that a failure can be repeated.
  std::minstd_rand random(7);
  for (size_t i = from; i < bytes.size(); ++i) bytes[i] = static_cast<char>(random() >> 8);
}

// CutShort leaves 6 of 10 bytes, and an empty file grows to one zero byte. The last kind spares
// the first five bytes, so that a check of the beginning alone does not notice the damage; files
// of five bytes or fewer stay as they are.
constexpr Damage kDamages[] = {{"CutShort", [](std::string& bytes) { bytes.resize(bytes.size() / 2 + 1); }},
                               {"Junk", [](std::string& bytes) { FillWithJunk(bytes, 0); }},
                               {"JunkBehindAGoodBeginning", [](std::string& bytes) { FillWithJunk(bytes, 5); }}};

class AfterDamage : public AfterASession, public testing::WithParamInterface<Damage> {
  void Prepare() override {
    AfterASession::Prepare();
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder.Path())) {
      const std::string name = fs::relative(entry.path(), folder.Path()).native();
      // The program and its libraries are spared, since the damage is meant for data. The others
      // are read by their names relative to the folder, as ReadFile is used throughout.
      if (!entry.is_regular_file() || name.ends_with(".exe") || name.ends_with(".so")) continue;
      std::string bytes = ReadFile(name);
      GetParam().act(bytes);
      std::ofstream(entry.path(), std::ios::binary) << bytes;
    }
  }
};

TEST_P(AfterDamage, OfEveryFileTheUnitStillWorks) {
  EXPECT_EQ(Title(), "MCDU MENU") << Screen();
  // Goes through the pages because damaged data may do no harm until a page shows it.
  for (const char* key : {"DIR", "PROG", "PERF", "INIT", "DATA", "F-PLN", "RAD NAV", "FUEL PRED"}) {
    Press(key);
    Pass(1);
  }
  // The size of the window comes from a damaged file too; it must end up neither too small to use
  // nor absurdly large.
  EXPECT_GT(MainWindow()->window.InnerWidth(), 1000);
  EXPECT_LT(MainWindow()->window.InnerWidth(), 100000);
}
INSTANTIATE_TEST_SUITE_P(Files, AfterDamage, testing::ValuesIn(kDamages),
                         [](const auto& damage) { return damage.param.name; });

// One number of the stored flight is none any more.
struct LostNumber {
  const char* name;
  void (*act)(List<LegRec>& legs, SetDataRec& data);  // three legs, then the trailers of origin and destination
  const char* plan;                                   // what comes back of it
};

void PrintTo(const LostNumber& lost, std::ostream* out) {
  *out << lost.name;
}

class AfterALostNumber : public AfterASession, public testing::WithParamInterface<LostNumber> {
  void Prepare() override {
    AfterASession::Prepare();
    // The files are read and written with the program's own functions, so their form stays valid
    // and the lost number is the only thing wrong with them.
    List<LegRec> legs = ReadLegs("Data\\cdu.rou");
    SetDataRec data = Unpack<SetDataRec>(ReadBytes("mcdu.set"));
    GetParam().act(legs, data);
    WriteLegs("Data\\cdu.rou", legs);
    WriteBytes("mcdu.set", Pack(data));
  }
};

TEST_P(AfterALostNumber, OnlyASoundPlanComesBack) {
  EXPECT_EQ(Plan(), GetParam().plan);
  EXPECT_TRUE(IsFlyable(SetData));
  // The place of the window must survive even where the plan is given up.
  EXPECT_EQ(MainWindow()->window.Left(), 750);
  // A plan that is dropped is reported once; a plan that comes back is not reported.
  EXPECT_EQ(Count(ReadFile("unit_test.log"), "is damaged"), Plan().empty() ? 1 : 0);
}

// Indices count from 1: 2 is DKB, and 4, behind the three legs, is the trailer of the origin.
// Either one costs the whole plan. The numbers of the last case lie outside the plan, which
// therefore comes back.
constexpr LostNumber kLostNumbers[] = {
    {"OfAFix", [](List<LegRec>& legs, SetDataRec&) { legs[2].Lat = NAN; }, ""},
    {"OfTheOrigin", [](List<LegRec>& legs, SetDataRec&) { legs[4].Heading = INFINITY; }, ""},
    {"BesideThePlan", [](List<LegRec>&, SetDataRec& data) { data.DestLat = data.DestRwyLength = NAN; },
     "KONAN DKB WLD EDDM "}};
INSTANTIATE_TEST_SUITE_P(Files, AfterALostNumber, testing::ValuesIn(kLostNumbers),
                         [](const auto& lost) { return lost.param.name; });

// Ends the process at a moment that nobody foresees.
void DieWithin(int microseconds) {
  // The interval stays zero, so the alarm comes once. With the default action restored, the signal
  // ends the process on the spot, without any cleaning up. The microseconds must stay below a
  // million; the caller asks for 50999 at most.
  itimerval timer{};
  timer.it_value.tv_usec = microseconds;
  signal(SIGALRM, SIG_DFL);
  setitimer(ITIMER_REAL, &timer, nullptr);
}

TEST_F(Unit, KilledWhileItSavesItKeepsTheOldFilesOrTheNew) {
  constexpr int kShortPlan = 3, kLongPlan = 300;
  const auto save = [](int legs) {
    plan.FlightLegs.Resize(legs);
    // The number of legs is stored as the cruise altitude too, so that the settings also tell
    // which of the two saves they come from.
    SetData.CruiseAlt = legs;
    SaveSettings();
    SaveType();
    SaveIni();
  };
  save(kShortPlan);
  const std::string configuration = ReadFile("mcdu.ini"), type = ReadFile("CduType.bin");
  std::minstd_rand random(1);
  for (int run = 0; run < 20; ++run) {
    const pid_t unit = fork();
    if (unit == 0) {
      DieWithin(1000 + static_cast<int>(random() % 50000));
      // Saves the long and the short plan in turn, 300, 3, 300 and so on, because 303 less the one
      // gives the other. Only the alarm ends this loop.
      for (int legs = kLongPlan;; legs = kShortPlan + kLongPlan - legs) save(legs);
    }
    // The child drew from its own copy of the generator, which leaves the parent's where it was.
    // Without this draw each run would be killed after the same delay.
    random();
    waitpid(unit, nullptr, 0);
    ReadSettings();
    EXPECT_FALSE(lifecycle.SettingsReset);
    // The settings and the plan are checked each for itself: the process may die between the two
    // files, so that one is new and the other old.
    EXPECT_TRUE(SetData.CruiseAlt == kShortPlan || SetData.CruiseAlt == kLongPlan);
    ReadPlan(navdata.NavDir + "cdu.rou");
    EXPECT_TRUE(plan.FlightLegs.Last() == kShortPlan || plan.FlightLegs.Last() == kLongPlan);
    EXPECT_EQ(ReadFile("mcdu.ini"), configuration);
    // Only the size is compared here: it shows that the file is whole.
    EXPECT_EQ(ReadFile("CduType.bin").size(), type.size());
  }
}

TEST_F(Unit, AQuitCommandThatStaysEndsTheProgramOnce) {
  server->Put<uint16_t>(0x542E, 12345);
  std::string exitWord;  // what is written there
  // Collects each write to this word in order, since reading it at the end would show only the
  // last.
  server->onRequest = [&](const simulator::Request& request) {
    if (request.write && request.offset == 0x052A) exitWord += ToText(request) + " ";
  };
  EXPECT_ANY_THROW(Pass(60)) << "the process goes on";
  EXPECT_EQ(Count(ReadFile("unit_test.log"), "Program Exit"), 1);
  EXPECT_THAT(ReadFile("mcdu.ini"), HasSubstr("[Orvane MCDU]"));
  // 9999 is 270F in hexadecimal and goes out with the low byte first, as 0F 27.
  EXPECT_THAT(exitWord, EndsWith("W 0x052A:2 0F 27 W 0x052A:2 00 00 W 0x052A:2 00 00 ")) << "9999, then 0 twice";
}

class WithASharedFolder : public Unit {
  void Prepare() override {
    fs::create_directory(folder.Path() / "Shared");
    WriteFile("mcdu.ini", "NetDir=Shared\n");
    // Some of these names belong to the unit's own temporary files and some do not; the test tells
    // them apart by what is left after the start.
    for (const char* name : {"tmp.pln", "ROUTE.BIN", "qxloc.bin", "letter.txt", "presets.bin"})
      WriteFile(std::string("Shared/") + name, "text");
    for (const char* name : {"udp.log", "cdu.tip", "letter.txt"}) WriteFile(name, "text");
  }
};

TEST_F(WithASharedFolder, StartUpDeletesNothingButItsOwnFiles) {
  EXPECT_FALSE(fs::exists("Shared/tmp.pln"));
  EXPECT_FALSE(fs::exists("Shared/ROUTE.BIN"));
  for (const char* name : {"Shared/qxloc.bin", "Shared/letter.txt", "Shared/presets.bin", "letter.txt"})
    EXPECT_THAT(ReadFile(name), StartsWith("text")) << name;
  EXPECT_FALSE(fs::exists("udp.log"));
  EXPECT_EQ(ReadFile("Data/cdu.tip"), "text") << "data files move into their folder";
}

TEST_F(WithASharedFolder, OtherProgramsLearnOfItInTheSimulatorsFolder) {
  fs::create_directory("Sim");
  const std::string simulatorFolder = platform::CurrentFolder() + "\\Sim\\";
  // Tells the unit where the simulator lies, one character to a byte.
  for (size_t i = 0; i < simulatorFolder.size(); ++i)
    server->Put(0x3E00 + static_cast<uint32_t>(i), simulatorFolder[i]);
  // Noted before time passes, because the unit may change its data folder later on.
  const std::string shared = settings.DataDir;
  std::string signal;
  server->onRequest = [&](const simulator::Request& request) {
    if (request.write && request.offset == 0x0512) signal += ToText(request) + " ";
  };
  Pass(40);
  EXPECT_EQ(ReadFile("Sim/QXNetDir.txt"), shared + "\r\n");
  EXPECT_THAT(signal, AllOf(HasSubstr("W 0x0512:1 62"), HasSubstr("W 0x0512:1 63"))) << "98, then 99";

  // With the folder forgotten, the unit looks it up again and this time makes a data folder inside
  // the simulator's own.
  session.SimFolder.clear();  // as the pilot asks for the automatic folder
  Pass(40);
  EXPECT_THAT(ReadFile("Sim/QXNetDir.txt"), HasSubstr("QXData\\\r\n"));
  EXPECT_TRUE(fs::is_directory("Sim/QXData"));
  EXPECT_EQ(settings.DataDir + "\r\n", ReadFile("Sim/QXNetDir.txt"));
}

class WithLinksInTheSharedFolder : public Unit {
  void Prepare() override {
    fs::create_directory("Shared");
    WriteFile("mcdu.ini", "NetDir=Shared\n");
    WriteFile("letter.txt", "private");
    // The target is relative to the link, so each one leads out of Shared to the letter beside it.
    // The names are ones that the unit itself uses there.
    for (const std::string name : {"xxx.xxx", "test.cdu", "route.bin.new", "qxloc.bin"})
      fs::create_symlink("../letter.txt", "Shared/" + name);
  }
};

TEST_F(WithLinksInTheSharedFolder, TheirTargetIsNeitherOverwrittenNorGivenAway) {
  Press("INIT"), Enter("EDDF/LSZH", "R1"), Press("EXEC"), Pass(70);
  EXPECT_EQ(ReadFile("letter.txt"), "private");
  EXPECT_THAT(ReadFile("Shared/route.bin"), HasSubstr("LSZH"));
  // Reading follows a link, so a link still in place would show the text of the letter here
  // instead.
  EXPECT_THAT(ReadFile("Shared/qxloc.bin"), StartsWith("\"ini"));
  EXPECT_FALSE(session.NetDirFailed);
}

class WithAnEditedConfiguration : public Unit {
  void Prepare() override {
    std::ofstream("mcdu.ini") << "[User]\nPrinter=cockpit\nElanComm=3\n";
    // Narrower rights than a new file usually gets, so that a save which replaces the file without
    // keeping them is noticed.
    fs::permissions("mcdu.ini", fs::perms{0640});
  }
};

TEST_F(WithAnEditedConfiguration, ItsSettingsAndItsRightsOutliveTheRun) {
  // The port in use falls to 0 while the link rests, but the file must keep the 3 that the user
  // chose, not the value of the moment.
  RestElanLink();
  EXPECT_EQ(ElanPortInUse(), 0);
  EXPECT_ANY_THROW(ExitProgram());
  EXPECT_THAT(ReadFile("mcdu.ini"), AllOf(HasSubstr("Printer=cockpit\r\n"), HasSubstr("ElanComm=3\r\n")));
  EXPECT_EQ(fs::status("mcdu.ini").permissions(), fs::perms{0640});
}

class AfterAFirstRunThatEndedWithThePower : public AfterASession {
  void Prepare() override {
    AfterASession::Prepare();
    // Leaves the flight without a configuration, as if the run had ended before one was ever
    // written. The missing file must not make the unit take this for a first start and drop the
    // flight.
    fs::remove("mcdu.ini");
  }
};

TEST_F(AfterAFirstRunThatEndedWithThePower, TheFlightIsThere) {
  EXPECT_EQ(SetData.CruiseAlt, 21000);
}

TEST_F(Unit, WhatCannotBeSavedIsToldAndTheOldFlightStaysWhole) {
  SaveSettings();
  const std::string before = ReadFile("mcdu.set");
  SetData.CruiseAlt = 21000;
  // Directories under the names of the temporary files make it impossible to write the new plan
  // and the new configuration.
  for (const char* name : {"Data/cdu.rou.new", "omcdu.ini.new"}) fs::create_directory(name);
  testing::internal::CaptureStderr();
  EXPECT_ANY_THROW(ExitProgram());
  const auto told = AllOf(HasSubstr("flight could not be saved"), HasSubstr("settings could not be saved"));
  EXPECT_THAT(testing::internal::GetCapturedStderr(), told);
  EXPECT_THAT(ReadFile("unit_test.log"), told);
  // Nothing stands in the way of this file, yet it must stay as it was: settings with the new
  // cruise altitude beside the old plan would be a mixture of two flights.
  EXPECT_EQ(ReadFile("mcdu.set"), before);
}

class WithoutTheLinkLibrary : public Unit {
  void Prepare() override {
    simulatorRuns = false;
    // The library then lacks a function that the unit needs.
    platform::Provide("cdu", "fsInitialize", nullptr);
    // Has to begin here, because the message comes during the start and would be gone by the time
    // the test runs.
    testing::internal::CaptureStderr();
  }
};

TEST_F(WithoutTheLinkLibrary, TheUnitSaysSo) {
  EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("libcdu.so"));
  EXPECT_THAT(ReadFile("unit_test.log"), AllOf(HasSubstr("init 4"), HasSubstr("libcdu.so")));
}

class WithWildValues : public Unit {
  void Prepare() override {
    SessionBefore([] {
      // The smallest number is a hard case, since its opposite does not fit into 32 bits.
      SetData.TransAlt = CduData.DhMda = std::numeric_limits<int32_t>::min();
      StoreTypeRecord();
      StopDataCycle(), StopCycles();
      MainWindow()->window.Width(100);
    });
  }
};

TEST_F(WithWildValues, NoneOfThemIsTaken) {
  // At the next start each wild value gives way to a usable one: -18000 for the transition
  // altitude, 0 for the minimum and a window wide enough to see.
  EXPECT_EQ(SetData.TransAlt, -18000);
  EXPECT_EQ(CduData.DhMda, 0);
  EXPECT_GT(MainWindow()->window.Width(), 3000);

  constexpr uint32_t kWeight = 0x30C0;
  // The last good weight, which must stand while the simulator reports something that is not a
  // finite number.
  const double weight = aircraft.WeightValues[0];
  for (const double wild : {std::nan(""), HUGE_VAL}) {
    server->Put(kWeight, wild);
    SimulatorLink link;
    link.Exchange(), link.Exchange();  // the aircraft is not moved meanwhile, and so leaves the weight alone
    EXPECT_EQ(aircraft.WeightValues[0], weight);
  }
}

class WithUpdate : public Unit {
 protected:
  // Lays out a signed update beside an older mcdu_u.exe, whose text shows afterwards whether it
  // was replaced.
  void Deliver() {
    WriteFile("mcdu.update", "new program");
    ASSERT_TRUE(platform::Sign("mcdu.update", key));
    WriteFile("mcdu_u.exe", "left over");
  }
  const std::string key = platform::NewSecretKey();
};

TEST_F(WithUpdate, ASignedUpdateStartsAndTheProgramEnds) {
  settings.UpdateKey = platform::PublicKey(key);
  Deliver();
  EXPECT_ANY_THROW(Pass(20)) << "the process goes on";
  EXPECT_EQ(ReadFile("mcdu_u.exe"), "new program");
  EXPECT_FALSE(fs::exists("mcdu.update"));
}

TEST_F(WithUpdate, WhatStartsIsWhatWasCheckedAndTheFlightIsSavedFirst) {
  Press("INIT"), Enter("EDDF/LSZH", "R1");
  settings.UpdateKey = platform::PublicKey(key);
  Deliver();
  fs::permissions("mcdu.update", fs::perms{0666});
  // Opened before the unit takes the update, so it still reaches the same file after its name is
  // gone.
  std::fstream sender("mcdu.update");
  platform::Timer exchange([&] {
    // Waits until the update has vanished and then writes over its beginning. If the unit had
    // merely renamed the file, mcdu_u.exe would now read "bad program".
    if (!fs::exists("mcdu.update")) sender << "bad" << std::flush;
  });
  exchange.Interval(500);
  exchange.Enable(true);
  EXPECT_ANY_THROW(Pass(20)) << "the process goes on";
  EXPECT_EQ(ReadFile("mcdu_u.exe"), "new program");
  // The update could be written by everybody, but the program made from it must not take over
  // those rights.
  EXPECT_EQ(fs::status("mcdu_u.exe").permissions(), fs::perms::owner_all);
  EXPECT_THAT(ReadFile("Data/cdu.rou"), HasSubstr("LSZH"));
  EXPECT_THAT(ReadFile("mcdu.ini"), HasSubstr(settings.UpdateKey));
}

TEST_F(WithUpdate, AnUpdateOfSomebodyElseChangesNothing) {
  // A key from another pair, so the signature is well formed but does not match.
  settings.UpdateKey = platform::PublicKey(platform::NewSecretKey());
  Deliver();
  Pass(40);
  EXPECT_EQ(ReadFile("mcdu_u.exe"), "left over");
  EXPECT_EQ(ReadFile("mcdu.update"), "new program");
  // The update lies there for the whole 40 seconds, yet the refusal is logged once.
  EXPECT_EQ(Count(ReadFile("unit_test.log"), "update not installed"), 1);
}

TEST_F(WithUpdate, OneThatCannotBeWrittenIsToldOnceAndWaitsForTheNextRun) {
  settings.UpdateKey = platform::PublicKey(key);
  Deliver();
  fs::remove("mcdu_u.exe");
  fs::create_directory("mcdu_u.exe");  // nothing can take its place
  Pass(40);
  // The way is free again, but the unit must not try a second time in this run: the update stays
  // where it is and no further message appears.
  fs::remove("mcdu_u.exe");
  Pass(20);
  EXPECT_EQ(ReadFile("mcdu.update"), "new program");
  EXPECT_EQ(Count(ReadFile("unit_test.log"), "update could not be installed"), 1);
}

}  // namespace
