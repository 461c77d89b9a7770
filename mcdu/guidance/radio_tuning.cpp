/*
 * Tunes two VOR receivers and the ILS without the pilot. On each call Tune clears typed
 * frequencies and the ILS flag of an aircraft on the ground; the rest runs at most every 5 s.
 * FindStations then picks up to two stations, the first for VOR 1 and the second for VOR 2, and
 * TuneIls looks after the ILS of the arrival. The radios of VOR 2 and the ILS share Due, which
 * compares the wanted word with the one last read from the simulator, so Tune relies on a fresh
 * poll.
 */
#include "mcdu/guidance/radio_tuning.h"

#include <algorithm>
#include <cmath>

#include "mcdu/common/geometry.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/offsets.h"
#include "mcdu/common/texts.h"
#include "mcdu/flightplan/state.h"
#include "mcdu/guidance/state.h"
#include "mcdu/guidance/times.h"
#include "mcdu/keys/state.h"
#include "mcdu/lifecycle/state.h"

namespace {

constexpr double kInterval = 5, kRepeatInterval = 20;  // s
constexpr double kStationRange = 200, kIlsRange = 50;  // NM
constexpr size_t kReceivers = 2;

// After a write to one of the simulator's own radios it is told to take the new values.
constexpr int32_t kTakeRadios = 0x0388;
constexpr double kAllRadios = 1023;

// An empty entry or the single "-" leaves the receiver to automatic tuning; two characters or more
// count as the pilot's own choice.
bool TunedByPilot(const std::string& entry) {
  return entry.size() >= 2;
}

// A frequency is no ident; the page shows what is tuned instead.
void DropFrequency(std::string& entry) {
  if (IsNumber(entry)) entry = '-';
}

// ILS frequencies share this band: 113.6 passes, 109.5 does not, and neither does 118 itself.
bool IsVorFrequency(float frequency) {
  return frequency >= 108 && frequency < 118 && !IsIlsFreq(frequency);
}

// Only the stored idents are trimmed here, so the caller must pass an ident without trailing
// blanks.
bool Deselected(std::string_view ident) {
  return std::any_of(keys.DeselectedNavaids.begin(), keys.DeselectedNavaids.end(),
                     [&](const std::string& deselected) { return TrimEnd(deselected) == ident; });
}

double DistanceTo(double latitude, double longitude) {
  return GCDistance(guidance.AcLat, guidance.AcLon, latitude, longitude);
}

}  // namespace

void RadioTuning::Tune() {
  // This comes before the check of the entries: "113.4" turns into "-" and so no longer keeps VOR
  // 1 from being tuned.
  DropFrequency(keys.Vor1Entry);
  DropFrequency(keys.Adf1Entry);
  if (guidance.OnGround) keys.ArrIlsTuned = false;
  if (SetData.AutoTuneNavs != 1 || !Older(lastTuning, kInterval)) return;
  lastTuning = Now();

  const std::vector<Station> stations = FindStations();
  // With no station found, VOR 1 keeps its last frequency and ident.
  if (!stations.empty() && !TunedByPilot(keys.Vor1Entry)) {
    if (stations[0].word != guidance.Vor1FreqBcd) WriteOffsetI(0x5494, stations[0].word);
    guidance.Vor1FreqBcd = stations[0].word;
    guidance.Vor1AutoIdent = stations[0].ident;
  }
  if (stations.size() > 1) TuneVor2(stations[1]);
  TuneIls();
}

// The next stations of the plan; where it has too few, the nearest ones.
std::vector<RadioTuning::Station> RadioTuning::FindStations() {
  std::vector<Station> stations;
  const auto fits = [&](std::string_view ident, float frequency) {
    return IsVorFrequency(frequency) && !Deselected(ident) &&
           std::none_of(stations.begin(), stations.end(), [&](const Station& s) { return s.ident == ident; });
  };
  const List<LegRec>& legs = flightplan.FlightLegs;
  // The list counts from 1, so an active leg of 0 starts at the first leg.
  for (int i = std::max<int>(SetData.ActiveLeg, 1); i <= legs.Last() && stations.size() < kReceivers; ++i) {
    const LegRec& leg = legs[i];
    if (HasPosition(leg) && fits(leg.Ident.Trim(), leg.Freq) && DistanceTo(leg.Lat, leg.Lon) <= kStationRange)
      stations.push_back({leg.Ident.Str(), FrequencyWord(leg.Freq)});
  }

  while (stations.size() < kReceivers) {
    const NavaidRec* nearest = nullptr;
    double least = kStationRange;
    for (const int32_t i : lifecycle.NavaidIndex) {
      const NavaidRec& navaid = lifecycle.Navaids[i];
      // A degree of latitude is 60 NM, and no distance is shorter than its north-south part. A
      // station 4 degrees away is at least 240 NM off and is skipped without the costly
      // great-circle distance.
      if (std::abs(navaid.Lat - guidance.AcLat) * 60 > least || navaid.Kind != "VOR") continue;
      const double distance = DistanceTo(navaid.Lat, navaid.Lon);
      // The limit shrinks with each nearer station. Those already chosen do not fit again, so the
      // next round finds the second nearest.
      if (distance > least || !fits(navaid.Ident.Trim(), navaid.Freq)) continue;
      nearest = &navaid;
      least = distance;
    }
    if (!nearest) break;
    stations.push_back({nearest->Ident.Str(), FrequencyWord(nearest->Freq)});
  }
  return stations;
}

// True when the word has to be written, and then the attempt is noted. A word that the radio
// already shows is never due; one that it has not taken is due again after 20 s, a different one
// at once.
bool RadioTuning::Due(Attempt& attempt, int word, double present) {
  if (word == present || (word == attempt.word && !Older(attempt.time, kRepeatInterval))) return false;
  attempt = {word, Now()};
  return true;
}

void RadioTuning::TuneVor2(const Station& station) {
  if (TunedByPilot(keys.Vor2Entry) || !Due(vor2, station.word, guidance.Nav2FreqBcd)) return;
  WriteOffsetI(guidance.SimKind2 != 0 ? 0x033A : 0x0352, station.word);
  // This has to follow the frequency, or the radio would be told to take the old one.
  WriteOffsetI(kTakeRadios, kAllRadios);
}

void RadioTuning::TuneIls() {
  if (TunedByPilot(keys.IlsEntry) || keys.ArrIlsFreq == 0 || guidance.OnGround) return;
  if (DistanceTo(SetData.DestLat, SetData.DestLon) > kIlsRange) return;
  const int word = FrequencyWord(keys.ArrIlsFreq);
  if (!Due(ils, word, guidance.Nav1FreqBcd)) return;
  WriteOffsetI(0x0350, word);
  WriteOffsetI(0x0C4E, keys.ArrIlsCourse);
  WriteOffsetI(kTakeRadios, kAllRadios);
}
