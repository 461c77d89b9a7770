/*
 * Builds the main window and keeps it in step with the program's state. The constructor adds the
 * elements once; Layout makes a new plan for the present size, places them and draws their
 * pictures, and Refresh then brings lamps, run time, LNAV and scratchpad up to date. Handlers find
 * their key by its index in layout.keys, which holds across plans because the order of keys is
 * fixed. While the window lives, labels, links and the lamps point to it, and Form_Resize and
 * RefreshPanel reach it through mainWindow.
 */
#include "mcdu/panel/frmCDU.h"

#include <algorithm>
#include <cmath>

#include "mcdu/display/frmMax.h"
#include "mcdu/guidance/status_text.h"
#include "mcdu/labels/columns.h"
#include "mcdu/labels/state.h"
#include "mcdu/links/modOpenGL.h"
#include "mcdu/links/serial/elan_link.h"
#include "mcdu/links/state.h"
#include "mcdu/panel/face/lamps.h"
#include "mcdu/panel/face/panel_picture.h"
#include "mcdu/panel/face/screen_layout.h"
#include "mcdu/panel/face/window_frame.h"
#include "mcdu/panel/scratchpad.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"

namespace {

using platform::Align;
using platform::Element;
using platform::Mouse;
using platform::Rect;
using platform::TwipsPerPixel;

constexpr uint32_t kLightGreen = 0x00FF00, kGrey = 0x808080;  // LNAV on and off
constexpr uint32_t kRedLamp = 0x4848FF, kWhiteLamp = 0xF4F4F4, kExecLamp = 0x60FF40, kActivityLamp = 0x20B4FF;

frmCDU* mainWindow = nullptr;

// Plans count in pixels, elements in twips.
void Place(Element& element, const Rect& pixels) {
  element.Left(pixels.left * TwipsPerPixel);
  element.Top(pixels.top * TwipsPerPixel);
  element.Width(pixels.width * TwipsPerPixel);
  element.Height(pixels.height * TwipsPerPixel);
}

PanelPlan PlanFor(const platform::Window& window) {
  return PanelPlan(std::round(window.InnerWidth() / TwipsPerPixel), std::round(window.InnerHeight() / TwipsPerPixel),
                   AlternativeLayout());
}

}  // namespace

// AddKeys walks layout.keys, so layout has to be initialised before keys; the order of declaration
// in the class decides that.
frmCDU::frmCDU()
    : layout(PlanFor(window)),
      Picture1(Add()),
      scratchpad(Add()),
      Label2(Add()),
      cmdLNAV(Add(Align::centre)),
      CalcTimer(Add(Align::right)),
      secondWindowKey(Add()),
      keys(AddKeys()),
      lamps(AddLamps()),
      dcOpenGL(Add()),
      dcopenglb(Add()),
      TraceText(Add()) {
  Picture1.onDoubleClick = [this](const Mouse&) { window.WindowState(platform::State::minimised); };
  LetDrag(Picture1);
  // With UseOpenGLFull this surface takes the size of the whole panel, so it has to drag the
  // window as well.
  LetDrag(dcOpenGL);
  dcOpenGL.Visible(false);
  dcopenglb.Visible(false);
  cmdLNAV.Text("LNAV");
  cmdLNAV.onClick = [this](const Mouse&) {
    flight.LnavOn = !flight.LnavOn;
    Refresh();
  };
  Label2.onClick = [this](const Mouse&) { ShowStatus(); };
  secondWindowKey.onMove = [this](const Mouse&) { NoteMouse(); };
  secondWindowKey.onClick = [](const Mouse&) {
    bl_Click(kSecondWindowKey);
    ShowScratchpad();
  };
  TraceText.Visible(false);
  TraceText.Opaque(true);
  TraceText.BackColour(0);
  TraceText.Colour(kWhiteLamp);
  TraceText.onDoubleClick = [this](const Mouse&) { TraceText.Visible(false); };
  fields.LScratch->onChange = [this] { LScratch_Change(); };

  // Must come before SetUsualSize below, which ends in Form_Resize: that finds the window through
  // mainWindow and does the first Layout.
  mainWindow = this;
  labels.MainFields = &fields;
  links.dcOpenGL = &dcOpenGL;
  links.dcopenglb = &dcopenglb;
  OnLampChange([this] { Refresh(); });
  window.onResize = [this] {
    if (!panel.ResizeGuard) Layout();
  };
  window.onKeyDown = Form_KeyDown;
  window.onActivate = ReturnFocus;
  window.onClose = ExitProgram;
  SetUsualSize(window);
}

