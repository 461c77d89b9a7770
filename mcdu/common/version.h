// What tells this version of the program from others.
#pragma once

constexpr int kBuildNumber = 1;  // counts the releases; shown in titles and on IDENT
