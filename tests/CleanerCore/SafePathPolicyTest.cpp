/*
 * Checks which folders a user may add as a scan root of their own. The tests build a home inside a
 * temporary folder, so nothing depends on it being under /home, and then ask the policy about
 * places in, around and outside it.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include "CleanerCore/Scan/SafePathPolicy.h"
#include "testsupport/ErrorOf.h"
#include "testsupport/TestFolder.h"

namespace {

bool isAcceptable(const Path& folder, const Path& home) {
  return SafePathPolicy::validateCustomRoot(folder, home).has_value();
}

}  // namespace

TEST(SafePathPolicy, AcceptsFoldersInsideTheHomeWhereverThatIs) {
  const TestFolder folder;
  const Path home = folder.makeFolder("home"), caches = folder.makeFolder("home/Library/Caches");
  EXPECT_TRUE(isAcceptable(caches, home));
  // The added /./ changes only the spelling, so the answer must stay the same.
  EXPECT_TRUE(isAcceptable(Path(caches.bytes() + "/./"), home));
  EXPECT_TRUE(isAcceptable(Path("/opt"), home));

  const Path linked = folder / "linked";
  ASSERT_EQ(symlink(home.c_str(), linked.c_str()), 0);
  EXPECT_TRUE(isAcceptable(caches, linked)) << "the home is the place that HOME leads to";
  EXPECT_FALSE(isAcceptable(linked / "Library/Caches", home)) << "a link on the way can be turned elsewhere";
}

TEST(SafePathPolicy, RefusesWhatIsNotTheUsersOwn) {
  const TestFolder folder;
  const Path home = folder.makeFolder("home");
  ASSERT_EQ(symlink(folder.makeFolder("home/real").c_str(), (home / "link").c_str()), 0);
  // These are the home itself, its parent, a neighbour whose name begins like the home's,
  // protected data, a plain file, a missing path and a link.
  for (const Path& each :
       {home, folder.path(), folder.makeFolder("home of another"), folder.makeFolder("home/Library/Mail"),
        folder.write("home/file"), home / "missing", home / "link"})
    EXPECT_FALSE(isAcceptable(each, home)) << each.bytes();
  // The path /usr/../etc has to be refused for where it leads, not for how it begins.
  for (const char* each :
       {"/", "/home", "/usr", "/usr/share", "/usr/../etc", "/lib", "/var/log", "/tmp", "/proc"})
    EXPECT_FALSE(isAcceptable(Path(each), home)) << each;
  // A home at the top owns none of the system's places, one in a critical place nothing beside itself.
  EXPECT_FALSE(isAcceptable(Path("/usr/share"), Path("/")));
  EXPECT_FALSE(isAcceptable(Path("/var/log"), Path("/var/lib")));

  // The error names the folder that the link leads to, not the link that was asked about.
  EXPECT_EQ(errorOf(SafePathPolicy::validateCustomRoot(home / "link", home)),
            (CleaningError{CleaningError::pathNotAllowed, home / "real"}));
}
