// One pilot sets a flight up in every way there is, ends the program and starts it again.
#include <filesystem>

#include "mcdu/common/files/record_files.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "tests/system/system_pages.h"

namespace {

using testing::ContainsRegex;
using testing::HasSubstr;
using testing::StartsWith;

// Takes one pilot through company routes, route searches, presets, exported plans, a change of
// airport, typed legs and a replayed session. All of this happens in Prepare, in a run that ends
// before the unit under test starts; the test at the end then checks what the new start brings
// back. The steps depend on their order: the searched route is what gets saved, the saved files
// are what gets loaded, and the preset TRIP1 brings the aircraft back from Zurich. A step moved or
// left out therefore changes what later ones find.
constexpr char kToZurich[] = "(1200) DF401 ANEKI HERBI NATOR RILAX LSZH ";
constexpr char kToVienna[] = "SULUS WUR OSPUL DKB WLD OTT CHIEM SBG MATIG LNZ ABLOM LOWW ";

class SetupWalk : public SystemPages {
 protected:
  void Prepare() override {
    platform::ReadMappings("platform.txt");
    start.folder = "C:\\SIM\\";
    start.airports = {{50.0333, 8.5706, 364}, {47.4581, 8.5480, 1416}};
    SessionBefore([] {});  // the first start has no shared folder
    SessionBefore([this] {
      Pass(30);
      LoadCompanyRoute();
      FindRoutes();
      SaveInEveryForm();
      LoadWhatWasSaved();
      GoToZurichAndBack();
      TypeRows();
      ReplaySession();
      ChangeUnitAndType();
    });
  }

  void SystemMenu(std::initializer_list<const char*> keys) {
    // One press need not lead to the menu with SETTINGS, so the key is pressed until it shows. The
    // limit of four keeps a unit that never shows it from hanging the test.
    for (int presses = 0; presses < 4 && Right(4) != "SETTINGS>"; ++presses) Press("MCDU MENU");
    Keys(keys);
  }

  void Presets(std::initializer_list<const char*> keys) {
    for (int presses = 0; presses < 2 && Title() != "PRESETS"; ++presses) Press("INIT");
    Keys(keys);
  }

  void EmptyFromTo() {
    if (!Scratchpad().empty()) Press("CLR");  // the reminder to align the IRS
    // CLR deletes a field only if it is first written into an empty scratchpad. With a message
    // there, it would merely remove the message, which is why the line above presses it once more
    // in that case.
    Keys({"CLR", "R1"});
  }

  // The shared folder moves when the simulator's own one is found.
  static std::string Shared(const std::string& name) { return ReadBytes(settings.DataDir + name); }

  // All of the plan as F-PLN lists it.
  std::string FlightPlanPage() {
    Press("F-PLN");
    std::string shown;
    // The 16 screens overlap, so the same line can appear many times in the result. It serves to
    // look for a piece of text, not to count or compare.
    for (int line = 0; line < 16; ++line) shown += Screen(), Press("DOWN");
    return shown;
  }

  void LoadCompanyRoute() {
    Press("INIT"), Press("CLR"), Enter("EDDFLSZH1", "L1"), Pass(2);
    EXPECT_EQ(Left(1) + " " + Right(1) + Scratchpad(), "EDDFLSZH1 EDDF/LSZH");
    Press("F-PLN");
    EXPECT_EQ(Plan(), kToZurich);

    Press("INIT"), Enter("EDDFXXXX9", "L1");
    EXPECT_THAT(Scratchpad(), HasSubstr("ROUTE NOT FOUND"));
    // The size before the second load marks where its lines begin, so that those of the first
    // route are not counted.
    const size_t logged = ReadFile("routecomment.log").size();
    Press("CLR"), Enter("TEST", "L1"), Pass(2);
    EXPECT_THAT(ReadFile("routecomment.log").substr(logged), ContainsRegex("(rte: .*){5}"));
    EXPECT_EQ(Right(1) + Plan(), std::string("EDDF/LSZH") + kToZurich);
  }

  void FindRoutes() {
    EmptyFromTo(), Enter("EDDF/LOWW", "R1"), Press("L1"), Pass(2);
    EXPECT_EQ(Left(1), "EDDFLOWW0A");
    Press("F-PLN");
    EXPECT_EQ(Plan(), kToVienna);

    Press("INIT"), Enter("350", "L6"), Enter("30", "L5"), Enter("EDDM", "L2");
    EXPECT_THAT(Screen(), HasSubstr("CHIEM"));
    Press("R6"), Pass(15);
    EXPECT_EQ(plan.AltnLegs[1].Ident.Str() + plan.AltnLegs[plan.AltnLegs.Last()].Ident.Str(), "ABLOMCHIEM");
    // Behind the two head lines come twelve rows of 64 characters, as many as there are idents in
    // kToVienna, and nothing after them.
    EXPECT_THAT(Shared("plan.bin"), ContainsRegex("^EDDF DCT SULUS UZ669[^\r]*\r\nID [^\r]*\r\n([^\r]{64}\r\n){12}$"));
  }

  void SaveInEveryForm() {
    Presets({}), Enter("TRIP1", "L1");
    EXPECT_NE(ReadFile("Presets/TRIP1.preset"), "");
    EXPECT_EQ(Shared("presets.bin"), "TRIP1/EDDF LOWW\r\n");
    Enter("A/B", "L1");
    EXPECT_EQ(Scratchpad(), "NOT ALLOWED");
    // The refused name must leave no file behind, so TRIP1 is still the only one.
    EXPECT_EQ(platform::List("Presets\\*.*").size(), 1u);

    Keys({"R4", "L1"});
    EXPECT_EQ(Title(), "INIT");
    Presets({"R4", "L4"}), Presets({"R4", "L5"});
    for (const char* file : {"routes/EDDFLOWW0A.cfp", "1qxflight.sbp", "simpc/fsplans/1qxflight000.PLN"}) {
      EXPECT_THAT(ReadFile(file), HasSubstr("MATIG")) << file;
    }
  }

