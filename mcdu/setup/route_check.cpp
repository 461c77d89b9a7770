#include "mcdu/setup/route_check.h"

#include <algorithm>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/trace.h"
#include "mcdu/editing/leg_lines.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/routes/airways.h"
#include "mcdu/routes/procedure_files.h"
#include "mcdu/setup/state.h"
#include "mcdu/state/plan.h"

namespace {

constexpr char kNoAirway[] = " awynotfound:", kNoProcedure[] = " procnotfound:", kNotUsed[] = " notused:";
constexpr size_t kLongestAirway = 5;  // a longer word that is unknown was meant as a procedure
constexpr double kFarBeacon = 500;    // NM from an airway's fix; beyond it the airway's name does not mean the beacon

using namespace std::literals;
using Procedures = std::vector<ProcEntry>;

bool HoldsWord(std::string_view text, std::string_view word) {
  return !word.empty() && Contains(" " + std::string(text) + " ", " " + std::string(word) + " ");
}

std::string_view WithoutHead(std::string_view legLine) {
  return Trim(legLine.substr(std::min<size_t>(2, legLine.size())));
}

bool BeginsAt(const ProcEntry& procedure, std::string_view fix) {
  return !fix.empty() && PadText(WithoutHead(procedure.legs), 1) == fix;
}

bool LeadsOver(const ProcEntry& procedure, std::string_view fix) {
  return HoldsWord(WithoutHead(procedure.legs), fix) && !BeginsAt(procedure, fix);
}

bool HasName(const ProcEntry& procedure, std::string_view name) {
  return PadText(procedure.header, 1) == name;
}

bool BeginsAtRunway(const ProcEntry& sid) {
  return sid.legs.starts_with('1') || sid.legs.starts_with('4');
}

// A common route or a transition is only the end of its SID. These are the lines before it, in flying order.
Procedures LeadingTo(ProcEntry part, Procedures all) {
  std::erase_if(all, [&](const ProcEntry& one) { return !HasName(one, PadText(part.header, 1)); });
  Procedures parts;
  while (!BeginsAtRunway(part)) {
    auto before = std::ranges::find_if(
        all, [&](const ProcEntry& one) { return one.legs != part.legs && BeginsAt(part, CheckLast(one.legs)); });
    if (before == all.end()) before = std::ranges::find_if(all, BeginsAtRunway);  // such as one that ends on a heading
    if (before == all.end()) break;
    part = *before;
    all.erase(before);
    parts.insert(parts.begin(), part);
  }
  return parts;
}

// The airways know five characters of an ident, and many a procedure's name begins with those of its fix.
bool Joins(const std::string& airway, const std::string& from, const std::string& to) {
  const auto mayBeFix = [](const std::string& word) {
    return word.size() <= PackedSize<decltype(AwyFixRec::Ident)> || Contains(word, "/");
  };
  return mayBeFix(from) && mayBeFix(to) && !AirwayStarts(airway, from, to).empty();
}

// The airway of that name passes the fix, and no navaid of that name is anywhere near it.
bool NamesAirwayAt(const std::string& word, const std::string& fix) {
  return std::ranges::any_of(AirwayStarts(word, fix, fix), [&](const AwyFixRec& own) {
    const List<NavaidRec> nearest = SearchNavs(word, 1, "", 0, own.Lat, own.Lon);
    return GCDistance(own.Lat, own.Lon, nearest[1].Lat, nearest[1].Lon) > kFarBeacon;
  });
}

// "N0440F350", as a filed route begins.
bool IsSpeedAndLevel(std::string_view word) {
  const auto takeNumber = [&word](std::string_view units) {
    constexpr size_t kShortest = 4, kLongest = 5;  // with the unit
    const size_t length = std::min(word.find_first_not_of("0123456789", 1), word.size());
    if (length < kShortest || length > kLongest || !Contains(units, word.substr(0, 1))) return false;
    word.remove_prefix(length);
    return true;
  };
  return takeNumber("NKM") && takeNumber("FASM") && word.empty();
}

// The airport's ident stands once more, without a kind, for each runway of the user's own.
bool IsFixOrBeacon(std::string_view ident) {
  LookupNav(ident);
  return std::ranges::any_of(plan.FoundNavs,
                             [](const NavaidRec& record) { return record.Kind != "ICA" && !record.Kind.Blank(); });
}

// Where the procedures of one end of the flight are gathered.
struct Terminal {
  std::string &description, &fixes;
  Procedures sids;  // all of the airport, where this is the departure

