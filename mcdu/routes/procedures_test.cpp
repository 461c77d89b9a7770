/*
 * Runs the readers of the procedure files on small files and compares what they leave in the lists
 * of `routes`. A test sets the airport and runway in SetData, writes its files, calls a Preload or
 * Load function and reads the lists back, mostly flattened to one string. SetData and `routes` are
 * global, so SetUp resets them, and within a test they carry over from one call to the next.
 */
#include "mcdu/routes/procedures.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <iterator>

#include "mcdu/routes/procedure_fixes.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/test_folder.h"
#include "tests/fresh_state.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class ProcedureFiles : public testing::Test {
 protected:
  // The folder is a member and thus exists before this runs, so the current folder is asked for
  // afterwards. One airport serves as origin and destination, so that the SID, STAR and approach
  // readers find the same section.
  void SetUp() override {
    ForgetState();
    navdata.NavDir = platform::CurrentFolder() + "\\";
    SetData = {};
    SetData.OrigIcao = SetData.DestIcao = "EXXA";
  }

  // Opening the file empties it, so a second Write of a name replaces the first. Binary mode keeps
  // the explicit CR LF from being translated once more.
  static void Write(const char* name, const std::string& text) {
    std::ofstream file(name, std::ios::binary);
    for (const char c : text) file << (c == '\n' ? "\r\n" : std::string(1, c));
  }
  // Legs are left out and need a check of their own. An empty list gives "".
  static std::string Listed(const List<ProcRec>& list) {  // "ABC1A/25L ABC1B/ALL "
    std::string text;
    for (const ProcRec& entry : list) text += entry.Name.Str() + "/" + entry.Runway.Str() + " ";
    return text;
  }
  // Joins the files of the folder whose names do not end in "data.txt", so that rewriting
  // siddata.txt cannot pass for a new trace. A name such as siddata2.txt would be counted.
  std::string Traced() const {
    std::string text;
    for (const auto& file : std::filesystem::directory_iterator(folder.Path())) {
      std::ifstream in(file.path());
      if (!file.path().filename().string().ends_with("data.txt")) text.append(std::istreambuf_iterator<char>(in), {});
    }
    return text;
  }

  platform::TestFolder folder;
};

TEST_F(ProcedureFiles, TheRunwayNarrowsTheSids) {
  // Just TWO1A and BOTH1 may come from this file: a header with a blank or a letter beside it does
  // not count, and neither does a second section of the airport.
  Write("siddata.txt",
        "[EXXA] \nNOT1 ALL\n1>   X\nA[EXXA]\nNOT2 ALL\n1>   X\n[EXXA]\nTWO1A RW25L\n1>   A\nTWO1A RW07\n4>   B\n"
        "BOTH1 RW25B\n3>   C\nTWO1A DEFGH\n1>   DEFGH\n[EXXB]\nNOT3 ALL\n1>   X\n[EXXA]\nNOT4 ALL\n1>   X\n");
  // The second file adds to the first. LAST1 has no runway in its header and gets 25R from its leg
  // line, which ends without a line break.
  Write("siddata2.txt", "[EXXA]\nANY1 ALL\n1>   D\nNUM1 RW25\n1>   E\nLAST1 \n5>   F RW25R");
  // For 25L, the entries for ALL, 25B, 25 and 25L remain and are listed with 25L itself; LAST1/25R
  // drops out. Without a runway TWO1A stands there once, with kSidBit once for each of its two
  // runways.
  const struct {
    const char* runway;
    int16_t flags;
    const char* sids;
  } cases[] = {
      {"", 0, "ANY1/ALL BOTH1/25B LAST1/25R NUM1/25 TWO1A/25L "},
      {"25L", 0, "ANY1/25L BOTH1/25L NUM1/25L TWO1A/25L "},
      {"25R", 0, "ANY1/25R BOTH1/25R LAST1/25R NUM1/25R "},
      {"07", 0, "ANY1/07 TWO1A/07 "},
      {"", kSidBit, "ANY1/ALL BOTH1/25B LAST1/25R NUM1/25 TWO1A/25L TWO1A/07 "},
  };
  for (const auto& [runway, flags, sids] : cases) {
    SetData.OrigRwy = runway;
    SetData.ProcFlags = flags;
    PreloadSID();
    EXPECT_EQ(Listed(routes.ProcList), sids) << runway;
    EXPECT_EQ(Listed(routes.ProcTransList), "TWO1A/DEFGH ");
  }
  // The file has "1>" before this transition; the reader changes the number to 3.
  EXPECT_EQ(routes.ProcTransList[1].Legs, "3>   DEFGH");

  SetData.OrigIcao = "EXXC";
  PreloadSID();
  EXPECT_EQ(Listed(routes.ProcListAll) + Listed(routes.ProcTransAll), "") << "those of another airport";
}

