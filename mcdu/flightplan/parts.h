// The parts of which a plan is made, and the fixes that they share. Where one part ends at the fix with which the next
// begins, the plan has one leg. Its Kind and Name are those of one of them, its owner; the others are noted in its
// Spare field, so that a stored plan still knows them.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "mcdu/state/records.h"

// The values are the letters noted in a leg.
enum class Part : char {
  sid = 'D',
  sidTransition = 'd',
  route = 'R',
  starTransition = 's',
  star = 'S',
  via = 'a',
  approach = 'A',
};
using Parts = std::vector<Part>;

// What the legs of a procedure get, by the names in SetData. The route has neither.
int16_t KindOf(Part part);
std::string LabelOf(Part part);

Part OwnerOf(const LegRec& leg);
Parts PartsOf(const LegRec& leg);  // the owner first, then the others in the order in which they would follow it

// The part that the limits of the leg count for: the one that has brought its altitude, or without one its speed, which
// need not be the owner. The pilot's own are the route's.
Part LimitsOf(const LegRec& leg);
void SetLimitsOf(LegRec& leg, Part part);  // after the limits themselves; matters at a shared fix only
inline bool IsDeparture(Part part) {
  return part == Part::sid || part == Part::sidTransition;
}
inline bool IsArrival(Part part) {
  return !IsDeparture(part) && part != Part::route;
}

bool SpeedIsPilots(const LegRec& leg);            // the leg has a speed limit, and no procedure has brought it
void SetSpeedIsPilots(LegRec& leg, bool pilots);  // after the speed itself

// The leg belongs to these parts from now on, of which there is one at least. The first owns it.
void SetParts(LegRec& leg, const Parts& parts);

void ShareFix(int row, Part part);  // that part has the leg in the row too, and a hold at it
LegRec Unshared(LegRec leg);        // without the note of other parts, as other programs get it

// The leg in the row is to stand for another one at the same fix as well, which the caller removes. It takes over the
// parts of that one, and its constraints where it has none. Those of the route are the pilot's, and come first.
void MergeInto(int row, const LegRec& other);

void TakeOverConstraints(LegRec& leg, const LegRec& from);  // where the leg has none
void ImposeConstraints(LegRec& leg, const LegRec& from);    // in place of its own
