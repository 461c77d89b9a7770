/*
 * Checks how a leg at a fix that two parts share keeps their marks and limits. LegOf builds a leg
 * as one part would bring it; a case puts the first leg into row 1 of the global plan, merges the
 * second into it and then asks the result. The plan outlives a case, so each one clears it first.
 */
#include "mcdu/flightplan/parts.h"

#include <gtest/gtest.h>

#include "mcdu/flightplan/leg_text.h"
#include "mcdu/state/plan.h"

namespace {

struct Limits {
  const char* departure;  // of the SID's last fix, "250/FL120B"
  const char* arrival;    // of the same fix in the STAR
  Part count;
};

LegRec LegOf(Part part, std::string_view limits) {
  LegRec leg;
  leg.Ident = "SHARE";
  leg.Kind = KindOf(part);
  // The slash must be there: without one, npos + 1 wraps to 0 and the whole text would be read as
  // speed and as altitude.
  const size_t slash = limits.find('/');
  ReadConstraint(limits.substr(0, slash), limits.substr(slash + 1))->PutOn(leg, part);
  return leg;
}

TEST(Parts, TheLimitsOfASharedFixCountForThePartThatHasBroughtItsAltitude) {
  for (const auto& [departure, arrival, count] : {Limits{"/", "/FL200B", Part::star},
                                                  {"/FL100", "/FL200B", Part::sid},
                                                  {"250/", "/FL200B", Part::star},
                                                  {"/FL100", "250/", Part::sid},
                                                  {"/", "250/", Part::star},
                                                  {"250/", "220/", Part::sid}}) {
    plan.FlightLegs.Clear();
    plan.FlightLegs.Add(LegOf(Part::sid, departure));
    MergeInto(1, LegOf(Part::star, arrival));
    const LegRec& leg = plan.FlightLegs[1];
    // With "250/" from the SID and "/FL200B" from the STAR the leg holds both, and the altitude
    // decides for the STAR although the SID owns the leg.
    EXPECT_EQ(LimitsOf(leg), count) << departure << " and " << arrival;
    EXPECT_EQ(PartsOf(leg), (Parts{Part::sid, Part::star}));
    EXPECT_TRUE(Unshared(leg).Spare.Blank()) << "other programs know no marks";
  }
}

TEST(Parts, ASpeedThatThePilotHasTypedStaysHisWhenAProcedureSharesTheFix) {
  for (const auto& [first, other] : {std::pair{Part::route, Part::star}, std::pair{Part::star, Part::route}}) {
    const auto legOf = [](Part part) { return LegOf(part, part == Part::route ? "240/" : "250/FL100"); };
    plan.FlightLegs.Clear();
    plan.FlightLegs.Add(legOf(first));
    MergeInto(1, legOf(other));
    LegRec& leg = plan.FlightLegs[1];
    EXPECT_EQ(leg.Speed, -240);
    EXPECT_TRUE(SpeedIsPilots(leg));
    // Taking the route from the parts does not take the pilot's mark from the speed; imposing the
    // procedure's own speed does.
    SetParts(leg, {Part::star});
    EXPECT_TRUE(SpeedIsPilots(leg));
    ImposeConstraints(leg, legOf(Part::star));
    EXPECT_FALSE(SpeedIsPilots(leg));
  }
}

}  // namespace
