// RADIO NAV: the pilot tunes the simulator's radios, by ident or by frequency.
#include <cmath>
#include <optional>
#include <string>
#include <string_view>

#include "mcdu/common/geometry.h"
#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/times.h"
#include "mcdu/common/unit.h"
#include "mcdu/flightplan/lookup.h"
#include "mcdu/flightplan/runways.h"
#include "mcdu/guidance/cycle/radio_tuning.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/keys/late_page.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/pages/state.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

namespace {

constexpr double kTuningTime = 2;  // s until the polling has read the new station

// A frequency, in MHz or for a beacon in kHz, and who sends on it.
struct Tuning {
  double frequency = 0;
  std::optional<NavaidRec> station;
};

// VOR 1, VOR 2 or the ILS.
struct Receiver {
  std::string& entry;
  Flag* courseSet;  // null for the ILS, whose course is always shown
  double lowest;    // MHz
  bool takesVor;
  void (*tune)(const Tuning&);
};

// With the entry at once, and with what has come of it.
void ShowAfter(double seconds) {
  ShowIfStillOnDisplay("FREQ");
  Sleep(seconds);
  ShowIfStillOnDisplay("FREQ");
}

// Puts a field of the key's line into the scratchpad, unless the line holds entry brackets.
void CopyShown(int key, int field) {
  const std::string shown = ShownText(key < R1 ? &ScreenFields::tl : &ScreenFields::tr, LineOf(key));
  if (!Contains(shown, "`")) side.ScratchText = Trim(ExtractSlash(shown, field));
}

// The frequency is 0 for an ident that is not found.
Tuning LookUp(const std::string& entry, std::string_view kind) {
  if (Val(entry) != 0 || entry.empty()) return {Val(entry), std::nullopt};
  const std::optional<NavaidRec> station = FindNearest(entry, kind);
  return {station ? Number(station->Freq) : Number(0), station};
}

// The nearest one. But both ends of a runway may share a frequency, and so may airports: that of the approach means its
// own ILS. On the ground the airport's own station comes first.
std::optional<NavaidRec> StationOn(double frequency) {
  constexpr double kAtAirport = 5;  // NM
  const std::optional<NavaidRec> nearest = FindNearest("", "", frequency);
  const bool approach = radios.ArrIlsFreq != 0;
  const NavaidRec* ils = approach ? FindRunwayIls(SetData.DestIcao.Trim(), SetData.DestRwy.Trim()) : nullptr;
  if (!ils || FrequencyWord(ils->Freq) != FrequencyWord(frequency)) return nearest;
  const auto isHere = [](const NavaidRec& station) {
    return aircraft.OnGround && GCDistance(aircraft.AcLat, aircraft.AcLon, station.Lat, station.Lon) < kAtAirport;
  };
  return nearest && isHere(*nearest) && !isHere(*ils) ? nearest : *ils;
}

// 11240 stands for 112.40.
double Megahertz(double typed) {
  return typed > 200 ? typed / 100 : typed;
}

// Without the digits beyond the hundredths: 118.075 is tuned as 118.07. In binary 128.20 lies just below its hundredth.
int CutWord(double megahertz) {
  return FrequencyWord(std::floor(megahertz * 100 + 0.001) / 100);
}

void WriteStationCourse(int32_t courseOffset, const std::optional<NavaidRec>& station) {
  if (!station || station->Course == 0) return;
  WriteOffsetI(courseOffset, MagneticCourse(*station));
}

void TuneVor1(const Tuning& tuning) {
  radios.Vor1FreqBcd = CutWord(tuning.frequency);
  radios.Vor1AutoIdent = tuning.station ? tuning.station->Ident.Str() : "";  // no receiver reports this ident
  WriteOffsetI(offset::kVor1Frequency, radios.Vor1FreqBcd);
}

void TuneVor2(const Tuning& tuning) {
  WriteStationCourse(offset::kNav2Course, tuning.station);
  WriteOffsetI(aircraft.SimKind2 != 0 ? offset::kNav2FrequencyKind2 : offset::kNav2Frequency,
               CutWord(tuning.frequency));
  WriteOffsetI(offset::kTakeRadios, kAllRadios);
}

void TuneIls(const Tuning& tuning) {
  WriteStationCourse(offset::kNav1Course, tuning.station);
  WriteOffsetI(offset::kNav1Frequency, FrequencyWord(tuning.frequency));
  WriteOffsetI(offset::kTakeRadios, kAllRadios);
}

void ReceiverKey(int key, const Receiver& receiver) {
  constexpr double kBandEnd = 118;  // MHz
  std::string entry = TakeEntry();
  if (entry.empty()) return CopyShown(key, key < R1 ? 2 : 1);
  const auto dropLast = [&] {
    if (key == L3) radios.ArrIlsTuned = false;  // the approach's ILS is due again once no entry keeps it away
    if (!receiver.courseSet) return;
    *receiver.courseSet = false;
    SaveType();
  };
  if (entry == "CLR") {
    dropLast();
    return receiver.entry.clear();
  }
  if (entry.front() == '/') entry = ExtractSlash(entry, 2);

  Tuning tuning = receiver.takesVor ? LookUp(entry, "VOR") : Tuning();
  if (tuning.frequency == 0) tuning = LookUp(entry, "ILS");
  tuning.frequency = Megahertz(tuning.frequency);
  if (tuning.frequency < receiver.lowest || tuning.frequency >= kBandEnd) {
    Refuse(kInvalidEntry);
    return ShowPage("FREQ");
  }
  dropLast();
  if (!tuning.station) tuning.station = StationOn(tuning.frequency);
  // Either form keeps the automatic tuning away.
  const bool named = tuning.station && TunedByPilot(tuning.station->Ident.Str());
  receiver.entry = named ? tuning.station->Ident.Str() : Format(tuning.frequency, "000.00");
  receiver.tune(tuning);
  fsRequest();
  ShowAfter(kTuningTime);
}

// Tenths of a kHz. Nothing for an entry that is no beacon; it has been refused. The ident of a beacon found is kept.
std::optional<int> BeaconFrequency(const std::string& entry, std::string& ident) {
  constexpr double kLowest = 108, kBandEnd = 1900;  // kHz
  const Tuning tuning = LookUp(entry, "NDB");
  if (tuning.frequency < kLowest || tuning.frequency >= kBandEnd) {
    Refuse(kInvalidEntry);
    return std::nullopt;
  }
  if (tuning.station) ident = tuning.station->Ident.Str();
  return Whole(tuning.frequency * 10);
}

void Adf1Key(const std::string& entry) {
  if (entry.empty() || entry == "CLR") {
    radios.Adf1Entry = entry;  // "CLR" empties the line, while the receiver stays tuned
    return;
  }
  std::string kept = entry;
  if (const std::optional<int> tenths = BeaconFrequency(entry, kept)) {
    radios.Adf1Entry = kept;
    WriteOffsetI(offset::kAdf1Tenths, *tenths % 10);
    WriteOffsetI(offset::kAdf1Kilohertz, ToBcd(*tenths / 10));
    WriteOffsetI(offset::kTakeRadios, kAllRadios);
    fsRequest();
  }
  ShowAfter(kTuningTime);
}

void Adf2Key(const std::string& entry) {
  if (entry == "CLR") {
    radios.Adf2Entry.clear();
    return WriteOffsetI(offset::kAdf2Frequency, 0);
  }
  if (entry.empty()) {
    CopyShown(R5, 1);
  } else if (const std::optional<int> tenths = BeaconFrequency(entry, radios.Adf2Entry)) {
    WriteOffsetI(offset::kAdf2Frequency, *tenths);
    fsRequest();
  }
  ShowAfter(kTuningTime);
}

void KeepCourseSet(Flag& courseSet, bool entered) {
  courseSet = entered;
  KeepTypeRecord();
}

void VorCourseKey(int key) {
  const std::string entry = TakeEntry();
  const double course = Val(entry);
  const bool valid = course >= 0 && course < 361;
  if (entry == "CLR") {
    KeepCourseSet(key == L2 ? CduData.Vor1CourseSet : CduData.Vor2CourseSet, false);
  } else if (entry.empty()) {
    CopyShown(key, 1);
  } else if (key == R2) {
    if (valid) WriteOffsetI(offset::kNav2Course, course);
    fsRequest();
    KeepCourseSet(CduData.Vor2CourseSet, true);
  } else if (valid) {
    radios.Vor1Course = course;
    WriteOffsetI(offset::kVor1Course, course);
    KeepCourseSet(CduData.Vor1CourseSet, true);
  }
  ShowPage("FREQ");
}

// The course that comes with the frequency tuned: that of the arrival, or of the station. Without one the course stays.
void RestoreIlsCourse() {
  const bool arrival = !aircraft.OnGround && !TunedByPilot(radios.IlsEntry) && radios.ArrIlsFreq != 0 &&
                       FrequencyWord(radios.ArrIlsFreq) == radios.Nav1FreqBcd;
  if (arrival) return WriteOffsetI(offset::kNav1Course, radios.ArrIlsCourse);
  const std::optional<NavaidRec> named = LookUp(radios.IlsEntry, "ILS").station;
  WriteStationCourse(offset::kNav1Course, named ? named : FindNearest("", "ILS", Val(pages.Nav1FreqText)));
}

void IlsCourseKey(const std::string& entry) {
  if (entry.empty()) return;
  if (entry == "CLR") {
    RestoreIlsCourse();
  } else {
    const double course = Norm360(Val(entry));
    if (course <= 0 || course > 360) return Refuse(kInvalidEntry);
    WriteOffsetI(offset::kNav1Course, course);
  }
  fsRequest();
}

void Com1Key(const std::string& entry) {
  constexpr double kLowest = 118, kBandEnd = 137;  // MHz
  constexpr int kTakeCom1 = 1;
  const double frequency = Megahertz(Val(entry));
  if (entry.empty()) {
    CopyShown(L6, 1);
  } else if (frequency < kLowest || frequency >= kBandEnd) {
    ShowError(kInvalidEntry);
  } else {
    WriteOffsetI(aircraft.SimKind2 != 0 ? offset::kCom1FrequencyKind2 : offset::kCom1Frequency, CutWord(frequency));
    WriteOffsetI(offset::kTakeComXpdr, kTakeCom1);
    fsRequest();
  }
  ShowAfter(1);
}

void TransponderKey(const std::string& entry) {
  constexpr int kTakeTransponder = 15;
  const bool valid = entry.size() == 4 && entry.find_first_not_of("01234567") == std::string::npos && entry != "0000";
  if (valid) {
    WriteOffsetI(aircraft.SimKind2 != 0 ? offset::kTransponderKind2 : offset::kTransponder, ToBcd(Whole(Val(entry))));
    WriteOffsetI(offset::kTakeComXpdr, kTakeTransponder);
    fsRequest();
  } else if (!entry.empty()) {
    ShowError(kInvalidEntry);
  }
  ShowAfter(valid ? 2 * kTuningTime : kTuningTime);
}

}  // namespace

bool RadioNavKeys(int key) {
  radios.FreqKeyTime = Now();
  if (key == L1) {
    ReceiverKey(L1, {radios.Vor1Entry, &CduData.Vor1CourseSet, 105, true, TuneVor1});
  } else if (key == L3) {
    ReceiverKey(L3, {radios.IlsEntry, nullptr, 105, false, TuneIls});
  } else if (key == R1 || key == R3) {
    ReceiverKey(key, {radios.Vor2Entry, &CduData.Vor2CourseSet, 108, true, TuneVor2});
  } else if (key == L2 || key == R2) {
    VorCourseKey(key);
  } else if (key == L4) {
    IlsCourseKey(TakeEntry());
  } else if (key == L5) {
    Adf1Key(TakeEntry());
  } else if (key == R5) {
    Adf2Key(TakeEntry());
  } else if (key == L6 && settings.ShowComXpdr) {
    Com1Key(TakeEntry());
  } else if (key == R6 && settings.ShowComXpdr) {
    TransponderKey(TakeEntry());
  } else {
    return false;
  }
  return true;
}
