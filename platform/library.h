// Procedures of our own libraries, found when they are first needed.
#pragma once

#include <string>

namespace platform {

// The library's file lies beside the program and nowhere else: "cdu" is libcdu.so, "Dravlink.dll" is libdravlink.so.
// A decorated name ("_Dravlink_CLS@4") counts without its decoration. nullptr: library or name missing.
void* Entry(const std::string& library, const std::string& name);

void Provide(const std::string& library, const std::string& name, void* function);  // tests: this in its place

std::string OwnFolder();  // of the library or program that calls; no "\" at the end

}  // namespace platform
