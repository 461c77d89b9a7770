// The words of a SID, STAR or approach, which docs/files.md explains.
#pragma once

#include <functional>
#include <string>
#include <vector>

struct ProcedureSite {
  double elevation = 0;  // ft, of the airport
  bool approach = false;
  std::function<bool(const std::string&)> isPlace;
};

bool NamesRunway(const std::string& word);  // as "RW08" does

// "RW08" for "08" and "rw08" too, and "ALL" for "all". Empty: the word is no runway.
std::string RunwayMeant(const std::string& word);

// Whether the legs of the approach tell the unit where its runway comes.
bool LeadsToRunway(const std::string& approach, const std::string& legs);

// What the unit could not use, as in "unknown word: .RF". Empty: all is well.
std::string WrongRunway(const std::string& word);
std::string WrongWord(const std::vector<std::string>& legs, const ProcedureSite& site);
