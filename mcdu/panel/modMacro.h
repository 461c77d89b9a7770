// Keystroke macros and the commands that are typed into the scratchpad ("/REC", "/RUN", "/INIT" ...).
#pragma once

#include <string>

void MacroRecord(const std::string& line);  // appends the line to "macro.txt" while a macro is recorded
void MacroRecordLsk(int index);             // the same for a line-select key, with its page and the scratchpad
