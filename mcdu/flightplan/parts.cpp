/*
 * Keeps account of the parts of the plan that share a leg. Kind and Name tell the owner; Spare
 * holds a note with the letters of the other parts, a mark for the one that brought the limits,
 * and a slash if the speed is the pilot's. PartsOf, LimitsOf and SpeedIsPilots read it, and
 * NoteOthers writes it anew. Whoever changes the owner or the note must therefore first read what
 * is to survive.
 */
#include "mcdu/flightplan/parts.h"

#include <algorithm>
#include <span>

#include "mcdu/flightplan/legs.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/stored.h"

namespace {

// Which of them owns a shared fix: a SID ends with its last fix, and a part of the arrival begins with its first.
constexpr Part kByPrecedence[] = {Part::sid,  Part::sidTransition,  Part::approach, Part::via,
                                  Part::star, Part::starTransition, Part::route};

constexpr char kBeforeVia[] = "|";  // in a label

// In the note of other parts, behind the letter of the one that has brought the limits. Before all letters: the route.
// Only a departure's leg has it; whoever has limited a leg of the arrival, the descent meets the limit.
constexpr char kLimitsMark = '!';

constexpr char kPilotsSpeed = '/';  // ends the note

bool HasLimits(const LegRec& leg) {
  return leg.AltCstr < 0 || leg.Speed < 0;
}

void NoteOthers(LegRec& leg, std::span<const Part> others, Part limits) {
  // No mark is needed when the owner has brought the limits, since LimitsOf falls back on the
  // owner.
  const bool marked = HasLimits(leg) && IsDeparture(OwnerOf(leg)) && limits != OwnerOf(leg);
  std::string letters;
  if (marked && limits == Part::route && !others.empty()) letters += kLimitsMark;
  for (const Part part : others) {
    letters += static_cast<char>(part);
    if (marked && part == limits && part != Part::route) letters += kLimitsMark;
  }
  // This still reads the old note, so it has to come before Spare is assigned.
  if (SpeedIsPilots(leg)) letters += kPilotsSpeed;
  if (leg.Spare != letters) leg.Spare = letters;
}

// The label of a direct-to target tells the guidance how to fly there.
void Relabel(LegRec& leg, std::string_view label) {
  if (!leg.Name.Full().starts_with(kDirectToMark)) SetLabel(leg, label);
}

void Share(LegRec& leg, Part part) {
  Parts parts = PartsOf(leg);
  if (std::ranges::count(parts, part) > 0) return;
  // Added at the end, so the owner, which stands first, stays the same even if the new part has
  // precedence.
  parts.push_back(part);
  SetParts(leg, parts);
}

}  // namespace

int16_t KindOf(Part part) {
  switch (part) {
    case Part::sid:
      return kKindSid;
    case Part::sidTransition:
      return kKindSidTransition;
    case Part::starTransition:
      return kKindStarTransition;
    case Part::star:
      return kKindStar;
    // These two have one kind. OwnerOf tells them apart by the bar that LabelOf puts into the
    // label of a via.
    case Part::via:
    case Part::approach:
      return kKindApproach;
    default:
      return 0;
  }
}

std::string LabelOf(Part part) {
  const std::string mark(kProcedureMark);
  switch (part) {
    case Part::sid:
    case Part::sidTransition:
      return mark + SetData.SidName.Str();
    case Part::starTransition:
    case Part::star:
      return mark + SetData.StarName.Str();
    case Part::via:
      return mark + SetData.ApprName.Str() + kBeforeVia + SetData.ApprVia.Str();
    case Part::approach:
      return mark + SetData.ApprName.Str();
    default:
      return "";
  }
}

Part OwnerOf(const LegRec& leg) {
  if (leg.Kind >= kKindApproach) return Contains(leg.Name, kBeforeVia) ? Part::via : Part::approach;
  // Kind 0 matches the route, last in the list.
  for (const Part part : kByPrecedence) {
    if (leg.Kind == KindOf(part)) return part;
  }
  return Part::route;
}

Parts PartsOf(const LegRec& leg) {
  // The owner comes first. SetParts and the callers that cut it off with subspan(1) rely on that.
  Parts parts{OwnerOf(leg)};
  for (const Part part : kByPrecedence) {
    if (part != parts.front() && Contains(leg.Spare, std::string(1, static_cast<char>(part)))) parts.push_back(part);
  }
  return parts;
}

