// The company routes that the pilot has saved, in the folder "routes": whole plans ("EDDFLSZH1.cfp") and the fixes of a
// route as text ("EDDF-LSZH.sbp"). A route's name begins with its origin and its destination.
//
// A load replaces the plan on display, without a modification; one from another origin, or after a flight, begins a new
// flight. When it fails it answers the pilot ("NOT ALLOWED" for a name that is no plain file name, "ROUTE NOT FOUND"
// for a missing or damaged file, "NOT IN DATA BASE" for an airport that neither the database nor the file has a
// position for) and changes nothing else. No load shows a page. One that is asked for while another setup pauses is
// ignored (setup_turn.h).
#pragma once

#include <cstddef>
#include <string>

constexpr size_t kShortestRouteName = 8;

// Fills routes.CoRouteList with the routes to the destination, else from the origin, else with the scratchpad's text in
// their names. Empties the scratchpad and shows CORTES, or the given page when no route fits.
void ShowSavedRoutes(const std::string& pageWithout);

bool IsSavedRoute(const std::string& name);  // there is a file, of either kind, of exactly that name

// What a name loads that has only a text file.
enum class TextRoute { whole, airportsOnly };

// Loads the route of that name, else the first one between its airports: in both cases a plan before a text file.
// Empties the scratchpad.
bool LoadRouteByName(const std::string& name, TextRoute part = TextRoute::whole);
bool LoadListedRoute(int entry);  // the same for the file behind that entry of routes.CoRouteList

// The file of exactly the name in SetData.CoRouteName. The name stays, and with a text file the airports too.
enum class Loaded { nothing, planFile, textFile };
Loaded LoadNamedRoute();

// A route that has no plan file yet takes the scratchpad's entry as its name, when that begins like the text shown.
// false: this is no such case, and nothing has changed.
bool RenameRoute(const std::string& shown);

// Gives the plan on display that name and writes it; when the writing fails the pilot is told, and an older file
// stands. false: it is no plain file name and has been refused.
bool SaveRouteAs(const std::string& name);

std::string NameOfAirports();  // "EDDFLSZH": the name of a route that has no other one

void AnswerRouteNotFound();  // the message takes the place of the entry
