/*
 * Turns the procedure files into the lists that the pages show, and gives the leg lines of what
 * was chosen from them. The preload functions fill the shared lists in routes, fitting entries to
 * the runway in SetData on the way. NarrowSidTransitions, StarForArrivalRunway, FindApproach and
 * ViasOf work on those lists, so the matching preload must have run before them. ChosenLine and
 * StarLine read the files again instead and depend only on the choices in SetData.
 */
#include "mcdu/routes/procedures.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <utility>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/routes/procedure_files.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/stored.h"

namespace {

constexpr size_t kDesignatorLength = 3;
constexpr size_t npos = std::string::npos;

// An entry is the designator in three columns and the runway's place in navdata.Runways in five
// digits: 16R at place 12 gives "16R00012". RunwayDesignator and RunwayIndex take it apart again.
void ListRunways(const Text<4>& airport) {
  routes.ProcRunways.Clear();
  for (int i = 1; i <= navdata.Runways.Last(); ++i) {
    const RunwayRec& runway = navdata.Runways[i];
    if (runway.Airport.Full() != airport.Full() || runway.Airport.Blank()) continue;
    routes.ProcRunways.Add(RunwayDesignator(runway.Name.Full()) + Format(i, "00000"));
  }
}

void MoveMarkedRunwayToFront() {
  List<std::string>& runways = routes.ProcRunways;
  // The marked entry changes places with the first one; the others stay where they are.
  const auto marked = std::find_if(runways.begin(), runways.end(), [](const auto& r) { return Contains(r, "X"); });
  if (marked != runways.end()) std::iter_swap(runways.begin(), marked);
}

// Without a blank in the header the runway part is empty.
ProcRec ToRecord(std::string_view header, std::string_view legs) {
  const size_t blank = header.find(' ');
  ProcRec record;
  record.Name = header.substr(0, blank);
  record.Runway = blank == npos ? "" : Trim(header.substr(blank));
  record.Legs = legs;
  return record;
}

void DropRunwayPrefix(ProcRec& record) {
  if (record.Runway.Full().starts_with("RW")) record.Runway = std::string(record.Runway.Full().substr(2));
}

// ALL has no number and so names no runway; callers that want it ask for it separately.
bool NamesRunway(const ProcRec& record) {
  return RoundEven(Val(record.Runway.Trim())) != 0;
}

// "25B" and "25" stand for all runways of that number.
bool ServesParallels(const ProcRec& record) {
  return Contains(record.Runway, "B") || record.Runway.Trim().size() == 2;
}

// With length 2, 25B fits runway 25R; with length 3, 25L does not.
bool BeginAlike(const ProcRec& record, const Text<4>& runway, size_t length) {
  return record.Runway.Full().substr(0, length) == runway.Full().substr(0, length);
}

// Entries of equal name come out in the order that this very sort leaves, and the pages show the first.
void SortByName(List<ProcRec>& list) {
  // Equal names can change their order: of B (first), B (second) and A, the swap with A leaves A,
  // B (second), B (first). A stable sort would show other entries.
  for (auto i = list.begin(); i != list.end(); ++i) {
    for (auto j = i + 1; j != list.end(); ++j) {
      if (j->Name.Full() < i->Name.Full()) std::iter_swap(i, j);
    }
  }
}

// Kind 1 begins at a runway and kind 3 is a transition; the runway part has the last word on which it is.
void SettleSidKind(ProcRec& record) {
  char& kind = record.Legs[0];
  // Kinds 4 to 6 count as 1 to 3, so 5 becomes 2.
  if (record.Legs[1] == '>' && kind >= '4' && kind <= '6') kind = static_cast<char>(kind - '4' + '1');
  // Looks for the prefix RW, so this must run before DropRunwayPrefix.
  const bool fromRunway = record.Runway == "ALL" || record.Runway.Full().starts_with("RW");
  // A 3 at a runway becomes 1 and a 1 without a runway becomes 3; kind 2 stays.
  if (kind == (fromRunway ? '3' : '1')) kind = fromRunway ? '1' : '3';
}

// A SID that serves the chosen runway among others becomes that runway's.
bool FitSidToRunway(ProcRec& sid) {
  const Text<4>& runway = SetData.OrigRwy;
  if (runway.Blank()) return true;
  if (!Contains(sid.Runway, "ALL") && !BeginAlike(sid, runway, ServesParallels(sid) ? 2 : 3)) return false;
  // Both ALL and 25B turn into 25R when that runway is chosen. The test above still needs the old
  // value.
  if (Contains(sid.Runway, "ALL") || ServesParallels(sid)) sid.Runway = runway.Full();
  return true;
}

void TakeDeparture(const ProcEntry& entry) {
  ProcRec record = ToRecord(entry.header, entry.legs);
  // A header of one word serves as name and as runway part. Unless it is ALL or begins with RW,
  // its kind 1 thereby becomes 3, a transition.
  if (!Contains(entry.header, " ")) record.Runway = entry.header;
  SettleSidKind(record);
  if (record.Legs.First() == '3') {
    routes.ProcTransList.Add(record);
    return;
  }
  List<ProcRec>& sids = routes.ProcList;
  const bool listed = std::any_of(sids.begin(), sids.end(), [&](const ProcRec& r) { return r.Name == record.Name; });
  // Each name is listed once, by its first entry that fits, unless kSidBit asks for all of them.
  if (listed && !(SetData.ProcFlags & kSidBit)) return;
  // The last word of the legs stands in for the runway. If there is only one word, rfind gives
  // npos, and npos + 1 is 0, which takes it whole.
  if (record.Runway.Blank()) record.Runway = record.Legs.Trim().substr(record.Legs.Trim().rfind(' ') + 1);
  DropRunwayPrefix(record);
  if (FitSidToRunway(record)) sids.Add(record);
}

// A transition stays whatever the runway, provided it leads over the fix that it is named after.
bool FitStarToRunway(ProcRec& star, const Text<4>& runway) {
  // Unlike a SID, a STAR for ALL keeps that word, by which preloadSTAR and StarForArrivalRunway
  // recognize it later.
  if (runway.Blank() || Contains(star.Runway, "ALL")) return true;
  if (!NamesRunway(star)) return Contains(star.Legs, star.Runway.Trim());
  if (!BeginAlike(star, runway, ServesParallels(star) ? 2 : 3)) return false;
  if (ServesParallels(star)) star.Runway = runway.Full();
  return true;
}

ProcRec ToArrival(const ProcEntry& entry) {
  constexpr size_t kRunwayColumn = 7;
  std::string header = entry.header;
  // Filling the name up to seven columns supplies the blank at which ToRecord divides: MABO1W
  // becomes "MABO1W ALL".
  if (PadText(header, 2).empty()) header = std::string(Text<kRunwayColumn>(header).Full()) + "ALL";
  ProcRec record = ToRecord(header, entry.legs);
  if (record.Runway.Blank()) record.Runway = kNoStarTransition;
  DropRunwayPrefix(record);
  return record;
}

// Where the lowest constraint of the form "@0..." begins; npos without one.
size_t LowestConstraint(std::string_view legs) {
  double lowest = 99999;  // ft
  size_t place = npos;
  for (int n = 1; n <= kProcWords; ++n) {
    const std::string word = PadText(legs, n);
    const double feet = word.starts_with("@0") ? Val(word.substr(1)) : 0;
    // Zero stands for a word that is no such constraint. Of equal altitudes the first one stays.
    if (feet == 0 || feet >= lowest) continue;
    lowest = feet;
    place = legs.find(word);
  }
  return place;
}

// An approach needs its runway as a fix, for that is where the missed approach begins. Nothing: the line does not tell
// where that is, as no via does.
std::optional<ProcRec> WithRunwayFix(ProcRec approach) {
  // The cases go by rank: a line with a runway fix stays as it is, an ILS without one is refused,
  // and then the first mark that is present decides where the runway goes. For runway 16, "ABC
  // +050" becomes "ABC RW16 +050".
  std::string legs(approach.Legs.Full());
  if (Contains(legs, " RW")) return approach;
  if (Contains(approach.Name, "ILS")) return {};
  size_t place = npos;
  if (Contains(legs, " &&O ")) {
    // The + 1 steps over the blank, so the fix goes directly before the mark. A single &O is
    // preferred to &&O if the line has both.
    place = legs.find(Contains(legs, " &O") ? " &O" : " &&O ") + 1;
  } else if (Contains(legs, " +")) {
    place = legs.find(" +") + 1;
  } else if (Contains(legs, " @0") && Contains(legs, " .HLD")) {
    place = LowestConstraint(legs);
  } else {
    return {};
  }
  if (place != npos) approach.Legs = legs.insert(place, "RW" + approach.Runway.Str() + " ");
  return approach;
}

// The lines of that name that fit, one behind the other.
std::string LinesOf(const std::string& family, const Text<4>& airport, std::string_view name,
                    const std::function<bool(ProcRec&)>& fits) {
  if (name.empty()) return "";
  const bool approaches = family == "appdata";
  std::string lines;
  for (ProcEntry& entry : ReadProcFamily(family, airport.Full(), approaches ? ProcCase::any : ProcCase::exact)) {
    // Approach headers may join name and runway part by a hyphen, but ToRecord divides at a blank.
    // PreloadAPP does the same, so names match those in its lists.
    if (approaches) std::replace(entry.header.begin(), entry.header.end(), '-', ' ');
    // The test may change the runway part of the record, but only its legs are used.
    if (ProcRec record = ToArrival(entry); record.Name == name && fits(record)) lines += record.Legs.Str() + " ";
  }
  return lines;
}

auto ForRunway(const Text<4>& runway) {
  // Transitions are kept out here because FitStarToRunway would let some of them pass. A blank
  // runway takes the lines of every runway.
  return [runway](ProcRec& r) { return (r.Runway == "ALL" || NamesRunway(r)) && FitStarToRunway(r, runway); };
}

auto ForTransition(const Text<8>& name) {
  return [name](const ProcRec& r) { return r.Runway == name.Trim(); };
}

bool IsChosenVia(const ProcRec& record) {
  return !NamesRunway(record) && SetData.ApprVia == ViaName(record);
}

}  // namespace

