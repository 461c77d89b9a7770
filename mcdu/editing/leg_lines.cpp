#include "mcdu/editing/leg_lines.h"

#include <algorithm>
#include <optional>
#include <sstream>
#include <string_view>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/messages.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/unit.h"
#include "mcdu/editing/entry.h"
#include "mcdu/flightplan/leg_text.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/guidance/guidance.h"
#include "mcdu/routes/airways.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/stored.h"

namespace {

enum class Segment { sid, sidTransition, arrival, approach, enRoute };

bool IsAttribute(std::string_view word) {
  return std::string_view("&.+@-").find(word[0]) != std::string_view::npos;
}

// The pages hide a leg by this mark, so it has to fit into the ident even behind a fix of five characters.
std::string ArcIdent(std::string_view fix) {
  const size_t room = PackedSize<decltype(LegRec::Ident)> - kArcMark.size();
  return std::string(fix.substr(0, room)).append(kArcMark);
}

// "5000A", "250/" or "250/5000A".
Constraint ReadLimits(std::string_view text) {
  Constraint limits;
  if (const size_t slash = text.find('/'); slash != std::string_view::npos) {
    limits.speed = PlainNumber(text.substr(0, slash)).value_or(0);
    text.remove_prefix(slash + 1);
  }
  limits.altitude = ReadAltitude(text, false).value_or(AltitudeText());
  return limits;
}

void ApplyAttribute(LegRec& leg, const std::string& word, Part part) {
  if (word == "&O" || word == "&&O") {
    leg.Code |= kLegOverfly;
  } else if (word == "@O") {
    leg.Code ^= kLegOverfly;
  } else if (word[0] == '@') {
    ReadLimits(std::string_view(word).substr(1)).PutOn(leg, part);
  } else if (word[0] == '.') {
    SetPath(leg, word);
  }
}

class LegLine {
 public:
  explicit LegLine(const std::string& line) {
    const size_t headEnd = line.find('>');
    if (headEnd > 3) return;  // no head, no legs
    head_ = line.substr(0, headEnd);
    std::istringstream words(line.substr(headEnd + 1));
    for (std::string word; words >> word;) words_.push_back(word);
    if (head_ == "3") segment_ = Segment::sidTransition;
    if (head_ == "R") segment_ = Segment::enRoute;
    if (head_ == "*") segment_ = Segment::approach;
    if (head_.starts_with('X')) segment_ = Segment::arrival;
  }

  void Insert() {
    const bool companyRoute = routes.CoRouteLoading;
    const bool wasLoading = plan.RouteLoading;
    plan.RouteLoading = true;
    plan.AutoPickNearest = true;
    if (segment_ != Segment::enRoute && !words_.empty()) {
      plan.ProcIsDeparture = segment_ == Segment::sid || segment_ == Segment::sidTransition;
      LookAroundProcAirport();
    }
    part_ = PartOfLine();
    if (!companyRoute || segment_ == Segment::approach) label_ = LabelOf(part_);
    row_ = FirstRow();
    InsertWords();
    if (lastInserted_ > 0) SetData.SelectedLeg = static_cast<int16_t>(lastInserted_);
    plan.AutoPickNearest = false;
    plan.RouteLoading = wasLoading;
    // One cycle for the whole line: a cycle after each leg would fly a half-built plan.
    if (!companyRoute) TidyUnfinishedPlan();
    if (legMissing_) AddMsg(msg::kNotInDataBase, 1);
  }

 private:
  Part PartOfLine() const {
    switch (segment_) {
      case Segment::sid:
        return Part::sid;
      case Segment::sidTransition:
        return Part::sidTransition;
      case Segment::arrival:
        // "X" alone is the whole arrival of a company route, "X1" a line of the STAR page.
        return head_.size() > 1 && (SetData.ProcFlags & kStarBit) ? Part::starTransition : Part::star;
      case Segment::approach:
        return SetData.ApprVia.Blank() ? Part::approach : Part::via;
      default:
        return Part::route;
    }
  }

  int FirstRow() const {
    switch (segment_) {
      case Segment::sid:
        return 1;
      case Segment::sidTransition:
        return RowBehindSid();
      case Segment::approach:
        return RowOfApproach();
      default:
        return RowOfArrival();
    }
  }

  // A leg that is marked for removal counts in all three: its place is where the new legs belong.
  static int RowBehindSid() {
    const List<LegRec>& legs = plan.FlightLegs;
    int row = legs.Last();
    while (row > 0 && !(legs[row].Kind & kSidBit)) --row;
    return row + 1;
  }

  static bool BeginsApproach(const LegRec& leg) { return leg.Kind >= kKindApproach || (leg.Code & kDestinationBits); }

  static int RowOfApproach() {
    const List<LegRec>& legs = plan.FlightLegs;
    int row = 1;
    while (row <= legs.Last() && !BeginsApproach(legs[row])) ++row;
    return row;
  }

