// What SETTINGS and its keys share.
#pragma once

constexpr double kStbyHpaPerInch = 1013 / 29.92;  // the two standard pressures, as pilots round them, are to be equal
