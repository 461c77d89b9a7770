// The panel as a picture, drawn in code so that it is sharp at every size.
#pragma once

#include "mcdu/panel/face/panel_plan.h"

// The case in grey or brown with its screen glass and all keys at rest.
platform::Picture PanelPicture(const PanelPlan& layout, bool grey);

// One key held down, to be laid over its face.
platform::Picture PressedKeyPicture(const PanelPlan& layout, const PanelKey& key, bool grey);

// An annunciator that is on: its letters one below the other.
platform::Picture LampPicture(const PanelPlan& layout, const platform::Rect& place, const std::string& text,
                              uint32_t colour);

// The light of EXEC.
platform::Picture LightBarPicture(const platform::Rect& place, uint32_t colour);
