/*
 * Checks the validity texts and the indexes on a few handmade records in navdata. Each test first
 * resets the shared state, then fills Navaids, calls the function and compares what it left in
 * navdata.
 */
#include "mcdu/lifecycle/database.h"

#include <gmock/gmock.h>

#include <vector>

#include "mcdu/state/navdata.h"
#include "mcdu/state/settings.h"
#include "tests/fresh_state.h"

namespace {

using testing::ElementsAre;

NavaidRec Navaid(const char* kind, const char* ident) {
  NavaidRec record;
  record.Kind = kind;
  record.Ident = ident;
  return record;
}

// Iteration starts at element 1, so the count in element 0 does not appear here.
std::vector<int32_t> Entries(const List<int32_t>& index) {
  return {index.begin(), index.end()};
}

TEST(Database, TheCycleRecordGivesTheValidityOfThisCycleAndTheOneBefore) {
  ForgetState();
  NavaidRec cycle = Navaid("CYC", "");
  // The blanks matter: the dates are cut out at offsets 17 and 24.
  cycle.Name = "                 100113 070213";
  navdata.Navaids[0] = cycle;
  ReadCycleTexts();
  EXPECT_EQ(navdata.ActiveDbText, "10JAN-7FEB");
  EXPECT_EQ(navdata.SecondDbText, "13DEC-10JAN");

  settings.CycleInfo1 = "own data";
  ReadCycleTexts();
  EXPECT_EQ(navdata.ActiveDbText, "OWN DATA");
  EXPECT_EQ(navdata.SecondDbText, "13DEC-10JAN");
}

TEST(Database, EveryKindHasItsIndexAndAllAreFoundByIdent) {
  ForgetState();
  navdata.Navaids.Clear();
  for (const auto& [kind, ident] : {std::pair("ICA", "EDDF"), std::pair("FIX", "KONAN"), std::pair("ILS", "IFEL"),
                                    std::pair("VOR", "FFM"), std::pair("HLD", "DKB"), std::pair("ICA", "EDDM")})
    navdata.Navaids.Add(Navaid(kind, ident));
  navdata.Navaids.Add({});  // every file leaves a blank record at the end
  BuildIndexes();
  EXPECT_THAT(Entries(navdata.AirportIndex), ElementsAre(1, 6));
  EXPECT_THAT(Entries(navdata.FixIndex), ElementsAre(2));
  EXPECT_THAT(Entries(navdata.NavaidIndex), ElementsAre(3, 4));
  EXPECT_THAT(Entries(navdata.IlsIndex), ElementsAre(3));
  EXPECT_EQ(navdata.NavaidIndex[0], 2) << "element 0 counts";
  // In order of ident: the blank record 7, DKB, EDDF, EDDM, FFM, IFEL, KONAN. DKB is of kind HLD,
  // which has no list of its own, and is found only here.
  EXPECT_THAT(Entries(navdata.IdentIndex), ElementsAre(7, 5, 1, 6, 4, 3, 2));
}

}  // namespace
