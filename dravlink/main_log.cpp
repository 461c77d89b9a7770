#include "dravlink/main_log.h"

#include <array>
#include <cstdio>
#include <string>

#include "dravlink/packets.h"

namespace dravlink {

MainLog::MainLog(const IniFile& ini) {
  Logging = ini.Number("Log", "Logging", 0) != 0 &&
            channel.BuildPipeName(ini.Text("Log", "LogHost"), ini.Text("Log", "LogPipeName")) && channel.ConnectPipe();
  LogMain("$$LOGNAME=Dravlink main log");
  LogMain("Dravlink.dll loaded\n");
}

MainLog::~MainLog() {
  LogMain("Dravlink.dll unloaded\n");
  LogMain("disconnect");
}

void MainLog::LogMain(std::string_view line) {
  if (Logging) channel.WritePipe(LogPayload(line));
}

void MainLog::LogMain(std::string_view before, uint32_t number, std::string_view after) {
  if (!Logging) return;
  std::array<char, 9> digits;
  std::snprintf(digits.data(), digits.size(), "%08X", number);
  LogMain(std::string(before) + digits.data() + std::string(after));
}

}  // namespace dravlink
