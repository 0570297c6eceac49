/*
 * Checks which paths an allowance made from the cleanup scan locations of a test home lets
 * through.
 */
#include <gtest/gtest.h>

#include "CleanerCore/Insights/MacStorageInsightScanner.h"
#include "CleanerCore/Unused/MacStorageInsightCleanupAllowance.h"
#include "testsupport/TestHome.h"

TEST(MacStorageInsightCleanupAllowance, HoldsOnlyForTheUsersOwnThings) {
  const TestHome home;
  const Path file = home.write("Documents/folder/file"), tool = home.write("Library/Developer/large");
  const Path photo = home.write("Documents/My.photoslibrary/photo");
  const MacStorageInsightCleanupAllowance allowance{
      CleanupScope(MacStorageInsightScanner::cleanupScanLocations(home.path()))};
  EXPECT_TRUE(allowance.allows(file));
  EXPECT_TRUE(allowance.allows(Path((home / "Documents/folder").bytes() + "/")));
  // The photo is below Documents just as the file is, so it is the library folder around it that
  // makes the difference. Documents itself is refused, though a folder in it is allowed.
  for (const Path& place : {tool, photo, home / "Documents", Path("/")})
    EXPECT_FALSE(allowance.allows(place));
  // An empty scope allows nothing, not even the file from above.
  EXPECT_FALSE(MacStorageInsightCleanupAllowance(CleanupScope()).allows(file));
}
