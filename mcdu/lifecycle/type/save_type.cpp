// SaveType: stores the type record and publishes it, with the speeds of the moment, to the family's programs.
#include <cmath>

#include "mcdu/common/files/record_files.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/simulator/offsets.h"
#include "mcdu/common/text/fields.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/text/switches.h"
#include "mcdu/common/text/texts.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/routes/preset_list.h"
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/loop.h"

namespace {

// Brings the record into shape before it is stored: copies in the values that live elsewhere and
// replaces those out of range.
void Normalise() {
  CduData.SpeedProtectRec = true;
  settings.SpeedProtectOn = true;
  // The sign is dropped and feet become hundreds: 18000 and -18000 both give 180.
  Assign(CduData.TransAltHundreds, std::abs(RoundEven(SetData.TransAlt / 100.0)));
  CduData.PreflightCopy = SetData.Preflight;
  CduData.FlightPhaseCopy = flight.FlightPhase;
  CduData.ClockOffsetCopy = SetData.ClockOffset;
  CduData.ApproachType = SetData.ApprName.Full();
  // A percentage that was never set is 0 and so becomes 100 as well.
  for (int16_t* percent : {&CduData.Spd1Pct, &CduData.Spd2Pct, &CduData.LimPct, &CduData.FlchPct, &CduData.FdSenLowPct,
                           &CduData.FdSenHighPct})
    if (*percent < 20 || *percent > 800) *percent = 100;
  if (CduData.PreselSpeed < 100) CduData.PreselSpeed = 0;
  // Takes the part before the slash, so "2/1.0" leaves "2".
  CduData.ToFlaps = ExtractSlash(entries.FlapsThs, 1);
}

// The family's programs read this word as 1000 + hundreds of feet and take it for a new thrust reduction altitude. They
// get a second for it, in which the unit goes on.
void AnnounceThrustReduction() {
  constexpr int kReadingTime = 1000;  // ms
  // Static, because the timer has to outlive this call; it fires after the function has returned.
  static platform::Timer takeBack([] {
    // Without a link, as for a moment at the exit, it is tried again.
    if (fsWriteI(offset::kTypeDataSignal, 0) == 0) takeBack.Enable(false);
  });
  if (CduData.ThrRedAlt == lifecycle.CduDataPublished.ThrRedAlt) return;
  // 1500 ft goes out as 1015. If the word cannot be written, the timer is not started, as there is
  // nothing to take back.
  if (fsWriteI(offset::kTypeDataSignal, Whole<int16_t>(1000 + CduData.ThrRedAlt / 100.0)) != 0) return;
  fsRequest();
  takeBack.Interval(kReadingTime);
  takeBack.Enable(true);
}

// Sets Vls and gives the speed below which the autopilot protects; both rise with altitude.
double ProtectionSpeed() {
  const double thousands = aircraft.AcAlt / 1000;
  const double stall = lifecycle.StallSpeed + 0.035 * thousands * thousands;
  if (aircraft.AcAlt >= 20000) {
    lifecycle.Vls = stall + 4;
    return lifecycle.Vls + 8;
  }
  lifecycle.Vls = (stall - 10) * (aircraft.FlapsPosRaw == 0 ? 1.28 : 1.23);
  return lifecycle.StallSpeed + 0.75 * (lifecycle.Vls - lifecycle.StallSpeed);
}

// The digest "thrust.bin": a key, "=" and a number a line.
class Digest {
 public:
  void Line(const std::string& key, const std::string& value) { text += key + "=" + value + "\r\n"; }
  void Line(const std::string& key, Number value) { Line(key, SignedText(value)); }
  void Size(const std::string& key, Number value) { Line(key, SignedText(std::abs(value))); }  // without its sign
  void Gap() { text += "\r\n"; }
  const std::string& Text() const { return text; }