  static int RowOfArrival() {
    const List<LegRec>& legs = plan.FlightLegs;
    const auto isStar = [](const LegRec& leg) { return (leg.Kind & kStarBit) && !(leg.Kind & kTransitionBit); };
    int row = 1;
    while (row <= legs.Last() && !BeginsApproach(legs[row]) && !isStar(legs[row])) ++row;
    return row;
  }

  void InsertWords() {
    size_t lastFix = words_.size();
    for (size_t i = 0; i < words_.size(); ++i) {
      if (!IsAttribute(words_[i]) && !IsEndOfPlan(words_[i])) lastFix = i;
    }
    for (size_t i = 0; i < words_.size(); ++i) {
      if (IsAttribute(words_[i])) {
        SetAttribute(words_[i]);
      } else if (IsEndOfPlan(words_[i]) || IsDirect(i)) {
        target_ = 0;
      } else {
        PlaceFix(i, i == lastFix);
      }
    }
  }

  // The plan has its own start and end. Only the approach brings a leg for its runway.
  bool IsEndOfPlan(const std::string& word) const {
    if (segment_ == Segment::enRoute && (SetData.OrigIcao == word || SetData.DestIcao == word)) return true;
    return segment_ != Segment::approach && IsRunwayIdent(word);
  }

  bool IsDirect(size_t place) const { return segment_ == Segment::enRoute && WordAt(place) == kDirectWord; }

  std::string WordAt(size_t place) const { return place < words_.size() ? words_[place] : ""; }

  // The place of the next word that is no attribute, which may be beyond the last.
  size_t Behind(size_t place) const {
    ++place;
    while (place < words_.size() && IsAttribute(words_[place])) ++place;
    return place;
  }

  // Finds or makes the leg of the word; the attributes that follow belong to it.
  void PlaceFix(size_t place, bool last) {
    const std::string& word = words_[place];
    const bool arc = word.ends_with(kArcMark), runway = IsRunwayIdent(word);
    const std::string fix = arc ? word.substr(0, word.size() - kArcMark.size()) : word;
    if (runway) {
      runwaySeen_ = true;
    } else if (word[0] != '(') {
      lastFix_ = fix;
    }

    target_ = FindNeighbour(arc ? ArcIdent(fix) : word, last);
    if (target_ != 0) return ShareTarget();
    if (segment_ == Segment::enRoute && FollowAirway(place)) return;
    const int before = plan.FlightLegs.Last();
    if (runway) {
      InsertRunway(word);
    } else if (arc) {
      InsertArcEnd(fix);
    } else if (word == "(INTC)" || word == "(MANUAL)") {
      InsertWithoutPosition(word);
    } else if (segment_ == Segment::enRoute) {
      InsertRouteFix(place);
    } else {
      InsertEntry(word);
    }
    TakeInserted(plan.FlightLegs.Last() - before);
  }

  // The word as an airway from the leg before to the next fix of the line. false: none of that name joins their idents.
  bool FollowAirway(size_t place) {
    constexpr int kLastAirwayKind = kKindApproach - kKindsPerAirway;
    const std::string from = row_ > 1 ? plan.FlightLegs[RowOfFix(row_ - 1)].Ident.Str() : "",
                      to = ExtractSlash(WordAt(Behind(place)), 1);
    if ((place > 0 && IsDirect(place - 1)) || AirwayStarts(words_[place], from, to).empty()) return false;
    const auto kind = static_cast<int16_t>(std::min(kKindsPerAirway * (airways_ + 1), kLastAirwayKind));
    if (const int count = JoinAirway(row_, words_[place], to, kind); count > 0) {
      ++airways_;
      row_ += count;
      target_ = lastInserted_ = row_ - 1;
    } else if (from != to) {
      legMissing_ = true;  // it begins at a namesake of that leg
    }
    return true;
  }

  // A fix at which an airway of the line begins is that airway's own, however near a namesake may be.
  void InsertRouteFix(size_t place) {
    constexpr double kSameSpot = 1;  // NM
    const std::string& word = words_[place];
    LookAroundLastPosition();
    const size_t airway = Behind(place);
    const std::vector<AwyFixRec> starts = AirwayStarts(WordAt(airway), word, WordAt(Behind(airway)));
    if (starts.empty()) return InsertEntry(word);

    const auto away = [](const auto& fix) {
      return GCDistance(plan.LookupRefLat, plan.LookupRefLon, fix.Lat, fix.Lon);
    };
    const AwyFixRec& own = *std::ranges::min_element(starts, {}, away);
    plan.LookupRefLat = own.Lat;
    plan.LookupRefLon = own.Lon;
    // The navigation database knows more of the fix, such as its frequency, but need not hold it.
    const std::optional<NavaidRec> navaid = FindNearest(own.Ident.Trim());
    if (navaid && away(*navaid) < kSameSpot) return InsertEntry(word);
    InsertLeg(row_, AirwayLeg(own, ""));
  }

