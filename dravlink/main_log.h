// The library's log, written to the pipe of a log server when "dravlink.ini" names one. It is open from load to unload;
// a server that is not there at the load gets nothing.
#pragma once

#include <cstdint>
#include <string_view>

#include "dravlink/ini_file.h"
#include "dravlink/pipe_channel.h"

namespace dravlink {

class MainLog {
 public:
  explicit MainLog(const IniFile& ini);
  ~MainLog();

  // From any thread.
  void LogMain(std::string_view line);
  void LogMain(std::string_view before, uint32_t number, std::string_view after);  // in 8 hexadecimal digits

 private:
  CPipeChannel channel;
  bool Logging = false;
};

}  // namespace dravlink
