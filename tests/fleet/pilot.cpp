/*
 * Sets up and flies whole flights by pressing keys as a pilot would, with a simulated aircraft
 * answering. A trip comes from one of the lists here; SetFlightUp enters it and creates the
 * aircraft, TakeOff starts the watch, and FlyUntil then moves the clock on and lets the watch
 * look. That order matters, since the watch copies the plan when it is made and FlyUntil needs
 * both objects. FlyFor runs through FlyUntil, so one deadline and one simulated time govern the
 * flight.
 */
#include "tests/fleet/pilot.h"

#include <cmath>
#include <cstdio>
#include <iterator>

#include "mcdu/common/text/fields.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

// One cycle of 0.1 s thus covers 1.6 simulated seconds, the finest step in which a flight can be
// stopped or watched.
constexpr int kRate = 16;       // simulated seconds in one of the clock
constexpr double kCycle = 0.1;  // s of the clock

simulator::Airport AirportAt(const std::string& icao) {
  const NavaidRec& airport = navdata.Navaids[FindAirport(icao)];
  return {airport.Lat, airport.Lon, airport.Elevation};
}

}  // namespace

// Doubles as the name of a parameterized test, which may hold only letters, digits and underscores
// and must be unique. LOWW/EDDM at 300 with VOR26L, NAPS1A and wind {0, 100} becomes
// LOWWEDDM_300_NAPS1A_VOR26L_wind0at100.
std::string Trip::Name() const {
  std::string name = route + "_" + level;
  for (const std::string& part : {runway, sid, star, approach}) name += part.empty() ? "" : "_" + part;
  const auto [windFrom, wind, air] = weather;
  if (wind != 0) name += "_wind" + std::to_string(windFrom) + "at" + std::to_string(wind);
  // The sign goes into the word, as a minus would not be allowed in a test name.
  if (air != 0) name += (air > 0 ? "_warm" : "_cold") + std::to_string(std::abs(air));
  std::erase(name, '/');
  return name;
}

// FoundTrips joins every approach of an entry with every way of the same entry, so a star has to
// suit all approaches beside it. EDDF therefore has several entries. An empty star makes
// ChooseArrival pick none.
const std::vector<FleetAirport>& FleetAirports() {
  static const std::vector<FleetAirport> kAirports = {
      {"EGLL",
       {"ILS27R", "ILS27L", "ILS09L"},
       {{"EDDF", "340", "LAM3A"}, {"EHAM", "240", "LOGA2H"}, {"EBBR", "200", "BIG2C"}, {"EGCC", "190", ""}}},
      {"EDDF", {"ILS25C", "NDB25C"}, {{"EDDM", "280", "SPES1C"}, {"EHAM", "290", "UNOK2C"}, {"LSZH", "240", ""}}},
      {"EDDF", {"ILS25L", "VOR25L"}, {{"LOWW", "360", "SPES1L"}, {"EBBR", "230", "RUDU2C"}, {"EDDH", "310", ""}}},
      {"EDDF", {"ILS07C", "RNV07C"}, {{"EGLL", "350", "RUDU2D"}, {"ELLX", "150", "RUDU2C"}, {"EDDN", "160", ""}}},
      {"LOWW", {"ILS29", "ILS16", "ILS11"}, {{"EDDF", "330", "MABO1W"}, {"LKPR", "230", "VLM1W"}, {"LHBP", "180", ""}}},
      {"LSZH", {"ILS14", "VOR28"}, {{"EDDF", "250", "RILA1Z"}, {"EDDM", "220", "AMIK1Z"}, {"LSGG", "190", ""}}},
      {"EDDM",
       {"ILS26R", "ILS08R", "VOR26L"},
       {{"EDDF", "270", "ROKI1A"}, {"LOWW", "280", "NAPS1A"}, {"LOWS", "120", ""}}},
      {"LHBP", {"ILS31R"}, {{"EDDM", "350", ""}, {"LOWW", "170", ""}, {"EPWA", "370", ""}}},
      {"LFPG", {"ILS26R", "ILS09R"}, {{"EHAM", "290", "MOPA6E"}, {"EDDS", "320", "RANU2E"}, {"EGLL", "270", ""}}},
      {"EHAM", {"ILS18R", "ILS06"}, {{"EDDF", "300", "ARTI2C"}, {"LFPG", "310", "RIVE3A"}, {"EKCH", "380", ""}}}};
  return kAirports;
}

