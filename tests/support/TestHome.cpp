#include "testsupport/TestHome.h"

#include <cmath>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/stat.h>

#include "foundation/HomeMoves.h"

TestHome::TestHome() : before_(std::getenv("HOME")) {
  setenv("HOME", path().c_str(), 1);
}

TestHome::~TestHome() {
  setenv("HOME", before_.c_str(), 1);
}

RenamedHome::RenamedHome(const TestHome& home) : before_(home.path()), path_(before_.bytes() + "-renamed") {
  noteHome();
  std::filesystem::rename(before_.bytes(), path_.bytes());
  setenv("HOME", path_.c_str(), 1);
}

RenamedHome::~RenamedHome() {
  std::filesystem::rename(path_.bytes(), before_.bytes());
  setenv("HOME", before_.c_str(), 1);
}

void setModified(const Path& folder, Date date) {
  const double seconds = std::floor(date.unixSeconds());
  const timespec time = {static_cast<time_t>(seconds),
                         static_cast<long>((date.unixSeconds() - seconds) * 1e9)};
  const timespec times[] = {time, time};
  const auto set = [&](const std::string& path) {
    EXPECT_EQ(utimensat(AT_FDCWD, path.c_str(), times, AT_SYMLINK_NOFOLLOW), 0) << path;
  };
  if (std::filesystem::is_directory(folder.bytes()) && !std::filesystem::is_symlink(folder.bytes()))
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.bytes())) set(entry.path());
  set(folder.bytes());
}
