// ENTRY POINTS and AIRWAY SEGMENTS: the choice goes to ROUTE in the scratchpad.
#include <string>

#include "mcdu/common/text/fields.h"
#include "mcdu/common/unit.h"
#include "mcdu/keys/handlers.h"
#include "mcdu/labels/screen_fields.h"
#include "mcdu/routes/airway_choices.h"
#include "mcdu/state/side.h"

bool AirwayChoiceKeys(int key) {
  RemovePublishedAirways();
  if (!IsLineKey(key)) return true;
  if (key < L6) {
    const std::string text = ShownText(&ScreenFields::tl, key);
    side.ScratchText = Trim(text.substr(0, text.find('y')));  // the font's overfly mark
  } else if (key > L6) {
    side.ScratchText = ShownText(&ScreenFields::tr, LineOf(key));
  }
  ShowPage("ROUTE");
  return true;
}
