// The program that lives with the simulator: ./run starts the unit so.
#pragma once

#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace simulator {

class Companion {
 public:
  // From now on a request to end this process goes to the program, and the simulator serves it until it has ended.
  // Should the simulator be killed, the program is asked to end.
  bool Start(const std::vector<std::string>& words);  // false: there is no such program

  // Its exit code, once it has ended and no other program of its folder goes on in its place, as after an update. To be
  // asked again and again.
  std::optional<int> Ended();

 private:
  bool IsServed(int child) const;

  int process = 0;
  std::filesystem::path folder;
  int code = 0;
  std::set<int> asked;  // to end
};

}  // namespace simulator
