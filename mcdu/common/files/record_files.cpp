/*
 * Moves whole files between disk and byte strings, with a size limit for shared files and a trace
 * for failed writes.
 */
#include "mcdu/common/files/record_files.h"

#include "mcdu/common/trace.h"

std::string ReadBytes(const std::string& path) {
  platform::Binary file;
  if (!file.Open(path)) return {};
  // A negative length would turn into a huge size_t.
  std::string bytes(static_cast<size_t>(std::max<int64_t>(file.Length(), 0)), '\0');
  bytes.resize(file.Read(1, bytes.data(), bytes.size()));
  return bytes;
}

std::string ReadShared(const std::string& path) {
  // Asks for the size first, so that an oversized file is never loaded.
  return TooLargeToShare(path) ? "" : ReadBytes(path);
}

bool TooLargeToShare(const std::string& path) {
  constexpr int32_t kLargest = 64 * 1024;  // bytes
  // Exactly 65536 bytes still pass.
  return FileSize(path) > kLargest;
}

bool WriteBytes(const std::string& path, std::string_view bytes, platform::Lasts lasts) {
  if (platform::Save({{path, bytes}}, lasts)) return true;
  WriteLog("Not written: " + path);
  return false;
}
