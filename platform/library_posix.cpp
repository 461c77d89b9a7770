#include <dlfcn.h>
#include <link.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <utility>

#include "platform/files.h"
#include "platform/library.h"
#include "platform/text.h"

namespace platform {
namespace {

std::map<std::string, void*> libraries;                        // by plain name
std::map<std::pair<std::string, std::string>, void*> entries;  // by library and name; found before, or provided

// "dravlink" for "Dravlink.dll"
std::string PlainLibrary(const std::string& name) {
  const std::string plain = Lower(name);
  return plain.ends_with(".dll") ? plain.substr(0, plain.size() - 4) : plain;
}

// "Dravlink_CLS" for "_Dravlink_CLS@4"
std::string PlainEntry(const std::string& name) {
  const size_t size = name.find('@');
  return name.starts_with('_') && size != std::string::npos ? name.substr(1, size - 1) : name;
}

// Each program and library has its own copy of this layer, so this very variable lies in the one that calls.
std::filesystem::path Home() {
  static const char here = 0;
  Dl_info about;
  link_map* map = nullptr;
  std::error_code error;
  if (dladdr1(&here, &about, reinterpret_cast<void**>(&map), RTLD_DL_LINKMAP) != 0 && map && map->l_name[0] != '\0') {
    return std::filesystem::canonical(map->l_name, error).parent_path();
  }
  // The link still tells the folder when an update has replaced the file.
  return std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
}

}  // namespace

void* Entry(const std::string& library, const std::string& name) {
  const std::string file = PlainLibrary(library), entry = PlainEntry(name);
  if (const auto known = entries.find({file, entry}); known != entries.end()) return known->second;
  void*& handle = libraries[file];
  const std::filesystem::path home = handle ? "" : Home();
  // A name without a folder would make the system search elsewhere.
  if (!home.empty()) handle = dlopen((home / ("lib" + file + ".so")).c_str(), RTLD_NOW | RTLD_LOCAL);
  void* const found = handle ? dlsym(handle, entry.c_str()) : nullptr;
  if (found) entries[{file, entry}] = found;
  return found;
}

void Provide(const std::string& library, const std::string& name, void* function) {
  entries[{PlainLibrary(library), PlainEntry(name)}] = function;
}

std::string OwnFolder() {
  return FromNative(Home().native());
}

}  // namespace platform
