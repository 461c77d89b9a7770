// Airway files written by a test, in its current folder.
#pragma once

#include <algorithm>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

#include "mcdu/common/files/record_files.h"
#include "mcdu/state/navdata.h"
#include "platform/test_folder.h"
#include "tests/plan_fixture.h"

class AirwayNetwork {
 public:
  // In the order of the alphabet. The first one gets number 1.
  void AddFix(const std::string& ident, double lat, double lon, const char* kind = "X") {
    AwyFixRec fix;
    fix.Ident = ident;
    fix.Lat = lat;
    fix.Lon = lon;
    fix.Kind = kind;
    fixes_.Add(fix);
  }

  // Its fixes in order, as FixNo takes them; a "|" makes the point before it the end of a stretch.
  void AddAirway(const std::string& name, const std::string& idents) {
    AwyIndexRec airway;
    airway.Name = name;
    airway.FirstPoint = points_.Last() * static_cast<int32_t>(PackedSize<AwyPointRec>);
    names_.Add(airway);
    std::istringstream words(idents);
    for (std::string word; words >> word;) {
      if (word == "|") {
        points_[points_.Last()].EndMark = "X";
        continue;
      }
      AwyPointRec point;
      point.Fix = FixNo(word);
      point.Airway = static_cast<int16_t>(names_.Last());
      point.NodeMark = "X";
      uses_.Add({static_cast<int16_t>(point.Fix), points_.Add(point)});
    }
  }

  // DELTA is the first fix of that ident, DELTA' the second.
  int32_t FixNo(const std::string& ident) const {
    if (ident.ends_with('\'')) return FixNo(ident.substr(0, ident.size() - 1)) + 1;
    const auto fix = std::find_if(fixes_.begin(), fixes_.end(), [&](const AwyFixRec& f) { return f.Ident == ident; });
    return fix == fixes_.end() ? 0 : static_cast<int32_t>(fix - fixes_.begin()) + 1;
  }

  void Write() {
    navdata.NavDir = platform::CurrentFolder() + "\\";
    std::stable_sort(uses_.begin(), uses_.end(), [](const auto& a, const auto& b) { return a.Fix < b.Fix; });
    WriteBytes("cdu.awn", PackAll(fixes_), platform::Lasts::thisRun);
    WriteBytes("cdu.awp", PackAll(points_, 1), platform::Lasts::thisRun);
    WriteBytes("cdu.awi", PackAll(names_, 1), platform::Lasts::thisRun);
    WriteBytes("cdu.awo", PackAll(uses_, 1), platform::Lasts::thisRun);
  }

 private:
  List<AwyFixRec> fixes_;
  List<AwyPointRec> points_;
  List<AwyIndexRec> names_;
  List<AwyFixIndexRec> uses_;
};

// The fixes of the example database from west to east, and SOUTH beside them.
class AirwayTest : public PlanTest {
 protected:
  void SetUp() override {
    PlanTest::SetUp();
    network.AddFix("ALFAA", 50.2, 8.3);
    network.AddFix("BRAVO", 50.6, 8.8, "N");
    network.AddFix("DELTA", 50.3, 9.3);
    network.AddFix("DELTA", 40.0, -3.0);
    network.AddFix("SOUTH", 49.0, 8.3);
    network.AddFix("VRA", 50.0, 8.0);
    network.AddFix("VRB", 50.5, 9.5);
    network.AddAirway("BOTH12", "VRA ALFAA BRAVO DELTA VRB | VRB DELTA BRAVO ALFAA VRA |");
    network.AddAirway("RING", "VRA ALFAA BRAVO VRA");
    network.AddAirway("ONE", "VRA ALFAA SOUTH VRB");
    network.Write();
  }

  platform::TestFolder folder;
  AirwayNetwork network;
};
