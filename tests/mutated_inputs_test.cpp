// Every reader of a file or of a peer's bytes gets sound inputs with random faults in them, and the unit works with
// what it has read, on the ground and in flight.
//
// The ordinary run gives each reader a few hundred. MCDU_RANDOM_INPUTS sets their number, MCDU_RANDOM_SEED other
// faults.
#include <fstream>
#include <optional>
#include <thread>
#include <vector>

#include "dravlink/test_server.h"
#include "mcdu/common/dravlink_link.h"
#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/flightplan/airway_point.h"
#include "mcdu/guidance/cycle/data_cycle.h"
#include "mcdu/guidance/cycle/remote_unit.h"
#include "mcdu/guidance/cycle/simulator_link.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/guidance/resumption.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/progress_file.h"
#include "mcdu/lifecycle/saved_state.h"
#include "mcdu/links/ehid/ehid_link.h"
#include "mcdu/links/fsc/fsc_link.h"
#include "mcdu/links/sfs/modSFS.h"
#include "mcdu/pages/table.h"
#include "mcdu/panel/cycles.h"
#include "mcdu/panel/unit_keys.h"
#include "mcdu/predictions/predictions.h"
#include "mcdu/routes/airway_choices.h"
#include "mcdu/routes/airways.h"
#include "mcdu/routes/preset_list.h"
#include "mcdu/setup/modRoute.h"
#include "mcdu/setup/presets.h"
#include "mcdu/setup/route_finder.h"
#include "mcdu/setup/saved_routes.h"
#include "mcdu/setup/sim_plans.h"
#include "mcdu/setup/text_route.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/stored.h"
#include "tests/abused_unit.h"
#include "tests/cockpit/ehid_server.h"
#include "tests/cockpit/elan_unit.h"
#include "tests/cockpit/fsc_unit.h"

namespace {

using namespace std::string_literals;

// One damaged or sound set of bytes. Feed writes those with a place to that path before the reader
// runs; those without one go to the reader as they are, and it sends them to its peer.
struct Input {
  std::string place;  // the file; a peer's bytes have none
  std::string bytes;
};
using Inputs = std::vector<Input>;

// Prepare reads this to set up the connection before the unit starts. The two elan values share a
// peer and a reader and differ in the setting that opens the port.
enum class Peer { none, elan, fastElan, ehid, fsc, displayUnit };

class MutatedInputs;
// One row of kReaders. The test calls sound once, damages copies of what it returned and hands
// each to read. A true result counts towards the required share and lets WorkWithResult run.
struct Reader {
  const char* name;
  Inputs (MutatedInputs::*sound)();
  bool (MutatedInputs::*read)(const Input&);  // and uses what it has read; true: the input has had an effect
  Peer peer = Peer::none;
};

// GoogleTest finds this by its signature and prints the name where it would otherwise dump the
// bytes of the struct.
void PrintTo(const Reader& reader, std::ostream* out) {
  *out << reader.name;
}

// Only its change during one input matters, so it is not reset. It lies outside the class because
// the key handler captures nothing.
int unitKeys = 0;  // that the peers have pressed

// The test takes the sound inputs of one reader, and for each damaged copy goes through Restart,
// Feed and, after an effect, WorkWithResult. The cycles are halted in SetUp, so the readers here
// poll the links themselves. Keys from peers arrive through the handler of TakeUnitKeys, which
// counts them, and PressesKeys turns that count into the reader's answer.
class MutatedInputs : public AbusedUnit, public testing::WithParamInterface<Reader> {
 public:
  // ---- Files

