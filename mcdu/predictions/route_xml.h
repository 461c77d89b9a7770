// The performance data, the flight and the route with its predictions as a tagged text for the family's programs.
#pragma once

#include <string>
#include <string_view>

// Writes "routeout.xml" (variant 0, <tag="value">) or "routexml.xml" (any other, <tag>value</tag>) in the current
// folder and copies it twice into the shared data folder, when there is one.
void WriteRouteXml(int variant);

// One line, three blanks for each level. A value that is empty or not set gives the bare tag.
std::string XmlLine(int variant, int level, std::string_view tag, std::string_view value);
