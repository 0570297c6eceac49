/*
 * Checks how the scope of one cleanup is joined with that of another, so that items moved by
 * either can be put back, and what happens when a folder was replaced in between.
 */
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "CleanerCore/Safety/CleanupScope.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using testing::SizeIs;

TEST(CleanupScope, WidensToPutBackWhatEitherCleanupMoved) {
  const TestHome home;
  const auto scopeOf = [&](const char* folder) {
    return CleanupScope({ScanLocation::make({.rootURL = home.makeFolder(folder)})});
  };
  const CleanupScope first = scopeOf("first"), second = scopeOf("second");
  const auto allows = [&](const CleanupScope& scope, const char* item) {
    return scope.policy().allowsRestore(home / item);
  };
  EXPECT_FALSE(allows(first, "second/item"));
  const CleanupScope both = first.widened(second);
  EXPECT_TRUE(allows(both, "first/item"));
  EXPECT_TRUE(allows(both, "second/item"));
  // Widening by a scope that is already included adds no second entry.
  EXPECT_THAT(both.widened(second).locations(), SizeIs(2));

  // For a cleanup, a folder that was replaced counts again only once a scan has seen the new one.
  const Path item = home.write("first/item");
  // The old folder lives on under another name, so the one made next can't be mistaken for it.
  fs::rename((home / "first").bytes(), (home / "old").bytes());
  const CleanupScope third = scopeOf("first");
  EXPECT_FALSE(both.widened(second).policy().isEligible(item));
  EXPECT_TRUE(both.widened(third).policy().isEligible(item));
  // The newer entry takes the place of the older one for the same root.
  EXPECT_THAT(both.widened(third).locations(), SizeIs(2));
}