  // Only the sections that the flight needs, so that the faults fall where they are read.
  Inputs ProcedureFiles() {
    Inputs inputs;
    for (const auto& [name, airport] :
         {std::pair{"siddata.txt", "[LOWW]"}, {"stardata.txt", "[EDDF]"}, {"appdata.txt", "[EDDF]"}}) {
      const std::string path = navdata.NavDir + name, file = ReadBytes(path);
      const size_t begin = file.find(airport);
      // A section runs from its airport to the next bracket. If it is the last one, find gives
      // npos, and the length npos - begin still reaches past the end, so substr takes the rest.
      inputs.push_back({path, file.substr(begin, file.find('[', begin + 1) - begin)});
    }
    return inputs;
  }
  // The file name decides the side: siddata.txt goes through the origin, the two others through
  // the destination. An effect is a plan that differs from the one before the keys.
  bool ChooseProcedures(const Input& input) {
    const bool departure = input.place.ends_with("siddata.txt");
    const std::string before = Plan();
    side.ScratchText.clear();
    side.CurrentPage = departure ? "LRORIG" : "LRDEST";
    bl_Click(departure ? L1 : R1);
    // Two choices out of L2 to L4, then R2 or R3, then R6. A braced list is evaluated from left to
    // right, so a seed gives the same keys again.
    for (const int key : {L2 + Below(3), L2 + Below(3), R2 + Below(2), int{R6}}) bl_Click(key);
    return Plan() != before;
  }

  Inputs AirwayFiles() {
    Inputs inputs;
    for (const char* name : {"cdu.awn", "cdu.awp", "cdu.awi", "cdu.awo"})
      inputs.push_back({navdata.NavDir + name, ReadBytes(navdata.NavDir + name)});
    return inputs;
  }
  // The automatic route and the extra airway are side trips at random; only the legs inserted at
  // the end decide the result.
  bool FollowAirways(const Input&) {
    if (Chance(2)) AutoRoute("LOWW", "EDDF", Chance(50) ? RouteUse::plan : RouteUse::alternate);
    if (Chance(25)) InsertAirway(Below(150), "");
    static constexpr std::array<const char*, 3> kWays[] = {
        {"UM867", "BUD", "DKB"}, {"UL9", "HON", "KOK"}, {"UL613", "OST", "ZUE"}};
    const auto [airway, from, to] = OneOf(kWays);
    // A damaged file may no longer hold the starting point. The search then goes on from an empty
    // one instead of reading a missing value.
    FindAirway(airway, StartAt(FindAirwayPoint(from).value_or(AirwayPoint{}).Fix), to);
    return InsertAirwayLegs(2, airway, 1) > 0;
  }

  Inputs Catalogues() {
    const std::string path = "routes\\CoRoute.txt";
    return {{path, "/ comment\r\nOWN EDDF LSZH\r\n>ANEK1F ANEKI UY163 NATOR RILA1Z ILS14\r\n"},
            {path, "OWN\r\n>EHAM NYKE2S NYKER UN873 MARUN UNOKO FFM UZ669 DKB UM867 ABLOM MABO1W ILS29 LOWW\r\n"}};
  }
  // No catalogue above holds TEST, so that search has to get past whatever the faults have left.
  // The answer counts only for OWN, which both contain.
  bool LoadCompanyRoute(const Input&) {
    side.ScratchText = "TEST";
    if (Chance(10)) CheckCoRouteFile();
    side.ScratchText = "OWN";
    return CheckCoRouteFile();
  }

  Inputs PlanFiles() { return {{"routes\\LOWWEDDF.cfp", PackPlan()}}; }
  Inputs TextRoutes() {
    const std::string path = "routes\\LOWW-EDDF.sbp";
    WriteTextRoute(path);
    return {{path, ReadBytes(path) + "V:FFM:50.05:8.64:0:24000:0\r\n"}};
  }
  // Serves the packed plan and the text route alike. The coin decides which of the two ways of
  // loading meets the fault; the second takes the name from SetData, so it is set first.
  bool LoadRoute(const Input&) {
    if (Chance(50)) return LoadRouteByName("LOWWEDDF");
    SetData.CoRouteName = "LOWWEDDF";
    return LoadNamedRoute() != Loaded::nothing;
  }

