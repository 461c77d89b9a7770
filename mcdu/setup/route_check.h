// Sorts the words of a company route into departure, en-route part and arrival.
#pragma once

#include <string>
#include <string_view>

#include "mcdu/state/fixed_text.h"

// Leaves the parts in setup.RouteSid, RouteSidFixes, RouteAirways, RouteStar and RouteStarFixes, and appends them to
// "routecomment.log". An approach is recognised and left to the pilot. The log's line "err:" names every other word
// that is not used, but for the airports' codes, "SID" and "STAR". Changes no plan, and no events run.
// A word is an airway before it is a navaid, when an airway of that name joins the words before and behind it.
// false: the parts lack something that a word has asked for. "DCT" and an approach ask for nothing.
bool CheckRoute(std::string_view route, const Text<4>& origin, const Text<4>& destination);

// The last word of a leg line that is no attribute; the line's head when it has no other.
std::string CheckLast(std::string_view legLine);

// The list of fixes with the legs of the line behind it, but for a first fix that the list holds already.
std::string LastWpts(const std::string& fixes, std::string_view legLine);
