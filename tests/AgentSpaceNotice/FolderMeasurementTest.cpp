#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

#include "AgentSpaceNotice/Probes/FolderMeasurement.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

namespace fs = std::filesystem;

namespace {

constexpr Date deadline = {100};
const ProbeClock inTime = [] { return deadline - 1; }, tooLate = [] { return deadline; };

}  // namespace

TEST(FolderMeasurement, CountsEveryNameOfAFileAndNoLink) {
  const TestFolder folder, elsewhere;
  const Path file = folder.write("Tool.app/.hidden/file", std::string(100'000, 'x'));
  fs::create_hard_link(file.bytes(), (folder / "second name").bytes());
  fs::create_symlink(elsewhere.write("file", std::string(100'000, 'x')).bytes(), (folder / "link").bytes());
  fs::create_directory_symlink(elsewhere.path().bytes(), (folder / "folder-link").bytes());
  const auto status = FileStatus::of(file);
  ASSERT_TRUE(status);
  EXPECT_EQ(FolderMeasurement::measure(folder.path(), deadline, inTime),
            (FolderMeasurement{.bytes = 2 * status->allocatedSize, .newestModification = status->modified}));
}

TEST(FolderMeasurement, SaysWhenItCouldNotSeeEverything) {
  const TestFolder folder;
  const Path empty = folder.makeFolder("empty"), closed = folder.makeFolder("some/closed");
  const std::int64_t bytes =
      FileStatus::of(folder.write("some/file", std::string(100'000, 'x')))->allocatedSize;

  EXPECT_EQ(FolderMeasurement::measure(folder / "missing", deadline, inTime),
            FolderMeasurement{.isComplete = false});
  EXPECT_EQ(FolderMeasurement::measure(folder / "some", deadline, tooLate),
            FolderMeasurement{.isComplete = false});
  EXPECT_EQ(FolderMeasurement::measure(empty, deadline, tooLate), FolderMeasurement());

  fs::permissions(folder.path().bytes(), fs::perms(0755));
  fs::permissions(closed.bytes(), fs::perms(0));
  EXPECT_TRUE(Fork([&] {
                ASSERT_TRUE(geteuid() != 0 || seteuid(65534) == 0) << "nothing is closed to root";
                const auto measured = FolderMeasurement::measure(folder / "some", deadline, inTime);
                EXPECT_EQ(measured.bytes, bytes);
                EXPECT_FALSE(measured.isComplete);
              }).succeeded());
}
