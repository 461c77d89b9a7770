// Whole prediction runs with their files, in a folder of the test's own.
#include "mcdu/predictions/predictions.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <fstream>
#include <sstream>
#include <thread>

#include "mcdu/common/files/record_files.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/predictions/plan_publication.h"
#include "mcdu/predictions/route_texts.h"
#include "mcdu/predictions/state.h"
#include "mcdu/predictions/test_flight.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/library.h"
#include "platform/loop.h"
#include "platform/test_folder.h"
#include "tests/fresh_state.h"
#include "tests/unit_recorder.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

std::vector<int> planCounters;  // as the display programs get them

// Keeps the words written at 0x0514 and drops the others, so the tests compare the counters alone.
int32_t WriteWord(const int32_t& offset, const int16_t& value) {
  if (offset == 0x0514) planCounters.push_back(value);
  return 0;
}
int32_t Exchange(const double&) {
  return 0;
}

// Gives each test the same aircraft and plan in a folder of its own. The run reads and writes
// global state, so the constructor clears that before filling it and the destructor clears it
// again.
class Predictions : public testing::Test {
 protected:
  // The member folder_ exists before this body runs, so the relative folders "Data" and "Shared"
  // are made inside it.
  Predictions() {
    Forget();
    platform::Provide("cdu", "fsWriteI", reinterpret_cast<void*>(WriteWord));
    platform::Provide("cdu", "fsRequest", reinterpret_cast<void*>(Exchange));
    platform::MakeFolder("Data");
    platform::MakeFolder("Shared");
    navdata.NavDir = "Data\\";
    settings.DataDir = "Shared\\";
    aircraftType.VrefSpeed = 135;
    aircraftType.VrSpeed = 140;
    SetData = TestSetData();
    CduData = TestCduData();
    aircraft = TestAircraft();
    plan.FlightLegs = TestPlan();
    // Stands for an earlier run. The test of a first run sets it back to 0.
    predictions.PrevRunDist = 400;
  }
  ~Predictions() { Forget(); }

  static void Forget() {
    ForgetState();
    runs = {};
    side = otherSide = {};
    SetData = {};
    CduData = {};
    unitRecorder = {};
    planCounters.clear();
  }

  static List<LegRec> Published(const char* name) { return UnpackAll<LegRec>(ReadBytes(settings.DataDir + name)); }
  static std::vector<std::string> Lines(const std::string& path) {
    std::vector<std::string> lines;
    platform::TextIn file;
    std::string line;
    if (file.Open(path)) {
      while (file.Line(line)) lines.push_back(line);
    }
    return lines;
  }

  // Runs the edit while the next run lets events run.
  void DuringRun(std::function<void()> edit) {
    // The timer switches itself off before it makes the edit, so the edit happens once, however
    // often the run lets events run.
    event_ = std::make_unique<platform::Timer>([this, edit] {
      event_->Enable(false);
      edit();
    });
    event_->Interval(1);
    event_->Enable(true);
    // Longer than the interval of 1, so the timer is already due when the run first lets events
    // run.
    platform::Hold(2);
  }

  platform::TestFolder folder_;
  std::unique_ptr<platform::Timer> event_;
};

TEST_F(Predictions, HandTheResultsToThePlanThePagesAndTheDisplays) {
  aircraft.SimTime = 36000;
  // With a page set, the run draws it again. Tests that leave the name empty find no ShowPage
  // among the recorded calls.
  side.CurrentPage = "DATA";
  CalcPredictions();

  EXPECT_EQ(plan.FlightLegs[2].Alt, 33000);
  EXPECT_EQ(plan.FlightLegs[2].Code, kLegFromDatabase);
  EXPECT_EQ(predictions.PublishedPseudoLegs[3].Ident, "(T/D)");
  EXPECT_EQ(predictions.PubTodLat, predictions.PublishedPseudoLegs[3].Lat);
  EXPECT_EQ(runs.Memory.PredMaxAlt, 33000);
  EXPECT_EQ(runs.PredTimeBase, 36000);

  const List<LegRec> path = Published("pfd.pln");
  EXPECT_EQ(path[0].Ident, " RWY09");
  EXPECT_EQ(path[path.Last()].Ident, " RWY");
  EXPECT_FALSE(platform::Length("Shared\\pfd.plt") >= 0);
  EXPECT_THAT(planCounters, ElementsAre(3));
  EXPECT_THAT(unitRecorder.calls, ElementsAre("RemoveMsg 22", "ShowPage DATA"));
  EXPECT_FALSE(runs.PredBusy);
  EXPECT_FALSE(predictions.CalcIng);
}

TEST_F(Predictions, RunOneAtATime) {
  // Stands for a call made by an event during a run. The missing counter and file show that it
  // returned before publishing.
  runs.PredBusy = true;
  CalcPredictions();
  EXPECT_THAT(planCounters, ElementsAre());
  EXPECT_EQ(platform::Length("routeout.xml"), -1);
}

