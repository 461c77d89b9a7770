#include "mcdu/editing/entry.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "mcdu/common/geometry.h"
#include "mcdu/common/magvar.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/holding.h"
#include "mcdu/flightplan/leg_text.h"
#include "mcdu/flightplan/legs.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/parts.h"
#include "mcdu/routes/airways.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kFarthestPoint = 999.9;  // NM from the place of a place/bearing/distance entry

struct PlaceBearing {
  std::string place;
  double bearing = 0;  // deg magnetic
};

std::vector<std::string> SplitAtSlashes(const std::string& text) {
  const auto slashes = std::count(text.begin(), text.end(), '/');
  std::vector<std::string> fields;
  for (int n = 1; n <= slashes + 1; ++n) fields.push_back(ExtractSlash(text, n));
  return fields;
}

// "250/FL120B"; one of the two may be missing.
std::optional<Constraint> ReadSpeedAndAltitude(const std::string& speed, const std::string& altitude) {
  const auto constraint = ReadConstraint(speed, altitude);
  return constraint && constraint->Empty() ? std::nullopt : constraint;
}

// The text behind "fix/": a plain number below 400 is a speed, anything else an altitude. A program's line has nobody
// to type it again, so it keeps its fix whatever the speed.
std::optional<Constraint> ReadSpeedOrAltitude(const std::string& text, bool byPilot) {
  constexpr double kLeastAltitude = 400;
  const auto number = PlainNumber(text);
  if (!number || *number >= kLeastAltitude) return ReadSpeedAndAltitude("", text);
  return byPilot || ReadSpeed(text) ? ReadSpeedAndAltitude(text, "") : Constraint{*number, {}};
}

std::optional<PlaceBearing> ReadPlaceBearing(const std::string& text) {
  const size_t dash = text.rfind('-');
  if (dash == std::string::npos || dash == 0) return {};
  const auto bearing = PlainNumber(std::string_view(text).substr(dash + 1));
  if (!bearing) return {};
  return PlaceBearing{text.substr(0, dash), *bearing};
}

// One half of a position: a hemisphere letter and digits, perhaps with blanks and a point.
bool IsCoordinate(std::string_view text, std::string_view hemispheres) {
  return text.size() > 1 && hemispheres.find(text[0]) != std::string_view::npos &&
         text.find_first_not_of("0123456789. ", 1) == std::string_view::npos &&
         text.find_first_of("0123456789") != std::string_view::npos;
}

bool MinutesFit(std::string_view digits, size_t degreeDigits) {
  return Val(digits.substr(1 + degreeDigits, 2)) < 60;
}

// Of an airway or a fix: letters and digits, but no number.
bool IsName(std::string_view text) {
  const auto isLetter = [](char c) { return c >= 'A' && c <= 'Z'; };
  return std::any_of(text.begin(), text.end(), isLetter) &&
         std::all_of(text.begin(), text.end(), [&](char c) { return isLetter(c) || (c >= '0' && c <= '9'); });
}

// The path tokens behind a fix, ".CRS090" of "VRB.CRS090"; empty: there are none.
std::string_view PathBehind(std::string_view fix) {
  const size_t point = fix.find('.');
  LegRec trial;
  return point != fix.npos && SetPath(trial, fix.substr(point)) ? fix.substr(point) : std::string_view();
}

void PutPath(LegRec& leg, std::string_view path) {
  if (path.empty()) return;
  leg.Code &= ~kPathBits;
  SetPath(leg, path);
  leg.Code |= kLegFromDatabase;
  if (leg.Code & kLegDme) leg.Code |= kLegAbove;
}

// One entry beside the selected leg, read by its form.
class Entry {
 public:
  Entry(std::string text, bool byPilot) : text_(std::move(text)), byPilot_(byPilot), row_(SetData.SelectedLeg) {}

  void Enter() {
    const std::vector<std::string> fields = SplitAtSlashes(text_);
    if (text_ == "CLR" && byPilot_ && screen.LastScratchKey == kKeyClr) {
      Delete();
    } else if (fields.size() == 1) {
      if (!InsertAltitudeLeg()) InsertFix(text_, {});
    } else if (fields.size() == 2) {
      EnterPair(fields[0], fields[1]);
    } else if (fields.size() == 3) {
      InsertPlaceBearingDistance(fields[0], PlainNumber(fields[1]), PlainNumber(fields[2]));
    } else {
      Refuse(kInvalidEntry);
    }
  }

 private:
  LegRec& Leg() { return plan.FlightLegs[row_]; }
  static bool IsArcEnd(int row) { return Contains(plan.FlightLegs[row].Ident, kArcMark); }
  bool PilotChooses() const { return byPilot_ && !plan.AutoPickNearest; }

