#include "mcdu/lifecycle/saved_state.h"

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <utility>

#include "mcdu/common/files/plan_files.h"
#include "mcdu/common/files/record_files.h"
#include "mcdu/common/simulator/cdu_link.h"
#include "mcdu/common/text/numbers.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/frmMax.h"
#include "mcdu/guidance/own_plan.h"
#include "mcdu/guidance/resumption.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/lifecycle/progress_file.h"
#include "mcdu/lifecycle/state.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"

namespace {

constexpr const char* kSettings = "mcdu.set";

std::string GeometryFile() {
  return navdata.NavDir + "torvex.max";
}

std::string ProgressFile() {
  return navdata.NavDir + "cdu.flt";
}

void SaveProgress(const std::optional<FlightProgress>& progress) {
  if (progress) {
    WriteBytes(ProgressFile(), PackProgress(*progress));
  } else {
    platform::Delete(ProgressFile());
  }
}

// Where the aircraft is stands in "mcdu.set", in the fields that every preset fills in anew. The altitude tells that a
// place there belongs to the progress.
void NoteAircraft(const FlightProgress& progress) {
  Assign(SetData.PresetLat, progress.Lat);
  Assign(SetData.PresetLon, progress.Lon);
  Assign(SetData.PresetAlt, progress.LastAlt);
}
void FindAircraft(FlightProgress& progress) {
  if (SetData.PresetAlt != static_cast<float>(progress.LastAlt)) return;
  progress.Lat = SetData.PresetLat;
  progress.Lon = SetData.PresetLon;
}

void NoteSecondWindow() {
  if (!labels.SecondFields) return;
  platform::Window& window = labels.SecondFields->Window;
  if (window.WindowState() == platform::State::minimised) return;
  // Every run begins with the frame on: measured without it, the window would shrink from run to run.
  const bool frame = window.Frame();
  window.Frame(true);
  Assign(SetData.MaxTop, window.Top());
  Assign(SetData.MaxLeft, window.Left());
  Assign(SetData.MaxWidth, window.Width());
  Assign(SetData.MaxHeight, window.Height());
  window.Frame(frame);
}

void SaveFlight() {
  SetData.Hold = flight.HoldData;
  SetData.Tag = "C";
  const std::optional<FlightProgress> progress = PresentProgress();
  if (progress) NoteAircraft(*progress);
  // The record holds leg numbers and the cruise level of the plan: neither is of use without the other.
  if (!platform::Save({{kSettings, Pack(SetData)}, {navdata.NavDir + "cdu.rou", PackPlan()}}))
    Complain("the flight could not be saved: mcdu.set or cdu.rou cannot be written");
  SaveProgress(progress);
  StoreClimbSpeed();
}

}  // namespace

void ReadSettings() {
  const std::string bytes = ReadBytes(kSettings);
  SetData = Unpack<SetDataRec>(bytes);
  lifecycle.SettingsReset = bytes.size() > PackedSize<SetDataRec> || SetData.Tag.First() != 'C';
  if (lifecycle.SettingsReset) SetData = {};
  SetData.Tag = "C";
  SetData.ClockOffset = 0;
  if (SetData.TransAlt == std::numeric_limits<int32_t>::min()) SetData.TransAlt = 0;  // damaged: it has no magnitude
  if (SetData.Brightness == 0) SetData.Brightness = 1;
  CduData.WeightInKg = SetData.WeightUnits;
}

void ReadProgress() {
  if (!FileExists(ProgressFile())) return;
  if (std::optional<FlightProgress> progress = UnpackProgress(ReadBytes(ProgressFile()))) {
    FindAircraft(*progress);
    OfferProgress(*progress);
  } else {
    WriteLog("cdu.flt is damaged or of another plan, and is ignored");
  }
}

void DropProgressFile() {
  platform::Delete(ProgressFile());
}

void StoreClimbSpeed() {
  if (!session.StartupDone) return;
  WithOwnPlan([] {
    const int16_t speed = Whole<int16_t>(Val(entries.ClbSpeedEntry));
    if (std::exchange(CduData.PreselSpeed, speed) != speed) SaveType();
  });
}

void ReadFullText() {
  FullTextRec& text = settings.FullText;
  if (FileExists(GeometryFile())) text = Unpack<FullTextRec>(ReadBytes(GeometryFile()));
  if (text.FullOffset <= 0) {
    text.FullTop = 1112;
    text.FullOffset = 980;
  }
  // Older files hold the width as it was stretched with the window.
  if (text.FullLeft < 0 || text.FullWidth <= 0 || text.FullLeft + text.FullWidth > frmMax::kUsualWidth) {
    text.FullLeft = 570;
    text.FullWidth = 6320;
  }
}

void SaveSettings() {
  if (!session.StartupDone) return;  // the files hold more than the memory
  fsInitialize(0.0);
  NoteSecondWindow();
  WithOwnPlan(SaveFlight);
  WriteBytes(GeometryFile(), Pack(settings.FullText));
}
