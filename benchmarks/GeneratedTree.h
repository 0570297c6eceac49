#pragma once

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <stdlib.h>

#include "foundation/Path.h"

/// A folder full of small files, three levels deep and all of them in the innermost folders. It goes away
/// with this object.
class GeneratedTree {
 public:
  explicit GeneratedTree(int files, int filesInAFolder = 100) {
    if (!mkdtemp(folder_.data())) throw std::runtime_error("no temporary folder to measure in");
    std::filesystem::path inner;
    for (int file = 0; file < files; ++file) {
      if (file % filesInAFolder == 0) {
        inner = folder_ + "/area " + std::to_string(file / 10'000) + "/project " + std::to_string(file / 1000)
                + "/part " + std::to_string(file / filesInAFolder);
        std::filesystem::create_directories(inner);
      }
      std::ofstream(inner / ("some document " + std::to_string(file) + ".txt")) << (file % 2 ? "text" : "");
    }
  }
  ~GeneratedTree() {
    std::error_code ignored;
    std::filesystem::remove_all(folder_, ignored);
  }
  GeneratedTree(const GeneratedTree&) = delete;
  GeneratedTree& operator=(const GeneratedTree&) = delete;

  Path path() const { return Path(folder_); }

 private:
  std::string folder_ = std::filesystem::temp_directory_path() / "pebblo-measure-XXXXXX";
};