std::vector<Trip> FoundTrips() {
  std::vector<Trip> trips;
  for (const FleetAirport& airport : FleetAirports()) {
    for (const std::string& approach : airport.approaches) {
      for (const auto& way : airport.ways)
        trips.push_back({way.origin + "/" + airport.icao, way.level, approach, way.star});
    }
  }
  return trips;
}

std::vector<Trip> CompanyTrips() {
  return {{"EDDFLSZH1", "240", "ILS14", "RILA1Z", "25C", "ANEK1F"},
          {"EGLLLOWW1", "350", "ILS16", "MABO1W", "27R", "DET1J"},
          {"LOWWEDDF1", "360", "ILS25C", "SPES1C", "29", "MATI1C"},
          {"LFPGEDDM1", "330", "ILS26R", "ROKI1A", "09R", "RANU4A"},
          {"EHAMLOWW1", "370", "ILS29", "MABO1W", "24", "NYKE2S"}};
}

std::vector<Trip> WeatherTrips() {
  constexpr Weather kWeathers[] = {{0, 60}, {90, 60}, {0, 0, 20}, {180, 100}, {270, 100}, {0, 0, -20}};
  std::vector<Trip> trips;
  for (const FleetAirport& airport : FleetAirports()) {
    for (const std::string& approach : airport.approaches) {
      // The number of trips so far picks both way and weather, which spreads them without flying
      // every combination. The fifth trip, NDB25C at EDDF, has index 4: way 4 % 3 = 1, from EHAM,
      // and weather 4 % 6 = 4, wind 270 at 100.
      const auto& way = airport.ways[trips.size() % airport.ways.size()];
      const Weather& weather = kWeathers[trips.size() % std::size(kWeathers)];
      trips.push_back({way.origin + "/" + airport.icao, way.level, approach, way.star, "", "", weather});
    }
  }
  return trips;
}

void FleetFlight::SetFlightUp(const Trip& trip, const std::vector<std::string>& otherAirports) {
  Press("INIT");
  if (trip.route.find('/') == std::string::npos) {
    Enter(trip.route, "L1");
  } else {
    Enter(trip.route, "R1"), Press("L1"), Pass(2);
  }
  Enter("30", "L5");
  Enter(trip.level, "L6");
  // A SID is chosen only together with a runway; without a runway it is ignored.
  if (!trip.runway.empty()) {
    Departures(), Choose(trip.runway);
    if (!trip.sid.empty()) Choose(trip.sid);
    Press("R6");
  }
  if (!trip.approach.empty()) ChooseArrival(trip.approach, trip.star);
  // Comes after both departure and arrival, so that gaps left by either are closed.
  CloseGaps();
  Press("INIT"), Press("NEXT PAGE"), Enter("112/28", "R1");

  start.latitude = SetData.OrigLat;
  start.longitude = SetData.OrigLon;
  // A course of 0 counts as not known and leaves the heading that start already has.
  if (SetData.OrigRwyCourse != 0) start.heading = SetData.OrigRwyCourse;
  start.airports = {{SetData.OrigLat, SetData.OrigLon, SetData.OrigElevation},
                    {SetData.DestLat, SetData.DestLon, SetData.DestElevation}};
  for (const std::string& icao : otherAirports) start.airports.push_back(AirportAt(icao));
  // The environment goes before the trip's own weather, so a flight can be repeated in other air
  // without a new trip.
  start.wind.direction = FromEnvironment("MCDU_FLEET_WIND_FROM", trip.weather.windFrom);
  start.wind.speed = FromEnvironment("MCDU_FLEET_WIND", trip.weather.wind);
  start.air = FromEnvironment("MCDU_FLEET_AIR", trip.weather.air);
  standIn = std::make_unique<simulator::Aircraft>(*server, start);
  Press("F-PLN"), Pass(5);
}

