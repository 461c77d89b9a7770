/*
 * Connects the name of a page with the function that writes its text. The rows form one constant
 * array, so a lookup needs no preparation and changes no state. FindPage goes through the rows
 * from the top and hands back the matching one, whose builder the caller can then run; AllPages
 * gives access to the same rows in their order. The builders take no arguments and work on the
 * shared state of the unit.
 */
#include "mcdu/pages/table.h"

#include <algorithm>
#include <iterator>

#include "mcdu/pages/builders.h"

namespace {

// A name should stand here once, since the search stops at the first match and a second row would
// never be found by name. The reverse is allowed: SRATE and FMGC share one builder, as do IDENT
// and ACSTAT. A row that is added, moved or removed needs the same change in the table of keys.
constexpr Page kPages[] = {
    // System level
    {"MENU", BuildMenu},
    {"DISPLAY", BuildDisplayOptions},
    {"FULL", BuildFullScreen},
    {"SETTING", BuildSettings},
    {"PROT", BuildProtection},
    {"AUTOBR", BuildAutobrakes},
    {"EXTSHUT", BuildExit},

    // Maintenance
    {"MAINT", BuildMaint},
    {"FMCS", BuildFmcs},
    {"CDUTEST", BuildCduTest},
    {"PERFFCT", BuildPerfFactors},
    {"GATES", BuildThrustGates},
    {"KEYS", BuildKeyTest},
    {"IPC", BuildIpc},
    {"NETDIR", BuildNetdir},
    {"MONITOR", BuildMonitor},
    {"FLAPS", BuildFlapTool},
    {"AP", BuildAutopilot},
    {"AT", BuildAtFactors},
    {"CMD", BuildCommand},

    // Displays of the cockpit
    {"EFISL", BuildEfis},
    {"ND", BuildNd},
    {"WXR", BuildWeatherRadar},
    {"TERRAIN", BuildTerrain},
    {"TCAS", BuildTcas},
    {"EICAS", BuildEicas},

    // Simulator
    {"SIMSET", BuildSimSet},
    {"SIMSPE", BuildSimSpeed},
    {"SRATE", BuildSimRate},
    {"FMGC", BuildSimRate},
    {"EXTERN", BuildExternal},
    {"INSTR", BuildInstructor},
    {"SIMIO", BuildSimIo},
    {"SIM", BuildSim},
    {"CLCRDE", BuildVnav},
    {"FUEL", BuildSimFuel},
    {"PUSHB", BuildPushback},

    // Position of the aircraft
    {"POS", BuildPos},
    {"SETPOS", BuildSetPos},
    {"RWYSETP", BuildSetPosRunway},
    {"QSETPOS", BuildSetPositionQuestion},

    // Aircraft types and presets
    {"MODEL", BuildModels},
    {"PRESET", BuildPresets},
    {"LPRESET", BuildPresetList},

    // Data link and printer
    {"DLINK", BuildDataLink},
    {"METAR", BuildMetar},
    {"AOCF", BuildAoc},
    {"AOCF2", BuildAoc2},
    {"PRINTF", BuildPrint},
    {"PRINTF2", BuildPrint2},

    // Navigation database
    {"NAVDATA", BuildNavData},
    {"NAVDICA", BuildAirportData},
    {"NAVDNAV", BuildNavaidData},
    {"NAVDFIX", BuildFixData},
    {"NAVDFXS", BuildNewWaypoint},
    {"NAVDB", BuildNavAreas},
    {"NAVSUMM", BuildNavSummary},

    // Indexes and reference pages
    {"INDEX", BuildIndex},
    {"DATA", BuildData},
    {"DATA2", BuildData2},
    {"MESSAGE", BuildMessages},
    {"OFFSET", BuildOffset},
    {"IDENT", BuildIdent},
    {"ACSTAT", BuildIdent},

    // Speeds and thrust
    {"PERF", BuildPerf},
    {"TAKEOFF", BuildTakeoffRef},
    {"APPR", BuildApproachRef},
    {"N1", BuildThrust},

    // Fuel, winds, progress and radios
    {"INITB", BuildInitB},
    {"PRED", BuildFuelPred},
    {"WIND", BuildWind},
    {"VREV", BuildVertRev},
    {"PROG", BuildProgress},
    {"FREQ", BuildRadioNav},
    {"SELNAV", BuildSelNav},
    {"POSMON", BuildPosMon},

    // Flight plan
    {"LEGS", BuildLegs},
    {"SELWPT", BuildSelWpt},
    {"INIT", BuildInit},
    {"IRSINIT", BuildIrsInit},
    {"DIRTO", BuildDirTo},
    {"SINDEX", BuildSecIndex},
    {"SID", BuildSid},
    {"STAR", BuildStar},

    // Routes in files
    {"CORTES", BuildCoRoutes},
    {"LOADSAV", BuildLoadSave},

    // Revisions of the route
    {"LRORIG", BuildLatRevOrigin},
    {"LRDEST", BuildLatRevDestination},
    {"LRWPT", BuildLatRevWaypoint},
    {"LRPPOS", BuildLatRevPpos},
    {"HOLD", BuildHold},
    {"AIRWAY", BuildAirwaysFrom},
    {"AIRWAYS", BuildAirwayChoices},
    {"ALTERN", BuildAlternates},
    {"ALTNIN", BuildAlternateRoute},
    {"ALT2", BuildAlternateDest},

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

// The span refers to the constant array itself, copies nothing and stays valid as long as the
// program runs.
std::span<const Page> AllPages() {
  return kPages;
}

const Page* FindPage(std::string_view name) {
  // Compares the name member of each row with the whole text, so "menu" does not find "MENU".
  const Page* const found = std::ranges::find(kPages, name, &Page::name);
  // The end of the array is no row and must not be read, so it is turned into a null pointer that
  // callers have to test.
  return found == std::end(kPages) ? nullptr : found;
}
