#include "mcdu/lifecycle/database.h"

#include <gmock/gmock.h>

#include <vector>

#include "mcdu/lifecycle/state.h"

namespace {

using testing::ElementsAre;

NavaidRec Navaid(const char* kind, const char* ident) {
  NavaidRec record;
  record.Kind = kind;
  record.Ident = ident;
  return record;
}

std::vector<int32_t> Entries(const List<int32_t>& index) {
  return {index.begin(), index.end()};
}

TEST(Database, TheCycleRecordGivesTheValidityOfThisCycleAndTheOneBefore) {
  lifecycle = {};
  NavaidRec cycle = Navaid("CYC", "");
  cycle.Name = "                 100113 070213";
  lifecycle.Navaids[0] = cycle;
  ReadCycleTexts();
  EXPECT_EQ(lifecycle.ActiveDbText, "10JAN-7FEB");
  EXPECT_EQ(lifecycle.SecondDbText, "13DEC-10JAN");

  lifecycle.CycleInfo1 = "own data";
  ReadCycleTexts();
  EXPECT_EQ(lifecycle.ActiveDbText, "OWN DATA");
  EXPECT_EQ(lifecycle.SecondDbText, "13DEC-10JAN");
}

TEST(Database, EveryKindHasItsIndexAndAllAreFoundByIdent) {
  lifecycle = {};
  lifecycle.Navaids.Clear();
  for (const auto& [kind, ident] : {std::pair("ICA", "EDDF"), std::pair("FIX", "KONAN"), std::pair("ILS", "IFEL"),
                                    std::pair("VOR", "FFM"), std::pair("HLD", "DKB"), std::pair("ICA", "EDDM")})
    lifecycle.Navaids.Add(Navaid(kind, ident));
  lifecycle.Navaids.Add({});  // every file leaves a blank record at the end
  BuildIndexes();
  EXPECT_THAT(Entries(lifecycle.AirportIndex), ElementsAre(1, 6));
  EXPECT_THAT(Entries(lifecycle.FixIndex), ElementsAre(2));
  EXPECT_THAT(Entries(lifecycle.NavaidIndex), ElementsAre(3, 4));
  EXPECT_THAT(Entries(lifecycle.IlsIndex), ElementsAre(3));
  EXPECT_EQ(lifecycle.NavaidIndex[0], 2) << "element 0 counts";
  EXPECT_THAT(Entries(lifecycle.IdentIndex), ElementsAre(7, 5, 1, 6, 4, 3, 2));
}

}  // namespace