  void Take(const ProcEntry& procedure) const {
    if (fixes.empty()) {
      for (const ProcEntry& before : LeadingTo(procedure, sids)) Append(before);
    }
    Append(procedure);
  }

  void Append(const ProcEntry& procedure) const {
    description += procedure.header + " | " + procedure.legs + " | ";
    fixes = LastWpts(fixes, procedure.legs);
  }
};

class RouteCheck {
 public:
  RouteCheck(const Text<4>& origin, const Text<4>& destination) : origin_(origin), destination_(destination) {}

  bool Run(std::string_view route) {
    setup.RouteSid = setup.RouteSidFixes = setup.RouteAirways = setup.RouteStar = setup.RouteStarFixes = "";
    const std::string text = SingleSpaces(DotsToSpaces(route));
    Split(text);
    MarkRoles();
    for (int i = 1; i <= tokens_.Last(); ++i) Classify(i);
    Log(text);
    return whole_;
  }

 private:
  enum class Part { departure, enRoute, approach };  // the arrival is one word, which ends the en-route part
  enum class Role { other, point, airway, direct };  // other: a procedure, or a mistake

  void Split(std::string_view text) {
    if (text.starts_with('>')) text.remove_prefix(1);
    for (text = Trim(text); !text.empty();) {
      std::string token = PadText(text, 1);
      text = Trim(text.substr(token.size()));
      // From that point on they shall be others.
      if (const size_t slash = token.find('/'); slash != token.npos && IsSpeedAndLevel(token.substr(slash + 1))) {
        token.resize(slash);
      }
      if (!IsFiller(token)) tokens_.Add(token);
    }
  }

  // Planning tools name the airports in the route, also with a runway, and write "SID" and "STAR" in place of a
  // procedure, whose own name may contain these.
  bool IsFiller(const std::string& token) const {
    if (IsSpeedAndLevel(token)) return true;
    const std::string word = token.substr(0, token.find('/'));
    const bool filler = word == "SID" || word == "STAR" || IsAirportOrRunway(word, origin_.Full()) ||
                        IsAirportOrRunway(word, destination_.Full());
    return filler && !IsFixOrBeacon(token);
  }

  // "EDDF", "EDDF25C"
  static bool IsAirportOrRunway(std::string_view word, std::string_view airport) {
    constexpr size_t kShortest = 2, kLongest = 3;  // designators
    if (!word.starts_with(airport)) return false;
    word.remove_prefix(airport.size());
    const size_t digits = std::min(word.find_first_not_of("0123456789"), word.size());
    return word.empty() || (digits == kShortest && word.size() <= kLongest);
  }

  void MarkRoles() {
    roles_.Resize(tokens_.Last());
    for (int i = 1; i <= tokens_.Last(); ++i) {
      const std::string token = tokens_[i], before = tokens_[i - 1], behind = tokens_[i + 1];
      if (token == kDirectWord) {
        roles_[i] = Role::direct;
      } else if (roles_[i - 1] != Role::direct && Joins(token, before, behind)) {
        roles_[i - 1] = roles_[i + 1] = Role::point;
        roles_[i] = Role::airway;
        lastPoint_ = ++i;
      } else if (IsPoint(token, before, behind)) {
        roles_[i] = Role::point;
        lastPoint_ = i;
      }
    }
  }