frmCDU::~frmCDU() {
  // The callback captures this, so it goes first. The shared pointers are cleared too, so that
  // nothing reaches the elements through them once the window is gone.
  OnLampChange(nullptr);
  CloseGL();
  links.dcOpenGL = links.dcopenglb = nullptr;
  labels.MainFields = nullptr;
  mainWindow = nullptr;
}

Element& frmCDU::Add(Align alignment) {
  Element& element = window.Add();
  element.Alignment(alignment);
  return element;
}

std::vector<Element*> frmCDU::AddKeys() {
  std::vector<Element*> added;
  for (size_t i = 0; i < layout.keys.size(); ++i) {
    Element& key = Add();
    added.push_back(&key);
    key.onMove = [this](const Mouse&) { NoteMouse(); };
    // Captures the index and not the PanelKey, because Layout replaces the plan and a reference
    // into the old one would dangle.
    key.onDown = [this, &key, i](const Mouse&) {
      // Press reads this to learn which element took the mouse.
      pressed = &key;
      key.Content(PressedKeyPicture(layout, layout.keys[i], settings.CaseGrey));
    };
    // Without content the element lets the key at rest in the panel's picture show through.
    key.onUp = [&key](const Mouse&) { key.Content(nullptr); };
    if (layout.keys[i].press) {
      key.onClick = [this, i](const Mouse&) {
        layout.keys[i].press(layout.keys[i].index);
        ShowScratchpad();
      };
    } else {
      // LetDim wraps the onDown and onUp set above, so it has to come after them.
      LetDim(key, layout.keys[i].name == "BRT");
    }
  }
  return added;
}

// Lamps start hidden until Refresh finds them lit. The last three show texts; the others get their
// pictures in PlaceLamps.
std::map<Lamp, Element*> frmCDU::AddLamps() {
  std::map<Lamp, Element*> added;
  for (Lamp lamp : {Lamp::imgEXEC, Lamp::imgMCDUMENU, Lamp::imgfail, Lamp::CalcIng, Lamp::PosIng, Lamp::RoutIng}) {
    added[lamp] = &Add();
    added[lamp]->Visible(false);
    added[lamp]->Colour(kActivityLamp);
  }
  added[Lamp::CalcIng]->Text("CALC");
  added[Lamp::PosIng]->Text("POS");
  added[Lamp::RoutIng]->Text("RTE");
  return added;
}

// Presses a key with a mouse click at its middle, so that the same handlers run as for the pilot.
// The result is true only if the click landed on that very key and not on something else at the
// same spot.
bool frmCDU::Press(const std::string& name) {
  const auto key = std::ranges::find(layout.keys, name, &PanelKey::name);
  if (key == layout.keys.end() || key->face.width <= 0) return false;
  const double x = (key->face.left + key->face.width / 2) * TwipsPerPixel,
               y = (key->face.top + key->face.height / 2) * TwipsPerPixel;
  const Element* const element = keys[static_cast<size_t>(key - layout.keys.begin())];
  pressed = nullptr;
  window.MouseDown(platform::Button::left, x, y);
  // Compared before the release, so that nothing the release sets off can change pressed first.
  const bool reached = pressed == element;
  window.MouseUp(platform::Button::left, x, y);
  return reached;
}

bool frmCDU::Lit(Lamp lamp) const {
  // Asks the element, and so tells what is shown, not what LampLit holds. For a lamp that AddLamps
  // doesn't create, at() throws.
  return lamps.at(lamp)->Visible();
}

// ---- Layout

void frmCDU::Layout() {
  // While minimised the last plan stays in force, since there is no size worth planning for.
  if (window.WindowState() == platform::State::minimised) return;
  layout = PlanFor(window);
  Place(Picture1, {0, 0, layout.width, layout.height});
  Picture1.Content(PanelPicture(layout, settings.CaseGrey));
  PlaceKeys();
  PlaceLamps();
  PlaceAnnunciators();
  PlaceScreen();
  Refresh();
}

void frmCDU::PlaceKeys() {
  Place(secondWindowKey, layout.secondWindowKey);
  for (size_t i = 0; i < keys.size(); ++i) {
    Place(*keys[i], layout.keys[i].face);
    // Hides a key that this plan leaves out, such as NEXT without the alternative keys.
    keys[i]->Visible(layout.keys[i].face.width > 0);
  }
}

void frmCDU::PlaceLamps() {
  Place(*lamps[Lamp::imgEXEC], layout.execLamp);
  // Each picture is made for the exact size of its place, so a new layout needs new ones.
  lamps[Lamp::imgEXEC]->Content(LightBarPicture(layout.execLamp, kExecLamp));
  Place(*lamps[Lamp::imgfail], layout.failLamp);
  lamps[Lamp::imgfail]->Content(LampPicture(layout, layout.failLamp, "FAIL", kRedLamp));
  Place(*lamps[Lamp::imgMCDUMENU], layout.menuLamp);
  lamps[Lamp::imgMCDUMENU]->Content(LampPicture(layout, layout.menuLamp, "MCDU MENU", kWhiteLamp));
}

