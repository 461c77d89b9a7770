// Texts of the labels and of the screen model on their way to a cockpit unit, which has a font of its own.
#pragma once

#include <string>
#include <string_view>

// Each of `symbols` becomes the unit's code at the same place in `codes`. Text from outside becomes its own characters,
// never a symbol; other control characters than the entry box become blanks.
std::string UnitText(std::string text, std::string_view symbols = "", std::string_view codes = "");