TEST_F(Predictions, AFirstRunWithoutATopOfDescentAsksForAnother) {
  predictions.PrevRunDist = 0;
  flight.FlightPhase = kDescentPhase;
  CalcPredictions();
  EXPECT_EQ(predictions.RerunCount, 2);
  // The count of 2 outlives the first call, so a run that only publishes a modification has
  // something to clear.
  unitRecorder.modificationPending = true;
  CalcPredictions();
  EXPECT_EQ(predictions.RerunCount, 0);  // or the background cycle would publish the plan in every tick
}

struct Edit {
  const char* what;
  std::function<void()> change;
};

// The event packs the plan right after its change, and the plan must still equal that copy byte
// for byte after the run. A single predicted value written into it would fail.
TEST_F(Predictions, NeverUndoAnEditMadeMeanwhile) {
  // Several edits keep the number of legs, so a run that compared only the lengths would miss
  // them.
  const Edit edits[] = {
      {"a constraint", [] { plan.FlightLegs[3].AltCstr = -20000; }},
      {"a speed", [] { plan.FlightLegs[2].Speed = -260; }},
      {"another waypoint in the same place",
       [] {
         plan.FlightLegs[2] = TestLeg({"NEW", 51, 11});
       }},
      {"a waypoint less", [] { plan.FlightLegs.Remove(2); }},
      {"another plan of the same length",
       [] {
         for (LegRec& leg : plan.FlightLegs) leg = TestLeg({"OTHER", 10, 10});
       }},
      {"no plan at all", [] { plan.FlightLegs.Clear(); }},
  };
  for (const Edit& edit : edits) {
    SCOPED_TRACE(edit.what);
    plan.FlightLegs = TestPlan();
    std::string edited;
    DuringRun([&] {
      edit.change();
      edited = PackAll(plan.FlightLegs);
    });
    CalcPredictions();
    // Fails if the event never came, which would make the comparison worthless. A plan without
    // legs packs to some bytes too.
    ASSERT_FALSE(edited.empty());
    EXPECT_EQ(PackAll(plan.FlightLegs), edited);
  }
}

// The first run leaves results behind. The later runs stop early and must not put those into the
// plan that has meanwhile replaced the one they belong to.
TEST_F(Predictions, ARunThatStopsEarlyKeepsNewPlansAsTheyAre) {
  CalcPredictions();
  plan.FlightLegs = TestPlan();
  plan.FlightLegs[2].Ident = "NEW";
  plan.RouteLoading = true;
  const std::string planned = PackAll(plan.FlightLegs);
  CalcPredictions();
  EXPECT_EQ(PackAll(plan.FlightLegs), planned);

  plan.RouteLoading = false;
  plan.FlightLegs[3].Lat = -99;  // a leg without a position
  CalcPredictions();
  EXPECT_EQ(plan.FlightLegs[2].Ident, "NEW");
  EXPECT_THAT(planCounters, ElementsAre(3, 3));  // not told again
}

TEST_F(Predictions, AnEmptyPlanPublishesOneRecordThatSaysSo) {
  plan.FlightLegs.Clear();
  CalcPredictions();
  // 33 + 8 + 78 = 119 bytes, the length of one packed leg record.
  const std::string expected = std::string(33, '\0') + "(NONE)  " + std::string(78, '\0');
  EXPECT_EQ(ReadBytes("Shared\\pfd.pln"), expected);
}

TEST_F(Predictions, APendingModificationIsPublishedAsTheTemporaryPlan) {
  plan.FlightLegs.Insert(3, TestLeg({"\b\b\b\b\b", 50, 12}));
  plan.FlightLegs[4].Code = kLegHold;
  flight.HoldData.Turn = "L";
  flight.HoldData.InboundCourse = 270;
  flight.HoldData.LegTime = 1.5;
  SetData.ActiveLeg = 2;
  unitRecorder.modificationPending = true;
  CalcPredictions();

  // Twice the origin, element 0, WPB, the hold, WPD and the destination; neither WPA, which is passed, nor the gap.
  const List<LegRec> planned = Published("tmp.pln");
  std::string idents;
  for (int i = 0; i <= planned.Last(); ++i) idents += planned[i].Ident.Str() + " ";
  EXPECT_EQ(idents, "AAAA AAAA AAAA WPB /H/L WPD BBBB ");
  // Both course fields of the hold carry the reverse of its inbound course, 270 - 180 = 90, and
  // CumDist carries LegTime.
  EXPECT_EQ(planned[4].Heading, 90);
  EXPECT_EQ(planned[4].InbdCourse, 90);
  EXPECT_EQ(planned[4].CumDist, 1.5);
  EXPECT_EQ(platform::Length("Shared\\pfd.pln"), -1);
  EXPECT_THAT(planCounters, ElementsAre(3, 3));

  unitRecorder.modificationPending = false;
  CalcPredictions();
  EXPECT_EQ(platform::Length("Shared\\tmp.pln"), -1);
}