  // An airway that fails to join its fixes must not send the flight to a beacon of its name on another continent.
  static bool IsPoint(const std::string& token, const std::string& before, const std::string& behind) {
    if (Contains(token, "/")) return true;
    if (LookupNav(token) == 0) return false;
    if (before == kDirectWord || behind == kDirectWord) return true;
    return !NamesAirwayAt(token, before) && !NamesAirwayAt(token, behind);
  }

  // The next token in that direction (1 or -1) that says more than "DCT".
  std::string Beside(int i, int direction) const {
    i += direction;
    while (roles_[i] == Role::direct) i += direction;
    return tokens_[i];
  }

  void Classify(int i) {
    const std::string& token = tokens_[i];
    switch (roles_[i]) {
      case Role::point:
        return TakePoint(i);
      case Role::airway:
        if (part_ == Part::enRoute) setup.RouteAirways += token + " ";
        return;
      case Role::direct:
        if (part_ != Part::departure) errors_ += kNoAirway + token;
        return;
      case Role::other:
        return TakeProcedure(i);
    }
  }

  void TakePoint(int i) {
    const std::string& token = tokens_[i];
    if (part_ == Part::departure) part_ = Part::enRoute;
    if (token == Beside(i, -1)) return;
    // At an airway an ident that was there before is a namesake, or the route does come back.
    const bool atAirway = roles_[i - 1] == Role::airway || roles_[i + 1] == Role::airway;
    if (part_ != Part::enRoute || (HoldsWord(points_, token) && !atAirway)) return Drop(kNotUsed, token);
    // Without the word, the leg line might take this point or the last for an airway.
    if (roles_[i - 1] == Role::direct && !points_.empty()) setup.RouteAirways += kDirectWord + " "s;
    setup.RouteAirways += token + " ";
    points_ += token + " ";
  }

  void TakeProcedure(int i) {
    const std::string& token = tokens_[i];
    if (part_ == Part::departure) return TakeDeparture(token, Beside(i, 1));
    if (token.size() <= kLongestAirway) errors_ += kNoAirway + token;  // it may still be a procedure
    if (part_ == Part::enRoute) return TakeArrival(token, Beside(i, -1), i < lastPoint_);
    const auto fits = [&](const ProcEntry& approach) { return Contains(approach.header, token); };
    if (std::ranges::none_of(Read("appdata", destination_), fits)) Drop(kNoProcedure, token);
  }

  void TakeDeparture(const std::string& token, const std::string& next) {
    const Procedures all = Read("siddata", origin_);
    Procedures candidates = NamedLike(all, token);
    if (candidates.empty()) {
      neighbour_ = next;
      candidates = OverNeighbour(all);
    }
    // One that ends on the fixes taken so far is the same departure from another runway.
    const auto fits = [](const ProcEntry& sid, std::string_view fix) {
      const std::string end = CheckLast(sid.legs);
      return (end == fix || LeadsOver(sid, fix)) && !HoldsWord(setup.RouteSidFixes, end);
    };
    Choose(candidates, token, next, fits, {setup.RouteSid, setup.RouteSidFixes, all});
    // A departure that the files do not have still gives its name to the plan.
    if (setup.RouteSid.empty()) setup.RouteSid = " " + token + " ";
  }

  void TakeArrival(const std::string& token, const std::string& before, bool pointsFollow) {
    const Procedures all = Read("stardata", destination_);
    // Among the fixes only its exact name makes a word an arrival: those behind it would be lost.
    if (pointsFollow && std::ranges::none_of(all, [&](const ProcEntry& star) { return HasName(star, token); })) {
      if (token.size() > kLongestAirway) errors_ += kNoProcedure + token;
      whole_ = false;
      return;
    }
    Procedures candidates = NamedLike(all, token);
    if (candidates.empty()) candidates = OverNeighbour(all);
    if (!candidates.empty()) part_ = Part::approach;
    Choose(candidates, token, before, BeginsAt, {setup.RouteStar, setup.RouteStarFixes, {}});
  }

