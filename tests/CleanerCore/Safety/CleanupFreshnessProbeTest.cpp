/*
 * Checks how the probe finds the newest date in an item just before it is cleaned, and which error
 * it gives when it can't. The fixture writes files with known, rising dates into a caches folder,
 * so the date returned shows which file was counted last. Rules for hidden files, packages and
 * item limits are passed in for each probe.
 */
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

#include "CleanerCore/Safety/CleanupFreshnessProbe.h"
#include "foundation/FileStatus.h"
#include "testsupport/ErrorOf.h"
#include "testsupport/Fork.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;

namespace {

class CleanupFreshnessProbeTest : public testing::Test {
 protected:
  /// Writes files, which then have dates one day apart, with folders older than all of them.
  void write(std::initializer_list<const char*> names) const {
    const auto date = [](int day) { return fs::file_time_type::clock::now() + std::chrono::hours(24 * day); };
    int day = 0;
    // The first file is dated one day ahead, the second two and so on, so later names are newer.
    for (const char* name : names)
      fs::last_write_time(home_.write("Library/Caches/" + std::string(name)).bytes(), date(++day));
    // This comes after the writing, since adding a file renews the date of its folder. Links are
    // left out because setting their date would change the target.
    for (const auto& entry : fs::recursive_directory_iterator(caches_.bytes()))
      if (entry.is_directory() && !entry.is_symlink()) fs::last_write_time(entry.path(), date(-1));
  }
  // At most 3 descendants count unless the rules bring a limit of their own. The rules are taken
  // by value so that the root can be filled in.
  CleanupFreshnessProbe::Outcome probe(std::string_view name, ScanLocation rules = {}) const {
    rules.rootURL = caches_;
    return CleanupFreshnessProbe::probe(caches_ / name,
                                        CleanupEligibilityPolicy({ScanLocation::make(rules)}, 3));
  }
  Date modified(std::string_view name) const { return FileStatus::of(caches_ / name)->modified; }
  CleaningError error(CleaningError::Kind kind, std::string_view name) const {
    return {kind, caches_ / name};
  }

  const TestHome home_;
  const Path caches_ = home_.makeFolder("Library/Caches");
};

}  // namespace

TEST_F(CleanupFreshnessProbeTest, CountsTheSameThingsAsTheScan) {
  write({"item/file", "item/Tool.app/inside", "item/.hidden/inside", "target"});
  // The target has the newest date of all, so following the link would show in the result.
  fs::create_symlink("../target", (caches_ / "item/link").bytes());
  fs::last_write_time((caches_ / "item").bytes(), fs::file_time_type::min());
  // The package and the hidden folder hold newer files, but the default rules leave both out.
  EXPECT_EQ(probe("item"), modified("item/file"));
  EXPECT_EQ(probe("item", {.includesPackageDescendants = true}), modified("item/Tool.app/inside"));
  // The limit is raised above 3 because the hidden folder and its file now count too.
  EXPECT_EQ(probe("item", {.includesHiddenFiles = true, .maximumInventoryItems = 9}),
            modified("item/.hidden/inside"));
  // What is asked about isn't hidden by its own name.
  EXPECT_EQ(probe("item/.hidden"), modified("item/.hidden/inside"));
  EXPECT_EQ(probe("target"), modified("target"));
}

TEST_F(CleanupFreshnessProbeTest, SaysWhyNoDateCanBeReliedOn) {
  using enum CleaningError::Kind;
  write({"photos/.a/Mine.photoslibrary/file", "many/1", "many/2", "many/3", "many/4", "hidden/.1",
         "hidden/.2", "file"});
  fs::create_symlink("file", (caches_ / "link").bytes());
  // Protected data stops the probe even inside a hidden folder, whose content doesn't count for
  // the date.
  EXPECT_EQ(errorOf(probe("photos")), error(protectedUserData, "photos/.a/Mine.photoslibrary"));
  // The fourth file exceeds the limit of 3; the error names the item asked about, not that file.
  EXPECT_EQ(errorOf(probe("many")), error(cleanupValidationItemLimitExceeded, "many"));
  EXPECT_TRUE(probe("many", {.maximumInventoryItems = 4}));
  EXPECT_EQ(errorOf(probe("link")), error(symbolicLink, "link"));
  EXPECT_EQ(errorOf(probe("missing")), error(unreadableAttributes, "missing"));
  // The root itself is not an item that can be cleaned.
  EXPECT_EQ(errorOf(probe("")), (CleaningError{pathNotAllowed, caches_}));

  // Three that count, and four times as many in all.
  for (int index = 3; index <= 12; ++index) write({("hidden/." + std::to_string(index)).c_str()});
  EXPECT_TRUE(probe("hidden"));
  // The thirteenth hidden file exceeds 3 × 4 = 12, though none of them counts towards the 3.
  write({"hidden/.13"});
  EXPECT_EQ(errorOf(probe("hidden")), error(cleanupValidationItemLimitExceeded, "hidden"));
}

TEST_F(CleanupFreshnessProbeTest, RefusesWhatItCannotReadToTheBottom) {
  if (getuid() != 0) GTEST_SKIP() << "Only root can make files that belong to someone else.";
  write({"item/a/locked/file"});
  // The folder belongs to root, so with these permissions the user below can't list it.
  fs::permissions((caches_ / "item/a/locked").bytes(), fs::perms(0700));
  // Others must be able to pass through the home, or the probe would fail before it reaches the
  // locked folder.
  fs::permissions(home_.path().bytes(), fs::perms(0755));
  // The process gives up its rights for good, so this happens in a child and the other tests stay
  // root.
  Fork user([&] {
    ASSERT_EQ(setresuid(65534, 65534, 65534), 0);
    EXPECT_EQ(errorOf(probe("item")), error(CleaningError::unreadableAttributes, "item/a/locked"));
  });
  // A failed expectation in the child isn't recorded in this process, so its outcome has to be
  // asked for.
  EXPECT_TRUE(user.succeeded());
}