void PreloadSID() {
  ListRunways(SetData.OrigIcao);
  MoveMarkedRunwayToFront();
  routes.ProcList.Clear();
  // Without an origin the runways and the SID list are already renewed, but the transitions stay
  // as they were.
  if (!IdentSet(SetData.OrigIcao)) return;
  routes.ProcTransList.Clear();
  for (const ProcEntry& entry : ReadProcFamily("siddata", SetData.OrigIcao.Full())) TakeDeparture(entry);
  SortByName(routes.ProcList);
  routes.ProcListAll = routes.ProcList;
  // Entries count from 1, so place 0 is free to note the airport that the list belongs to.
  routes.ProcListAll[0].Airport = SetData.OrigIcao;
  routes.ProcTransAll = routes.ProcTransList;
  // Works from ProcTransAll, so that copy has to be made first.
  if (!SetData.SidName.Blank()) NarrowSidTransitions();
  ShowPage("SID");
}

void preloadSTAR() {
  ListRunways(SetData.DestIcao);
  MoveMarkedRunwayToFront();
  List<ProcRec>& stars = routes.ProcList;
  stars.Clear();
  if (!IdentSet(SetData.DestIcao)) return;
  if (SetData.SidTrans.Blank()) SetData.ProcFlags &= ~kSidBit;
  // While kSidBit is set, the blank runway lets the STARs of all runways through. The line before
  // clears the bit when no SID transition is chosen.
  const Text<4> runway = SetData.ProcFlags & kSidBit ? Text<4>("") : SetData.DestRwy;
  for (const ProcEntry& entry : ReadProcFamily("stardata", SetData.DestIcao.Full())) {
    if (ProcRec star = ToArrival(entry); FitStarToRunway(star, runway)) stars.Add(star);
  }
  SortByName(stars);
  routes.ProcListAll.Clear();
  routes.ProcTransAll.Clear();
  routes.ProcListAll[0].Airport = SetData.DestIcao;
  for (const ProcRec& star : stars) {
    (star.Runway == "ALL" || NamesRunway(star) ? routes.ProcListAll : routes.ProcTransAll).Add(star);
  }
  ShowPage("STAR");
}

