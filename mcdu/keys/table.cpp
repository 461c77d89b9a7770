/*
 * Connects the name of each page with the function that answers its keys. The pairs stand in one
 * constant array, fixed at compile time, so there is no registration and no order of calls to
 * observe. FindKeys picks one entry by page name, while AllPageKeys hands out the whole array for
 * callers that go through it. Both give access to the array itself, not to copies.
 */
#include "mcdu/keys/table.h"

#include <algorithm>

#include "mcdu/keys/handlers.h"

namespace {

// The groups are for the reader only; the search ignores them. Two pages may share a function, as
// SRATE and FMGC do, but a name should stand here once, because the search stops at the first
// match.
constexpr PageKeys kKeys[] = {
    // System level
    {"MENU", MenuKeys},
    {"DISPLAY", DisplayOptionKeys},
    {"FULL", FullScreenKeys},
    {"SETTING", SettingKeys},
    {"PROT", ProtectionKeys},
    {"AUTOBR", AutobrakeKeys},
    {"EXTSHUT", ExitKeys},

    // Maintenance
    {"MAINT", MaintKeys},
    {"FMCS", FmcsKeys},
    {"CDUTEST", CduTestKeys},
    {"PERFFCT", PerfFactorKeys},
    {"GATES", GatesKeys},
    {"KEYS", NoKeys},
    {"IPC", IpcKeys},
    {"NETDIR", NetdirKeys},
    {"MONITOR", MonitorKeys},
    {"FLAPS", FlapToolKeys},
    {"AP", AutopilotKeys},
    {"AT", AtFactorKeys},
    {"CMD", CommandKeys},

    // Displays of the cockpit
    {"EFISL", EfisKeys},
    {"PFD", PfdKeys},
    {"ND", NdKeys},
    {"WXR", WeatherRadarKeys},
    {"TERRAIN", TerrainKeys},
    {"TCAS", TcasKeys},
    {"EICAS", EicasKeys},

    // Simulator
    {"SIMSET", SimSetKeys},
    {"SIMSPE", SimSpeedKeys},
    {"SRATE", SimRateKeys},
    {"FMGC", SimRateKeys},
    {"EXTERN", ExternalKeys},
    {"INSTR", InstructorKeys},
    {"SIMIO", SimIoKeys},
    {"SIM", SimKeys},
    {"FUEL", SimFuelKeys},
    {"PUSHB", PushbackKeys},

    // Position of the aircraft
    {"POS", PosKeys},
    {"SETPOS", SetPosKeys},
    {"RWYSETP", SetPosRunwayKeys},
    {"QSETPOS", SetPositionQuestionKeys},

    // Aircraft types and presets
    {"MODEL", ModelKeys},
    {"PRESET", PresetKeys},
    {"LPRESET", PresetListKeys},

    // Data link and printer
    {"DLINK", DataLinkKeys},
    {"METAR", MetarKeys},
    {"AOCF", AocKeys},
    {"AOCF2", AocKeys},
    {"PRINTF", PrintKeys},
    {"PRINTF2", Print2Keys},

    // Navigation database
    {"NAVDATA", NavDataKeys},
    {"NAVDICA", AirportDataKeys},
    {"NAVDNAV", NavaidDataKeys},
    {"NAVDFIX", FixDataKeys},
    {"NAVDFXS", NewWaypointKeys},
    {"NAVDB", NavAreaKeys},
    {"NAVSUMM", NavSummaryKeys},

    // Indexes and reference pages
    {"INDEX", IndexKeys},
    {"DATA", DataKeys},
    {"DATA2", Data2Keys},
    {"DATA3", Data3Keys},
    {"MESSAGE", MessageKeys},
    {"OFFSET", OffsetKeys},
    {"IDENT", IdentKeys},

    // Speeds and thrust
    {"PERF", PerfKeys},
    {"TAKEOFF", TakeoffRefKeys},
    {"APPR", ApproachRefKeys},
    {"N1", ThrustKeys},

    // Fuel, winds, progress and radios
    {"INITB", InitBKeys},
    {"PRED", FuelPredKeys},
    {"WIND", WindKeys},
    {"VREV", VertRevKeys},
    {"PROG", ProgressKeys},
    {"FREQ", RadioNavKeys},
    {"SELNAV", SelNavKeys},
    {"POSMON", PosMonKeys},

    // Flight plan
    {"LEGS", LegsKeys},
    {"SELWPT", SelWptKeys},
    {"INIT", InitKeys},
    {"IRSINIT", IrsInitKeys},
    {"DIRTO", DirToKeys},
    {"SINDEX", SecIndexKeys},
    {"SID", SidKeys},
    {"STAR", StarKeys},

    // Routes in files
    {"CORTES", CoRouteKeys},
    {"LOADSAV", LoadSaveKeys},

    // Revisions of the route
    {"LRORIG", LatRevOriginKeys},
    {"LRDEST", LatRevDestinationKeys},
    {"LRWPT", LatRevWaypointKeys},
    {"LRPPOS", LatRevPposKeys},
    {"HOLD", HoldKeys},
    {"AIRWAY", AirwaysFromKeys},
    {"AIRWAYS", AirwayChoiceKeys},
    {"ALTERN", AlternatesKeys},
    {"ALTNIN", AlternateRouteKeys},
    {"ALT2", AlternateDestKeys},
    {"ROUTE", RouteKeys},
};

}  // namespace

// The span refers to static storage and stays valid as long as the program runs.
std::span<const PageKeys> AllPageKeys() {
  return kKeys;
}

const PageKeys* FindKeys(std::string_view name) {
  // Compares the whole name, entry by entry, so "NAVD" does not find "NAVDATA".
  const PageKeys* const found = std::ranges::find(kKeys, name, &PageKeys::name);
  // A page without an entry gives a null pointer, which the caller must test for: "CLEAR", which
  // the model selection shows while it works, is one of them.
  return found == std::end(kKeys) ? nullptr : found;
}
