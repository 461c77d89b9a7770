#include "mcdu/lifecycle/saved_state.h"

#include "mcdu/common/cdu_link.h"
#include "mcdu/common/numbers.h"
#include "mcdu/common/plan_files.h"
#include "mcdu/common/record_files.h"
#include "mcdu/common/trace.h"
#include "mcdu/common/unit.h"
#include "mcdu/display/screen_fields.h"
#include "mcdu/display/state.h"
#include "mcdu/flightplan/secondary.h"
#include "mcdu/guidance/state.h"
#include "mcdu/lifecycle/state.h"

namespace {

constexpr const char* kSettings = "mcdu.set";

std::string GeometryFile() {
  return lifecycle.NavDir + "torvex.max";
}

void NoteSecondWindow() {
  if (!display.SecondFields) return;
  const platform::Window& window = display.SecondFields->Window;
  if (window.WindowState() != platform::State::minimised) {
    Assign(SetData.MaxTop, window.Top());
    Assign(SetData.MaxLeft, window.Left());
    Assign(SetData.MaxWidth, window.Width());
    Assign(SetData.MaxHeight, window.Height());
  }
  FullTextRec& text = lifecycle.FullText;
  if (text.FullOffset == 0) return;
  const ScreenField& first = display.SecondFields->tl[1];
  Assign(text.FullTop, first->Top());
  Assign(text.FullLeft, first->Left());
  Assign(text.FullWidth, first->Width());
}

}  // namespace

void ReadSettings() {
  const std::string bytes = ReadBytes(kSettings);
  SetData = Unpack<SetDataRec>(bytes);
  lifecycle.SettingsReset = bytes.size() > PackedSize<SetDataRec> || SetData.Tag.First() != 'C';
  if (lifecycle.SettingsReset) SetData = {};
  SetData.Tag = "C";
  SetData.ClockOffset = 0;
  if (SetData.Brightness == 0) SetData.Brightness = 1;
  CduData.WeightInKg = SetData.WeightUnits;
}

void ReadFullText() {
  if (FileExists(GeometryFile())) {
    lifecycle.FullText = Unpack<FullTextRec>(ReadBytes(GeometryFile()));
    return;
  }
  lifecycle.FullText.FullOffset = 980;
  lifecycle.FullText.FullWidth = 6320;
  lifecycle.FullText.FullLeft = 570;
  lifecycle.FullText.FullTop = 1112;
}

void SaveSettings() {
  fsInitialize(0.0);
  NoteSecondWindow();
  ReSetSecondary();  // the files hold the active plan
  SetData.Hold = guidance.HoldData;
  SetData.Tag = "C";
  WriteBytes(kSettings, Pack(SetData));
  WriteBytes(GeometryFile(), Pack(lifecycle.FullText));
  WritePlan(lifecycle.NavDir + "cdu.rou");
  SetSecondary();
}