  // Before a hold that is being flown a new leg would take the aircraft out of it, so it goes behind.
  void ChooseRowForNewLeg() {
    if (!byPilot_ || row_ != SetData.ActiveLeg || !(Leg().Code & kLegHold) || !ShownHoldIsFlown()) return;
    row_ = RowBehind(row_);
    SetData.SelectedLeg = static_cast<int16_t>(row_);
  }

  void EnterPair(const std::string& first, const std::string& second) {
    if (IsCoordinate(first, "NS") && IsCoordinate(second, "EW")) {
      InsertPosition(CoordinateDigits(first), CoordinateDigits(second));
      return;
    }
    const auto from = ReadPlaceBearing(first), to = ReadPlaceBearing(second);
    if (from && to) {
      InsertCrossing(*from, *to);
    } else if (const auto both = ReadSpeedAndAltitude(first, second)) {
      Constrain(*both);
    } else if (const auto one = ReadSpeedOrAltitude(second, byPilot_); one && !first.empty() && !PlainNumber(first)) {
      InsertFix(first, *one);
    } else if (IsName(first) && IsName(second)) {
      InsertAlongAirway(first, second);
    } else {
      Refuse(kInvalidEntry);
    }
  }

  void InsertAlongAirway(const std::string& airway, const std::string& fix) {
    ChooseRowForNewLeg();
    const int count = JoinAirway(row_, airway, fix, 0);
    if (count == 0) {
      Refuse(kAirwayInvalid);
      return;
    }
    plan.FoundNavs.Add(RecordOf(plan.FlightLegs[row_ + count - 1]));
    Accept();
  }

  void Delete() {
    while (IsArcEnd(row_)) ++row_;  // the pilot has seen the fix behind it
    if (!plan.FlightLegs.Has(row_)) return;
    const bool own = OwnerOf(Leg()) == Part::route;
    RemoveLeg(row_);
    while (!own && IsArcEnd(row_ - 1)) RemoveLeg(--row_);  // the procedure's way to its fix goes with that
    Accept();
  }

  // In a program's line a constraint without a fix belongs to no row.
  void Constrain(const Constraint& constraint) {
    if (!byPilot_ || !plan.FlightLegs.Has(row_) || IsDiscontinuity(Leg()) || !constraint.Fits(Leg())) {
      Refuse(kNotAllowed);
      return;
    }
    constraint.PutOn(Leg());
    Accept();
  }

  // "(3000)" or "(FL120)": flown until the altitude is reached.
  bool InsertAltitudeLeg() {
    if (text_.size() < 3 || text_.front() != '(' || text_.back() != ')') return false;
    const auto altitude = ReadAltitude(text_.substr(1, text_.size() - 2), false);
    if (!altitude || altitude->limit != AltitudeLimit::at) return false;
    Insert(AltitudeLeg(altitude->feet));
    return true;
  }

  // A fix of the database, perhaps with path tokens behind it (VRB.CRS090).
  void InsertFix(const std::string& text, const Constraint& constraint) {
    const std::string_view path = PathBehind(text);
    const std::string ident = text.substr(0, text.size() - path.size());
    ChooseRowForNewLeg();
    const bool rowHoldsIt =
        plan.FlightLegs.Has(row_) && Leg().Ident == ident && !(Leg().Code & kLegHold) && constraint.Fits(Leg());
    if (PilotChooses() && rowHoldsIt) {
      plan.FoundNavs.Add(RecordOf(Leg()));
    } else {
      FindNavs(ident, 0, "", 0);
      if (plan.FoundNavs.Last() != 1) {
        AskPilot();
        return;
      }
      InsertLeg(row_, NewLeg(plan.FoundNavs[1]));
      if (HoldFollows(row_)) ImposeConstraints(Leg(), plan.FlightLegs[row_ + 1]);  // those of the fix passed before it
    }
    PutPath(Leg(), path);
    constraint.PutOn(Leg());
    Accept();
  }

  // No candidate, or too many.
  void AskPilot() {
    if (!byPilot_) return;
    if (plan.FoundNavs.Empty()) {
      AddMsg(msg::kNotInDataBase, 1);
    } else {
      plan.SelWptPage = 1;
      side.AmbiguousEntry = text_;
      ShowPage("SELWPT");
    }
  }

  void InsertPosition(const std::string& latitude, const std::string& longitude) {
    const std::optional<double> lat = ParseLat(latitude), lon = ParseLon(longitude);
    if (!lat || !lon) {
      Refuse(kInvalidEntry);
      return;
    }
    if (std::abs(*lat) > 90 || std::abs(*lon) > 180 || !MinutesFit(latitude, 2) || !MinutesFit(longitude, 3)) {
      Refuse(kOutOfRange);
      return;
    }
    InsertPoint("LLX", *lat, *lon, 0);
  }

