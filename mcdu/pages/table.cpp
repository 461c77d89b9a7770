#include "mcdu/pages/table.h"

#include <algorithm>
#include <iterator>

#include "mcdu/keys/handlers.h"
#include "mcdu/pages/builders.h"

namespace {

constexpr Page kPages[] = {
    // System level
    {"MENU", BuildMenu, MenuKeys},
    {"CMD", nullptr, CommandKeys},
    {"IPC", nullptr, IpcKeys},
    {"EXTSHUT", nullptr, ExitKeys},
    {"KEYS", BuildKeyTest, NoKeys},
    {"NETDIR", nullptr, NetdirKeys},
    {"SIMIO", nullptr, SimIoKeys},
    {"SRATE", nullptr, SimRateKeys},
    {"FMGC", nullptr, SimRateKeys},
    {"GATES", BuildThrustGates, GatesKeys},

    // Indexes and reference pages
    {"INDEX", BuildIndex, IndexKeys},
    {"DATA", BuildData, nullptr},
    {"DATA2", BuildData2, nullptr},
    {"MESSAGE", BuildMessages, MessageKeys},
    {"OFFSET", BuildOffset, OffsetKeys},
    {"IDENT", BuildIdent, nullptr},
    {"ACSTAT", BuildIdent, nullptr},
    {"MAINT", BuildMaint, nullptr},
    {"FMCS", BuildFmcs, nullptr},
    {"PERFFCT", BuildPerfFactors, nullptr},
    {"WXR", BuildWeatherRadar, nullptr},
    {"TERRAIN", BuildTerrain, nullptr},
    {"QSETPOS", BuildSetPositionQuestion, nullptr},

    // Flight plan
    {"LEGS", BuildLegs, LegsKeys},
    {"SELWPT", BuildSelWpt, SelWptKeys},
    {"SELNAV", nullptr, SelNavKeys},
    {"SIM", BuildSim, nullptr},
    {"INIT", BuildInit, InitKeys},
    {"IRSINIT", BuildIrsInit, IrsInitKeys},
    {"DIRTO", BuildDirTo, DirToKeys},
    {"SINDEX", BuildSecIndex, SecIndexKeys},
    {"LRPPOS", nullptr, LatRevPposKeys},

    // The screen itself
    {"CLEAR", BuildClear, nullptr},
    {"LOADING", BuildLoading, nullptr},
    {"RSTCOLR", BuildRestoreColours, nullptr},
    {"FONT", BuildFontPage, nullptr},
    {"ROUTE", KeepContent, nullptr},
    {"SELRWY", KeepContent, nullptr},
    {"DEPARR", KeepContent, nullptr},
};

}  // namespace

std::span<const Page> AllPages() {
  return kPages;
}

const Page* FindPage(std::string_view name) {
  const Page* const found = std::ranges::find(kPages, name, &Page::name);
  return found == std::end(kPages) ? nullptr : found;
}