// One row of small texts: the activity lamps at the left, LNAV in the middle, the run time at the right.
void frmCDU::PlaceAnnunciators() {
  constexpr double kPointsOfHeight = 0.72;  // font size by the height of the row
  const Rect& row = layout.annunciators;
  // Eight steps span the row. At the usual width a step is 279 / 8 = 34.9 pixels, so LNAV starts
  // at 47 + 3.3 * 34.9 = 162 and is 49 wide.
  const double step = row.width / 8;
  auto put = [&](Element& label, double at, double steps) {
    // Moves the label up by a fourteenth of the row, 1 pixel at the usual height, and makes it as
    // much taller, so its lower edge stays.
    Place(label, {std::round(row.left + at * step), row.top - std::round(row.height / 14), std::round(steps * step),
                  row.height + std::round(row.height / 14)});
    label.Face(panel.FontName);
    label.Size(kPointsOfHeight * row.height);
    label.Bold(settings.FontBold);
  };
  put(*lamps[Lamp::CalcIng], 0.1, 1.1);
  put(*lamps[Lamp::PosIng], 1.2, 0.9);
  put(*lamps[Lamp::RoutIng], 2.1, 0.9);
  put(cmdLNAV, 3.3, 1.4);
  put(CalcTimer, 6, 1.9);
  // Label2 spans the whole row and takes the click that opens the status text.
  put(Label2, 0, 8);
}

void frmCDU::PlaceScreen() {
  const Rect& glass = layout.screen;
  LayOutScreen(fields, {glass.left * TwipsPerPixel, glass.top * TwipsPerPixel, glass.width * TwipsPerPixel,
                        glass.height * TwipsPerPixel});
  // The visible scratchpad copies place and font from LScratch, so this has to follow LayOutScreen
  // and to read the width before it is set to 0 below.
  const Element& line = *fields.LScratch.operator->();
  scratchpad.Left(line.Left());
  scratchpad.Top(line.Top());
  scratchpad.Height(line.Height());
  scratchpad.Face(line.Face());
  scratchpad.Size(line.Size());
  scratchpad.Bold(line.Bold());
  PlaceScratchpad(scratchpad, line.Width());
  fields.LScratch->Width(0);  // it keeps the text for the outputs; the pilot reads the other one

  constexpr double kStatusSize = 0.8;  // of the screen's large size
  Place(TraceText, glass);
  TraceText.Face(panel.FontName);
  TraceText.Size(kStatusSize * line.Size());

  Place(dcopenglb, glass);
  Place(dcOpenGL, settings.UseOpenGLFull ? Rect{0, 0, layout.width, layout.height} : glass);
  if (!screen.ShownPageText.empty()) Display(screen.ShownPageText);  // small texts have their own size and place
  if (settings.UseOpenGL) InitGL();
}

// ---- What the panel shows

void frmCDU::Refresh() {
  // Everything here is read afresh from the shared state, so Refresh can be repeated at will and
  // needs no record of what changed.
  for (auto& [lamp, element] : lamps) element->Visible(LampLit(lamp));
  CalcTimer.Text(RunTimeText());
  CalcTimer.Colour(kActivityLamp);
  cmdLNAV.Colour(flight.LnavOn ? kLightGreen : kGrey);
  cmdLNAV.Visible(!SetData.SimViaMcp);
  DrawScratchpad(scratchpad);
}

// Runs when the text of LScratch changes and hands it on: first to this window's scratchpad
// through Refresh, then to the second window if there is one, and last to the outputs.
void frmCDU::LScratch_Change() {
  Refresh();
  if (SecondWindow()) SecondWindow()->CopyScratchpad();
  ElanShowScratchpad(fields.LScratch->Text());
  ShowScreen();
}

void frmCDU::ShowStatus() {
  // Taken at the moment of the click; the text doesn't follow later changes. A double click on it
  // hides it again.
  TraceText.Text(StatusText());
  TraceText.Visible(true);
}

// Lays out both windows; either may be absent, and then its part is skipped.
void Form_Resize() {
  if (mainWindow) mainWindow->Layout();
  if (SecondWindow()) SecondWindow()->Form_Resize();
}

// Lighter than Form_Resize: the plan, the places and the pictures of the panel stay as they are.
void RefreshPanel() {
  if (mainWindow) mainWindow->Refresh();
}