  Inputs Presets() {
    Put("SINDEX", "", L1);
    routes.PresetName = "TRIP";
    SavePreset();
    return {{PresetPath("TRIP"), ReadBytes(PresetPath("TRIP"))}};
  }
  bool TakePreset(const Input&) {
    routes.PresetName = "TRIP";
    settings.PresetPos = Chance(10);
    return LoadPreset();
  }

  // The last session names the preset TRIP, so Presets is called for the file it leaves behind and
  // its result is dropped.
  Inputs Sessions() {
    Presets();
    return {{"session.bin", "FROM=EDDF\r\nTO=LSZH\r\nALTN=EDDM\r\nFLTNBR=LH123\r\n"},
            {"session.bin", "CI=30\r\nCRZFL=330\r\nCRZTEMP=-50\r\n"},
            {"session.bin", "ZFW=56.5\r\nZFWCG=28\r\nFOB=7.5\r\n"},
            {"session.bin", "V1=135\r\nVR=140\r\nV2=145\r\nFLAPS=2\r\nFLEX=50\r\n"},
            {"session.bin", "PRESET=TRIP\r\nCI=40\r\nSAVEPRESET=COPY\r\n"}};
  }
  bool Replay(const Input&) {
    const std::string before = Pack(SetData) + Pack(CduData);
    SessionPresets();
    // SAVEPRESET writes files under names that the faults may have changed. They are removed after
    // each input, or they would pile up and be there for the next one; TRIP stays because the
    // sessions load it.
    for (const platform::Found& saved : platform::List(PresetPath("*")))
      if (saved.name != "TRIP.preset") platform::Delete(kPresetFolder + ("\\" + saved.name));
    return Pack(SetData) + Pack(CduData) != before;
  }

  // Without their digest, which would turn every fault away.
  Inputs ProgressFiles() {
    Restart(true);
    FlightProgress progress;
    progress.FlightPhase = 3;
    progress.FromLeg = plan.FlightLegs[1];
    progress.MissedLegs = plan.MissedLegs;
    progress.ApprPlanLegs = plan.FlightLegs;
    progress.ApprPlanLegs.Resize(2);
    progress.UpperLimits.resize(2);
    // The digest of an empty text is as long as any other, so its size tells how much to cut from
    // the end. The lambda refers to progress itself, and its second call therefore packs the
    // go-around and the hold set in between.
    const auto packed = [&] {
      const std::string bytes = PackProgress(progress);
      return Input{navdata.NavDir + "cdu.flt", bytes.substr(0, bytes.size() - WithDigest("").size())};
    };
    const Input descent = packed();
    progress.GoAroundMode = progress.HoldData.Active = true;
    return {descent, packed()};
  }
  // Feed has already stored the bytes bare. They are stored again with a digest computed over the
  // damaged bytes, so that the reader gets as far as the contents. Whether they were accepted is
  // asked before ResumeFlight, which runs in either case.
  bool Resume(const Input& input) {
    Store({input.place, WithDigest(input.bytes)});
    ReadProgress();
    const bool taken = ProgressWaits();
    ResumeFlight();
    return taken;
  }

  // Both formats come under this one name, so the importer can tell them apart only by their
  // contents.
  static constexpr char kSimPlan[] = "simpc\\fsplans\\EDDFLSZH.pln";
  Inputs XmlPlans() { return {{kSimPlan, ReadBytes(kSimPlan)}}; }
  Inputs IniPlans() {
    const std::string head = "[flightplan]\r\ncruising_altitude=24000\r\n";
    return {{kSimPlan, head + "waypoint.0=EDDF, A, N50* 2.00', E8* 34.24', 000364.00,\r\n"
                              "waypoint.1=AAANEKI, I+LOCWAY, N49* 19.00', E8* 28.84', 000000.00, DIRECT\r\n"
                              "waypoint.2=LSZH, A, N47* 27.49', E8* 32.88', 001416.00,\r\n"},
            {kSimPlan, head + "waypoint.0=, EDDF, , EDDF, A, N50* 2.00', E8* 34.24', 000364.00,\r\n"
                              "waypoint.1=ED, NATOR, , NATOR, I, N48* 9.00', E8* 34.20', 000000.00, UY163\r\n"
                              "waypoint.2=, LSZH, , LSZH, A, N47* 27.49', E8* 32.88', 001416.00,\r\n"}};
  }
  // Restart puts back a plan from LOWW, while the sound files start at EDDF; another origin
  // therefore shows that the import got through.
  bool Import(const Input&) {
    ImportSimPlan();
    return SetData.OrigIcao != "LOWW";
  }