void PreloadAPP() {
  plan.ProcHoldText.clear();
  ListRunways(SetData.DestIcao);
  if (!IdentSet(SetData.DestIcao)) return;
  List<ProcRec>& approaches = routes.ApprListAll;
  approaches.Clear();
  routes.ApprListRaw.Clear();
  for (ProcEntry& entry : ReadProcFamily("appdata", SetData.DestIcao.Full(), ProcCase::any)) {
    if (Contains(entry.legs, ">   .HLD") || Contains(entry.legs, "> .HLD")) continue;  // a holding pattern alone
    std::replace(entry.header.begin(), entry.header.end(), '-', ' ');
    ProcRec record = ToRecord(entry.header, entry.legs);
    DropRunwayPrefix(record);
    // Taken before the runway fix is added, because ViasOf looks for the lines that lack one.
    routes.ApprListRaw.Add(record);
    if (const auto approach = WithRunwayFix(record); approach && !record.Name.Blank()) approaches.Add(*approach);
  }
  SortByName(approaches);
}

void NarrowSidTransitions() {
  // Built anew from the full list each time, so another SID can be chosen without reading the
  // files again.
  List<ProcRec>& transitions = routes.ProcTransList;
  transitions.Clear();
  for (const ProcRec& entry : routes.ProcTransAll) {
    // The entry without a name of its own is the common route, which comes with the SID.
    if (Contains(entry.Name, SetData.SidName.Trim()) && !entry.Runway.Blank()) transitions.Add(entry);
  }
  ProcRec none;
  // A last entry lets the pilot choose no transition.
  none.Runway = kNoSidTransition;
  transitions.Add(none);
}