TEST_F(Predictions, TheSecondaryPlanIsPublishedWhileEitherSideShowsIt) {
  plan.SecLegs = TestLegs({{"SECA", 48, 9}, {"\b\b\b\b\b", 0, 0}, {"SECB", 48, 10}});
  plan.SecSetData.OrigIcao = "CCCC";
  otherSide.ShowSecondary = true;
  CalcPredictions();
  const List<LegRec> planned = Published("sec.pln");
  // Records 0 to 2 are CCCC, 3 is SECA, 4 the gap and 5 SECB. The temporary plan, in contrast,
  // drops its gap.
  EXPECT_EQ(planned.Last(), 5);  // CCCC three times, and the gap stays
  EXPECT_EQ(planned[2].Ident, "CCCC");
  EXPECT_EQ(planned[5].Ident, "SECB");
  EXPECT_THAT(planCounters, ElementsAre(4));

  otherSide.ShowSecondary = false;
  CalcPredictions();
  EXPECT_EQ(platform::Length("Shared\\sec.pln"), -1);
}

TEST_F(Predictions, NoPublishedFileTellsWhichPartsShareAFix) {
  plan.FlightLegs.Resize(3);  // the path of a short plan begins with the leg before the active one
  SetData.ActiveLeg = 2;
  for (LegRec& leg : plan.FlightLegs) SetParts(leg, {Part::star, Part::route});
  plan.SecLegs = plan.MissedLegs = plan.FlightLegs;
  screen.MissedAppShown = otherSide.ShowSecondary = true;
  // Two runs are needed, since a pending modification is published instead of the plan in use:
  // this one writes "pfd.pln", the next one "tmp.pln".
  CalcPredictions();
  EXPECT_THAT(PartsOf(plan.FlightLegs[2]), Contains(Part::route)) << "the plan itself keeps them";
  unitRecorder.modificationPending = true;
  CalcPredictions();

  for (const char* name : {"pfd.pln", "sec.pln", "tmp.pln"}) {
    const List<LegRec> records = Published(name);
    ASSERT_FALSE(records.Empty()) << name;
    int noted = 0;
    for (int i = 0; i <= records.Last(); ++i) noted += !records[i].Spare.Blank();
    EXPECT_EQ(noted, 0) << name;
  }
}

TEST_F(Predictions, ASharedFolderOutOfReachIsReportedUntilItIsBack) {
  settings.DataDir = "\\\\NOBODY\\Shared\\";
  CalcPredictions();
  EXPECT_THAT(unitRecorder.calls, ElementsAre("AddMsg 22 1"));
  EXPECT_THAT(planCounters, ElementsAre(3));
  EXPECT_EQ(plan.FlightLegs[2].Alt, 33000);

  settings.DataDir = "Shared\\";
  CalcPredictions();
  EXPECT_THAT(unitRecorder.calls, ElementsAre("AddMsg 22 1", "RemoveMsg 22"));
}

TEST_F(Predictions, APathThatIsTooLargeIsNotPublished) {
  // One byte below 2000000 is still published, 2000000 itself is refused. The refused path leaves
  // the shared file as it was, at 1999999 bytes.
  WritePathFile(std::string(1999999, 'x'));
  EXPECT_EQ(PublishPath(), Published::yes);
  WritePathFile(std::string(2000000, 'x'));
  EXPECT_EQ(PublishPath(), Published::tooLarge);
  EXPECT_EQ(platform::Length("Shared\\pfd.pln"), 1999999);
}

// A display program reads all the time while runs of different lengths publish.
TEST_F(Predictions, AReaderNeverSeesHalfAFile) {
  // Puts the three files in place before the reader starts, since a file that cannot be opened
  // reads as empty text and counts as a half.
  CalcPredictions();
  std::atomic<bool> over = false;
  std::atomic<int> halves = 0, reads = 0;
  std::thread reader([&] {
    const auto read = [](const char* name) {
      std::ifstream file(name, std::ios::binary);
      return (std::stringstream() << file.rdbuf()).str();
    };
    while (!over) {
      const std::string path = read("Shared/pfd.pln"), route = read("Shared/route.bin"),
                        xml = read("Shared/routeout.xml");
      // A whole path consists of at least two records of 119 bytes with the destination in the
      // last. The length is tested first, because the subtraction would wrap round for a shorter
      // text.
      const bool whole =
          path.size() % 119 == 0 && path.size() > 119 && path.find("BBBB09", path.size() - 119) != path.npos;
      if (!whole || !route.ends_with("z\r\n") || !xml.ends_with("</orvane>\r\n")) ++halves;
      ++reads;
    }
  });
  for (int i = 0; i < 30; ++i) {
    // The active leg goes through 1, 2 and 3, so files of different lengths replace each other and
    // leftovers of a longer one would show.
    SetData.ActiveLeg = static_cast<int16_t>(1 + i % 3);
    CalcPredictions();
  }
  over = true;
  reader.join();
  EXPECT_EQ(halves, 0);
  // Without at least one read the count of halves would prove nothing.
  EXPECT_GT(reads, 0);
}

