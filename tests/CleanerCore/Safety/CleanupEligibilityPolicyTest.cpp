/*
 * Checks the policy that decides whether a path may be cleaned or put back. Each test builds a
 * policy from scan locations whose folders really exist, because the policy can tell a root from a
 * folder that later took its place. The tests then ask about single paths, about many at once and
 * about the item limits for a path.
 */
#include <filesystem>
#include <gtest/gtest.h>
#include <limits>
#include <unistd.h>

#include "CleanerCore/Safety/CleanupFreshnessProbe.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;

namespace {

constexpr auto largest = std::numeric_limits<std::int64_t>::max();

class CleanupEligibilityPolicyTest : public testing::Test {
 protected:
  Path file(std::string_view name) const { return home_.write(name); }
  /// A policy for folders in the home folder.
  CleanupEligibilityPolicy policy(std::initializer_list<std::pair<const char*, ScanLocation>> roots) const {
    std::vector<ScanLocation> locations;
    // The entries of an initializer list are const, so each location is copied before its root is
    // set and it is moved on.
    for (auto [name, location] : roots) {
      // The folder has to exist before the policy is built, or there would be no root for it to
      // recognise later.
      location.rootURL = home_.makeFolder(name);
      locations.push_back(ScanLocation::make(std::move(location)));
    }
    return CleanupEligibilityPolicy(locations, 100);
  }

  // Declared before caches_, whose initializer uses it; members are initialized in order of
  // declaration.
  const TestHome home_;
  const Path caches_ = home_.makeFolder("Library/Caches");
};

}  // namespace

TEST_F(CleanupEligibilityPolicyTest, AsksTheInnermostRootAlone) {
  const auto policy = this->policy({{"a", {}},
                                    {"a/b", {.excludedChildNames = {"keep"}}},
                                    {"a/logs", {.includedChildPathExtensions = {"log"}}}});
  // The path a/b counts as an item of a, while a/b/file is judged by the rules of a/b. Excluded
  // names apply to the direct children of a root regardless of case, so Keep/file is out and
  // sub/keep is in. An included extension must belong to a regular file directly in the root,
  // which rules out the folder y.log and sub/x.log. The root a has no root around it and is no
  // item.
  const std::pair<const char*, bool> cases[] = {{"a/file", true},
                                                {"a/b", true},
                                                {"a/b/file", true},
                                                {"a/b/Keep/file", false},
                                                {"a/b/sub/keep", true},
                                                {"a/logs", true},
                                                {"a/logs/x.LOG", true},
                                                {"a/logs/x.txt", false},
                                                {"a/logs/y.log/z", false},
                                                {"a/logs/y.log", false},
                                                {"a/logs/sub/x.log", false},
                                                {"elsewhere", false},
                                                {"a", false},
                                                {"ab/file", false},
                                                {"a/Library/Mail/x", false}};
  std::vector<Path> paths;
  std::set<Path> expected;
  // The extension rule looks at the file itself, so this one must exist; a/file passes without
  // being made.
  file("a/logs/x.LOG");
  file("a/logs/y.log/z");
  for (const auto& [name, isEligible] : cases) {
    const Path path = home_ / name;
    EXPECT_EQ(policy.isEligible(path), isEligible) << name;
    paths.push_back(path);
    if (isEligible) expected.insert(path);
  }
  // Asking about many paths at once must agree with asking about each alone.
  EXPECT_EQ(policy.eligiblePathKeys(paths), expected);

  // The link has a fitting extension and leads to a regular file, but it is still a link.
  const Path link = home_ / "a/logs/link.log";
  fs::create_symlink("x.LOG", link.bytes());
  EXPECT_FALSE(policy.isEligible(link));
  EXPECT_TRUE(policy.allowsRestore(home_ / "a/logs/gone.log")) << "it's still in the Trash";
  // A missing file may be restored, yet its extension has to fit all the same.
  EXPECT_FALSE(policy.allowsRestore(home_ / "a/logs/gone.txt"));
}

TEST_F(CleanupEligibilityPolicyTest, TellsARootFromOneThatGotItsNumberAfterIt) {
  const auto policy = this->policy({{"root", {}}});
  const Path root = home_ / "root", item = root / "item";
  EXPECT_TRUE(policy.isEligible(item));
  // This works because the item was never written: a folder has to be empty to be removed this
  // way.
  fs::remove(root.bytes());
  // A file system may give the new folder the number of the old one, so the number alone does not
  // show the change.
  fs::create_directory(root.bytes());
  EXPECT_FALSE(policy.isEligible(item));
  EXPECT_TRUE(policy.hasLostFolderOf(item));
  EXPECT_TRUE(policy.allowsRestore(item)) << "it was made anew";
  EXPECT_TRUE(policy.eligiblePathKeys({item}).empty());
  // With a link at the place of the root, putting the item back would land it in another folder.
  fs::remove(root.bytes());
  fs::create_directory_symlink(home_.makeFolder("elsewhere").bytes(), root.bytes());
  EXPECT_FALSE(policy.allowsRestore(item));
}

TEST_F(CleanupEligibilityPolicyTest, KeepsTheLimitsInOrder) {
  struct Case {
    std::int64_t descendants;
    std::optional<std::int64_t> traversal, own;
    std::int64_t expectedDescendants, expectedTraversal;
  };
  // The traversal limit defaults to four times the descendant limit and is never below it: 10 with
  // 5 gives 10 and 10. A location's own limit replaces the descendant limit, so 50 lowers 100'000
  // to 50 while the traversal limit stays at 400'000, and 1000 raises both to 1000 and 4000.
  // Products that would overflow stop at the largest number.
  const Case cases[] = {{100'000, {}, {}, 100'000, 400'000},
                        {0, {}, {}, 1, 4},
                        {10, 5, {}, 10, 10},
                        {10, 50, {}, 10, 50},
                        {100'000, {}, 50, 50, 400'000},
                        {10, {}, 1000, 1000, 4000},
                        {largest, {}, {}, largest, largest},
                        {10, {}, largest / 2, largest / 2, largest}};
  for (const Case& each : cases) {
    const CleanupEligibilityPolicy policy(
        {ScanLocation::make({.rootURL = caches_, .maximumInventoryItems = each.own})}, each.descendants,
        each.traversal);
    const auto options = policy.validationOptions(caches_ / "item");
    ASSERT_TRUE(options);
    EXPECT_EQ(options->maximumDescendantItems, each.expectedDescendants);
    EXPECT_EQ(options->maximumTraversalItems, each.expectedTraversal);
  }
}
