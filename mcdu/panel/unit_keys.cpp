/*
 * Turns a key event from a cockpit unit into the call that the panel's own key makes. The kind
 * picks the handler; the number is its argument or, for page keys, the index into a table of
 * functions.
 */
#include "mcdu/panel/unit_keys.h"

#include <array>

#include "mcdu/common/scratch_entry.h"
#include "mcdu/common/unit.h"
#include "mcdu/panel/page_keys.h"
#include "mcdu/panel/scratchpad.h"

namespace {

// In the order of UnitKey::Page.
constexpr std::array kPageKeys{keyDIR_Click,     keyPROG_Click,    keyPERF_Click,   keyINIT_Click,
                               keyDATA_Click,    keyLEGS_Click,    keyRADNAV_Click, keyFUELPRED_Click,
                               keySECFPLN_Click, keyATCCOMM_Click, keyMENU_Click,   keyAIRPORT_Click,
                               keyNEXT_Click,    keyPREV_Click,    keyMOVEUP_Click, keyMOVEDOWN_Click};
// The number indexes the table directly, so the sizes must agree. Two handlers in the wrong order
// would still compile.
static_assert(kPageKeys.size() == UnitKey::down + 1);

}  // namespace

void ObeyUnitKey(UnitKey key) {
  switch (key.kind) {
    case UnitKey::Kind::page:
      DropAnswer();
      return kPageKeys[static_cast<size_t>(key.number)]();
    case UnitKey::Kind::scratchpad:
      return lett_Click(key.number);
    case UnitKey::Kind::lineSelect:
      return bl_Click(key.number);
    case UnitKey::Kind::keyboard:
      return Form_KeyDown(key.number, key.modifiers);
    case UnitKey::Kind::none:
      return;
  }
}