TEST_F(ProcedureFiles, TheRunwayNarrowsTheStarsAndLeavesTheirTransitions) {
  // The transition GONE is left out, as its own leg line does not contain that fix.
  Write("stardata.txt",
        "[EXXA]\nONE1A RW07\n1>   EAST\nONE1A RW25B\n1>   WEST\nONE1A BUBLI\n2>   BUBLI A\nONE1A KO\n2>   KO A\n"
        "ONE1A GONE\n2>   B A\nANY1B\n1>   C\nSEVEN2A\n1>   D\n");
  SetData.DestRwy = "25R";
  preloadSTAR();
  EXPECT_EQ(Listed(routes.ProcListAll), "ANY1B/ALL ONE1A/25R ");
  EXPECT_EQ(Listed(routes.ProcTransAll), "ONE1A/BUBLI ONE1A/KO ");

  SetData.SidTrans = "DEFGH";
  SetData.ProcFlags = kSidBit;
  preloadSTAR();
  EXPECT_THAT(Listed(routes.ProcTransAll), HasSubstr("SEVEN2AALL/$$$"));
  ASSERT_EQ(routes.ProcListAll.Last(), 3) << "all runways";
  // Entries 2 and 3 are ONE1A for 07 and for 25B. Both lead to the legs of 25B, because DestRwy is
  // still 25R.
  for (const int listed : {2, 3}) EXPECT_EQ(StarForArrivalRunway(routes.ProcListAll[listed]).Legs, "1>   WEST");
}

// The runway fix goes before the first "&O" or "+", or else by the altitudes: between FGHIJ and
// its @02000 in the fifth case. An approach where no place is found is dropped, and so is one
// whose legs begin with the hold. VORA names no runway and stays as it is.
TEST_F(ProcedureFiles, AnApproachGetsItsRunwayFixOrIsLeftOut) {
  const struct {
    const char *header, *legs, *completed;
  } cases[] = {
      {"ils25-rw25", "1> abc rw25 def", "1> ABC RW25 DEF"},
      {"ILS25 RW25", "1> ABC + DEF", nullptr},
      {"VOR25 RW25", "1> ABC &O DEF &&O GHI", "1> ABC RW25 &O DEF &&O GHI"},
      {"VOR25 RW25", "1> ABC DEF + GHI", "1> ABC DEF RW25 + GHI"},
      {"VOR25 RW25", "1> ABCDE @03000 FGHIJ @02000 K @00000 .HLD", "1> ABCDE @03000 FGHIJ RW25 @02000 K @00000 .HLD"},
      {"VOR25 RW25", "1> ABCDE @03000", nullptr},
      {"VOR25 RW25", "1>   .HLD RW25", nullptr},
      {"VORA", "1> ABC RW25", "1> ABC RW25"},
  };
  for (const auto& [header, legs, completed] : cases) {
    Write("appdata.txt", std::string("[exxa]\n") + header + "\n" + legs + "\n");
    PreloadAPP();
    ASSERT_EQ(routes.ApprListAll.Last(), completed ? 1 : 0) << legs;
    // Element 1 is read even when the list is empty, and must then be blank.
    EXPECT_EQ(routes.ApprListAll[1].Legs.Trim(), completed ? completed : "");
  }
}

