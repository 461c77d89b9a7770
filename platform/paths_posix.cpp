#include <dirent.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "platform/files.h"
#include "platform/process.h"
#include "platform/text.h"

namespace platform {
namespace {

struct Mapping {
  std::string prefix;  // as Plain gives it, without "/" at the end
  std::string target;
};

std::vector<Mapping>& GivenMappings() {
  static std::vector<Mapping> mappings;
  return mappings;
}

// With single "/" between the parts; two in front are kept, they begin a share.
std::string Plain(const std::string& path) {
  std::string plain;
  for (const char c : path) {
    const char next = c == '\\' ? '/' : c;
    if (next == '/' && plain.size() > 1 && plain.back() == '/') continue;
    plain += next;
  }
  return plain;
}

std::string PlainPrefix(const std::string& prefix) {
  std::string plain = Plain(prefix);
  if (plain.ends_with('/')) plain.pop_back();
  return plain;
}

bool Begins(const std::string& plain, const std::string& prefix) {
  return plain.size() >= prefix.size() && Same(std::string_view(plain).substr(0, prefix.size()), prefix) &&
         (plain.size() == prefix.size() || plain[prefix.size()] == '/');
}

// The name of an entry of folder that is spelled like name but for upper and lower case; "" when there is none.
// Of several the first in byte order, so that the same one is found every time.
std::string OtherCase(const std::string& folder, std::string_view name) {
  std::string found;
  DIR* const entries = opendir(folder.empty() ? "." : folder.c_str());
  if (!entries) return found;
  while (const dirent* entry = readdir(entries)) {
    if (!Same(NameFromUtf8(entry->d_name), name)) continue;
    if (found.empty() || found > entry->d_name) found = entry->d_name;
  }
  closedir(entries);
  return found;
}

// Goes down from folder, a path of the system, part by part.
std::string Below(std::string folder, std::string_view parts) {
  bool exists = true;
  while (!parts.empty()) {
    const std::string_view part = parts.substr(0, parts.find('/'));
    parts.remove_prefix(std::min(parts.size(), part.size() + 1));
    if (part.empty()) continue;
    const std::string stem = folder.empty() || folder.ends_with('/') ? folder : folder + '/';
    std::string name = ToUtf8(part);
    struct stat state;
    if (exists && lstat((stem + name).c_str(), &state) != 0) {
      const std::string other = OtherCase(folder, part);
      exists = !other.empty();
      if (exists) name = other;
    }
    folder = stem + name;
  }
  return folder;
}

}  // namespace

std::string CurrentFolder() {
  std::error_code error;
  const std::string folder = FromNative(std::filesystem::current_path(error).native());
  return folder.empty() ? "." : folder;  // it has been deleted
}

std::string FromNative(const std::string& path) {
  if (path.empty()) return "";
  std::string text = NameFromUtf8(path);
  std::replace(text.begin(), text.end(), '/', '\\');
  return text == "\\" ? "Z:" : "Z:" + text;
}

void Map(const std::string& prefix, const std::string& target) {
  const std::string plain = PlainPrefix(prefix);
  if (plain.empty()) return;
  std::erase_if(GivenMappings(), [&](const Mapping& mapping) { return Same(mapping.prefix, plain); });
  if (!target.empty()) GivenMappings().push_back({plain, target});
}

void ReadMappings(const std::string& path) {
  TextIn file;
  std::string line;
  if (!file.Open(path)) return;
  while (file.Line(line)) {
    const size_t sign = line.find('=');
    if (sign != std::string::npos) Map(NameFromLine(line.substr(0, sign)), line.substr(sign + 1));
  }
}

std::string Mapped(const std::string& path) {
  const std::string plain = Plain(path);
  std::vector<Mapping> mappings = GivenMappings();
  mappings.push_back({"Z:", "/"});
  if (plain.starts_with("//")) mappings.push_back({"//" + ComputerName() + "/C", "/"});
  const Mapping* best = nullptr;
  for (const Mapping& mapping : mappings) {
    if (Begins(plain, mapping.prefix) && (!best || mapping.prefix.size() > best->prefix.size())) best = &mapping;
  }
  return best ? Below(best->target, std::string_view(plain).substr(best->prefix.size())) : "";
}

std::string Native(const std::string& path) {
  const std::string plain = Plain(path);
  std::string native;
  if (plain.find('\0') == std::string::npos) {  // the system would read the name only up to there
    native = Mapped(path);
    const bool elsewhere = plain.starts_with("//") || (plain.size() > 1 && plain[1] == ':');
    if (native.empty() && !elsewhere) native = Below(plain.starts_with('/') ? "/" : "", plain);
  }
  if (native.empty()) errno = ENOENT;
  return native;
}

}  // namespace platform
