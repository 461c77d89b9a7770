#include "mcdu/pages/table.h"

#include <algorithm>
#include <iterator>

#include "mcdu/pages/builders.h"

namespace {

constexpr Page kPages[] = {
    // System level
    {"MENU", BuildMenu},
    {"KEYS", BuildKeyTest},
    {"GATES", BuildThrustGates},

    // Indexes and reference pages
    {"INDEX", BuildIndex},
    {"DATA", BuildData},
    {"DATA2", BuildData2},
    {"MESSAGE", BuildMessages},
    {"OFFSET", BuildOffset},
    {"IDENT", BuildIdent},
    {"ACSTAT", BuildIdent},
    {"MAINT", BuildMaint},
    {"FMCS", BuildFmcs},
    {"PERFFCT", BuildPerfFactors},
    {"WXR", BuildWeatherRadar},
    {"TERRAIN", BuildTerrain},
    {"QSETPOS", BuildSetPositionQuestion},

    // Flight plan
    {"LEGS", BuildLegs},
    {"SELWPT", BuildSelWpt},
    {"SIM", BuildSim},
    {"INIT", BuildInit},
    {"IRSINIT", BuildIrsInit},
    {"DIRTO", BuildDirTo},
    {"SINDEX", BuildSecIndex},

    // The screen itself
    {"CLEAR", BuildClear},
    {"LOADING", BuildLoading},
    {"RSTCOLR", BuildRestoreColours},
    {"FONT", BuildFontPage},
    {"ROUTE", KeepContent},
    {"SELRWY", KeepContent},
    {"DEPARR", KeepContent},
};

}  // namespace

std::span<const Page> AllPages() {
  return kPages;
}

const Page* FindPage(std::string_view name) {
  const Page* const found = std::ranges::find(kPages, name, &Page::name);
  return found == std::end(kPages) ? nullptr : found;
}
