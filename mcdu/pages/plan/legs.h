// LEGS shows five rows of a circular list: legs.cpp builds the page, legs_list.cpp the list, legs_rows.cpp a row of it.
#pragma once

#include <string>

#include "mcdu/state/records.h"

// What the page writes at the left of a leg's row, as markup. Its line-select keys know the leg by this text.
std::string LegsRowText(const LegRec& leg);

// The entry of screen.PlanLegs that a line of the page shows. Behind the last one the list begins again.
int EntryOn(int line);

// Hours and minutes of a leg's time (10 s from now): the clock's in flight and for what is past, else the time to go.
std::string LegTime(int eta);

// Fills screen.PlanLegs with the list of flightplan/leg_list.h. Tidies the plan before, but never the leg being flown.
void ListLegs();

// The fields of a line pair, each as it stands behind its tag. The page never clears the screen, so it writes them all.
struct LegsRow {
  std::string smallLeft = " ", smallCentre = " ", smallInner = " ", smallRight = " ";
  std::string left = " ", centre = " ", inner = " ", right = " ";
};

// Composes the rows of one build, from the top of the screen.
class LegsRows {
 public:
  LegsRow Row(int line, int entry);  // line 1-5 of the screen, entry of screen.PlanLegs
  bool MissedAppShown = false;       // one of the rows belonged to the missed approach

 private:
  struct Entry;
  std::string Distance(const Entry& entry);
  LegsRow HoldRow(const Entry& entry);

  bool unitShown = false;  // the first distance alone bears "NM"
  int holdRows = 0;
};

bool PredictionsShown();  // the weight is known, and the flight is not over
