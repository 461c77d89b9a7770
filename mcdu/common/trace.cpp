#include "mcdu/common/trace.h"

#include <algorithm>
#include <cstdio>
#include <limits>

#include "mcdu/state/settings.h"
#include "platform/clock.h"
#include "platform/files.h"
#include "platform/process.h"
#include "platform/text.h"

// The files are open only while a line is written: other programs read and remove them at any time.
static void Append(const std::string& path, std::string_view line) {
  platform::TextOut file;
  if (file.Open(path, true)) file.Line(line);
}

void WriteLog(std::string_view text) {
  if (!settings.ErrorLog) return;
  std::string line = platform::DateText() + " " + platform::TimeText() + " ";
  Append(platform::ExecutableName() + ".log", line.append(text));
}

void TraceTyped(std::string_view text) {
  if (!settings.MenuLocked) WriteLog(text);
}

void Tell(const std::string& text) {
  std::fprintf(stderr, "%s\n", platform::ToUtf8(platform::ExecutableName() + ": " + text).c_str());
}

void Complain(const std::string& text) {
  WriteLog(text);
  Tell(text);
}

void RouteLog(std::string_view text) {
  Append("routecomment.log", text);
}

bool WriteLine(const std::string& path, std::string_view line) {
  return platform::Save({{path, std::string(line) + "\r\n"}}, platform::Lasts::thisRun);
}

bool FileExists(const std::string& name) {
  const size_t begin = name.find_last_of("\\/") + 1;  // 0 without a folder
  if (begin == name.size() || name[begin] == '.') return false;
  return name.find_first_of("*?") == std::string::npos && platform::Length(name) > 0;
}

int32_t FileSize(const std::string& name) {
  constexpr int64_t kMost = std::numeric_limits<int32_t>::max();
  return FileExists(name) ? static_cast<int32_t>(std::min(platform::Length(name), kMost)) : 0;
}
