// For tests of the main program: its calls go to the simulator-link code that the test is linked with, not to the
// library file. So both share the clock by hand, and a TestServer answers.
#pragma once

namespace simulator {

void ProvideCdu();

}  // namespace simulator
