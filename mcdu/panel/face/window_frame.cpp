/*
 * Sizes and adjusts the main window and sets up the display font. Most functions find the window
 * through labels.MainFields and do nothing while that is null. Where a change affects the layout
 * without a new size, such as another font, Form_Resize is called to place everything again.
 */
#include "mcdu/panel/face/window_frame.h"

#include "mcdu/labels/screen_fields.h"
#include "mcdu/labels/state.h"
#include "mcdu/panel/frmCDU.h"
#include "mcdu/panel/state.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/stored.h"
#include "platform/files.h"
#include "platform/loop.h"
#include "platform/text.h"

namespace {

constexpr double kUsualWidth = 5715, kUsualHeight = 8970;  // twips, with the frame
constexpr char kDisplayFont[] = "zereriz", kFontFile[] = "zereriz.ttf", kAddedFontFile[] = "mcdu.dat";

}  // namespace

void SetUsualSize(platform::Window& window) {
  // The guard stops the window's resize handler from laying out the panel after each of the two
  // changes; Form_Resize then does it once, for the final size.
  panel.ResizeGuard = true;
  window.Height(kUsualHeight);
  window.Width(kUsualWidth);
  panel.ResizeGuard = false;
  Form_Resize();
}

void SetTopMost(bool on) {
  if (!labels.MainFields) return;
  labels.MainFields->Window.Topmost(on);
  Form_Resize();
}

void EmbedMainWindow(uint32_t host) {
  if (labels.MainFields && host != 0) labels.MainFields->Window.Host(host);
}

void ReturnFocus() {
  if (settings.FsFocus) platform::BringToForeground(panel.SimWindowHandle);
}

void ToggleTitleBar() {
  if (!labels.MainFields) return;
  platform::Window& window = labels.MainFields->Window;
  window.Frame(!window.Frame());
  settings.TitleBarOn = window.Frame();
}

void FitPanelProportions() {
  if (!labels.MainFields) return;
  platform::Window& window = labels.MainFields->Window;
  window.WindowState(platform::State::normal);
  // The height stays and the width follows: 8000 twips high gives 8000 * 5715 / 8970, about 5097.
  window.Width(window.Height() * kUsualWidth / kUsualHeight);
  window.Top(1);
  window.Left(1);
}

void ResetPanelWindow() {
  if (!labels.MainFields) return;
  platform::Window& window = labels.MainFields->Window;
  window.WindowState(platform::State::normal);
  SetData.Brightness = 1;
  settings.FontBold = true;
  SetUsualSize(window);
  window.Visible(true);
  platform::RunPending();
}

void TestFont() {
  panel.FontName = kDisplayFont;
  panel.FontResourceFile = kAddedFontFile;
  if (!platform::Same(platform::RealFace(panel.FontName), kDisplayFont)) {
    // An empty or missing font file must not replace the copy that is already there.
    if (platform::Length(kFontFile) > 0) platform::Copy(kFontFile, kAddedFontFile);
    platform::AddFont(kAddedFontFile);
  }
  // Labels take panel.FontName while they are laid out, so the font shows only after a new layout.
  Form_Resize();
}