  void InsertEntry(const std::string& word) const {
    SetData.SelectedLeg = static_cast<int16_t>(row_);
    WptInput(word, EnteredBy::program);
  }

  // The leg beside the place that is the fix already; 0: none. A STAR or an approach ends where the next part begins.
  int FindNeighbour(const std::string& ident, bool last) const {
    const List<LegRec>& legs = plan.FlightLegs;
    if (const int before = RowOfFix(row_ - 1); before > 0 && legs[before].Ident == ident) return before;
    const bool joinsNext = last && (segment_ == Segment::arrival || segment_ == Segment::approach);
    return joinsNext && legs.Has(row_) && legs[row_].Ident == ident ? row_ : 0;
  }

  // Constraints at a fix of the route are the pilot's, and no procedure changes them.
  void ShareTarget() {
    if (part_ != Part::route && OwnerOf(plan.FlightLegs[target_]) == Part::route) {
      routeFixRow_ = target_;
      routeFix_ = plan.FlightLegs[target_];
    }
    ShareFix(target_, part_);
  }

  void InsertRunway(const std::string& ident) {
    FindProcNavs(ident, 1, "");
    NavaidRec runway = plan.FoundNavs[1];
    if (plan.FoundNavs.Empty()) {
      runway.Ident = ident;
      runway.Lat = SetData.DestLat;
      runway.Lon = SetData.DestLon;
    }
    InsertLeg(row_, NewLeg(runway));
  }

  void InsertArcEnd(const std::string& fix) {
    const std::optional<NavaidRec> end = FindNearest(fix);
    if (!end) return;
    LegRec leg = NewLeg(*end);
    leg.Ident = ArcIdent(fix);
    InsertLeg(row_, leg);
  }

  void InsertWithoutPosition(const std::string& ident) {
    LegRec leg = ClearedLeg();
    leg.Ident = ident;
    leg.Code = kLegFromDatabase;
    InsertLeg(row_, leg);
  }

  // Equal idents along a route are told apart by the way flown so far.
  void LookAroundLastPosition() const {
    const List<LegRec>& legs = plan.FlightLegs;
    int row = row_ - 1;
    while (row > 0 && !HasPosition(legs[row])) --row;
    plan.LookupRefLat = row > 0 ? legs[row].Lat : SetData.OrigLat;
    plan.LookupRefLon = row > 0 ? legs[row].Lon : SetData.OrigLon;
  }

  void TakeInserted(int count) {
    if (count < 1) {
      legMissing_ = true;
      return;
    }
    for (int i = 0; i < count; ++i) {
      LegRec& leg = plan.FlightLegs[row_ + i];
      leg.Kind = KindOf(part_);
      if (!label_.empty()) leg.Name = label_;
      // A heading flown there is magnetic at the airport, not at 0N 0E.
      if (!HasPosition(leg)) leg.MagVar = GetMagVar(plan.LookupRefLat, plan.LookupRefLon);
    }
    row_ += count;
    target_ = lastInserted_ = row_ - 1;
  }

  void SetAttribute(const std::string& word) {
    if (word == ".HLD") {
      if (segment_ == Segment::approach && runwaySeen_) plan.ProcHoldText = lastFix_;
      return;
    }
    if (target_ == 0) return;
    LegRec& leg = plan.FlightLegs[target_];
    ApplyAttribute(leg, word, part_);
    if (target_ == routeFixRow_) ImposeConstraints(leg, routeFix_);
  }

  std::string head_;
  std::vector<std::string> words_;
  Segment segment_ = Segment::sid;
  Part part_ = Part::sid;
  std::string label_;
  int row_ = 1;              // where the next leg goes
  int target_ = 0;           // the leg that attributes belong to; 0 = none
  int lastInserted_ = 0;     // 0 = none
  int airways_ = 0;          // followed so far
  bool legMissing_ = false;  // a word gave no leg
  bool runwaySeen_ = false;
  int routeFixRow_ = 0;  // where the line has met the route; 0 = nowhere
  LegRec routeFix_;      // that leg as it was
  std::string lastFix_;  // the last ident that is no runway
};

}  // namespace

void AddWpt(const std::string& line) {
  LegLine(line).Insert();
}

LegRec AsLineHasIt(LegRec leg, const std::string& line, Part part) {
  leg.AltCstr = 0;
  leg.Speed = leg.Code = 0;
  bool atFix = false, found = false;
  std::istringstream words(line);
  for (std::string word; words >> word;) {
    if (!IsAttribute(word)) {
      if (found) break;
      atFix = leg.Ident == word;
    } else if (atFix) {
      ApplyAttribute(leg, word, part);
      found = true;
    }
  }
  return leg;
}
