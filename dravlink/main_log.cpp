#include "dravlink/main_log.h"

#include <array>
#include <cstdio>
#include <string>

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
  if (!Logging) return;
  std::string utf16;  // low byte first, with a closing 0
  for (const char character : line) utf16 += {character, 0};
  utf16.append(2, 0);
  channel.WritePipe(utf16);
}

void MainLog::LogMain(std::string_view before, uint32_t number, std::string_view after) {
  if (!Logging) return;
  std::array<char, 9> digits;
  std::snprintf(digits.data(), digits.size(), "%08X", number);
  LogMain(std::string(before) + digits.data() + std::string(after));
}

}  // namespace dravlink
