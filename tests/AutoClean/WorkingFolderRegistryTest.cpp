#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "AgentSpaceNotice/Notice/NoticeRecord.h"
#include "AgentSpaceNotice/Notice/SessionTrace.h"
#include "AutoClean/WorkingFolderRegistry.h"
#include "testsupport/TestFolder.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr Date now = {800'000'000};

}  // namespace

TEST(WorkingFolderRegistry, KeepsFoldersThatExistAndThatNoLinkLeadsTo) {
  const TestFolder home;
  const std::string stored = home.makeFolder("stored").bytes(), traced = home.makeFolder("traced").bytes(),
                    noticed = home.makeFolder("noticed").bytes(), both = home.makeFolder("both").bytes();
  const std::string link = (home / "link").bytes(), gone = (home / "gone").bytes();
  std::filesystem::create_directory_symlink(stored, link);
  home.write("file");

  const std::vector<KnownWorkingFolder> known = {
      {stored + "/", now - 20}, {stored, now - 10}, {link, now - 5}, {gone, now - 5}, {both, now + 99}};
  const std::vector<SessionTrace> sessions = {{.sessionRoot = link, .sessionRootRealPath = traced},
                                              {.sessionRoot = both},
                                              {.sessionRoot = "relative"},
                                              {.sessionRoot = (home / "file").bytes()},
                                              {}};
  const std::vector<NoticeRecord> notices = {{.workingFolder = noticed}, {.workingFolder = gone}, {}};
  EXPECT_THAT(WorkingFolderRegistry::merge(known, sessions, notices, now),
              ElementsAre(KnownWorkingFolder{both, now}, KnownWorkingFolder{noticed, now},
                          KnownWorkingFolder{traced, now}, KnownWorkingFolder{stored, now - 10}));
  EXPECT_THAT(WorkingFolderRegistry::merge({}, {}, {}, now), IsEmpty());
}

TEST(WorkingFolderRegistry, ForgetsThoseNotSeenForLongest) {
  const TestFolder home;
  std::vector<KnownWorkingFolder> known;
  for (int index = 0; index < 250; ++index)
    known.push_back({home.makeFolder(std::to_string(1000 + index)).bytes(), now - (index < 20 ? 500 : 1)});
  const auto merged = WorkingFolderRegistry::merge(known, {}, {}, now);
  ASSERT_EQ(merged.size(), 200u);
  EXPECT_EQ(merged.front().path, (home / "1020").bytes());
  EXPECT_EQ(merged.back().path, (home / "1219").bytes());
}
