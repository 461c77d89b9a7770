// NAV DATA: looking an airport, a navaid or a fix up, and defining a waypoint of the pilot's own.
#include "mcdu/pages/system/navdata.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <string>

#include "mcdu/common/files/nav_files.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/pages/page_text.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/side.h"

namespace {

// The first record of the index that fits; 0: none.
template <class Test>
int32_t FirstOf(const List<int32_t>& index, Test fits) {
  const auto found = std::ranges::find_if(index, [&](int32_t entry) { return fits(navdata.Navaids[entry]); });
  return found == index.end() ? 0 : *found;
}

int32_t WithIdent(const List<int32_t>& index, const std::string& ident) {
  return FirstOf(index, [&](const NavaidRec& record) { return record.Ident == ident; });
}

int32_t AirportNamed(const std::string& part) {
  return FirstOf(navdata.AirportIndex,
                 [&](const NavaidRec& airport) { return !airport.Name.Blank() && Contains(airport.Name, part); });
}

// A search that finds nothing ends on the entry page, without a word.
void ShowFound(int32_t entry, const char* page) {
  side.NavDataEntry = entry;
  ShowPage(entry != 0 ? page : "NAVDATA");
}

void LookUpAirport() {
  const std::string entry = TakeEntry();
  const int32_t airport = FindAirport(entry);
  ShowFound(airport != 0 ? airport : AirportNamed(entry), "NAVDICA");
}

void LookUp(const List<int32_t>& index, const char* page) {
  ShowFound(WithIdent(index, TakeEntry()), page);
}

void CopyIdentShown() {
  side.ScratchText = ShownText(&ScreenFields::tl, 1);
}

// The pages of a navaid and of a fix. false: the key asks for the next of the ident, and there is none.
bool ReferenceKeys(int key, const List<int32_t>& index, const char* page) {
  if (key == L1) {
    side.ScratchText.empty() ? CopyIdentShown() : LookUp(index, page);
  } else if (key == L6) {
    ShowPage("NAVDATA");
  } else {
    const int32_t next = NextOfSameIdent(index);
    if (next == 0) return false;
    ShowFound(next, page);
  }
  return true;
}

void EmptyWorkEntry() {
  NavaidRec& work = navdata.SupNavaids[0];
  work.Lat = kNoLatitude;
  work.Lon = kNoLongitude;
  work.Name = Boxes(5);
  work.Ident = Boxes(5);
}

void BeginWaypoint() {
  EmptyWorkEntry();
  ShowPage("NAVDFXS");
}

bool SaveWaypoint() {
  List<NavaidRec>& stored = navdata.SupNavaids;
  const int added = stored.Add(stored[0]);
  if (!WriteSupNavaids()) {
    stored.Remove(added);
    return false;
  }
  EmptyWorkEntry();  // before the pause, in which a second press would store it again
  ShowError("STORED");
  return true;
}

bool SetAngle(double& angle, std::optional<double> entered, double limit) {
  if (!entered || std::abs(*entered) > limit) return false;
  angle = *entered;
  return true;
}

// false: no position, or one that is not on the earth.
bool FillWorkEntry(int key, const std::string& entry) {
  NavaidRec& work = navdata.SupNavaids[0];
  if (key == L3) return SetAngle(work.Lat, ParseLat(entry), 90);
  if (key == R3) return SetAngle(work.Lon, ParseLon(entry), 180);
  work.Ident = entry;
  work.Name = entry;
  return true;
}

}  // namespace

bool NavDataKeys(int key) {
  switch (key) {
    case L1:
      side.ScratchText.empty() ? BeginWaypoint() : LookUp(navdata.FixIndex, "NAVDFIX");
      return true;
    case L2:
      LookUpAirport();
      return true;
    case R1:
      LookUp(navdata.NavaidIndex, "NAVDNAV");
      return true;
    case R5:
      ShowPage("NAVSUMM");
      return true;
    case L6:
      ShowPage("INDEX");
      return true;
    case R6:
      ShowPage("NAVDB");
      return true;
  }
  return false;
}

bool AirportDataKeys(int key) {
  const bool typed = !side.ScratchText.empty();
  if (key == L1) typed ? LookUpAirport() : CopyIdentShown();
  if (key == L2 && typed) ShowFound(AirportNamed(TakeEntry()), "NAVDICA");
  if (key == L6) ShowPage("NAVDATA");
  return true;
}

bool NavaidDataKeys(int key) {
  return ReferenceKeys(key, navdata.NavaidIndex, "NAVDNAV");
}

bool FixDataKeys(int key) {
  ReferenceKeys(key, navdata.FixIndex, "NAVDFIX");
  return true;
}

bool NewWaypointKeys(int key) {
  if (key == R6 && WorkEntryComplete()) return SaveWaypoint();
  if (key == L6) ShowPage("NAVDATA");
  const bool takesEntry = key == L1 || key == L2 || key == L3 || key == R3;
  if (!takesEntry || side.ScratchText.empty()) return true;
  if (!FillWorkEntry(key, TakeEntry())) return false;
  ShowPage("NAVDFXS");
  return true;
}

bool NavAreaKeys(int key) {
  if (key == L6) ShowPage("NAVDATA");
  return true;
}
