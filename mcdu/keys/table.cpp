#include "mcdu/keys/table.h"

#include <algorithm>

#include "mcdu/keys/handlers.h"

namespace {

constexpr PageKeys kKeys[] = {
    // System level
    {"MENU", MenuKeys},
    {"CMD", CommandKeys},
    {"IPC", IpcKeys},
    {"EXTSHUT", ExitKeys},
    {"KEYS", NoKeys},
    {"NETDIR", NetdirKeys},
    {"SIMIO", SimIoKeys},
    {"SRATE", SimRateKeys},
    {"FMGC", SimRateKeys},
    {"GATES", GatesKeys},

    // Indexes and reference pages
    {"INDEX", IndexKeys},
    {"MESSAGE", MessageKeys},
    {"OFFSET", OffsetKeys},

    // Flight plan
    {"LEGS", LegsKeys},
    {"SELWPT", SelWptKeys},
    {"SELNAV", SelNavKeys},
    {"INIT", InitKeys},
    {"IRSINIT", IrsInitKeys},
    {"DIRTO", DirToKeys},
    {"SINDEX", SecIndexKeys},
    {"LRPPOS", LatRevPposKeys},
};

}  // namespace

std::span<const PageKeys> AllPageKeys() {
  return kKeys;
}

const PageKeys* FindKeys(std::string_view name) {
  const PageKeys* const found = std::ranges::find(kKeys, name, &PageKeys::name);
  return found == std::end(kKeys) ? nullptr : found;
}