// The via ABC stands before the approach of the same name, so a search by name alone would return
// the wrong entry. The second file has no section for EXXA and must not empty the lists.
TEST_F(ProcedureFiles, ViasOutliveASecondFileAndAreNeverTakenForTheApproach) {
  Write("appdata.txt", "[EXXA]\nVOR25 ABC\n2>   ABC + DEF\nVOR25 RW25\n1>   DEF + GHI\nVOR25 JKL\n2> JKL DEF\n");
  Write("appdata2.txt", "[EXXB]\n");
  PreloadAPP();
  EXPECT_EQ(FindApproach("VOR25")->Legs, "1>   DEF RW25 + GHI");
  std::vector<std::string> vias;
  for (const ProcRec& via : ViasOf("VOR25")) vias.push_back(ViaName(via));
  EXPECT_THAT(vias, ElementsAre("ABC", "JKL"));
}

TEST_F(ProcedureFiles, TheRouteFinderLearnsWhereProceduresEndAndBegin) {
  // Both procedures end at GHI, which is to be listed once. Speeds, altitudes, brackets and the
  // hold are no fixes, so the first one starts at ABC.
  const std::string section = "[EXXA]\nA ALL\n1> (500) ABC DEF/250 GHI @FL100 &O (MANUAL)\nB ALL\n1>   JKL GHI .HLD\n";
  const auto all = [](const List<std::string>& list) { return std::vector(list.begin(), list.end()); };
  Write("siddata.txt", section);
  LoadSids("EXXA");
  EXPECT_THAT(all(routes.DepartureFixes), ElementsAre("GHI"));

  Write("appdata.txt", "[EXXA]\nILS25 RW25\n1>   FINAL RW25\n");
  LoadStars("EXXA");
  EXPECT_TRUE(routes.ArrivalFixes.Empty()) << "no file of STARs";
  // A section without STARs gives no fixes, whereas an airport without a section falls back on the
  // first fix of its approaches.
  const std::pair<std::string, std::vector<std::string>> cases[] = {
      {section, {"ABC", "JKL"}}, {"[EXXA]\n[EXXB]\n", {}}, {"[EXXB]\n", {"FINAL"}}};
  for (const auto& [stars, fixes] : cases) {
    Write("stardata.txt", stars);
    LoadStars("EXXA");
    EXPECT_EQ(all(routes.ArrivalFixes), fixes) << stars;
  }
}

TEST_F(ProcedureFiles, AMissingFileIsTracedAndNotCreated) {
  PreloadSID();
  LoadSids("EXXA");
  EXPECT_TRUE(routes.ProcList.Empty());
  EXPECT_TRUE(platform::List("*data*.txt").empty());
  EXPECT_THAT(Traced(), HasSubstr("siddata*.txt"));
}

TEST_F(ProcedureFiles, ALostLineCostsItsEntryAlone) {
  // In turn: a header without legs, legs without a header, a header cut off by the next section,
  // and one cut off by the end of the file. GOOD must survive, and NOT must not slip in from EXXB.
  for (const char* text :
       {"[EXXA]\nLOST ALL\nGOOD ALL\n1>   A\n[EXXB]\nNOT ALL\n1>   X\n",
        "[EXXA]\n1>   X\nGOOD ALL\n1>   A\n[EXXB]\nNOT ALL\n1>   X\n",
        "[EXXA]\nGOOD ALL\n1>   A\nLOST ALL\n[EXXB]\nNOT ALL\n1>   X\n", "[EXXA]\nGOOD ALL\n1>   A\nLO"}) {
    Write("siddata.txt", text);
    const size_t traced = Traced().size();
    PreloadSID();
    EXPECT_EQ(Listed(routes.ProcList), "GOOD/ALL ") << text;
    EXPECT_GT(Traced().size(), traced) << text;
  }
}

}  // namespace
