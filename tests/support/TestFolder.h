#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "foundation/Path.h"

/// A folder of its own for one test, removed with all it holds at the end.
///
/// Every test program runs with a home folder of its own, too, so that nothing a test does reaches
/// the files of whoever runs it.
class TestFolder {
 public:
  TestFolder();
  ~TestFolder();
  TestFolder(const TestFolder&) = delete;
  TestFolder& operator=(const TestFolder&) = delete;

  const Path& path() const { return path_; }
  Path operator/(std::string_view name) const { return path_ / name; }

  /// Writes a file, making the folders above it, and returns its path.
  Path write(std::string_view name, std::string_view content = "content") const;
  /// Makes a file that takes so much room on the disk. It's empty, so that costs no time.
  Path reserve(std::string_view name, std::int64_t bytes) const;
  /// Makes a folder and those above it.
  Path makeFolder(std::string_view name) const;

 private:
  Path path_;
};

/// Makes a folder that has another date of creation than `old`, where the disk keeps them. Many systems give
/// what is made within some milliseconds the same.
void makeFolderUnlike(const Path& old, const Path& folder);

/// What a compiler might have written, of this size.
std::string compiled(size_t bytes);

/// What the file holds; fails the running test when it cannot be read.
std::string contentOf(const Path& file);