TEST_F(Predictions, TheRouteTextsListTheRemainingLegs) {
  aircraft.SimTime = 36000;
  SetData.FlightNumber = "DLH123";
  CduData.V1Entry = -140;
  SetData.ActiveLeg = 4;
  CalcPredictions();
  // Set after the run, which stores its own times. Eta counts in steps of 10 seconds: 36000 + 10 *
  // 360 = 39600 seconds, or 11:00, printed as 1100.0z.
  plan.FlightLegs[4].Eta = 360;  // an hour
  plan.FlightLegs[4].Speed = -250;
  WriteRouteTexts();

  const std::vector<std::string> route = Lines("Shared\\route.bin");
  // Six lines of head, five of flight data as the coroute line is left out, five for the runways,
  // and two legs from the active one on.
  ASSERT_EQ(route.size(), 18u);
  EXPECT_EQ(route[1], "v1=-140");
  EXPECT_EQ(route[2], "vr= 0");
  EXPECT_EQ(route[5], "AAAABBBB");
  EXPECT_EQ(route[6], "crzalt= 33000");
  EXPECT_EQ(route[8], "callsign=DLH123    ");
  EXPECT_EQ(route[12], "N50 00.0 E008 00.0");
  EXPECT_EQ(route[15], "[routelist]");
  EXPECT_EQ(route[16].substr(0, 31), "WPD     ,N50 00.0, E015 00.0, 0");

  const std::vector<std::string> out = Lines("Shared\\outroute.bin");
  // After 6 + 5 lines without flight data the legs begin at index 11, here with the origin instead
  // of the active leg.
  EXPECT_THAT(out[11], testing::StartsWith("AAAA09  ,"));
  EXPECT_THAT(
      out,
      Contains(testing::MatchesRegex("WPD     , 50.0000000,  015.0000000, 090.0, 0..[0-9].., 1100.0z, 00250, 06000")));
}

TEST_F(Predictions, TheFlightLogTellsHowTheRunWent) {
  settings.FlightPathLog = true;
  CalcPredictions();
  const std::vector<std::string> log = Lines("CduLog.Txt");
  ASSERT_GT(log.size(), 100u);
  EXPECT_EQ(log[0], "CLBSPE 290 ");
  EXPECT_EQ(log[2], "CLBMCH .78 ");
  EXPECT_EQ(log[4], "MAXALT");
  EXPECT_EQ(log[12], "WPA     50.0000 009.0000 000/00000");
  EXPECT_EQ(log[15], "WPD     50.0000 015.0000 000/-06000");
  EXPECT_THAT(log[20], testing::EndsWith("AAAA    "));
  EXPECT_THAT(log, Contains(HasSubstr("RIAS250 SPE250 ")));
  EXPECT_THAT(log[log.size() - 2], testing::EndsWith("BBBB    "));
}

TEST_F(Predictions, TheXmlFilesComeInTwoForms) {
  CduData.CostIndex = 35 + 1;
  SetData.DestIcao = "\b\b\b\b";
  plan.FlightLegs[1].Speed = -250;
  plan.FlightLegs[1].AltCstr = -5000;
  CalcPredictions();
  // The first form is read from its second copy, whose name ends in A, the other from the copy
  // with the plain name.
  const std::vector<std::string> quoted = Lines("Shared\\routeoutA.xml"), elements = Lines("Shared\\routexml.xml");
  EXPECT_THAT(quoted, Contains("      <clbmach=\".78\">"));
  EXPECT_THAT(quoted, Contains("      <title=\"$NDEF\">"));
  EXPECT_THAT(quoted, Contains("      <callsign>"));
  EXPECT_THAT(elements, Contains("      <costindex>35</costindex>"));
  EXPECT_THAT(elements, Contains("         <airport>----</airport>"));
  EXPECT_THAT(elements, Contains("         <lat>50.3000000</lat>"));
  EXPECT_THAT(elements, Contains("         <alt_constraint>5000.0</alt_constraint>"));
  EXPECT_THAT(elements, Contains("         <spd_constraint>250.0</spd_constraint>"));
  EXPECT_THAT(elements, Not(Contains(HasSubstr("\b"))));
}

}  // namespace
