/*
 * Runs the whole unit inside a test process and replaces what surrounds it: process calls are
 * recorded, the clock is moved by hand and a test server plays the simulator. SetUp readies the
 * folder and the platform, calls Prepare, then starts simulator and unit; TearDown stops the timer
 * and the cycles before the window closes. Keys go to the main window, and Pass lets the loop run
 * for what needs time. The readers look at the shared labels, side and plan, so they tell the
 * state of the moment.
 */
#include "tests/rig.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>

#include "mcdu/common/unit.h"
#include "mcdu/editing/entry.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/labels/markup.h"
#include "mcdu/labels/state.h"
#include "mcdu/lifecycle/program.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/window.h"
#include "simulator/linked_cdu.h"

namespace {

struct ProcessEnded {};  // no std::exception, so that nothing on the way catches it

void RecordProcess() {
  platform::Recorders recorders;
  recorders.start = [](const std::vector<std::string>&) { return true; };
  // Throwing leaves the unit's shutdown at the point where the process would end; SessionBefore
  // catches it and picks the exit code itself.
  recorders.end = [] { throw ProcessEnded(); };
  recorders.powerOff = [] {};
  recorders.print = [](const std::string&) { return true; };
  platform::Record(recorders);
  platform::RecordMessages([](const std::string&, const std::string&) {});
}

std::string KeyFor(char character) {
  if (character == ' ') return "SP";
  return std::string(1, character);
}

}  // namespace

// Each entry brings its own blank, so expected texts end with one, and a start beyond the last leg
// gives "".
std::string Plan(int from) {
  std::string idents;
  for (int i = from; i <= plan.FlightLegs.Last(); ++i) {
    const LegRec& leg = plan.FlightLegs[i];
    idents += IsDiscontinuity(leg) ? "--- " : leg.Ident.Str() + " ";
  }
  return idents;
}

void InsertFixes(const std::vector<std::string>& idents) {
  // Backwards, because each fix goes in at leg 1 and pushes the others down: for WUR, DKB first
  // DKB goes in, then WUR above it.
  for (auto ident = idents.rbegin(); ident != idents.rend(); ++ident) {
    SetData.SelectedLeg = 1;
    WptInput(*ident, EnteredBy::program);
  }
}

const LegRec& Leg(const std::string& ident) {
  for (const LegRec& leg : plan.FlightLegs)
    if (leg.Ident == ident) return leg;
  ADD_FAILURE() << ident << " is not in " << Plan();
  // ADD_FAILURE does not stop the test, so the caller still needs a leg to refer to.
  return plan.FlightLegs[0];
}

void Unit::SetUp() {
  static bool startedBefore = false;
  ASSERT_FALSE(startedBefore) << "one test a process: run it by ctest, or with a filter";
  startedBefore = true;

  std::filesystem::copy(SAMPLE_FOLDER, folder.Path(), std::filesystem::copy_options::recursive);
  for (int i = 1; i <= 6; ++i) WriteFile("part" + std::to_string(i) + ".txt", "of a full installation");
  platform::Map("c:\\simio.txt", (folder.Path() / "simio.txt").native());
  platform::ByHand({2026, 5, 1}, 12 * 3600);
  platform::OpenDisplay(false);
  // Must come before Prepare: a SessionBefore called there forks with these recorders and needs
  // the throwing one to end.
  RecordProcess();
  start.latitude = 50.0379;
  start.longitude = 8.5622;
  start.elevation = 364;
  start.heading = 249;
  Prepare();
  if (simulatorRuns) StartSimulator(), PrepareAircraft();
  Start();
}

void Unit::Start() {
  Form_Load();
  if (!simulatorRuns) return;
  Pass(1);
  Press("L1");  // selects the system that has the pages
  Pass(4);
}

void Unit::SessionBefore(const std::function<void()>& steps) {
  std::fflush(nullptr);  // or both processes write what waits
  const pid_t child = fork();
  if (child == 0) {
    // Set before ExitProgram, which is expected to leave by ProcessEnded. An ASSERT within the
    // steps only returns from them, hence the look at HasFailure.
    bool done = false;
    try {
      if (simulatorRuns) StartSimulator();
      Start();
      steps();
      done = !HasFailure();
      ExitProgram();
    } catch (const ProcessEnded&) {
    }
    std::fflush(nullptr);
    // Not exit, which would run the handlers and static destructors inherited from the parent.
    // _exit does not flush stdio either, so that is done above.
    _exit(done ? 0 : 1);
  }
  // Stays -1 if waitpid gets no child, so that counts as a failure too.
  int status = -1;
  waitpid(child, &status, 0);
  ASSERT_EQ(status, 0) << "the session before has failed";
}

void Unit::StartSimulator() {
  server = std::make_unique<simulator::TestServer>();
  standIn = std::make_unique<simulator::Aircraft>(*server, start);
  server->logsReads = false;
  server->onRequest = [this](const simulator::Request& request) { standIn->Obey(request); };
  simulator::ProvideCdu();
  // 100 ms, to match the 0.1 s by which the timer moves the aircraft. It is enabled last, as its
  // callback uses standIn.
  flying.Interval(100);
  flying.Enable(true);
}