  Inputs WeatherReports() {
    Put("METAR", "EDDF", L1);
    return {
        {"metar.txt", "EDDF 011220Z 25012G22KT 9999 -SHRA FEW025CB BKN040 14/08 Q1013\r\nTEMPO 3000 TSRA @12RMK\r\n"}};
  }
  bool ShowAndPrintReport(const Input&) {
    Put("METAR", "", R6);
    return !Left(2).empty();
  }

  // ---- Peers. Their keys lead to a page, type and press a line key.

  Inputs ElanBytes() { return {{"", "RdkbC"}, {"", "P35F"}, {"", "NY#"}}; }
  // The suffix s keeps the zero bytes, at the first of which a plain literal would end. An octal
  // escape takes up to three digits, so \0013 is the byte 1 followed by the character 3, where \13
  // would be a single byte.
  Inputs FastElanBytes() { return {{"", "\1c\0\1D\0\1f\0"s}, {"", "\1q\0\0013\0\1j\0"s}, {"", "\1o\0\1t\0"s}}; }
  bool FromElan(const Input& input) {
    return PressesKeys([&] {
      elan->peer.Send(input.bytes);
      // One poll more than there are bytes: the five of RdkbC get six, and an input that the
      // faults have emptied still gets one.
      for (size_t polls = 0; polls <= input.bytes.size(); ++polls) ElanProc();
      elan->Bytes();
    });
  }

  Inputs EhidRecords() {
    using S = EhidServer;
    // The literal is split because a hexadecimal escape takes every hex digit that follows, and D
    // would become part of \x86.
    return {{"", S::Keys("\x86"
                         "D\x92")},
            {"", S::Record(0x281, S::Number(0x31183301) + S::Number(0x31189001)) + S::Key(0x83)},
            {"", ehid->reply + S::Record(0x382, "ORVANE\0"s) + S::Key('1')},
            {"", S::Record(0x82, S::Number(0x31188101) + S::Number(7)) + S::Key(0x9B)}};
  }
  bool FromEhid(const Input& input) {
    return PressesKeys([&] {
      ehid->peer.Send(input.bytes);
      PollUntilQuiet(EhidPoll, input);
      ehid->Records();
    });
  }

  Inputs FscRecords() {
    return {{"", "!KeyP\x86^!KeyR\x86^!KeyPD^!KeyP\x92^"},
            {"", "!Trim40^!Trim4A^!RdTr64^!KeyP\x83^"},
            {"", "!KeyP\x09^!KeyR\x09^!KeyP\x9B^"}};
  }
  bool FromFsc(const Input& input) {
    return PressesKeys([&] {
      // Two units are connected, each with its own poll. Only one gets the input, but the records
      // of both are collected afterwards.
      const bool second = Chance(50);
      (second ? fsc2 : fsc1)->peer.Send(input.bytes);
      PollUntilQuiet(second ? FscPoll2 : FscPoll1, input);
      fsc1->Records(), fsc2->Records();
    });
  }

