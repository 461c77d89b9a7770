#include "data/pack.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iterator>
#include <limits>
#include <map>
#include <random>
#include <set>
#include <sstream>
#include <stdexcept>
#include <vector>

#include "data/magnetic_model.h"
#include "data/procedure_words.h"
#include "mcdu/common/geometry.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/state/records.h"
#include "platform/files.h"
#include "platform/text.h"

namespace fs = std::filesystem;

namespace {

constexpr double kFeetPerMetre = 3.28084;
constexpr double kMetresPerNm = 1852;

// What is packed so far, by its place. Nothing is written before all tables have been read.
using Files = std::map<fs::path, std::string>;

bool IsAirport(std::string_view code) {
  const auto fits = [](char c) { return (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9'); };
  return code.size() == kIcaoLength && std::ranges::all_of(code, fits);
}

struct Row {
  std::string where;  // "runways.txt:12"
  std::string line;
  std::vector<std::string> words;

  [[noreturn]] void Fail(const std::string& why) const { throw std::runtime_error(where + ": " + why); }
  const std::string& Word(size_t i) const {
    if (i >= words.size()) Fail("a column is missing");
    return words[i];
  }
  double Number(size_t i) const {
    const std::string& word = Word(i);
    if (!IsNumber(word[0] == '-' ? word.substr(1) : word)) Fail("no number: " + word);
    return Val(word);
  }
  void EndsBefore(size_t i) const {
    if (words.size() > i) Fail("a column too many: " + words[i]);
  }
  double Angle(size_t i, double most) const {
    const double angle = Number(i);
    if (std::abs(angle) > most) Fail("beyond " + NumText(most) + " degrees: " + Word(i));
    return angle;
  }
  double Latitude(size_t i) const { return Angle(i, 90); }
  double Longitude(size_t i) const { return Angle(i, 180); }
  double Course(size_t i) const { return Angle(i, 360); }
  const std::string& Airport(size_t i) const {
    const std::string& code = Word(i);
    if (!IsAirport(code)) Fail("no code of an airport: " + code);
    return code;
  }
  template <size_t N>
  void Fill(Text<N>& field, const std::string& text) const {
    if (text.size() > N) Fail("more than " + std::to_string(N) + " characters: " + text);
    field = text;
  }
  // The words from there on, with single blanks. A name is only shown, so it may be cut.
  std::string Name(size_t from) const {
    std::string text;
    for (size_t i = from; i < words.size(); ++i) text += (i > from ? " " : "") + words[i];
    return platform::Legible(platform::NameFromUtf8(text));
  }
};

std::vector<std::string> Words(const std::string& text) {
  std::istringstream in(text);
  return {std::istream_iterator<std::string>(in), {}};
}

std::vector<Row> ReadLines(const fs::path& file) {
  std::ifstream in(file);
  if (!in) throw std::runtime_error(file.string() + ": cannot be read");
  std::vector<Row> rows;
  std::string line;
  for (int number = 1; std::getline(in, line); ++number) {
    // The one comes from editors of other systems. The other the unit would take for a part of the runway before it.
    while (line.ends_with('\r') || line.ends_with('\t')) line.pop_back();
    // The unit looks for the section's very name.
    if (line.starts_with('[')) line.resize(line.find_last_not_of(" \t") + 1);
    rows.push_back({file.filename().string() + ":" + std::to_string(number), line, Words(line)});
  }
  return rows;
}

// The lines that are neither blank nor a remark.
std::vector<Row> ReadTable(const fs::path& file, char remark = '#') {
  std::vector<Row> rows = ReadLines(file);
  std::erase_if(rows, [remark](const Row& row) { return row.words.empty() || row.words[0][0] == remark; });
  return rows;
}

void Write(const Files& files) {
  std::vector<platform::Content> contents;
  for (const auto& [file, bytes] : files) {
    fs::create_directories(file.parent_path());
    contents.push_back({platform::FromNative(fs::absolute(file).native()), bytes});
  }
  if (!platform::Save(contents)) throw std::runtime_error("the packed files cannot be written");
}

template <class T>
void PutRecords(Files& files, const fs::path& file, const std::vector<T>& records) {
  std::string& bytes = files[file];
  for (const T& record : records) PutField(bytes, record);
}

// The unit's text files end their lines with CR LF.
void PutText(Files& files, const fs::path& from, const fs::path& to) {
  std::string& text = files[to];
  for (const Row& row : ReadLines(from)) text += row.line + "\r\n";
}

class Airways {
 public:
  // A stretch of the airway: its fixes in order. The stretches of one name stand together, for the unit looks for the
  // name once.
  void Add(const std::string& name, const std::vector<NavaidRec>& fixes) {
    const auto [place, isNew] = places.emplace(name, airways.size());
    if (isNew) airways.push_back({name, {}});
    airways[place->second].second.push_back(fixes);
    for (const NavaidRec& fix : fixes) ++uses[Key(fix)];
    if (fixes.empty()) return;
    AddNode(fixes.front().Ident.Str());
    AddNode(fixes.back().Ident.Str());
  }

  // The unit's lists and its route finder change airways, join and leave them only at nodes. Junctions and the ends of
  // an airway are nodes by themselves.
  void AddNode(const std::string& ident) { nodes.insert(ident); }

  void Write(Files& files, const fs::path& folder) {
    std::vector<AwyFixRec> fixes(1);  // number 0 means "no fix"
    fixes[0].Ident = "";
    std::map<std::string, int32_t> numbers;
    const auto take = [&](const NavaidRec& fix) {
      if (!numbers.emplace(Key(fix), 0).second) return;
      AwyFixRec record;
      record.Ident = fix.Ident;
      record.Lat = fix.Lat;
      record.Lon = fix.Lon;
      const bool node = IsNode(fix);
      record.Kind = node ? "X" : fix.Kind == "VOR" ? "V" : fix.Kind == "NDB" ? "N" : " ";
      record.Mark = node ? "X" : " ";
      record.Spare25 = " ";
      fixes.push_back(record);
    };
    for (const auto& [name, stretches] : airways) {
      for (const Stretch& stretch : stretches) std::ranges::for_each(stretch, take);
    }
    // The unit finds an ident by halving, so equal idents stand together.
    std::sort(fixes.begin(), fixes.end(), [](const AwyFixRec& a, const AwyFixRec& b) {
      return std::tuple(a.Ident.Trim(), a.Lat, a.Lon) < std::tuple(b.Ident.Trim(), b.Lat, b.Lon);
    });
    for (size_t i = 0; i < fixes.size(); ++i) numbers[Key(fixes[i])] = static_cast<int32_t>(i);

    std::vector<AwyPointRec> points;
    std::vector<AwyIndexRec> index;
    for (const auto& [name, stretches] : airways) {
      AwyIndexRec airway;
      airway.Name = name;
      airway.FirstPoint = static_cast<int32_t>(points.size() * PackedSize<AwyPointRec>);
      airway.Spare10 = "";
      index.push_back(airway);
      const auto put = [&](const NavaidRec& fix, bool last) {
        AwyPointRec point;
        point.Fix = numbers[Key(fix)];
        point.Airway = static_cast<int16_t>(index.size());
        point.EndMark = last ? "X" : " ";
        point.NodeMark = IsNode(fix) ? "X" : " ";
        point.Spare8 = "";
        points.push_back(point);
      };
      // Each is stored back to front as well, since the unit walks an airway forward only.
      for (const Stretch& stretch : stretches) {
        for (const NavaidRec& fix : stretch) put(fix, &fix == &stretch.back());
        for (auto fix = stretch.rbegin(); fix != stretch.rend(); ++fix) put(*fix, fix + 1 == stretch.rend());
      }
    }

    std::vector<AwyFixIndexRec> byFix;
    for (size_t i = 0; i < points.size(); ++i) {
      if (points[i].Fix > std::numeric_limits<int16_t>::max()) continue;  // the file has no room for a greater number
      AwyFixIndexRec use;
      use.Fix = static_cast<int16_t>(points[i].Fix);
      use.PointRecord = static_cast<int32_t>(i) + 1;
      byFix.push_back(use);
    }
    std::stable_sort(byFix.begin(), byFix.end(), [](const auto& a, const auto& b) { return a.Fix < b.Fix; });

    PutRecords(files, folder / "cdu.awn", fixes);
    PutRecords(files, folder / "cdu.awp", points);
    PutRecords(files, folder / "cdu.awi", index);
    PutRecords(files, folder / "cdu.awo", byFix);
  }

 private:
  template <class R>
  static std::string Key(const R& fix) {
    return fix.Ident.Str() + " " + std::to_string(fix.Lat) + " " + std::to_string(fix.Lon);
  }

  bool IsNode(const NavaidRec& fix) const { return uses.at(Key(fix)) > 1 || nodes.contains(fix.Ident.Str()); }

  using Stretch = std::vector<NavaidRec>;

  std::vector<std::pair<std::string, std::vector<Stretch>>> airways;
  std::map<std::string, size_t> places;  // in airways, by name
  std::set<std::string> nodes;
  std::map<std::string, int> uses;  // how many airways run through a fix
};

class Packer {
 public:
  Packer(const fs::path& tables, const fs::path& folder, Files& packed)
      : nav(tables / "nav"), data(folder / "Data"), files(packed) {}

  void Run() {
    Cycle();
    Airports();
    RunwaysAndIls();
    Beacons();
    Fixes();
    Holdings();
    PutRecords(files, data / "cdu.nav", navaids);
    PutRecords(files, data / "cdu.rwy", runways);

    Airways airways;
    for (const Row& row : ReadTable(nav / "airways.txt")) airways.Add(row.Word(0), AirwayFixes(row));
    for (const char* name : {"siddata.txt", "stardata.txt", "appdata.txt"}) {
      CheckProcedures(name);
      PutText(files, nav / name, data / name);
    }
    ProcedureEnds(airways);
    airways.Write(files, data);
    Variation();
  }

 private:
  void Cycle() {
    NavaidRec cycle;
    cycle.Kind = "CYC";
    cycle.Name = "SAMPLE DATABASE  241226-200127";  // the unit reads the two dates at their places
    navaids.push_back(cycle);
  }

  void Airports() {
    for (const Row& row : ReadTable(nav / "airports.txt")) {
      NavaidRec airport;
      airport.Kind = "ICA";
      airport.Ident = row.Airport(0);
      airport.Lat = row.Latitude(1);
      airport.Lon = row.Longitude(2);
      airport.Elevation = static_cast<float>(row.Number(3));
      airport.Course = row.Number(4);  // an airport's transition altitude stands here
      airport.Name = row.Name(5);
      Add(airport);
      airports.push_back(airport);
    }
  }

  // A record for each end: the unit lists the first designator of every record.
  void RunwaysAndIls() {
    for (const Row& row : ReadTable(nav / "runways.txt")) {
      row.EndsBefore(10);
      const std::string& both = row.Word(1);
      const size_t slash = both.find('/');
      if (slash == std::string::npos) row.Fail("two designators wanted: " + both);
      const double length = row.Number(5);
      for (int end = 0; end < 2; ++end) {
        RunwayRec runway;
        runway.Airport = row.Airport(0);
        const std::string designator = end == 0 ? both.substr(0, slash) : both.substr(slash + 1);
        if (!WrongRunway("RW" + designator).empty()) row.Fail("two digits wanted: " + designator);
        runway.Name = designator;
        runway.Course = Norm360(row.Course(4) + 180 * end);
        runway.Length = static_cast<float>(length * kFeetPerMetre);
        runway.Width = 148;
        runway.Lat = row.Latitude(2);
        runway.Lon = row.Longitude(3);
        const NavaidRec& airport = Place(row, row.Word(0));
        runway.Elevation = airport.Elevation;
        double farLat = runway.Lat, farLon = runway.Lon;
        PlaceBrgDist(runway.Lat, runway.Lon, Norm360(runway.Course + 180), length / 2 / kMetresPerNm);
        PlaceBrgDist(farLat, farLon, runway.Course, length / 2 / kMetresPerNm);
        runways.push_back(runway);
        if (row.Word(6 + 2 * end) == "-") continue;

        NavaidRec ils;  // its antenna stands beyond the far end
        ils.Kind = "ILS";
        ils.Name = row.Word(0) + " " + runway.Name.Str();
        ils.Freq = static_cast<float>(row.Number(6 + 2 * end));
        row.Fill(ils.Ident, row.Word(7 + 2 * end));
        ils.Course = runway.Course;
        ils.Lat = farLat;
        ils.Lon = farLon;
        ils.NavElevation = airport.Elevation;
        Add(ils);
      }
    }
  }

  void Beacons() {
    for (const Row& row : ReadTable(nav / "navaids.txt")) {
      NavaidRec beacon;
      row.Fill(beacon.Ident, row.Word(0));
      beacon.Kind = row.Word(1);
      if (row.Word(1) != "VOR" && row.Word(1) != "NDB") row.Fail("neither a VOR nor an NDB: " + row.Word(1));
      beacon.Freq = static_cast<float>(row.Number(2));
      beacon.Lat = row.Latitude(3);
      beacon.Lon = row.Longitude(4);
      beacon.NavElevation = static_cast<float>(row.Number(5));
      beacon.Elevation = static_cast<float>(row.Number(6));
      beacon.Name = row.Name(7);
      Add(beacon);
    }
  }

  void Fixes() {
    for (const Row& row : ReadTable(nav / "fixes.txt")) {
      row.EndsBefore(4);
      NavaidRec fix;
      fix.Kind = "FIX";
      row.Fill(fix.Ident, row.Word(0));
      fix.Name = row.Word(0);
      if (row.words.size() == 3) {
        fix.Lat = row.Latitude(1);
        fix.Lon = row.Longitude(2);
      } else {
        const NavaidRec from = Place(row, row.Word(1));
        fix.Lat = from.Lat;
        fix.Lon = from.Lon;
        PlaceBrgDist(fix.Lat, fix.Lon, row.Course(2), row.Number(3));
      }
      Add(fix);
    }
  }

  // The unit tells the holdings of equal idents apart by the last two characters of the fix's name. One with a speed
  // has its course in the frequency field, where 0 means that there is none.
  void Holdings() {
    for (const Row& row : ReadTable(nav / "holdings.txt")) {
      NavaidRec holding = Place(row, row.Word(0));
      const std::string fixName = holding.Name.Str();
      const bool withSpeed = row.words.size() > 4;
      if (withSpeed) row.Number(4), row.EndsBefore(5);
      const double course = row.Course(1);
      const std::string& leg = row.Word(2);
      if ((leg[0] != 'T' && leg[0] != 'D') || !IsNumber(leg.substr(1))) row.Fail("no length of a leg: " + leg);
      if (row.Word(3) != "L" && row.Word(3) != "R") row.Fail("no turn: " + row.Word(3));
      const int tenths = static_cast<int>(std::lround(Val(leg.substr(1)) * 10));
      holding.Kind = "HLD";
      holding.Freq = withSpeed ? static_cast<float>(course == 0 ? 360 : course) : 0;
      row.Fill(holding.Name, "HOLD " + row.Word(3) + " /" + row.Word(withSpeed ? 4 : 1) + "/" + leg[0] +
                                 std::to_string(tenths) + "/" +
                                 fixName.substr(std::max<size_t>(fixName.size(), 2) - 2));
      holding.Elevation = holding.NavElevation = 0;
      navaids.push_back(holding);
    }
  }

  // The unit reads these files as they stand: below an airport, headers and lines of legs in turn.
  void CheckProcedures(const char* name) const {
    const std::vector<Row> rows = ReadLines(nav / name);
    const Row* header = nullptr;  // still without its legs
    std::set<std::string> sections;
    std::string airport;
    ProcedureSite site;
    site.approach = name == std::string("appdata.txt");
    site.isPlace = [this](const std::string& word) { return !PlacesNamed(word).empty(); };
    for (const Row& row : rows) {
      const bool legs = row.line.size() > 1 && row.line[1] == '>';
      if (header && (legs || row.words.empty())) {
        if (legs) CheckLegs(row, site), CheckOffered(*header, row, name, airport);
        header = nullptr;
      } else if (header) {
        header->Fail("no legs follow");
      } else if (row.line.starts_with('[')) {
        const std::string code = row.line.substr(1, kIcaoLength);
        if (row.line != "[" + code + "]" || !IsAirport(code)) row.Fail("no code of an airport: " + row.line);
        if (!sections.insert(code).second) row.Fail("a second section of " + code);  // the unit would never read it
        const auto known = std::ranges::find_if(airports, [&](const NavaidRec& one) { return one.Ident == code; });
        if (known == airports.end()) row.Fail("unknown airport: " + code);
        site.elevation = known->Elevation;
        airport = code;
      } else if (!row.words.empty()) {
        if (sections.empty() || legs || row.words.size() > 2) row.Fail("neither an airport, a procedure nor its legs");
        Text<PackedSize<decltype(ProcRec::Name)>> procedure;
        row.Fill(procedure, row.Word(0));
        if (row.line.find('\t') < row.line.rfind(row.words.back())) row.Fail("a blank wanted, not a tab");
        if (row.words.size() > 1) CheckRunway(row, airport, site.approach);
        header = &row;
      }
    }
    if (header) header->Fail("no legs follow");
  }

  // Behind the name of a procedure stands its runway, its transition or "ALL". Only approaches are read in any case.
  void CheckRunway(const Row& header, const std::string& airport, bool approach) const {
    const std::string &word = header.Word(1), runway = RunwayMeant(word);
    if (runway.empty()) return;
    if (approach && runway == "ALL") header.Fail("an approach has one runway, not ALL");
    if (!approach && word != platform::Upper(word)) header.Fail(runway + " wanted: " + word);
    if (runway == "ALL") return;
    if (const std::string wrong = WrongRunway(runway); !wrong.empty()) header.Fail(wrong);
    // "RW25" and "RW25B" stand for 25L, 25C and 25R. Such an approach the unit would show as chosen, and plan nothing.
    const std::string designator = runway.substr(2);
    const size_t length = !approach && (designator.size() == 2 || designator.ends_with('B')) ? 2 : 3;
    const auto isMeant = [&](const RunwayRec& one) {
      return one.Airport == airport && one.Name.Str().substr(0, length) == designator.substr(0, length);
    };
    if (std::ranges::none_of(runways, isMeant)) header.Fail("unknown runway: " + runway);
  }

  static void CheckLegs(const Row& row, const ProcedureSite& site) {
    Text<PackedSize<decltype(ProcRec::Legs)>> legs;
    row.Fill(legs, row.line);
    if (const std::string wrong = WrongWord(Words(row.line.substr(2)), site); !wrong.empty()) row.Fail(wrong);
  }

  static bool IsTransition(const Row& legs) { return legs.line[0] != '1' && legs.line[0] != '4'; }

  // The unit takes a SID for "26R" or without a runway for a transition, and so a STAR without one whose name has more
  // than six characters.
  void CheckOffered(const Row& header, const Row& legs, const std::string& file, const std::string& airport) const {
    if (file == "appdata.txt") return CheckLanding(header, legs, airport);
    const bool sid = file == "siddata.txt";
    if (sid && IsTransition(legs)) return;
    const std::string &name = header.Word(0), &word = header.words.back(), runway = RunwayMeant(word);
    if (header.words.size() == 1 && (sid || name.size() > 6)) header.Fail("no runway behind " + name);
    if (sid && !runway.empty() && word != runway) header.Fail(runway + " wanted: " + word);
  }

  // The unit leaves out an approach without a leg for its runway; behind the last one the missed approach begins. It
  // lands on the runway in the approach's name, or else on that behind the name, whatever the legs say.
  void CheckLanding(const Row& header, const Row& legs, const std::string& airport) const {
    const std::string word = header.words.size() > 1 ? header.Word(1) : "", runway = RunwayMeant(word);
    std::string last;
    for (const std::string& leg : Words(legs.line.substr(2)))
      if (NamesRunway(leg)) last = leg;
    const bool via = IsTransition(legs) || (runway.empty() && !word.empty());
    if (last.empty() && via) return;
    if (last.empty() && LeadsToRunway(header.Word(0), legs.line)) last = runway;
    if (last.empty()) legs.Fail("no leg for the runway");

    // It reads "VOR-A RW16" as "VOR" and "A RW1".
    std::string text = platform::Upper(header.line);
    std::replace(text.begin(), text.end(), '-', ' ');
    const std::string name = text.substr(0, text.find(' '));
    const Text<PackedSize<decltype(ProcRec::Runway)>> behind = Trim(text.substr(name.size()));
    text = name + " " + behind.Str() + " ";
    const auto isNamed = [&](const RunwayRec& one) {
      return one.Airport == airport && Contains(text, one.Name.Full().substr(0, 3));
    };
    if (std::ranges::none_of(runways, isNamed)) header.Fail("no runway behind " + name);
    for (const RunwayRec& one : runways)
      if (isNamed(one) && last != "RW" + one.Name.Str()) legs.Fail("RW" + one.Name.Str() + " wanted: " + last);
  }

  // A route joins the airways at the last fix of a departure and leaves them at the first one of an arrival.
  void ProcedureEnds(Airways& airways) const {
    const auto isFix = [this](const std::string& word) { return places.contains(word); };
    for (const Row& row : ReadTable(nav / "siddata.txt")) {
      const auto last = std::find_if(row.words.rbegin(), row.words.rend(), isFix);
      if (row.Word(0).ends_with('>') && last != row.words.rend()) airways.AddNode(*last);
    }
    for (const Row& row : ReadTable(nav / "stardata.txt")) {
      const auto first = std::find_if(row.words.begin(), row.words.end(), isFix);
      if (row.Word(0).ends_with('>') && first != row.words.end()) airways.AddNode(*first);
    }
  }

  // Namesakes lie continents apart, so the shortest of all ways over the line's idents is the one that is meant.
  std::vector<NavaidRec> AirwayFixes(const Row& row) const {
    Text<PackedSize<decltype(AwyIndexRec::Name)>> name;
    row.Fill(name, row.Word(0));
    row.Word(2);  // it leads from somewhere to somewhere else
    struct Way {
      double length = 0;  // NM
      std::vector<NavaidRec> fixes;
    };
    std::vector<Way> ways{{}};  // the shortest to each namesake of the last ident
    for (size_t i = 1; i < row.words.size(); ++i) {
      std::vector<Way> longer;
      for (const NavaidRec& fix : PlacesNamed(row, row.words[i])) {
        const auto length = [&fix](const Way& way) {
          return way.fixes.empty() ? 0 : way.length + Distance(way.fixes.back(), fix);
        };
        const Way& before = *std::ranges::min_element(ways, {}, length);
        longer.push_back({length(before), before.fixes});
        longer.back().fixes.push_back(fix);
      }
      ways = std::move(longer);
    }
    return std::ranges::min_element(ways, {}, &Way::length)->fixes;
  }

  void Variation() {
    std::string cells;
    for (int column = 0; column < 360; ++column) {
      const double lon = column < 180 ? column : column - 360;
      for (int row = 0; row <= 180; ++row) {
        const double lat = std::clamp(row - 90, -89, 89);
        const double east = MagneticVariation(lat, lon);
        // 65535 units are a full circle; what does not fit the cell is no use to a compass either.
        PutField(cells, static_cast<int16_t>(std::clamp(std::lround(east / 360 * 65535), -32767L, 32767L)));
      }
    }
    files[data / "cdu.mag"] = cells;
  }

  void Add(const NavaidRec& navaid) {
    navaids.push_back(navaid);
    std::vector<NavaidRec>& named = places[navaid.Ident.Str()];
    // An ILS is listed with its runway, and gives way to any other place of its name.
    if (navaid.Kind != "ILS") std::erase_if(named, [](const NavaidRec& other) { return other.Kind == "ILS"; });
    named.push_back(navaid);
  }

  static double Distance(const NavaidRec& from, const NavaidRec& to) {
    return GCDistance(from.Lat, from.Lon, to.Lat, to.Lon);
  }

  double ToNearestAirport(const NavaidRec& place) const {
    double nearest = std::numeric_limits<double>::max();
    for (const NavaidRec& airport : airports) nearest = std::min(nearest, Distance(place, airport));
    return nearest;
  }

  // Of several the one nearest to an airport: these tables speak of terminal areas.
  NavaidRec Place(const Row& row, const std::string& ident) const {
    const std::vector<NavaidRec> named = PlacesNamed(row, ident);
    if (named.size() == 1) return named.front();
    return *std::ranges::min_element(named, {}, [this](const auto& place) { return ToNearestAirport(place); });
  }

  // There is at least one.
  std::vector<NavaidRec> PlacesNamed(const Row& row, const std::string& ident) const {
    std::vector<NavaidRec> named = PlacesNamed(ident);
    if (named.empty()) row.Fail("unknown place: " + ident);
    return named;
  }

  // Beacons, fixes and airports by their ident; an airport code with a designator is that runway's threshold.
  std::vector<NavaidRec> PlacesNamed(const std::string& ident) const {
    if (const auto found = places.find(ident); found != places.end()) return found->second;
    for (const RunwayRec& runway : runways) {
      if (ident != runway.Airport.Str() + runway.Name.Str()) continue;
      NavaidRec threshold;
      threshold.Lat = runway.Lat;
      threshold.Lon = runway.Lon;
      return {threshold};
    }
    return {};
  }

  fs::path nav, data;
  Files& files;
  std::vector<NavaidRec> navaids;               // record 0 is no place
  std::vector<RunwayRec> runways{RunwayRec{}};  // likewise
  std::vector<NavaidRec> airports;
  std::map<std::string, std::vector<NavaidRec>> places;
};

// A route is a header, with its name and airports, and a line of words behind ">".
void CheckRoutes(const fs::path& file) {
  const std::vector<Row> rows = ReadTable(file, '/');
  for (size_t i = 0; i < rows.size(); ++i) {
    const bool words = rows[i].words[0][0] == '>';
    if (words != (i % 2 == 1)) rows[i].Fail(words ? "a route without its name and airports" : "no route");
    if (!words) rows[i].Airport(1), rows[i].Airport(2);
  }
  if (rows.size() % 2 != 0) rows.back().Fail("no route follows");
}

// The number in so many letters; numbers that follow each other lie far apart in the alphabet.
std::string Letters(int64_t number, size_t length) {
  std::string letters;
  for (number *= 7919; letters.size() < length; number /= 26) letters += static_cast<char>('A' + number % 26);
  return letters;
}

// Fixes about 30 NM apart, all of them nodes, with airways along every row and every column.
class Lattice {
 public:
  Lattice(int airwayPoints, std::mt19937& random) : rows(std::clamp(airwayPoints / kPointsPerRow, 2, kMostRows)) {
    const auto jitter = [&random] { return static_cast<double>(random() % 2001) / 10000 - 0.1; };
    for (int i = 0; i < rows * kColumns; ++i) {
      NavaidRec fix;
      fix.Kind = "FIX";
      fix.Ident = Letters(i, 5);
      fix.Lat = 25 + 0.5 * (i / kColumns - rows / 2) + jitter();
      fix.Lon = 0.6 * (i % kColumns) + jitter();
      fixes.push_back(fix);
    }
  }

  void PutAirways(Files& files, const fs::path& folder) {
    for (int row = 0; row < rows; ++row) AddLine(row * kColumns, 1, kColumns);
    for (int column = 0; column < kColumns; ++column) AddLine(column, kColumns, rows);
    airways.Write(files, folder);
  }

  std::vector<NavaidRec> fixes;

 private:
  static constexpr int kColumns = 150, kFixesPerAirway = 20;
  static constexpr int kPointsPerRow = 4 * kColumns;  // a fix lies on two airways, each stored in both directions
  static constexpr int kMostRows = 240;               // the last one lies at 85N

  // Each airway begins where the one before it ends.
  void AddLine(int first, int step, int length) {
    for (int begin = 0; begin < length - 1; begin += kFixesPerAirway - 1) {
      std::vector<NavaidRec> run;
      for (int i = begin; i < std::min(begin + kFixesPerAirway, length); ++i)
        run.push_back(fixes[static_cast<size_t>(first + i * step)]);
      airways.Add("UL" + std::to_string(++airwayCount), run);
    }
  }

  int rows;
  Airways airways;
  int airwayCount = 0;
};

}  // namespace

std::string PackTables(const fs::path& tables, const fs::path& folder) {
  try {
    Files files;
    Packer(tables, folder, files).Run();
    for (const auto& entry : fs::directory_iterator(tables / "routes")) {
      if (entry.path().filename().native().starts_with("CoRoute")) CheckRoutes(entry.path());
      PutText(files, entry.path(), folder / "routes" / entry.path().filename());
    }
    for (const auto& entry : fs::recursive_directory_iterator(tables / "unit"))
      if (entry.is_regular_file()) PutText(files, entry.path(), folder / fs::relative(entry.path(), tables / "unit"));
    std::vector<fs::path> types;
    for (const auto& entry : fs::directory_iterator(tables / "types")) types.push_back(entry.path());
    std::sort(types.begin(), types.end());
    for (const fs::path& type : types) PutText(files, type, folder / "Types" / type.filename());
    if (!types.empty()) PutText(files, types.front(), folder / "cdutype.txt");  // the type that the unit starts with
    Write(files);
    return "";
  } catch (const std::exception& failure) {
    return failure.what();
  }
}

void PackRandom(const fs::path& folder, int count, int airwayPoints) {
  std::mt19937 random(1);
  const auto upTo = [&random](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); };
  const auto place = [&](NavaidRec& record) {
    record.Ident = "";
    for (size_t i = 0; i < 5; ++i) record.Ident[i] = static_cast<char>('A' + upTo(26));
    record.Lat = upTo(140000) / 1000.0 - 70;
    record.Lon = upTo(358000) / 1000.0 - 179;
  };

  Lattice lattice(airwayPoints, random);
  Files files;
  lattice.PutAirways(files, folder / "Data");

  std::vector<NavaidRec> navaids(1);
  navaids.insert(navaids.end(), lattice.fixes.begin(), lattice.fixes.end());
  int airports = 0;
  const char* const kinds[] = {"FIX", "FIX", "FIX", "FIX", "VOR", "NDB", "ILS", "ICA"};
  while (static_cast<int>(navaids.size()) <= count) {
    NavaidRec record;
    place(record);
    record.Kind = kinds[upTo(8)];
    record.Freq = record.Kind == "VOR" ? 112 + static_cast<float>(upTo(100)) / 20 : 0;
    if (record.Kind == "ICA") {
      const NavaidRec& beside = lattice.fixes[random() % lattice.fixes.size()];
      record.Ident = Letters(airports++, 4);
      record.Lat = beside.Lat + 0.05;
      record.Lon = beside.Lon + 0.05;
    }
    navaids.push_back(record);
  }
  PutRecords(files, folder / "Data" / "cdu.nav", navaids);

  std::vector<RunwayRec> runways(1);
  for (const NavaidRec& record : navaids) {
    if (record.Kind != "ICA") continue;
    RunwayRec runway;
    runway.Airport = record.Ident.Full();
    runway.Name = "09";
    runway.Lat = record.Lat;
    runway.Lon = record.Lon;
    runway.Course = 90;
    runway.Length = 9000;
    runways.push_back(runway);
  }
  PutRecords(files, folder / "Data" / "cdu.rwy", runways);
  Write(files);
}
