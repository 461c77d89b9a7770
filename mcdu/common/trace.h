// Trace lines and file tests.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Appends date, time and the text to the trace log, which stands in the current folder and is named after the program.
// A line that cannot be written is lost.
void WriteLog(std::string_view text);

// The same for what somebody types, the scratchpad's text or a key. While a password locks the menu nothing of it is
// written: that is typed there too.
void TraceTyped(std::string_view text);

void Tell(const std::string& text);      // what the user must know: to standard error
void Complain(const std::string& text);  // the same, and into the trace
void RouteLog(std::string_view text);    // the same for "routecomment.log", the text alone

// A work file of one line, made anew. false: not written.
bool WriteLine(const std::string& path, std::string_view line);

bool FileExists(const std::string& name);   // an ordinary file that is not hidden and not empty
int32_t FileSize(const std::string& name);  // bytes; 0 when FileExists is false
