// Lines that somebody types while the program goes on.
#pragma once

#include <string>

namespace simulator {

class Console {
 public:
  bool Line(std::string& line);  // false: none waits

 private:
  std::string waiting;
  bool open = true;
};

}  // namespace simulator