Part LimitsOf(const LegRec& leg) {
  const std::string_view note = leg.Spare.Trim();
  const size_t mark = note.find(kLimitsMark);
  if (mark == std::string_view::npos) return OwnerOf(leg);
  // A mark at the very start means the route; otherwise the letter before it names the part.
  return mark == 0 ? Part::route : static_cast<Part>(note[mark - 1]);
}

// Leaves no mark on a leg without limits or on one of the arrival, nor for a part other than the
// route that does not share the leg.
void SetLimitsOf(LegRec& leg, Part part) {
  const Parts parts = PartsOf(leg);
  NoteOthers(leg, std::span(parts).subspan(1), part);
}

bool SpeedIsPilots(const LegRec& leg) {
  // A slash left over from a speed that has been removed does not count.
  return leg.Speed < 0 && leg.Spare.Trim().find(kPilotsSpeed) != std::string_view::npos;
}

void SetSpeedIsPilots(LegRec& leg, bool pilots) {
  std::string note = leg.Spare.Str();
  std::erase(note, kPilotsSpeed);
  if (pilots) note += kPilotsSpeed;
  if (leg.Spare != note) leg.Spare = note;
}

void SetParts(LegRec& leg, const Parts& parts) {
  // Read before the owner changes: without a mark the limits belong to the old owner, and
  // afterwards LimitsOf would name the new one.
  const Part limits = LimitsOf(leg);
  if (const Part owner = parts.front(); owner != OwnerOf(leg)) {
    leg.Kind = KindOf(owner);
    Relabel(leg, LabelOf(owner));
  }
  NoteOthers(leg, std::span(parts).subspan(1), limits);
}

void ShareFix(int row, Part part) {
  List<LegRec>& legs = plan.FlightLegs;
  row = RowOfFix(row);
  if (!legs.Has(row) || IsDiscontinuity(legs[row])) return;
  Share(legs[row], part);
  // The hold repeats its fix as a leg of its own, so it has to note the same parts.
  if (HoldFollows(row)) Share(legs[row + 1], part);
}

LegRec Unshared(LegRec leg) {
  // The mark and the slash go with the letters: the limits then count as the owner's, and the
  // speed no longer as the pilot's.
  if (!leg.Spare.Blank()) leg.Spare = "";
  return leg;
}

void MergeInto(int row, const LegRec& other) {
  LegRec& leg = plan.FlightLegs[RowOfFix(row)];
  const bool pilots = OwnerOf(other) == Part::route && OwnerOf(leg) != Part::route;
  // The parts have to be noted first, because SetLimitsOf can mark only what is in the note.
  for (const Part part : PartsOf(other)) ShareFix(row, part);
  pilots ? ImposeConstraints(leg, other) : TakeOverConstraints(leg, other);
}

void TakeOverConstraints(LegRec& leg, const LegRec& from) {
  // The leg's own limits are laid over the others again, so they win and the others fill the gaps.
  // With own speed -250 and no altitude, against -5000 and -220, the result is -5000 and -250.
  const LegRec own = leg;
  ImposeConstraints(leg, from);
  ImposeConstraints(leg, own);
}

void ImposeConstraints(LegRec& leg, const LegRec& from) {
  // The altitude decides whose limits they are. A speed alone does so only where the leg has no
  // altitude limit.
  const bool counts = from.AltCstr < 0 || (from.Speed < 0 && leg.AltCstr >= 0);
  const Part limits = LimitsOf(counts ? from : leg);
  if (from.AltCstr < 0) {
    leg.AltCstr = from.AltCstr;
    // The old bits go out together, or an earlier "above" would combine with a new "below".
    leg.Code = static_cast<int16_t>((leg.Code & ~kAltitudeBits) | (from.Code & kAltitudeBits));
  }
  if (from.Speed < 0) {
    leg.Speed = from.Speed;
    // Has to precede SetLimitsOf, which rewrites the note and keeps the slash if it finds one.
    SetSpeedIsPilots(leg, SpeedIsPilots(from));
  }
  SetLimitsOf(leg, limits);
}