 private:
  std::string text;
};

void AddType(Digest& digest) {
  digest.Line("AircraftType", std::string(CduData.AircraftType.Full()));
  digest.Size("N1ref", CduData.N1FlexRef);
  digest.Size("N1flex", CduData.N1FlexRef);
  digest.Size("N1toref", CduData.N1ToRef);
  digest.Size("N1garef", CduData.N1ToRef);
  digest.Size("N1clbref", CduData.N1ClbRef);
  digest.Size("N1crzref", CduData.N1CrzRef);
  digest.Line("CruiseAlt", SetData.CruiseAlt);
  // The sign tells the two minima apart: -550 is written as mda 550 and dh 0, while 200 is written
  // as mda 0 and dh 200.
  if (CduData.DhMda < 0) {
    digest.Size("mda", CduData.DhMda);
    digest.Line("dh", "0");
  } else {
    digest.Line("mda", "0");
    digest.Size("dh", CduData.DhMda);
  }
  digest.Size("Spd1Pct", CduData.Spd1Pct);
  digest.Size("Spd2Pct", CduData.Spd2Pct);
  digest.Size("LimPct", CduData.LimPct);
  digest.Size("FlchPct", CduData.FlchPct);
  // Written with its sign, unlike its neighbours, since a negative V2 is one the pilot has
  // entered.
  digest.Line("UseV2", CduData.V2Entry);
  digest.Size("TRAlt", CduData.ThrRedAlt);
  digest.Size("ACCAlt", CduData.AccAlt);
  digest.Size("ACCAlt1Eng", CduData.AccAlt1Eng);
  digest.Line("FlightPhase", flight.FlightPhase);
  digest.Size("TogaPitch", lifecycle.TogaPitch);
  digest.Size("TogaPitch1Eng", lifecycle.TogaPitch1Eng);
  digest.Line("MaxMach", FormatNum(std::abs(aircraftType.MaxMach), "0.000"));
}

void AddSpeeds(Digest& digest) {
  const auto row = static_cast<size_t>(aircraftType.FlapIndex);
  const double lowest = aircraftType.FlapSchedule[3][row], highest = aircraftType.FlapSchedule[6][row];
  // Called even if the digest then gets "0" for it, because the call also brings lifecycle.Vls up
  // to the present altitude.
  const double protection = ProtectionSpeed();
  digest.Line("SpeedProtect", SaveValue(settings.SpeedProtectOn));
  digest.Line("vmax", highest + 20);
  digest.Line("vmin", lowest - 20);
  digest.Line("vmaxls", highest);
  // StallSpeed is 0 when no stall table matches the flap setting; the minimum of the flap row then
  // stands in.
  digest.Line("vminls", lifecycle.StallSpeed > 0 ? lifecycle.StallSpeed + 36 : lowest);
  if (lifecycle.StallSpeed > 100) {
    digest.Line("vminprot", protection);
  } else {
    digest.Line("vminprot", "0");
  }
  digest.Line("v1", aircraftType.V1Speed);
  digest.Line("vr", aircraftType.VrSpeed);
  digest.Line("v2", aircraftType.V2Speed);
  digest.Line("vref", aircraftType.VrefSpeed);
  digest.Line("vapp", CduData.VappEntry);
  digest.Size("transition", SetData.TransAlt);
  SetData.AutoVnav = false;
  digest.Line("AutoVNAV", SaveValue(SetData.AutoVnav));
}

void AddFlapPositions(Digest& digest) {
  for (int i = 1; i <= lifecycle.FlapRowCount; ++i) {
    // One character for each row keeps the keys two characters long: row 10 becomes "FA".
    const char number = "0123456789A"[i];
    // Scales 40 to 16384, so a position of 15 is written as 6144.
    digest.Line(std::string("F") + number, aircraftType.FlapSchedule[1][static_cast<size_t>(i)] / 40 * 16384);
  }
}

void Publish() {
  // From here on this copy is what the next change of the thrust reduction altitude is measured
  // against.
  lifecycle.CduDataPublished = CduData;
  Digest digest;
  AddType(digest);
  AddSpeeds(digest);
  digest.Gap();
  AddFlapPositions(digest);
  constexpr platform::Lasts kLasts = platform::Lasts::thisRun;
  // The digest is copied only after it has been written, so a failed write does not send an older
  // one to the data folder. The record below is copied either way.
  if (WriteBytes("thrust.bin", digest.Text(), kLasts))
    platform::Copy("thrust.bin", settings.DataDir + "thrust.bin", kLasts);
  platform::Copy("CduType.bin", settings.DataDir + "CDUType.bin", kLasts);
}

}  // namespace

// Normalise has to come before StoreTypeRecord, or the file would hold values out of range. The
// record is stored even without a data folder; publishing also needs a "cdutype.txt" in that
// folder.
void SaveType() {
  if (routes.PresetsDirty) RefreshPresets();
  if (plan.SecondaryShown) return;  // files and words hold the record of the aircraft's own plan
  Normalise();
  StoreTypeRecord();
  if (settings.DataDir.empty()) return;
  if (FileExists(settings.DataDir + "cdutype.txt")) {
    // Must precede Publish, which overwrites the published copy that this call compares with.
    AnnounceThrustReduction();
    Publish();
  }
  aircraftType.LastTypeSave = platform::SecondsOfDay();
}
