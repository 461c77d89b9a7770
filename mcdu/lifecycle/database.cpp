/*
 * Turns the loaded navaid records into the validity texts of the database and into lists of record
 * positions by kind and by ident. Both functions read navdata.Navaids and store their results in
 * navdata without changing a record. The search for the cycle record includes element 0, while the
 * indexes start at element 1.
 */
#include "mcdu/lifecycle/database.h"

#include <chrono>

#include "mcdu/common/sorting.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "platform/text.h"

namespace {

using std::chrono::days;
using std::chrono::sys_days;

constexpr days kCycle{28};

// Six digits DDMMYY of the cycle record. A month of 13 is January of the next year, a day of 0 the last of the month
// before; two digits of a year below 30 mean this century.
sys_days ReadDate(std::string_view digits) {
  const auto piece = [&](size_t at) { return static_cast<int>(Val(digits.substr(at, 2))); };
  const int month = piece(2), year = piece(4);
  const std::chrono::year_month january{std::chrono::year(year < 30 ? 2000 + year : 1900 + year), std::chrono::January};
  // Counting from the first of the month lets day 0 and month 13 carry over. "100113" is January
  // 2013 plus 0 months plus 9 days, so 10 January.
  return sys_days((january + std::chrono::months(month - 1)) / 1) + days(piece(0) - 1);
}

std::string DayAndMonth(sys_days date) {
  const std::chrono::year_month_day parts(date);
  return std::to_string(unsigned(parts.day())) + session.MonthNames[unsigned(parts.month())];
}

std::string Validity(sys_days first, sys_days last) {
  return DayAndMonth(first) + "-" + DayAndMonth(last);
}

// Cuts off the unused end. Entries run from 1 to count, and element 0 holds the count.
void Shrink(List<int32_t>& index, int count) {
  index.Resize(count);
  index[0] = count;
}

}  // namespace

void ReadCycleTexts() {
  for (int i = 0; i <= navdata.Navaids.Last(); ++i) {
    const NavaidRec& record = navdata.Navaids[i];
    if (record.Kind != "CYC") continue;
    const sys_days first = ReadDate(record.Name.Full().substr(17, 6)),
                   last = ReadDate(record.Name.Full().substr(24, 6));
    navdata.ActiveDbText = Validity(first, last);
    // Both ends move back 28 days: 10JAN-7FEB gives 13DEC-10JAN.
    navdata.SecondDbText = Validity(first - kCycle, last - kCycle);
  }
  if (!settings.CycleInfo1.empty()) navdata.ActiveDbText = platform::Legible(platform::Upper(settings.CycleInfo1));
  if (!settings.CycleInfo2.empty()) navdata.SecondDbText = platform::Legible(platform::Upper(settings.CycleInfo2));
}

void BuildIndexes() {
  const List<NavaidRec>& navaids = navdata.Navaids;
  const int last = navaids.Last();
  int airports = 0, stations = 0, fixes = 0, localizers = 0;
  // The number of each kind is known only after the pass, so each list first gets room for all
  // records.
  for (List<int32_t>* index :
       {&navdata.AirportIndex, &navdata.NavaidIndex, &navdata.FixIndex, &navdata.IlsIndex, &navdata.IdentIndex}) {
    *index = List<int32_t>(last);
  }
  List<std::string> keys(last);
  for (int i = 1; i <= last; ++i) {
    const std::string_view kind = navaids[i].Kind.Full();
    keys[i] = navaids[i].Ident.Full();
    navdata.IdentIndex[i] = i;
    if (kind == "ICA") navdata.AirportIndex[++airports] = i;
    if (kind == "FIX") navdata.FixIndex[++fixes] = i;
    // An ILS is listed here and again in IlsIndex.
    if (kind == "NDB" || kind == "VOR" || kind == "ILS") navdata.NavaidIndex[++stations] = i;
    if (kind == "ILS") navdata.IlsIndex[++localizers] = i;
  }
  Shrink(navdata.AirportIndex, airports);
  Shrink(navdata.NavaidIndex, stations);
  Shrink(navdata.FixIndex, fixes);
  Shrink(navdata.IlsIndex, localizers);
  // Sorts the copied idents and carries the positions along; the records stay put, so the indexes
  // by kind remain right.
  QuickSort(keys, navdata.IdentIndex, 1, last);
}
