// A folder of its own for one test: the current one while the object lives, with the run folder inside it.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

namespace platform {

class TestFolder {
 public:
  TestFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "mcdu-test-XXXXXX").native();
    folder = mkdtemp(name.data());
    std::filesystem::current_path(folder);
    setenv("XDG_RUNTIME_DIR", folder.c_str(), 1);
  }
  ~TestFolder() {
    std::error_code error;
    std::filesystem::current_path(before, error);
    std::filesystem::remove_all(folder, error);
  }
  TestFolder(const TestFolder&) = delete;
  TestFolder& operator=(const TestFolder&) = delete;

  const std::filesystem::path& Path() const { return folder; }

 private:
  std::filesystem::path before = std::filesystem::current_path();
  std::filesystem::path folder;
};

}  // namespace platform