  // Command, page and, from byte 20 on, the scratchpad.
  Inputs RemoteWords() {
    const auto words = [](char command, std::string page, std::string scratchpad) {
      page.resize(18, ' '), scratchpad.resize(24, ' ');
      // The braces make a string of two characters, the command and a zero. With 18 for the page
      // and 24 for the scratchpad that gives 44 bytes, the kLength of FromRemoteUnit.
      return Input{"", std::string{command, 0} + page + scratchpad};
    };
    constexpr char kF1 = 112;
    return {words(kF1 + 2, "LEGS", "DKB/090/20"), words(kF1 + 5, "INIT", "FL350/-54"),
            words(kF1 + 6, "VREV", "250/5000"), words(kF1, "FREQ", "114.20"), words('\x82', "PERF", "140")};
  }
  bool FromRemoteUnit(const Input& input) {
    constexpr uint32_t kCommand = 0x5432, kLength = 44;
    constexpr double kReadsRemoteWords = 4;
    // Faults can change the length. What exceeds 44 bytes is cut, so that it does not run into
    // other offsets; after a shorter input the tail of an earlier one remains.
    for (uint32_t at = 0; at < std::min<size_t>(kLength, input.bytes.size()); ++at)
      server->Put(kCommand + at, input.bytes[at]);
    // None of the sound words asks for MENU, so a different page after ServeRemoteUnit proves that
    // the command was obeyed.
    otherSide.CurrentPage = guidance.WrittenRemotePage = "MENU";
    fsProgSet(kReadsRemoteWords, aircraft.SimModeBits, aircraft.AcGroundSpeed);
    PollAircraft();
    ServeRemoteUnit();
    return otherSide.CurrentPage != "MENU";
  }