  // The crossing of two bearings, VRA-045/VRB-300.
  void InsertCrossing(const PlaceBearing& first, const PlaceBearing& second) {
    if (first.bearing > 360 || second.bearing > 360) {
      Refuse(kOutOfRange);
      return;
    }
    const auto from = FindPlace(first.place);
    const auto to = from ? FindPlace(second.place) : std::nullopt;
    if (!to) return;
    double lat = 0, lon = 0;
    if (!RadialIntersection(from->Lat, from->Lon, TrueBearing(*from, first.bearing), to->Lat, to->Lon,
                            TrueBearing(*to, second.bearing), lat, lon)) {
      Refuse(kInvalidEntry);
      return;
    }
    InsertPoint("PBX", lat, lon, 0);
  }

  void InsertPlaceBearingDistance(const std::string& name, std::optional<double> bearing,
                                  std::optional<double> distance) {
    if (name.empty() || !bearing || !distance) {
      Refuse(kInvalidEntry);
      return;
    }
    if (*bearing > 360 || *distance == 0 || *distance > kFarthestPoint) {
      Refuse(kOutOfRange);
      return;
    }
    const auto place = FindPlace(name);
    if (!place) return;
    double lat = place->Lat, lon = place->Lon;
    PlaceBrgDist(lat, lon, TrueBearing(*place, *bearing), *distance);
    InsertPoint("PBD", lat, lon, *distance);
  }

  // The nearest place of that name; the pilot is told when there is none.
  std::optional<NavaidRec> FindPlace(const std::string& name) {
    const std::optional<NavaidRec> place = FindNearest(name);
    if (!place) AskPilot();
    plan.FoundNavs.Clear();
    return place;
  }

  static double TrueBearing(const NavaidRec& place, double magnetic) {
    return Norm360(magnetic - GetMagVar(place.Lat, place.Lon));
  }

  void InsertPoint(const std::string& prefix, double lat, double lon, double distance) {
    NavaidRec point;
    point.Kind = "WPD";
    point.Name = text_;
    point.Ident = FreeIdent(prefix);
    point.Lat = lat;
    point.Lon = lon;
    LegRec leg = NewLeg(point);
    leg.Name = text_;
    leg.Dme = static_cast<float>(distance);
    Insert(leg);
  }

  // The lowest number that neither the plan nor the one that ERASE brings back has in use.
  static std::string FreeIdent(const std::string& prefix) {
    for (int number = 1;; ++number) {
      const std::string ident = prefix + Format(number, "00");
      const auto hasIt = [&](const LegRec& leg) { return leg.Ident == ident; };
      const auto &planned = plan.FlightLegs, &saved = plan.SavedLegs;
      if (std::none_of(planned.begin(), planned.end(), hasIt) && std::none_of(saved.begin(), saved.end(), hasIt)) {
        return ident;
      }
    }
  }

  void Insert(const LegRec& leg) {
    NavaidRec found = RecordOf(leg);
    found.Kind = "WPD";  // a place made by an entry
    plan.FoundNavs.Add(found);
    ChooseRowForNewLeg();
    InsertLeg(row_, leg);
    Accept();
  }

  void Accept() {
    SetData.RouteModified = true;
    predictions.PredictionsDue = true;
    if (!PilotChooses()) return;
    side.ScratchText = "";
    if (side.CurrentPage != "LEGS") ShowPage("CLEAR");
    ShowPage("LEGS");
  }

  // The asterisks keep the text in the scratchpad: the revision pages empty it after the call otherwise.
  void Refuse(const char* why) {
    if (byPilot_) ::Refuse(std::string("*") + why + "*");
  }

  std::string text_;
  bool byPilot_;
  int row_;
};

}  // namespace

void WptInput(const std::string& entry, EnteredBy by) {
  plan.FoundNavs.Clear();
  SetData.SelectedLeg = static_cast<int16_t>(std::clamp<int>(SetData.SelectedLeg, 1, plan.FlightLegs.Last() + 1));
  const bool byPilot = by == EnteredBy::pilot;
  if (byPilot) side.ScratchText = entry;
  const std::string_view text = Trim(entry);
  if (!text.empty()) Entry(std::string(text), byPilot).Enter();
}

void PutTypedWithFix(LegRec& leg, const std::string& entry) {
  PutPath(leg, PathBehind(ExtractSlash(entry, 1)));
  if (const auto constraint = ReadSpeedOrAltitude(ExtractSlash(entry, 2), true)) constraint->PutOn(leg);
}
