// The one instance of each subject.
#include "mcdu/state/aircraft.h"
#include "mcdu/state/aircraft_type.h"
#include "mcdu/state/cockpit.h"
#include "mcdu/state/entries.h"
#include "mcdu/state/flight.h"
#include "mcdu/state/navdata.h"
#include "mcdu/state/plan.h"
#include "mcdu/state/predictions.h"
#include "mcdu/state/radios.h"
#include "mcdu/state/routes.h"
#include "mcdu/state/screen.h"
#include "mcdu/state/session.h"
#include "mcdu/state/settings.h"
#include "mcdu/state/side.h"
#include "mcdu/state/stored.h"

// Gives storage to the shared state that the headers declare extern. The objects are built in the
// order written here, so a static initializer in another source file must not count on finding
// them ready.
SettingsState settings;
NavdataState navdata;
AircraftTypeState aircraftType;
AircraftState aircraft;
PlanState plan;
FlightState flight;
EntriesState entries;
RadiosState radios;
PredictionsState predictions;
RoutesState routes;
ScreenState screen;
CockpitState cockpit;
SessionState session;
Side side, otherSide;
SetDataRec SetData;
CduDataRec CduData;
