// The program that lives with the simulator: ./run starts the unit so.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace simulator {

class Companion {
 public:
  // From now on a request to end this process goes to the program, and the simulator serves it until it has ended.
  // Should the simulator be killed, the program is asked to end.
  bool Start(const std::vector<std::string>& words);  // false: there is no such program

  std::optional<int> Ended();  // its exit code, once it has ended; to be asked again and again

 private:
  int process = 0;
  bool asked = false;  // to end
};

}  // namespace simulator