  void LoadWhatWasSaved() {
    Presets({"R4", "R1"});
    EXPECT_EQ(Plan(), "");
    Press("L1");
    EXPECT_EQ(Title() + Left(1), "CO ROUTE<EDDFLOWW0A");
    Press("L1"), Pass(2);
    EXPECT_EQ(Plan(), kToVienna);
    EXPECT_EQ(plan.FlightLegs[SetData.ActiveLeg].Ident, "SULUS");

    // Sets the time of the Zurich plan relative to now. One hour old, it loses to the flight just
    // exported and Vienna is loaded; with -1 it lies an hour ahead, counts as the newest and is
    // loaded instead.
    const auto age = [this](int hours) {
      std::filesystem::last_write_time(folder.Path() / "simpc/fsplans/EDDFLSZH.pln",
                                       std::filesystem::file_time_type::clock::now() - std::chrono::hours(hours));
    };
    age(1), Presets({"R4", "R4"}), Pass(15);
    EXPECT_EQ(Right(1) + Left(6).substr(0, 5) + Plan(), std::string("EDDF/LOWWFL350") + kToVienna);
    Press("NEXT PAGE"), Enter("115", "R1"), Pass(15);  // F-PLN shows no prediction without a weight
    EXPECT_THAT(FlightPlanPage(), HasSubstr("T/D"));
    age(-1), Presets({"R4", "R4"}), Pass(2);
    EXPECT_EQ(Right(1) + Plan(), "EDDF/LSZHANEKI NATOR LSZH ");
  }

  void GoToZurichAndBack() {
    SystemMenu({"R2"});
    EXPECT_EQ(Left(2), "EDDF");
    Press("R5"), Enter("LSZH", "L1"), Press("L3");
    EXPECT_EQ(Left(1) + Left(6) + Right(1), "< 16< 28");
    Keys({"L1", "R6"}), Pass(1);
    EXPECT_NEAR(standIn->Latitude(), 47.4731, 2e-4);
    EXPECT_NEAR(standIn->Heading(), 155, 1);
    EXPECT_TRUE(standIn->OnGround());
    Press("L6");
    EXPECT_EQ(Left(2), "LSZH");

    Presets({"R2", "R1", "L1"}), Pass(2);
    EXPECT_THAT(Right(1) + Left(2) + Left(5) + Left(6), ContainsRegex("^EDDF/LOWW.*EDDM.*30FL350"));
    EXPECT_EQ(Plan(), kToVienna);
    // The preset holds the place of the aircraft too: it stands again where the run began, not in
    // Zurich.
    EXPECT_NEAR(standIn->Latitude(), start.latitude, 1e-4);
    EXPECT_TRUE(standIn->OnGround());
    EXPECT_EQ(Word(0x0264), 1);
    server->Put<int16_t>(0x0262, 0);
  }

  void TypeRows() {
    EmptyFromTo(), Enter("EDDF/LSZH", "R1");
    SystemMenu({"R2", "R6"});
    EXPECT_EQ(Title(), "POS");
    // An airway and its end, joined by a dot, bring the waypoints between: from ANEKI along UY163
    // to NATOR adds HERBI.
    Enter("ANEKI", "R4"), Enter("UY163.NATOR", "L5"), Press("F-PLN"), Pass(2);
    EXPECT_EQ(Plan(), "ANEKI HERBI NATOR LSZH ");
  }

  void ReplaySession() {
    WriteBytes(settings.DataDir + "session.bin",
               "FROM=EDDF\r\nTO=EDDM\r\nFLTNBR=XY123\r\nCI=40\r\nCRZFL=240\r\nV1=140\r\nVR=143\r\nV2=147\r\n");
    server->Put<int16_t>(0x5432, 5001), Pass(10);
    Press("INIT");
    // The fields are joined without a gap: EDDF/EDDM, XY123, 40 and FL240.
    EXPECT_THAT(Right(1) + Left(3) + Left(5) + Left(6), StartsWith("EDDF/EDDMXY12340FL240"));
    Press("PERF");
    EXPECT_THAT(Left(1) + "|" + Left(2) + "|" + Left(3), ContainsRegex("^140[^|]*\\|143[^|]*\\|147"));
    // Nothing is left to read in either file, so the same session cannot be replayed a second
    // time.
    EXPECT_EQ(Shared("session.bin") + ReadFile("session.txt"), "");
  }

  void ChangeUnitAndType() {
    SystemMenu({"R4"});
    EXPECT_EQ(Right(2), "LBS>");
    Keys({"R2", "L6", "R1", "L6", "L2"});
    EXPECT_EQ(Title(), "ORVANE 190");
  }
};

TEST_F(SetupWalk, FromACompanyRouteToTheNextStart) {
  Pass(30), Press("INIT");
  EXPECT_EQ(Right(1) + Plan(), "EDDF/EDDM--- EDDM ");
  Presets({});
  EXPECT_EQ(Right(2), "ON>");
  Press("R1");
  EXPECT_EQ(Left(1), "{TRIP1");
  SystemMenu({"R4"});
  // The page said LBS> before R2 was pressed in the last run, so the change of unit was saved.
  EXPECT_EQ(Right(2), "KGS>");
  Keys({"L6", "R1"});
  EXPECT_EQ(Title(), "ORVANE 190");
}

}  // namespace