void Unit::TearDown() {
  flying.Enable(false);
  StopDataCycle();
  StopCycles();
  CloseMainWindow();
  platform::ByClock();
}

void Unit::WriteFile(const std::string& name, const std::string& text) const {
  std::ofstream out(folder.Path() / name, std::ios::binary);
  for (const char character : text) out << (character == '\n' ? "\r\n" : std::string(1, character));
}

std::string Unit::ReadFile(const std::string& name) const {
  std::ifstream in(folder.Path() / name, std::ios::binary);
  return {std::istreambuf_iterator<char>(in), {}};
}

void Unit::Press(const std::string& key) {
  ASSERT_TRUE(MainWindow()->Press(key)) << "no key " << key;
  platform::RunPending();
}

void Unit::Type(const std::string& text) {
  for (const char character : text) Press(KeyFor(character));
}

void Unit::Enter(const std::string& text, const std::string& lineKey) {
  Type(text);
  Press(lineKey);
}

void Unit::Put(const std::string& entry, const std::string& lineKey) {
  // Overwrites a message too; with "" the line key is pressed without an entry.
  side.ScratchText = entry;
  Press(lineKey);
}

// At a pilot's pace, or no test would see a message that comes back. Time runs as by the clock meanwhile, so that the
// lines of F-PLN stay in their places.
void Unit::AskToDelete() {
  constexpr uint32_t kRate = 0x0C1A;
  constexpr uint16_t kByClock = 256;
  constexpr int kLongestEntry = 24;
  const auto rate = server->Get<uint16_t>(kRate);
  server->Put(kRate, kByClock);
  // Half a second after each press lets a message return and be cleared again. After 25 presses
  // without "CLR" the test fails.
  for (int presses = 0; Scratchpad() != "CLR"; ++presses) {
    ASSERT_LE(presses, kLongestEntry) << Screen();
    Press("CLR"), Pass(0.5);
  }
  server->Put(kRate, rate);
}

void Unit::Clear(const std::string& lineKey) {
  AskToDelete();
  Press(lineKey);
}

void Unit::Departures() {
  ShowPage("LRORIG");
  Press("L1");
}

void Unit::Arrivals() {
  ShowPage("LRDEST");
  Press("R1");
}

void Unit::Choose(const std::string& name) {
  constexpr int kMostEntries = 20;
  for (int scrolled = 0; scrolled < kMostEntries; ++scrolled) {
    for (int line = 2; line <= 5; ++line) {
      // One character stands before the name, as in "<25C", where 25C is found at 1. A longer
      // entry that begins with the name matches as well.
      if (Left(line).find(name) == 1) return Press("L" + std::to_string(line));
    }
    Press("DOWN");
  }
  ADD_FAILURE() << name << " is not listed\n" << Screen();
}

void Unit::Pass(double seconds) {
  // Switches itself off when it fires, which ends the loop below; other timers due by then run in
  // between. 0.5 becomes 500 ms.
  platform::Timer end([&] { end.Enable(false); });
  end.Interval(static_cast<int>(seconds * 1000));
  end.Enable(true);
  platform::Run([&] { return !end.Enabled(); });
}

// With one write, as the family's programs do it.
void Unit::PlaceAircraft(double latitude, double longitude, double heading, double altitude, double speed) {
  constexpr double kWhole = 4294967296;  // 2^32: a unit of the position, a full circle of the angles
  // 0x0558 + 44 = 0x0584, just behind the four bytes of the heading at 0x0580, so the block covers
  // all fields put here.
  constexpr uint32_t kBlock = 0x0558, kSize = 44;
  server->Put(kBlock, static_cast<uint32_t>(speed));
  // Metres from the equator, 10001750 to the pole, with the fraction in the lower 32 bits: 45
  // degrees are 5000875 m.
  server->Put(0x0560, static_cast<int64_t>(latitude * 10001750 / 90 * kWhole));
  // The full circle is 2^64, so 90 degrees east are 2^62.
  server->Put(0x0568, static_cast<int64_t>(longitude * kWhole / 360 * kWhole));
  server->Put(0x0570, static_cast<int64_t>(altitude / 3.281 * kWhole));
  // 180 degrees are 2^31. The heading must be at least 0 and below 360, since 360 would need a
  // 33rd bit.
  server->Put(0x0580, static_cast<uint32_t>(heading * kWhole / 360));
  standIn->Obey({true, kBlock, kSize, ""});
}

std::string Unit::Title() const {
  return FromPlainText(labels.MainFields->title->Text());
}

std::string Unit::Scratchpad() const {
  return side.ScratchText;
}

std::string Unit::Screen() const {
  std::string text = "[" + Title() + "]\n";
  const auto row = [&](auto left, auto centre, auto inner, auto right, int line) {
    text += ShownText(left, line) + " | " + ShownText(centre, line) + " | " + ShownText(inner, line) + " | " +
            ShownText(right, line) + "\n";
  };
  for (int line = 1; line <= 6; ++line) {
    row(&ScreenFields::sl, &ScreenFields::sc, &ScreenFields::si, &ScreenFields::sr, line);
    row(&ScreenFields::tl, &ScreenFields::tc, &ScreenFields::ti, &ScreenFields::tr, line);
  }
  return text + "{" + Scratchpad() + "}";
}