ProcRec StarForArrivalRunway(const ProcRec& listed) {
  if (SetData.DestRwy.Blank()) return listed;
  ProcRec best = listed;
  // A copy, since FitStarToRunway may write the chosen runway into it and the list must keep 25B.
  for (ProcRec star : routes.ProcListAll) {
    if (star.Name != listed.Name || !FitStarToRunway(star, SetData.DestRwy)) continue;
    // A STAR for this runway wins at once over one for ALL, wherever it stands in the list.
    if (NamesRunway(star)) return star;
    best = star;  // for all runways
  }
  return best;
}

// A via can pass for an approach by the rules above, but has no runway in its header.
const ProcRec* FindApproach(std::string_view name) {
  const ProcRec* found = nullptr;
  // The exact name counts first, then a runway in the header: for ILS16, an entry ILS16 without a
  // runway beats ILS16Y with one. Of equal rank the earlier entry stays. The pointer leads into
  // routes.ApprListAll and ends with the next PreloadAPP.
  const auto rank = [&](const ProcRec& r) { return std::pair(r.Name == name, NamesRunway(r)); };
  for (const ProcRec& entry : routes.ApprListAll) {
    if (Contains(entry.Name, name) && !entry.Legs.Blank() && (!found || rank(entry) > rank(*found))) found = &entry;
  }
  return found;
}

List<ProcRec> ViasOf(std::string_view approach) {
  const ProcRec* own = FindApproach(approach);
  List<ProcRec> vias;
  for (const ProcRec& entry : routes.ApprListRaw) {
    if (entry.Name != approach || Contains(entry.Legs, " RW")) continue;
    const auto completed = WithRunwayFix(entry);
    // A line that becomes the approach itself once its runway fix is added is no via.
    if (!own || !completed || completed->Legs != own->Legs) vias.Add(entry);
  }
  return vias;
}

std::string ViaName(const ProcRec& via) {
  // Skips the kind digit and the ">", so "1>   ABLOM MABOD" is named ABLOM.
  return PadText(Trim(via.Legs.Full().substr(2)), 1);
}

std::string ChosenLine(Part part) {
  switch (part) {
    case Part::sid:
      return LinesOf("siddata", SetData.OrigIcao, SetData.SidName.Trim(), ForRunway(SetData.OrigRwy));
    case Part::sidTransition:
      return LinesOf("siddata", SetData.OrigIcao, SetData.SidName.Trim(), ForTransition(SetData.SidTrans));
    case Part::starTransition:
      return LinesOf("stardata", SetData.DestIcao, SetData.StarName.Trim(), ForTransition(SetData.StarTrans));
    case Part::star:
      return StarLine(SetData.DestRwy);
    case Part::via:
      return LinesOf("appdata", SetData.DestIcao, SetData.ApprName.Trim(), IsChosenVia);
    case Part::approach:
      // No runway is needed, since the name of the approach already settles it; vias are left out
      // by ForRunway.
      return LinesOf("appdata", SetData.DestIcao, SetData.ApprName.Trim(), ForRunway(""));
    default:
      return "";
  }
}

// Takes the runway as an argument, so the chosen STAR can be asked for with a runway other than
// SetData.DestRwy.
std::string StarLine(const Text<4>& runway) {
  return LinesOf("stardata", SetData.DestIcao, SetData.StarName.Trim(), ForRunway(runway));
}

std::string RunwayDesignator(std::string_view entry) {
  return std::string(entry.substr(0, kDesignatorLength));
}

int RunwayIndex(std::string_view entry) {
  // An entry with nothing behind the designator gives 0, which ListRunways never assigns.
  return entry.size() > kDesignatorLength ? Whole(Val(entry.substr(kDesignatorLength))) : 0;
}
