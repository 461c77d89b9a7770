// The program that lives with the simulator: ./run starts the unit so.
#pragma once

#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace simulator {

class Companion {
 public:
  // The list is the system's, of the processes that this one has to look after. Some systems keep none: then only the
  // program itself is served, and none that takes its place.
  explicit Companion(std::string list = "/proc/thread-self/children") : childList(std::move(list)) {}

  // From now on a request to end this process goes to the program, and the simulator serves it until it has ended.
  // Should the simulator be killed, the program is asked to end.
  bool Start(const std::vector<std::string>& words);  // false: there is no such program

  // Its exit code, once it has ended and no other program of its folder goes on in its place, as after an update. To be
  // asked again and again.
  std::optional<int> Ended();

 private:
  std::set<int> Served() const;
  bool IsOfFolder(int child) const;

  std::string childList;
  int process = 0;
  std::filesystem::path folder;
  std::optional<int> code;  // of the program, once it has ended
  std::set<int> asked;      // to end
};

}  // namespace simulator