void FleetFlight::TakeOff() {
  traced = FromEnvironment("MCDU_FLEET_TRACE", 0) != 0;
  constexpr double kInTheAir = 60;  // s
  watch = std::make_unique<FleetWatch>(*standIn);
  // Must agree with the kRate that FlyUntil adds to its time, or deadlines and predictions would
  // be measured on another scale than the flight.
  server->Put<uint16_t>(0x0C1A, kRate * 256);
  server->Put<int16_t>(0x088C, 16000);
  FlyFor(kInTheAir);
}

// The limit is in simulated minutes: 180 of them are 10800 s, or 6750 cycles. The condition is
// tested before each cycle, so one that already holds costs no time. A missed deadline only ends
// this function; callers that go on must ask HasFatalFailure themselves.
void FleetFlight::FlyUntil(const std::function<bool()>& reached, double minutes) {
  for (const double end = time + minutes * 60; !reached();) {
    if (HasFatalFailure()) return;
    ASSERT_LT(time, end) << standIn->ToText() << "\n" << Plan(SetData.ActiveLeg) << "\n" << Screen();
    Pass(kCycle);
    time += kCycle * kRate;
    if (!standIn->OnGround()) watch->Look(time);
    // Time grows by 1.6 s a cycle, so the remainder falls below 1.6 once in every 30 s.
    if (traced && std::fmod(time, 30) < kCycle * kRate) {
      std::printf("%s  phase %d  target %d %d0 ft  next %s\n", standIn->ToText().c_str(), flight.FlightPhase,
                  flight.CmdSpeed, flight.CmdAlt, Plan(SetData.ActiveLeg).c_str());
    }
  }
}

void FleetFlight::FlyFor(double seconds) {
  const double end = time + seconds;
  // The deadline lies a minute behind the end, so it cannot strike first. Standing on the ground
  // ends the wait early, but not in the first 60 s, when the aircraft is still taking off.
  FlyUntil([&] { return time >= end || (standIn->OnGround() && time > 60); }, seconds / 60 + 1);
}

void FleetFlight::OpenPlan() {
  side.ScratchText.clear();
  Press("F-PLN");
}

// Searches rows 2 to 5 of the page now shown and returns the row's digit for a line key. F-PLN
// must be open already. A miss is a nonfatal failure, and "1" merely gives the caller a key to
// press.
std::string FleetFlight::LineOf(const std::string& text) {
  constexpr int kMostRows = 40;
  for (int scrolled = 0; scrolled < kMostRows; ++scrolled) {
    for (int line = 2; line <= 5; ++line)
      if (Left(line).starts_with(text)) return std::to_string(line);
    Press("DOWN");  // the missed approach, which may have the same fixes, stands behind the plan
  }
  ADD_FAILURE() << text << " is not on F-PLN: " << Plan(SetData.ActiveLeg) << "\n" << Screen();
  return "1";
}

void FleetFlight::CloseGaps() {
  // Looks at the plan afresh after each deletion and starts at the active leg, so gaps already
  // passed stay. It stops after three without failing; a caller that needs a plan without gaps has
  // to check.
  for (int gaps = 0; gaps < 3 && Contains(Plan(std::max<int>(SetData.ActiveLeg, 1)), "---"); ++gaps) {
    OpenPlan();
    AskToDelete(), Press("L" + LineOf("---F-PLN")), Press("EXEC");  // the rows may have moved meanwhile
  }
}

void FleetFlight::ChooseArrival(const std::string& approach, const std::string& star) {
  side.ScratchText.clear();
  Arrivals();
  if (!approach.empty()) Choose(approach);
  // Without an approach to choose, the stars have to be reached by key.
  if (approach.empty()) Press("NEXT PAGE");
  if (!star.empty()) Choose(star);
  Press("R6");
}
