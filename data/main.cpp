// pack_data TABLES FOLDER            packs the tables into a folder that the unit can start in
// pack_data --random N M FOLDER      packs N made-up navaids and M airway points
#include <cstdlib>
#include <iostream>

#include "data/pack.h"

int main(int count, char** words) {
  const std::string first = count > 1 ? words[1] : "";
  if (count == 5 && first == "--random") {
    PackRandom(words[4], std::atoi(words[2]), std::atoi(words[3]));
    return 0;
  }
  if (count != 3) {
    std::cerr << "usage: pack_data TABLES FOLDER | pack_data --random NAVAIDS POINTS FOLDER\n";
    return 2;
  }
  const std::string wrong = PackTables(first, words[2]);
  if (!wrong.empty()) std::cerr << wrong << '\n';
  return wrong.empty() ? 0 : 1;
}
