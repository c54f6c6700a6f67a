#pragma once
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <string>

// An empty folder that vanishes with its test.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "game_test_XXXXXX").string();
    if (!mkdtemp(name.data())) std::abort();
    path_ = name + "/";
  }
  ~TemporaryFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
  }
  TemporaryFolder(const TemporaryFolder&) = delete;
  TemporaryFolder& operator=(const TemporaryFolder&) = delete;

  const std::string& Path() const { return path_; }  // ends with "/"
  std::string operator/(const std::string& file) const { return path_ + file; }

 private:
  std::string path_;
};
