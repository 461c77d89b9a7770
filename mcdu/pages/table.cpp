#include "mcdu/pages/table.h"

#include <algorithm>
#include <iterator>

#include "mcdu/keys/handlers.h"
#include "mcdu/pages/builders.h"

namespace {

using enum KeyLink;

constexpr Page kPages[] = {
    // System level
    {"MENU", BuildMenu, second, MenuKeys},
    {"CMD", nullptr, first, CommandKeys},
    {"IPC", nullptr, second, IpcKeys},
    {"EXTSHUT", nullptr, second, ExitKeys},
    {"KEYS", BuildKeyTest, second, NoKeys},
    {"NETDIR", nullptr, first, NetdirKeys},
    {"SIMIO", nullptr, first, SimIoKeys},
    {"SRATE", nullptr, first, SimRateKeys},
    {"FMGC", nullptr, first, SimRateKeys},
    {"GATES", BuildThrustGates, first, GatesKeys},

    // Indexes and reference pages
    {"INDEX", BuildIndex, first, IndexKeys},
    {"DATA", BuildData, none, nullptr},
    {"DATA2", BuildData2, none, nullptr},
    {"MESSAGE", BuildMessages, first, MessageKeys},
    {"OFFSET", BuildOffset, first, OffsetKeys},
    {"IDENT", BuildIdent, none, nullptr},
    {"ACSTAT", BuildIdent, none, nullptr},
    {"MAINT", BuildMaint, none, nullptr},
    {"FMCS", BuildFmcs, none, nullptr},
    {"PERFFCT", BuildPerfFactors, none, nullptr},
    {"WXR", BuildWeatherRadar, none, nullptr},
    {"TERRAIN", BuildTerrain, none, nullptr},
    {"QSETPOS", BuildSetPositionQuestion, none, nullptr},

    // Flight plan
    {"LEGS", BuildLegs, second, LegsKeys},
    {"SELWPT", BuildSelWpt, first, SelWptKeys},
    {"SELNAV", nullptr, first, SelNavKeys},
    {"SIM", BuildSim, none, nullptr},
    {"INIT", BuildInit, second, InitKeys},
    {"IRSINIT", BuildIrsInit, second, IrsInitKeys},
    {"DIRTO", BuildDirTo, second, DirToKeys},
    {"SINDEX", BuildSecIndex, first, SecIndexKeys},
    {"LRPPOS", nullptr, first, LatRevPposKeys},

    // The screen itself
    {"CLEAR", BuildClear, none, nullptr},
    {"LOADING", BuildLoading, none, nullptr},
    {"RSTCOLR", BuildRestoreColours, none, nullptr},
    {"FONT", BuildFontPage, none, nullptr},
    {"ROUTE", KeepContent, none, nullptr},
    {"SELRWY", KeepContent, none, nullptr},
    {"DEPARR", KeepContent, none, nullptr},
};

}  // namespace

std::span<const Page> AllPages() {
  return kPages;
}

const Page* FindPage(std::string_view name) {
  const Page* const found = std::ranges::find(kPages, name, &Page::name);
  return found == std::end(kPages) ? nullptr : found;
}