  Inputs DisplayUnitPackets() {
    const std::string echo = "\0\0\0\0\x20\xFF\xFF\xFF\1\0\1\0\2A\0"s;
    // The first four bytes are taken off because FromDisplayUnit frames the bytes again after the
    // faults. The length then agrees with what is sent.
    return {{"", dravlink::TestServer::Keys({6, 20, 47}).substr(4)},
            {"", dravlink::TestServer::Keys({4, 13}).substr(4)},
            {"", echo}};
  }
  // A fault in a message's length loses all that follows it, so the server then begins anew.
  bool FromDisplayUnit(const Input& input) {
    using Server = dravlink::TestServer;
    return PressesKeys([&] {
      // About one input in 200 is also sent with faults in its frame, on a connection that is
      // given up right after it.
      if (Below(200) == 0) {
        displayUnit->Send(Mutated(Server::Framed(input.bytes)));
        displayUnit->Close();
        // A failed assertion leaves only the lambda, and PressesKeys still returns. The loop of
        // the test then stops on HasFailure.
        ASSERT_TRUE(displayUnit->Listen() && displayUnit->Accept());
      }
      // The keys pass a thread of the library; a code without a key, sent behind them, shows that they have come.
      displayUnit->Send(Server::Framed(input.bytes) + Server::Keys({0}));
      // 200,000 rounds of at least 100 microseconds make 20 seconds or more before the wait is
      // given up.
      for (int round = 0; dravlink::Dravlink_GetKeyNum() == 0; ++round) {
        ASSERT_LT(round, 200'000) << "the link is deaf";
        std::this_thread::sleep_for(std::chrono::microseconds(100));
      }
      SfsKeys();
      while (displayUnit->Next(0)) continue;
    });
  }

 protected:
  // Runs within AbusedUnit::SetUp, before the unit reads its settings. The server must listen by
  // then, since the unit connects while it starts; SetUp accepts that connection afterwards.
  void Prepare() override {
    const Peer peer = GetParam().peer;
    if (peer == Peer::elan || peer == Peer::fastElan) {
      WriteFile("platform.txt", elan.emplace().Mapping());
      platform::ReadMappings("platform.txt");
      WriteFile("mcdu.ini", peer == Peer::elan ? "ElanComm=12\n" : "ExperimentalComm=12\n");
    } else if (peer == Peer::ehid) {
      WriteFile("mcdu.ini", ehid.emplace().Setting());
    } else if (peer == Peer::fsc) {
      WriteFile("mcdu.ini", fsc1.emplace(1).Setting() + fsc2.emplace(2).Setting());
    } else if (peer == Peer::displayUnit) {
      WriteFile("mcdu.ini", "SFSComm=On\n");
      ASSERT_TRUE(displayUnit.emplace().Listen());
    }
  }

  // The cycles stand still, and the test calls the readers: that is many times faster.
  void SetUp() override {
    AbusedUnit::SetUp();
    if (displayUnit) {
      ASSERT_TRUE(displayUnit->Accept());
    }
    settings.UseOpenGL = false;
    Put("INIT", "LOWWEDDF1", L1), Put("INIT", "350", L6), Put("INITB", "55", R1), Put("INITB", "8", R2);
    Pass(1);
    HaltCycles();
    // Copied only after the cycles have stopped, so that nothing changes the records meanwhile.
    // The order is that of the tuple and of std::tie in Restart.
    prepared = {plan, SetData, CduData, flight, aircraft};
  }

  // Brings back five records only. Whatever else an input has changed, such as settings or routes,
  // lasts into the next one, apart from the two display values set here.
  void Restart(bool inFlight) {
    std::tie(plan, SetData, CduData, flight, aircraft) = prepared;
    side.ShowSecondary = false;
    screen.MenuState[1] = 1;
    aircraft.AcLat = SetData.OrigLat;
    aircraft.AcLon = SetData.OrigLon;
    if (!inFlight) return;
    aircraft.OnGround = false;
    aircraft.AcAlt = aircraft.AcRadarAlt = 9000;
  }

  bool Feed(const Input& input) {
    if (!input.place.empty()) Store(input);
    return (this->*GetParam().read)(input);
  }

  static void Store(const Input& input) {
    // Binary mode keeps the line ends as they are. Opening cuts off the old contents, and the
    // temporary stream is closed at the end of the statement, before a reader opens the file.
    std::ofstream(platform::Native(input.place), std::ios::binary) << input.bytes;
  }

  // What the cycles and the pilot do with a plan. The predictions take as long as dozens of inputs.
  void WorkWithResult() {
    static constexpr const char* kFlightPages[] = {"LEGS", "LEGS", "ROUTE", "DIRTO", "HOLD", "VREV", "PERF", "SINDEX"};
    if (Chance(50)) UpdateGuidance();
    if (Chance(30)) ShowPage(Chance(50) ? "LEGS" : std::string(OneOf(AllPages()).name));
    if (Chance(10)) Put(OneOf(kFlightPages), Chance(80) ? "" : "CLR", L1 + Below(R6));
    if (!Chance(3)) return;
    exec(Exec::confirm);
    LoadType();
    CalcPredictions();
    settings.UseOpenGL = Chance(20);  // and with it the screens of the cockpit units
    ShowPage("LEGS");
    if (!Chance(30)) return;
    settings.UseOpenGL = false;
    StartDataCycle(), StartCycles(), TakeUnitKeys();
    Pass(0.7);  // two ticks of the data cycle
    HaltCycles();
  }

 private:
  static void HaltCycles() {
    StopDataCycle();
    StopCycles();
    TakeUnitKeys();
  }

  // Called again after each start and each stop of the cycles, so that keys are counted in both
  // states. An empty key is obeyed but not counted.
  static void TakeUnitKeys() {
    OnUnitKey([](UnitKey key) {
      LeaveExitPage();
      unitKeys += key != UnitKey();
      ObeyUnitKey(key);
    });
  }

  template <class Steps>
  static bool PressesKeys(Steps steps) {
    const int before = unitKeys;
    steps();
    return unitKeys != before;
  }

  // Until all is read, and the link has given up waiting for the rest of a record.
  static void PollUntilQuiet(void (*poll)(), const Input& input) {
    constexpr size_t kOneRead = 1024;  // bytes
    // One poll for each 1024 bytes begun: 2500 bytes get three, at 0, 1024 and 2048, and an empty
    // input gets one.
    for (size_t read = 0; read <= input.bytes.size(); read += kOneRead) poll();
    platform::Hold(1100);
    poll();
  }

  std::tuple<PlanState, SetDataRec, CduDataRec, decltype(flight), decltype(aircraft)> prepared;
  // Prepare fills only the one its parameter asks for, so a reader may use no peer but its own.
  std::optional<ElanUnit> elan;
  std::optional<EhidServer> ehid;
  std::optional<FscPeer> fsc1, fsc2;
  std::optional<dravlink::TestServer> displayUnit;
};

TEST_P(MutatedInputs, DoNoHarm) {
  const Inputs sound = (this->*GetParam().sound)();
  const int count = FromEnvironment("MCDU_RANDOM_INPUTS", 300);
  int fed = 0, taken = 0;
  for (; fed < count && !HasFailure(); ++fed) {
    // The sound bytes are kept beside the damaged ones, because they may have to go back into the
    // file below.
    const Input original = OneOf(sound), input{original.place, Mutated(original.bytes)};
    SCOPED_TRACE(testing::Message() << "input " << fed << " " << input.place);
    settings.UseOpenGL = false;
    Restart(Chance(50));
    if (Feed(input)) ++taken, WorkWithResult();
    CheckState();
    if (fed % 100 == 0) CheckTrace();
    if (HasFailure()) ADD_FAILURE() << testing::PrintToString(input.bytes.substr(0, 1000));
    // With several files the sound one is put back, so that the next input meets one damaged file
    // among sound ones. A single file is overwritten by the next input anyway.
    if (!input.place.empty() && sound.size() > 1) Store(original);
    server->log.clear();
  }
  std::printf("%d inputs, %d with an effect\n", fed, taken);
  // Of 300 inputs at least 16 must have had an effect.
  EXPECT_GT(taken, fed / 20) << "the faults are too gross to reach anything";

  // A serial line may still hold the beginning of a record, and lose one key to it.
  Restart(false), Feed(sound.front());
  Restart(false);
  EXPECT_TRUE(Feed(sound.front())) << "a sound input is no longer read";
}

using M = MutatedInputs;
// The names become parts of test names, so they must be unique and without blanks or signs. Rows
// without a peer get Peer::none.
const Reader kReaders[] = {
    {"Procedures", &M::ProcedureFiles, &M::ChooseProcedures},
    {"Airways", &M::AirwayFiles, &M::FollowAirways},
    {"Catalogue", &M::Catalogues, &M::LoadCompanyRoute},
    {"PlanFile", &M::PlanFiles, &M::LoadRoute},
    {"TextRoute", &M::TextRoutes, &M::LoadRoute},
    {"Preset", &M::Presets, &M::TakePreset},
    {"Session", &M::Sessions, &M::Replay},
    {"Progress", &M::ProgressFiles, &M::Resume},
    {"IniPlan", &M::IniPlans, &M::Import},
    {"XmlPlan", &M::XmlPlans, &M::Import},
    {"Weather", &M::WeatherReports, &M::ShowAndPrintReport},
    {"Elan", &M::ElanBytes, &M::FromElan, Peer::elan},
    {"FastElan", &M::FastElanBytes, &M::FromElan, Peer::fastElan},
    {"Ehid", &M::EhidRecords, &M::FromEhid, Peer::ehid},
    {"Fsc", &M::FscRecords, &M::FromFsc, Peer::fsc},
    {"RemoteUnit", &M::RemoteWords, &M::FromRemoteUnit},
    {"DisplayUnit", &M::DisplayUnitPackets, &M::FromDisplayUnit, Peer::displayUnit},
};
INSTANTIATE_TEST_SUITE_P(Readers, MutatedInputs, testing::ValuesIn(kReaders),
                         [](const auto& reader) { return reader.param.name; });

}  // namespace
