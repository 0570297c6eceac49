#include "testsupport/TestFolder.h"

#include <algorithm>
#include <cctype>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>
#include <stdexcept>
#include <stdlib.h>
#include <sys/stat.h>

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"

namespace {

std::string makeTemporaryFolder() {
  std::string name = std::filesystem::temp_directory_path() / "pebblo-test-XXXXXX";
  if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder for the test");
  return std::filesystem::canonical(name);
}

/// Removes the folder even when a test took away the right to read parts of it.
void removeAll(const Path& folder) {
  namespace fs = std::filesystem;
  std::error_code ignored;
  fs::remove_all(folder.bytes(), ignored);
  if (!fs::exists(folder.bytes())) return;
  for (fs::recursive_directory_iterator
           entry(folder.bytes(), fs::directory_options::skip_permission_denied, ignored),
       end;
       entry != end; entry.increment(ignored))
    if (entry->is_directory(ignored) && !entry->is_symlink(ignored))
      fs::permissions(entry->path(), fs::perms::owner_all, ignored);
  fs::remove_all(folder.bytes(), ignored);
}

}  // namespace

TestFolder::TestFolder() : path_(makeTemporaryFolder()) {}
TestFolder::~TestFolder() {
  removeAll(path_);
}

Path TestFolder::write(std::string_view name, std::string_view content) const {
  Path file = path_ / name;
  std::filesystem::create_directories(file.parent().bytes());
  std::ofstream stream(file.bytes(), std::ios::binary);
  stream << content;
  if (!stream.flush()) ADD_FAILURE() << "could not write " << file.bytes();
  return file;
}

Path TestFolder::reserve(std::string_view name, std::int64_t bytes) const {
  Path file = write(name, "");
  const auto opened = Descriptor::open(file, O_WRONLY);
  if (!opened || posix_fallocate(opened->get(), 0, bytes) != 0)
    throw std::runtime_error("The disk of the temporary folder has no room for the test.");
  return file;
}

Path TestFolder::makeFolder(std::string_view name) const {
  Path folder = path_ / name;
  std::filesystem::create_directories(folder.bytes());
  return folder;
}

void makeFolderUnlike(const Path& old, const Path& folder) {
  const auto created = FileStatus::of(old).value().created;
  do {
    std::filesystem::remove(folder.bytes());
    std::filesystem::create_directory(folder.bytes());
  } while (created && FileStatus::of(folder).value().created == created);
}

std::string compiled(size_t bytes) {
  std::string content = "\177ELF";
  content.resize(bytes);
  return content;
}

std::string contentOf(const Path& file) {
  std::ifstream stream(file.bytes(), std::ios::binary);
  if (!stream) ADD_FAILURE() << "could not read " << file.bytes();
  return (std::ostringstream() << stream.rdbuf()).str();
}

/// Every test program runs in UTC and English, whatever the machine has. That begins before `main`, since
/// some constants are dates or texts.
[[gnu::constructor(101)]] static void beginInEnglishAndUTC() {
  setenv("TZ", "UTC", 1);
  setenv("LC_ALL", "C.UTF-8", 1);
  unsetenv("LANGUAGE");
}

/// Every test program starts here, with a fresh home. All that it writes lies in one folder, which goes last
/// of all, with what killed processes and the toolkit have left in it.
int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  // Not below a path with a blank or an umlaut: agents are told of nothing there, and a bus can't be reached.
  const auto isPlain = [](unsigned char byte) { return std::isalnum(byte) || strchr("/._-", byte); };
  if (!std::ranges::all_of(std::filesystem::temp_directory_path().native(), isPlain)) unsetenv("TMPDIR");
  static const TestFolder own;
  // For tests that go on as somebody else.
  umask(022);
  chmod(own.path().c_str(), 0711);
  for (const char* name :
       {"XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "XDG_STATE_HOME", "XDG_RUNTIME_DIR"})
    unsetenv(name);
  setenv("HOME", own.makeFolder("home").c_str(), 1);
  setenv("TMPDIR", own.makeFolder("tmp").c_str(), 1);
  return RUN_ALL_TESTS();
}