  static Procedures Read(const std::string& family, const Text<4>& airport) {
    return ReadProcFamily(family, airport.Full(), ProcCase::any);
  }

  // The number of a procedure changes with its revisions, so the letters before it decide. The exact name comes first.
  static Procedures NamedLike(Procedures all, const std::string& token) {
    const std::string letters = TextBeforeDigit(token);
    std::erase_if(all, [&](const ProcEntry& procedure) { return !Contains(procedure.header, letters); });
    std::ranges::stable_partition(all, [&](const ProcEntry& procedure) { return HasName(procedure, token); });
    return all;
  }

  Procedures OverNeighbour(Procedures all) const {
    std::erase_if(all, [&](const ProcEntry& one) { return neighbour_.empty() || !Contains(one.legs, neighbour_); });
    return all;
  }

  // A single candidate is the procedure. Of several, one that fits the fix is taken, and then one that fits its end.
  void Choose(Procedures candidates, const std::string& token, std::string fix,
              bool (*fits)(const ProcEntry&, std::string_view), const Terminal& terminal) {
    // A word without a number is like every procedure, and more probably a mistyped fix.
    const auto named = [&](const ProcEntry& one) { return HasName(one, token); };
    const bool guessed = TextBeforeDigit(token).empty() && std::ranges::none_of(candidates, named);
    if (candidates.size() == 1) {
      if (guessed) Drop(kNotUsed, token);
      terminal.description.clear();
      return terminal.Take(candidates.front());
    }
    const size_t offered = candidates.size();
    for (std::string sought; sought != fix;) {
      sought = fix;
      const auto next = std::ranges::find_if(candidates, [&](const ProcEntry& one) { return fits(one, sought); });
      if (next == candidates.end()) break;
      terminal.Take(*next);
      fix = CheckLast(next->legs);
      candidates.erase(next);
    }
    if (candidates.size() == offered) return Drop(kNoProcedure, token);
    if (guessed) Drop(kNotUsed, token);
  }

  void Drop(const char* reason, const std::string& token) {
    errors_ += reason + token;
    whole_ = false;
  }

  void Log(const std::string& text) const {
    RouteLog("rte:  " + text);
    RouteLog("");
    RouteLog("sid:  " + setup.RouteSid);
    RouteLog("awy:  " + setup.RouteAirways);
    RouteLog("star: " + setup.RouteStar);
    RouteLog("");
    if (!errors_.empty()) RouteLog("err:  " + errors_);
    RouteLog("");
  }

  Text<4> origin_, destination_;
  List<std::string> tokens_;
  List<Role> roles_;    // of the tokens
  std::string points_;  // those of setup.RouteAirways, without the airways
  int lastPoint_ = 0;   // the last token that is no airway or procedure
  Part part_ = Part::departure;
  std::string neighbour_;  // the token behind the last departure that was not found by its name
  std::string errors_;
  bool whole_ = true;
};

}  // namespace

bool CheckRoute(std::string_view route, const Text<4>& origin, const Text<4>& destination) {
  return RouteCheck(origin, destination).Run(route);
}

std::string CheckLast(std::string_view legLine) {
  constexpr int kMostWords = 120;
  std::string last;
  for (int n = 1; n <= kMostWords; ++n) {
    const std::string word = PadText(legLine, n);
    if (!word.empty() && !Contains("&.+@", word.substr(0, 1))) last = word;
  }
  return last;
}

std::string LastWpts(const std::string& fixes, std::string_view legLine) {
  std::string_view legs = WithoutHead(legLine);
  if (fixes.empty()) return std::string(legs);
  if (const std::string first = PadText(legs, 1); HoldsWord(fixes, first)) legs = Trim(legs.substr(first.size()));
  return fixes + " " + std::string(legs);
}
