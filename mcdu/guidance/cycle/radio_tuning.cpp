/*
 * Picks stations that suit the flight and writes their frequencies to the simulator. Tune works at
 * most every five seconds: the first station found goes to VOR 1, the second to VOR 2, and the
 * arrival's ILS follows near the destination. A pilot's entry blocks its own radio only. VOR 2 and
 * the ILS are compared with the frequency read back and written again after a while if it differs,
 * whereas VOR 1 is compared with the word kept in the shared state.
 */
#include "mcdu/guidance/cycle/radio_tuning.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/times.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kInterval = 5, kRepeatInterval = 20;  // s
constexpr double kStationRange = 200, kIlsRange = 50;  // NM
constexpr size_t kReceivers = 2;

// The ILS shares the lower part of this band: 113.6 passes, 109.5 does not.
bool IsVorFrequency(float frequency) {
  return frequency >= 108 && frequency < 118 && !IsIlsFreq(frequency);
}

// The stored idents may end in blanks, so the caller must pass one already trimmed.
bool Deselected(std::string_view ident) {
  return std::any_of(radios.DeselectedNavaids.begin(), radios.DeselectedNavaids.end(),
                     [&](const std::string& deselected) { return TrimEnd(deselected) == ident; });
}

double DistanceTo(double latitude, double longitude) {
  return GCDistance(aircraft.AcLat, aircraft.AcLon, latitude, longitude);
}

}  // namespace

// A single character, such as "-", does not count as an entry.
bool TunedByPilot(const std::string& entry) {
  return entry.size() >= 2;
}

void TuneArrivalIls() {
  WriteOffsetI(offset::kNav1Frequency, FrequencyWord(radios.ArrIlsFreq));
  WriteOffsetI(offset::kNav1Course, radios.ArrIlsCourse);
  WriteOffsetI(offset::kTakeRadios, kAllRadios);
}

void RadioTuning::Tune() {
  // Stands before the checks below, so the flag is cleared on the ground even with automatic
  // tuning off.
  if (aircraft.OnGround) radios.ArrIlsTuned = false;
  if (SetData.AutoTuneNavs != 1 || !Older(lastTuning, kInterval)) return;
  lastTuning = Now();

  const std::vector<Station> stations = FindStations();
  if (!stations.empty() && !TunedByPilot(radios.Vor1Entry)) {
    if (stations[0].word != radios.Vor1FreqBcd) WriteOffsetI(offset::kVor1Frequency, stations[0].word);
    radios.Vor1FreqBcd = stations[0].word;
    radios.Vor1AutoIdent = stations[0].ident;
  }
  if (stations.size() > 1) TuneVor2(stations[1]);
  TuneIls();
}

// The next stations of the plan; where it has too few, the nearest ones.
std::vector<RadioTuning::Station> RadioTuning::FindStations() {
  std::vector<Station> stations;
  // Looks at the list as it grows, so a station that is in the plan twice cannot take both
  // receivers.
  const auto fits = [&](std::string_view ident, float frequency) {
    return IsVorFrequency(frequency) && !Deselected(ident) &&
           std::none_of(stations.begin(), stations.end(), [&](const Station& s) { return s.ident == ident; });
  };
  const List<LegRec>& legs = plan.FlightLegs;
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= legs.Last() && stations.size() < kReceivers; ++i) {
    const LegRec& leg = legs[i];
    if (HasPosition(leg) && fits(leg.Ident.Trim(), leg.Freq) && DistanceTo(leg.Lat, leg.Lon) <= kStationRange)
      stations.push_back({leg.Ident.Str(), FrequencyWord(leg.Freq)});
  }

  // Each round adds the nearest station not yet chosen; a round that finds none must end the loop.
  while (stations.size() < kReceivers) {
    const NavaidRec* nearest = nullptr;
    double least = kStationRange;
    for (const int32_t i : navdata.NavaidIndex) {
      const NavaidRec& navaid = navdata.Navaids[i];
      // A degree of latitude is 60 NM and the distance is at least that: 4 degrees make 240,
      // beyond 200, without the costlier great circle.
      if (std::abs(navaid.Lat - aircraft.AcLat) * 60 > least || navaid.Kind != "VOR") continue;
      const double distance = DistanceTo(navaid.Lat, navaid.Lon);
      if (distance > least || !fits(navaid.Ident.Trim(), navaid.Freq)) continue;
      nearest = &navaid;
      least = distance;
    }
    if (!nearest) break;
    stations.push_back({nearest->Ident.Str(), FrequencyWord(nearest->Freq)});
  }
  return stations;
}

// True also records the attempt, so ask last, when nothing else can prevent the write. A new word
// is due at once, the same one only after 20 s.
bool RadioTuning::Due(Attempt& attempt, int word, double present) {
  if (word == present || (word == attempt.word && !Older(attempt.time, kRepeatInterval))) return false;
  attempt = {word, Now()};
  return true;
}

void RadioTuning::TuneVor2(const Station& station) {
  if (TunedByPilot(radios.Vor2Entry) || !Due(vor2, station.word, radios.Nav2FreqBcd)) return;
  WriteOffsetI(aircraft.SimKind2 != 0 ? offset::kNav2FrequencyKind2 : offset::kNav2Frequency, station.word);
  WriteOffsetI(offset::kTakeRadios, kAllRadios);
}

void RadioTuning::TuneIls() {
  if (TunedByPilot(radios.IlsEntry) || radios.ArrIlsFreq == 0 || aircraft.OnGround) return;
  if (DistanceTo(SetData.DestLat, SetData.DestLon) > kIlsRange) return;
  if (Due(ils, FrequencyWord(radios.ArrIlsFreq), radios.Nav1FreqBcd)) TuneArrivalIls();
}
